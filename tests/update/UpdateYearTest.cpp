/*
 * Plays a random but repeatable course of publications, faults, kills and reinstallations against
 * an update client, then starts it with the faults lifted and compares what it reads with a model.
 * The model is versions_, which maps a version to its full content. Publishing events edit files_,
 * store a snapshot of it and let Serve() set up the server anew; device events damage the private
 * folder, replace the package or break a start off. CheckFiles() looks up the version that the
 * client claims and compares file by file through Read(), so files_, version_ and the server's
 * offer must stay in step.
 */
#include "engine/device/Preferences.h"
#include "resources/storage/AssetsPath.h"
#include "resources/storage/PackResourceManager.h"
#include "resources/storage/ResPackPath.h"
#include "support/base/FullDisk.h"
#include "support/game/PatchClient.h"
#include "update/InstalledFiles.h"

#include <map>
#include <random>

using Fault = UpdateServer::Fault;
namespace fs = std::filesystem;

namespace {

/// Whatever happens to a client, its server and its device within a year: after each start that succeeds, every file
/// that it reads is the one of the version that it claims.
class UpdateYearTest : public testing::TestWithParam<std::tuple<PACK_MOD, unsigned>>, protected PatchClient {
public:
    // Public, like the event methods, because the table of events outside the class names this
    // type and takes the methods' addresses.
    struct Event {
        const char* name;
        void (UpdateYearTest::*run)();
    };

protected:
    using Content = std::map<std::string, std::string>;

    // The pack mode comes first since IsSmall() depends on it, and the seed before any draw. The
    // first version is then "1.0.10", with values 1001 and settings 1002, and it is both on the
    // server and in the package.
    UpdateYearTest() {
        GameConfig::packMod = std::get<0>(GetParam());
        random_.seed(std::get<1>(GetParam()));
        for (const char* id : {"1", "2", "3"}) files_[Bundle(id)] = std::string("first ") + id;
        SetMask(0x20);
        if (IsSmall()) files_[Bundle("tail1")] = files_[Bundle("tail2")] = "first";
        ChangeValues();
        ChangeSettings();
        PublishVersion();
        PutIntoPackage(version_);
    }

    // Gives 0 to count - 1; count must be above zero, as it is the divisor. All chance comes from
    // here, so one more or one less draw changes the rest of the course for a given seed.
    int Any(int count) { return static_cast<int>(random_() % static_cast<unsigned>(count)); }
    static std::string Bundle(const std::string& id) { return "AssetBundles/" + id; }
    static bool IsSmall() { return GameConfig::PackMod() == PACK_MOD::FIRST_PACK; }
    /// A small package leaves them to the tail packs.
    static bool IsTail(const std::string& name) { return name.starts_with("AssetBundles/tail"); }
    static Files ToFiles(const Content& content) { return {content.begin(), content.end()}; }

