/*
 * Turns the stick or a destination into a path and sets the owner walking along it. HeartBeat
 * steers the main player by straight lines, while MoveTo asks for a searched path; both normally
 * end in FinishPath, which stores the points and starts the move action. `UpdateFaceTo` is set
 * before each such search because FinishPath reads it. Halt stops without a word to the server,
 * and MoveEnd reports the stop as well.
 */
#include "presentation/characters/CharacterMoveLogic.h"

#include "presentation/combat/CharacterUseSkillLogic.h"
#include "presentation/stages/WorldAccess.h"

namespace Client {

using base::Vec3;

void CharacterMoveLogic::CleanUp() {
    m_LastMotionDirection = {};
    m_PathList.clear();
}

// The stick counts only for a living main player with a logic object whose base info allows
// moving, and not during a skill or an animation that forbids it.
bool CharacterMoveLogic::CanSteer() const {
    if (m_Owner.IsDie() || m_Owner.IsAnimationForbidMove()) return false;
    const auto object = m_Owner.GetClientLogicObj();
    return object && object->IsMainPlayer() && object->GetBaseInfo()->CanMove() &&
           !m_Owner.UseSkillLogic().IsBusyTick(0);
}

void CharacterMoveLogic::HeartBeat(std::uint32_t tick) {
    constexpr std::uint32_t Interval = 100;
    constexpr float SlideProbe = 3;
    if (!m_Owner.IsMainPlayer() || !CanSteer()) return;
    const Vec3 stick = Command().GetMotionDirection();
    if (stick == Vec3::Zero) {
        // Ends only a move that the stick began: a path from MoveTo leaves the last direction at
        // zero and goes on. MoveEnd clears the direction, so this happens once for each release.
        if (m_LastMotionDirection != Vec3::Zero) MoveEnd();
        return;
    }
    const Vec3 place = m_Owner.GetPosition(true);
    // Before the timer, so that the facing follows the stick on each beat, while a new line is
    // sought only every 100 ticks.
    m_Owner.SetDirection(place + stick, false);
    if (!m_TickTimer.IsTimeout(tick, Interval, true)) return;
    m_LastMotionDirection = stick;
    // From (10, 0, 10) with the stick at (1, 0, 0) and a speed of 5 the goal is (15, 0, 10). A
    // speed of zero or less falls back to the usual one, as the goal would otherwise be the place
    // itself or lie behind it.
    const float speed = m_Owner.GetSpeed();
    if (MoveLineTo(place + stick * (speed > 0 ? speed : Character::UsualSpeed))) return; // as far as a second takes it
    if (const Vec3 aside = SlidePosition(place, place + stick * SlideProbe); aside != place) MoveLineTo(aside);
}

// Only this form drops the main player's route across maps; the one with a callback leaves it
// alone.
void CharacterMoveLogic::MoveTo(Vec3 dest_pos, bool is_line_path) {
    if (StageWorld* world = m_Owner.IsMainPlayer() ? World() : nullptr) world->GetRouteManager().WorldRoute_CleanUp();
    MoveTo(dest_pos, is_line_path, {this, &CharacterMoveLogic::FinishPath});
}

void CharacterMoveLogic::MoveTo(Vec3 dest_pos, bool is_line_path, const HanleFinishSearch& OnFindFinish) {
    UpdateFaceTo = true;
    Paths().Seek(m_Owner.GetUniqueID(), m_Owner.GetPosition(true), dest_pos, is_line_path, OnFindFinish);
}

bool CharacterMoveLogic::MoveLineTo(Vec3 dest_pos) {
    return MoveLineTo(dest_pos, {this, &CharacterMoveLogic::FinishPath});
}

bool CharacterMoveLogic::MoveLineTo(Vec3 dest_pos, const HanleFinishSearch& OnFindFinish) {
    UpdateFaceTo = false;
    return MoveLineTo(m_Owner.GetPosition(true), dest_pos, OnFindFinish);
}

// Leaves `UpdateFaceTo` untouched, so SlidePosition can probe lines with a null callback without
// changing how a move turns the owner.
bool CharacterMoveLogic::MoveLineTo(Vec3 src_pos, Vec3 dest_pos, const HanleFinishSearch& OnFindFinish) {
    return Paths().LineFindPath(0, src_pos, dest_pos, OnFindFinish);
}

// Without points the former path and action stay as they are, but the main player's event is
// raised all the same.
void CharacterMoveLogic::FinishPath(const std::vector<Vec3>& pathPoints, float /*pathLength*/,
                                    const base::Variant& /*par*/) {
    const bool isFound = !pathPoints.empty();
    if (isFound) m_PathList = pathPoints; // before a script can search again
    // Scripts that hear the event may end the owner's present life, so this is compared
    // afterwards, before the owner is used again.
    const base::Life life = m_Owner.Life();
    if (m_Owner.IsMainPlayer())
        Com::Manager::UIEventManager::Raise(Com::Define::UI_EVENT_TYPE::UI_EVENT_QUEST_TRACK,
                                            Command().IsControlFadeIn());
    if (!isFound || !life.IsCurrent()) return;
    m_Owner.ChangeAction(ACTION_MOVE, UpdateFaceTo ? 1 : 0);
    // The change of action can be refused; the path must then not be started.
    if (m_Owner.GetActionType() != ACTION_MOVE) return;
    m_Owner.SetArrived(true); // at the point before the first
    m_Owner.GetAction()->UpdateAction(m_Owner);
}

void CharacterMoveLogic::Halt() {
    m_Owner.SetArrived(true);
    CleanUp();
}

void CharacterMoveLogic::MoveEnd() {
    // Read before Halt, which marks the owner as arrived. A character that already stands sends
    // nothing.
    const bool wasMoving = !m_Owner.IsArrived();
    Halt();
    if (wasMoving && m_Owner.IsMainPlayer()) static_cast<CharacterMainPlayer&>(m_Owner).SendMoveEnd();
}

bool CharacterMoveLogic::CanWalkable(Vec3 dest_pos) { return Paths().GridWalkable(dest_pos); }

// Finds where to go when the straight way is blocked: the target itself if a line reaches it, else
// the best reachable neighbouring step. The current position as answer means that there is no way.
Vec3 CharacterMoveLogic::SlidePosition(Vec3 cur_pos, Vec3 target_pos) {
    static constexpr Vec3 Steps[] = {{-1, 0, -1}, {-1, 0, 0}, {-1, 0, 1}, {0, 0, -1}, {0, 0, 1}, {1, 0, 0}};
    // Gives up at once from a place that is not walkable, except inside a shut door, so that one
    // can still get out of it.
    if (!CanWalkable(cur_pos) && !Paths().IsInShutDoor(cur_pos)) return cur_pos;
    if (MoveLineTo(cur_pos, target_pos, nullptr)) return target_pos;
    const StageWorld* world = World();
    if (!world) return cur_pos;
    Vec3 best = cur_pos;
    float bestScore = 0;
    for (const Vec3 step : Steps) {
        // The score is how far the normalised step points along the wanted way: for (0, 0, 3), the
        // step (0, 0, 1) scores 3 and (-1, 0, 1) about 2.1. As the best starts at 0, steps
        // sideways or backwards never win. The score is tested first to spare needless line
        // searches.
        const float score = Dot(step.Normalized(), target_pos - cur_pos);
        if (score <= bestScore || !MoveLineTo(cur_pos, cur_pos + step, nullptr)) continue;
        bestScore = score;
        best = world->GetClientPosition(cur_pos.x + step.x, cur_pos.z + step.z);
    }
    return best;
}

} // namespace Client
