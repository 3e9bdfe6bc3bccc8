/*
 * Turns configuration tables into lookup indexes and answers queries from them. A loader empties
 * its part of m_Index, walks the rows and files them under their keys; without a table it returns
 * false and the index stays empty. The lookups that read an index call TryInitGetFunc before they
 * touch it. Word lists take another path: LoadWordRules passes them to the StringChecker singleton
 * and keeps only a flag in m_Index.
 */
#include "logic/config/ConfigIndexes.h"
#include "logic/support/Debug.h"
#include "logic/support/GameError.h"

namespace ClientLogic {

bool LogicClientConfig::OnLoadGameError() {
    Indexes::GameErrors& index = m_Index->gameErrors = {};
    const TablePtr table = GetTable("GameError");
    if (!table) return false;
    auto& texts = GameErrorInfo::ErrorList();
    // The client's own texts go in first, so that a table row with the same code replaces them
    // below.
    for (const auto& [code, text] : GameErrorHelper::ClientErrorList()) texts[code] = text;
    for (const RowPtr& row : table->AllData()) {
        const std::string_view key = row->GetString("Key").value_or("");
        if (key.empty()) continue;
        // False means that the key was there already: the repeat is logged, and the later row
        // wins.
        if (!index.m_GameErrorConfList.insert_or_assign(std::string(key), row).second)
            Debug::LogErrorFormat("same error key {0}", key);
        // CLIENT_GAME_ERROR is asked only when GameError has no such name. A key that neither
        // knows can still be found by its text, but gets no message and no entry by number.
        auto code = base::EnumOf<GameError>().ValueOf(key);
        if (!code) code = base::EnumOf<CLIENT_GAME_ERROR>().ValueOf(key);
        if (!code) continue;
        texts[static_cast<int>(*code)] = row->GetString("Msg").value_or("");
        index.m_GameErrorConfListByID[static_cast<std::int32_t>(*code)] = row;
    }
    return true;
}
RowPtr LogicClientConfig::GetGameErrorConf(std::string_view key) {
    TryInitGetFunc(GET_FUNC::GetGameErrorConf);
    return Indexes::Get(m_Index->gameErrors.m_GameErrorConfList, key);
}
RowPtr LogicClientConfig::GetGameErrorConf(std::int32_t key) {
    TryInitGetFunc(GET_FUNC::GetGameErrorConf);
    return Indexes::Get(m_Index->gameErrors.m_GameErrorConfListByID, key);
}

bool LogicClientConfig::OnLoadStringCheckerNameTB() { return LoadWordRules(CHK_CHAR_NAME, "StringCheckerName"); }
bool LogicClientConfig::OnLoadStringCheckerContentTB() { return LoadWordRules(CHK_CHAT_CONT, "StringCheckerContent"); }

bool LogicClientConfig::LoadWordRules(int checkType, std::string_view tableName) {
    const TablePtr table = GetTable(tableName);
    // Leaving before the flag is set keeps the next attempt a first run, which still clears the
    // old words. If IsAllowInitGameTable is true, a missing table goes on and empties the list on
    // that first run.
    if (!table && !IsAllowInitGameTable) return false;
    // The words of an earlier store go once. Those that scripts have added since then stay.
    const bool hasRun = std::exchange(m_Index->hasWordRules.at(static_cast<std::size_t>(checkType)), true);
    StringChecker::Instance().LoadRules(checkType, table.get(), hasRun);
    if (!table) return false;
    // The checker holds its own copies of the words by now, so the table can go.
    if (IsRemoveTable) RemoveTable(tableName);
    return true;
}
void LogicClientConfig::InitCheckerString() {
    TryInitGetFunc(GET_FUNC::GetLoadStringCheckerNameTB);
    TryInitGetFunc(GET_FUNC::GetLoadStringCheckerContentTB);
}

bool LogicClientConfig::OnLoadReplaceName() {
    auto& index = m_Index->m_ReplaceNameList;
    index.clear();
    const TablePtr table = GetReplaceNameTB();
    if (!table) return false;
    for (const RowPtr& row : table->AllData()) {
        if (const ConfigText key = row->GetString("Key"))
            index.Set(std::string(*key), std::string(row->GetString("Value").value_or("")));
    }
    return true;
}
std::string LogicClientConfig::ReplaceName(std::string_view name, ConfigText replaceStr) {
    TryInitGetFunc(GET_FUNC::GetReplaceName);
    // The first listed key that starts the name wins, even if a longer one follows. With key "ab"
    // and value "x", "abc" becomes "xc"; a given replaceStr is used in place of "x", even an empty
    // one.
    for (const auto& [key, value] : m_Index->m_ReplaceNameList)
        if (name.starts_with(key)) return std::string(replaceStr.value_or(value)).append(name.substr(key.size()));
    return std::string(name);
}
std::string LogicClientConfig::ReplaceNameValue(std::string_view name, ConfigText replaceStr) {
    TryInitGetFunc(GET_FUNC::GetReplaceName);
    // The way back: "xc" becomes "abc" again. Empty values are passed over, because every name
    // starts with an empty text.
    for (const auto& [key, value] : m_Index->m_ReplaceNameList)
        if (!value.empty() && name.starts_with(value))
            return std::string(replaceStr.value_or(key)).append(name.substr(value.size()));
    return std::string(name);
}

bool LogicClientConfig::OnLoadUIRes() {
    auto& index = m_Index->m_UIResConfList;
    index.clear();
    const TablePtr table = GetUIResTB();
    if (!table) return false;
    for (const RowPtr& row : table->AllData())
        if (const ConfigText name = row->GetString("Name")) index.insert_or_assign(std::string(*name), row);
    return true;
}
RowPtr LogicClientConfig::GetUIResConf(std::string_view name) {
    TryInitGetFunc(GET_FUNC::GetUIResConf);
    return Indexes::Get(m_Index->m_UIResConfList, name);
}

bool LogicClientConfig::OnLoadClientRoleTemplate() {
    auto& index = m_Index->m_ClientRoleTemplateConfList;
    index.clear();
    const TablePtr table = GetTable("ClientRoleTemplate");
    if (!table) return false;
    // A cell without a value counts as 255, so such a row is found only by asking for 255. Of two
    // rows with the same pair, the later one stays.
    for (const RowPtr& row : table->AllData())
        index[Indexes::BytePair(row->GetByte("Role", 255), row->GetByte("Sex", 255))] = row;
    return true;
}
RowPtr LogicClientConfig::GetClientRoleTemplateConf(std::uint8_t roleType, std::uint8_t sex) {
    TryInitGetFunc(GET_FUNC::GetClientRoleTemplateConf);
    return Indexes::Get(m_Index->m_ClientRoleTemplateConfList, Indexes::BytePair(roleType, sex));
}
RowPtr LogicClientConfig::GetClientRoleTemplateConf(std::uint8_t role) { return GetRow("ClientRoleTemplate", role); }

bool LogicClientConfig::OnLoadAnimatorState() {
    auto& index = m_Index->m_AnimatorState;
    index.clear();
    const TablePtr table = GetTable("AnimatorState");
    if (!table) return false;
    for (const RowPtr& row : table->AllData()) {
        const DBCList states = row->GetDBCList("State");
        // Such a row gets no entry, so a lookup of its id finds nothing rather than an empty map.
        if (states.empty()) continue;
        Map<std::int32_t, DBCPtr> byKey;
        for (std::size_t i = 0; i < states.size(); ++i)
            if (!byKey.TryAdd(states[i].KeyInt, states.Share(i)))
                Debug::LogErrorFormat("AnimatorState {0} lists the state {1} twice", row->FirstInt(), states[i].KeyInt);
        // For a repeated id, as for a repeated state above, the first one stays and the later one
        // is only logged.
        if (!index.try_emplace(row->FirstInt(), std::move(byKey)).second)
            Debug::LogErrorFormat("the table AnimatorState lists {0} twice", row->FirstInt());
    }
    return true;
}
const LogicClientConfig::Map<std::int32_t, DBCPtr>* LogicClientConfig::GetAnimatorStateInfo(std::int32_t id) {
    TryInitGetFunc(GET_FUNC::GetAnimatorStateInfo);
    return Indexes::Find(m_Index->m_AnimatorState, id);
}

bool LogicClientConfig::OnLoadPvpLevelConfig() {
    auto& index = m_Index->m_PvpLevelConfigList;
    index.clear();
    const TablePtr table = GetPvpLevelTB();
    if (!table) return false;
    // The position in this list is the rank in the key: 0 to 5 are Bronze, 6 to 10 Silver, 11 to
    // 15 Golden. Moving a pair changes what a pvpRank passed to GetPvpLevelConfig means.
    static constexpr const char* ranks[][2] = {
        {"BronzeExp0", "BronzeReward0"}, {"BronzeExp1", "BronzeReward1"}, {"BronzeExp2", "BronzeReward2"},
        {"BronzeExp3", "BronzeReward3"}, {"BronzeExp4", "BronzeReward4"}, {"BronzeExp5", "BronzeReward5"},
        {"SilverExp1", "SilverReward1"}, {"SilverExp2", "SilverReward2"}, {"SilverExp3", "SilverReward3"},
        {"SilverExp4", "SilverReward4"}, {"SilverExp5", "SilverReward5"}, {"GoldenExp1", "GoldenReward1"},
        {"GoldenExp2", "GoldenReward2"}, {"GoldenExp3", "GoldenReward3"}, {"GoldenExp4", "GoldenReward4"},
        {"GoldenExp5", "GoldenReward5"}};
    for (const RowPtr& row : table->AllData()) {
        const std::int32_t level = row->GetInt("Level", -1);
        if (level == -1) continue;
        std::uint8_t rank = 0;
        for (const auto& [exp, reward] : ranks) {
            // The key holds the level as one byte, so levels have to stay within 0 to 255; 257
            // would share the keys of 1.
            const std::uint16_t key = Indexes::BytePair(rank++, static_cast<std::uint8_t>(level));
            // A level fills all sixteen ranks, so a repeated one already fails at rank 0. The
            // break logs it once instead of sixteen times, and the first row's values stay.
            if (!index.try_emplace(key, row->GetInt(exp, -1), row->GetInt(reward, -1)).second) {
                Debug::LogErrorFormat("the table PvpLevel lists the level {0} twice", level);
                break;
            }
        }
    }
    return true;
}
const PvpLevelConfig* LogicClientConfig::GetPvpLevelConfig(std::uint8_t pvpRank, std::uint8_t pvpLevel) {
    TryInitGetFunc(GET_FUNC::GetPvpLevelConfig);
    return Indexes::Find(m_Index->m_PvpLevelConfigList, Indexes::BytePair(pvpRank, pvpLevel));
}

} // namespace ClientLogic