    /// The tables differ only in the middle, where neither digest nor size shows it.
    void ChangeValues() {
        // The counter is shared by tables, settings and bundles, so no two changes give the same
        // text. With four digits the length stays the same: the Item table has 150 + 4 + 4 + 150 =
        // 308 bytes for 1001 as for 1002. Only the string data grows, by one x for each step of
        // the counter.
        const std::string value = std::to_string(1000 + ++change_);
        files_["ConfigRes/StringData.dat"] = "texts " + std::string(static_cast<std::size_t>(change_), 'x');
        files_["ConfigRes/IntData.dat"] = "numbers";
        for (const char* table : {"Item", "Skill", "Scene"})
            files_["ConfigRes/" + std::string(table) + ".dat"] =
                std::string(150, 'a') + table + value + std::string(150, 'z');
    }
    void ChangeSettings() { files_["GameConfig.txt"] = "SETTING=" + std::to_string(1000 + ++change_); }
    void PublishVersion() {
        // Kept before version_ is overwritten. It is empty only for the first version, which
        // therefore gets no predecessor, and that is where the walk in Serve() ends.
        const std::string last = version_;
        // The number only grows, even after a withdrawal: if 1.0.12 is withdrawn to 1.0.11, the
        // next version is 1.0.13 with 1.0.11 as its predecessor. A version name thus never stands
        // for two contents.
        version_ = "1.0." + std::to_string(++number_);
        versions_[version_] = files_;
        if (!last.empty()) predecessors_[version_] = last;
        Serve();
    }
    /// What leads to the present version: all files one by one, a pack from each version to the next, and a whole one.
    void Serve() {
        // Needs files_ to equal versions_[version_], because the tail packs are built from files_
        // and all else from the snapshot.
        Publish(version_, ToFiles(versions_[version_]));
        server.SetFile("Android/AppVersion.txt", program_);
        std::string record;
        const auto offer = [&](const std::string& from, const std::string& to) {
            // A pack holds what is new or different in the later version. A bundle that was taken
            // out leaves no trace in it; only the manifests beside the pack, which describe the
            // whole later version, show that it is gone.
            Content changed = versions_[to];
            // Nothing is subtracted for "0.9", which is no key of versions_, so its pack holds the
            // complete version.
            for (const auto& [name, content] : from == "0.9" ? Content() : versions_[from])
                if (changed.contains(name) && changed[name] == content) changed.erase(name);
            const std::string key = from + "_" + to, pack = PackArchive(ToFiles(changed));
            server.SetFile(PackPath(key), pack);
            for (const bool ofBundles : {false, true})
                server.SetFile("Android/" + key + "PatchResource/" + (ofBundles ? "Res" : "Data") + "Manifest.json",
                               ManifestOf(ToFiles(versions_[to]), ofBundles));
            // One line for each pack, with the size before the digest: "1.0.10_1.0.11=", the size,
            // "+", the digest.
            record += key + "=" + std::to_string(pack.size()) + "+" + DigestOf(pack) + "\n";
        };
        // Goes back from the present version. After 1.0.13 has followed 1.0.11, it offers 1.0.11
        // to 1.0.13 and 1.0.10 to 1.0.11, but nothing from the withdrawn 1.0.12; a client there
        // has no pack of its own.
        for (std::string to = version_; predecessors_.contains(to); to = predecessors_[to])
            offer(predecessors_[to], to);
        offer("0.9", version_);
        server.SetFile("Android/PatchRecord.txt", record);
        server.SetFile("Android/StartVersion.txt", "0.9");
        if (IsSmall()) ServeTailPacks();
        server.SetFile("Android/Options.txt", arePatches_ ? "USE_NEW_PATCH_UPDATE=1" : "USE_NEW_PATCH_UPDATE=0");
    }
    void ServeTailPacks() {
        const std::string folder = "Android/TailResource/", split = folder + "SpiltResource/";
        std::string digests;
        for (const std::string name : {"tail1", "tail2"}) {
            const std::string pack = PackArchive({{Bundle(name), files_[Bundle(name)]}});
            server.SetFile(split + "of" + name, pack);
            // Here the digest stands before the size, the other way round than in the patch
            // record.
            digests += "of" + name + "=" + DigestOf(pack) + "+" + std::to_string(pack.size()) + "\n";
        }
        server.SetFile(split + "AssetsBundleMd5.txt", digests);
        server.SetFile(split + "SplitTailPackRecord.txt", "oftail1=tail1\noftail2=tail2");
        server.SetFile(folder + "TailPackList.txt", "");
    }
    /// As a login does, with scripts that note when all is there.
    static void FetchTailPacks() {
        // The preference outlasts a single start, so once the packs have come, later calls return
        // here.
        if (!IsSmall() || engine::Preferences::Get().GetInt("DownloadTailPackComplete") != 0) return;
        Patch().StartUpdateTailPack(ServerConfig::GetResUpdateUrl(), false);
        ASSERT_EQ(Outcome(), "done");
        engine::Preferences::Get().SetInt("DownloadTailPackComplete", 1);
    }
    void PutIntoPackage(const std::string& version) {
        // Otherwise bundles that the new package lacks would stay behind from the former one.
        fs::remove_all(root / "package");
        std::string list, whole;
        for (const auto& [name, content] : versions_[version]) {
            // The whole list and the manifests name the tail bundles too, while the first list
            // names only what really lies in the package.
            whole += name + "\n";
            if (IsTail(name)) continue;
            Write("package/Android/" + name, content);
            list += name + "\n";
        }
        Write("package/Android/AppVersion.txt", program_);
        Write("package/Android/ResVersion.txt", version);
        Write("package/Android/Record/DataManifest.json", ManifestOf(ToFiles(versions_[version]), false));
        Write("package/Android/Record/ResManifest.json", ManifestOf(ToFiles(versions_[version]), true));
        Write("package/Android/FirstPackList.txt", list);
        Write("package/Android/TotalPackList.txt", whole);
    }

