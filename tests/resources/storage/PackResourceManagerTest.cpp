/*
 * Checks how single files are found inside pack archives, how damaged packs are refused and how
 * packs are written and unpacked. Reading a pack's directory records where its entries lie, and
 * later requests fetch the bytes from the pack by that record. Packs for streaming and other packs
 * are looked up separately, chosen by a flag. Answers come inside the outermost request, so no
 * frames are stepped here.
 */
#include "resources/storage/PackResourceManager.h"

#include "resources/storage/AssetsPath.h"
#include "support/game/ClientFolders.h"
#include "support/game/PackArchive.h"

using Com::Res::PackResourceManager;

namespace {

class PackTest : public testing::Test, protected ClientFolders {
protected:
    // The 1 and the "b" are handed through and printed behind the bytes. "1b" alone therefore
    // means that no bytes came, be the entry missing or empty, and an empty result that there was
    // no answer at all.
    std::string Read(const std::string& name, bool isStream) {
        std::string answer;
        PackResourceManager::GetAssetBundleFromPack(
            name,
            [&](const std::string& bytes, const base::Variant& one, const base::Variant& two) {
                answer += bytes + one.Print() + two.Print();
            },
            isStream, 1, "b");
        return answer;
    }
};

} // namespace

TEST_F(PackTest, FindsEntriesInThePacksOfTheLists) {
    // The line with "#" is passed over, so 8 isn't found below. The missing none.pack doesn't keep
    // c.pack from being read.
    Write("private/Android/StreamPackInfo.txt", "a.pack\r\n#b.pack\r\nnone.pack\r\nc.pack\r\n");
    Write("private/Android/a.pack", PackArchive({{"AssetBundles/7", "seven"}, {"ConfigRes/Item.dat", "items"}}));
    Write("private/Android/b.pack", PackArchive({{"AssetBundles/8", "eight"}}));
    Write("private/Android/c.pack", PackArchive({{"AssetBundles/7", "SEVEN"}, {"AssetBundles/9", ""}}, 8));
    // Each line names a pack and the bundles in it, joined with "_": "one" is listed with 11 and
    // 12, "two" with 13.
    Write("private/Android/SplitTailPackRecord.txt", "two=13\r\none=11_12\r\n"); // the first one has yet to come
    // The entry has a second AssetBundles/ inside its path and is asked for as "lua/11" below, so
    // both are left out of the name.
    Write("private/Android/AssetBundles/one", PackArchive({{"AssetBundles/lua/AssetBundles/11", "eleven"}}));
    int finished = 0;
    PackResourceManager::ReadStreamPack([&] { ++finished; });
    PackResourceManager::Init([&] { ++finished; });
    EXPECT_EQ(finished, 2);
    EXPECT_EQ(Read("7", true), "SEVEN1b") << "the last pack counts";
    EXPECT_EQ(Read("Item.dat", true), "items1b");
    EXPECT_EQ(Read("9", true), "1b");
    EXPECT_EQ(Read("8", true), "1b");
    // The same name as above, but outside the stream packs, where no pack holds it.
    EXPECT_EQ(Read("7", false), "1b");
    EXPECT_EQ(Read("lua/11", false), "eleven1b");
    EXPECT_EQ(Read("13", false), "1b");
    // Nothing is initialised again: the record has already tied 13 to this pack, and the file is
    // looked for at each request until it is there.
    Write("private/Android/AssetBundles/two", PackArchive({{"AssetBundles/13", "late"}}));
    EXPECT_EQ(Read("13", false), "late1b") << "the pack has arrived meanwhile";
    // The new file has 13 in second place and with other bytes, so positions noted from the old
    // one would give wrong data.
    Write("private/Android/AssetBundles/two", PackArchive({{"AssetBundles/14", "more"}, {"AssetBundles/13", "later"}}));
    EXPECT_EQ(Read("14", false), "more1b") << "and again, with others";
    EXPECT_EQ(Read("13", false), "later1b");
    // Closes what is open, yet the entries stay known: the next request still finds its pack.
    PackResourceManager::CloseStream();
    PackResourceManager::CleanUp();
    EXPECT_EQ(Read("7", true), "SEVEN1b");
}

