/*
 * Checks the team interface in detail: keys, teams and members, recruiting notices, invitations
 * and applications. Server messages are told to the session, which stores them in TeamLogic;
 * scripts then read that state as tables, or send requests that are compared as hex bytes with the
 * low byte first. Some tests also change TeamLogic directly to set up a state. Where a message may
 * make the client send something by itself, Sent is called afterwards to empty the queue before
 * requests are compared.
 */
#include "base/Format.h"
#include "logic/modules/social/TeamLogic.h"
#include "logic/protocol/social/TeamMessages.h"
#include "support/game/FacadeTest.h"

using namespace ClientLogic;

namespace {

class TeamInterfaceTest : public FacadeTest {
protected:
    // Gives the scripts of a test the globals Team and big. The latter is 2^64 - 2, one below the
    // value with all bits set, which several requests refuse as no id, so it is the largest id
    // that must get through.
    TeamInterfaceTest() { Run("Team, big = TeamInterface, uint64.New('18446744073709551614')"); }

    // Refers to the logic owned by the session, so it shows what messages and scripts have
    // changed.
    TeamLogic& teams = session.Get<TeamLogic>();
};

} // namespace

// Shows how a key leads to a map. Carnival row 5 names Transmission rows 7 and 8, of which just 7
// exists, with map 305.
TEST_F(TeamInterfaceTest, Keys) {
    tables.Add("Carnival", "INT SET\nID TransmissionID\n5 a=7;b=8");
    tables.Add("Transmission", "INT INT\nID MapID\n7 305");
    // For type 1 the value is the map itself. For type 0 it is a Carnival row: 5 leads to
    // Transmission 7 and so to map 305, while row 6 doesn't exist and gives 65535. Types 2 and 3
    // have no map either. A nil key is answered with -1 or 65535 instead of an error.
    Expect({
        {"key = Team.CreateTeamKey(1, 305) return Team.ToString(key), Team.GetTeamCreateType(key), "
         "Team.GetTeamCreateValue(key)",
         "1,305|1|305"},
        {"return Team.GetTeamCreateType(nil), Team.GetTeamCreateValue(nil), Team.GetTeamMapID(nil), "
         "Team.GetTeamCreateValue(ClientLogic.TEAM_KEY.New())",
         "-1|-1|65535|-1"},
        {"return Team.GetTeamMapID(key), Team.GetTeamMapID(Team.CreateTeamKey(0, 5)), "
         "Team.GetTeamMapID(Team.CreateTeamKey(0, 6)), Team.GetTeamMapID(Team.CreateTeamKey(2, 0)), "
         "Team.GetTeamMapID(Team.CreateTeamKey(3, 5))",
         "305|305|65535|65535|65535"},
    });
}