    /// As the client would, by the order of its sources.
    std::string Read(const std::string& name) const {
        std::string path;
        if (name.starts_with("ConfigRes/"))
            path = AssetsPath::GetDataPackPath(name);
        else if (name == "GameConfig.txt")
            path = root / ((Installed(name) == "missing" ? "package/Android/" : "private/Android/") + name);
        else if (GameConfig::PackMod() == PACK_MOD::FIRST_PACK && Installed(name) != "missing")
            path = root / ("private/Android/" + name);
        else if (IsTail(name))
            return ReadTail(name.substr(name.find('/') + 1));
        else
            path = AssetsPath::GetResPackPath(name.substr(name.find('/') + 1));
        // No published content reads "missing", so an absent file fails the comparison instead of
        // passing unnoticed.
        return base::ReadFile(path).value_or("missing");
    }
    static std::string ReadTail(const std::string& id) {
        std::string content;
        Com::Res::PackResourceManager::Init();
        // The callback writes to a local variable, so the bytes count only if it runs before this
        // call returns. If it does not, the result is empty, which equals no published content.
        Com::Res::PackResourceManager::GetAssetBundleFromPack(
            id, [&](const std::string& bytes, const base::Variant&, const base::Variant&) { content = bytes; }, false);
        return content;
    }
    // Only sets the update going; callers wait with Outcome() or step the frames themselves. The
    // versions are compared after Launch() and before the update starts, as the result is handed
    // to the patch object beforehand.
    void StartProgram() {
        Launch();
        Patch().MaxRetryCount = 1;
        Patch().ResVersionCompare =
            AssetsPath::CompareVersion(ServerConfig::LocalResVersion.Get(), ServerConfig::ServerResVersion.Get());
        Patch().StartPatchUpdate(ServerConfig::GetResUpdateUrl());
    }
    // Without the server an older version is accepted as long as its files fit together. The
    // assertions leave only this method, so callers have to ask HasFatalFailure() if they want to
    // stop.
    void CheckFiles(bool isServerHeard = true) {
        const std::string claimed = Installed("ResVersion.txt");
        ASSERT_TRUE(versions_.contains(claimed)) << claimed;
        if (isServerHeard)
            ASSERT_FALSE(AssetsPath::CompareVersion(claimed, version_)) << claimed << " instead of " << version_;
        ResPackPath::Instance()->Init({});
        // The server has tail packs for the present version only. After a withdrawal the client
        // may claim another one, and then its tail bundles are not compared.
        const bool hasTail = isServerHeard && !AssetsPath::CompareVersion(version_, claimed);
        for (const auto& [name, content] : versions_[claimed])
            if (hasTail || !IsTail(name)) ASSERT_EQ(Read(name), content) << name << " of " << claimed;
    }

public:
    // The publisher.
    void PublishesNewValues() {
        ChangeValues();
        PublishVersion();
    }
    void PublishesNewSettings() {
        ChangeSettings();
        PublishVersion();
    }
    void PublishesOldSettings() {
        // The first key is the first version, for "1.0.10" sorts before "1.0.100" and "1.0.11".
        // The settings go back to SETTING=1002 under a new version number.
        files_["GameConfig.txt"] = versions_.begin()->second["GameConfig.txt"];
        PublishVersion();
    }
    void PublishesABundle() {
        // A small package draws once more here, to choose between tail1 or tail2 and the bundles 1
        // to 3; for a whole package the draw is skipped.
        const std::string kind = IsSmall() && Any(2) == 0 ? "tail" : "";
        files_[Bundle(kind + std::to_string(1 + Any(kind.empty() ? 3 : 2)))] = "changed " + std::to_string(++change_);
        PublishVersion();
    }
    void PublishesAnOldBundle() {
        // The same content as in the first version, so a copy from an old package can be right
        // again for a new version.
        files_[Bundle("1")] = "first 1";
        PublishVersion();
    }
    void PublishesANewBundle() {
        // With just three names, this may also change a bundle that was added before.
        files_[Bundle("new" + std::to_string(Any(3)))] = "added " + std::to_string(++change_);
        PublishVersion();
    }
    void TakesABundleOut() {
        // Without such a bundle nothing is erased, and a version with the same files comes out.
        files_.erase(Bundle("new" + std::to_string(Any(3))));
        PublishVersion();
    }
    void PublishesTheSameFiles() { PublishVersion(); }
    void WithdrawsTheVersion() {
        if (!predecessors_.contains(version_)) return;
        // The withdrawn version stays in versions_, because a client may have installed it already
        // and must still be checked against it.
        version_ = predecessors_[version_];
        files_ = versions_[version_];
        Serve();
    }
    void GoesAnotherWay() {
        arePatches_ = !arePatches_;
        Serve();
    }

