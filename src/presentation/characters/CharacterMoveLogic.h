#pragma once

#include "presentation/characters/CharacterObjLogic.h"
#include "presentation/navigation/PathFinder.h"

namespace Client {

/// The way that a character has before it; the move action walks it. For the main player it also turns the joystick
/// into short straight ways, which slide along walls.
class CharacterMoveLogic final : public CharacterObjLogic {
public:
    using CharacterObjLogic::CharacterObjLogic;
    void CleanUp() override;
    void HeartBeat(std::uint32_t tick) override;

    // Searches hand their result to FinishPath, or to the callback, before they return.
    /// Somewhere else than where a route leads, which ends.
    void MoveTo(base::Vec3 dest_pos, bool is_line_path = false);
    void MoveTo(base::Vec3 dest_pos, bool is_line_path, const HanleFinishSearch& OnFindFinish);
    /// As far as a straight line is free. False when not even its first step is.
    bool MoveLineTo(base::Vec3 dest_pos);
    bool MoveLineTo(base::Vec3 dest_pos, const HanleFinishSearch& OnFindFinish);
    static bool MoveLineTo(base::Vec3 src_pos, base::Vec3 dest_pos, const HanleFinishSearch& OnFindFinish);
    /// Sets out on the way, if it has points.
    void FinishPath(const std::vector<base::Vec3>& pathPoints, float pathLength, const base::Variant& par);
    /// Stops where it is. The server hears of it when the main player was under way.
    void MoveEnd();
    /// Stops where it is, when the server has stopped it and knows.
    void Halt();
    /// Whether nothing forbids the main player to walk.
    bool CanSteer() const;
    /// The points after the one that it is heading for.
    std::vector<base::Vec3>& GetPathList() { return m_PathList; }

    static bool CanWalkable(base::Vec3 dest_pos);
    /// The target, or where a step towards it is blocked the free neighbour that leads there best; else `cur_pos`.
    static base::Vec3 SlidePosition(base::Vec3 cur_pos, base::Vec3 target_pos);

private:
    base::Vec3 m_LastMotionDirection; // zero unless the joystick moves it
    std::vector<base::Vec3> m_PathList;
    ClientLogic::TickTimer m_TickTimer;
    bool UpdateFaceTo = true;
};

} // namespace Client
