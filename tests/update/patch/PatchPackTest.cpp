/*
 * Builds small archives, unpacks them into a private folder and checks which files arrive and what
 * the shared update state says afterwards. Unpack writes the archive to disk first, because the
 * unpacker takes a path. The digest of a file is tested on its own, around the size where it stops
 * covering the whole text.
 */
#include "update/patch/PatchPack.h"

#include "engine/core/Worker.h"
#include "logic/support/EncryptAPI.h"
#include "resources/storage/AssetsPath.h"
#include "support/base/FullDisk.h"
#include "support/game/PatchClient.h"

namespace {

class PatchPackTest : public testing::Test, protected PatchClient {
protected:
    bool Unpack(const std::string& pack) {
        Write("pack", pack);
        return UnPackPatchResource(root / "pack", AssetsPath::PrivatePath(), state, {});
    }
    UpdateState state;
};

} // namespace

TEST_F(PatchPackTest, TheDigestSeesBothEndsOfAFile) {
    const auto md5 = [](const std::string& text) { return base::ToLower(ClientLogic::EncryptAPI::MD5Encrypt(text)); };
    const std::string middle(99, 'm'), end(100, 'e');
    EXPECT_EQ(DigestOf("abc"), "900150983cd24fb0d6963f7d28e17f72");
    EXPECT_EQ(DigestOf("a" + middle), md5("a" + middle));
    // At 101 characters the first 100 and the last 100 are hashed one after the other, so the 99
    // in the middle count twice.
    EXPECT_EQ(DigestOf("a" + middle + "z"), md5("a" + middle + middle + "z"));
    // Neither what lies between the two ends nor its length changes the digest.
    EXPECT_EQ(DigestOf(end + "one" + end), DigestOf(end + "another" + end));
    EXPECT_EQ(DigestOf(""), "");
    EXPECT_FALSE(UpdateFiles::GetFileMD5(root / "none"));
}

TEST_F(PatchPackTest, WritesEachNameOnce) {
    const std::string large(600'000, 'x');
    ASSERT_TRUE(Unpack(PackArchive({{"a/b/c", "first"}, {"a/b/c", "second"}, {"large", large}, {"empty", ""}}, 8)));
    EXPECT_EQ(Installed("a/b/c"), "first");
    EXPECT_TRUE(Installed("large") == large);
    EXPECT_EQ(Installed("empty"), "");
    // Four entries make three files, since the second a/b/c is dropped.
    EXPECT_EQ(state.CheckSize, 3);
    EXPECT_EQ(state.TotalCheckSize, 5) << "as the head counts";
    EXPECT_FALSE(state.NeedReInitGameConfig);

    ASSERT_TRUE(Unpack(PackArchive({{"old/GameConfig.txt.bak", ""}})));
    EXPECT_TRUE(state.NeedReInitGameConfig);
    EXPECT_TRUE(Unpack(std::string("\4\0\0\0\0\0\0\0", 8)));
}

TEST_F(PatchPackTest, WritesNothingOfAPackThatCannotBeTrusted) {
    const std::string sound = PackArchive({{"first", "1"}, {"second", "2"}});
    std::vector<std::string> packs{sound.substr(0, sound.size() - 1), sound.substr(0, 20), "\2" + sound.substr(1), ""};
    for (const std::string& name : {std::string("../../x"), root / "x", std::string("..\\x")})
        packs.push_back(PackArchive({{"first", "1"}, {name, "2"}}));
    for (const std::string& pack : packs) {
        // Cleared so that the text checked below comes from this pack and not from the one before.
        state.SetFailedDes({});
        EXPECT_FALSE(Unpack(pack));
        EXPECT_TRUE(state.FailedDes().starts_with("UnPackPatch fail:"));
        // In the last three packs a good entry stands ahead of the bad name, so names have to be
        // checked before the first write.
        EXPECT_EQ(Installed("first"), "missing");
        EXPECT_FALSE(std::filesystem::exists(root / "x"));
    }
}

TEST_F(PatchPackTest, AVersionInThePackComesLast) {
    Write("pack", PackArchive({{"ResVersion.txt", "2.0"}, {"large", std::string(5000, 'x')}}));
    // The 5000 characters of large do not fit. ResVersion.txt stands first in the pack and still
    // must not be there, or the folder would claim a version whose files did not arrive.
    const FullDisk disk(4000);
    EXPECT_FALSE(UnPackPatchResource(root / "pack", AssetsPath::PrivatePath(), state, {}));
    EXPECT_EQ(Installed("ResVersion.txt"), "missing");
    EXPECT_EQ(Installed("large.part"), "missing");
}
