/*
 * Drives models, magic objects and effects as a panel script would: a Lua call creates one and
 * returns a number, and every later call names it by that number. The tests look up the scene
 * object behind the number and check the script's changes on it directly. Loading and removal take
 * a few frames, so each batch of calls is followed by steps. The Lua global id always holds the
 * object made last.
 */
#include "app/boot/AppFacade.h"
#include "engine/playback/Animator.h"
#include "media/effects/EffectBase.h"
#include "media/effects/EffectConfig.h"
#include "presentation/avatar/AvatarAttach.h"
#include "presentation/avatar/AvatarSoul.h"
#include "presentation/avatar/AvatarWing.h"
#include "presentation/scene/CsMagic.h"
#include "presentation/stages/Scene.h"
#include "presentation/stages/StageManager.h"
#include "render/camera/CameraManager.h"
#include "resources/storage/GameConst.h"
#include "support/engine/TestScreen.h"
#include "support/game/AvatarEvents.h"
#include "support/game/LocalTables.h"
#include "support/game/TestScene.h"
#include "support/game/TestWorld.h"
#include "support/game/UiTemplates.h"

using Engine::CsLocalAvatar;

namespace {

/// What scripts do with the models and magic objects that they have made.
class PanelModelsTest : public testing::Test, protected TestWorld {
protected:
    // Model numbers of the two props; 702 is reached only through item 5, and 701 is named
    // directly by a script.
    enum Prop { Sword = 701, Shield = 702 };

    PanelModelsTest() {
        Add("Wing", "INT INT\nID Model\n1 9");
        Add("MagicObj", "INT INT INT INT INT\nID PrefabID BornAction IdleAction DieAction\n1 0 0 21 0");
        // The entry a=2(702) says that item 5 hangs model 702 on attachment point 2.
        Add("Item", "INT SET\nID ModeLSet\n5 a=2(702)");
        actions = {{.id = 21, .type = 2}};
        UseTestScreen();
        AddUiTemplates();
        AppFacade::Instance().AddManager<CameraManager>(ManagerConst::Camera);
        Enter();
        TestModels::AddBody(*assets, TestModels::FeathersBody);
        for (const int prop : {Sword, Shield}) TestModels::AddProp(*assets, prop);
    }
    /// What a script's expression gives.
    std::uint32_t Make(const std::string& call) {
        // The number is kept in the global id, so that scripts passed to Do can use it without
        // having it spliced into their text. It is read back as 64 bits because an unsigned 32-bit
        // number may not fit a signed one.
        scripts.RunText("UI = LuaInterfaces.UIInterface id = UI." + call);
        const auto id = scripts.RunText("return id").at(0).ToInt64();
        Step(3);
        return static_cast<std::uint32_t>(id);
    }
    template<class T>
    static T* Find(std::uint32_t id) {
        // Gives null both when no object has this number and when the object is of another type,
        // so one check covers presence and type.
        return dynamic_cast<T*>(Client::StageManager::Instance().GetScene()->FindSceneObj(id));
    }
    void Do(const std::string& calls) {
        scripts.RunText(calls);
        Step(3);
    }
};

} // namespace

