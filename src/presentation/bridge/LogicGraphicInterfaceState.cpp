/*
 * Brings the characters and the screens into line with the state of objects and of the player:
 * health, model, combat flags, properties, level, movement and transmission. OnUpdateObjBaseInfo
 * changes the model first, then handles health, and last has TellState compare old and new flags.
 * Server maps work on a Character and local maps on a Role, so several handlers branch on
 * IsServerMap. Listeners may remove a character or the world, which is why both are tested again
 * after some calls. A transmission starts in OnSkillTransmission and ends in OnObjGotoPos or
 * OnSkillTransmissionBreak.
 */
#include "common/framework/GlobleMessage.h"
#include "common/framework/Man.h"
#include "guide/WizardManager.h"
#include "logic/protocol/player/MoveMessages.h"
#include "logic/protocol/player/PlayerMessages.h"
#include "logic/protocol/player/SceneObjectMessages.h"
#include "platform/PelwinSdk.h"
#include "presentation/bridge/LogicGraphicInterface.h"
#include "presentation/bridge/Raise.h"
#include "presentation/characters/CharacterMoveLogic.h"
#include "presentation/combat/CharacterCombatLogic.h"
#include "presentation/combat/CharacterSelectLogic.h"
#include "presentation/objects/ComMotion.h"
#include "presentation/stages/WorldAccess.h"
#include "world/roles/RoleAttribute.h"
#include "world/roles/RoleBaseConfig.h"
#include "world/roles/RoleDataElement.h"
#include "world/roles/RoleManager.h"