TEST_F(TeamInterfaceTest, TeamsAndMembers) {
    // Without a team the ids have all bits set, except the asker of a teleport, which is 0.
    // Callers must be ready for both values.
    Expect({{"return Team.GetTeamID(2), Team.IsTeamFull(2), Team.GetOwnerTeamMaxNum(0), "
             "Team.GetOwnerTeamLeaderGUID(0), Team.GetReqTeleportCharGUID(), got(Team.GetTeamData, 2)",
             "18446744073709551615|False|0|18446744073709551615|0|{}"}});
    // LeaderPos counts from 0, so 1 makes Mira, the second member, the leader. m_TeamKey packs the
    // type in its low 16 bits and the value above them, so 1 reads as "1,0".
    Tell<PDTeamInfoSC>(R"({Team = {TeamID = 77, TeamType = 1, TeamKey = {m_TeamKey = 1}, CreateTime = 5, LeaderPos = 1,
        MapID = 6, MaxMemberNum = 5, IsCrossTeam = 1, MemberList = {
            {MemberID = 1, MemberState = {0, 1}},
            {MemberID = 200, SceneID = 1, ObjID = 2, MemberState = {1}, CharLevel = 3, PVPLevel = 4, PVPStar = 5,
             CharRole = 6, CharSex = 7, CharName = 'Mira', Branch = 8, Param = 9, WorldID = 10,
             RealInfo = {HP = 50, MaxHP = 100, StoreNum = 1, MaxStoreNum = 2, Fighting = 11, VipLevel = 12,
                         Pos = {X = 1, Y = 2, Z = 3}, EternalLevel = 13}}}}})");
    session.Sent();
    // RealHP counts full stores on top of the current one: 1 * 100 + 50 = 150, and the maximum is
    // 2 * 100 + 100 = 300. Fields that hold objects are replaced by a plain value or removed,
    // since they have no fixed printed form. HaveMember finds 2, Mira's ObjID, but not 200, her
    // MemberID. IsLeader is false for type 0, where there is no team.
    Expect({
        {"return Team.GetPriorTeamType(), Team.GetOwnerTeamMaxNum(1), Team.GetOwnerTeamLeaderGUID(1), "
         "Team.GetReqTeleportCharGUID()",
         "1|5|200|18446744073709551615"},
        {"return Team.IsLeader(1, uint64.New(200)), Team.IsLeader(1, uint64.New(1)), Team.IsLeader(0, "
         "uint64.New(200)), "
         "Team.OwnerIsLeader(1), Team.IsTeamFull(1)",
         "True|False|False|False|False"},
        {"local t = filled(Team.GetTeamData, 1) t.TeamKey = Team.ToString(t.TeamKey) return show(t)",
         "{CreateTime=5,IsCrossTeam=1,LeaderPos=1,MapID=6,MaxMemberNum=5,TeamID=77,TeamKey=1,0,TeamType=1}"},
        {"local t = filled(Team.GetMemberInfo, 1, uint64.New(200)) t.RealInfo, t.EquipList = t.RealInfo:GetRealHP(), "
         "t.EquipList ~= nil t.FashionInfoList = nil return show(t)",
         "{Branch=8,CharLevel=3,CharName=Mira,CharRole=6,CharSex=7,EquipList=true,Fighting=11,HP=50,HPPct=0.5,"
         "IsRobot=false,MaxHP=100,MaxRealHP=300,MaxStoreHP=2,MemberID=200,ObjID=2,PVPLevel=4,PVPStar=5,Param=9,Pos_X=1,"
         "Pos_Y=2,Pos_Z=3,RealHP=150,RealInfo=150,SceneID=1,SercetZoneLevel=13,StoreHP=1,VipLevel=12,WorldID=10}"},
        {"return Team.IsTeamMeberFollow(1, uint64.New(200)), Team.IsTeamMeberFollow(1, uint64.New(1)), "
         "Team.HaveMember(1, 2), Team.HaveMember(1, 200), Team.HaveMember(0, 2), got(Team.GetMemberInfo, nil)",
         "True|False|True|False|False|{}"},
    });
    // RealInfo and EquipList in the filled table are the member's own objects and not copies, so
    // adding 1 through mine changes own from 5 to 6.
    Run("mira = filled(Team.GetMemberInfo, 1, uint64.New(200)) own = ClientLogic.MemberInfo.New() own.RealInfo.HP = 5 "
        "mine = filled(Team.GetMemberInfo, own) mine.RealInfo.HP = mine.RealInfo.HP + 1");
    // Changed after mira was filled, so reading 49 there shows that her table follows the live
    // member.
    Edit(*teams.GetTeamData(1)->FindMemberInfo(uint64_t{200})).RealInfo.HP = 49;
    // Once own is dropped, RealInfo in mine must still be readable, so the inner object has to
    // keep the member it belongs to alive. An object of the wrong type raises an error that pcall
    // can catch.
    Expect({
        {"return mira.RealInfo.HP, own.RealInfo.HP, mine.EquipList == own.EquipList", "49|6|True"},
        {"own = nil collectgarbage() collectgarbage() return mine.RealInfo.HP", "6"},
        {"return pcall(Team.GetMemberInfo, ClientLogic.TEAM_KEY.New(), {})",
         "False|invalid arguments to method: LuaInterfaces.TeamInterface.GetMemberInfo"},
    });
    // The body starts with the team type, and 200 is C8 in hex. Nothing goes out for a team type
    // the player isn't in, for an id with all bits set, or for a teleport answer when nobody has
    // asked.
    ExpectRequests({{"Team.TeamLeave_Request(1)", "637:01"},
                    {"Team.TeamEnterScene_Request(1)", "641:01"},
                    {"Team.InviteChat_Request(1)", "658:01"},
                    {"Team.TeamKick_Request(1, uint64.New(200))", "636:01C800000000000000"},
                    {"Team.TeamKick_Request(1, uint64.New('18446744073709551615'))", ""},
                    {"Team.TeamLeave_Request(2) Team.TeamEnterScene_Request(2) Team.InviteChat_Request(2) "
                     "Team.TeamKick_Request(2, uint64.New(200))",
                     ""},
                    {"Team.IsAgreeFollowTeam(1, true)", "world 53: 1 1"},
                    {"Team.RequestTeamFollw(1)", "world 54: 1"},
                    {"Team.RecruitRetTeleport_Request(1, true)", ""}});
    // Accepting enters the scene with the same message as TeamEnterScene_Request, while refusing
    // reports to the asker, 200.
    for (const auto& [accept, answer] : {std::pair{"true", "641:01"}, {"false", "world 3: 200"}}) {
        // The request is set anew in each round, because answering it uses it up.
        Edit(*teams.GetTeam(1)).m_ReqTeleport.CharGUID = 200;
        EXPECT_EQ(Run("return Team.GetReqTeleportCharGUID()"), "200");
        const std::string call = base::Format("Team.RecruitRetTeleport_Request(1, {0})", std::string(accept));
        // The second, identical call must send nothing: one request gets one answer.
        ExpectRequests({{call.c_str(), answer}, {call.c_str(), ""}});
    }
}

