#pragma once

#include "base/Math.h"
#include "base/Tracked.h"
#include "engine/core/Worker.h"

#include <mutex>

namespace engine {
class Texture;
}

namespace Engine {

/// A push that waits for the worker.
struct ForceHandleData {
    base::Vec3 Center;
    float Radius = 0;
    float Dis = 0;                       // its strength
    std::optional<base::Vec3> Direction; // none: away from the centre
};

/// The bend of the grass in one cell: it comes quickly after a push, and ebbs away.
class SwingPoint {
public:
    void AddForce(base::Vec3 force, float swingTime);
    void Tick(float delta);
    bool IsSwing() const { return m_IsSwing; }
    base::Vec3 GetCurrentSwingVec() const { return m_CurrentSwingVec; }

    int TextureIndex = -1;    // the pixel that shows it; -1 outside the window
    int NewTextureIndex = -1; // where the worker has last found it

private:
    base::Vec3 m_CurrentSwingVec, m_CurrentVec;
    float m_SwingTime = 0, m_SwingTimeCount = 0;
    float m_DampValue = 0, m_SmoothDampSpeed = 0;
    bool m_IsSwing = false;
};

/// A picture with one pixel for each cell of a square window of the ground. A worker spreads the pushes and moves the
/// cells some thirty times a second; the main thread only writes the pixels.
class GrassSwingTexture {
public:
    /// Starts the worker, on an empty picture.
    void Init(int textureSize, float cellSize);
    void Clear();

    void AddForce(const ForceHandleData& force);
    void SetCenterPos(base::Vec3 centerPos);
    /// How long a cell swings after a push, and the strongest push.
    void SetSwingValue(float time, float maxDis);
    /// The window in the world: least and greatest x, least and greatest z.
    base::Vec4 GetBorder() const;
    engine::Texture* GetTexture() const { return m_SwingTexture.Get(); }
    /// Writes the cells into the picture.
    void Tick();

    /// One round of the worker. Whoever has ended that may run them by hand.
    void ThreadTick(float delta);
    void ReleaseThread() { m_Thread.Stop(); }

private:
    using Cell = std::pair<int, int>; // along x and z
    static constexpr std::size_t m_MaxSwingNum = 500;

    void ThreadHandle(const engine::StopToken& stop);
    Cell AlignPos(base::Vec3 worldPos) const;
    base::Vec3 GetCellPos(Cell cell) const;
    int WorldToTextureIndex(Cell cell) const;
    void CalculateCenterPos();
    void Spread(const ForceHandleData& force);
    void Push(Cell cell, const ForceHandleData& force);

    base::Ref<engine::Texture> m_SwingTexture;
    int m_TextureSize = 0; // these two change only while no worker runs
    float m_CellSize = 1;

    mutable std::mutex mutex_; // for all below
    float m_SwingTime = 1.5f, m_SwingMaxDis = 2;
    base::Vec3 m_ChangeCenterPos;
    Cell corner_; // the first cell of the window
    base::Vec4 m_Border;
    std::map<Cell, SwingPoint> m_ControlPoints;
    std::vector<ForceHandleData> m_HandleForce;

    engine::Worker m_Thread;
};

} // namespace Engine
