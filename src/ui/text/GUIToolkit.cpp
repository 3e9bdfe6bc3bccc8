/*
 * Builds texts from numbers, lists and skill descriptions, and looks up rows of the rune and
 * effect tables. ParseDesc first settles the choices in angle brackets, then hands each piece in
 * braces to ParseDescCode, which finds an effect row and turns its values into a damage figure.
 * The public lookups reach the two row maps through Updated(), which refills them when the watched
 * tables have changed. Code that reads a map without that call may see old rows.
 */
#include "ui/text/GUIToolkit.h"

#include "base/Numbers.h"
#include "base/Text.h"
#include "logic/config/LogicClientConfig.h"
#include "logic/records/combat/SkillRecords.h"
#include "logic/session/LogicClient.h"
#include "logic/support/Debug.h"
#include "presentation/stages/WorldAccess.h"
#include "world/battle/Battle.h"
#include "world/roles/RoleAttribute.h"
#include "world/roles/RoleManager.h"

using namespace ClientLogic;

namespace {

// Unique only while minor stays within 0 to 9: (3, 2) gives 32, and so would (2, 12). Widening
// before the product keeps a large major from overflowing.
std::int64_t Key(int major, int minor) { return std::int64_t{major} * 10 + minor; }

template<class Rows>
RowPtr Find(const Rows& rows, std::int64_t key) {
    const auto found = rows.find(key);
    return found == rows.end() ? nullptr : found->second;
}

// In a cost entry the value names the kind and the key holds the quality. The first match wins. A
// null row gives an empty list and so null, and a key that is no number matches no quality.
DBCPtr CostOf(const RowPtr& row, std::string_view kind, int qua) {
    const DBCList costs = row ? row->GetDBCList("Cost") : DBCList();
    for (std::size_t i = 0; i < costs.size(); i++)
        if (costs[i].StrValue() == kind && base::ParseInt32(costs[i].KeyStr().value_or("")) == qua)
            return costs.Share(i);
    return nullptr;
}

/// Whether it is a tag of the text field, such as "color=red", "/color" or "b". These stand in the same brackets as
/// choices.
bool IsTag(std::string_view content) {
    constexpr std::string_view letters = "bius"; // bold, italic, underlined, struck out
    return content.starts_with('/') || content.find('=') != content.npos ||
           (content.size() == 1 && letters.find(content) != letters.npos);
}

/// A group is at least one character in angle brackets, on one line.
std::string FillChoices(const std::string& desc, std::size_t quality) {
    // The scan runs over desc while replacements go into result, so positions and views stay
    // valid. With quality 1, "<10,20,30>" becomes "20"; with quality 3 there is no such part and
    // the group stays.
    std::string result = desc;
    for (std::size_t open = desc.find('<'); open != desc.npos; open = desc.find('<', open + 1)) {
        // Starting two further on demands at least one character between the brackets.
        const std::size_t close = desc.find('>', open + 2);
        // Without a closing bracket from here on, no later group can be complete either.
        if (close == desc.npos) break;
        const std::string_view group = std::string_view(desc).substr(open, close + 1 - open);
        // The search goes on right behind this bracket, so a group that opens after the line break
        // is still found.
        if (group.find('\n') != group.npos) continue;
        const auto parts = base::Split(group.substr(1, group.size() - 2), ",");
        const bool isTag = parts.size() == 1 && IsTag(parts[0]);
        if (!isTag && quality < parts.size()) result = base::Replace(result, group, parts[quality]);
        open = close;
    }
    return result;
}

float MainAttack() {
    const Role* role = Client::CurrentRole();
    const float own = role ? role->Attribute().GetAttrByIndex(EnumComAttr_ATTACK) : 0;
    if (!Battle::IsPVPBattle()) return own;
    // In a fight against players the role's own value isn't kept up to date.
    const float told = RoleAttribute::ToldAttack(LogicPlayer());
    return told > 0 ? told : own;
}

// Reads up to c[6], so the caller must check for seven values. c[3] is a percentage of the attack,
// c[4] one on top of that, c[5] one on the growth by level; c[2] and c[6] are added flat. With
// attack 1000, c[2] to c[6] = 50, 120, 10, 0, 5, level 3, level parameter 20 and rune level 1:
// 1200 * 1.1 + 50 + 40 + 5 = 1415.
float Damage(std::span<const std::int32_t> c, const SkillInfo& skill) {
    const auto f = [](std::int64_t value) { return static_cast<float>(value); };
    const float basic = MainAttack() * f(c[3]) / 100;
    // Level 1 adds nothing here, as the factor is the level less one.
    const float growth = (f(c[5]) / 100 + 1) * f(std::int64_t{skill.Level - 1} * skill.GetSkillLevelParam());
    // At rune level 1 the stars of the rune don't count; the share by rune level would be 0
    // anyway.
    if (skill.RuneLevel == 1) return basic * (f(c[4]) / 100 + 1) + f(c[2]) + growth + f(c[6]);
    const float byRune = f(skill.GetRuneLevelParam()) / 100 * f(skill.RuneLevel - 1);
    return basic * (f(c[4]) / 100 + 1 + byRune) + f(c[2]) + growth + f(c[6]) +
           f(std::int64_t{skill.GetRuneStarParam()} * skill.RuneStar);
}

} // namespace

