#pragma once

#include "base/Math.h"
#include "base/Tracked.h"
#include "common/objects/LogicScriptBase.h"

namespace engine {
class Texture;
}

namespace Engine::Render {

/// One texel of trodden grass: it leans over within two seconds of a push, wobbles, and rises again.
class OneGrassForceData {
public:
    static constexpr base::Color EmptyColor{0, 0, 0, 1};

    bool InBorder = true;
    float WeightExSize = 1; // falls to 0 towards the edge of the window

    /// The push lasts for so many seconds from now.
    void SetData(base::Vec3 dirction, float runTime);
    void Tick(float detal);
    bool IsVaild() const { return runeTime < maxRunTime && InBorder; }
    /// The direction along x and z, the wobble and the strength.
    base::Color ColorData() const { return WeightExSize > 1e-4f ? colorData : EmptyColor; }

private:
    base::Color colorData = EmptyColor;
    base::Vec3 curDir, dir;
    float runeTime = 0, lastAddForceTime = 0, maxRunTime = 0;
    float swingSize = 0;
};

/// A fine picture of how the grass lies where characters have stood, in a square window around the main player.
class GrassAddForce final : public Common::LogicScriptBase {
public:
    void Init() override { ClearMapTexture(); }
    void Tick(float detal) override;
    void Release() override;

    /// The sides of the map and of the window, in metres.
    void InitMapSize(int size, int cullSize);
    bool IsValid() const { return m_MapSize != 0; }
    void ClearMapTexture();
    /// The main player also takes the window along.
    void SetMainPlayerPos(base::Vec3 playerPos, float radius, bool isMainPlayer);
    /// On whole metres.
    void SetGrassCentrePos(float posX, float posZ);
    void AddGrassForceByRect(base::Vec3 playerPos, float radius);

    base::Vec3 pos() const {
        return {static_cast<float>(m_texCentrePos.first), 0, static_cast<float>(m_texCentrePos.second)};
    }
    engine::Texture* GrassForceTex() const { return m_GrassForceTex.Get(); }

private:
    using Point = std::pair<int, int>; // along x and z
    static constexpr int m_MapTextureSize = 256;

    void ApplyGrassFloabInfo() const;
    /// Nothing happens for a cell outside the window around that centre.
    void Write(Point cell, Point centre, base::Color color) const;

    std::map<Point, OneGrassForceData> m_GrassForceDic; // by texels of the whole map
    int m_MapSize = 0, m_texMapRealSize = 64;
    int m_texMapScale = 4; // texels per metre
    Point m_texCentrePos, m_texLastCentrePos;
    base::Ref<engine::Texture> m_GrassForceTex;
};

} // namespace Engine::Render
