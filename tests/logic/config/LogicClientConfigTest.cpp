#include "logic/config/LogicClientConfig.h"

#include "base/Log.h"
#include "logic/config/StringChecker.h"
#include "support/logic/ConfigTables.h"

using namespace ClientLogic;

namespace {

class Store : public testing::Test {
protected:
    Store() {
        store.HandleTableError = [this](const std::string& name, const std::string& problem) {
            problems.push_back(name + ": " + problem);
        };
    }
    static std::size_t Conversions(const base::LogRecorder& log) {
        const auto lines = log.Texts(base::LogType::Warning);
        return static_cast<std::size_t>(std::count_if(lines.begin(), lines.end(), [](const std::string& line) {
            return line.find("进行了解析操作") != std::string::npos;
        }));
    }

    ConfigTables tables;
    LogicClientConfig& store = *LogicClientConfig::Instance();
    std::vector<std::string> problems;
    const char* oneRow = "INT INT\nID Value\n1 5";
};

} // namespace

TEST_F(Store, ATableIsConvertedOnceForItsNameAndItsId) {
    tables.Add("Item", oneRow);
    tables.Add("Equip", oneRow);
    base::LogRecorder log;
    EXPECT_EQ(Conversions(log), 0u) << "filing converts nothing";
    store.ConvertSourceTable("Item");
    const TablePtr table = store.GetTable("Item");
    ASSERT_TRUE(table);
    EXPECT_EQ(store.GetTable(1567246), table);
    EXPECT_EQ(store.GetTable("Item"), table);
    EXPECT_EQ(Conversions(log), 1u);
    EXPECT_EQ(store.GetTable(46885027), store.GetTable("Equip"));

    store.InitIntKey();
    EXPECT_EQ(store.intKeyName, (std::vector<std::int32_t>{1567246, 46885027}));
    EXPECT_EQ(store.stringKeyName, (std::vector<std::string>{"Item", "Equip"}));

    store.RemoveTable("Item");
    EXPECT_EQ(store.GetTable("Item"), nullptr);
    EXPECT_EQ(store.GetTable(1567246), nullptr);
}

TEST_F(Store, FilesThatHoldNoTableAreReportedOnceAndCountAsMissing) {
    store.AddSourceTable("Missing", "");
    store.AddSourceTable("Huge", std::string((64u << 20) + 1, 'x'));
    store.AddSourceTable("Damaged", "no table");
    store.AddSourceTable("List", base::WriteObjectGraph(base::VariantList{1, 2}));
    base::LogRecorder log;
    for (int i = 0; i < 2; ++i)
        for (const char* name : {"Missing", "Huge", "Damaged", "List", "Unknown"})
            EXPECT_EQ(store.GetTable(name), nullptr) << name;
    EXPECT_EQ(Conversions(log), 2u);
    ASSERT_EQ(problems.size(), 4u);
    EXPECT_EQ(problems[0], "Missing: the file is missing");
    EXPECT_EQ(problems[1], "Huge: the file is too large");
    EXPECT_TRUE(problems[2].starts_with("Damaged: "));
    EXPECT_TRUE(problems[3].starts_with("List: "));
    EXPECT_EQ(store.ReadTable("no table"), nullptr);
}

TEST_F(Store, TheFirstOfTwoTablesWithOneIdStays) {
    ASSERT_EQ(LogicClientConfig::LocalStringConvert("Aa"), LogicClientConfig::LocalStringConvert("B@"));
    tables.Add("Aa", oneRow);
    tables.Add("B@", "INT INT\nID Other\n1 6");
    EXPECT_EQ(store.GetRow("Aa", 1)->GetInt("Value", -1), 5);
}

TEST_F(Store, LookUpsAreBuiltOnceTheirTablesAreThere) {
    EXPECT_EQ(store.GetShopConf(1), nullptr);
    EXPECT_EQ(store.GetCampRelation(1, 2), CAMP_NEUTRAL);
    EXPECT_EQ(store.LoadUseSkillID(5, 6), 5u);
    tables.Add("Shop", oneRow);
    const RowPtr row = store.GetShopConf(1);
    ASSERT_TRUE(row) << "a table that came later";
    EXPECT_EQ(row->GetInt("Value", -1), 5);

    const RowList* rows = store.GetShopItemConf(-1);
    store.OnHandleAllTable(false);
    EXPECT_EQ(store.GetShopItemConf(-1), rows) << "what was handed out stays";
}