namespace Client {

using namespace ClientLogic;
using base::Ref;
using base::Vec3;

namespace {

void OnHitPoints(const Ref<Character>& character, const ClientLogicObj& object, const PDLogicObjBaseInfo& old_info) {
    const std::int64_t before = old_info.GetRealHP(), now = object.GetBaseInfo()->GetRealHP();
    if (before == now) return;
    const bool isOther = !object.IsMainPlayer(); // the server tells of the player's own death and revival
    // A first update has no valid old state, so its earlier health of 0 isn't taken for a death.
    // Another's rise from 0 to 500 revives him before the event; a fall from 500 to 0 raises the
    // event first and lets him die after it.
    if (isOther && old_info.IsValid() && before == 0 && now > 0) character->CombatLogic().DoRelive();
    const auto id = static_cast<int>(object.GetObjID());
    const bool isTarget = id >= 0 && object.GetObjID() == LogicPlayer().GetMainTargetID();
    Raise(isTarget ? UI_EVENT_HP_UPDATE : UI_EVENT_HP_OTHER_UPDATE, id, before, now);
    if (character && isOther && now <= 0) character->CombatLogic().DoDie();
    if (character && character->BoundAvatar()) character->BoundAvatar()->UpdateHp();
}

/// The plate that a fight has brought up goes, or changes back.
void LeaveBattle(const Ref<Character>& character) {
    if (character && character->BoundAvatar())
        character->BoundAvatar()->RecycleHeadPanel(!character->IsShowHeadPanel());
}

void RaiseCurrencies(UI_EVENT_TYPE event, const DPlayerCurrencyBox& now, const DPlayerCurrencyBox& before) {
    for (int type = 0; type < now.Amount.GetSize(); ++type)
        if (now.Amount[type] != before.Amount[type]) Raise(event, type, before.Amount[type], now.Amount[type]);
}

void UpdateLocalRole(LogicGraphicInterface& sender) {
    GlobleMessage& messages = Man::Message();
    auto args = messages.argsCreator.CreatArgs<ArgsRole>(GlobleMSGType::PlayerDetailInfoUpdate);
    // CurrentRole may be null here; the message goes out all the same, and before the attributes
    // are worked out again, so its listeners still see the old ones.
    base::Deref(args).SetData(CurrentRole());
    messages.Send(base::ObjectRef(&sender), std::move(args));
    MainPlayer* role = CurrentRole();
    if (!role) return;
    const float before = role->Attribute().GetMaxHP();
    role->UpdateAtt();
    const float now = role->Attribute().GetMaxHP();
    // His health is set even if it stays the same: that tells the screens, which also show his other values.
    const bool isFilled = now != before && !role->IsDead();
    // A changed maximum fills him up: with 700 of 1000 and a new maximum of 1200 he gets 1200.
    // With the maximum still 1000, or if he is dead, the health he has is set again.
    role->Attribute().SetHP(isFilled ? now : role->Attribute().GetHP());
}

TargetSummary SummaryOf(const Role* role) {
    if (!role) return {};
    const RoleAttribute& attributes = role->Attribute();
    const auto& row = role->Data().LocalDatas();
    return {role->NickName(), role->Level(), base::ToInt32(attributes.GetHP()), base::ToInt32(attributes.GetMaxHP()),
            row && row->IsBoss};
}

} // namespace

void LogicGraphicInterface::OnUpdateObjBaseInfo(const ClientLogicObj& logic_obj, const PDLogicObjBaseInfo& old_info) {
    const Ref<Character> character = FindInWorld(logic_obj.GetObjID());
    const bool isMain = logic_obj.IsMainPlayer();
    if (!character) { // on a server map he is told of when he arrives
        if (isMain && World() && !IsServerMap()) TellState(logic_obj, old_info);
        return;
    }
    const PDLogicObjBaseInfo& info = *logic_obj.GetBaseInfo();
    if (info.Branch != old_info.Branch) {
        UpdateCharModelInfo(&logic_obj, character.Get(), UPDATE_PLAYER_MODEL_INFO);
        if (isMain) Raise(UI_EVENT_CHANGE_BERACH, info.Branch);
    }
    // The change of branch may have cost the character, hence the new test. A character whose
    // model ID is still 0 isn't rebuilt here.
    if (character && info.ModelID != old_info.ModelID && character->GetModelID() != 0)
        UpdateCharModelInfo(&logic_obj, character.Get(), UPDATE_AVATOR_INFO);
    if (!character) return;
    // Done at each update while he is rooted and not just when it begins, so a path begun in
    // between is cut as well.
    if (info.GetCombatStatus(STATUS_ROOTED)) character->MoveLogic().Halt();
    // Health comes before the flags, so a death or revival is done by the time the listeners hear
    // that the fight is over.
    OnHitPoints(character, logic_obj, old_info);
    TellState(logic_obj, old_info);
}

void LogicGraphicInterface::TellState(const ClientLogicObj& object, const PDLogicObjBaseInfo& old_info) {
    const Ref<Character> character = FindInWorld(object.GetObjID());
    const PDLogicObjBaseInfo& info = *object.GetBaseInfo();
    const bool isMain = object.IsMainPlayer();
    if (isMain) { // first, as whoever hears of it may have the server heard
        // A copy, because info belongs to the live object and goes on changing, while toldState_
        // stays at what was last told.
        if (!toldState_) toldState_ = std::make_unique<PDLogicObjBaseInfo>();
        toldState_->CopyFrom(info);
    }
    // Both are read before any event is raised, so that a listener who changes the object can't
    // alter what is told about the fight.
    const bool fought = old_info.GetBehaviorFlag(BEHAVIOR_IN_COMBAT), fights = info.GetBehaviorFlag(BEHAVIOR_IN_COMBAT);
    if (isMain && info.CombatStatus != old_info.CombatStatus) Raise(UI_EVENT_COMBAT_STATUS_UPDATE, old_info);
    if (isMain && info.BehaviorFlag != old_info.BehaviorFlag) Raise(UI_EVENT_BEHAVIOR_STATUS_UPDATE, old_info);
    // Plates matter for everybody, the battle event only for the player himself. The character may
    // be null on a local map, which LeaveBattle allows for.
    if (fought && !fights) LeaveBattle(character);
    if (isMain && fought != fights) Raise(UI_EVENT_IS_IN_BATTLE, fights);
    if (isMain && info.FormID != old_info.FormID) Raise(UI_EVENT_FORM_CHANGE, info.FormID, old_info.FormID);
}

void LogicGraphicInterface::OnUpdatePlayerDetail(const PDPlayerDetail& new_detail, const PDPlayerDetail& old_detail,
                                                 bool is_ushort_msg) {
    const PlayerDetail &now = new_detail.Detail, &before = old_detail.Detail;
    // A message with is_ushort_msg set, or one without a valid detail before it, counts as a first
    // filling: it gets the INIT events and no comparison of properties.
    const bool isUpdate = !is_ushort_msg && old_detail.IsValid();
    if (!isUpdate) Raise(UI_EVENT_INIT_DETAIL);
    if (!IsServerMap()) {
        UpdateLocalRole(*this);
        const int camp = now.BaseProp[PropertyType::CAMP_TID];
        if (!isUpdate || camp == before.BaseProp[PropertyType::CAMP_TID]) return;
        // Set before OnCampUpdate, so that whatever asks for the camp there gets the new one.
        LogicPlayer().SetCampID(camp);
        return OnCampUpdate(new_detail.ObjID);
    }
    Raise(UI_EVENT_PLAYER_UPDATE);
    // A first filling ends here, or its differences from an old detail that doesn't count would be
    // told as level-ups and gains.
    if (!isUpdate) return RaiseCurrencies(UI_EVENT_CURRENCY_INIT, now.CurrencyBox, before.CurrencyBox);

    const auto changed = [&](int index) { return now.ExtProp[index] != before.ExtProp[index]; };
    const auto raiseChange = [&](UI_EVENT_TYPE event, int index) {
        if (changed(index)) Raise(event, index, before.ExtProp[index], now.ExtProp[index]);
    };
    raiseChange(UI_EVENT_RUNE_CORE_UPDATE, PlayerPropertyType::RUNE_MASTER_LEVEL);
    if (changed(PlayerPropertyType::HONOR_LEVEL))
        Raise(UI_EVENT_HONOR_LEVEL_UP, now.ExtProp[PlayerPropertyType::HONOR_LEVEL]);
    raiseChange(UI_EVENT_RUNE_CORE_UPDATE, PlayerPropertyType::APPEARANCE_LEVEL);
    raiseChange(UI_EVENT_FASHION_UPDATE, PlayerPropertyType::APPEARANCE_EXP);
    if (changed(PlayerPropertyType::ACHIEVE_EXP)) Raise(UI_EVENT_ACHIEVEMENT_EXP_UPDATE);
    if (changed(PlayerPropertyType::VIP_LEVEL)) Raise(UI_EVENT_UPDATE_VIP_LEVEL_UP);
    if (changed(PlayerPropertyType::SITUATION_LEVEL)) Raise(UI_EVENT_UPDATE_SITUATION_LEVEL_UP);
    RaiseCurrencies(UI_EVENT_CURRENCY_UPDATE, now.CurrencyBox, before.CurrencyBox);
}

void LogicGraphicInterface::OnUpdatePropertyNotice(uint8_t type, uint16_t pid, int value, int /*value2*/) {
    constexpr int BaseProperty = 2;
    if (type != BaseProperty || pid != PropertyType::FIGHTING) return;
    // Taken from the stored detail, so this has to run before the detail receives the new value;
    // afterwards the two are equal and nothing is told.
    const int before = LogicPlayer().GetPlayerDetail().Detail.BaseProp[pid];
    // A step from 1200 to 1350 is told, and so is a fall; one from 0 isn't, so a first filling
    // stays silent.
    if (value != before && value > 0 && before > 0) Raise(UI_EVENT_FIGHT_UP_OPEN, before, value);
}

void LogicGraphicInterface::OnExpUp(bool is_add, int add_exp, int world_add, int prop_add) {
    const int before = LogicPlayer().GetPlayerDetail().Detail.ExtProp[PlayerPropertyType::EXP];
    const int now = is_add ? before + add_exp : before - add_exp;
    // With 100 stored, a gain of 50 is told as 100 and 150, a loss as 100 and 50. A gain needs
    // both values above zero, so one that starts from 0 isn't told; a loss goes out whatever the
    // values are.
    if (add_exp != 0 && (!is_add || (before > 0 && now > 0)))
        Raise(UI_EVENT_EXP_UPDATE, before, now, world_add, prop_add);
}

void LogicGraphicInterface::OnLockObj(uint32_t obj_id) {
    if (obj_id == INVALID_ID) return;
    // The same event leaves both branches, filled from a Character or from a Role. A Role that
    // isn't found is told as an empty summary.
    if (IsServerMap())
        TargetSummary::Of(FindChar(obj_id)).Raise(UI_EVENT_LOCK_OBJ, obj_id);
    else if (const RoleManager* roles = Man::Roles())
        SummaryOf(roles->FindRole(obj_id)).Raise(UI_EVENT_LOCK_OBJ, obj_id);
}

void LogicGraphicInterface::OnPlayerLevelUp(const PDObjLevelUp& obj, uint16_t old_level) {
    ClientMainPlayer& player = LogicPlayer();
    if (obj.ObjID != player.GetObjID()) return;
    if (const CharModel* model = player.GetCharModel(player.GetCharGUID()); model && model->IsValid())
        PelwinSdk::Instance().InitUserTrack(model->Name.GetString(), std::to_string(model->Level), TimeAPI::GetTime());
    WizardManager::Report(WizardConditionType::OnLevelUp);
    Raise(UI_EVENT_LEVEL_UP_OPEN, obj.NewLevel, old_level);
}

void LogicGraphicInterface::OnPlayerCustomDataUpdate(uint16_t propID) {
    auto* avatar = MainCharacter() ? MainCharacter()->BoundAvatar() : nullptr;
    if (avatar && CharacterManager::Instance().GetHeadFatiguePanelID() != -1) avatar->UpdateHeadUI();
    Raise(UI_EVENT_UPDATE_PLAYER_CUSTOM, propID);
}

void LogicGraphicInterface::OnObjMoveTo(const ClientObj& obj) {
    const Ref<Character> character = FindInWorld(obj.GetObjID());
    if (!character || !obj.IsMoving()) return;
    Vec3 target = ToVec3(obj.GetMovingInfo().DestPos);
    if (character->IsMagicObj()) return base::Deref(character->BoundAvatar()).SetTargetPos(target);
    if (character->IsDie()) return; // the dead lie where they are
    if (obj.IsPlayer()) {           // a second farther, so that it doesn't halt between two messages
        const Vec3 place = character->GetPosition(true);
        // From 0 towards 10 at a speed of 4 the target becomes 14.
        target += Horizontal(target - place).Normalized() * character->GetMoveSpeed();
    }
    // Worked out after the lengthening, so that the height fits the farther point.
    target = World()->GetClientPosition(target.x, target.z);
    if (character->GetActionType() != ACTION_MOVE) character->ChangeAction(ACTION_MOVE);
    // ChangeAction may have removed the character. The player steers himself, so the server's
    // targets count for him only while it is the one that moves him.
    if (!character || (obj.IsMainPlayer() && !obj.GetBaseInfo()->GetCombatStatus(STATUS_MOVED_BY_SERVER))) return;
    character->MoveLogic().GetPathList().clear(); // where he wanted to go himself is behind another corner now
    character->MoveTo(target, true, true);
}

void LogicGraphicInterface::OnObjMoveEnd(const ClientObj& obj, const POS& dest_pos, uint8_t /*end_type*/) {
    Character* character = FindInWorld(obj.GetObjID());
    // A player who can move decides for himself where he stops; he is put in place only while
    // something holds him.
    if (!character || !obj.GetBaseInfo() || (obj.IsMainPlayer() && obj.GetBaseInfo()->CanMove())) return;
    // Halted first, or the rest of his path could carry him on from the new place.
    character->MoveLogic().Halt();
    const Vec3 place = World()->GetClientPosition(dest_pos);
    auto& avatar = base::Deref(character->BoundAvatar());
    if (character->IsMagicObj()) avatar.SetTargetPos(place);
    if (avatar.IsUseVehicle()) return;
    character->SetPosition(place, true, character->IsSpecialObj() || character->Is3DMove());
    if (obj.IsMainPlayer()) character->BringObjectAlong();
}

void LogicGraphicInterface::OnUpdateObjSpeed(const ClientLogicObj& obj) {
    if (Character* character = FindInWorld(obj.GetObjID())) character->UpdateMoveSpeed();
}

void LogicGraphicInterface::OnUpdateObjDir(const ClientLogicObj& obj) {
    if (Character* character = FindInWorld(obj.GetObjID())) character->SetDirection(obj.GetDir(), true);
}

void LogicGraphicInterface::OnObjGotoPos(const PDGotoPos& input) {
    constexpr std::uint16_t EndOfTransmission = 0xFFFD;
    Character* character = FindInWorld(input.ObjID);
    if (!character) return;
    const StageWorld& world = *World();
    const Vec3 place = world.GetClientPosition(input.Pos);
    // Asked before PutTo, after which he may count as arrived.
    const bool wasMoving = !character->IsArrived();
    if (const auto* avatar = character->BoundAvatar(); !avatar || !avatar->IsWaitMove() || character->IsDie())
        character->SetDirection(input.Dir, true);
    character->PutTo(place);
    const bool isMain = character->IsMainPlayer();
    if (isMain && input.GotoType == EndOfTransmission)
        character->DoEvent(CHARACTGER_EVENT::CHARACTER_TRANSMISSION_END, base::ObjectRef(character),
                           world.GetTransmissionID(), static_cast<std::uint64_t>(world.GetTransmissionType()));
    Raise(UI_EVENT_GOTO_POS);
    if (!isMain) return;
    // His last wish may have crossed this on its way, so he tells of his stop.
    if (wasMoving && MainCharacter()) MainCharacter()->SetArrived(false);
    CharacterManager::Instance().StopMainPlayer();
    if (World()) World()->GetRouteManager().Resume(false);
    Raise(UI_EVENT_MAIN_PLAYER_TRANSMISSION_END);
}

void LogicGraphicInterface::OnSkillTransmission(int transmission_id, int time_out, uint16_t opt_type) {
    constexpr int Longest = 10; // in seconds
    if (!World() || !MainCharacter()) return;
    // Stored in the world because OnObjGotoPos reads ID and type back from there when the
    // transmission ends.
    World()->SetTransmissionID(transmission_id, opt_type);
    World()->GetRouteManager().WaitForTransmission(Longest);
    MainCharacter()->DoEvent(CHARACTGER_EVENT::CHARACTER_TRANSMISSION_START, {}, transmission_id, opt_type);
    Raise(UI_EVENT_ACTIVE_ENTER_TIMER, transmission_id, time_out, opt_type);
    CharacterManager::Instance().StopMainPlayer();
}

void LogicGraphicInterface::OnSkillTransmissionBreak(int /*transmission_id*/, uint16_t /*opt_type*/) {
    if (!World() || !MainCharacter()) return;
    World()->ClearTransmission();
    RouteManager& routes = World()->GetRouteManager();
    // If the player is steering, the route he was on is given up, or it would pull against him;
    // otherwise he walks on along it.
    const bool steers = Command().IsControlFadeIn() || Command().GetMotionDirection() != Vec3::Zero;
    steers ? routes.ClearPrePathInfo() : routes.WalkPrePath();
    MainCharacter()->DoEvent(CHARACTGER_EVENT::CHARACTER_TRANSMISSION_BREAK, {}, 0);
    // An ID of -1 with no time tells the timer that nothing is under way any more.
    Raise(UI_EVENT_ACTIVE_ENTER_TIMER, -1, 0, 0);
}

} // namespace Client