    // The device.
    void InstallsAnotherPackage() {
        auto version = versions_.begin();
        // May be any version so far, older than the installed one or withdrawn. The private folder
        // is left alone, so files of another version can lie over the new package.
        std::advance(version, Any(static_cast<int>(versions_.size())));
        if (Any(2) == 0) program_ = "1." + std::to_string(Any(9));
        PutIntoPackage(version->first);
        // The program version may have changed, and the server has to name the same one as the
        // package.
        Serve();
    }
    void LosesAFile() {
        if (const auto file = AnyPrivateFile()) fs::remove(*file);
    }
    void CutsAFile() {
        if (InstalledFiles::HasHalfPack()) return; // nobody can tell a damaged file from one that the pack has replaced
        if (const auto file = AnyPrivateFile()) fs::resize_file(*file, fs::file_size(*file) / 2);
    }
    void LosesTheConnection() {
        // Drawn before the start, so the client may not ask for this file at all and the update
        // simply succeeds. How it ends does not matter; the fault is lifted so that it cannot
        // reach the next start.
        const std::string name = AnyFetchedFile();
        server.SetFault(name, Any(2) == 0 ? Fault::Cut : Fault::WrongBytes);
        StartProgram();
        Outcome();
        server.SetFault(name, Fault::None);
    }
    /// The server lets one of its small files down while all others come.
    void HearsOnlyHalf() {
        constexpr const char* names[] = {"ResVersion.txt",  "AppVersion.txt",   "Options.txt",
                                         "PatchRecord.txt", "StartVersion.txt", "Record/DataManifest.json"};
        constexpr Fault faults[] = {Fault::Cut, Fault::Page, Fault::Broken, Fault::Refused};
        const std::string name = std::string("Android/") + names[Any(std::size(names))];
        server.SetFault(name, faults[Any(std::size(faults))]);
        StartProgram();
        const std::string outcome = Outcome();
        SCOPED_TRACE("without " + name);
        const bool isNameless = name == "Android/ResVersion.txt"; // its files may come all the same
        // A start that fails promises nothing. One that reports success must have consistent
        // files, though perhaps of an older version.
        if (outcome == "done" && !isNameless) CheckFiles(false);
        server.SetFault(name, Fault::None);
    }
    void FillsTheDisk() {
        StartProgram();
        // Made after the start and alive until the end of the function, so the limit of 0 to 399
        // holds while Outcome() runs. The tables, with 308 or 309 bytes, can fall on either side
        // of it.
        const FullDisk disk(static_cast<rlim_t>(Any(400)));
        Outcome();
    }
    void KillsTheUpdate() {
        const std::string name = AnyFetchedFile();
        // Earlier starts may have asked for this file too, so only a rise above this count shows
        // that the present update has reached it.
        const int before = server.Asked(name);
        server.SetFault(name, Fault::Stall);
        StartProgram();
        // Steps until the update hangs at the stalled file, is over, or 300 frames have passed, as
        // the chosen file may never be needed.
        for (int i = 0; i < 300 && server.Asked(name) == before && !Patch().IsUpdateCompleted(); ++i)
            engine::Frame::Step(0.01f), usleep(1000);
        // The thread can end only when the stall is lifted, and it may write more files on its way
        // out. Keeping the storage drops those writes, so the folder looks as if the program had
        // died at the stall.
        KeepStorage([&] {
            server.SetFault(name, Fault::None);
            Patch().StopVesionCheckThreadProc();
        });
    }
    /// The program ends while the package is being copied.
    void KillsACopy() {
        InstallsAnotherPackage();
        base::Statics::Reset();
        RegisterClient();
        engine::Application::Get().streamingFolder = root / "package";
        engine::Application::Get().persistentFolder = root / "private";
        ServerConfig::SetGameConfig("MAIN_URL=" + server.Address());
        ResCopyManager::Instance()->StartCopyRes({});
        // Breaks off after 0 to 39 frames, so the copy may have hardly begun or already be
        // complete.
        for (int frames = Any(40); frames > 0; --frames) engine::Frame::Step(0.01f), usleep(1000);
    }
    /// The server has no update for him today.
    void PlaysWithoutUpdate() {
        Launch();
        // A cut version file holds half its text: "1.0.10" has 6 bytes and keeps "1.0", which is
        // not in versions_. Such a claim cannot be checked, nor can files in the middle of an
        // update.
        const bool isCut = !versions_.contains(Installed("ResVersion.txt")); // "1.0" is a version, too
        if (!isCut && !InstalledFiles::IsUpdating()) CheckFiles(false);
    }
    void Renews() {
        Launch();
        InstalledFiles::Renew();
    }
    /// The program ends while a pack is being unpacked.
    void KillsAPatch() {
        if (!predecessors_.contains(version_)) return;
        StartProgram();
        Outcome(); // the client is up to date
        PublishesNewValues();
        PublishesABundle();
        // If the client is at 1.0.11, the two publications make 1.0.12 and 1.0.13. The broken
        // update leads to 1.0.12, so the next start finds it half done and the server already one
        // version further.
        InstalledFiles::BeginUpdate(predecessors_[version_], InstalledFiles::Way::PatchPack);
        for (const auto& [name, content] : versions_[predecessors_[version_]])
            if (Any(2) == 0) Write("private/Android/" + name, content);
    }

protected:
    std::string AnyFetchedFile() {
        auto file = versions_[version_].begin();
        // Drawn even when packs are in use and the file is not needed, so both ways take the same
        // number of draws.
        std::advance(file, Any(static_cast<int>(versions_[version_].size())));
        const std::string last = predecessors_.contains(version_) ? predecessors_[version_] : "0.9";
        return arePatches_ ? PackPath(last + "_" + version_) : "Android/" + file->first;
    }
    std::optional<fs::path> AnyPrivateFile() {
        std::vector<fs::path> files;
        if (fs::exists(root / "private/Android"))
            for (const auto& entry : fs::recursive_directory_iterator(root / "private/Android"))
                if (entry.is_regular_file() && !entry.path().filename().string().starts_with("oftail"))
                    files.push_back(entry.path()); // a tail pack and its list at once would be too much
        // The order of a directory walk is not specified; without sorting, the same seed could
        // pick different files.
        std::ranges::sort(files);
        // Returns before any draw, since Any(0) would divide by zero.
        if (files.empty()) return {};
        return files[static_cast<std::size_t>(Any(static_cast<int>(files.size())))];
    }
    /// The storage is afterwards as it was before.
    template<class F>
    void KeepStorage(const F& run) {
        fs::create_directories(root / "private");
        std::error_code error;
        do { // again when a file has been renamed meanwhile
            fs::remove_all(root / "kept");
            fs::copy(root / "private", root / "kept", fs::copy_options::recursive, error);
        } while (error);
        run();
        // Must be gone before the renaming, which puts the copy in its place and leaves no "kept"
        // folder behind.
        fs::remove_all(root / "private");
        fs::rename(root / "kept", root / "private");
    }

