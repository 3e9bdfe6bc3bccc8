/*
 * Checks that grass leans away from a player and rises again, by reading the picture that is
 * published as a global shader texture.
 */
#include "render/effects/GrassAddForce.h"

#include "engine/render/Material.h"
#include "support/engine/EngineTest.h"

using base::Color;
using Engine::Render::GrassAddForce;

namespace {

class GrassAddForceTest : public engine::EngineTest {};

/// The number of trodden texels of the picture, and the first of them.
std::pair<int, std::pair<int, int>> Trodden(const engine::Texture& picture) {
    // Scanning backwards makes the last hit the lowest x in the lowest row.
    std::pair<int, std::pair<int, int>> found{};
    for (int y = picture.height; y-- > 0;)
        for (int x = picture.width; x-- > 0;)
            if (picture.GetPixel(x, y) != Color{0, 0, 0, 1}) found = {found.first + 1, {x, y}};
    return found;
}

} // namespace

TEST_F(GrassAddForceTest, LeansAwayFromWhoeverStandsInItAndRisesAgain) {
    GrassAddForce grass;
    grass.Init();
    grass.InitMapSize(512, 64);
    grass.SetMainPlayerPos({100, 0, 50}, 0.5f, true);
    grass.Tick(1);
    EXPECT_EQ(engine::Shader::Globals().GetVector("_GrassGloabInfo"), base::Vec4(100, 50, 64, 4));
    const engine::Texture& picture = *engine::Shader::Globals().GetTexture("_GrassPlayerForceTex");
    // At 4 texels to a unit, a radius of 0.5 covers 126 to 130 on both axes, 25 in all. Moving the
    // centre by 10 units shifts them by 40, to 86.
    EXPECT_EQ(Trodden(picture), std::pair(25, std::pair(126, 126)));
    EXPECT_LT(picture.GetPixel(126, 128).r, -0.5f);
    EXPECT_GT(picture.GetPixel(130, 128).r, 0.5f);

    grass.SetGrassCentrePos(110, 50); // the window moves on, and the grass stays where it is
    grass.Tick(1);
    EXPECT_EQ(Trodden(picture), std::pair(25, std::pair(86, 126)));
    grass.Tick(9);
    EXPECT_EQ(Trodden(picture).first, 0);
    grass.Release();
}
