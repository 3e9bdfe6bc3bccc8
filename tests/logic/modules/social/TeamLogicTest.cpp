/*
 * Plays the server to the team module and checks the exact order of interface calls, the bytes of
 * each request and the state left behind. Type 0 is the team and type 1 the group; other types are
 * turned away. The first tests cover members and notices, the next ones recruiting and matching,
 * and the last ones invitations, applications and automatic acceptance. In many places a request
 * changes nothing locally, and the state follows when the server answers.
 */
#include "logic/modules/social/TeamLogic.h"

#include "logic/config/StringChecker.h"
#include "logic/protocol/player/SceneEventMessages.h"
#include "logic/protocol/player/TunnelMessages.h"
#include "support/logic/ConfigTables.h"
#include "support/logic/LogicSession.h"

using namespace ClientLogic;

struct TeamLogicTest : testing::Test {
    static constexpr uint64_t Own = LogicSession::PlayerGUID;

    // Declared before teams and graphics, which are references taken from it.
    LogicSession session;
    ConfigTables tables;
    TeamLogic& teams = session.Get<TeamLogic>();
    RecordingGraphicInterface& graphics = session.graphics;

    TeamLogicTest() { session.EnterScene(); }

    static MemberInfo Member(uint64_t guid) {
        MemberInfo member;
        member.MemberID = guid;
        member.CharName.SetString("Player" + std::to_string(guid));
        return member;
    }
    /// The server sends the team whole. The first member leads it.
    std::string TellTeam(uint8_t team_type, std::initializer_list<uint64_t> members) {
        // The id 77 is fixed and shows up as 4D in the requests below. Telling a team again
        // replaces the one of that type.
        PDTeamInfoSC message;
        message.Team.TeamID = 77;
        message.Team.TeamType = team_type;
        message.Team.LeaderPos = 0;
        for (const uint64_t guid : members) message.Team.MemberList.Add(Member(guid));
        return session.Tell(message);
    }
    std::string TellNotice(uint8_t team_type, uint64_t char_guid, uint8_t result) {
        PDTeamNoticeSC notice;
        notice.TeamType = team_type;
        notice.CharGUID = char_guid;
        notice.Result = result;
        // A fixed value, seen as the last number of every TeamNotice.
        notice.Param = 5;
        return session.Tell(notice);
    }
    /// A command of the world.
    std::string TellCommand(uint8_t cmd, std::initializer_list<int64_t> args) {
        PDWorldClientToClientSC command;
        command.Cmd = cmd;
        for (const int64_t arg : args) command.Args.Set(command.Args.GetSize(), arg);
        return session.Tell(command);
    }
    std::string TellOwnRecruit() {
        PDOwnerRecruitResult result;
        result.OwnerRecruit.Info.OwnerInfo.TeamID = 77;
        return session.Tell(result);
    }
};

TEST_F(TeamLogicTest, MembersLeaveUntilTheTeamIsDismissed) {
    EXPECT_EQ(TellTeam(0, {Own, 200}), "TeamInfoUpdate(0)");
    EXPECT_EQ(session.Get<BaseLogic>().GetCharNameByGUID(200), "Player200");
    EXPECT_EQ(TellOwnRecruit(), "OwnerRecruitUpdate()");
    int before = 0;
    // Receives the team that a call passes along. It still counts both members, although the
    // module's own team counts one when the notice is done.
    graphics.Watch<TeamData>([&](const TeamData& old) { before = old.GetValidNum(); });

    EXPECT_EQ(TellNotice(0, 200, PDTeamNoticeSC::Left2),
              "OnLeaveTeam(0,200) OnLeaveTeamEnd(0,200) TeamInfoUpdate(0) TeamNotice(0,200,2,5)");
    EXPECT_EQ(before, 2);
    EXPECT_EQ(teams.GetTeamData(0)->GetValidNum(), 1);
    // Leaving frees the place and does not shorten the list, so the places of the others stay the
    // same. The recruitment remains too, since it was another member who left.
    EXPECT_EQ(teams.GetTeamData(0)->MemberList.GetSize(), 2);
    EXPECT_FALSE(teams.IsFriend(200));
    EXPECT_TRUE(teams.GetOwnerRecruit().IsValid());

    // A dismissal drops the recruitment between its start and its end call. The same notice again
    // finds no team and is silent.
    EXPECT_EQ(TellNotice(0, Own, PDTeamNoticeSC::Dismissed),
              "OnDismissTeam(0) OwnerRecruitUpdate() OnDismissTeamEnd(0) TeamInfoUpdate(0) TeamNotice(0,1,4,5)");
    EXPECT_FALSE(teams.HaveTeam(0));
    EXPECT_FALSE(teams.GetOwnerRecruit().IsValid());
    EXPECT_EQ(TellNotice(0, Own, PDTeamNoticeSC::Dismissed), "");
}

