/*
 * Exercises loading, unloading and lending of resources on a tiny package that the fixture writes
 * to disk before each test. The fixture is itself a load listener: what it hears is appended to
 * one string, so a test checks the answers and their order by comparing text. Loads advance while
 * frames are stepped by hand, so an answer that is there before a step was given inside the call.
 * ResManager, ResourceManager and the request managers are used side by side and see the same
 * loaded objects.
 */
#include "resources/bundles/ResManager.h"

#include "engine/assets/Assets.h"
#include "media/Register.h"
#include "resources/bundles/AssetsLoadManager.h"
#include "resources/bundles/EngineObjectManager.h"
#include "resources/bundles/ResourceRequestManager.h"
#include "resources/bundles/SceneNodeManager.h"
#include "support/game/ClientFolders.h"

using namespace Com::Res;

namespace {

/// A package with a template (1) that needs a bundle of sprites (5), a text (2), and a damaged bundle (3).
class ResManagerTest : public testing::Test, protected ClientFolders, public IResourceLoadEvent, public base::Tracked {
protected:
    ResManagerTest() {
        RegisterMedia();
        engine::BundleManifest manifest;
        // Bundle 3 is written below but not listed here, and 4 exists nowhere, so the tests have
        // one id for a damaged bundle and one for a missing bundle.
        manifest.dependencies = {{"1", {"5"}}, {"2", {}}, {"5", {}}};
        Bundle("AssetBundles", engine::BundleWriter().Add(manifest, "AssetBundleManifest"));
        engine::Texture texture;
        engine::Sprite sword, shield;
        Bundle("5", engine::BundleWriter().Add(texture, "Sheet").Add(sword, "Sword").Add(shield, "Shield"));
        Bundle("1", engine::BundleWriter().Add(*engine::Node::CreateTemplate("Hero")));
        Bundle("2", engine::BundleWriter().File("text.txt", "hello"));
        Write("package/Android/AssetBundles/3", "PK damaged");
        // A row holds sprite id, bundle id and sprite name. 1001 stands twice and the tests expect
        // Sword from bundle 5, so the first row counts. 1003 names a sprite that bundle 5 lacks.
        Write("package/Android/ConfigRes/SpriteManifest.dat", "1001|5|Sword\n1002|5|Shield\n1001|6|Other\n1003|5|None");
        bool isReady = false;
        // Getting ready takes frames, so the constructor steps them until the callback has come;
        // the tests start with a ready manager.
        resources->Initialize([&] { isReady = true; });
        EXPECT_TRUE(StepUntil([&] { return isReady; }));
    }
    ~ResManagerTest() override { engine::DestroyNow(resources->GetNode()); }

    void Bundle(const std::string& name, const engine::BundleWriter& writer) const {
        Write("package/Android/AssetBundles/" + name, writer.Bytes());
    }
    base::Life Life() const override { return Tracked::Life(); }
    void OnResourceLoaded(int type, engine::Object* res, int resID, const base::Variant& par) override {
        Note(std::to_string(type) + par.Print(), res, resID);
    }
    // Writes one answer as who:id=name and a space, with "none" for a null resource. Type 7 with
    // parameter "a" for bundle 1 gives "7a:1=Hero ".
    void Note(const std::string& who, engine::Object* res, int resID) {
        answers += who + ":" + std::to_string(resID) + "=" + (res ? res->Name() : "none") + " ";
    }
    // Waits for the first answer, then steps three more frames so that answers close behind it are
    // caught too. The string is emptied on return, so the next call shows only newer answers.
    std::string Answers() {
        StepUntil([&] { return !answers.empty(); });
        for (int i = 0; i < 3; ++i) engine::Frame::Step(0.01f);
        return std::exchange(answers, {});
    }
    // Steps half seconds, rounding up to a whole step: Pass(40) is 80 frames.
    static void Pass(float seconds) {
        for (; seconds > 0; seconds -= 0.5f) engine::Frame::Step(0.5f);
    }

    // A member initialiser runs after the ClientFolders base is built but before the constructor's
    // body, so the component exists before any bundle is written; Initialize must wait until the
    // package is complete.
    ResManager* resources = engine::Node::Create("GameManager")->Add<ResManager>();
    std::string answers;
};

} // namespace

