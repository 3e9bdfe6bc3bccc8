/*
 * Checks the guild facade that Lua scripts use, both the tables it fills from guild data and the
 * requests it sends. State is written into the logic modules with Put or arrives as a server
 * message with Tell; Expect then compares script results joined by "|", and ExpectRequests
 * compares what each call sends. Some requests repeat stored data, such as the recruit bulletin or
 * the tick of the last guild list, so the data has to be in place before those calls.
 */
#include "logic/modules/activities/CarnivalLogic.h"
#include "logic/modules/social/GuildLogic.h"
#include "logic/protocol/social/GuildMessages.h"
#include "presentation/stages/StageManager.h"
#include "support/game/FacadeTest.h"

using namespace ClientLogic;

namespace {

class GuildInterfaceTest : public FacadeTest {
protected:
    // Defines the globals that the scripts share. The number is 2^64 - 2, too large for a signed
    // 64-bit integer, so requests that carry it as int64 show -2.
    GuildInterfaceTest() { Run("Guild, big = GuildInterface, uint64.New('18446744073709551614')"); }

    // Refers to the session's own logic, so what a test puts here is what the facade reads. The
    // session belongs to the base class and is therefore ready before this member is initialised.
    GuildLogic& guilds = session.Get<GuildLogic>();
};

} // namespace

TEST_F(GuildInterfaceTest, TheGuildAndItsMembers) {
    // Almost every field has its own number, so a value copied into the wrong key shows up in the
    // text. The guild ID is 2^32 + 5, which tells the two getters apart: GetGuildID keeps the low
    // 32 bits and gives 5, GetGuildIDForLong gives all of it.
    Put(guilds.GetGuild(), R"({GuildID = 4294967301, GuildName = 'Owls', Banner = 1, MemberNum = 2, TotalFighting = 3,
        CreateTime = 4, Leader = 5, Manager0 = 6, Manager1 = 7, Manager2 = 8, Bulletin = 'hello',
        RecruitData = {RecruitType = 2, PlayerLevel = 9, PlayerFighting = 10, Bulletin = 'come'},
        MemberList = {{CharGUID = 11, Position = 12, JoinTime = 13, LastLogoutTime = 14, LoginTime = 15, Role = 16,
            Sex = 17, Branch = 18, TotalContribPoint = 19, DailyContribPoint = 20, WeekContribPoint = 21, ActivePoint = 22,
            GrabRedPacketCount = 23, CharName = 'Mira', SocketID = 24, SceneID = 25, Level = 26, Fighting = 27},
            {CharGUID = 28}}})");
    constexpr const char* recruit = "{Bulletin=come,PlayerFighting=10,PlayerLevel=9,RecruitType=2}";
    // Keys are expected in alphabetical order, whatever the order of the fields above. IsOnline is
    // not among those fields; it is true here and false for the second member, which agrees with
    // an online count of 1.
    constexpr const char* member =
        "{ActivePoint=22,Branch=18,CharGUID=11,CharName=Mira,DailyContribPoint=20,Fighting=27,GrabRedPacketCount=23,"
        "IsOnline=true,JoinTime=13,LastLogoutTime=14,LastWeekContribPoint=20,Level=26,LoginTime=15,Position=12,Role=16,"
        "SceneID=25,Sex=17,SocketID=24,TotalContribPoint=19,WeekContribPoint=21}";
    // The c_str() pointers come from temporary strings that live until this whole call ends.
    // Moving the cases into a variable first would leave those pointers dangling. Booleans
    // returned directly read "True", while those inside a printed table read "true".
    Expect({
        {"return Guild.HaveGuild(), Guild.GetGuildID(), Guild.GetGuildIDForLong(), Guild.GetGuildLeaderID(), "
         "Guild.GetOnlineMemberNum()",
         "True|5|4294967301|5|1"},
        {"return got(Guild.GetGuildDetailInfo)",
         ("{Banner=1,Bulletin=hello,CreateTime=4,GuildID=4294967301,GuildName=Owls,Leader=5,Manager0=6,Manager1=7,"
          "Manager2=8,MemberNum=2,RecruitData=" +
          std::string(recruit) + ",TotalFighting=3}")
             .c_str()},
        {"return got(Guild.GetMemberByGUID, uint64.New(11)), got(Guild.GetMemberByGUID, uint64.New(9))",
         (std::string(member) + "|{}").c_str()},
        {"local list = filled(Guild.GetGuildMemberList) return #list, show(list[1]), list[2].IsOnline",
         ("2|" + std::string(member) + "|False").c_str()},
        {"local own = ClientLogic.DGuild.New() own.RecruitData.PlayerLevel = 3 own.MemberList[0].Level = 4 "
         "return filled(Guild.DGuild2Lua, own).RecruitData.PlayerLevel, "
         "filled(Guild.GUILDRECRUITDATA2Lua, own.RecruitData).PlayerLevel, "
         "filled(Guild.GuildRecruitData2Lua, own.RecruitData).PlayerLevel, got(Guild.MemberList2Lua, own.MemberList), "
         "filled(Guild.GuildMember2Lua, own.MemberList[0]).Level",
         "3|3|3|{}|4"},
    });
    // The script gives type, fighting and level, but the request carries type, level and fighting,
    // followed by the stored bulletin. The second request still has 2, 9 and 10, so the first did
    // not change the stored recruit data. In the last one, 02 is the length of "hi" and 68 69 are
    // its letters.
    ExpectRequests({{"Guild.SetGuildRecruit(1, 5000, 30)", "guild 2: 1 30 5000 come"},
                    {"Guild.SetGuildRecruitBulletin('new')", "guild 2: 2 9 10 new"},
                    {"Guild.ChangeGuildBulletin('hi')", "799:026869"}});
}