TEST_F(TeamLogicTest, ThePlayerLeavesTeamAndGroup) {
    TellTeam(0, {200, Own});
    TellTeam(1, {200, Own});
    TellOwnRecruit();
    // A script that ends the session in the middle of the notice still sees the team as it was.
    std::string before;
    graphics.Watch<TeamData>([&](const TeamData& old) { before += std::to_string(old.MemberList[1].MemberID); });
    EXPECT_EQ(TellNotice(1, Own, PDTeamNoticeSC::Left),
              "OnLeaveTeam(1,1) OnLeaveTeamEnd(1,1) TeamInfoUpdate(1) TeamNotice(1,1,1,5)");
    EXPECT_TRUE(teams.GetOwnerRecruit().IsValid()) << "it is the team's, not the group's";
    // With the group gone, the team of type 0 is the first one left.
    EXPECT_EQ(&teams.GetFirstTeamInfo(), teams.GetTeamData(0));

    // Stops the session from inside the first call. The disconnect shows up in the middle, yet the
    // remaining calls must still come with the right type and GUID.
    graphics.onCall = [&](const std::string& call) {
        if (call.starts_with("OnLeaveTeam(")) session.Client().Stop();
    };
    EXPECT_EQ(TellNotice(0, Own, PDTeamNoticeSC::Left),
              "OnLeaveTeam(0,1) OnDisconnect(28) OnLeaveTeamEnd(0,1) TeamInfoUpdate(0) TeamNotice(0,1,1,5)");
    EXPECT_FALSE(teams.HaveTeam(0));
    // Place 1 held the player, GUID 1, in both teams, and each notice showed the old team once.
    EXPECT_EQ(before, "11");
}

TEST_F(TeamLogicTest, OtherNotices) {
    TellTeam(0, {Own, 200});
    // The rows share one team. Entering and leaving of 300 are announced without touching the
    // list, as the notice carries no member data, so two members remain. Rows for a missing team
    // or an unknown type give no call.
    const struct {
        uint8_t team_type;
        uint64_t char_guid;
        uint8_t result;
        const char* told;
    } notices[] = {
        {0, 300, 0, "OnEnterTeam(0,300) TeamInfoUpdate(0) TeamNotice(0,300,0,5)"},
        {0, 200, 6, "TeamInfoUpdate(0) TeamNotice(0,200,6,5)"},
        {0, 300, 1, "OnLeaveTeam(0,300) OnLeaveTeamEnd(0,300) TeamInfoUpdate(0) TeamNotice(0,300,1,5)"},
        {0, 200, 3, "OnNewLeader(0,200) TeamInfoUpdate(0) TeamNotice(0,200,3,5)"},
        {1, 200, 3, ""}, // no such team
        {2, 200, 3, ""},
        {255, Own, 4, ""},
    };
    for (const auto& [team_type, char_guid, result, told] : notices)
        EXPECT_EQ(TellNotice(team_type, char_guid, result), told);
    EXPECT_TRUE(teams.GetTeamData(0)->IsLeader(200));
    EXPECT_EQ(teams.GetTeamData(0)->GetValidNum(), 2);

    // Someone outside the team can be named as leader. The lookup then has nobody to return and
    // gives null.
    TellNotice(0, 300, PDTeamNoticeSC::NewLeader);
    EXPECT_EQ(teams.GetTeamData(0)->GetLeader(), nullptr);
    EXPECT_EQ(TellTeam(2, {Own}), "");
}