TEST_F(PanelModelsTest, AModelIsMovedDressedAndPlayed) {
    const std::uint32_t id = Make("CreatLocalAvatar(7)");
    // The reference turns empty once the avatar is destroyed, which the last check of this test
    // relies on.
    const base::Ref<CsLocalAvatar> avatar = Find<CsLocalAvatar>(id);
    ASSERT_TRUE(avatar);
    Do("UI.SetAvatarPosition(id, Vector3.New(1, 2, 3)) UI.SetAvatarAngle(id, Vector3.New(0, 90, 0)) "
       "UI.SetAvatarLayer(id, 9) UI.PlayAvatarActionByType(id, 1) UI.AttachAvatarWing(id, 1, 0) "
       "UI.AttachAvatarSoule(id, 1) UI.EnableAvatarRender(id, false)");
    EXPECT_TRUE(IsNear(avatar->GetPosition(), {1, 2, 3}));
    EXPECT_TRUE(IsNear(avatar->GetEulerAngle(), {0, 90, 0}));
    EXPECT_TRUE(avatar->Wing().HaveWing() && avatar->Soul().HaveSoul());
    EXPECT_FALSE(avatar->IsRenderEnable());
    Do("UI.DetachAvatarWing(id) UI.DetachAvatarSoule(id, 1) UI.DetachAllAvatarSoule(id) UI.EnableAvatarRender(id, "
       "true)");
    EXPECT_FALSE(avatar->Wing().HaveWing() || avatar->Soul().HaveSoul());
    EXPECT_TRUE(avatar->IsRenderEnable());

    const auto weapon = [&](CHILD_ARM_POINT point) { return avatar->Attach().GetAttached(point) != nullptr; };
    const int hand = static_cast<int>(CHILD_ARM_POINT::RIGHT_HAND);
    Do("UI.AttachAvatarWeapon(id, 701, " + std::to_string(hand) + ", Vector3.New(0, 0, 1), Vector3.New(0, 0, 0))");
    EXPECT_TRUE(weapon(CHILD_ARM_POINT::RIGHT_HAND));
    // Given only a number, AttachAvatarWeapon treats 5 as an item and takes point and model from
    // its ModeLSet. The weapon therefore appears at point 2 while the right hand, just emptied,
    // stays free.
    Do("UI.DetachAvatarWeapon(id, " + std::to_string(hand) + ") UI.AttachAvatarWeapon(id, 5)");
    EXPECT_FALSE(weapon(CHILD_ARM_POINT::RIGHT_HAND));
    EXPECT_TRUE(weapon(static_cast<CHILD_ARM_POINT>(2)));
    // The new body must replace the model under the same id, and the angle set last must hold
    // after the actions have been played.
    Do("UI.DetachAllAvatarWeapon(id) UI.ChangeAvatarBody(id, 8) UI.SetAvatarRenderSortingOrder(id, 3) "
       "UI.PlayAvatarCommonAction(id, 1) UI.PlayAvatarAction(id, 1) UI.PlayAvatarAnimation(id, 'idle') "
       "UI.PlayAvatarIdle(id) UI.SetAvatarLocalAngle(id, Vector3.New(0, 10, 0))");
    EXPECT_FALSE(weapon(static_cast<CHILD_ARM_POINT>(2)));
    EXPECT_EQ(avatar->GetModelID(), TestModels::WolfBody);
    EXPECT_TRUE(IsNear(avatar->GetEulerAngle(), {0, 10, 0}));

    auto* animator = avatar->GetTrans()->Get<engine::Animator>();
    const int idle = animator->CurrentState();
    // Hands the engine object itself to Lua, so a script can also play a state without going
    // through UIInterface.
    scripts.Globals().Push("animator", animator);
    Do("animator:Play('die')");
    EXPECT_NE(animator->CurrentState(), idle);

    // The two calls after the first destruction name an avatar that is gone, and they have to pass
    // without effect.
    Do("UI.DestroyLocalAvatar(id) UI.SetAvatarLayer(id, 9) UI.DestroyLocalAvatar(id)");
    EXPECT_FALSE(avatar);
}

TEST_F(PanelModelsTest, AMagicObjectStaysUntilItIsDestroyed) {
    scripts.RunText("parent = nil");
    const std::uint32_t id = Make("CreatLocalMagicObject(1, parent, 2)");
    EXPECT_TRUE(Find<Engine::Scene::CsObject::CsMagic>(id));
    Do("UI.SetMagicObjectRenderOrder(id, 5) UI.DestroyLocalMagicObject(id)");
    EXPECT_FALSE(Find<Engine::Scene::CsObject::CsMagic>(id));
    // There is no row 9 in MagicObj, and creation then answers 0 instead of a number.
    EXPECT_EQ(Make("CreatLocalMagicObject(9, parent, 2)"), 0u);
}

TEST_F(PanelModelsTest, AnEffectIsPlacedTurnedAndScaled) {
    assets->Template(60, "Sparkle")->Add<EffectBase>();
    AddToTable<EffectConfig>(R"({"dataList": [{"ID": 60, "loop": true}]})");
    // The effect is hung below this node, so its position and its removal can be seen from the
    // node's children.
    scripts.Globals().Push("stand", engine::Node::Create("Stand"));
    Make("AddEffectID(60, stand)");
    Do("UI.SetUIEffectPos(id, Vector3.New(1, 2, 3)) UI.SetUIEffectScale(id, 2) "
       "UI.SetUIEffectEulerAngle(id, Vector3.New(0, 90, 0)) UI.SetEffectOrder(stand, 4)");
    const auto placed = scripts.RunText("local p = stand:GetChild(0).localPosition return p.x, p.y, p.z");
    // Packs the three coordinates into one number: 1 * 100 + 2 * 10 + 3 = 123, so swapped axes
    // would show.
    EXPECT_EQ(placed.at(0).ToInt32() * 100 + placed.at(1).ToInt32() * 10 + placed.at(2).ToInt32(), 123);
    // The last call moves an effect that has already been removed and must do nothing.
    Do("UI.SetUIEffectEnable(id, false) UI.RemoveEffect(id) UI.SetUIEffectPos(id, Vector3.New(0, 0, 0))");
    EXPECT_EQ(scripts.RunText("return stand.childCount").at(0).ToInt32(), 0);
}