TEST_F(TeamInterfaceTest, NoticesAndMatching) {
    Run("key, none = Team.CreateTeamKey(1, 305), ClientLogic.TEAM_KEY.New()");
    // The key goes out as 0100 and 3101, type 1 and value 305 (0x0131), followed by the time of
    // the last list, still 0.
    ExpectRequests({{"Team.QueryRecruitList_Request(key)", "654:0100310100000000"}});
    // One notice text serves both the received list and the player's own recruiting, so the two
    // ways of reading it can share one expected table. 305 * 65536 + 1 is the packed form of key
    // 1,305.
    const std::string notice = R"({CurNum = 1, MaxNum = 2, Info = {State = {1, 2},
        OwnerInfo = {LeaderID = 3, TeamID = 4, UserName = 'Mira', Level = 5, Role = 6, Sex = 7, MapID = 8},
        Attrib = {TeamKey = {m_TeamKey = 305 * 65536 + 1}, MinLevel = 9, MaxLevel = 10, MinFight = 11, MaxFight = 12,
                  ExcludeRole = {1}, Aim = 13, Enounce = 'hello', EternalLevel = 14}}})";
    // LastUpdateTime 20 is kept with the list and comes back in the next query for this key.
    Tell<PDRecruitListResult>("{TeamKey = {m_TeamKey = 305 * 65536 + 1}, LastUpdateTime = 20, RecruitInfoList = {" +
                              notice + ", " + notice + "}}");
    Put(teams.GetOwnerRecruit(), notice);
    constexpr const char* shown = "{Aim=13,CurNum=1,Enounce=hello,ExcludeRole=[1],IsTeleport=true,LeaderID=3,Level=5,"
                                  "MapID=8,MaxFight=12,MaxLevel=10,MaxNum=2,"
                                  "MinFight=11,MinLevel=9,Role=6,SercetZoneLevel=14,Sex=7,State=[1 2],TeamCreateType=1,"
                                  "TeamCreateValue=305,TeamID=4,TeamKey=1,305,UserName=Mira}";
    Run("function notice(t) t.TeamKey = Team.ToString(t.TeamKey) return show(t) end");
    // Two notices are appended after 'mine', and the equal ones are not merged; the second call,
    // for a key without a list, adds nothing. State holds bits 1 and 2, so stage 2 is true while 0
    // and 3 are false.
    Expect({
        {"local list = {'mine'} Team.GetRecruitList(key, list) Team.GetRecruitList(Team.CreateTeamKey(1, 1), list) "
         "return #list, notice(filled(Team.GetPDRecruitInfo, list[3]))",
         ("3|" + std::string(shown)).c_str()},
        {"return notice(filled(Team.GetOwnerRecruit))", shown},
        {"return Team.IsAutoOpen(), Team.IsTeamInfoStage(2), Team.IsTeamInfoStage(0), Team.IsTeamInfoStage(3)",
         "True|True|False|False"},
        {"return Team.IsAutoMatch(), Team.GetAutoMatcherTeamKey():IsValid(), Team.IsAutoJoin(), Team.IsAutoInvite()",
         "False|False|True|True"},
    });
    // In order: the key 1,305, the levels 9 and 10 in two bytes each, the fights 11 and 12 in
    // four, a zero byte, the aim, and 'hi' followed by 29 zero bytes. The aim has one byte, so 300
    // is cut to 44, which is 2C.
    const std::string attrib = "01003101"
                               "0900"
                               "0A00"
                               "0B000000"
                               "0C000000"
                               "00"
                               "2C"
                               "6869" +
                               std::string(58, '0');
    // The query now carries 20 as hex 14. The last argument of OpenRecruit is cut to a byte, 257
    // to 01, and is 0 when left out. Asking to join a notice sends even an id with all bits set,
    // whereas joining a team doesn't. Starting and cancelling a match are both followed by 651,
    // and cancelling sends an empty key.
    ExpectRequests({
        {"Team.QueryRecruitList_Request(key)", "654:0100310114000000"},
        {"Team.OpenRecruit_Request(key, 'hi', 300, 9, 10, 11, 12)", ("650:" + attrib + "00").c_str()},
        {"Team.OpenRecruit_Request(key, 'hi', 300, 9, 10, 11, 12, 257)", ("650:" + attrib + "01").c_str()},
        {"Team.AskJoinRecruit_Request(uint64.New('18446744073709551615'))", "656:FFFFFFFFFFFFFFFF"},
        {"Team.TeamJoin_Request(uint64.New('18446744073709551615'))", ""},
        {"Team.TeamJoin_Request(big)", "627:FEFFFFFFFFFFFFFF"},
        {"Team.AutoMatchRecruit_Request(none)", ""},
        {"Team.AutoMatchRecruit_Request(key)", "657:0100310101, 651"},
        {"Team.CancelAutoMatchRecruit_Request()", "657:FFFFFFFF00, 651"},
        {"Team.SetAutoJoin_Request(false)", "659:0000"},
        {"Team.SetAutoInvite_Request(true)", "659:0101"},
        {"Team.SetAutoAccept_Request(7, true)", "659:0701"},
    });
    EXPECT_EQ(Run("return Team.IsAutoJoin()"), "True") << "not before the server's word";
    // Type 0 is the one SetAutoJoin_Request sends. The request leaves the stored setting alone;
    // this answer switches it off.
    Tell<PDAutoAcceptResult>("{AutoType = 0, IsAutoAccept = 0}");
    // The match in progress is likewise known from the server's message, not from the request sent
    // above.
    Tell<PDAutoMatcher>("{TeamKey = {m_TeamKey = 305 * 65536 + 1}}");
    EXPECT_EQ(Run("return Team.IsAutoJoin(), Team.IsAutoMatch(), Team.ToString(Team.GetAutoMatcherTeamKey())"),
              "False|True|1,305");
}