TEST_F(TeamLogicTest, NewsOfMembers) {
    PDTeamMapUpdate map;
    map.TeamType = 0;
    map.MapID = 1001;
    map.TeamKey = {TEAM_KEY::PvpMap, 1001};
    EXPECT_EQ(session.Tell(map), "TeamInfoUpdate(0)") << "even without a team";
    EXPECT_EQ(teams.GetTeamData(0)->MapID, 1001);
    map.TeamType = 2;
    EXPECT_EQ(session.Tell(map), "");

    TellTeam(0, {Own});
    TellTeam(1, {Own});
    PDTeamAddMemberSC added;
    added.TeamType = 0;
    added.Member = Member(200);
    // Place 3 stretches a list of one to four, with places 1 and 2 free. Index 5 is refused, as is
    // type 2 even with a good index.
    added.Index = 3;
    EXPECT_EQ(session.Tell(added), "TeamInfoUpdate(0)");
    EXPECT_EQ(teams.GetTeamData(0)->MemberList.GetSize(), 4);
    EXPECT_EQ(session.Get<BaseLogic>().GetCharNameByGUID(200), "Player200");
    added.Index = 5;
    EXPECT_EQ(session.Tell(added), "");
    added.TeamType = 2;
    added.Index = 0;
    EXPECT_EQ(session.Tell(added), "");
    EXPECT_EQ(teams.FindTeamByMemberID(200), teams.GetTeamData(0));
    EXPECT_EQ(teams.FindTeamByMemberID(INVALID_ID), nullptr) << "free places have that id";
    EXPECT_TRUE(teams.IsFriend(200));

    PDTeamMemberFreshSceneID scene;
    scene.CharGUID = Own;
    // The map is the low part of the scene id: 0x50007 gives map 7. The player is in both teams,
    // so both are updated and announced, whereas 200 is in one.
    scene.SceneID = 0x50007;
    scene.ObjID = 9;
    EXPECT_EQ(session.Tell(scene), "TeamInfoUpdate(0) TeamInfoUpdate(1)");
    PDTeamMemberFreshLevel level;
    level.CharGUID = 200;
    level.Level = 50;
    EXPECT_EQ(session.Tell(level), "TeamInfoUpdate(0)");
    PDTeamUpdateRealTimeInfo numbers;
    numbers.CharGUID = 200;
    numbers.RealInfo.HP = 77;
    EXPECT_EQ(session.Tell(numbers), "OnUpdateTeamRealInfo()");
    EXPECT_EQ(teams.GetTeamMemberInfo(1, Own)->GetMapID(), 7);
    EXPECT_EQ(teams.GetTeamMemberInfo(0, 200)->CharLevel, 50);
    EXPECT_EQ(teams.GetTeamMemberInfo(0, 200)->RealInfo.HP, 77);

    // A search by INVALID_ID could match places 1 and 2, which are free, so scene and level news
    // must ignore it. The call for real-time numbers comes whether or not a member was found.
    scene.CharGUID = level.CharGUID = numbers.CharGUID = INVALID_ID; // as of the free places
    EXPECT_EQ(session.Tell(scene) + session.Tell(level), "");
    EXPECT_EQ(session.Tell(numbers), "OnUpdateTeamRealInfo()");
    EXPECT_EQ(session.Tell(PDTeamMultiCopyListInfo()), "TeamMultiCopySceneList()");
    EXPECT_EQ(session.Tell(PDTeamFightMessage()), "TeamFightMessage()");
    EXPECT_EQ(session.Tell(PDMemberDetail()), "");

    session.Client().Stop();
    EXPECT_FALSE(teams.HaveTeam(0) || teams.HaveTeam(1));
}

