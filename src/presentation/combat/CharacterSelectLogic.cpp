/*
 * Turns a tap, or a call for the nearest enemy, into a target for the owner's combat logic, and
 * shows the target that results. Both ways in end at SetTargetID and mark nothing themselves. The
 * visible part hangs on the TARGET_CHANGE event: HandleTargetChange drops the old focus, then
 * Focus marks the new target, listens for its death and informs server and scripts. Death, or a
 * target that HeartBeat no longer finds, leads back through SetTargetID with the invalid id.
 */
#include "presentation/combat/CharacterSelectLogic.h"

#include "common/gestures/TouchAndMouseInput.h"
#include "common/objects/SceneComponents.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "logic/modules/player/BaseLogic.h"
#include "presentation/characters/CharacterEventArgs.h"
#include "presentation/combat/CharacterCombatLogic.h"
#include "presentation/combat/CharacterUseSkillLogic.h"
#include "presentation/stages/WorldAccess.h"
#include "render/camera/CamerasManager.h"

#include <limits>

namespace Client {

using Com::Define::UI_EVENT_TYPE;
using Com::Manager::UIEventManager;

namespace {

constexpr auto DieEvent = static_cast<std::uint32_t>(CHARACTGER_EVENT::CHARACTER_DIE);

/// Whose body that is; for a mount, its rider.
const Character* OwnerOf(const engine::Collider& body) {
    // A body without a mark, or whose owner isn't an avatar, belongs to nobody and gives null.
    const auto* mark = body.GetNode()->Get<Common::MarkObject>();
    const auto* avatar = mark ? mark->owner.As<Engine::Characters::CsAvatar>() : nullptr;
    if (!avatar) return nullptr;
    return FindChar(avatar->GetRiderUniqueID() != INVALID_ID ? avatar->GetRiderUniqueID() : avatar->GetUniqueID());
}

// Takes null, so that the result of OwnerOf can be passed in unchecked.
bool CanChoose(const Character* character) {
    return character && !character->IsDie() && !character->IsInTransimission() && !character->IsMainPlayer() &&
           !character->IsForbidSelect();
}

/// The first who can be chosen at a point of the screen: right under the finger, or else near it.
const Character* Pick(base::Vec2 point) {
    constexpr float FingerTip = 0.01f, Finger = 0.8f, Depth = 100;
    constexpr int PickLayer = 26;
    const engine::Camera* camera = CamerasManager::ManCam();
    if (!camera) return nullptr;
    // Both passes use the same ray and differ only in their radius, so the second covers the
    // surroundings of the first.
    const auto touch = [&, ray = camera->ScreenRay(point)](float radius) {
        auto hits = engine::Physics::SphereCastAll(ray.origin, radius, ray.direction, Depth, 1 << PickLayer);
        std::erase_if(hits, [](const auto& hit) { return hit.distance == 0; }); // those touch the camera itself
        return hits;
    };
    const auto touched = touch(FingerTip);
    for (const auto& hit : touched)
        if (const Character* character = OwnerOf(*hit.collider); CanChoose(character)) return character;
    // The order within each group stays as it was: hits at 0.5, 3, 0.2 and 7 become 3, 7, 0.5 and
    // 0.2.
    auto around = touch(Finger);
    // Whoever stands that close to the camera is touched in half the view, so the others go first.
    std::ranges::stable_partition(around, [](const auto& hit) { return hit.distance >= Finger; });
    for (const auto& hit : around) {
        if (const Character* character = OwnerOf(*hit.collider); CanChoose(character)) return character;
        // A body from the first pass that turns up here can't be chosen, or the first loop would
        // have returned it. The search ends there, so that a tap on a dead body doesn't slip
        // through to somebody listed after it.
        if (std::ranges::count(touched, hit.collider, &engine::RayHit::collider) != 0) break; // he has meant that one
    }
    return nullptr;
}

// Whoever has no logic object, or a relation other than neutral or friend, gets the enemy mark.
int MarkOf(const ClientLogic::ClientLogicObj* object) {
    const int relation = object ? object->GetCampRelation() : ClientLogic::CAMP_ENEMY;
    if (relation == ClientLogic::CAMP_NEUTRAL) return CharacterSelectLogic::SELECT_NEUTRAL_ACTION;
    return relation == ClientLogic::CAMP_FRIEND ? CharacterSelectLogic::SELECT_FRIEND_ACTION
                                                : CharacterSelectLogic::SELECT_ENEMY_ACTION;
}

} // namespace

TargetSummary TargetSummary::Of(const Character* character) {
    constexpr int BossRank = 1;
    const auto object = character ? character->GetClientLogicObj() : nullptr;
    if (!object) return {};
    const auto monster = character->GetClientMonster();
    const bool isBoss = monster && monster->GetConfig() && monster->GetConfig()->GetByte("Rank", 255) == BossRank;
    return {object->GetName(), object->GetLevel(), object->GetRealHP(), object->GetRealMaxHP(), isBoss};
}

void TargetSummary::Raise(UI_EVENT_TYPE event, std::uint32_t id) const {
    UIEventManager::Raise(event, id, name, level, hp, maxHP, isBoss);
}

CharacterSelectLogic::CharacterSelectLogic(Character& owner)
    : CharacterObjLogic(owner), selectTouch(std::make_unique<TouchAndMouseInput>()) {
    selectTouch->SetEffectiveArea(0.25f, 0, 0.75f, 1); // the rest is the joystick's
    selectTouch->OnStart = {this, &CharacterSelectLogic::OnTouchStart};
    selectTouch->OnEnd = {this, &CharacterSelectLogic::OnTouchEnd};
    Subscribe(CHARACTGER_EVENT::TARGET_CHANGE, &CharacterSelectLogic::HandleTargetChange);
}

// Stands here because the header only declares TouchAndMouseInput, and the unique_ptr needs the
// whole type to delete it.
CharacterSelectLogic::~CharacterSelectLogic() = default;

// The id is reset directly and not through SetTargetID, so this raises no target change. LoseFocus
// must still run, or the mark and the death handler would stay on the target.
void CharacterSelectLogic::CleanUp() {
    m_IntervalTimer.Reset();
    selectTouch->Reset();
    m_CurrentSelectID = INVALID_ID;
    LoseFocus();
}

// The target is looked up anew on each beat, since it can vanish without a death event reaching
// the handler set in Focus.
void CharacterSelectLogic::HeartBeat(std::uint32_t /*tick*/) {
    selectTouch->UpdateInput();
    if (m_CurrentSelectID == INVALID_ID) return;
    if (const Character* target = FindChar(m_CurrentSelectID); !target || target->IsDie())
        ClearCurrentSelectCharacter();
}

void CharacterSelectLogic::OnTouchEnd(base::Vec2 point) {
    constexpr float LongestTap = 0.8f, Drag = 10;
    const bool isLifted = selectTouch->CurrentTouchPhase() == engine::TouchPhase::Ended; // else it was taken away
    // The interval timer is asked only after a touch that was lifted in time, as the checks stop
    // at the first that holds. For the drag, a move by (6, 7) gives 85 and is still a tap, while
    // (6, 8) gives 100 and is refused.
    if (!isLifted || selectTouch->HoldTime() > LongestTap ||
        !m_IntervalTimer.IsTimeout(ClientLogic::TimeAPI::GetTick(), WAIT_TIME, true) ||
        (point - m_StartTouchPos).SquaredLength() >= Square(Drag))
        return;
    // A tap that hits nobody leaves the present target alone.
    if (const Character* picked = Pick(point)) SetCurrentSelectCharacter(*picked);
}

// Compares squared distances and lets least shrink with each find, so that at equal distance the
// earlier one stays. The range grows by the other's shape: with a shape of 2 he is reached up to
// 102, squared 10404. When nobody fits, neither the target nor hasChosen_ changes.
void CharacterSelectLogic::SelectOtherCharacter() {
    const base::Vec3 place = m_Owner.GetPosition(true);
    const Character* nearest = nullptr;
    float least = std::numeric_limits<float>::max();
    for (const Character* other : CharacterManager::Instance().GetCharacters()) {
        const float distance = SqrDistance(place, other->GetPosition(true));
        const std::uint32_t id = other->GetUniqueID();
        if (distance >= least || distance > Square(SELECT_RANGE + other->GetShape()) || other->IsDie() ||
            !(other->IsPlayer() || other->IsMonster()) || id == m_Owner.CombatLogic().GetCurrentTargetID() ||
            ClientLogic::ObjMgr::IsClientObjID(id) || !other->GetClientLogicObj() || other->IsForbidSelect() ||
            !CharacterUseSkillLogic::CheckSkillTargetFriend(m_Owner, other, CharacterUseSkillLogic::ENEMIES_ONLY))
            continue;
        least = distance;
        nearest = other;
    }
    if (!nearest) return;
    // Set before the target changes, so that code running within SetTargetID already finds the
    // choice.
    hasChosen_ = true;
    m_Owner.CombatLogic().SetTargetID(nearest->GetUniqueID());
}

// The id is read before the event goes out, so nothing after the scripts have run needs the
// character again.
void CharacterSelectLogic::SetCurrentSelectCharacter(const Character& character) {
    const std::uint32_t id = character.GetUniqueID();
    if (character.IsPlayer()) UIEventManager::Raise(UI_EVENT_TYPE::UI_EVENT_TOUCH_TARGET, id);
    hasChosen_ = true;
    m_Owner.CombatLogic().SetTargetID(id);
}

// Leaves m_CurrentSelectID and the mark to HandleTargetChange, which keeps them in step with the
// combat logic.
void CharacterSelectLogic::ClearCurrentSelectCharacter() { m_Owner.CombatLogic().SetTargetID(INVALID_ID); }

void CharacterSelectLogic::PlayerDieCleanSelect() {
    ClearCurrentSelectCharacter();
    UIEventManager::Raise(UI_EVENT_TYPE::UI_EVENT_SELECT_EMPTY);
}

// The old focus goes before the new target is looked at, so at most one character carries the mark
// and the handler. The owner as his own target is stored but neither marked nor reported. When
// nobody is found the avatar still gets the id, but Focus is left out.
void CharacterSelectLogic::HandleTargetChange(const Event& event) {
    const auto* change = dynamic_cast<const TargetChangeArgs*>(event.ext_arg);
    if (!change) return;
    m_CurrentSelectID = change->current;
    LoseFocus();
    Character* target = FindChar(change->current);
    if (target == &m_Owner) return;
    if (auto* avatar = m_Owner.BoundAvatar()) avatar->SetTargetID(change->current);
    if (target) Focus(*target);
}

// Expects that LoseFocus has run: mark_ is then 0, so UpdateMark sees a difference and starts the
// mark. focus_ and focusLife_ must be set before that call, which does nothing without a current
// life.
void CharacterSelectLogic::Focus(Character& target) {
    focus_ = &target;
    focusLife_ = target.Life();
    m_TargetDieEventID = target.GetEventBox().AddEventHandler(
        DieEvent, ClientLogic::LogicEventHandler::Guarded(&m_Owner, [this](auto&&...) {
            // The handler can outlast this life of the target, and a death in a later one mustn't
            // clear the selection.
            if (focusLife_.IsCurrent()) PlayerDieCleanSelect();
        }));
    UpdateMark();
    const std::uint32_t id = target.GetUniqueID();
    // Copied before the request and the event, so that nothing after them has to touch the target.
    const TargetSummary summary = TargetSummary::Of(&target);
    LogicModule<ClientLogic::BaseLogic>().LockObj_Request(id);
    summary.Raise(UI_EVENT_TYPE::UI_EVENT_SELECT_TARGET, id);
}

// An unchanged mark returns early, so repeated calls don't restart the motion. When an enemy
// becomes a friend, before is 1000104 and mark 1000108: the first is stopped, then the second
// starts.
void CharacterSelectLogic::UpdateMark() {
    if (!focusLife_.IsCurrent()) return;
    const int mark = MarkOf(focus_->GetClientLogicObj().Get()), before = std::exchange(mark_, mark);
    if (mark == before) return;
    focus_->StopMotion(before);
    focus_->SetMotion_CommonAction(mark, 0);
}

// The life is emptied first, so a second call finds nothing to do, and UpdateMark or the death
// handler running meanwhile does nothing. focus_ keeps its old pointer; whether it may be used is
// told by focusLife_ alone.
void CharacterSelectLogic::LoseFocus() {
    mark_ = 0;
    const base::Life life = std::exchange(focusLife_, {});
    if (life.IsCurrent())
        for (const int mark : {SELECT_ENEMY_ACTION, SELECT_FRIEND_ACTION, SELECT_NEUTRAL_ACTION})
            focus_->StopMotion(mark);
    if (life.Exists()) focus_->GetEventBox().RemoveEventHandlerByIndex(DieEvent, m_TargetDieEventID);
}

} // namespace Client