TEST_F(TeamInterfaceTest, InvitationsAndApplications) {
    const std::string sender = "SrcGUID = 1, SrcName = 'Mira', SrcRole = 2, SrcSex = 3, SrcLevel = 4";
    // An invitation with a team id and no key counts as an invitation; the next one, with a key
    // and no team id, goes into the list for combining.
    Tell<PDTeamInviteSC>("{InviteInfo = {TeamID = 5, Enounce = 'come', TeamType = 0, " + sender + "}}");
    Tell<PDTeamInviteSC>("{InviteInfo = {TeamType = 1, TeamKey = {m_TeamKey = 2}, " + sender + "}}");
    // The same application arrives twice and must be kept once.
    for (int i = 0; i < 2; ++i) Tell<PDTeamJoinSC>("{Info = {TeamID = 5, " + sender + "}}");
    session.Sent();
    Expect({
        {"return Team.GetInviteNum(), Team.GetCombineNum(), Team.GetApplyListCount()", "1|1|1"},
        {"local t = filled(Team.GetInviteInfo, filled(Team.GetInviteList)[1]) t.TeamKey = t.TeamKey:IsValid() return "
         "show(t)",
         "{Enounce=come,SrcGUID=1,SrcLevel=4,SrcName=Mira,SrcRole=2,SrcSex=3,TeamID=5,TeamKey=false,TeamType=0}"},
        {"return Team.ToString(filled(Team.GetInviteInfo, filled(Team.GetCombineList)[1]).TeamKey), "
         "got(Team.GetInviteInfo, nil)",
         "2,0|{}"},
        {"local list = {'mine'} Team.GetApplyList(list) return #list, got(Team.GetApplyInfo, list[2])",
         "2|{SrcGUID=1,SrcLevel=4,SrcName=Mira,SrcRole=2,SrcSex=3,TeamID=5}"},
    });
    // Eight bytes of FF stand for no id, and the last four of them for no key.
    const std::string none(16, 'F');
    // Invite names a team, so its type and key stay empty; Combine sends the type and key instead
    // of a team. ComInvite without a team sends the key given, or 2,0 when there is none.
    // TeamJoinReturn takes the person first but writes the team first.
    ExpectRequests({
        {"Team.Invite_Request(uint64.New(1), uint64.New(5))",
         ("622:01000000000000000500000000000000FF" + none.substr(8)).c_str()},
        {"Team.Invite_Request(uint64.New(1), uint64.New('18446744073709551615'))", ""},
        {"Team.Combine_Request(uint64.New(1), 1, Team.CreateTeamKey(1, 2))",
         ("622:0100000000000000" + none + "0101000200").c_str()},
        {"Team.Combine_Request(uint64.New(1), 2, Team.CreateTeamKey(1, 2))", ""},
        {"Team.ComInvite_Request(uint64.New(1), 0)", ("622:0100000000000000" + none + "0002000000").c_str()},
        {"Team.ComInvite_Request(uint64.New(1), 0, Team.CreateTeamKey(1, 2))",
         ("622:0100000000000000" + none + "0001000200").c_str()},
        {"Team.TeamInviteReturn_Request(uint64.New('18446744073709551615'), true)", ""},
        {"Team.TeamInviteReturn_Request(uint64.New(5), true)",
         ("626:050000000000000001" + none + "FFFFFFFFFF").c_str()},
        {"Team.TeamCombineReturn_Request(uint64.New(1), 1, false, Team.CreateTeamKey(2, 0))",
         ("626:" + none + "0001000000000000000102000000").c_str()},
        {"Team.TeamJoinReturn_Request(uint64.New(1), uint64.New(5), true)", "629:0500000000000000010000000000000001"},
        {"Team.CleanApplyList()", ""},
    });
    // Counts on the calls before it: the answers have taken out the invitation and the request to
    // combine, and the list of applications has been cleaned.
    EXPECT_EQ(Run("return Team.GetInviteNum(), Team.GetCombineNum(), Team.GetApplyListCount()"), "0|0|0");

    Tell<PDTeamInviteSC>("{InviteInfo = {TeamID = 5, TeamType = 0, " + sender + "}}");
    // DelInvite takes out the invitation by team id and tells the server nothing.
    ExpectRequests({{"Team.DelInvite(uint64.New(5)) assert(Team.GetInviteNum() == 0)", ""}});
    Tell<PDTeamInfoSC>("{Team = {TeamID = 77, TeamType = 0, MemberList = {{MemberID = 1}}}}");
    session.Sent();
    // The same call as above, but now that the player is in team 77 (4D in hex) it sends that
    // team's id and leaves type and key empty.
    ExpectRequests({{"Team.ComInvite_Request(uint64.New(1), 0)",
                     ("622:01000000000000004D00000000000000FF" + none.substr(8)).c_str()}});
}
