/*
 * Checks what Lua scripts read and send through the player, character, achievement, match and NPC
 * facades. Tests enter the world, place state straight into a module with Put or as a server
 * message with Tell, then compare the printed results of script expressions with the expected
 * text. Outgoing calls are seen through Sent, Service or ScriptEvent. Sent and Events also empty
 * what has gathered, so a bare call to either marks the start of the step to be watched.
 */
#include "api/player/PlayerTest.h"
#include "base/Log.h"
#include "logic/modules/activities/AchieveLogic.h"
#include "logic/modules/player/BaseLogic.h"
#include "logic/modules/quests/NPCLogic.h"
#include "logic/protocol/social/ChatMessages.h"
#include "logic/protocol/social/TeamMessages.h"

using namespace ClientLogic;

TEST_F(PlayerFacades, TellThePlayersNumbers) {
    Add("PvpLevel", "INT INT INT INT\nID Level BronzeExp0 BronzeReward0\n1 0 100 7\n2 3 200 8");
    Enter();
    // A copy is changed and handed back whole, so the fields that Put does not name keep what
    // Enter gave them.
    PDPlayerModelInfo looks = LogicPlayer().GetModelInfo();
    Put(looks, "{Role = 2, Sex = 1}");
    LogicPlayer().SetModelInfo(looks);
    // Together with Role 2 this gives the role branch index 23 expected below, 2 * 10 + 3.
    LogicPlayer().SetBranch(3);
    PlayerDetail& detail = LogicPlayer().GetPlayerDetail().Detail;
    // Each slot holds 1000 plus its own index, so an answer reveals which slot was read: 1011 for
    // the VIP level means slot 11, and 1023 for the situation means slot 23.
    for (int type = 0; type < detail.ExtProp.GetSize(); ++type) detail.ExtProp[type] = 1000 + type;
    detail.BaseProp[72] = 5000;
    // This value and the next both have their low sixteen bits set, which is -1 as a signed 16-bit
    // number. That is the -1 expected for the weapon type and the camp, even with the higher bit
    // set here.
    detail.BaseProp[75] = 0x1FFFF;
    detail.BaseProp[76] = 0xFFFF;
    // Model fights are counted from zero: index 1 gives 6, and index 7, past the end, gives 0
    // rather than an error.
    Put(LogicModule<BaseLogic>().GetOtherBox(), "{FightList = {5, 6}}");
    // The last case passes one argument to a getter that takes none. pcall catches the error,
    // select(2, …) picks its message, and match drops whatever stands before "no overload".
    Expect({{"Property.GetMainPlayerRole(), Property.GetMainPlayerSex(), Property.GetMainPlayerBranch(), "
             "Property.GetMainPlayerRoleBranchIndex()",
             "2 1 3 23"},
            {"Property.GetMainPlayerFight(), Property.GetWeaponType(), Property.GetCamp()", "5000 -1 -1"},
            {"Property.GetMainPlayerVipLevel(), Property.GetExchangeGoldCount(), Property.GetExchangeAccCount(), "
             "Property.GetMainPlayerSituation(), Property.GetMainPlayerExtProperty(14)",
             "1011 1021 1022 1023 1014"},
            {"Property.GetMainPlayerGUID(), Property.GetMainPlayerUniqueID(), Property.GetMainPlayerSceneID(), "
             "Property.GetMainPlayerOrgName()",
             "1 100 196618 Player100"},
            {"Property.GetMainPlayerModelFight(1), Property.GetMainPlayerModelFight(7)", "6 0"},
            {"Property.GetIsmainplayer(100), Property.GetIsmainplayer(9), Property.GetPropertyInfoName(-5)",
             "true false "},
            {"Property.GetFixVipLevel(), Property.IsSelfOpenVip(), Property.GetLotteryNum(), Property.GetWorldLevel()",
             "0 false 0 0"},
            {"Property.GetMainPlayerPVPLevelUpExp(0, 0), Property.GetMainPlayerPVPLevelUpAward(0, 0), "
             "Property.GetMainPlayerPVPLevelUpExp(0, 9), Property.GetMainPlayerPVPLevelUpAward(0, 9)",
             "100 7 0 0"},
            {"select(2, pcall(Property.GetCamp, 1)):match('no overload.*')",
             "no overload for method takes '1' arguments"}});
}