TEST_F(TeamLogicTest, RequestsNameATeamOfTheirType) {
    // None of these needs a team on the client: they go out although the player has none. The type
    // is the first byte where there is one, and 200 appears as C8.
    teams.TeamJoin_Request(77);
    teams.TeamKick_Request(0, 200);
    teams.TeamLeave_Request(1);
    teams.TeamEnterScene_Request(0);
    teams.InviteChat_Request(1);
    EXPECT_EQ(session.Sent(), "627:4D00000000000000 636:00C800000000000000 637:01 641:00 658:01");
    // An invalid id or a type other than 0 and 1 stops each request before it is sent.
    teams.TeamJoin_Request(INVALID_ID);
    teams.TeamKick_Request(0, INVALID_ID);
    teams.TeamKick_Request(2, 200);
    teams.TeamLeave_Request(2);
    teams.TeamEnterScene_Request(255);
    teams.InviteChat_Request(2);
    EXPECT_EQ(session.Sent(), "");
}

TEST_F(TeamLogicTest, MembersAgreeToFollowTheLeader) {
    EXPECT_EQ(TellCommand(3, {0}), "OnTeamFollow(0)") << "nobody leads";
    // In the team 200 leads, in the group the player does. That is why the same command is
    // announced for type 0 and swallowed for type 1.
    TellTeam(0, {200, Own});
    TellTeam(1, {Own, 200});
    EXPECT_EQ(TellCommand(3, {0}), "OnTeamFollow(0)");
    EXPECT_EQ(TellCommand(3, {1}), "") << "the player's own call";
    EXPECT_EQ(TellCommand(3, {2}), "");

    const auto follows = [&] { return teams.GetTeamMemberInfo(0, 200)->MemberState[MemberInfo::AgreedToFollow]; };
    EXPECT_EQ(TellCommand(6, {0, 200, 1}), "OnTeamAgreeFollow(0,200,true)");
    EXPECT_TRUE(follows());
    // Just the value 1 means agreement; 2 takes it back like a refusal.
    EXPECT_EQ(TellCommand(6, {0, 200, 2}), "OnTeamAgreeFollow(0,200,false)");
    EXPECT_FALSE(follows());
    // Not a member, no such type, and the id that free places have: each is dropped without a
    // call.
    EXPECT_EQ(TellCommand(6, {0, 300, 1}) + TellCommand(6, {9, 200, 1}) + TellCommand(6, {0, -1, 1}), "");

    // Leaves a text and an argument behind in a command, to show that the two requests below carry
    // their own arguments and an empty text.
    session.Get<BaseLogic>().ReCharName_Request("Bob", true); // whose text and arguments go nowhere else
    session.Sent();
    teams.TeamFollow_Request(1);
    teams.AgreeTeamFollow(0, true);
    // The first has command 36 and one argument, the type. The second has command 35 and two, the
    // type and then 1 for agreement.
    EXPECT_EQ(session.Sent(), "815:3601010000000000000000 815:35020000000000000000010000000000000000");
}