std::string GUIToolkit::GetFormatString(const base::VariantList& values) {
    std::string text;
    for (const base::Variant& value : values) text += value.Print();
    return text;
}

// 105 gives "一零五", with no words for tens or hundreds.
std::string GUIToolkit::FormateToChineseNum(std::int64_t num) {
    constexpr const char* Digits[]{"零", "一", "二", "三", "四", "五", "六", "七", "八", "九"};
    std::string text;
    for (const char digit : std::to_string(num))
        if (digit != '-') text += Digits[digit - '0'];
    return text;
}

// The last text gets the flag too: "a" and "b" with "," give "a,b,".
std::string GUIToolkit::PrintStrings(std::span<const std::string> texts, std::string_view flag) {
    std::string all;
    for (const std::string& text : texts) all.append(text).append(flag);
    return all;
}

GUIToolkit& GUIToolkit::Updated() {
    GUIToolkit& self = Instance();
    if (!self.tables_.HaveChanged()) return self;
    // The old rows must go first: try_emplace keeps what a key already holds, so a changed row
    // would not get in.
    self.rune_star_table.clear();
    if (const TablePtr table = Config().GetTable("RuneStarUp"))
        for (const RowPtr& row : table->AllData())
            self.rune_star_table.try_emplace(Key(row->GetInt("Stage", -1), row->GetInt("Star", -1)), row);
    self.m_EffectTableID.clear();
    // The order matters: where both tables have the same table id and quality, the row from
    // "Effect" stays.
    for (const char* table : {"Effect", "Effect2"}) self.LoadEffectData(table);
    return self;
}

RowPtr GUIToolkit::GetStarUpData(int rank, int star) { return Find(Updated().rune_star_table, Key(rank, star)); }

DBCPtr GUIToolkit::GetRuneStarUpItems(int rank, int star, int qua) {
    return CostOf(GetStarUpData(rank, star), "CC_ITEMS", qua);
}

DBCPtr GUIToolkit::GetRuneStarUpCoins(int rank, int star, int qua) {
    return CostOf(GetStarUpData(rank, star), "CC_COINS", qua);
}

// Adds to the map without clearing it, which is left to Updated(). A missing table adds nothing.
void GUIToolkit::LoadEffectData(const char* name) {
    const TablePtr table = Config().GetTable(name);
    if (!table) return;
    for (const RowPtr& row : table->AllData()) {
        const int tableID = row->GetInt("TableID", INVALID_ID);
        const auto id = static_cast<std::uint16_t>(row->GetInt("ID", INVALID_ID));
        const std::uint8_t quality = row->GetByte("Quality", INVALID_ID);
        if (tableID != INVALID_ID && id != INVALID_ID && quality != INVALID_ID)
            m_EffectTableID.try_emplace(Key(tableID, quality), row);
    }
}

// For table id 12 and quality 3 it tries key 123, then 120.
RowPtr GUIToolkit::GetEffectData(int tabid, int qua) {
    const Rows& rows = Updated().m_EffectTableID;
    const RowPtr row = Find(rows, Key(tabid, qua));
    return row ? row : Find(rows, Key(tabid, 0));
}

std::string GUIToolkit::ParseDesc(std::string desc, const SkillInfo* skill) {
    if (!skill) return "";
    // Choices go first, so that one may stand inside braces: with quality 1, "{<101,102>,0}" is
    // "{102,0}" by the time it is read.
    desc = FillChoices(desc, skill->RuneQuality);
    std::string result;
    std::size_t done = 0;
    for (std::size_t open; (open = desc.find('{', done)) != desc.npos;) {
        const std::size_t close = desc.find('}', open);
        // An unclosed brace gives up the figures before it as well: what comes back has its
        // choices settled but its braces untouched.
        if (close == desc.npos) {
            Debug::LogError("配置出错了，描述格式{}不完整：" + desc);
            return desc;
        }
        result.append(desc, done, open - done).append(ParseDescCode(desc.substr(open, close + 1 - open), *skill));
        done = close + 1;
    }
    return result.append(desc, done);
}

// "{101,0}" asks row 101 for its "HARM" effect; another second part is taken as the effect's name.
// A table id that is no number is looked up as 0.
std::string GUIToolkit::ParseDescCode(const std::string& code, const SkillInfo& skill) {
    constexpr std::size_t ValuesOfAFormula = 7;
    if (!code.starts_with('{') || !code.ends_with('}')) return code;
    const auto parts = base::Split(std::string_view(code).substr(1, code.size() - 2), ",");
    if (parts.size() < 2) return code;
    const RowPtr row = GetEffectData(base::ParseInt32(parts[0]).value_or(0), skill.RuneQuality);
    // A missing row shows as 0, while a missing effect leaves the braces in the text.
    if (!row) return "0";
    const DBCPtr effect = row->GetSubDBCByValueStr("BaseEffect", parts[1] == "0" ? "HARM" : std::string_view(parts[1]));
    // Damage() indexes up to the seventh value without checking.
    if (!effect || effect->IntArray.size() < ValuesOfAFormula) return code;
    return std::to_string(base::ToInt32(Damage(effect->IntArray, skill)));
}
