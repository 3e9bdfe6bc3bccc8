/*
 * Plays a lightning bolt, a laser and a saved sky colour against the fixture's simulated clock and
 * looks at the nodes, materials and settings they leave behind. The bolt comes out of the effect
 * manager, which builds it from a table row and a template. The laser is made directly and held
 * through a Ref, which shows when it is gone.
 */
#include "engine/render/Renderer.h"
#include "media/MediaTest.h"
#include "media/effects/EffectLines.h"
#include "media/effects/EffectManager.h"
#include "media/visuals/LaserLauncher.h"
#include "media/visuals/RenderSettingInfo.h"

using base::Vec3;
using engine::LineRenderer;
using engine::Node;

namespace {

using BeamsTest = MediaTest;

TEST_F(BeamsTest, ABoltSpansItsEndsFadesAndComesAgainInFullColour) {
    AddEffectRow(7, 1);
    Node* pattern = assets->Template(7, "Bolt");
    Lighting& bolt = *pattern->Add<Lighting>();
    bolt.lineRenderer = pattern->Add<LineRenderer>();
    bolt.lineRenderer->SetSharedMaterial(engine::NewAsset<engine::Material>());
    bolt.lineRenderer->SharedMaterial()->SetColor("_Color", {1, 1, 1, 1});
    bolt.StartTrans = Node::Create("from");
    bolt.EndTrans = Node::Create("to");
    bolt.EndTrans->SetPosition({0, 0, 9});

    // The second life must start at alpha 1 again, so the fading of the first can't have stayed in
    // the shared material.
    for (int life = 0; life < 2; ++life) {
        const EffectObject* effect = FindEffect(Man::Effect()->CreatEffect(7));
        Pass(0.5f);
        const LineRenderer& line = *dynamic_cast<Lighting&>(base::Deref(effect->EffectCom())).lineRenderer;
        EXPECT_EQ(line.points.size(), 12u);
        EXPECT_EQ(line.points.back(), (Vec3{0, 0, 9}));
        EXPECT_EQ(line.SharedMaterial()->GetColor("_Color").a, 1);
        Pass(1.5f);
        EXPECT_EQ(Man::Effect()->LiveCount(), 0);
    }
}

TEST_F(BeamsTest, ALaserTellsOnceAndGoesBeforeItsMaterialComes) {
    assets->Asset<engine::Material>(9, TestAssets::Late);
    int told = 0;
    const base::Ref<LaserLauncher> laser = LaserLauncher::CreateLaser([&] { ++told; }, 9);
    laser->SetColor({1, 0, 0, 1}, {0, 1, 0, 1}, true, 0.5f);
    laser->SetPositon({0, 0, 1}, {0, 0, 9}, true, 1);
    Pass(0.5f);
    // After half of the one second, the end is halfway from z 1 to z 9: 1 + 8 * 0.5 = 5.
    EXPECT_NEAR(base::Deref(laser->GetNode()->Get<LineRenderer>()).points[1].z, 5, 0.6f);
    EXPECT_EQ(told, 0);
    Pass(2);
    EXPECT_EQ(told, 1);
    EXPECT_FALSE(laser);
    // The laser has gone, so the late material must find no owner to dress.
    assets->Deliver(9);
    Pass(0.25f);
}

TEST_F(BeamsTest, TheLightIsPutBackOnlyWhenItWasSaved) {
    base::Color& sky = engine::RenderSettings::Get().ambientSkyColor;
    RenderSettingInfo info;
    sky = {0, 0, 1, 1};
    // Nothing has been saved yet, so the blue stays.
    info.RevertRenderSettings();
    EXPECT_EQ(sky, (base::Color{0, 0, 1, 1}));
    info.SaveRenderSettings();
    sky = {};
    info.RevertRenderSettings();
    EXPECT_EQ(sky, (base::Color{1, 1, 1, 1}));
}

} // namespace