TEST_F(PackTest, RefusesDamagedPacks) {
    // The changed offsets below follow from this layout: 8 bytes of head, the length of the name
    // at 8, its 14 characters from 12 to 25, the entry's position at 26, its size at 30 and the
    // content from 34 on. The numbers are 4 bytes each, lowest byte first, so a 1 in the second
    // byte adds 256 and -1 in the last makes the number negative.
    const std::string whole = PackArchive({{"AssetBundles/7", "seven"}});
    std::string far = whole, longName = whole, narrow = whole, negative = whole;
    std::string overlapping = PackArchive({{"AssetBundles/7", std::string(200, 'x')}, {"AssetBundles/8", ""}});
    far[31] = 1;       // the entry becomes 256 bytes longer
    longName[9] = 1;   // and its name
    narrow[0] = 3;     // three bytes hold no number
    negative[29] = -1; // it begins before the file
    // The second entry starts at 34, so its position and size lie at 52 to 59. They are
    // overwritten with those of the first entry.
    overlapping.replace(52, 8, overlapping.substr(26, 8)); // both entries have the same place
    const std::string damaged[] = {"", "abc", whole.substr(0, 20), far, longName, narrow, negative, overlapping};
    for (std::size_t i = 0; i < std::size(damaged); ++i) {
        const std::string name = std::to_string(i);
        Write("private/" + name, damaged[i]);
        EXPECT_FALSE(PackResourceManager::ReadPackInfo(root / "private/" + name, name, false)) << i;
    }
    // Some of the damaged packs begin with a sound entry for 7. It must not stay behind when the
    // pack as a whole is refused.
    EXPECT_FALSE(PackResourceManager::IsInAssetsBundleList("7"));
    Write("private/whole", whole);
    EXPECT_TRUE(PackResourceManager::ReadPackInfo(root / "private/whole", "whole", false));
    EXPECT_FALSE(PackResourceManager::ReadPackInfo(root / "private/whole", "whole", false)) << "known";
    EXPECT_EQ(Read("7", false), "seven1b");

    // Closed first, so that the next request opens the shortened file. It has 37 of its 39 bytes
    // left, while the entry should reach to the end. The caller still gets an answer, without
    // bytes.
    PackResourceManager::CloseStream();
    std::filesystem::resize_file(root / "private/whole", whole.size() - 2);
    base::LogRecorder log;
    EXPECT_EQ(Read("7", false), "1b");
    EXPECT_EQ(log.Texts(), std::vector<std::string>{"resID:7,e:the pack can't be read"});
}

TEST_F(PackTest, AnswersWhatIsAskedInsideAnAnswerAfterIt) {
    Write("private/pack", PackArchive({{"AssetBundles/1", "one"}, {"AssetBundles/2", "two"}}));
    PackResourceManager::ReadPackInfo(root / "private/pack", "pack", false);
    std::string answers;
    const auto note = [&](const std::string& bytes, const base::Variant&, const base::Variant&) {
        answers += bytes + " ";
    };
    PackResourceManager::GetAssetBundleFromPack(
        "1",
        [&](const std::string&, const base::Variant&, const base::Variant&) {
            // Both requests wait until the running answer has returned, so "first" is noted before
            // them, and they are then served in the order of asking. All of this happens before
            // the outer call returns.
            PackResourceManager::GetAssetBundleFromPack("2", note, false);
            PackResourceManager::GetAssetBundleFromPack("1", note, false);
            answers += "first ";
        },
        false);
    EXPECT_EQ(answers, "first two one ");
}

TEST_F(PackTest, WritesAndUnpacksArchives) {
    const auto at = [&](const char* path) { return root / path; };
    Write("one", "first");
    Write("two", "second");
    Write("out/old", "goes");
    std::vector<Com::Res::ResourceInfo> items{{"AssetBundles/1", at("one")}, {"ConfigRes/2", at("two")}};
    // The folder "new" doesn't exist yet and is made on the way.
    ASSERT_EQ(PackResourceManager::StartPackResource(items, at("new/"), "a.pack"), Com::Res::PackState::Complete);
    EXPECT_EQ(base::ReadFile(at("new/a.pack")), PackArchive({{"AssetBundles/1", "first"}, {"ConfigRes/2", "second"}}));
    items[1].m_ResourcePath = at("missing");
    EXPECT_EQ(PackResourceManager::StartPackResource(items, at("new/"), "b.pack"), Com::Res::PackState::Fail);

    const std::string sound = PackArchive({{"a", "text"}});
    // In the first pack a sound entry comes before one that leads out of the target folder; the
    // second pack lacks its last byte. Both have to be refused as a whole.
    for (const std::string& bad : {PackArchive({{"a", "x"}, {"../escaped", "x"}}), sound.substr(0, sound.size() - 1)}) {
        Write("bad.pack", bad);
        EXPECT_FALSE(PackResourceManager::StartUnPack(at("bad.pack"), "bad.pack", at("out")));
    }
    // A sound pack, but an empty target folder is refused.
    EXPECT_FALSE(PackResourceManager::StartUnPack(at("new/a.pack"), "a.pack", ""));
    EXPECT_FALSE(base::ReadFile(at("escaped")));
    // The refused packs have not touched the folder. Only the unpacking that succeeds below
    // replaces its contents, and then "old" is gone.
    EXPECT_TRUE(base::ReadFile(at("out/old")));
    EXPECT_TRUE(PackResourceManager::StartUnPack(at("new/a.pack"), "a.pack", at("out")));
    EXPECT_EQ(base::ReadFile(at("out/ConfigRes/2")), "second");
    EXPECT_FALSE(base::ReadFile(at("out/old")));
}
