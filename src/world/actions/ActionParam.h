#pragma once

#include "base/Math.h"
#include "base/Variant.h"
#include "common/pools/IPoolObject.h"

namespace Com::GameAction {

/// The bits that a row can demand of the controller that plays it.
enum ACTION_MASK : int {
    PVE = 1,          // on a map that the client simulates
    PVP = 2,          // on a map of the server
    POV = 4,          // the main player and what belongs to it
    POO = 8,          // the others
    FORCE_ACTIVE = 16 // in a row: plays whatever masks, visibility and detail say
};

/// What the game tells all actions of one object.
class ActionParam final : public Common::IPoolObject {
public:
    static std::unique_ptr<ActionParam> Creat();
    static void Recycle(std::unique_ptr<ActionParam>& param);
    static void ClearPool();

    base::Vec3 TargetPos, TargetDirection, TargetMovePos;
    std::uint32_t TargetID = 0; // 0 for none
    float MoveSpeed = 0;

    int IntParam = 0, IntParam2 = 0;
    float FloatParam = 0, FloatParam2 = 0;
    base::Vec3 Vector3Param, Vector3Param2;
    bool BoolParam = false, BoolParam2 = false;
    base::ObjectRef ObjectParam;

    /// All but the object.
    void Reset();
    void Spwan() override { Reset(); }
    void Recycle() override { ObjectParam = {}; }
    void Release() override { ObjectParam = {}; }
};

} // namespace Com::GameAction
