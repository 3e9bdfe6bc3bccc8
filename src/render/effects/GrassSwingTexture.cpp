/*
 * Turns pushes on the grass into a texture that holds the bend of each ground cell in a square
 * window around a moving centre. A push waits in a queue until the worker's next round spreads it
 * over cells; that round also ages the cells and works out their pixels. Tick, on the main thread,
 * then copies the result into the texture. One mutex guards queue, cells and window, while texture
 * and sizes change only when the worker is stopped or from the main thread.
 */
#include "render/effects/GrassSwingTexture.h"

#include "base/Numbers.h"
#include "engine/assets/Assets.h"

#include <chrono>

using base::Vec3;

namespace Engine {

namespace {

// Alpha 1 marks a pixel at rest; Tick writes alpha 0 for a cell that swings.
constexpr base::Color Idle{0, 0, 0, 1};

} // namespace

// A second push replaces the first and restarts the time, but the current bend stays, so the grass
// moves on from where it is.
void SwingPoint::AddForce(Vec3 force, float swingTime) {
    m_CurrentVec = force;
    m_SwingTime = swingTime;
    m_DampValue = m_SwingTimeCount = 0;
    m_IsSwing = true;
}

void SwingPoint::Tick(float delta) {
    if (!m_IsSwing) return;
    constexpr float SmoothTime = 0.1f, MaxSpeed = 1000;
    m_SwingTimeCount += delta;
    // The goal shrinks evenly to zero: with a swing time of 1.5, half the force is left after 0.75
    // seconds.
    const Vec3 target = m_CurrentVec * base::Clamp01(1 - m_SwingTimeCount / m_SwingTime);
    // This rises from 0 towards 1 and is the share of the gap closed in this round, so the bend
    // starts softly and later follows its goal closely.
    m_DampValue = base::SmoothDamp(m_DampValue, 1, m_SmoothDampSpeed, SmoothTime, MaxSpeed, delta);
    m_CurrentSwingVec += (target - m_CurrentSwingVec) * m_DampValue;
    // The extra 0.1 seconds let the bend settle after the goal has reached zero.
    if (m_SwingTimeCount < m_SwingTime + SmoothTime) return;
    m_IsSwing = false;
    m_CurrentSwingVec = {};
}

void GrassSwingTexture::Init(int textureSize, float cellSize) {
    // The worker reads the sizes and the lists changed below, and no lock is taken here, so it
    // must have ended first.
    ReleaseThread();
    // Another size needs another texture; with the same size the old one is kept and only wiped.
    if (textureSize != m_TextureSize) Clear();
    if (!m_SwingTexture) m_SwingTexture = engine::NewAsset<engine::Texture>(textureSize, textureSize);
    m_SwingTexture->clamp = true;
    for (int y = 0; y < textureSize; ++y)
        for (int x = 0; x < textureSize; ++x) m_SwingTexture->SetPixel(x, y, Idle);
    m_TextureSize = textureSize;
    m_CellSize = cellSize;
    m_HandleForce.clear();
    m_ControlPoints.clear();
    // A round spreads its pushes before it moves the window, so the first round needs a border
    // that already fits the new sizes.
    CalculateCenterPos();
    m_Thread.Start("Grass", [this](const engine::StopToken& stop) { ThreadHandle(stop); });
}

void GrassSwingTexture::Clear() {
    ReleaseThread();
    engine::Destroy(std::exchange(m_SwingTexture, nullptr));
    m_HandleForce.clear();
    m_ControlPoints.clear();
}

void GrassSwingTexture::AddForce(const ForceHandleData& force) {
    const std::lock_guard lock(mutex_);
    m_HandleForce.push_back(force);
}

// Takes effect in the worker's next round, which moves the border and the cells' pixels together.
void GrassSwingTexture::SetCenterPos(Vec3 centerPos) {
    const std::lock_guard lock(mutex_);
    m_ChangeCenterPos = centerPos;
}

// Cells that already swing keep their old time and force; a push still in the queue gets the new
// values.
void GrassSwingTexture::SetSwingValue(float time, float maxDis) {
    const std::lock_guard lock(mutex_);
    m_SwingTime = time;
    m_SwingMaxDis = maxDis;
}

base::Vec4 GrassSwingTexture::GetBorder() const {
    const std::lock_guard lock(mutex_);
    return m_Border;
}

void GrassSwingTexture::Tick() {
    // In a texture 16 wide, index 35 is the pixel (3, 2). An index of -1 writes nothing.
    const auto write = [&](int index, base::Color color) {
        if (index >= 0) m_SwingTexture->SetPixel(index % m_TextureSize, index / m_TextureSize, color);
    };
    const std::lock_guard lock(mutex_);
    // All old pixels go first: when the window moves, a cell takes the pixel that its neighbour had.
    for (auto& [cell, point] : m_ControlPoints) write(std::exchange(point.TextureIndex, point.NewTextureIndex), Idle);
    // Safe to drop only after the old pixels are wiped, or the last bend would stay in the
    // picture. A cell that leaves the window loses its swing for good.
    std::erase_if(m_ControlPoints,
                  [](const auto& entry) { return entry.second.TextureIndex < 0 || !entry.second.IsSwing(); });
    for (const auto& [cell, point] : m_ControlPoints) {
        const Vec3 swing = point.GetCurrentSwingVec();
        write(point.TextureIndex, {swing.x, swing.y, swing.z, 0});
    }
}

void GrassSwingTexture::ThreadHandle(const engine::StopToken& stop) {
    constexpr int PauseMilliseconds = 30;
    auto last = std::chrono::steady_clock::now();
    do {
        // The time is measured, not assumed: a pause of 30 ms after 5 ms of work counts as 0.035
        // seconds.
        const auto now = std::chrono::steady_clock::now();
        ThreadTick(std::chrono::duration<float>(now - std::exchange(last, now)).count());
    } while (stop.Sleep(PauseMilliseconds));
}

void GrassSwingTexture::ThreadTick(float delta) {
    const std::lock_guard lock(mutex_);
    for (const ForceHandleData& force : m_HandleForce) Spread(force);
    m_HandleForce.clear();
    CalculateCenterPos();
    // New cells get their pixel under the same lock that created them, so Tick can't mistake them
    // for cells outside the window.
    for (auto& [cell, point] : m_ControlPoints) {
        point.Tick(delta);
        point.NewTextureIndex = WorldToTextureIndex(cell);
    }
}

// Rounds down also below zero: with cells of 0.5, x = -0.2 lies in cell -1. Cutting off the
// fraction would make cell 0 twice as wide.
GrassSwingTexture::Cell GrassSwingTexture::AlignPos(Vec3 worldPos) const {
    return {base::ToInt32(std::floor(worldPos.x / m_CellSize)), base::ToInt32(std::floor(worldPos.z / m_CellSize))};
}

Vec3 GrassSwingTexture::GetCellPos(Cell cell) const {
    return Vec3{static_cast<float>(cell.first) + 0.5f, 0, static_cast<float>(cell.second) + 0.5f} * m_CellSize;
}

int GrassSwingTexture::WorldToTextureIndex(Cell cell) const {
    const int x = cell.first - corner_.first, y = cell.second - corner_.second;
    return x >= 0 && x < m_TextureSize && y >= 0 && y < m_TextureSize ? x + y * m_TextureSize : -1;
}

void GrassSwingTexture::CalculateCenterPos() {
    const auto [x, z] = AlignPos(m_ChangeCenterPos);
    corner_ = {x - m_TextureSize / 2, z - m_TextureSize / 2};
    const auto edge = [&](int index) { return static_cast<float>(index) * m_CellSize; };
    m_Border = {edge(corner_.first), edge(corner_.first + m_TextureSize), edge(corner_.second),
                edge(corner_.second + m_TextureSize)};
}

void GrassSwingTexture::Spread(const ForceHandleData& force) {
    const Vec3 center = force.Center;
    // A push centred outside the window is dropped whole, even if its circle reaches in. The
    // negated form refuses NaN as well.
    if (!(center.x >= m_Border.x && center.x <= m_Border.y && center.z >= m_Border.z && center.z <= m_Border.w)) return;
    const float across = 2 * force.Radius / m_CellSize + 1; // in cells
    if (!(across >= 1)) return;

    const auto [x, z] = AlignPos(center);
    // A radius of 1 with cells of 0.5 gives across = 5 and reach = 2; the offset (2, 1) is in,
    // since 5 <= 6.25, and (2, 2) is out. The cap bounds the loop, as cells farther off lie
    // outside the window anyway.
    const int reach = std::min(base::ToInt32(across) / 2, m_TextureSize);
    for (int dx = -reach; dx <= reach; ++dx)
        for (int dz = -reach; dz <= reach; ++dz)
            if (static_cast<float>(dx * dx + dz * dz) <= across * across / 4) Push({x + dx, z + dz}, force);
}

void GrassSwingTexture::Push(Cell cell, const ForceHandleData& force) {
    if (WorldToTextureIndex(cell) < 0) return;
    // When the map is full, new cells are refused, but those already in it can be pushed again.
    if (m_ControlPoints.size() >= m_MaxSwingNum && !m_ControlPoints.contains(cell)) return;
    const Vec3 direction = force.Direction.value_or(GetCellPos(cell) - Horizontal(force.Center));
    m_ControlPoints[cell].AddForce(direction.Normalized() * std::min(force.Dis, m_SwingMaxDis), m_SwingTime);
}

} // namespace Engine