TEST_F(TeamLogicTest, AMemberAsksThePlayerToComeOver) {
    EXPECT_EQ(TellCommand(2, {0, 200}), "") << "no team";
    TellTeam(0, {Own, 200});
    EXPECT_EQ(TellCommand(2, {0, -1}) + TellCommand(2, {}), "");
    // There is nothing to answer yet, so nothing may be sent.
    teams.RecruitRetTeleport_Request(0, false);
    EXPECT_EQ(session.Sent(), "");

    // A request is kept even from 300, who is not in the team, and the one from 200 then takes its
    // place. It also survives the team being sent whole again.
    EXPECT_EQ(TellCommand(2, {0, 300}), "OnRecruitReqTeleport()");
    EXPECT_EQ(TellCommand(2, {0, 200}), "OnRecruitReqTeleport()");
    TellTeam(0, {Own, 200});
    EXPECT_EQ(teams.GetTeam(0)->GetReqTeleport().CharGUID, 200u);
    // The first refusal goes to 200 and uses up the request, so the second sends nothing.
    teams.RecruitRetTeleport_Request(0, false);
    teams.RecruitRetTeleport_Request(0, false);
    EXPECT_EQ(session.Sent(), "815:0301C80000000000000000");

    TellCommand(2, {0, 200});
    // The request belongs to type 0, so an answer for type 1 leaves it waiting. Accepting sends
    // the message for entering the scene, not a reply to 200.
    teams.RecruitRetTeleport_Request(1, true);
    teams.RecruitRetTeleport_Request(0, true);
    EXPECT_EQ(session.Sent(), "641:00");
    EXPECT_FALSE(teams.GetTeam(0)->GetReqTeleport().IsValid());
}

// Recruiting and matching.

TEST_F(TeamLogicTest, NoticesComeInPieces) {
    StringChecker::Instance().AddRule(CHK_CHAT_CONT, "gold");
    const TEAM_KEY key(TEAM_KEY::Free, 0);
    PDRecruitListResult piece;
    piece.TeamKey = key;
    piece.LastUpdateTime = 0x1234;
    // SendStatus orders the pieces: 0 starts a new list, 1 adds, 2 adds the last and notifies. The
    // pieces are told without a notification until then.
    const auto tell = [&](uint8_t status, std::initializer_list<const char*> enounces) {
        piece.SendStatus = status;
        piece.RecruitInfoList.CleanUp();
        PDRecruitInfo recruit;
        for (const char* enounce : enounces) {
            recruit.Info.OwnerInfo.TeamID = 7;
            recruit.Info.Attrib.Enounce.SetString(enounce);
            piece.RecruitInfoList.Update(piece.RecruitInfoList.GetSize(), recruit);
        }
        return session.Tell(piece);
    };
    const auto enounces = [&] {
        std::string text;
        for (const auto& recruit : teams.GetRecruitList(key)->RecruitList)
            text += recruit->Info.Attrib.Enounce.GetString() + "|";
        return text;
    };
    const auto asked = [&](bool is_force = false) {
        // The message holds the key in four bytes and then the time of the list already held, in
        // four more. A time of 0 asks for everything.
        teams.QueryRecruitList_Request(key, is_force);
        return session.Sent();
    };

    EXPECT_EQ(teams.GetRecruitList(key), nullptr);
    EXPECT_EQ(asked(), "654:0200000000000000");
    EXPECT_EQ(tell(0, {"cheap GOLD", "<b>{0}"}), "");
    // A copy of the handle, not a reference. It has to keep the entry readable after a new list
    // replaces the old one.
    const auto kept = teams.GetRecruitList(key)->RecruitList[0]; // by a script
    EXPECT_EQ(asked(), "654:0200000000000000") << "the rest is missing";
    EXPECT_EQ(tell(1, {"b"}), "");
    EXPECT_EQ(tell(2, {"c"}), "RecruitListUpdate()");
    EXPECT_EQ(enounces(), "cheap ****|<b>{0}|b|c|");
    // The time 0x1234 came with every piece but may be used just after the last one, or the server
    // could leave out what is still missing. It goes out as 34 12 00 00, and force puts 0 in its
    // place.
    EXPECT_EQ(asked(), "654:0200000034120000");
    EXPECT_EQ(asked(true), "654:0200000000000000");

    tell(0, {"d"});
    EXPECT_EQ(enounces(), "d|");
    EXPECT_EQ(kept->Info.Attrib.Enounce.GetString(), "cheap ****");
    session.Client().Stop();
    EXPECT_EQ(teams.GetRecruitList(key), nullptr);
}