TEST_F(GuildInterfaceTest, OtherGuildsAndApplicants) {
    // The second guild has only an ID, enough to show that lookup goes by ID and not by place.
    // 4294967295 is the largest uint32 and must not turn into -1 on its way to Lua.
    Tell<PDGuildList>(R"({NoticeType = 2, LastGetTick = 88, GuildList = {{GuildID = 7, GuildName = 'Owls', CampID = 1,
        Banner = 2, LivenessPoint = 3, LeaderGUID = 4, LeaderName = 'Mira', GuildLevel = 5, MemberNum = 6,
        TotalFightling = 4294967295, RecruitData = {PlayerLevel = 8}}, {GuildID = 9}}})");
    Tell<PDGuildApplicantList>(R"({List = {{CharGUID = 1, ApplyTime = 2, CharName = 'Tom', Role = 3, Sex = 4, Level = 5,
        Fighting = 6}, {CharGUID = 7}}})");
    constexpr const char* guild =
        "{Banner=2,CampID=1,GuildID=7,GuildLevel=5,GuildName=Owls,LeaderGUID=4,LeaderName=Mira,LivenessPoint=3,"
        "MemberNum=6,RecruitData={Bulletin=,PlayerFighting=0,PlayerLevel=8,RecruitType=1},TotalFightling=4294967295}";
    // An unknown guild leaves the table empty, and so do freshly made lists. Single new records
    // still convert and show their defaults: GuildID -1, and Level 65535, the largest 16-bit
    // number.
    Expect({
        {"return got(Guild.GetGuildInfo, int64.New(7)), filled(Guild.GetGuildInfo, int64.New(9)).GuildID, "
         "got(Guild.GetGuildInfo, int64.New(8))",
         (std::string(guild) + "|9|{}").c_str()},
        {"local list = filled(Guild.GetGuildList) return #list, show(list[1])", ("2|" + std::string(guild)).c_str()},
        {"return got(Guild.GuildList2Lua, ClientLogic.PDGuildList.New()), "
         "filled(Guild.GuildListItem2Lua, ClientLogic.GuildListItem.New()).GuildID",
         "{}|-1"},
        {"local list = filled(Guild.GetGuildApplicantList) return #list, show(list[1])",
         "2|{ApplyTime=2,CharGUID=1,CharName=Tom,Fighting=6,Level=5,Role=3,Sex=4}"},
        {"return got(Guild.PDGuildApplicantList2Lua, ClientLogic.PDGuildApplicantList.New()), "
         "filled(Guild.GuildApplicantInfo2Lua, ClientLogic.GuildApplicantInfo.New()).Level",
         "{}|65535"},
    });
    // The list request sends back 88, the LastGetTick of the list received above, before its own
    // argument. Accepting everyone has no request of its own: it sends command 9 once for each
    // applicant, here 1 and 7.
    ExpectRequests({{"assert(Guild.RequestGuildList(-3) == 0)", "guild 11: 88 -3"},
                    {"Guild.AgreAllPlayerJoinGuild()", "guild 9: 1, guild 9: 7"}});
}