TEST_F(ResManagerTest, LoadsWhatAResourceNeedsAndThenAnswers) {
    resources->StartLoad(1, 7, this, "a");
    resources->StartLoad(1, 8, this, "b");
    EXPECT_EQ(answers, "");
    EXPECT_EQ(Answers(), "7a:1=Hero 8b:1=Hero ");
    // Nobody asked for 5; the manifest's entry for 1 brought it in.
    EXPECT_TRUE(ResourceManager::Instance().GetLoadedObject(5));
    resources->StartLoad(1, 9, this);
    EXPECT_EQ(answers, "9:1=Hero ") << "it is there";
    answers.clear();

    // Ids of zero and below are answered with no resource inside the call, without a frame.
    resources->StartLoad(0, 1, this);
    resources->StartLoad(-1, 2, this);
    EXPECT_EQ(answers, "1:0=none 2:0=none ");
    answers.clear();
    // A damaged bundle and a missing one still answer, only later and with no resource, so nobody
    // is left waiting.
    resources->StartLoad(3, 3, this);
    EXPECT_EQ(Answers(), "3:3=none ");
    resources->StartLoad(4, 4, this);
    EXPECT_EQ(Answers(), "4:4=none ");
}

TEST_F(ResManagerTest, UnloadsWhatNobodyNeeds) {
    auto& all = ResourceManager::Instance();
    for (const int id : {1, 2, 5}) resources->StartLoad(id, 0, this);
    Answers();
    // These references watch without keeping alive: they turn false once the object is destroyed,
    // which is how the lines below see the unloading.
    const base::Ref<engine::Object> hero = all.GetLoadedObject(1), sheet = all.GetLoadedObject(5);
    resources->DeleteObject(5);
    EXPECT_TRUE(sheet) << "the hero needs it";
    // The mark keeps 2 loaded although DeleteObject is called for it.
    resources->SetResStatic(9, 2, true);
    resources->DeleteObject(2);
    EXPECT_TRUE(all.GetLoadedObject(2));
    // With 1 gone nothing needs 5 any more, so the sheet goes along with the hero.
    resources->DeleteObject(1);
    EXPECT_FALSE(hero);
    EXPECT_FALSE(sheet);

    resources->StartLoad(1, 0, this);
    answers.clear();
    // No frame has run since StartLoad, so the load is still open; deleting it answers the waiting
    // listener with none inside the call.
    resources->DeleteObject(1);
    EXPECT_EQ(answers, "0:1=none ") << "those who wait hear of it";
    resources->SetResStatic(9, 2, false);
    int finished = 0;
    // Nothing is loading here, so the clear ends and calls back before it returns, and 2 goes now
    // that its mark is off.
    resources->ClearAllUnUsedAssets({}, [&] { ++finished; });
    EXPECT_EQ(finished, 1);
    EXPECT_FALSE(all.GetLoadedObject(2));
}

TEST_F(ResManagerTest, LendsSpritesAndResourcesOnRequest) {
    auto& sprites = SpritRequestManager::Instance();
    const auto note = [this](int resID, engine::Object* res, const base::Variant& par) {
        Note(par.Print(), res, resID);
    };
    int sword = sprites.GetRequest(1001, note, "sword");
    int none = sprites.GetRequest(1003, note, "none");
    int gone = sprites.GetRequest(1002, note, "gone");
    // Returning a ticket before its answer cancels the request and sets the variable to 0, so
    // "gone" never shows up among the answers.
    sprites.ReturnRequest(gone);
    EXPECT_EQ(gone, 0);
    // The id passed to the callback is that of the bundle, 5, not the sprite's 1001.
    EXPECT_EQ(Answers(), "sword:5=Sword none:5=none ");
    int text = ResourceRequestManager::Instance().GetRequest(2, note, "text");
    EXPECT_EQ(Answers(), "text:2=text.txt ");

    // Forty seconds don't unload a bundle that is on loan. Once the tickets are returned, the same
    // time is enough for both bundles to go.
    Pass(40);
    EXPECT_TRUE(ResourceManager::Instance().GetLoadedObject(5));
    sprites.ReturnRequest(sword);
    sprites.ReturnRequest(none);
    ResourceRequestManager::Instance().ReturnRequest(text);
    Pass(40);
    EXPECT_FALSE(ResourceManager::Instance().GetLoadedObject(5));
    EXPECT_FALSE(ResourceManager::Instance().GetLoadedObject(2));
}

