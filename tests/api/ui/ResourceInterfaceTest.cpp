/*
 * Drives the resource calls that Lua scripts use, with assets that are either at hand or come only
 * when the test delivers them. The fixture shares one image with the scripts, and each test issues
 * calls through Run, hands over late assets with Deliver and steps some frames. It then compares
 * what the scripts said and what the images hold. Said returns only what was said since it was
 * last read, so the order of these checks matters.
 */
#include "engine/canvas/DefaultControls.h"
#include "engine/canvas/Widgets.h"
#include "support/game/TestAssets.h"
#include "support/game/UiTest.h"
#include "ui/panels/WaitingPanel.h"

using namespace engine;

namespace {

class ResourceInterfaceTest : public UiTest {
protected:
    ResourceInterfaceTest() {
        Give("image", image);
        Run("Res = LuaInterfaces.ResourceInterface; function name(asset) say(asset.name) end");
    }

    TestAssets assets;
    Image* image = DefaultControls::Image()->Get<Image>();
};

TEST_F(ResourceInterfaceTest, SpritesAndMaterialsReachImagesAndScripts) {
    const Sprite* late = assets.Asset<Sprite>(1, TestAssets::Late);
    const Material* material = assets.Asset<Material>(3);
    Sprite* fallback = assets.Asset<Sprite>(2);
    Give("fallback", fallback);
    // Id 9 has no asset and id 2 is no material, so those callbacks stay silent. Sprite 1 is
    // recycled while still on its way, and its callback must not run even after the delivery
    // below.
    Run("Res.CreateSprite(2, name) Res.CreateSprite(9, name) Res.LoadMaterial(3, name) Res.LoadMaterial(2, name)"
        "Res.RecycleSprit(Res.CreateSprite(1, name)) Res.LinkSprite(9, image, fallback) Res.LinkMaterial(3, image)");
    EXPECT_EQ(Said(), "2() 3()");
    Step(10);
    EXPECT_EQ(image->GetSprite(), fallback);
    EXPECT_EQ(image->GetMaterial(), material);

    Expect({{"Res.LinkSprite(1, image); Res.RecycleSprit(-1); return Res.LinkMaterial(0, image), "
             "Res.GetDefaultSprite() == nil",
             "0|True"}});
    assets.Deliver(1);
    Step(10);
    EXPECT_EQ(image->GetSprite(), late);
    EXPECT_EQ(image->GetMaterial(), nullptr);
    EXPECT_EQ(Said(), "");
}

TEST_F(ResourceInterfaceTest, AnImageEndsUpWithTheSpriteThatWasAskedForLast) {
    Image* other = DefaultControls::Image()->Get<Image>();
    Give("other", other);
    const auto sprite = [this](int id) { return assets.Asset<Sprite>(id, TestAssets::Late); };
    int id = 10;
    for (const bool comeInOrder : {true, false}) {
        const int first = ++id, second = ++id;
        const Sprite *before = sprite(first), *last = sprite(second);
        // Setting the sprite to nil by hand doesn't cancel the link: the second sprite still has
        // to arrive.
        Run("first, second = " + std::to_string(first) + ", " + std::to_string(second) +
            " key = Res.LinkSprite(first, image) Res.LinkSprite(first, other) "
            "Res.LinkSprite(second, image) image.sprite = nil");
        for (const int next : {comeInOrder ? first : second, comeInOrder ? second : first}) {
            assets.Deliver(next);
            Step(10);
        }
        // The key belongs to a request that a later one has replaced on the image, so giving it
        // back must leave both images as they are.
        Run("Res.RecycleSprit(key)");
        EXPECT_EQ(image->GetSprite(), last) << comeInOrder;
        EXPECT_EQ(other->GetSprite(), before) << comeInOrder;
    }
    const Sprite* ready = assets.Asset<Sprite>(2);
    sprite(3);
    Run("Res.LinkSprite(3, image) Res.LinkSprite(2, image)");
    assets.Deliver(3);
    Step(10);
    EXPECT_EQ(image->GetSprite(), ready);
}

TEST_F(ResourceInterfaceTest, OnePanelAtATimeLoadsBehindTheWaitingPanel) {
    tables.Add("UIRes", R"(
        INT      STRING INT   BOOL
        SystemID Name   ResId IsWait
        1        Bag    11    0
        2        Shop   12    1)");
    for (const int id : {11, 12}) assets.Template(id, "Panel", TestAssets::Late);
    Expect(
        {{"return UI.WaitPanel(3, say), UI.WaitPanel(1, nil)", "-1|-1"},
         {"return UI.WaitPanel(1, function() say('bag', UI.WaitPanel(1, say)); error('broken') end) ~= -1", "True"}});
    EXPECT_FALSE(panels->Waiting()->isRender);
    // The inner call returns 0 and runs its callback at once, since the panel is loaded by then.
    // Lua evaluates it before the outer say, hence "there() shop(0)".
    Run("UI.WaitPanel(2, function() say('shop', UI.WaitPanel(2, function() say('there') end)) end)");
    EXPECT_EQ(Said(), "bag(-1)");
    EXPECT_TRUE(panels->Waiting()->isRender);

    Run("UI.StartRes(11, function() say('kept') end) UI.StopRes(UI.StartRes(11, function() say('stopped') end))");
    Step(10);
    for (const int id : {11, 12}) assets.Deliver(id);
    Step(10);
    EXPECT_EQ(Said(), "kept() there() shop(0)");
    EXPECT_FALSE(panels->Waiting()->isRender);
}

} // namespace
