/*
 * Handles the player's stored settings, flags, guide steps, star levels and star rewards, and the
 * messages on camp, branch, death and revival. Requests fill a packet and send it; the result
 * handlers store what comes back, where there is something to store, and then tell the graphic
 * interface. Settings live in the main player, while the other box is kept in m_OtherBox.
 */
#include "logic/modules/player/BaseLogic.h"
#include "logic/notices/GraphicInterface.h"
#include "logic/objects/ClientPlayer.h"
#include "logic/protocol/activities/WelfareMessages.h"
#include "logic/protocol/combat/CombatMessages.h"
#include "logic/protocol/player/CommandMessages.h"
#include "logic/protocol/player/PlayerMessages.h"
#include "logic/protocol/player/SceneObjectMessages.h"
#include "logic/session/LogicClient.h"

namespace ClientLogic {

namespace {

/// In place of the record with that key, else at the end. A full list takes no more.
template<class T>
void Put(CustomArray<T>& list, const T& record) {
    // A negative place means no match. With maps 3 and 8 in the star list, a record for 8
    // overwrites place 1, and one for 5 is added behind them.
    const int32_t place = list.Find(record);
    if (place < 0)
        list.Add(record);
    else
        list[place].CopyFrom(record);
}

} // namespace

void BaseLogic::ClientSetting_Request() { SendPacket(Request<PDClientSetting>()); }

void BaseLogic::ClientSetting_OnResult(const PDClientSettingResult& input) {
    // Replaces the settings as a whole, before the two notices, whose receivers may read them.
    GetMainPlayer().GetSetting().CopyFrom(input.Data);
    GetGraphicInterface().OnGetSettingData();
    GetGraphicInterface().OnInitWizardData();
}

void BaseLogic::OnGetRankBox_Request() { SendPacket(Request<PDGetOtherBox>()); }

void BaseLogic::OnGetRankBox_OnResult(const PDGetOtherBoxResult& input) {
    m_OtherBox.CopyFrom(input.OtherBox);
    GetGraphicInterface().OnGetOtherBox();
}

void BaseLogic::ClientDataFlag_Request(uint16_t flag_idx, bool flag) {
    // Without a connection nothing is sent, and the local flag stays unchanged too, so the two
    // sides don't drift apart.
    if (!GetMainPlayer().GetIsConnected()) return;
    Request<PDClientDataFlag> request;
    request->FlagIndex = flag_idx;
    request->Value = flag;
    SendPacket(std::move(request));
    // Set at once, without waiting for the answer. ClientDataFlag_OnResult writes the flag again
    // with the value received, so the answer has the last word.
    GetMainPlayer().GetSetting().CommonFlag.Set(flag_idx, flag);
}

void BaseLogic::ClientDataFlag_OnResult(const PDClientDataFlagResult& input) {
    GetMainPlayer().GetSetting().CommonFlag.Set(input.FlagIndex, input.Value);
    GetGraphicInterface().OnClientDataFlag(input.FlagIndex, input.Value);
}

// Unlike ClientDataFlag_Request, this changes nothing locally; the guide value is stored when the
// result arrives.
void BaseLogic::ClientDataUserGuide_Request(int32_t key, int32_t val, bool is_compare_data) {
    if (!GetMainPlayer().GetIsConnected()) return;
    Request<PDClientDataUserGuide> request;
    request->KeyVal.Key = key;
    request->KeyVal.Value = val;
    request->IsCompareData = is_compare_data;
    SendPacket(std::move(request));
}

void BaseLogic::ClientDataUserGuide_OnResult(const PDClientDataUserGuideResult& input) {
    auto& guides = GetMainPlayer().GetSetting().UserGuideList;
    Put(guides, input.KeyVal);
    // Receives the whole list, not just the key that changed.
    GetGraphicInterface().OnWizardID(guides);
}

void BaseLogic::OnMapStarLevel_OnResult(const PDMapStarLevelResult& input) { SetStarLevel(input.MapID, input.Level); }

void BaseLogic::SetStarLevel(uint16_t map_id, uint8_t star_level) {
    if (map_id == INVALID_ID) return;
    DMapStarLevel level;
    level.MapID = map_id;
    level.Level = star_level;
    // The received level replaces the stored one even when it is lower, and no notice goes out.
    Put(GetMainPlayer().GetSetting().StarLevelList, level);
}

void BaseLogic::OnStarReward_OnResult(const PDStarRewardResult& input) {
    auto& ranks = GetMainPlayer().GetSetting().MapRewardList;
    // The three indexes go from rank to section to reward, and each is tested before the next list
    // is opened. If one is out of range, nothing is marked and nobody is told.
    if (input.RankType >= ranks.GetMaxNum()) return;
    auto& sections = ranks[input.RankType].SectionList;
    if (input.SectionType >= sections.GetMaxNum()) return;
    auto& rewards = sections[input.SectionType].SectionRewardFlag;
    if (input.RewardIndex >= rewards.GetMaxNum()) return;
    rewards.Set(input.RewardIndex, true);
    GetGraphicInterface().OnStarReward();
}

void BaseLogic::OnSelectCamp_Request(uint8_t select_camp_type) {
    Request<PDSelectCamp> request;
    request->SelectCampType = select_camp_type;
    SendPacket(std::move(request));
}

void BaseLogic::SelectCamp_OnResult(const PDSelectCampResult& input) {
    // The camp is stored before the notice, so a receiver that asks the main player gets the new
    // one.
    GetMainPlayer().SetCampID(input.Camp);
    GetGraphicInterface().OnSelectCampResult(input);
}

void BaseLogic::OnCampSettlement(const PDCampSettlement& input) { GetGraphicInterface().CampSettlement(input); }

void BaseLogic::ChangeBranch_OnRequest() { SendPacket(Request<PDChangeBranch>()); }

void BaseLogic::ChangeBranch_OnResult(const PDChangeBranchResult& input) {
    // Just announces the branch. The player's own branch is set by PlayerDetail_OnResult when the
    // detail shows a change.
    GetGraphicInterface().OnChangeBranch(input.Branch);
}

void BaseLogic::OnPlayerDie(const PDPlayerDie& input) { GetGraphicInterface().OnPlayerDie(input); }

void BaseLogic::Relive_Request(uint8_t type) {
    Request<PDPlayerRelive> request;
    request->Type = type;
    SendPacket(std::move(request));
}

void BaseLogic::PlayerDie_OnResult() { GetGraphicInterface().OnPlayerDieResult(); }

} // namespace ClientLogic