TEST_F(ResManagerTest, APanelThatOutlastsTheMapGetsItsSpritesAfterTheClear) {
    struct Panel : base::Tracked, IResourceRequestObject {
        base::Life Life() const override { return Tracked::Life(); }
        void OnGetResource(int, int, engine::Object* res, const base::Variant& par) override {
            got += par.Print() + "=" + (res ? res->Name() : "none") + " ";
        }
        std::string got;
    } panel;
    auto& sprites = SpritRequestManager::Instance();
    const auto ask = [&](int sprite, const char* name, bool endsWithMap) {
        return sprites.GetRequest(sprite, &panel, 0, name, endsWithMap);
    };
    // These two requests are to outlive the map, so the clear must neither drop nor answer them.
    ask(1001, "sword", false);
    ask(404, "nowhere", false);
    for (int clear = 0; clear < 3; ++clear) resources->ClearAllUnUsedAssets({}, {});
    ask(1002, "late", true); // the clear has been ordered, but hasn't begun
    ResourceManager::Instance().ClearAllUnUsedAssets({}, {});
    // Only the request that ends with the map is answered by the clear, with none and before any
    // frame. The other two are answered afterwards.
    EXPECT_EQ(panel.got, "late=none ");
    Pass(10);
    // The order of the two surviving requests isn't fixed, so both are accepted.
    EXPECT_TRUE(panel.got == "late=none sword=Sword nowhere=none " ||
                panel.got == "late=none nowhere=none sword=Sword ")
        << panel.got;
    EXPECT_FALSE(ResourceManager::Instance().IsLoading());

    panel.got.clear();
    // The wait ends with none inside Unload, without a frame. The ticket may still be returned
    // afterwards.
    int gone = ask(2, "unloaded", false);
    ResourceManager::Instance().Unload(2);
    EXPECT_EQ(panel.got, "unloaded=none ");
    sprites.ReturnRequest(gone);
}

TEST_F(ResManagerTest, AnUpdateMayMoveASprite) {
    const auto note = [this](int resID, engine::Object* res, const base::Variant&) { Note("", res, resID); };
    SpritRequestManager::Instance().GetRequest(1003, note);
    // The same sprite id now leads to Shield instead of Sword. A second Initialize has to replace
    // the table that is already in use.
    Write("package/Android/ConfigRes/SpriteManifest.dat", "1003|5|Shield\n1001|5|Shield");
    bool isReady = false;
    resources->Initialize([&] { isReady = true; });
    ASSERT_TRUE(StepUntil([&] { return isReady; }));
    SpritRequestManager::Instance().GetRequest(1001, note);
    // The answer for 1003 may stand in front, so only the end of the text is compared.
    EXPECT_TRUE(Answers().ends_with(":5=Shield "));
}

TEST_F(ResManagerTest, MakesSceneNodesFromLoadedTemplates) {
    GameObjCreater creater("roles", 0);
    // CreatGO works from a template that is already loaded; before that it returns null.
    EXPECT_EQ(creater.CreatGO(1), nullptr);
    resources->StartLoad(1, 0, this);
    Answers();
    base::Ref<engine::Node> hero = creater.CreatGO(1);
    ASSERT_TRUE(hero);
    EXPECT_EQ(hero->Name(), "Hero");
    // A living node keeps its template loaded for longer than the idle time; only after DestroyGO
    // may the template go.
    Pass(60);
    EXPECT_TRUE(ResourceManager::Instance().GetLoadedObject(1));
    creater.DestroyGO(hero);
    Pass(60);
    EXPECT_FALSE(ResourceManager::Instance().GetLoadedObject(1));
}

TEST_F(ResManagerTest, LoadersTellTheirOwner) {
    struct Owner : base::Tracked, IResourceRequestEvent {
        base::Life Life() const override { return Tracked::Life(); }
        void OnResourcePrepare(BaseAssetsLoader*, int type, int resID, const base::Variant& par) override {
            told += std::to_string(type) + par.Print() + ":" + std::to_string(resID) + " ";
        }
        std::string told;
    } owner;
    auto& loaders = AssetsLoadManager::Instance();
    int first = 0, second = 0, third = 0;
    // The first argument receives the handle that StopLoad takes later; the resource id comes
    // before the type.
    loaders.StartLoadRes(first, 2, 7, "a", &owner);
    loaders.StartLoadRes(second, 3, 8, "b", &owner);
    loaders.StartLoadRes(third, 1, 9, "c", &owner);
    loaders.StopLoad(third);
    Pass(1);
    // Loader b asked for the damaged bundle and is told id 0 instead of 3. Loader c was stopped
    // before a frame ran and tells nothing.
    EXPECT_EQ(owner.told, "7a:2 8b:0 ");
    loaders.StopLoad(first);
}
