#pragma once

#include "logic/records/player/Positions.h"
#include "logic/session/ClientLogicBase.h"

namespace ClientLogic::Logic {

/// The moves of all objects. Between the notices the presentation moves them itself; here stands only where a move goes
/// and where it has ended.
class MoveLogic : public ClientLogicBase {
public:
    static constexpr int GetLogicType() { return 5; }
    void RegisterPacketEventList() override;

    // For the main player, which stands at (cur_x, cur_y) on the ground.
    void MoveTo_Request(float cur_x, float cur_y, float x, float z);
    /// Along the first 16 points; an empty path asks for nothing.
    void MoveTo_Request(float cur_x, float cur_y, const CustomArray<POS>& path_list);
    void MoveEnd_Request(float x, float z);

private:
    void SendMoveTo(const POS& from, std::span<const POS> path);
    void MoveTo_OnResult(const PDMoveToResult& input);
    void OnMoveToError(const PDMoveToError& input);
    void OnMoveUpdatePos(const PDMoveUpdatePos& input);
    void OnUpdateSpeed(const PDUpdateSpeed& input);
    void SetDir_OnResult(const PDSetDirResult& input);
    void FindPath_OnResult(const PDFindPathResult& input);
    void OnGotoPos(const PDGotoPos& input);
};

} // namespace ClientLogic::Logic
