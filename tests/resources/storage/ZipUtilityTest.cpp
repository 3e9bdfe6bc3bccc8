/*
 * Packs and unpacks archives in a temporary folder and checks the files, the return values and the
 * progress object. Unpacking runs either in the background, where the test steps until
 * unzipFinished is set, or directly through Unzip, which returns the result. Both ways report
 * through the same progress object of the fixture.
 */
#include "resources/storage/ZipUtility.h"

#include "support/game/ClientFolders.h"

namespace {

class ZipTest : public testing::Test, protected ClientFolders {
protected:
    std::string At(const std::string& path) const { return root / path; }
    std::string Read(const std::string& path) const { return base::ReadFile(At(path)).value_or("none"); }
    bool Unzip(const std::string& archive) {
        Write("in.zip", archive);
        return ZipUtility::UnzipFile(At("in.zip"), At("out"), progress.get());
    }

    // Shared, because the background run is handed the pointer itself, while the direct call gets
    // a bare one.
    std::shared_ptr<ZipUtility::UnzipCallback> progress = std::make_shared<ZipUtility::UnzipCallback>();
    base::LogRecorder log;
};

TEST_F(ZipTest, UnpacksInTheBackgroundWhatItPacked) {
    const std::string large(50'000, 'x');
    Write("tree/a.txt", large);
    Write("tree/deep/b.txt", "b");
    Write("single.txt", "");
    ASSERT_TRUE(ZipUtility::Zip({At("tree"), At("single.txt")}, At("new/all.zip")));

    ZipUtility::Instance().UnzipFileThread(At("new/all.zip"), At("out"), progress);
    // The finished flag says only that the run is over; whether it succeeded is read from
    // unzipCompleted afterwards.
    ASSERT_TRUE(StepUntil([&] { return progress->unzipFinished.load(); }));
    EXPECT_TRUE(progress->unzipCompleted);
    EXPECT_EQ(Read("out/tree/a.txt") + Read("out/tree/deep/b.txt") + Read("out/single.txt"), large + "b");
    EXPECT_EQ(progress->totalSize, std::ssize(Read("new/all.zip")));
    EXPECT_GT(progress->unzipSize, 0);
    // The count stays below the archive's size even after a full success, so the end must be taken
    // from the flags and not from comparing the two.
    EXPECT_LT(progress->unzipSize, progress->totalSize);
}

TEST_F(ZipTest, FailsForNamesThatLeaveTheFolderAndForDamage) {
    const std::string sound = BundleOf({{"a.txt", "a"}});
    for (const std::string& archive :
         {BundleOf({{"../escaped", "x"}}), BundleOf({{At("escaped"), "x"}}), BundleOf({{"no/folder", "x"}}),
          sound.substr(0, sound.size() / 2), std::string("text")}) {
        // The progress object is reused, and a flag left from the round before would satisfy the
        // check below.
        progress->unzipFinished = false;
        EXPECT_FALSE(Unzip(archive));
        EXPECT_TRUE(progress->unzipFinished && !progress->unzipCompleted);
    }
    // Seen from "out", "../escaped" is the same file as the absolute name, so one look covers both
    // archives.
    EXPECT_EQ(Read("escaped"), "none");
    EXPECT_TRUE(Unzip(sound));
}

TEST_F(ZipTest, PacksTheRestOfAFolderButTellsOfWhatIsMissing) {
    Write("tree/b.txt", "b");
    // A link to nowhere cannot be packed. Zip returns false for it, yet the archive is complete
    // enough to unpack and holds b.txt.
    std::filesystem::create_symlink("nowhere", At("tree/a.txt"));
    EXPECT_FALSE(ZipUtility::Zip({At("nothing")}, At("none.zip")));
    EXPECT_FALSE(ZipUtility::Zip({At("tree")}, At("all.zip")));
    EXPECT_TRUE(Unzip(Read("all.zip")));
    EXPECT_EQ(Read("out/tree/b.txt"), "b");
}

} // namespace
