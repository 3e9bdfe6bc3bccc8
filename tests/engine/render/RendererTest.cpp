/*
 * Checks how a renderer deals with shared materials and with its own copies of them, and that a
 * material gives back the values set on it. Asking for an own material puts a copy into the
 * renderer's slot, so later reads of the shared list show the copy. The copies belong to the
 * renderer and go with it.
 */
#include "engine/render/Renderer.h"

#include "support/engine/EngineTest.h"

using namespace engine;

namespace {

class RendererTest : public EngineTest {
protected:
    RendererTest() { skin->SetColor("_Color", {1, 0, 0, 1}); }
    Material* skin = NewAsset<Material>();
    Material* overlay = NewAsset<Material>();
    MeshRenderer* renderer = Node::Create("body")->Add<MeshRenderer>();
};

} // namespace

TEST_F(RendererTest, ChangingOwnMaterialsLeavesTheSharedOnes) {
    auto* other = Node::Create("other")->Add<MeshRenderer>();
    // The same material twice, with an empty slot between: only the first slot may be exchanged
    // for a copy, and the empty one has to stay.
    renderer->SetSharedMaterials({skin, nullptr, skin});
    other->SetSharedMaterial(skin);
    EXPECT_EQ(renderer->SharedMaterial(), skin);

    Ref<Material> own = renderer->OwnMaterial();
    own->SetColor("_Color", {0, 0, 1, 1});
    EXPECT_EQ(skin->GetColor("_Color"), (base::Color{1, 0, 0, 1}));
    EXPECT_EQ(renderer->SharedMaterial(), own.Get()); // it took the place
    EXPECT_EQ(renderer->OwnMaterial(), own.Get());    // once
    EXPECT_FALSE(renderer->SharedMaterials()[1]);
    EXPECT_NE(renderer->SharedMaterials()[2], own.Get());
    EXPECT_EQ(other->SharedMaterial(), skin);

    DestroyNow(renderer->GetNode());
    base::FreeRetired();
    // The reference doesn't keep the copy alive; it turns empty once the renderer is gone.
    EXPECT_FALSE(own);
}

TEST_F(RendererTest, AnOverlayComesAndGoes) {
    renderer->SetSharedMaterial(skin);
    overlay->SetFloat("_Alpha", 1);
    Ref<Material> first;
    for (int hit = 0; hit < 3; ++hit) {
        Renderer::MaterialList materials = renderer->SharedMaterials();
        materials.push_back(overlay);
        renderer->SetSharedMaterials(materials);
        const Ref<Material> flash = renderer->OwnMaterials().back();
        EXPECT_NE(flash, overlay);
        // The round before left the copy's alpha at 0, so a copy that is used again must first
        // take the overlay's values anew.
        EXPECT_EQ(flash->GetFloat("_Alpha"), 1); // as new
        flash->SetFloat("_Alpha", 0);
        if (!first) first = flash;
        EXPECT_EQ(flash, first); // no heap of copies
        materials = renderer->SharedMaterials();
        // Changes only the local list; the renderer drops the overlay when the list is set again.
        materials.pop_back();
        renderer->SetSharedMaterials(materials);
    }
    EXPECT_EQ(renderer->SharedMaterials().size(), 1u);
}

TEST_F(RendererTest, ShaderValuesReadBack) {
    skin->SetFloat("_Power", 2.5f);
    EXPECT_EQ(skin->GetFloat(NameId("_Power")), 2.5f);
    EXPECT_TRUE(skin->Has("_Power"));
    EXPECT_FALSE(skin->Has("_TintColor"));
    EXPECT_FALSE(skin->Has(0));
    EXPECT_EQ(skin->GetColor("_TintColor"), (base::Color{0, 0, 0, 0}));
    Matrix matrix;
    matrix(2, 3) = 7;
    skin->SetMatrix("_ClipToWorld", matrix);
    EXPECT_EQ(skin->GetMatrix("_ClipToWorld"), matrix);
    skin->SetTextureOffset("_MainTex", {0.5f, 0});
    // Setting only the offset leaves the scale at 1, not 0.
    EXPECT_EQ(skin->GetTextureScale("_MainTex"), (Vec2{1, 1}));
    EXPECT_EQ(skin->GetTextureOffset("_MainTex"), (Vec2{0.5f, 0}));
    EXPECT_EQ(skin->GetTexture("_MainTex"), nullptr);
}
