/*
 * Builds bundles in memory with the writer and checks what comes out when they are opened, loaded,
 * unloaded or damaged. Opening yields null for something that is no bundle, while damage inside an
 * asset shows when that asset is loaded. Loading in the background and changing scenes are
 * operations that advance with the frames, so the tests step frames until they are done.
 * References tell which objects outlive their bundle, because they turn false when the object is
 * destroyed.
 */
#include "engine/assets/Bundle.h"

#include "engine/assets/Assets.h"
#include "engine/assets/BundleWriter.h"
#include "engine/assets/Scenes.h"
#include "engine/device/Web.h"
#include "support/engine/EngineTest.h"
#include "support/engine/TemplateClasses.h"

#include <thread>

namespace engine {
namespace {

class BundleTest : public EngineTest {
protected:
    static Node* MakeNode(const std::string& name) { return Node::CreateTemplate(name); }
    /// Frames until the operation is done; 100 when it never is.
    static int FramesOf(const Operation& operation) {
        // The check comes before the step, so an operation that is already done counts as 0
        // frames.
        for (int i = 0; i < 100; ++i) {
            if (operation.IsDone()) return i;
            Frame::Step(0.01f);
        }
        return 100;
    }
};

std::string Names(const std::vector<Object*>& objects) {
    std::string names;
    for (const Object* object : objects) names += object->Name() + ' ';
    return names;
}

TEST_F(BundleTest, AssetsComeInStoredOrderAndOnce) {
    // Bytes behind the end of the archive must not keep it from opening.
    Bundle* bundle = Bundle::Open(BundleWriter()
                                      .File("z.txt", "first")
                                      .File("b.Sprite.json", R"({"size": [1, 2]})")
                                      .File("a.Node.json", "{}")
                                      .File("dir/b.lua", "\xEF\xBB\xBFreturn 1")
                                      .File("plain.json", "{}")
                                      .Bytes() +
                                  "bytes that a cipher left behind");
    ASSERT_TRUE(bundle);
    EXPECT_EQ(bundle->AssetCount(), 5);
    const std::vector<Object*> all = bundle->LoadAll();
    // The order is that of the writer, not the alphabet. A file with a class in its name, like
    // "b.Sprite.json", loses both endings, while others keep their full name.
    EXPECT_EQ(Names(all), "z.txt b a dir/b.lua plain.json ");
    // The very same object as in LoadAll(): an asset is made once and then handed out again.
    EXPECT_EQ(bundle->Load<Sprite>("b"), all[1]);
    EXPECT_EQ(bundle->Load<Texture>("b"), nullptr) << "a sprite is no texture";
    // Found without its ending, and the UTF-8 byte order mark in front of the text is gone.
    EXPECT_EQ(bundle->Load<TextAsset>("dir/b")->Text(), "return 1");
    EXPECT_EQ(bundle->Load<Asset>("c"), nullptr);

    const std::vector<Ref<Object>> held(all.begin(), all.end());
    // Unload(false) gives up the bundle but leaves its assets alive, whereas Unload(true) below
    // destroys them too.
    bundle->Unload(false);
    EXPECT_TRUE(held[0]);
    Bundle* again = Bundle::Open(BundleWriter().File("a.Node.json", "{}").Bytes());
    const Ref<Object> node = again->LoadAll()[0];
    again->Unload(true);
    EXPECT_FALSE(node);
}

TEST_F(BundleTest, TheSameContentGivesTheSameBytesAtAnyHour) {
    const std::string bytes = BundleWriter().File("a.txt", "a").Bytes();
    // The length has to be given, because the text begins with zero bytes and would otherwise end
    // at once.
    EXPECT_EQ(bytes.substr(10, 4), std::string("\0\0\x21\0", 4)) << "where an archive holds the time";
}

TEST_F(BundleTest, OpensFromAFileAndFromAWebAnswer) {
    // The process id keeps test runs that go on at the same time from sharing a file.
    const base::Path path = std::filesystem::temp_directory_path() / ("bundle" + std::to_string(getpid()));
    const auto fetch = [&](std::string_view content) {
        base::WriteFile(path, content);
        const auto request = WebRequest::Get("file://" + path.string());
        // The request needs both: frames to be handled in and real time to be read in. It gives up
        // after 500 rounds.
        for (int i = 0; i < 500 && !request->IsDone(); ++i) {
            Frame::Step(0.01f);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return request;
    };
    const auto answer = fetch(BundleWriter().File("a.txt", "text").Bytes());
    // Both ways in are tried on the same bytes, before the next fetch overwrites the file.
    for (Bundle* bundle : {Bundle::OpenFile(path), Bundle::Open(*answer)}) {
        ASSERT_TRUE(bundle);
        EXPECT_EQ(bundle->Load<TextAsset>("a")->Text(), "text");
    }
    base::LogRecorder log;
    // A web answer that is no bundle gives null without a log line, unlike the texts and files of
    // the next test, which leave a warning each.
    EXPECT_EQ(Bundle::Open(*fetch("an enciphered bundle")), nullptr);
    EXPECT_TRUE(log.Texts().empty());
    std::filesystem::remove(path);
}

TEST_F(BundleTest, MissingAndDamagedBundlesAreNone) {
    base::LogRecorder log;
    const std::string good = BundleWriter().File("a.txt", std::string(1000, 'a')).Bytes();
    EXPECT_EQ(Bundle::OpenFile("/no/such/file"), nullptr);
    EXPECT_EQ(Bundle::Open(""), nullptr);
    EXPECT_EQ(Bundle::Open("no archive"), nullptr);
    EXPECT_EQ(Bundle::Open(good.substr(0, good.size() / 2)), nullptr);
    // One warning for each of the four failures above.
    EXPECT_EQ(log.Texts(base::LogType::Warning).size(), 4u);

    std::string flipped = good;
    flipped[40] ^= 0x55; // inside the packed text
    Bundle* bundle = Bundle::Open(flipped);
    // Opening succeeds despite the changed byte, since the content is unpacked and checked only on
    // loading.
    ASSERT_TRUE(bundle);
    EXPECT_THROW(bundle->LoadAll(), base::FormatError);
}

TEST_F(BundleTest, ASlowBundleTakesItsFrames) {
    Bundle* bundle = Bundle::Open(BundleWriter().Slow(5).File("voice.AudioClip.json", R"({"length": 2})").Bytes());
    const auto loading = bundle->LoadLater("voice", base::ClassOf<AudioClip>());
    // The operation ends after the 5 frames the writer asked for, but the clip's own data takes
    // some more.
    EXPECT_EQ(FramesOf(*loading), 5);
    const auto* clip = dynamic_cast<AudioClip*>(loading->Result());
    ASSERT_TRUE(clip);
    EXPECT_FALSE(clip->IsLoaded()) << "its data is still on the way";
    for (int i = 0; i < 4; ++i) Frame::Step(0.01f);
    EXPECT_TRUE(clip->IsLoaded());

    const auto missing = bundle->LoadLater("other", base::ClassOf<AudioClip>());
    FramesOf(*missing);
    // A name that isn't there ends with a null result.
    EXPECT_EQ(missing->Result(), nullptr);
    const auto late = bundle->LoadLater("voice", base::ClassOf<AudioClip>());
    // Unloading while an asset is on its way has to end the operation with an error.
    bundle->Unload(true);
    FramesOf(*late);
    EXPECT_NE(late->Error(), "");
}

TEST_F(BundleTest, AssetsMayNameEachOtherInACircle) {
    using namespace templates;
    RegisterTemplateClasses();
    Bundle* bundle =
        Bundle::Open(BundleWriter()
                         .File("a.Node.json", R"({"components": [{"class": "Cart", "fields": {"next": "b"}}]})")
                         .File("b.Node.json", R"({"components": [{"class": "Cart", "fields": {"next": "a"}}]})")
                         .Bytes());
    // "a" needs "b" and "b" needs "a". This works only if a node can be found before its fields
    // are filled, and the way round the circle must lead to the same object, not to a copy.
    Node* a = bundle->Load<Node>("a");
    EXPECT_EQ(a->Get<Cart>()->next->Get<Cart>()->next, a);
}

TEST_F(BundleTest, ManifestsListAllLevelsOnce) {
    Bundle* bundle = Bundle::Open(
        BundleWriter()
            .File("Manifest.BundleManifest.json", R"({"dependencies": {"1": ["3", "2"], "2": ["4", "1"], "3": ["4"]}})")
            .Bytes());
    const auto* manifest = bundle->Load<BundleManifest>("Manifest");
    // The manifest stays usable after its bundle is gone.
    bundle->Unload(false);
    // "4" is needed by others but has no entry of its own, so it isn't listed.
    EXPECT_EQ(manifest->AllNames(), (std::vector<std::string>{"1", "2", "3"}));
    // The direct ones come first in stored order, "3" and "2", then theirs. "4" is reached twice
    // but listed once, and "1" itself is left out although "2" names it.
    EXPECT_EQ(manifest->AllDependencies("1"), (std::vector<std::string>{"3", "2", "4"}));
    EXPECT_EQ(manifest->AllDependencies("9"), std::vector<std::string>());
}

TEST_F(BundleTest, BuiltInAssetsAreFoundByPathAndReleased) {
    EXPECT_EQ(BuiltIn::Load<TextAsset>("Config/Platform"), nullptr);
    BuiltIn::Add(Bundle::Open(BundleWriter().File("Config/Platform.txt", "3").Bytes()));
    TextAsset* text = BuiltIn::Load<TextAsset>("Config/Platform");
    ASSERT_TRUE(text);
    EXPECT_EQ(text->Text(), "3");
    // After the asset is destroyed, the next Load() must make it anew and not hand out the dead
    // one.
    DestroyNow(text);
    EXPECT_TRUE(BuiltIn::Load<TextAsset>("Config/Platform"));
}

TEST_F(BundleTest, ASceneReplacesWhatIsNotKept) {
    Bundle* bundle =
        Bundle::Open(BundleWriter().Scene("1", {MakeNode("a"), MakeNode("b")}).Scene("2", {MakeNode("c")}).Bytes());
    EXPECT_TRUE(bundle->IsSceneBundle());
    int first = 0;
    // Called after the first scene load and not after later ones, so the count is still 1 at the
    // end.
    Scenes::AfterFirstLoad([&] { ++first; });
    Node::Create("kept")->KeepAcrossSceneLoads();
    // It isn't marked itself but survives along with its parent.
    Node::Create("below", Node::Find("kept"));
    Node::Create("old");
    // Lists names in its own fixed order, whatever the order of creation.
    const auto present = [] {
        std::string names;
        for (const char* name : {"kept", "below", "old", "a", "b", "c", "made"})
            if (Node::Find(name)) names += std::string(name) + ' ';
        return names;
    };

    // An unknown scene throws from the call itself, not later through the operation.
    EXPECT_THROW(Scenes::Load("3"), base::InvalidOperation);
    const auto loading = Scenes::Load("1");
    EXPECT_EQ(present(), "kept below old ") << "nothing happens inside the call";
    FramesOf(*loading);
    EXPECT_EQ(present(), "kept below a b ");
    EXPECT_EQ(first, 1);

    // Adding leaves the nodes of scene 1 in place, whereas a plain Load() replaces them.
    FramesOf(*Scenes::Load("2", Scenes::Mode::Add));
    Node::Create("made"); // belongs to the scene that was loaded as a replacement
    EXPECT_EQ(present(), "kept below a b c made ");
    EXPECT_TRUE(Scenes::IsLoaded("1") && Scenes::IsLoaded("2"));
    FramesOf(*Scenes::Unload("1"));
    // "made" goes together with "a" and "b", though it was created after scene 2 had been added.
    EXPECT_EQ(present(), "kept below c ");
    EXPECT_FALSE(Scenes::IsLoaded("1"));
    FramesOf(*Scenes::Load("1"));
    EXPECT_EQ(present(), "kept below a b ");
    EXPECT_EQ(first, 1);
}

} // namespace
} // namespace engine