TEST_F(PlayerFacades, TellOfOtherPlayersAndWhoseMonstersTheseAre) {
    Add("MonsterReward", "INT\nID\n1");
    Enter();
    Tell(PlayerAt(101, {11, 0, 30}));
    Tell(MonsterAt(201, {10, 0, 35}));
    PDNewMonster owned = MonsterAt(202, {10, 0, 36});
    // Only this monster has an owner, player 101. The unowned 201 and the unknown 9 must both
    // answer false to JudgeOtherPlayerMonster, which takes the monster's ID, while
    // JudgeIsTeamMonsyer is given the owner's.
    owned.OwnerGUID = 101;
    Tell(owned);
    Expect({{"Base.JudgeOtherPlayerMonster(uint64.New(201)), Base.JudgeOtherPlayerMonster(uint64.New(202)), "
             "Base.JudgeOtherPlayerMonster(uint64.New(9))",
             "false true false"},
            {"Base.JudgeIsTeamMonsyer(uint64.New(1)), Base.JudgeIsTeamMonsyer(uint64.New(101)), "
             "Base.JudgeIsGuildMonster(uint64.New(101)), Base.JudgeIsCampMonster(uint64.New(9))",
             "true false false false"},
            {"Base.GetObjMaxHP(201), Base.GetObjStoreHP(201), Base.GetObjMaxStoreHP(201), Base.GetObjRealHP(201), "
             "Base.GetObjRealHP(9), Base.HaveChar(201), Base.HaveChar(9)",
             "100 0 0 100 -1 true false"},
            {"Base.GetSex(uint64.New(9)), Base.GetObjWorldID(uint64.New(9)), Base.GetObjLocalWorldID(uint64.New(9)), "
             "Base.IsPlayerCrossServer(uint64.New(9)), Base.IsGM()",
             "0 -1 -1 false false"},
            {"Property.GetPlayerTeamID(uint64.New(101), 2), Property.IsPlayerTeamLeader(uint64.New(101), 0)",
             "18446744073709551615 false"}});
    // Before this message player 101 has no team, shown as 18446744073709551615, the largest
    // uint64. Once 101 is a team member, monster 202 no longer counts as another player's.
    Tell<PDTeamInfoSC>("{Team = {TeamID = 7, TeamType = 0, MemberList = {{MemberID = 1}, {MemberID = 101}}}}");
    EXPECT_EQ(Ask("Base.JudgeOtherPlayerMonster(uint64.New(202))"), "false") << "a companion's";

    // The notice is a Lua global because the expression below runs as a separate chunk, where a
    // local would be gone.
    scripts.RunText("notice = ClientLogic.PDChatNotify.New() notice.CharGUID = uint64.New(5) notice.CreateTime = 6 "
                    "notice.NotifyType = 7 notice.ArgInt:Add(8) notice.ArgInt2:Add(int64.New(9))");
    Expect({{"got(Base.GetChatNotify, notice)",
             "{ArgInt={8},ArgInt2={9},ArgStr=,CharGUID=5,CharName=,CreateTime=6,NotifyType=7,WorldID=-1}"}});
}

TEST_F(PlayerFacades, TellOfTheAccountsCharacters) {
    Enter();
    PDGetCharListResult list;
    for (const char* fields : {"{CharGUID = 1, Name = 'Mira', Level = 9, Role = 2, Branch = 1, Sex = 0}",
                               "{CharGUID = 5, Name = 'Tom', Role = 1}"}) {
        // Declared inside the loop, so nothing of Mira can remain in the fields that Tom's text
        // leaves out.
        CharModel character;
        FillFrom(scripts, fields, character);
        list.Data.Add(character);
    }
    Tell(list);
    // The arguments are not places in the list: GetCharModel(1) finds Tom, the second entry, whose
    // Role is 1, while 0 finds nobody. A search that finds nobody leaves the table empty.
    Expect({{"Base.GetCharModelNum(), got(Base.GetCharModelIndex, 12), got(Base.GetCharModelIndex, 2)",
             "2 {1,Mira,9,2,1,0} {}"},
            {"got(Base.GetCharModel, 1), got(Base.GetCharModel, 0)", "{5,Tom,1} {}"}});
}

TEST_F(PlayerFacades, TellOfTitlesAndAchievements) {
    Enter();
    const AchieveLogic& achievements = LogicModule<AchieveLogic>();
    Put(achievements.GetTitleBox(), "{NowTitleID = 5, TitleList = {{TitleID = 5, EndTime = 70}}}");
    Put(achievements.GetAchieveBox(), "{AchieveList = {{AchieveID = 8, State = 2, AchieveFlag = {3, 4}}}}");
    // A title the player lacks has the end time 4294967295, the largest uint32. Progress pairs the
    // state with one flag counted from zero, so index 1 gives {2,4}, while -1 and 2 fall outside
    // the two flags and give 0 beside the same state.
    Expect({{"Achieve.GetCurrentTitleID(), Achieve.GetEndTimeByTitleID(5), Achieve.GetEndTimeByTitleID(6)",
             "5 70 4294967295"},
            {"Achieve.HaveRealTitle(5), Achieve.HaveRealTitle(6)", "true false"},
            {"got(Achieve.GetAchieveProgress, 8, 1), got(Achieve.GetAchieveProgress, 8, -1), "
             "got(Achieve.GetAchieveProgress, 8, 2)",
             "{2,4} {2,0} {2,0}"}});
    // Empties what was sent so far, so that the check below sees only the two calls that must send
    // nothing.
    Sent();
    scripts.RunText("Achieve.TitleListQuery_OnRequest() Achieve.SubmitAchieve_OnRequest(65535)");
    EXPECT_TRUE(Sent().empty());
    scripts.RunText("Achieve.SetNowAchieveTitle_OnRequest(5) Achieve.SubmitAchieve_OnRequest(8)");
    EXPECT_EQ(Sent().size(), 2u);
}