TEST_F(TeamLogicTest, AKeyLeadsToAMap) {
    // Type 0 takes two steps: Carnival row 12 gives transmission 5, whose row gives map 1005. Row
    // 13 points to transmission 9, which does not exist, row 14 names none, and 15 has no row, so
    // these give 0xFFFF. For type 1 the number in the key is itself the map.
    tables.Add("Transmission", "INT INT\nID MapID\n5 1005");
    tables.Add("Carnival", R"(
        INT SET            SET
        ID  TransmissionID Option
        12  5              [匹配类型]=1
        13  9              [匹配类型]=3
        14  -              -)");
    const std::pair<TEAM_KEY, uint16_t> maps[] = {
        {{0, 12}, 1005},   {{0, 13}, 0xFFFF},   {{0, 14}, 0xFFFF}, {{0, 15}, 0xFFFF},
        {{1, 1001}, 1001}, {{2, 1001}, 0xFFFF}, {{3, 1}, 0xFFFF},  {{}, 0xFFFF},
    };
    for (const auto& [key, map] : maps) EXPECT_EQ(teams.GetRecruitMapID(key), map) << key.ToString();

    // Of these five just 12 is sent, as its option has the value 1. Row 13 has 3, row 14 has no
    // option, and -1 and 15 have no row.
    for (const int carnival : {-1, 12, 13, 14, 15}) teams.TeamMatchJoinCarnival_Request(carnival);
    teams.TeamMatchQuit_Request();
    EXPECT_EQ(session.Sent(), "646:0100000C00 647");
}

TEST_F(TeamLogicTest, IsMatchedWhileTheServerSaysSo) {
    const TEAM_KEY key(TEAM_KEY::PvpMap, 1001);
    teams.AutoMatchRecruit_Request({});
    EXPECT_EQ(session.Sent(), "");
    // The key is followed by 01 to start or 00 to cancel, and a 651 goes out right after. The map
    // 1001 is 0x03E9, sent as E9 03. An empty key cannot start anything.
    teams.AutoMatchRecruit_Request(key);
    EXPECT_EQ(session.Sent(), "657:0100E90301 651");
    // Asking is not being matched: the flag turns when the server sends a matcher with a valid
    // key.
    EXPECT_FALSE(teams.IsAutoMatch());

    PDAutoMatcher matcher;
    matcher.TeamKey = key;
    EXPECT_EQ(session.Tell(matcher), "RecruitAutoMatchingUpdate()");
    EXPECT_TRUE(teams.IsAutoMatch());
    teams.CancelAutoMatchRecruit_Request();
    EXPECT_EQ(session.Sent(), "657:0100E90300 651");
    // A matcher without a key ends the matching. Cancelling still sends a message then, with FF in
    // all four bytes of the key.
    session.Tell(PDAutoMatcher());
    teams.CancelAutoMatchRecruit_Request();
    EXPECT_EQ(session.Sent(), "657:FFFFFFFF00 651");

    RecruitAttrib attrib;
    attrib.Aim = 4;
    teams.OpenRecruit_Request(attrib);
    EXPECT_EQ(session.Receive<PDOpenRecruit>().Attrib.Aim, 4);
    teams.AskJoinRecruit_Request(77);
    EXPECT_EQ(session.Sent(), "656:4D00000000000000");
}

// Invitations and applications.

