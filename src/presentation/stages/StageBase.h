#pragma once

#include "base/Enums.h"
#include "base/Math.h"
#include "base/Tracked.h"

#include <cstdint>

namespace ClientLogic {
class POS;
}

namespace Client {

class Scene;

#define STAGE_DEFINES(X)                                                                                               \
    X(STAGE_NONE, 0)                                                                                                   \
    X(STAGE_LOGO, 1)                                                                                                   \
    X(STAGE_LOGIN, 2)                                                                                                  \
    X(STAGE_LOADING, 3)                                                                                                \
    X(STAGE_CHAR, 4)                                                                                                   \
    X(STAGE_WORLD, 5)                                                                                                  \
    X(STAGE_NUM, 6)
BASE_PLAIN_ENUM(STAGE_DEFINE, int, STAGE_DEFINES)

/// What the client is about at the moment: logging in, choosing a character, playing. The stage manager makes a new
/// stage for every change and drops the old one.
class StageBase : public base::Tracked {
public:
    virtual ~StageBase() = default;
    virtual STAGE_DEFINE GetStageType() const = 0;
    virtual void CleanUp() = 0;
    virtual void OnOpen() = 0;
    virtual void OnClose() = 0;
    virtual void HeartBeat(std::uint32_t tick) = 0;

    /// Where a point of the server's ground lies in the scene.
    base::Vec3 GetClientPosition(const ClientLogic::POS& input_pos) const;
    virtual base::Vec3 GetClientPosition(float fx, float sz) const;
    int GetStageTypeValue() const { return GetStageType(); }
    /// The one scene that all stages share; null before the stage manager is initialised.
    Scene* GetScene() const;
};

/// Base of the stages that show a map. They tell the client when they begin and end.
class StageCommon : public StageBase {
public:
    STAGE_DEFINE GetStageType() const override { return STAGE_NONE; }
    void CleanUp() override { m_CurMapID = -1; }
    void OnOpen() override;
    void OnClose() override;
    void HeartBeat(std::uint32_t /*tick*/) override {}

protected:
    /// Loads a map that stands behind the screens of the stage.
    void ShowMap(int map_id);

    int m_CurMapID = -1;
};

} // namespace Client
