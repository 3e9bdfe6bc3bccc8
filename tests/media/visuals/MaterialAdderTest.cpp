/*
 * Lays a tinted material over a renderer and follows the list of materials and the tint's alpha
 * through time. The body has one material of its own, so a count of 2 means that the overlay is
 * on. The asset can arrive at once, soon or by a later delivery, and the late cases check that an
 * overlay whose owner has ended or been reset is dropped.
 */
#include "media/visuals/MaterialAdder.h"

#include "engine/render/Renderer.h"
#include "media/MediaTest.h"

namespace {

class MaterialAdderTest : public MediaTest {
protected:
    MaterialAdderTest() { renderer->SetSharedMaterial(engine::NewAsset<engine::Material>()); }
    void Overlay(TestAssets::When when) {
        assets->Asset<engine::Material>(9, when)->SetColor("_Tint", {1, 1, 1, 1});
        adder->Add("_Tint", 9, {renderer}, 1, 1, 1);
    }
    std::size_t Count() const { return renderer->SharedMaterials().size(); }
    float Alpha() const { return renderer->SharedMaterials().back()->GetColor("_Tint").a; }

    // Declared before the adder, whose initializer uses its node.
    engine::Renderer* renderer = engine::Node::Create("Body")->Add<engine::MeshRenderer>();
    MaterialAdder* adder = renderer->GetNode()->Add<MaterialAdder>();
};

TEST_F(MaterialAdderTest, FadesInStaysFadesOutAndIsTakenOff) {
    Overlay(TestAssets::AtOnce);
    Pass(0.5f);
    ASSERT_EQ(Count(), 2u);
    EXPECT_NEAR(Alpha(), 0.5f, 0.07f);
    Pass(1);
    EXPECT_EQ(Alpha(), 1);
    Pass(1);
    // 2.5 seconds are 1 of fading in, 1 of staying and half of the fading out, hence 0.5 again.
    EXPECT_NEAR(Alpha(), 0.5f, 0.15f);
    Pass(1);
    EXPECT_EQ(Count(), 1u);
}

TEST_F(MaterialAdderTest, AMaterialThatComesAfterItsOwnersEndIsIgnored) {
    Overlay(TestAssets::Late);
    Pass(0.25f);
    engine::DestroyNow(adder);
    assets->Deliver(9);
    Pass(0.25f);
    EXPECT_EQ(Count(), 1u);
}

TEST_F(MaterialAdderTest, AMaterialThatComesForTheNextWearerOfTheBodyIsIgnored) {
    Overlay(TestAssets::Late);
    adder->RemoveAll();
    adder->Destroy();
    adder->Reset();
    assets->Deliver(9);
    Pass(0.25f);
    EXPECT_EQ(Count(), 1u);
    Overlay(TestAssets::Soon);
    Pass(0.25f);
    EXPECT_EQ(Count(), 2u);
}

} // namespace
