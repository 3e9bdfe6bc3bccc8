#pragma once

#include "base/Format.h"
#include "presentation/avatar/CsCharacterManager.h"
#include "presentation/scene/CsScene.h"
#include "support/game/TestModels.h"
#include "support/logic/ConfigTables.h"
#include "support/logic/ManualClock.h"

/// A scene without a stage or a server, on map 1, with the test models and room in all its pools. A test adds its
/// tables, then calls Open.
class TestScene : public ManualClock, public ConfigTables {
public:
    using CsAvatar = Engine::Scene::CsObject::CsAvatar;

    struct Ground final : Engine::Scene::CsScene {
        std::function<float(base::Vec3)> height = [](base::Vec3) { return 0.0f; };
        void GetTerrainHeight(base::Vec3& pos) override { pos.y = height(pos); }
    };

    TestScene();
    /// The managers of effects, sounds and the camera, for the tests that need them. Before Open.
    void StartManagers();
    void Open(const std::vector<ActionRow>& actions = {});

    /// A frame in the order of the client. Characters beat while there is a main player.
    void Step(float seconds, int frames = 1);
    /// Frames of no length, until what can be loaded at once has arrived.
    void Settle() { Step(0, 6); }
    /// With its body. It ticks by itself.
    CsAvatar& NewAvatar(int model = TestModels::Hero, base::Vec3 position = {});

    std::unique_ptr<TestAssets> assets;
    std::unique_ptr<Ground> scene;
    base::Ref<Engine::Characters::CsCharacter> mainPlayer;
};

/// Equal but for a thousandth.
testing::AssertionResult IsNear(base::Vec3 actual, base::Vec3 expected, float tolerance = 1e-3f);
