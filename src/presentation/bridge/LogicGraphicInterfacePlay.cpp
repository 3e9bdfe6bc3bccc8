/*
 * Passes what the game logic has learnt about items, quests, teams, guilds, achievements and the
 * like on to the screens, mostly as UI events sent with Raise. Where the world itself has to
 * change, the handlers also call its managers or refresh the plates over the characters' heads.
 * The managers and the main character can be absent, so they are tested for and that part is
 * skipped. Quest removal, fashion changes and team updates take effect before their event, so that
 * a listener who asks back finds the new state.
 */
#include "guide/WizardManager.h"
#include "logic/modules/activities/CarnivalLogic.h"
#include "logic/modules/items/ItemLogic.h"
#include "logic/modules/social/TeamLogic.h"
#include "logic/protocol/activities/AchieveMessages.h"
#include "logic/protocol/activities/CarnivalMessages.h"
#include "logic/protocol/items/CollectionMessages.h"
#include "logic/protocol/items/ItemMessages.h"
#include "logic/protocol/player/SceneEventMessages.h"
#include "logic/protocol/quests/DailyQuestMessages.h"
#include "logic/protocol/quests/NpcMessages.h"
#include "logic/protocol/quests/QuestMessages.h"
#include "logic/records/activities/WishRecords.h"
#include "logic/records/social/GuildRecords.h"
#include "logic/support/Debug.h"
#include "media/sound/MusicController.h"
#include "platform/PelwinSdk.h"
#include "presentation/bridge/LogicGraphicInterface.h"
#include "presentation/bridge/Raise.h"
#include "presentation/combat/CharacterAutoCombatLogic.h"
#include "presentation/stages/WorldAccess.h"
#include "ui/hud/RoleHeadPanel.h"
#include "ui/panels/PanelManager.h"
#include "update/UpdatePanel.h"
#include "world/mission/MissionManager.h"
#include "world/roles/RoleManager.h"
#include "world/scene/MapCopyManager.h"
#include "world/story/ChatManager.h"
#include "world/story/StoryManager.h"