    std::mt19937 random_;
    // What the next version will hold; events change it before they publish.
    Content files_;
    // Also keeps withdrawn versions, and is never pruned.
    std::map<std::string, Content> versions_;
    std::map<std::string, std::string> predecessors_;
    std::string version_, program_ = "1.0";
    int number_ = 9, change_ = 0;
    bool arePatches_ = false;
};

// Each entry is equally likely. Adding, removing or moving one changes the course that a seed
// leads to.
constexpr UpdateYearTest::Event Events[] = {
    {"new values", &UpdateYearTest::PublishesNewValues},
    {"new settings", &UpdateYearTest::PublishesNewSettings},
    {"old settings", &UpdateYearTest::PublishesOldSettings},
    {"a changed bundle", &UpdateYearTest::PublishesABundle},
    {"an old bundle", &UpdateYearTest::PublishesAnOldBundle},
    {"a new bundle", &UpdateYearTest::PublishesANewBundle},
    {"a bundle less", &UpdateYearTest::TakesABundleOut},
    {"the same files", &UpdateYearTest::PublishesTheSameFiles},
    {"withdrawn", &UpdateYearTest::WithdrawsTheVersion},
    {"another way", &UpdateYearTest::GoesAnotherWay},
    {"another package", &UpdateYearTest::InstallsAnotherPackage},
    {"a lost file", &UpdateYearTest::LosesAFile},
    {"a cut file", &UpdateYearTest::CutsAFile},
    {"no connection", &UpdateYearTest::LosesTheConnection},
    {"half an answer", &UpdateYearTest::HearsOnlyHalf},
    {"a full disk", &UpdateYearTest::FillsTheDisk},
    {"killed", &UpdateYearTest::KillsTheUpdate},
    {"killed in a pack", &UpdateYearTest::KillsAPatch},
    {"killed in a copy", &UpdateYearTest::KillsACopy},
    {"no update", &UpdateYearTest::PlaysWithoutUpdate},
    {"renewed", &UpdateYearTest::Renews},
};

} // namespace

