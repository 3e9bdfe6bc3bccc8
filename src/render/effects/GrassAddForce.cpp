/*
 * Keeps a record for each pushed texel of grass and paints the records into a texture that covers
 * a square window of the map. Pushes create or renew records, keyed by texels of the whole map, so
 * they stay put when the window moves. Tick ages them, wipes their old texels, drops those that
 * have run out or left the window, and paints the rest. The texture, the window's centre and its
 * scale reach the shaders as globals, which are set again when one of them changes.
 */
#include "render/effects/GrassAddForce.h"

#include "base/Numbers.h"
#include "engine/render/Material.h"

using base::Vec3;

namespace Engine::Render {

void OneGrassForceData::SetData(Vec3 dirction, float runTime) {
    dir = dirction;
    // A fresh texel takes the direction at once; a later push turns it gradually in Tick.
    if (curDir == Vec3::Zero) curDir = dirction;
    WeightExSize = 1;
    // A new or expired record starts its time at 0. A live one runs on, so the wobble keeps its
    // phase: pushed at 3 s for 10 s, it lasts until 13 s.
    if (!IsVaild()) runeTime = 0;
    maxRunTime = runeTime + runTime;
    lastAddForceTime = runeTime;
}

void OneGrassForceData::Tick(float detal) {
    constexpr float frequency = 5, swingAddTIme = 2;
    runeTime += detal;
    colorData = EmptyColor;
    if (!IsVaild()) return;
    const float sincePush = runeTime - lastAddForceTime;
    curDir = Lerp(curDir, dir, sincePush);
    // In the first two seconds the strength climbs towards 1 from where it was, then follows the
    // share of the push that is left: 6 s into a push of 10 s it is 0.4.
    swingSize = sincePush < swingAddTIme ? base::Lerp(swingSize, 1, sincePush / swingAddTIme)
                                         : base::Clamp01((maxRunTime - runeTime) / (maxRunTime - lastAddForceTime));
    colorData = {curDir.x, curDir.z, std::sin(frequency * runeTime), swingSize * WeightExSize};
}

void GrassAddForce::InitMapSize(int size, int cullSize) {
    // Checked before anything is changed. Beyond the texture's size the integer scale below would
    // be 0, and SetGrassCentrePos divides by it. A window of 64 m gives 256 / 64 = 4 texels per
    // metre.
    if (cullSize < 1 || cullSize > m_MapTextureSize) throw base::ArgumentError("the window of the grass has no texels");
    m_MapSize = size;
    m_texMapRealSize = cullSize;
    m_texMapScale = m_MapTextureSize / cullSize;
    ClearMapTexture();
    ApplyGrassFloabInfo();
}

void GrassAddForce::ClearMapTexture() {
    if (!m_GrassForceTex) m_GrassForceTex = engine::NewAsset<engine::Texture>(m_MapTextureSize, m_MapTextureSize);
    for (int y = 0; y < m_MapTextureSize; ++y)
        for (int x = 0; x < m_MapTextureSize; ++x) m_GrassForceTex->SetPixel(x, y, OneGrassForceData::EmptyColor);
    engine::Shader::Globals().SetTexture("_GrassPlayerForceTex", GrassForceTex());
    m_GrassForceDic.clear();
}

void GrassAddForce::Release() {
    // The reference is emptied too, so Write skips its work and ClearMapTexture can make a new
    // texture later.
    engine::Destroy(std::exchange(m_GrassForceTex, nullptr));
    m_GrassForceDic.clear();
}

void GrassAddForce::ApplyGrassFloabInfo() const {
    engine::Shader::Globals().SetVector(
        "_GrassGloabInfo", {pos().x, pos().z, static_cast<float>(m_texMapRealSize), static_cast<float>(m_texMapScale)});
}

void GrassAddForce::SetMainPlayerPos(Vec3 playerPos, float radius, bool isMainPlayer) {
    // The window moves first, because the push is clipped to it.
    if (isMainPlayer) SetGrassCentrePos(playerPos.x, playerPos.z);
    AddGrassForceByRect(playerPos, radius);
}

void GrassAddForce::SetGrassCentrePos(float posX, float posZ) {
    const auto whole = [&](float place) {
        // The integer division drops the part of a metre: at 4 texels per metre, 10.9 becomes 43
        // and then 10.
        return base::ToInt32(std::floor(static_cast<float>(m_texMapScale) * place)) / m_texMapScale;
    };
    m_texCentrePos = {whole(posX), whole(posZ)};
    ApplyGrassFloabInfo();
}

void GrassAddForce::AddGrassForceByRect(Vec3 playerPos, float radius) {
    constexpr float RunTime = 10;
    const auto scale = static_cast<float>(m_texMapScale);
    // The first and the last texel along one axis that lie in the window and on the map.
    const auto span = [&, half = m_texMapRealSize / 2](float place, int centre) {
        // At 4 texels per metre, a place of 10 with a radius of 0.5 covers texels 38 to 42.
        // Outside the window the first exceeds the last and the loops don't run; likewise while
        // m_MapSize is 0, as the last is then -1 at most.
        return Point{
            std::max(base::ToInt32(std::floor((place - radius) * scale)), std::max(centre - half, 0) * m_texMapScale),
            std::min({base::ToInt32(std::floor((place + radius) * scale)), (centre + half) * m_texMapScale,
                      m_MapSize * m_texMapScale - 1})};
    };
    const auto [left, right] = span(playerPos.x, m_texCentrePos.first);
    const auto [bottom, top] = span(playerPos.z, m_texCentrePos.second);
    for (int x = left; x <= right; ++x)
        for (int z = bottom; z <= top; ++z) {
            const Vec3 away{static_cast<float>(x + 1) / scale - playerPos.x, 0,
                            static_cast<float>(z + 1) / scale - playerPos.z};
            m_GrassForceDic[{x, z}].SetData(away.Normalized(), RunTime);
        }
}

void GrassAddForce::Write(Point cell, Point centre, base::Color color) const {
    // Subtracts the window's low edge: with a centre at 100, a window of 64 m and a scale of 4,
    // the edge is texel 272, and cell 400 lands on 128, the middle.
    const int x = cell.first - m_texMapScale * (centre.first - m_texMapRealSize / 2);
    const int y = cell.second - m_texMapScale * (centre.second - m_texMapRealSize / 2);
    if (m_GrassForceTex && x >= 0 && x < m_MapTextureSize && y >= 0 && y < m_MapTextureSize)
        m_GrassForceTex->SetPixel(x, y, color);
}

void GrassAddForce::Tick(float detal) {
    constexpr int Edge = m_MapTextureSize / 2 - 1, m_buffSize = 8;
    for (auto& [cell, grass] : m_GrassForceDic) {
        const int away = std::max(std::abs(m_texCentrePos.first * m_texMapScale - cell.first),
                                  std::abs(m_texCentrePos.second * m_texMapScale - cell.second));
        // Fades over the outer 8 texels: 1 up to a distance of 119, 0.5 at 123, 0 at 127. Farther
        // out the record becomes invalid.
        grass.WeightExSize = base::Clamp01(static_cast<float>(Edge - away) / m_buffSize);
        grass.InBorder = away <= Edge;
        grass.Tick(detal);
        // Wiped where it was last painted, by the former centre. All wiping has to end before the
        // painting below, or a moved window could have one cell erase what another has just
        // painted.
        Write(cell, m_texLastCentrePos, OneGrassForceData::EmptyColor);
    }
    std::erase_if(m_GrassForceDic, [](const auto& entry) { return !entry.second.IsVaild(); });
    for (const auto& [cell, grass] : m_GrassForceDic) Write(cell, m_texCentrePos, grass.ColorData());
    m_texLastCentrePos = m_texCentrePos;
}

} // namespace Engine::Render