TEST_F(Store, LookUpsAreCompletedByTablesThatComeLater) {
    tables.Add("SkillTemplate", "INT INT\nID CDID1\n1 7");
    tables.Add("Skill", "INT INT\nID TemplateID\n10 1");
    tables.Add("Shop", oneRow);
    tables.Add("Rank", "INT INT\nID MaxRanking\n1 5");
    EXPECT_EQ(store.GetCDIDSkillList(7)->size(), 1u);
    EXPECT_TRUE(store.GetShopConf(1));
    EXPECT_FALSE(store.GetRandShopConf(3));
    EXPECT_FALSE(store.GetRandRewardList(7, 1));
    EXPECT_FALSE(store.GetCdIDByItemID(5));

    tables.Add("Skill2", "INT INT INT\nID TemplateID CD1Tick\n20 1 500");
    tables.Add("Item", "INT SET\nID SkillList1\n5 0=20");
    tables.Add("RandShop", "INT INT\nID ShopType\n1 3");
    tables.Add("Rank_2", "INT INT\nID MaxCarnivalEternalRanking\n1 5");
    EXPECT_EQ(store.GetCDIDSkillList(7)->size(), 2u);
    EXPECT_TRUE(store.GetRandShopConf(3));
    EXPECT_TRUE(store.GetRandRewardList(7, 1));
    EXPECT_TRUE(store.GetCdIDByItemID(5));
}

TEST_F(Store, ABuilderWithoutItsTableRunsOnceToo) {
    store.InitCheckerString();
    StringChecker::Instance().AddRule(CHK_CHAT_CONT, "rude");
    store.InitCheckerString();
    EXPECT_FALSE(StringChecker::Instance().Check(CHK_CHAT_CONT, "rude")) << "what a script has added stays";

    tables.Add("RandShop", oneRow);
    store.OnHandleAllTable(false);
    tables.Add("Shop", oneRow);
    store.OnHandleAllTable(false);
    EXPECT_TRUE(store.GetShopConf(1));
}

TEST_F(Store, ForbiddenWordsThatComeLateJoinThoseOfScripts) {
    const auto forbids = [](const char* word) { return !StringChecker::Instance().Check(CHK_CHAT_CONT, word); };
    StringChecker::Instance().AddRule(CHK_CHAT_CONT, "old");
    store.InitCheckerString();
    EXPECT_FALSE(forbids("old")) << "it may be of the session before";
    StringChecker::Instance().AddRule(CHK_CHAT_CONT, "rude");
    tables.Add("StringCheckerContent", "INT STRING\nID Rule\n1 bad");
    store.InitCheckerString();
    EXPECT_TRUE(forbids("rude") && forbids("bad"));

    LogicClientConfig::CleanUp();
    LogicClientConfig::Instance()->InitCheckerString();
    EXPECT_FALSE(forbids("rude") || forbids("bad"));
}

TEST_F(Store, ColumnIdsOfAnotherMakerAreNoticed) {
    tables.Add("Item", oneRow);
    EXPECT_EQ(store.GetRow("Item", 1)->GetInt(base::StringHash("Value"), -1), 5);
    store.HandleConvertStringKey = LogicClientConfig::LocalStringConvert;
    tables.Add("Equip", oneRow);
    store.HandleConvertStringKey = base::StringHash;
    base::LogRecorder log;
    store.GetTable("Equip");
    EXPECT_TRUE(log.Contains("the column ids of table Equip"));
}

TEST_F(Store, TheVoiceLabelIsNoneWhenEmpty) {
    EXPECT_EQ(store.VoiceString(), std::nullopt);
    store.SetVoiceString("\"");
    EXPECT_EQ(store.VoiceString(), "\"");
    store.SetVoiceString("");
    EXPECT_EQ(store.VoiceString(), std::nullopt);
}
