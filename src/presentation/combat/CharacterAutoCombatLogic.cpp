/*
 * Lets the main player act by himself. HeartBeat runs a throttled step: while following is on,
 * FollowStep either deals with it by walking after the team member or returns false, and then
 * GetExecuteQuest and OnLocalCombat pick a skill and an opponent or walk back to the anchor.
 * ReadMember copies the member's map, place and object ID from the team's records, and the follow
 * methods work on that copy, so Follow has to set it up first. The subscribed events change the
 * mode, the anchor or the following between two steps.
 */
#include "presentation/combat/CharacterAutoCombatLogic.h"

#include "common/framework/Man.h"
#include "logic/modules/player/SceneLogic.h"
#include "logic/modules/social/TeamLogic.h"
#include "platform/SystemSetting.h"
#include "presentation/characters/CharacterEventArgs.h"
#include "presentation/characters/CharacterMoveLogic.h"
#include "presentation/combat/CharacterCombatLogic.h"
#include "presentation/combat/CharacterUseSkillLogic.h"
#include "presentation/objects/InterfaceCenter.h"
#include "presentation/scene/TriggerController.h"
#include "presentation/stages/Scene.h"
#include "presentation/stages/WorldAccess.h"
#include "world/login/NetworkInterface.h"
#include "world/mission/MissionManager.h"
#include "world/scene/MapInfo.h"
#include "world/story/StoryManager.h"

