/*
 * Loads the game's tables through a reader that takes its files from a map in memory, and checks
 * which files are asked for, when the callbacks come and which problems are listed. The fixture
 * keeps the answers in a queue and delivers them at once or when the test calls Deliver, so that
 * both orders of arrival can be tried. GameTable and the table classes are singletons, so their
 * contents last through a test until it clears or destroys them. Files are fetched in batches, but
 * a table's content may be examined only on first use, which is why some problems appear late.
 */
#include "resources/tables/GameTable.h"

#include "base/Log.h"
#include "logic/Register.h"
#include "logic/config/LogicClientConfig.h"
#include "resources/storage/DataFiles.h"
#include "resources/tables/LangConfig.h"
#include "resources/tables/ResCacheConfig.h"
#include "resources/tables/SysMessageConfig.h"
#include "support/game/WorldFiles.h"
#include "support/logic/ManualClock.h"
#include "world/Register.h"
#include "world/behaviour/BornRuleConfig.h"

namespace {

/// Notes which files are asked for, and hands them out at once or when the test says so.
class GameTableTest : public testing::Test, protected WorldFiles {
protected:
    GameTableTest() {
        ClientLogic::RegisterLogic();
        RegisterWorldFramework();
        Com::Res::DataFiles::SetReader([this](const std::string& path, Com::Res::DataFiles::Done done) {
            // "ConfigRes/" has 10 characters and ".dat" has 4: "ConfigRes/D.dat" has 15, which
            // leaves one, "D".
            asked += path.substr(10, path.size() - 14) + " "; // without folder and ending
            const auto found = files.find(path);
            // The content is copied when the file is asked for, so later changes to the map do not
            // reach a waiting answer. A missing file is answered too, with nullopt.
            waiting.push_back(
                [=, content = found == files.end() ? std::nullopt : std::optional(found->second)] { done(content); });
            // Here the answer arrives while the loader is still inside its request.
            if (isAtOnce) Deliver();
        });
    }
    /// The last one first.
    void Deliver() {
        while (!waiting.empty()) {
            // Taken out of the list before it is called, because an answer may ask for further
            // files and so change the list. The loop goes on until those are delivered as well.
            const auto next = std::move(waiting.back());
            waiting.pop_back();
            next();
        }
    }
    // Empties the record, so the next check sees just the names asked for since.
    std::string TakeAsked() { return std::exchange(asked, {}); }
    GameTable::CallBack Finish() {
        return [this] { ++finished; };
    }

    ManualClock clock;
    bool isAtOnce = true;
    std::string asked;
    std::vector<std::function<void()>> waiting;
    int finished = 0;
    using Texts = std::vector<std::string>;
};

} // namespace

TEST_F(GameTableTest, EachBatchEndsOnceHoweverItsFilesArrive) {
    GameTable& tables = GameTable::Instance();
    // The second round delivers by hand and backwards; the names asked for and the number of
    // callbacks must not depend on that.
    for (const bool atOnce : {true, false}) {
        isAtOnce = atOnce;
        finished = 0;
        tables.CacheConfig(Finish());
        // One callback if the files came at once, none while they wait.
        EXPECT_EQ(finished, atOnce);
        Deliver();
        EXPECT_EQ(TakeAsked(), "StringData IntData TableConfig UIRes Scene D A ");
        tables.CacheOldConfig(Finish());
        Deliver();
        EXPECT_EQ(TakeAsked(), "ResCacheConfig MusicPlayConfig SoundPlayConfig OtherConfig ");
        tables.LoadNewTableConfig(Finish());
        Deliver();
        // The other tables came with the first batch, so B is the one left to fetch.
        EXPECT_EQ(TakeAsked(), "B ");
        EXPECT_EQ(ClientLogic::LogicClientConfig::Instance()->stringKeyName, (Texts{"UIRes", "Scene", "A", "B"}));
        tables.LoadNewTableConfig(Finish()); // nothing is left
        // One for each of the four calls; the last had nothing to load and still calls back.
        EXPECT_EQ(finished, 4);
    }
}