TEST_F(TeamLogicTest, AnswersInvitations) {
    // An invitation with a team id goes to the invite list, one without goes to the combine list.
    // A repeated one replaces the old.
    const auto tell = [&](uint64_t char_guid, uint64_t team_id, uint8_t team_type, uint16_t level = 1) {
        PDTeamInviteSC message;
        message.InviteInfo.SrcGUID = char_guid;
        message.InviteInfo.SrcLevel = level;
        message.InviteInfo.TeamID = team_id;
        message.InviteInfo.TeamType = team_type;
        return session.Tell(message);
    };
    EXPECT_EQ(tell(200, 77, 0), "TeamInviteSC()");
    EXPECT_EQ(tell(300, 77, 0, 40), "TeamInviteSC()");
    tell(300, 78, 0);
    tell(200, INVALID_ID, 0);
    tell(200, INVALID_ID, 1);
    tell(200, INVALID_ID, 1, 50);
    // Six messages leave two entries in each list: teams 77 and 78, and sender 200 with types 0
    // and 1. The later levels 40 and 50 show which copy was kept.
    EXPECT_EQ(teams.GetInviteList().size(), 2u);
    EXPECT_EQ(teams.FindInvite(77)->SrcLevel, 40);
    EXPECT_EQ(teams.GetCombineList().size(), 2u);
    EXPECT_EQ(teams.FindCombine(200, 1)->SrcLevel, 50);

    // The same character finds them when he comes again.
    session.Client().Stop();
    session.EnterScene();
    EXPECT_EQ(teams.GetInviteList().size(), 2u);

    const auto told = [&] { return session.graphics.Take() + " " + session.Sent(); };
    teams.TeamInviteReturn_Request(77, true);
    EXPECT_EQ(told(), "TeamInviteDelete() 626:4D0000000000000001FFFFFFFFFFFFFFFFFFFFFFFFFF");
    // A second answer for the same team is sent and announced just like the first.
    teams.TeamInviteReturn_Request(77, false);
    EXPECT_EQ(told(), "TeamInviteDelete() 626:4D0000000000000000FFFFFFFFFFFFFFFFFFFFFFFFFF");
    // With no team to name, the first eight bytes are FF and the sender, type and key identify the
    // offer. An answer to an invitation does the reverse and leaves those fields at FF.
    teams.TeamCombineReturn_Request(200, 1, true, {TEAM_KEY::Free, 0});
    EXPECT_EQ(told(), "TeamInviteDelete() 626:FFFFFFFFFFFFFFFF01C8000000000000000102000000");
    teams.TeamInviteReturn_Request(INVALID_ID, true);
    teams.TeamCombineReturn_Request(INVALID_ID, 1, true, {});
    teams.TeamCombineReturn_Request(200, 2, true, {});
    EXPECT_EQ(told(), " ");
    // The server can withdraw an invitation by its team id. Type 1 of the combine list was
    // answered above, so type 0 remains.
    EXPECT_EQ(TellCommand(PDWorldClientToClientSC::TeamInviteDelete, {78}), "TeamInviteDelete()");
    EXPECT_TRUE(teams.GetInviteList().empty());
    ASSERT_EQ(teams.GetCombineList().size(), 1u);
    EXPECT_EQ(teams.GetCombineList()[0]->TeamType, 0);
}

TEST_F(TeamLogicTest, InvitesIntoTheTeamOrToFormOne) {
    const TEAM_KEY key(TEAM_KEY::Free, 0);
    // Without a team the message carries the type and the key of the one to be formed. Once team
    // 77 exists, its id is sent and type and key stay at FF.
    teams.ComInvite_Request(200, 0, key);
    EXPECT_EQ(session.Sent(), "622:C800000000000000FFFFFFFFFFFFFFFF0002000000");
    TellTeam(0, {Own});
    teams.ComInvite_Request(200, 0, key);
    EXPECT_EQ(session.Sent(), "622:C8000000000000004D00000000000000FFFFFFFFFF");
    teams.TeamInvite_Request(INVALID_ID, 77);
    EXPECT_EQ(session.Sent(), "622:FFFFFFFFFFFFFFFF4D00000000000000FFFFFFFFFF") << "the server answers that";
    teams.TeamInvite_Request(200, INVALID_ID);
    teams.ComInvite_Request(INVALID_ID, 1, key);
    teams.ComInvite_Request(200, 2, key);
    EXPECT_EQ(session.Sent(), "");
}

