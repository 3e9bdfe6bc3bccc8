/*
 * Fills the placeholders in descriptions of skills and compares the text. A list in angle brackets
 * gives the entry for the quality of the rune, and braces give a figure computed from the Effect
 * table, to which the attack of the current player adds if there is one. The second test changes
 * where that attack comes from.
 */
#include "ui/text/GUIToolkit.h"

#include "base/Statics.h"
#include "common/framework/Man.h"
#include "logic/records/combat/SkillRecords.h"
#include "support/game/Arena.h"
#include "support/logic/ConfigTables.h"
#include "world/roles/RoleAttribute.h"
#include "world/roles/RoleManager.h"
#include "world/scene/ScenesManager.h"

namespace {

TEST(GUIToolkitTest, DescriptionsGetTheFiguresOfTheirRune) {
    ConfigTables tables;
    tables.Add("Effect", R"(
        INT INT     BYTE    SET
        ID  TableID Quality BaseEffect
        1   7       0       1=HARM(0,0,100,50,0,0,5);2=HEAL(0,0,30,0,0,0,0);3=SHORT(1,2)
        2   7       2       1=HARM(0,0,200,50,0,0,5))");
    tables.Add("RuneStarUp", R"(
        INT INT   INT  SET
        ID  Stage Star Cost
        1   2     3    1=CC_COINS(10);1=CC_ITEMS(20);2=CC_ITEMS(30))");
    ClientLogic::SkillInfo skill;
    // Entries count from quality 0, so quality 1 takes 20 from <10,20,30>, and quality 3 finds
    // none and leaves the list as it is. Lists are resolved before braces: {<8,7>,0} becomes
    // {7,0}. Quality 1 has no row of its own and uses that of quality 0, 100 + 5 = 105, as no
    // player adds attack.
    const std::tuple<int, const char*, const char*> cases[]{
        {0, "plain", "plain"},
        {1, "<10,20,30>秒, <1,2>, <10,20,30>", "20秒, 2, 20"},
        {3, "<10,20,30>", "<10,20,30>"},
        {1, "造成{7,0}点伤害{7,HEAL}", "造成105点伤害30"},
        {2, "{7,0}", "205"},
        {1, "{<8,7>,0}", "105"},
        {0, "{8,0} {7,SHORT} {7,NONE} {7} {}", "0 {7,SHORT} {7,NONE} {7} {}"},
        {0, "<a,b> {7,0} {7", "a {7,0} {7"},
        {0, "<color=#ff0000>{7,0}</color> <b><3,4,5></b> <6>", "<color=#ff0000>105</color> <b>3</b> 6"},
        {1, "<color=#ff0000>{7,0}</color> <b><3,4,5></b>", "<color=#ff0000>105</color> <b>4</b>"}};
    for (const auto& [quality, desc, filled] : cases) {
        skill.RuneQuality = static_cast<std::uint16_t>(quality);
        EXPECT_EQ(GUIToolkit::ParseDesc(desc, &skill), filled);
    }
    EXPECT_EQ(GUIToolkit::ParseDesc("x", nullptr), "");
    // The last argument selects by the number before the equals sign: 2 finds the items with 30
    // and no coins, which are listed under 1 only.
    EXPECT_EQ(base::Deref(GUIToolkit::GetRuneStarUpItems(2, 3, 2)).GetArg(0, 0), 30);
    EXPECT_FALSE(GUIToolkit::GetRuneStarUpCoins(2, 3, 2));
    // The digits are written one by one and the sign is dropped.
    EXPECT_EQ(GUIToolkit::FormateToChineseNum(-105), "一零五");
    base::Statics::Reset();
}

TEST(GUIToolkitTest, AFigureOfDamageGrowsWithThePlayersAttack) {
    Arena arena;
    arena.tables.Add("Effect", "INT INT BYTE SET\nID TableID Quality BaseEffect\n1 7 0 1=HARM(0,0,100,50,10,0,5)");
    arena.SpawnPlayer({}, {.attack = 301});
    ClientLogic::SkillInfo skill;
    skill.Level = skill.RuneLevel = 1;
    EXPECT_EQ(GUIToolkit::ParseDesc("{7,0}", &skill), "270"); // 301 x 50 % x 110 % + 100 + 5, cut off

    // On maps of the server it is the one that the server tells, also as it changes there.
    Man::Scene()->mapInfo.IsServerMap = true;
    auto& told = arena.session.Player().GetPlayerDetail().Detail.BaseProp;
    // This is a copy, to be compared with the live set after the figures of the server were used.
    const AttributeSet before = Man::Roles()->Current()->Attribute().GetBaseAttrs();
    told[ClientLogic::PropertyType::PHY_ATK_PCT] = 1000;
    // 1000 stands for 10 %, so 100 becomes 110, and 110 x 50 % x 110 % + 105 = 165.5, cut to 165.
    // For 200 it is 121 + 105 = 226.
    for (const auto& [attack, figure] : {std::pair{100, "165"}, {200, "226"}}) { // with 10 % more
        told[ClientLogic::PropertyType::PHY_ATK] = attack;
        EXPECT_EQ(GUIToolkit::ParseDesc("{7,0}", &skill), figure);
    }
    const AttributeSet& after = Man::Roles()->Current()->Attribute().GetBaseAttrs();
    // The server's figures serve the description only and must not stay in the player's own
    // attributes.
    for (std::uint32_t attr = 0; attr < EnumComAttr_Num; ++attr) EXPECT_EQ(after.GetValue(attr), before.GetValue(attr));
    Man::Scene()->mapInfo.IsServerMap = false;
    EXPECT_EQ(GUIToolkit::ParseDesc("{7,0}", &skill), "270");
}

} // namespace