TEST_F(GameTableTest, TellsWhichFilesOfTheStartAreMissingOrDamaged) {
    // D gets content here so that the start has no problem of its own. E is not among the files
    // asked for, so the first case, without E, must list nothing.
    files["ConfigRes/D.dat"] = files["ConfigRes/E.dat"];
    const auto whole = files;
    const std::string damaged = "half of a file", other = files["ConfigRes/LangConfig.dat"];
    const struct {
        const char* file;
        const std::string* content; // null: no such file
        Texts problems;
    } cases[] = {
        {"E", nullptr, {}},
        {"StringData", nullptr, {"StringData: the file is missing"}},
        {"IntData", &other, {"IntData: the file is damaged: the value is no list"}},
        {"TableConfig", nullptr, {"TableConfig: the file is missing"}},
        {"TableConfig", &other, {"TableConfig: the file is damaged or holds no table"}},
        {"A", nullptr, {"A: the file is missing"}},
        {"A", &damaged, {"A: the file is damaged or holds no table"}},
    };
    for (const auto& [file, content, problems] : cases) {
        files = whole;
        const std::string path = "ConfigRes/" + std::string(file) + ".dat";
        content ? void(files[path] = *content) : void(files.erase(path));
        // Both singletons are dropped, or tables and problems of the case before would carry over.
        GameTable::Destroy();
        ClientLogic::LogicClientConfig::CleanUp();
        GameTable& tables = GameTable::Instance();
        finished = 0;
        tables.CacheConfig(Finish());
        // A missing or damaged file does not hold up the end of the batch.
        EXPECT_EQ(finished, 1) << file;
        // Uses the table before the problems are compared, since damage may come to light only
        // then.
        tables.GetTable("A");
        EXPECT_EQ(tables.Problems(), problems);
    }
}

TEST_F(GameTableTest, TablesOfTheLocalWorldAreEmptyUntilTheirFilesArrive) {
    const std::string rule = files["ConfigRes/BornRuleConfig.dat"];
    files["ConfigRes/SysMessageConfig.dat"] = rule;                          // of another class
    files["ConfigRes/ResCacheConfig.dat"] = rule.substr(0, rule.size() / 2); // cut
    GameTable& tables = GameTable::Instance();
    base::LogRecorder log;
    // Asked twice, logged once.
    for (int i = 0; i < 2; ++i) EXPECT_FALSE(BornRuleConfig::Instance().GetData(7));
    EXPECT_EQ(log.Texts(), Texts{"BornRuleConfig: there is no such table"});

    tables.CacheOldConfig(Finish());
    tables.LoadLocalConfig(Finish());
    // The two spoiled files are not in this count: they did arrive, and nobody has looked into
    // them yet.
    EXPECT_EQ(tables.Problems().size(), 33u) << "3 of 4 and 30 of 33 are missing";
    const base::Shared<BornRule> kept = BornRuleConfig::Instance().GetData(7);
    EXPECT_EQ(kept->AnimName, "rise");
    EXPECT_EQ(BornRuleConfig::Instance().GetData(7), kept);
    // The file is sound but holds another class, which shows as a failed cast on first use.
    EXPECT_THROW(SysMessageConfig::Instance(), base::InvalidCast);
    // A damaged table behaves like an empty one, and this first use adds the problem checked next.
    EXPECT_TRUE(ResDisposal::ResCacheConfig::Instance().GetCacheList("0").empty());
    EXPECT_EQ(tables.Problems().back(), "ResCacheConfig: the file is damaged");

    tables.ClearTable();
    EXPECT_FALSE(BornRuleConfig::Instance().GetData(7));
    tables.LoadLocalConfig(Finish());
    EXPECT_TRUE(BornRuleConfig::Instance().GetData(7));
    // Loading again builds new rows. The old one lives on through the shared pointer, so whoever
    // holds it can still read it after ClearTable.
    EXPECT_NE(BornRuleConfig::Instance().GetData(7), kept);
    EXPECT_EQ(kept->id, 7);
}