TEST_F(PlayerFacades, ShowTheTeamOfAMatch) {
    Enter();
    PDPlayerModelInfo looks = LogicPlayer().GetModelInfo();
    looks.Role = 2;
    LogicPlayer().SetModelInfo(looks);
    Events();
    scripts.RunText("PVP.UpdateTeamInfo()");
    // Without a team the player alone is reported: a first event of zeros, then one with slot 0
    // and Role 2.
    EXPECT_EQ(Events(), "84(0,0,0) 84(1,0,2)");
    Tell<PDTeamInfoSC>(R"({Team = {TeamID = 7, TeamType = 0, MemberList = {
        {MemberID = 1, CharName = 'Tom', CharRole = 2}, {},
        {MemberID = 3, CharRole = 1}, {MemberID = 4, CharRole = 0}, {MemberID = 5, CharRole = 0}}}})");
    // Must exist before the script runs, since it is to catch the line logged during the update.
    const base::LogRecorder log;
    scripts.RunText("PVP.UpdateTeamInfo()");
    EXPECT_TRUE(log.Contains("队员[0]：Tom"));
    // The second number is the place in the member list and the third the role. The empty entry 1
    // is skipped without moving the others up, and the fifth member gets no event.
    EXPECT_EQ(Events(), "84(0,0,0) 84(2,0,2) 84(2,2,1) 84(2,3,0)");
    EXPECT_EQ(Service("PVP.Carnival1V1Rank_Request(true)"), "42/0: 1");
    EXPECT_EQ(ScriptEvent("PVP.ClientScript_Request()"), (std::array{100002, 0, -1}));
    Sent();
    scripts.RunText("PVP.InviteOthers(3) PVP.ActiveSceneObj(1, true) PVP.PlaySceneObj(1, 'a')");
    EXPECT_TRUE(Sent().empty());
}

TEST_F(PlayerFacades, TellWhereNpcsStandAndWhatTheyOffer) {
    Enter();
    Tell<PDNpcList>(R"({NpcList = {{ObjID = 1, TemplateID = 31, Pos = {X = 1, Y = 2, Z = 3}},
                                   {ObjID = 2, TemplateID = 31, Pos = {X = 4, Y = 5, Z = 6}}, {ObjID = 3, TemplateID = 32}}})");
    Put(LogicModule<NPCLogic>().GetNpcServiceDataBox().VirtualItem,
        "{ItemGUID = 1, ItemID = 500, ExtProp = {IDList = {3, 255, 7}, ValList = {70000, 0, 5}, PercentList = {0, 0, "
        "1}}}");
    // Both NPCs of template 31 are written into one flat list, three coordinates each. The item's
    // properties come as ID, value and percent, with the value cut to sixteen bits: 70000 - 65536
    // = 4464. The last case relies on arguments being evaluated from left to right, so that the
    // size is read after the clean-up.
    Expect({{"got(Npc.GetNPCPos, 31), got(Npc.GetNPCPos, 33)", "{1,2,3,4,5,6} {}"},
            {"Npc.VirtualItemExtPropSize(), got(Npc.GetVirtualItemExtProp, 0, 0)", "3 {3,4464,0,255,0,0,7,5,1}"},
            {"Npc.CleanNpcServiceDataBox(), Npc.VirtualItemExtPropSize(), Npc.GetSpiritHeartFight()", "nil 0 0"}});
    // "1/2: 3 4 5 6 7" takes 14 characters, so 64 of the 70 letters arrive: longer text is cut,
    // not refused.
    EXPECT_EQ(Service("Npc.SendNpcServiceCmd(1, 2, 3, 4, 5, 6, 7, ('x'):rep(70))").size(), 14u + 64);
}

TEST_F(PlayerFacades, KeepMarksOnTheDeviceForEachCharacter) {
    // Set before a character has entered, this mark must not show up afterwards: the first
    // GetArchaeology below gives false.
    scripts.RunText("Other.SetArchaeology(true)");
    Enter();
    // Marks with different numbers are independent. Clearing the one without a number leaves
    // number 2 set, and number 3, never set, reads false.
    Expect(
        {{"Other.GetArchaeology(), Other.SetArchaeology(true), Other.SetArchaeology(true, 2), Other.GetArchaeology()",
          "false nil nil true"},
         {"Other.SetArchaeology(false), Other.GetArchaeology(), Other.GetArchaeology(2), Other.GetArchaeology(3)",
          "nil false true false"},
         {"PVE.SkillPublickCDTime(0), Team.IsSelfFollow()", "1 false"}});
}
