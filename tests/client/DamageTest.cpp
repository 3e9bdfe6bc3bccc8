/*
 * Starts a client with one damaged file at a time and checks how the start ends. A whole copy of
 * the package and the storage is put aside first, and it is copied back before each damage, so no
 * case inherits the harm of the one before. StartAnew then runs the program until the login is
 * told, the game gives up or the steps run out, and returns the outcome as a text. A damage
 * without an expected error has to end in "login"; for the others the errors have to contain the
 * given text.
 */
#include "client/SampleTest.h"

#include "app/boot/GameManager.h"
#include "base/Text.h"

namespace {

namespace fs = std::filesystem;

void Cut(const base::Path& file) { fs::resize_file(file, fs::file_size(file) / 2); }
// The folder gets a child, so that it isn't empty and a plain remove of the path fails as well.
void TurnIntoFolder(const base::Path& file) {
    fs::remove_all(file);
    fs::create_directories(file / "in the way");
}
void TurnIntoFile(const base::Path& folder) {
    fs::remove_all(folder);
    base::WriteFile(folder, "in the way");
}
/// Where the digests of the records don't look.
void ChangeInTheMiddle(const base::Path& file) {
    std::string content = base::ReadFile(file).value();
    // The length stays as it was and one byte changes for certain, since an XOR with a number
    // other than zero never gives the same byte. The file must have content.
    content[content.size() / 2] ^= 0x55;
    base::WriteFile(file, content);
}
void Delete(const base::Path& file) { fs::remove(file); }

const std::string Packaged = "package/StreamingAssets/Android/", Private = "storage/Android/";

class DamageTest : public SampleTest {
protected:
    DamageTest() : SampleTest(sample::Station::Guide) {}

    /// "login", or the errors of a client that can't start.
    std::string StartAnew() {
        // Has to be there before the start, or the errors of the start itself would be missed.
        const base::LogRecorder errors;
        told.clear();
        world.Join();
        if (StartProgram({.package = root / "package", .storage = root / "storage"})) {
            engine::Frame::Join(engine::FrameStage::Render, [this] { narrator.Look(); });
            const auto hasGivenUp = [] {
                const GameManager* game = AppFacade::Instance().GameMgr();
                return game && game->HasGivenUp();
            };
            const auto isAtLogin = [this] {
                return std::ranges::any_of(told, [](const auto& line) { return line.starts_with("Login: "); });
            };
            // The login counts from this start alone, since told was emptied before it.
            for (int i = 0; i < 20'000 && !hasGivenUp() && !isAtLogin(); ++i) Step();
            if (isAtLogin()) return "login";
            if (!hasGivenUp()) return "it idles";
        }
        return base::Join(errors.Texts(base::LogType::Error), "\n");
    }
};

} // namespace

TEST_F(DamageTest, EachStartReachesTheLoginOrNamesTheFile) {
    ASSERT_TRUE(Tells("Login: "));
    base::Statics::Reset();
    const auto copy = [&](const std::string& from, const std::string& to) {
        for (const char* folder : {"package", "storage"}) {
            // Without the removal a folder that took the place of a file would stay in the way,
            // and copy reports an error for a file that is already there.
            fs::remove_all(root / (to + folder));
            fs::create_directories(root / (to + folder));
            fs::copy(root / (from + folder), root / (to + folder), fs::copy_options::recursive);
        }
    };
    copy("", "whole/");
    const std::string lua = "AssetBundles/Lua/";
    const struct {
        std::string file;
        void (*make)(const base::Path& file);
        const char* told = ""; // the error with which the client ends; none when it starts all the same
    } damages[] = {
        {Private + lua + "Lua_News.vexa3d", ChangeInTheMiddle},
        {Private + "AssetBundles", TurnIntoFile},
        {Private + "Record/ResManifest.json", Cut},
        {Private + "ResVersion.txt", TurnIntoFolder},
        {Packaged + "AssetBundles/1001", Delete},
        {Packaged + lua + "Lua.vexa3d", ChangeInTheMiddle, "Lua/Lua.vexa3d: Main.lua.bytes: "},
        {Packaged + lua + "Lua_Screens.vexa3d", Cut, "Lua/Lua_Screens.vexa3d, which LuaList.dat names: "},
        {Packaged + "ConfigRes/LuaList.dat", Delete, "LuaList.dat: "},
        {Packaged + "ConfigRes/StringData.dat", Cut, "StringData: "},
        {Packaged + "ConfigRes/IntData.dat", Delete, "IntData: "},
        {Packaged + "ConfigRes/TableConfig.dat", Cut, "TableConfig: "},
        {Packaged + "ConfigRes/Scene.dat", Delete, "Scene: "},
        {Packaged + "ConfigRes/UIRes.dat", Cut, "UIRes: "},
        {Packaged + "AssetBundles/9001", Delete, "LoginPanel: its bundle 9001"},
        {"package/BuiltIn.vexa3d", Cut, "BuiltIn.vexa3d is missing or damaged"},
        {"package/Start.vexa3d", TurnIntoFolder, "Start.vexa3d is missing or damaged"},
    };
    for (const auto& [file, make, error] : damages) {
        SCOPED_TRACE(file);
        copy("whole/", "");
        make(root / file);
        const std::string outcome = StartAnew();
        if (*error)
            EXPECT_NE(outcome.find(error), std::string::npos) << outcome;
        else
            EXPECT_EQ(outcome, "login");
        base::Statics::Reset();
    }
}