TEST_F(GuildInterfaceTest, EachCommandCarriesItsArguments) {
    // An empty expectation means that nothing is sent, as for a red packet with 0 as its second
    // argument. Agreeing to and declining an invitation share command 13 and differ in the first
    // number, 1 or 0. GuildBuildLevelUp sends no argument although it is given one.
    ExpectRequests({{"Guild.RequestJoinGuild(int64.New(7))", "guild 8: 7"},
                    {"Guild.QuitGuild()", "guild 6:"},
                    {"Guild.RejectAllPlayerJoinGuild()", "guild 4:"},
                    {"Guild.RemoveGuildPlayer(big)", "guild 5: -2"},
                    {"Guild.ChangeGuildPosition(big, 3)", "guild 7: -2 3"},
                    {"Guild.AgreeOnePlayerJoinGuild(big)", "guild 9: -2"},
                    {"Guild.RejectOnePlayerJoinGuild(big)", "guild 10: -2"},
                    {"Guild.InviteTargetGuild(big)", "guild 12: -2"},
                    {"Guild.RequestGuildInvite(uint64.New(4), big, true)", "guild 13: 1 4 -2"},
                    {"Guild.AgreeGuildInvite(uint64.New(4), big)", "guild 13: 1 4 -2"},
                    {"Guild.DeclineGuildInvite(uint64.New(4), big)", "guild 13: 0 4 -2"},
                    {"Guild.GuildBuildLevelUp(2)", "guild 14:"},
                    {"Guild.PublishPendRedPacket_Request(3, 8)", "guild 15: 3 8"},
                    {"Guild.PublishPendRedPacket_Request(3, 0)", ""},
                    {"Guild.GrabPendRedPacket(3)", "guild 16: 3"},
                    {"Guild.AnswerSubject_Request('b')", "guild 18: b"},
                    {"Guild.NotifyJoinCarnival_Request(6)", "guild 19: 6"},
                    {"Guild.DieGuildHelpGoto_Request(2)", "guild 20: 2"},
                    {"Guild.DieGuildHelp_Request(big, 3, 4)", "player 17: -2 3 4"},
                    {"Guild.GetRankGuildSubjectReward_OnRequest()", "player 14:"},
                    {"Guild.GuildSkillLevelUp(4)", "51/0: 4"},
                    {"Guild.RequestBossLevelGuild()", "32/0:"},
                    {"Guild.RequestCreateGuild(2, 'Owls')", "31/0: 2 Owls"},
                    {"Guild.RequestChangeName(2, 'Owls')", "31/1: 2 Owls"}});
    // Drops what earlier calls left with the graphics, so that the next Take shows only the error
    // of the refused name.
    session.graphics.Take();
    // Seven characters of three UTF-8 bytes each make 21 bytes. Creating a guild with this name is
    // refused on the client, with error 2714 and no request.
    ExpectRequests({{"Guild.RequestCreateGuild(2, '猫头鹰猫头鹰猫')", ""}});
    EXPECT_EQ(session.graphics.Take(), "OnServerError(2714,)") << "21 bytes";
    // Renaming has no such check: the same 21 bytes are sent.
    ExpectRequests({{"Guild.RequestChangeName(2, '猫头鹰猫头鹰猫')", "31/1: 2 猫头鹰猫头鹰猫"}});
}

TEST_F(GuildInterfaceTest, PostsAndPowers) {
    // Row 1 may kick but not appoint and lists positions 3 and 4; row 2 may appoint and lists
    // none, written as "-". The two rows are opposites, so each answer below shows whether the
    // column or the set decided it.
    tables.Add("GuildPower", "INT BOOL BOOL SET\nID Appoint Kick PowerPositionSet\n1 0 1 a=3;b=4\n2 1 0 -");
    Run("Guild.SetGuildPositionName(11, 'Smith') Guild.SetGuildPositionName(12, 'Nobody')");
    // Reads the name back from the stage manager itself, which shows that the facade passed it on.
    EXPECT_EQ(Client::StageManager::Instance().GetGuildPositionName(11), "Smith");
    // Given a target position, Appoint and LeaveMember depend on the set: position 4 is allowed
    // for row 1 despite its Appoint of 0, and refused for row 2 despite its 1. Without a target
    // the column decides. Kick follows its column even for position 9, which is not in the set,
    // and an unknown power such as Dance is refused.
    Expect({
        {"return Guild.CheckGuildAuth(1, 'Kick'), Guild.CheckGuildAuth(1, 'Kick', 9), Guild.CheckGuildAuth(1, 'Dance')",
         "True|True|False"},
        {"return Guild.CheckGuildAuth(1, 'Appoint', 4), Guild.CheckGuildAuth(1, 'LeaveMember', 4), "
         "Guild.CheckGuildAuth(1, 'Appoint'), Guild.CheckGuildAuth(2, 'Appoint'), Guild.CheckGuildAuth(2, 'Appoint', "
         "4)",
         "True|True|False|True|False"},
    });
}