namespace Client {

using namespace ClientLogic;

namespace {

void TellFollower() {
    if (const auto& player = MainCharacter()) player->AutoCombatLogic().OnTeamUpdate();
}

/// Mates have colours and marks of their own, and no bar that shows them as enemies.
void UpdatePlayerPlates() {
    const auto& characters = CharacterManager::Instance().GetCharacters();
    // The size is read again on each round and no iterator is kept, as the list can shrink during
    // a call inside the loop.
    for (std::size_t i = 0; i < characters.size(); ++i) { // asking for a name may find the connection lost
        // A Ref of its own and not a reference into the list, so that it can still be tested after
        // UpdateHeadUI.
        const base::Ref<Character> character = characters[i];
        const auto player = LogicObjects().GetClientPlayer(character->GetUniqueID());
        if (!player || !character->BoundAvatar()) continue;
        character->BoundAvatar()->UpdateHeadUI();
        // The bar is hidden after UpdateHeadUI, so that the refresh can't undo it.
        if (character && character->HeadPanel() && LogicModule<TeamLogic>().IsFriend(player->GetCharGUID()))
            character->HeadPanel()->ShowHP(false);
    }
}

/// The monsters that somebody has a claim to show whether that is a mate.
void UpdateClaimedPlates() {
    const auto& characters = CharacterManager::Instance().GetCharacters();
    for (std::size_t i = 0; i < characters.size(); ++i) {
        const auto monster = characters[i]->GetClientMonster();
        auto* avatar = characters[i]->BoundAvatar();
        if (avatar && monster && monster->GetModelInfo().OwnerGUID != INVALID_ID) avatar->UpdateHeadUI();
    }
}

} // namespace

void LogicGraphicInterface::OnItemUpdate(const PDUpdateItem& input, const DItem& old_item) {
    const BOX_POS& pos = input.BoxPos;
    // Only a new add looks the item up; otherwise the pointer is null and no gain is told. The
    // event carries the gain and not the total: a stack that grows from 5 to 8 raises it with 3.
    if (const DItem* item = input.IsNewAdd ? LogicModule<ItemLogic>().GetItem(pos) : nullptr; item && item->IsValid())
        Raise(UI_EVENT_ITEM_ADD_STACK, pos.BoxType, pos.BoxIndex, item->StackCount - old_item.StackCount);
    // The ID is the one from before the change, so listeners have to look into the slot for what
    // it holds now.
    Raise(UI_EVENT_ITEM_UPDATE, pos.BoxType, pos.BoxIndex, old_item.ItemID, static_cast<bool>(input.IsNewAdd));
}

void LogicGraphicInterface::OnItemBoxUpdate(uint8_t box_type, bool init_data) {
    const auto player = MainCharacter();
    // On a server map the boxes wait for the main character; on a local map they are told without
    // him.
    if (!World() || (!player && IsServerMap())) return;
    if (box_type == ItemBoxType::Equip && player)
        UpdateCharModelInfo(player->GetClientLogicObj().Get(), player.Get(), UPDATE_PLAYER_MODEL_INFO);
    const DItemBox* box = LogicModule<ItemLogic>().GetItemBox(box_type);
    Raise(UI_EVENT_BOX_UPDATE, box_type, init_data, box ? static_cast<int>(box->GetMaxNum()) : 0);
}

void LogicGraphicInterface::OnRewardItemMessage(const PDItemRewardNoticeResult& input) {
    using Notice = PDItemRewardNoticeResult;
    if ((input.NoticeType == Notice::OfCopyMap || input.NoticeType == Notice::OfOtherCopyMap) && Man::Copy())
        Man::Copy()->FinshReward();
    // Count and item are told for PvP only and stay 0 for other notices. A PvP list of three whose
    // first entry has an ItemNum of 2 gives 3 and that entry's ID; with an ItemNum of 0 it gives 3
    // and 0.
    const int count = input.NoticeType == Notice::OfPvp ? input.ItemList.GetSize() : 0;
    const std::uint32_t item = count > 0 && input.ItemList[0].ItemNum > 0 ? input.ItemList[0].ItemID : 0;
    Debug::Log("--------------------------------------------------------显示奖励界面", input.NoticeType);
    Raise(UI_EVENT_REWARD_ITEM_RESULT, input.NoticeType, count, item);
}

void LogicGraphicInterface::OnFashionUse(int fashion_id) {
    OnFashionUpdate(fashion_id);
    Raise(UI_EVENT_FASHION_USE, fashion_id);
}

void LogicGraphicInterface::OnFashionUnuse(int fashion_id) {
    OnFashionUpdate(fashion_id);
    Raise(UI_EVENT_FASHION_UNUSE, fashion_id);
}

void LogicGraphicInterface::OnWishInfoUpdate(const WishInfo& new_info, const WishInfo& old_info) {
    // A wish's values go out only when it becomes valid after an invalid one. Other changes, its
    // end among them, reach the listeners as four zeros.
    if (new_info.IsValid() && !old_info.IsValid())
        Raise(UI_EVENT_WISHINFOUPDATE, new_info.Bless, new_info.Quality, new_info.Star, new_info.WishID);
    else
        Raise(UI_EVENT_WISHINFOUPDATE, 0, 0, 0, 0);
}

void LogicGraphicInterface::OnServiceResult(const PDNpcServiceResult& input) {
    const auto result = [&](int index) { return static_cast<int>(input.ResultArg[index]); };
    const int service = input.ServiceType;
    Raise(UI_EVENT_NPC_SERVICE_RESULT, service, input.CmdID, input.Result, result(0), result(1), result(2), result(3));
    // These two come before the test of Result, so they are raised for a failed attempt too.
    if (service == NPC_SERVICE_SKILL_LEVELUP) Raise(UI_EVENT_SKILL_UPDATE, 0);
    if (service == NPC_SERVICE_RUNE_STAGEUP) Raise(UI_EVENT_RUNE_STAGEUP);
    if (input.Result != 0) return;
    if (service == NPC_SERVICE_COMPOSE_RUNE) Raise(UI_EVENT_RUNE_ACTIVE, result(0));
    // A composed rune thus raises two events, first that it is active and then that it has
    // changed. A successful stage-up also comes here, after its own event above.
    if (service == NPC_SERVICE_COMPOSE_RUNE || service == NPC_SERVICE_RUNE_LEVELUP ||
        service == NPC_SERVICE_RUNE_STARUP || service == NPC_SERVICE_RUNE_STAGEUP)
        Raise(UI_EVENT_RUNE_UPDATE, result(0));
}

void LogicGraphicInterface::OnInitQuest() {
    if (MissionManager* missions = Man::Mission()) missions->InitMissionInfo();
}

void LogicGraphicInterface::OnAcceptQuest(uint16_t quest_id) {
    PelwinSdk::Instance().QuestTrackBegin(std::to_string(quest_id));
    if (UpdatePanel* update = PanelManager::UpdateTipsIfAny()) update->CheckUpdateTailPack(quest_id);
    MissionManager* missions = Man::Mission();
    if (!missions) return;
    missions->OnAcceptQuest(quest_id);
    missions->TryStartMission(quest_id, true);
}

void LogicGraphicInterface::OnSubmitQuest(uint16_t quest_id) {
    PelwinSdk::Instance().QuestTrackEnd(std::to_string(quest_id));
    // Removed before the event, so a listener that goes through the missions no longer meets this
    // one. A quest removed without being submitted doesn't end its tracking here.
    OnRemoveQuest(quest_id);
    Raise(UI_EVENT_QUEST_SUBMIT, quest_id);
}

void LogicGraphicInterface::OnRemoveQuest(uint16_t quest_id) {
    if (MissionManager* missions = Man::Mission()) missions->RemoveMission(quest_id);
}

void LogicGraphicInterface::OnUpdateQuest(uint16_t quest_id) {
    if (MissionManager* missions = Man::Mission()) missions->UpdateMissionInfo(quest_id);
    if (const auto& player = MainCharacter(); player && World())
        player->DoEvent(CHARACTGER_EVENT::MAIN_PLAYER_QUEST_UPDATE, base::ObjectRef(player), quest_id);
}

void LogicGraphicInterface::OnPlayerScenario(const PDPlayScenario& input) {
    StoryManager* stories = Man::Story();
    // Tested before the roles are cleared, so that they don't vanish for a story nobody can start.
    if (!stories) return;
    // The actors of one that is being told stay until its end.
    if (RoleManager* roles = stories->IsRuning() ? nullptr : Man::Roles()) roles->ClearRole();
    stories->StartWhenFree(input.ScenarioID);
}

void LogicGraphicInterface::OnNotifyClient(const PDNotifyClient& input) {
    enum { ChatStory = 0, Music = 1 };
    if (input.Type == Music) MusicController::Instance().PlayBG(input.ValueID, true);
    if (input.Type == ChatStory && Man::Chat()) Man::Chat()->ShowChatStory(input.ValueID, 1.0f);
}

void LogicGraphicInterface::OnWizardID(const CustomArray<DKeyValue>& /*list*/) {
    if (WizardManager* guide = Man::Wizard()) guide->OnWizardID();
}

void LogicGraphicInterface::OnInitWizardData() {
    if (WizardManager* guide = Man::Wizard()) guide->OnInitWizardData();
    Raise(UI_EVENT_UPDATE_CLIENT_SETTING);
}

void LogicGraphicInterface::TeamInfoUpdate(uint8_t team_type) {
    TellFollower();
    UpdatePlayerPlates();
    UpdateClaimedPlates();
    Raise(UI_EVENT_TEAM_INFO_UPDATE, team_type);
    // A team that isn't found or is no longer valid gets the first event only, as it has no key to
    // tell.
    if (const TeamData* team = LogicModule<TeamLogic>().GetTeamData(team_type); team && team->IsValid())
        Raise(UI_EVENT_PVP_TEAM_UPDATE, team_type, team->TeamKey);
}

void LogicGraphicInterface::OnUpdateTeamRealInfo(const PDTeamUpdateRealTimeInfo& input) {
    TellFollower();
    Raise(UI_EVENT_TEAM_REAL_INFO_UPDATE, input.CharGUID);
}

void LogicGraphicInterface::TeamNotice(uint8_t team_type, uint64_t char_guid, int result, int64_t param) {
    constexpr int Matched = 6;
    if (result == Matched) Raise(UI_EVENT_TEAM_MATCH_SUCCESS, team_type, char_guid, static_cast<int>(param));
}

void LogicGraphicInterface::OnLeaveTeamEnd(const TeamData& /*old_team_data*/, uint8_t team_type, uint64_t char_guid) {
    Raise(UI_EVENT_LEAVE_TEAM_END, team_type, char_guid);
    // Once the team is left, an owner who was a mate may no longer be one, so the claimed
    // monsters' plates are refreshed.
    UpdateClaimedPlates();
}

void LogicGraphicInterface::OnMailNew(uint64_t mail_id) {
    Raise(UI_EVENT_MAIL_NEW, std::to_string(mail_id));
    Debug::Log(static_cast<int>(UI_EVENT_MAIL_NEW), " ", mail_id);
}

void LogicGraphicInterface::OnGuildPendRedPacketUpdate(uint16_t index, const PendRedPacketInfo& new_info,
                                                       const PendRedPacketInfo& old_info) {
    // Giver and price are told only for a packet that has just appeared; an update or a removal
    // sends zeros with its index.
    const bool isNew = new_info.IsValid() && !old_info.IsValid();
    Raise(UI_EVENT_GUILDPENDREDPACKETUPDATE, index, isNew ? new_info.CharGUID : 0, isNew ? new_info.Price : 0);
}

void LogicGraphicInterface::OnGuildRedPacketUpdate(uint16_t index, const RedPacketInfo& new_info,
                                                   const RedPacketInfo& old_info) {
    // Who has given the packet, or who has last taken a share.
    std::uint64_t guid = 0;
    std::uint32_t price = 0;
    // Valid before and after means that the packet was there already, so the change to look for is
    // a share taken from it.
    const bool isKnown = new_info.IsValid() && old_info.IsValid();
    if (isKnown) {
        // Looks for members that the old list lacks. With A and B before and A, B and C now, C and
        // his share are told; with several new ones the last in the list wins, and with none both
        // values stay 0.
        for (const auto& member : new_info.MemberList)
            if (std::ranges::count(old_info.MemberList, member.CharGUID, &RedPacketMemberInfo::CharGUID) == 0)
                std::tie(guid, price) = std::tie(member.CharGUID, member.Price);
    } else if (new_info.IsValid()) {
        std::tie(guid, price) = std::tie(new_info.CharGUID, new_info.Price);
    }
    Raise(UI_EVENT_GUILDREDPACKETUPDATE, index, isKnown, guid, price);
}

void LogicGraphicInterface::OnAchieveTitleUpdate(uint8_t update_type, int title_id, uint32_t /*update_time*/) {
    constexpr int Worn = 2;
    Raise(UI_EVENT_ACHIEVE_UPDATE, update_type, title_id);
    // Looked up after the event, as its handlers may have changed the plate.
    RoleHeadPanel* plate = MainCharacter() ? MainCharacter()->HeadPanel() : nullptr;
    if (plate && update_type == Worn) plate->SetActiveByTitleID(title_id);
}

void LogicGraphicInterface::OnAchieveUpdate(const PDAchieveUpdate& input) {
    constexpr int UnderWay = 1;
    if (input.Info.State > UnderWay) Raise(UI_EVENT_ACHIEVEMENT_UPDATE, static_cast<int>(input.Info.AchieveID));
}

void LogicGraphicInterface::OnMallOpenResult(bool is_update) {
    if (!is_update) OnMallItemListUpdate();
}

void LogicGraphicInterface::OnCarnivalResult() {
    Raise(UI_EVENT_CARNIVAL_LIST);
    // The loading notice goes before the request, so it is out by the time the answer comes.
    Raise(UI_RETRIEVEINFO_LOADING);
    LogicModule<CarnivalLogic>().CarnivalListQuery_OnRequest(PDCarnivalQuery::CQT_CAN_JOIN_LIST);
}

void LogicGraphicInterface::OnAddMaxHangUpTime(uint32_t new_time, uint32_t old_time) {
    if (old_time < new_time) Raise(UI_EVENT_USE_OFFLINE_CARD, new_time, old_time);
}

void LogicGraphicInterface::OnWisperPieceUpdate(const PDWisperPieceUpdate& input, const WisperPiece& old_info) {
    const WisperPiece& piece = input.PieceInfo;
    // Finds the first flag that differs. Its place is told counting from 1: with 0, 1, 0 before
    // and 0, 1, 1 now it is 3. If the piece is another one or no flag has changed, 1 is told.
    const auto changed = std::ranges::mismatch(piece.FlagList, old_info.FlagList).in1;
    const bool isFound = piece.PieceID == old_info.PieceID && changed != piece.FlagList.end();
    Raise(UI_DRAGON_LANGUAGE_PICESUPDATE, piece.PieceID,
          isFound ? static_cast<int>(changed - piece.FlagList.begin()) + 1 : 1);
}

void LogicGraphicInterface::OnDailyQuestUpdate(uint8_t /*day*/, const DailyQuest& new_quest,
                                               const DailyQuest& old_quest) {
    constexpr int Rewarded = 2;
    // Only the step to the rewarded state has an event of its own, so a repeated message doesn't
    // announce the reward twice.
    if (new_quest.State == Rewarded && old_quest.State != Rewarded)
        Raise(UI_EVERYDAY_DAILYQUEST_REWARDED, static_cast<int>(new_quest.QuestID));
    else
        OnDailyQuestUpdateDay();
}

} // namespace Client