namespace Client {

using base::Vec3;
using Com::Define::UI_EVENT_TYPE;
using Com::Manager::UIEventManager;
using Self = CharacterMainPlayerAutoCombatLogic;

namespace {
/// Also while a story lets that rest.
bool WantsToFollow() { return Command().GetWantedAutoCombat() == AUTO_COMBAT_FOLLOW; }
bool IsRouting() { return World()->GetRouteManager().WorldRoute_IsValid(); }
} // namespace

Self::CharacterMainPlayerAutoCombatLogic(Character& owner)
    : CharacterObjLogic(owner), player_(dynamic_cast<CharacterMainPlayer&>(owner)) {
    Subscribe(CHARACTGER_EVENT::MAIN_PLAYER_AUTO_COBMAT, &Self::OnUpdateAutoCombat);
    Subscribe(CHARACTGER_EVENT::MAIN_PLAYER_ROUTE_END, &Self::OnRouteEnd);
    Subscribe(CHARACTGER_EVENT::MAIN_PLAYER_QUEST_UPDATE, &Self::OnQuestUpdate);
    Subscribe(CHARACTGER_EVENT::CHARACTER_ENTER_AREA, &Self::OnEnterArea);
    Subscribe(CHARACTGER_EVENT::CHARACTER_TRANSMISSION_END, &Self::OnTransmissionEnd);
}

void Self::CleanUp() {
    m_UseSkillFail = 0;
    m_LastPlayerPos = {};
    noWayTo_.clear();
}

void Self::HeartBeat(std::uint32_t tick) {
    constexpr std::uint32_t Interval = 200;
    if (!m_TriggerTimer.IsTimeout(tick, Interval, true)) return;
    WarnOfLowHealth();
    if (Command().GetWantedAutoCombat() == AUTO_COMBAT_INVALID) former_ = nullptr; // the player fights by himself
    if (!Command().IsOpenAutoCombat() || Command().IsControlFadeIn() || !World() || MainCharacter() != &player_) return;
    const int range = Engine::InterfaceCenter::Instance().Trigger().GetCurrentAreaSearchRange();
    m_MaxCombatRange = range == -1 ? m_MaxCombatBase : static_cast<float>(range);
    if (!Command().IsOpenFollow() || !FollowStep()) GetExecuteQuest();
}

void Self::WarnOfLowHealth() const {
    if (player_.IsDie() || player_.ContainsAreaMask(AREA_NO_LOW_HP_WARNING)) return;
    ClientLogic::ClientMainPlayer& logic = LogicPlayer();
    // Multiplying both sides avoids a division: at a threshold of 30 percent and 1000 maximum
    // health, 299 gives 29900 against 30000 and warns, 300 doesn't. The 100.0 makes it floating
    // point, so large health values can't overflow.
    if (logic.GetCurHP() * 100.0 < GetAutoCurPercent() * static_cast<double>(logic.GetMaxHP()))
        UIEventManager::Raise(UI_EVENT_TYPE::UI_EVENT_LOW_HP);
}

bool Self::IsFree() const { return !player_.IsDie() && !StoryManager::IsTelling() && !World()->IsInTransmission(); }

void Self::RouteTo(Vec3 place) const {
    World()->GetRouteManager().WorldRoute_FindPath(World()->GetMapID(), place.x, place.z, nullptr, false, true);
    // Where no way leads there, he has only been stopped. Still in his move, he would pass for somebody who has
    // arrived.
    if (World() && !IsRouting() && player_.GetActionType() == ACTION_MOVE) player_.ChangeAction(ACTION_IDLE);
}

void Self::Follow(std::uint64_t tar_guid) {
    if (tar_guid == LogicPlayer().GetCharGUID()) return;
    m_FollowID = tar_guid;
    m_LastTargetMapID = m_TargetObjID = INVALID_ID;
    m_LastTargetPos = {};
    m_IsTargetCombat = hasLeft_ = false;
    // The -1 stands for a player who is dead or has no world. It can't equal the 16-bit
    // m_TargetMapID, so a revival on another map doesn't count as leaving in HasLeft.
    lastMapID_ = World() && !player_.IsDie() ? World()->GetMapID() : -1;
    followEnd_.reset();
    memberWalk_.CleanUp();
    if (tar_guid != INVALID_ID) {
        if (World()) World()->GetRouteManager().ClearPrePathInfo(); // the latest wish counts
        ReadMember();
        // ReadMember comes first, because MemberPlace looks up the object ID and the position that
        // it stores. Taking the place now keeps the first FollowStep from mistaking it for a step
        // of the member.
        memberPlace_ = MemberPlace();
        Command().SetAutoCombat(AUTO_COMBAT_FOLLOW);
    } else if (WantsToFollow()) {
        Command().SetAutoCombat(AUTO_COMBAT_INVALID);
    }
}

void Self::OnTeamUpdate() {
    if (WantsToFollow() && !ReadMember()) Follow(INVALID_ID);
}

bool Self::ReadMember() {
    const auto* team = LogicModule<ClientLogic::TeamLogic>().FindTeamByMemberID(m_FollowID);
    const auto* member = team && team->IsValid() ? team->FindMemberInfo(m_FollowID) : nullptr;
    if (!member || !member->IsValid()) return false;
    if (std::exchange(m_TargetMapID, member->GetMapID()) != m_TargetMapID) hasLeft_ = false;
    m_TargetPos = member->RealInfo.Pos;
    m_TargetObjID = member->ObjID;
    return true;
}

bool Self::IsMemberFighting() const {
    const auto member = Character::GetClientLogicObj(m_TargetObjID);
    return member && member->GetBehaviorFlag().Get(BEHAVIOR_IN_COMBAT);
}

/// In a crowd he may have no character.
Vec3 Self::MemberPlace() const {
    const Character* member = FindChar(m_TargetObjID);
    return member ? member->GetPosition(true) : ToVec3(m_TargetPos);
}

std::optional<Vec3> Self::GetFollowGoal() {
    if (!Command().IsOpenFollow() || Command().IsControlFadeIn() || !World() || m_TargetMapID != World()->GetMapID())
        return {};
    // Either the route after the member is still running, or he stands within 1 unit of where it
    // ended. The distance is squared: 0.8 away gives 0.64 and counts, 1.2 gives 1.44 and doesn't.
    const bool isLed = m_IsFollowMove && IsRouting();
    if (!isLed && !(followEnd_ && SqrDistance(player_.GetPosition(true), *followEnd_) <= 1)) return {};
    constexpr std::uint32_t Pause = 4'000; // the server tells only now and then where somebody out of sight is
    // FollowStep restarts memberWalk_ when it finds the member's place changed. If that was last
    // at tick 10000, the answer at 13000 is still the zero vector, and at 15000 it is his place.
    const bool isWalking =
        memberWalk_.IsStart() && !memberWalk_.IsTimeout(ClientLogic::TimeAPI::GetTick(), Pause, false);
    return isWalking ? Vec3() : MemberPlace();
}

bool Self::HasLeft() {
    // A change of map counts as leaving when he comes from the member's map and doesn't arrive
    // where he was being led. Say the member goes from map 3 to 5 and returns to 3 while the
    // player is on his way through the door: his arrival on 5 matches m_LastTargetMapID, so he
    // hasn't left. Going from 3 to 7 by himself sets hasLeft_.
    const int map = World()->GetMapID(), last = std::exchange(lastMapID_, player_.IsDie() ? -1 : map);
    if (last != map) hasLeft_ = last == m_TargetMapID && static_cast<std::uint32_t>(map) != m_LastTargetMapID;
    return hasLeft_;
}

bool Self::FollowStep() {
    if (const Vec3 place = MemberPlace(); std::exchange(memberPlace_, place) != place) memberWalk_.Reset();
    // Compared before HasLeft runs, which overwrites lastMapID_ with the present map.
    const bool isElsewhere = lastMapID_ != -1 && lastMapID_ != World()->GetMapID();
    if (isElsewhere && !ReadMember()) { // the team has broken up on the way
        Follow(INVALID_ID);
        return true;
    }
    if (HasLeft()) return true; // until the other goes somewhere, too
    if (CheckFollow()) {
        m_IsTargetCombat = false;
        Follow_Continue();
        return true;
    }
    if (m_IsFollowMove && IsRouting()) return true; // a route that was given up never calls back
    // Once set, this outlasts the member's own fight, so the player can finish his opponents;
    // having to catch up with the member clears it.
    m_IsTargetCombat = m_IsTargetCombat || IsMemberFighting();
    // The fight may lead both far away.
    if (IsMemberFighting() || (m_IsTargetCombat && GetCurrentTarget())) Command().SetMainPlayerPosition(MemberPlace());
    // Without a fight to join the step ends here, and the player waits near the member instead of
    // looking for enemies.
    return !m_IsTargetCombat;
}

bool Self::CheckFollow() const {
    if (m_TargetObjID == INVALID_ID || !IsFree()) return false;
    const auto theirs = Character::GetClientLogicObj(m_TargetObjID), mine = player_.GetClientLogicObj();
    if (m_TargetMapID != World()->GetMapID() || !theirs) return true;
    const ClientLogic::POS place = FindChar(m_TargetObjID) ? theirs->GetPos() : m_TargetPos;
    return mine && mine->GetPos().DistIsFar(place, m_MaxCombatRange);
}

void Self::Follow_Continue() {
    if (m_TargetMapID == INVALID_ID || !m_TargetPos.IsValid() || !player_.GetClientLogicObj()) return;
    player_.CombatLogic().SetTargetID(INVALID_ID);
    former_ = nullptr;
    // The anchor travels with the member; otherwise OnLocalCombat would later walk the player back
    // to where the following began.
    Command().SetMainPlayerPosition(ToVec3(m_TargetPos));
    m_TargetMapID == World()->GetMapID() ? FollowOnMap() : FollowThroughDoor();
}

void Self::FollowOnMap() {
    // Forgetting the door makes the next change of map count as new in FollowThroughDoor.
    m_LastTargetMapID = INVALID_ID;
    if (player_.UseSkillLogic().IsBusyTick(0)) return;
    const bool isSame = m_TargetPos.GetDist_Sqr(m_LastTargetPos) == 0;
    const Vec3 place = player_.GetPosition(true);
    const bool isThere = followEnd_ && SqrDistance(place, *followEnd_) <= 1;
    if (isSame && (isThere || IsRouting() || !player_.IsArrived())) return; // the player may have somewhere else to go
    m_IsFollowMove = true;
    m_LastTargetPos = m_TargetPos;
    followEnd_.reset();
    World()->GetRouteManager().WorldRoute_FindPath(m_TargetMapID, m_TargetPos.X, m_TargetPos.Z,
                                                   {this, &Self::OnFollowEnd}, true, true);
    // His own place then passes for the end of the route, so isThere holds on the next step and
    // the same position isn't planned over and over.
    if (!IsRouting()) followEnd_ = place; // no way leads there
}

void Self::FollowThroughDoor() {
    constexpr int NoWayThere = 50312064;      // a text of the scripts
    constexpr std::uint32_t Patience = 5'000; // the server may not answer, or a blow breaks it off
    const bool isNew = std::exchange(m_LastTargetMapID, m_TargetMapID) != m_TargetMapID;
    if (!isNew && !doorTimer_.IsTimeout(ClientLogic::TimeAPI::GetTick(), Patience, false)) return;
    doorTimer_.Reset();
    const int door = LogicModule<ClientLogic::SceneLogic>().GetNewMapTransmission(m_TargetMapID);
    if (door != -1) {
        NetworkManager::Instance().NetInterface.Transmission_Request(door);
        World()->GetRouteManager().CleanUp();
    } else if (isNew) {
        // Raised for a new map only, so the message doesn't come back with each retry.
        UIEventManager::Raise(UI_EVENT_TYPE::UI_EVENT_ERROR_UPDATE, NoWayThere);
    }
}

void Self::OnTransmissionEnd(const Event& event) {
    const int map = World() ? World()->GetMapID() : -1;
    // The last two tests let through just a jump within the member's own map: after a change of
    // map lastMapID_ holds the old one until the next step. With a range of 40, landing 50 away
    // gives 2500 against 1600 and ends the following.
    if (!WantsToFollow() || event.arg1 == -1 || event.arg2 == ByDoor || map != m_TargetMapID || map != lastMapID_)
        return;
    if (SqrDistance(player_.GetPosition(true), MemberPlace()) > Square(m_MaxCombatRange))
        Follow(INVALID_ID); // the player has chosen to leave the other on their map
}

void Self::OnFollowEnd() {
    m_IsFollowMove = false;
    followEnd_ = player_.GetPosition(true);
    if (Character::GetClientLogicObj(m_TargetObjID)) m_IsTargetCombat = IsMemberFighting();
}

void Self::GetExecuteQuest() {
    const auto object = player_.GetClientLogicObj();
    if (!object) return;
    if (!object->GetBaseInfo()->CanUseSkill()) {
        if (!player_.IsArrived()) player_.MoveLogic().MoveEnd();
        return;
    }
    if (IsFree() && !player_.UseSkillLogic().IsBusyTick(0)) OnLocalCombat();
}

void Self::OnLocalCombat() {
    const Vec3 anchor = Command().GetMainPlayerPosition();
    // In AUTO_COMBAT_MOVE, or with an anchor of zero, nothing holds him and strayed stays 0, so
    // neither walk back to the anchor below happens.
    const bool isAnchored = Command().GetAutoCombatType() != AUTO_COMBAT_MOVE && anchor != Vec3::Zero;
    const Vec3 place = player_.GetPosition(true);
    const float strayed = isAnchored ? SqrDistance(place, anchor) : 0;
    if (strayed > Square(m_MaxCombatRange)) {
        // On the way back to the same anchor the route isn't planned again. With a range of 40, at
        // 50 units he turns back, and within 40 he may fight again; m_LastPlayerPos is then
        // cleared, so that straying anew plans a new route.
        if (!player_.IsArrived() && SqrDistance(m_LastPlayerPos, anchor) < 0.01f) return;
        m_LastPlayerPos = anchor;
        return RouteTo(anchor);
    }
    m_LastPlayerPos = {};

    const auto skill = GetSkillPos();
    if (!skill) return;
    constexpr std::uint32_t Memory = 5'000; // doors open, and enemies come out
    const std::uint32_t now = ClientLogic::TimeAPI::GetTick();
    std::erase_if(noWayTo_, [&](const auto& entry) {
        const Character* enemy = FindChar(entry.first);
        return !enemy || now - entry.second >= Memory || Paths().CanLineGo(place, enemy->GetPosition(true));
    });
    if (const base::Ref<Character> target = ChooseOpponent(now)) {
        player_.CombatLogic().SetTargetID(target->GetUniqueID());
        UseSkillAttackTarget(skill->pos, skill->skill_id, target.Get());
    } else if (strayed > 2 && !IsRouting()) {
        RouteTo(anchor);
    }
}

Character* Self::ChooseTarget() const {
    if (Character* present = GetCurrentTarget()) return present;
    const bool playersFirst = SystemSetting::Instance().AutoPlayerFirst();
    Character* first = playersFirst ? GetTargetPlayer(true) : GetTargetMonster();
    if (first) return first;
    return playersFirst ? GetTargetMonster() : GetTargetPlayer(true);
}

void Self::Approach(const Character& target) {
    const std::uint32_t id = target.GetUniqueID();
    RouteTo(target.GetPosition(true)); // scripts hear of it
    if (!IsRouting()) noWayTo_[id] = ClientLogic::TimeAPI::GetTick();
}

void Self::OnUpdateAutoCombat(const Event& event) {
    Command().SetAutoCombat(static_cast<AUTO_COMBAT_TYPE>(event.arg1));
}

// In quest mode the place where the route ended becomes the anchor, around which OnLocalCombat
// then keeps him.
void Self::OnRouteEnd() {
    if (Command().GetAutoCombatType() == AUTO_COMBAT_QUEST) Command().SetMainPlayerPosition(player_.GetPosition(true));
}

void Self::OnQuestUpdate(const Event& event) {
    MainPlayerCommand& command = Command();
    // Goes on just for the quest that auto combat serves, and when the mission manager confirms
    // its kill condition. The quest and the anchor are dropped along with the mode, so a later
    // start isn't tied to the old place.
    if (command.GetWantedAutoCombat() == AUTO_COMBAT_INVALID || event.arg1 != command.GetAutoQuest() ||
        !Man::Mission() || !Man::Mission()->IsKillMonsterCondition(command.GetAutoQuest()))
        return;
    command.SetAutoQuest(INVALID_ID);
    command.SetMainPlayerPosition({});
    command.SetAutoCombat(AUTO_COMBAT_INVALID);
}

void Self::OnEnterArea(const Event& event) {
    constexpr int ExemptOwner = 4;
    const auto* entry = dynamic_cast<const EnterAreaArgs*>(event.ext_arg);
    const Scene* scene = StageManager::Instance().GetScene();
    // Walking into the same area again doesn't change the mode, so what the player has chosen
    // since then stands.
    if (!entry || !entry->isFirstEnter || !scene || player_.ContainsAreaMask(AREA_KEEPS_AUTO_COMBAT)) return;
    const auto& map = scene->GetSceneConf();
    if (map && map->GetInt("Type", -1) == SCENE_COPY &&
        map->GetSubDBC_Int("ExtConfig", "C_SCENE_OWNER_TYPE", -1) != ExemptOwner)
        Command().SetAutoCombatByArea(entry->enterAreaConfig);
}

} // namespace Client