TEST_F(GameTableTest, FilesOfAnEndedSessionComeTooLate) {
    GameTable& tables = GameTable::Instance();
    isAtOnce = false;
    tables.LoadLocalConfig(Finish());
    // Clearing ends the batch: answers that come afterwards neither fill tables nor run its
    // callback.
    tables.ClearTable();
    Deliver();
    EXPECT_EQ(finished, 0);
    EXPECT_FALSE(BornRuleConfig::Instance().GetData(7));
}

TEST_F(GameTableTest, SingleObjectsAreFiledUnderTheirOwnClass) {
    GameTable& tables = GameTable::Instance();
    // The file is named Guide, but the object in it is a LangConfig and is filed as that, so
    // GetConfig finds nothing under "Guide".
    files["ConfigRes/Guide.dat"] = files["ConfigRes/LangConfig.dat"];
    // The name leading out of the folder never reaches the reader; it is reported as missing and
    // calls back like the others.
    for (const char* file : {"Guide", "LangConfig", "Nothing", "../Guide"}) tables.StartLoadConfigWWW(file, Finish());
    EXPECT_EQ(finished, 4);
    EXPECT_EQ(TakeAsked(), "Guide LangConfig Nothing ") << "never a file of another folder";
    EXPECT_EQ(tables.Problems(), (Texts{"Nothing: the file is missing", "../Guide: the file is missing"}));
    EXPECT_TRUE(tables.GetConfig("Guide").IsNone());
    EXPECT_EQ(LocalizationManager::Instance().GetString(5), "hello");
}

TEST_F(GameTableTest, TheFirstOfSeveralRowsWithOneIdCounts) {
    Add("BornRuleConfig", R"(
        05 01000000 "BornRuleConfig" 01000000 "dataList" 03 "List" 02000000  09 03000000
        04 03000000 "List" 03000000 "_items" "_size" "_version" 04 00 00 "BornRule[]" 02000000 08 08
        09 04000000 03000000 00000000
        07 04000000 00 01000000 03000000 04 "BornRule" 02000000 09 05000000 0A 09 06000000
        05 05000000 "BornRule" 02000000 "Effect" "id" 00 00 08 08 02000000 01000000 07000000
        01 06000000 05000000 02000000 07000000)");
    Add("LangConfig", R"(
        05 01000000 "LangConfig" 02000000 "key" "value" 03 03 "List" "List" 02000000  09 03000000 09 04000000
        04 03000000 "List" 03000000 "_items" "_size" "_version" 07 00 00 08 08 08  09 05000000 03000000 00000000
        0F 05000000 03000000 08 05000000 05000000 06000000
        04 04000000 "List" 03000000 "_items" "_size" "_version" 06 00 00 08 08  09 06000000 02000000 00000000
        11 06000000 02000000 06 07000000 "hello" 06 08000000 "again")");
    GameTable::Instance().LoadLocalConfig(Finish());
    // Recording starts after the files have arrived and still catches the errors, because the rows
    // are checked on first use.
    base::LogRecorder log;
    EXPECT_EQ(BornRuleConfig::Instance().GetData(7)->Effect, 1);
    // Id 5 occurs twice, and the first text, "hello", stays. The third id has no text, which is
    // logged but does not spoil the table.
    EXPECT_EQ(LocalizationManager::Instance().GetString(5), "hello");
    EXPECT_EQ(log.Texts(base::LogType::Error),
              (Texts{"BornRuleConfig: the id 7 is there twice", "LangConfig: 3 ids, but 2 texts",
                     "LangConfig: the id 5 is there twice"}));
}