TEST_P(UpdateYearTest, EachStartHasTheFilesOfItsVersion) {
    std::string course;
    for (int week = 0; week < 30; ++week) {
        // Keeps the trace readable: beyond 500 characters only the last 400 remain, the latest
        // events among them.
        if (course.size() > 500) course.erase(0, course.size() - 400);
        for (int events = 1 + Any(3); events > 0; --events) {
            const Event& event = Events[Any(std::size(Events))];
            // Noted before it runs, so that a failing event is the last one in the message.
            course += event.name + std::string(", ");
            (this->*event.run)();
            // A failed assertion inside an event ends only the method it stands in, so the test
            // has to stop itself here.
            ASSERT_FALSE(HasFatalFailure()) << course;
        }
        SCOPED_TRACE(course);
        StartProgram();
        ASSERT_EQ(Outcome(), "done");
        // Has to come before the check, which reads tail bundles out of their packs.
        FetchTailPacks();
        CheckFiles();
        if (HasFatalFailure()) return;
        course += "start; ";
    }
}
// Two pack modes with two seeds each make four courses.
INSTANTIATE_TEST_SUITE_P(Years, UpdateYearTest,
                         testing::Combine(testing::Values(PACK_MOD::TOTAL_PACK, PACK_MOD::FIRST_PACK),
                                          testing::Values(1, 2)));