TEST_F(GuildInterfaceTest, BuildingsSkillsAndRedPackets) {
    tables.Add("GuildBuild", R"(
        INT INT       INT        STRING    INT       INT      INT      INT         INT     INT          INT
        ID  BuildType BuildLevel BuildName MemberNum SkillNum MoneyNum AllianceNum Welfare ConsumeMoney BuildLevelUp
        1   1         2          Hall      3         4        5        6           7       8            9)");
    // Lists are counted from zero, so building 1 is the entry with level 2, matching the only row
    // of the table. In the pending list, entries 2 and 3 belong to character 1, while the others
    // belong to character 9 or to nobody.
    Put(guilds.GetGuild(), R"({MaterialList = {5, 6, 7}, BuildList = {{}, {Level = 2}}, Subject = {Num = 8, Score = 9},
        PendRedPacketList = {{CharGUID = 9}, {}, {CharGUID = 1, PendType = 2, Timeout = 3, Price = 4, Num = 5},
                             {CharGUID = 1}},
        RedPacketList = {{CharGUID = 6, PacketName = 'luck', Timeout = 7, Price = 80, Num = 9,
                          MemberList = {{CharGUID = 1, Price = 30}, {CharGUID = 2, Price = 49}}}}})");
    // 65535 stands for a skill not yet learned: GetGuildSkillLevel(0) gives 0 for it, while skill
    // 1 gives its plain level 3.
    Put(guilds.GetPlayerGuildBox(), "{PropLevelList = {65535, 3}}");
    // The flag behind IsGetReward is kept by the carnival logic, not by the guild logic; with 0
    // here the answer is True.
    Put(session.Get<CarnivalLogic>().GetFestivalBox(), "{GuildSubjectInfo = {FlagList = {0}}}");
    constexpr const char* hall = "{AllianceNum=6,BuildLevel=2,BuildLevelUp=9,BuildName=Hall,ConsumeMoney=8,MemberNum=3,"
                                 "MoneyNum=5,SkillNum=4,Welfare=7}";
    // Without a level, GetGuildBuildData uses the building's present one; level 3 has no row, so
    // the table stays empty and the config comes back as nothing. GetPendRedPacketList adds to the
    // table it is given, keeping "mine", and its Index is the place in the full list, which is
    // what GetRedPacketDetail(true, …) expects. With false, the detail comes from the published
    // packets instead.
    Expect({
        {"return Guild.GetGuildBuildLevel(1), got(Guild.GetGuildBuildData, 1)", ("2|" + std::string(hall)).c_str()},
        {"return got(Guild.GetGuildBuildData, 1, 2), got(Guild.GetGuildBuildData, 1, 3)",
         (std::string(hall) + "|{}").c_str()},
        {"return LuaInterfaces.DBCInterface.GetConfigInt(Guild.GetGuildBuildConfig(1, 2), 'Welfare', 0), "
         "Guild.GetGuildBuildConfig(1, 3), got(Guild.GUILDBUILDDATA2Lua, nil)",
         "7||{}"},
        {"return Guild.GetGuildSkillLevel(0), Guild.GetGuildSkillLevel(1), Guild.GetMaterialData(2), "
         "Guild.AnswerSuccessNum(), Guild.AnswerSuccessScore(), Guild.IsGetReward()",
         "0|3|7|8|9|True"},
        {"local list = {'mine'} Guild.GetPendRedPacketList(list) return show(list)", "{mine,{Index=2},{Index=3}}"},
        {"return got(Guild.GetRedPacketDetail, true, 2), got(Guild.GetRedPacketDetail, true, 4)",
         "{CharGUID=1,Num=5,PendType=2,Price=4,Timeout=3}|{}"},
        {"return got(Guild.GetRedPacketDetail, false, 0)",
         "{CharGUID=6,IsGet=false,Num=9,PacketName=luck,Price=80,Timeout=7}"},
        {"return got(Guild.GetGrabRedPacketMemberList, 0), got(Guild.GetGrabRedPacketMemberList, 1)",
         "{{CharGUID=1,Price=30},{CharGUID=2,Price=49}}|{}"},
    });
}