TEST_F(TeamLogicTest, AnswersApplications) {
    const auto applicants = [&] {
        std::string text;
        for (const auto& info : teams.GetJoinList())
            text += std::to_string(info->SrcGUID) + ":" + std::to_string(info->SrcLevel) + " ";
        return text;
    };
    const auto info = [](uint64_t char_guid, uint16_t level) {
        PDJoinInfo info;
        info.SrcGUID = char_guid;
        info.SrcLevel = level;
        return info;
    };
    const auto tell = [&](uint64_t char_guid, uint16_t level) {
        PDTeamJoinSC message;
        message.Info = info(char_guid, level);
        return session.Tell(message);
    };
    const auto remove = [&](uint8_t opt, uint64_t char_guid) {
        PDApplyOpt message;
        message.Opt = opt;
        message.CharGUID = char_guid;
        return session.Tell(message);
    };
    EXPECT_EQ(tell(200, 10), "OnJoinTeam() TeamJoinUpdate()");
    tell(300, 20);
    // A repeated application updates the entry where it stands, so 200 stays ahead of 300 with its
    // new level.
    EXPECT_EQ(tell(200, 11), "OnJoinTeam() TeamJoinUpdate()");
    EXPECT_EQ(tell(INVALID_ID, 11), "");
    EXPECT_EQ(applicants(), "200:11 300:20 ");

    PDApplyListResult list;
    // The level less one serves as the index. Levels 1 and 2 belong to 200 and level 3 to 300, so
    // the list holds 200 twice, and it replaces the old one as it is.
    for (const uint16_t level : {1, 2, 3}) list.ApplyList.Update(level - 1, info(level == 3 ? 300 : 200, level));
    EXPECT_EQ(session.Tell(list), "TeamJoinUpdate()");
    EXPECT_EQ(applicants(), "200:1 200:2 300:3 ");
    // Removes the first entry of 200, level 1, and leaves the second. An invalid GUID sends and
    // removes nothing.
    teams.TeamJoinReturn_Request(200, 77, true);
    teams.TeamJoinReturn_Request(INVALID_ID, 77, true);
    EXPECT_EQ(session.Sent(), "629:4D00000000000000C80000000000000001");
    EXPECT_EQ(session.graphics.Take(), "TeamJoinUpdate()");
    EXPECT_EQ(applicants(), "200:2 300:3 ") << "one application, one answer";

    // Opt 1 removes one applicant by GUID and is silent if there is none. Opt 2 does nothing. Opt
    // 0 empties the list, whatever GUID comes with it.
    EXPECT_EQ(remove(1, 400) + remove(2, 200), "");
    EXPECT_EQ(remove(1, 200), "TeamJoinUpdate()");
    EXPECT_EQ(applicants(), "300:3 ");
    EXPECT_EQ(remove(0, 400), "TeamJoinUpdate()");
    EXPECT_EQ(applicants(), "");
}

TEST_F(TeamLogicTest, AcceptsByItselfAsTheServerSays) {
    // The first byte is 00 for joining and 01 for invitations, the second is the wish. Joining
    // stays on below although off was asked for, because the server has not confirmed it.
    teams.SetAutoJoin_Request(false);
    teams.SetAutoInvite_Request(true);
    EXPECT_EQ(session.Sent(), "659:0000 659:0101");
    EXPECT_TRUE(teams.IsAutoJoin() && teams.IsAutoInvite());

    PDAutoAcceptResult result;
    // Type 0 switches joining off. Type 2 is neither setting: it is announced, but both flags keep
    // their values.
    for (const uint8_t type : {0, 2}) {
        result.AutoType = type;
        EXPECT_EQ(session.Tell(result), "OnAutoAcceptUpdate()");
        EXPECT_FALSE(teams.IsAutoJoin());
        EXPECT_TRUE(teams.IsAutoInvite());
    }
    // Entering the first scene turns joining on again without waiting for an answer, and sends a
    // 651.
    session.Player().GetEventBox().DoEvent(MainPlayerEvent::EnterSceneFirst);
    EXPECT_TRUE(teams.IsAutoJoin());
    EXPECT_NE((" " + session.Sent() + " ").find(" 651 "), std::string::npos);
}
