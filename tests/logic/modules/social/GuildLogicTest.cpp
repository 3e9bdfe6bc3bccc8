/*
 * Drives the guild module with server messages and checks the notifications, the requests sent and
 * the guild data it keeps. Tell sends a numbered guild command, TellGuild the whole guild, and
 * TellStatus and TellMember news of one member; Members then prints the list next to the stored
 * count. The player has GUID 1, so commands that name 1 concern the player. Tests build on their
 * own earlier steps, and reading Sent or Take empties it for the next check.
 */
#include "logic/modules/social/GuildLogic.h"

#include "logic/config/StringChecker.h"
#include "logic/protocol/player/PlayerMessages.h"
#include "support/logic/LogicSession.h"

using namespace ClientLogic;

struct GuildLogicTest : testing::Test {
    // The order of these three matters: logic is fetched from session, and guild is a reference
    // into logic, so each must be initialised after the one it uses.
    LogicSession session;
    GuildLogic& logic = session.Get<GuildLogic>();
    const DGuild& guild = logic.GetGuild();

    GuildLogicTest() { session.EnterScene(); }

    static GUILD_MEMBER Member(uint64_t char_guid, uint8_t position = 4) {
        GUILD_MEMBER member;
        member.CharGUID = char_guid;
        member.Position = position;
        member.CharName.SetString("Player" + std::to_string(char_guid));
        return member;
    }
    /// The player leads, 2 to 5 are members; 3 is an officer.
    std::string TellGuild() {
        PDGuildInfo info;
        info.Data.GuildID = 9;
        info.Data.Leader = 1;
        info.Data.Manager2 = 3;
        info.Data.MemberNum = 5;
        // Positions must agree with the leader and officer fields above: 0 for GUID 1, 3 for GUID
        // 3 and 4 for the others. Removing an officer is checked against both.
        for (uint64_t guid = 1; guid <= 5; ++guid)
            info.Data.MemberList.Add(Member(guid, guid == 1 ? 0 : guid == 3 ? 3 : 4));
        return session.Tell(info);
    }
    std::string Tell(uint8_t cmd, std::initializer_list<int64_t> args = {}, const std::string& text = "") {
        PDGuildCmd_Client message;
        message.Cmd = cmd;
        // Setting the element at the current size appends it, so the arguments keep the order in
        // which a test lists them.
        for (const int64_t arg : args) message.Args.Set(message.Args.GetSize(), arg);
        message.StrArg.SetString(text);
        return session.Tell(message);
    }
    std::string TellStatus(uint64_t char_guid, uint32_t scene_id) {
        PDGuildMemberStatus status;
        status.CharGUID = char_guid;
        status.SceneID = scene_id;
        status.LastLogoutTime = 77;
        return session.Tell(status);
    }
    std::string TellMember(const GUILD_MEMBER& member) {
        PDGuildNewMember message;
        message.Data = member;
        return session.Tell(message);
    }
    /// The GUIDs in their places, with how many are said to be there.
    std::string Members() const {
        std::string text;
        // The stored count is a field of its own and need not equal the size of the list, hence
        // both are printed. A free place shows as a dash.
        for (const GUILD_MEMBER& member : guild.MemberList)
            text += member.IsValid() ? std::to_string(member.CharGUID) + " " : "- ";
        return text + "/ " + std::to_string(guild.MemberNum);
    }
    int32_t PlayerPosition() {
        return session.Player().GetPlayerDetail().Detail.ExtProp[PlayerPropertyType::GUILD_POS];
    }
};

TEST_F(GuildLogicTest, FetchesTheGuild) {
    session.Player().GetEventBox().DoEvent(MainPlayerEvent::EnterSceneFirst);
    // The spaces make the search match whole messages, next to each other and in this order. The
    // leading one also requires some other message before them.
    EXPECT_NE((session.Sent() + " ").find(" 798:010000 818:0200 "), std::string::npos);

    session.graphics.Take();
    StringChecker::Instance().AddRule(CHK_CHAT_CONT, "fool");
    PDGuildInfo info;
    info.Data.GuildID = 9;
    info.Data.Bulletin.SetString("no fool here");
    info.Data.RecruitData.Bulletin.SetString("Fools welcome");
    info.Data.MemberList.Add(Member(2));
    // An empty place between two members must not stop the names behind it from being learned,
    // which the lookup of 3 below checks.
    info.Data.MemberList.Add({});
    info.Data.MemberList.Add(Member(3));
    // Having a scene is what makes a member count as online, so of the two members just the first
    // does.
    info.Data.MemberList[0].SceneID = 1;
    EXPECT_EQ(session.Tell(info), "OnGuildInfo()");
    // Masking puts one star for each matched letter and ignores case: "Fools" becomes "****s".
    // Both bulletins of the guild go through it, and so does a later change of the bulletin.
    EXPECT_EQ(guild.Bulletin.GetString(), "no **** here");
    EXPECT_EQ(guild.RecruitData.Bulletin.GetString(), "****s welcome");
    EXPECT_EQ(session.Get<BaseLogic>().GetCharNameByGUID(3), "Player3");
    EXPECT_EQ(logic.GetOnlineMemberNum(), 1);

    PDChangeBulletinResult bulletin;
    bulletin.Bulletin.SetString("fool");
    EXPECT_EQ(session.Tell(bulletin), "OnGuildChangeBulletin()");
    EXPECT_EQ(guild.Bulletin.GetString(), "****");

    PDPlayerGuild skills;
    skills.GuildBox.PropLevelList.Add(6);
    EXPECT_EQ(session.Tell(skills), "");
    // Type 22 reports one skill: Val is its index and Val2 its new level. The list held one entry,
    // so it has to grow to take index 1 while the 6 at index 0 stays.
    PDPlayerToClientSC notice;
    notice.Type = 22;
    notice.Val = 1;
    notice.Val2 = 7;
    EXPECT_EQ(session.Tell(notice), "OnGuildSkillPropLevelUp(1,7)");
    EXPECT_EQ(logic.GetPlayerGuildBox().PropLevelList[0], 6);
    EXPECT_EQ(logic.GetPlayerGuildBox().PropLevelList[1], 7);

    session.Client().Stop();
    EXPECT_FALSE(guild.IsValid());
    EXPECT_EQ(logic.GetOnlineMemberNum(), 0);
    EXPECT_EQ(logic.GetPlayerGuildBox().PropLevelList[0], INVALID_ID);
}

TEST_F(GuildLogicTest, ThePlayerFindsAGuild) {
    PDGuildRecentApply applied;
    // Nineteen applications leave room for one more. Guild 20 takes the last place; guild 21 is
    // announced too, but the list stays at 20 and still ends with 20.
    for (int64_t id = 1; id <= 19; ++id) applied.ApplyList.Add(id);
    session.Tell(applied);
    EXPECT_EQ(Tell(2, {20}, "Wolves"), "OnGuildApplyJoinSuccess(20,Wolves)");
    EXPECT_EQ(Tell(2, {21}, "Foxes"), "OnGuildApplyJoinSuccess(21,Foxes)");
    EXPECT_EQ(logic.GetRecentApplyList().GetSize(), 20);
    EXPECT_EQ(logic.GetRecentApplyList()[19], 20);
    EXPECT_EQ(Tell(17, {7, 9}, "Wolves"), "OnInviteMember(7,9,Wolves)");

    // Drops whatever was sent so far, so that the next check sees the request caused by joining
    // alone.
    session.Sent();
    // Joining sets the id and position 4 at once, empties the list of applications, and asks the
    // server for the rest of the guild.
    EXPECT_EQ(Tell(3, {9}, "Wolves"), "OnGuildJoinSuccess(9,Wolves)");
    EXPECT_EQ(session.Sent(), "798:010000");
    EXPECT_EQ(guild.GuildID, 9);
    EXPECT_EQ(PlayerPosition(), 4);
    EXPECT_EQ(logic.GetRecentApplyList().GetSize(), 0);
}

TEST_F(GuildLogicTest, ThePlayerFoundsAGuild) {
    PlayerDetail& detail = session.Player().GetPlayerDetail().Detail;
    // The founder's entry is built on the client from the player's own details, so these values
    // must be in place before the command arrives.
    detail.BaseProp[PropertyType::FIGHTING] = 5000;
    detail.ExtProp[PlayerPropertyType::LOGOUT_TIME_T] = 33;
    // An id of 2^40 does not fit in 32 bits and would come back as 0 if it were cut down on the
    // way.
    EXPECT_EQ(Tell(1, {1LL << 40, 3}, "Wolves"), "OnGuildCreate(1099511627776,Wolves)");
    EXPECT_EQ(guild.GuildID, 1LL << 40);
    EXPECT_EQ(guild.Banner, 3);
    EXPECT_EQ(guild.GuildName.GetString(), "Wolves");
    EXPECT_EQ(guild.Leader, 1u);
    EXPECT_EQ(guild.CreateTime, 1'700'000'000u);
    EXPECT_EQ(guild.TotalFighting, 5000);
    EXPECT_EQ(Members(), "1 / 1");
    const GUILD_MEMBER& founder = guild.MemberList[0];
    EXPECT_EQ(founder.Position, 0);
    EXPECT_EQ(founder.CharName.GetString(), "Player1");
    EXPECT_EQ(founder.SceneID, 1u);
    EXPECT_EQ(founder.LastLogoutTime, 33u);
}

TEST_F(GuildLogicTest, MembersComeAndGo) {
    EXPECT_EQ(TellGuild(), "OnGuildInfo()");
    // The last number is the position held before removal, so it has to be read before the entry
    // goes. The officer field that named 3 is cleared as well.
    EXPECT_EQ(Tell(5, {3}, "Player3"), "OnGuildKickMember(3,Player3,3)");
    EXPECT_EQ(guild.Manager2, INVALID_ID);
    EXPECT_EQ(Members(), "1 2 4 5 / 4");
    EXPECT_EQ(Tell(6, {2}, "Player2"), "OnGuildLeave(2,Player2,4)");
    // A second leave of the same member is still announced, with position 4, but must not lower
    // the count again: five members less 3 and 2 make three.
    EXPECT_EQ(Tell(6, {2}, "Player2"), "OnGuildLeave(2,Player2,4)");
    // With no arguments the GUID reads as INVALID_ID, which prints as 2^64 - 1. Nobody is removed.
    EXPECT_EQ(Tell(6), "OnGuildLeave(18446744073709551615,,4)");
    EXPECT_EQ(Members(), "1 4 5 / 3");

    EXPECT_EQ(TellMember(Member(6)), "OnGuildNewMember()");
    // News of a GUID already in the list replaces that entry silently. The count stays, but the
    // name known to BaseLogic changes.
    GUILD_MEMBER renamed = Member(4);
    renamed.CharName.SetString("Fox");
    EXPECT_EQ(TellMember(renamed), "");
    EXPECT_EQ(session.Get<BaseLogic>().GetCharNameByGUID(4), "Fox");
    EXPECT_EQ(TellMember({}), "") << "nobody";
    EXPECT_EQ(Members(), "1 4 5 6 / 4");

    EXPECT_EQ(TellStatus(6, 3), "OnGuildMemberOnline()");
    EXPECT_EQ(logic.GetOnlineMemberNum(), 1);
    // An invalid scene means offline. That is when the logout time of 77 counts, and member 2, who
    // has left, causes no call at all.
    EXPECT_EQ(TellStatus(6, INVALID_ID), "OnGuildMemberOffline()");
    EXPECT_EQ(guild.GetMember(6)->LastLogoutTime, 77u);
    EXPECT_EQ(TellStatus(2, 3), "");

    // Position 0 makes member 6 the leader, and any move away from it, here to 200, leaves the
    // guild without one. The last number in the call is the old position, 4 and then 0.
    EXPECT_EQ(Tell(7, {6, 0}), "OnGuildChangePosition(3,4)");
    EXPECT_EQ(guild.Leader, 6u);
    EXPECT_EQ(Tell(7, {6, 200}), "OnGuildChangePosition(3,0)");
    EXPECT_EQ(guild.Leader, INVALID_ID);

    // Puts something into both the list of applications and the list of applicants, so that the
    // checks at the end can show them emptied.
    Tell(2, {20});
    PDGuildApplicantList applicants;
    applicants.List.Add({});
    EXPECT_EQ(session.Tell(applicants), "OnGuildRecvApplicantList()");
    EXPECT_EQ(logic.GetGuildApplicantList().List.GetSize(), 1);
    // The player is the one kicked, so the whole guild is dropped rather than one entry, and the
    // player's own position becomes -1.
    EXPECT_EQ(Tell(5, {1}, "Player1"), "OnGuildKickMember(1,Player1,0)");
    EXPECT_EQ(PlayerPosition(), -1);
    EXPECT_FALSE(guild.IsValid());
    EXPECT_EQ(Members(), "/ 0");
    EXPECT_EQ(logic.GetRecentApplyList().GetSize(), 0);
    EXPECT_EQ(logic.GetGuildApplicantList().List.GetSize(), 0);
}

TEST_F(GuildLogicTest, AFullGuildCountsOnlyWhomItHolds) {
    PDGuildInfo info;
    info.Data.MemberNum = 200;
    // Fills the list to its limit of 200. A further newcomer is announced and the name is
    // remembered, but neither the list nor the count may grow.
    for (uint64_t guid = 1; guid <= 200; ++guid) info.Data.MemberList.Add(Member(guid));
    session.Tell(info);
    EXPECT_EQ(TellMember(Member(201)), "OnGuildNewMember()");
    EXPECT_EQ(guild.MemberNum, 200);
    EXPECT_EQ(guild.GetMember(201), nullptr);
    EXPECT_EQ(session.Get<BaseLogic>().GetCharNameByGUID(201), "Player201");
}

TEST_F(GuildLogicTest, FollowsTheCommandsOfTheServer) {
    TellGuild();
    // The rows run in order on one guild, and the checks below read what they add up to:
    // contributions of 30 and 10 leave 40. Commands 0 and 28 have no effect. Missing arguments
    // read as -1, and member 99 does not exist, so news of 99 is silent. The level 65536 + 60 is
    // stored as 60, without the bits above the low 16.
    const struct {
        const char* told;
        uint8_t cmd;
        std::initializer_list<int64_t> args;
        const char* text = "";
    } cases[] = {
        {"", 0, {1}},
        {"", 28, {1}},
        {"OnUpdateMaterial(2,500)", 4, {2, 500}},
        {"OnUpdateMaterial(3,500)", 4, {3, 500}},
        {"OnUpdateMaterial(-1,-1)", 4, {}},
        {"", 8, {50, 9000, 2}, "Come"},
        {"", 10, {2, 4}},
        {"", 10, {99, 4}},
        {"", 11, {70000}},
        {"OnGuildMemberUpdate(2)", 12, {2, 65536 + 60, 800}},
        {"", 12, {99, 60, 800}},
        {"OnGuildNameChange()", 13, {5}, "Bears"},
        {"OnGuildMemberUpdatePoint(2)", 14, {2, 30}},
        {"OnGuildMemberUpdatePoint(2)", 14, {2, 10}},
        {"", 14, {99, 30}},
        {"OnGuildBuildLevelUp(3,8)", 18, {3, 8}},
        {"OnGuildBuildLevelUp(260,8)", 18, {260, 8}},
        {"OnGuildPublishPendRedPacketSuccess(6)", 19, {6}},
        {"OnGuildGrabRedPacketSuccess(6)", 20, {6, 2}},
        {"OnGuildEditRedPacketSuccess(6,12)", 21, {6, 12}},
        {"OnGuildSubjectBegin()", 25, {}},
        {"OnGuildSubjectAnswerSuceess(2,11,Yes)", 22, {2, 11, 3, 450}, "Yes"},
        {"OnGuildSubjectUpdateSubject(12)", 23, {12}},
        {"GuildNotifyJoinCarnival(1004)", 26, {1004}},
        {"OnDieGuildHelp(2,7,1001,99,1,5,30)", 27, {2, 7, 1001, 99, 1, 5, 30}},
    };
    // The plus sign turns the byte into an int, so a failure prints the command as a number and
    // not as a character.
    for (const auto& [told, cmd, args, text] : cases) EXPECT_EQ(Tell(cmd, args, text), told) << "command " << +cmd;

    EXPECT_EQ(guild.GetMaterialData(2), 500);
    EXPECT_EQ(guild.RecruitData.ToString(), "RecruitType:2PlayerLevel:50PlayerFighting:9000Bulletin:Come");
    EXPECT_EQ(guild.TotalFighting, 70000);
    EXPECT_EQ(guild.GuildName.GetString(), "Bears");
    EXPECT_EQ(guild.GetBuildData(3)->Level, 8);
    EXPECT_EQ(guild.Subject.ToString(), "Score:450,Num:3");
    EXPECT_EQ(guild.GetMember(1)->GrabRedPacketCount, 2);
    // This reference is read again after both resets, so they have to change the entry in place
    // and not rebuild the list.
    const GUILD_MEMBER& member = *guild.GetMember(2);
    EXPECT_EQ(member.SceneID, 4u);
    EXPECT_EQ(member.Level, 60);
    EXPECT_EQ(member.Fighting, 800);

    // The weekly reset clears the week's points and leaves the day's 40. The daily reset then
    // clears those and the count of grabbed red packets, while the total remains 40.
    EXPECT_EQ(Tell(15), "OnGuildWeekReset()");
    EXPECT_EQ(member.WeekContribPoint, 0);
    EXPECT_EQ(member.DailyContribPoint, 40);
    EXPECT_EQ(Tell(16), "OnGuildDailyReset()");
    EXPECT_EQ(member.DailyContribPoint, 0);
    EXPECT_EQ(member.TotalContribPoint, 40);
    EXPECT_EQ(guild.GetMember(1)->GrabRedPacketCount, 0);
    Tell(9);
    EXPECT_EQ(guild.RecruitData.ToString(), "RecruitType:1PlayerLevel:0PlayerFighting:0Bulletin:");

    std::string shown;
    // Reads the subject from within each call. Command 24 must still find 450 and 3 there, and
    // command 25 must have set both to zero before it notifies.
    session.graphics.onCall = [&](const std::string&) { shown += guild.Subject.ToString() + ";"; };
    Tell(24);
    Tell(25);
    EXPECT_EQ(shown, "Score:450,Num:3;Score:0,Num:0;") << "the end shows the result";
}

TEST_F(GuildLogicTest, NamesAndCommandsGoOut) {
    StringChecker::Instance().AddRule(CHK_CHAR_NAME, "fool");
    const std::string refused = "OnServerError(2714,)";
    const std::string seven = "一二三四五六七";
    // service 31, its command, one argument and the name
    const auto sent = [](const char* cmd, const std::string& name) {
        // Numbers go out with the lowest byte first, so the argument 3 fills eight bytes. The name
        // follows a single length byte: the seven characters take 21 bytes in UTF-8, written as
        // 15.
        return "610:FFFFFFFF1F" + std::string(cmd) + "010300000000000000" +
               base::ToHex(std::string(1, static_cast<char>(name.size())) + name, true);
    };
    const struct {
        bool isNew;
        std::string name, told, sent;
    } cases[] = {
        {true, std::string(19, 'a'), "", sent("00", std::string(19, 'a'))},
        {true, std::string(20, 'a'), refused, ""},
        {true, "Fools", refused, ""},
        {true, "", refused, ""},
        {true, seven, refused, ""},
        {false, seven, "", sent("01", seven)},
        {false, "Fools", refused, ""},
    };
    for (const auto& [isNew, name, told, expected] : cases) {
        if (isNew)
            logic.GuildCreate_Request(3, name);
        else
            logic.GuildNamgeChange_Request(3, name);
        EXPECT_EQ(session.graphics.Take(), told) << name;
        EXPECT_EQ(session.Sent(), expected) << name;
    }
    logic.GuildDestroy_Request();
    EXPECT_EQ(session.Sent(), "610:FFFFFFFF20000000") << "nothing is left of the name";

    logic.ChangeBulletin_Request("Hi");
    logic.AnswerSubject_Request("A");
    // Negative numbers are sent in two's complement over eight bytes, so -2 becomes FE followed by
    // seven FF.
    logic.NotifyJoinCarnival_Request(-2);
    logic.DieGuildHelpGoto_Request(5);
    EXPECT_EQ(session.Sent(), "799:024869 798:12000141 798:1301FEFFFFFFFFFFFFFF00 798:1401050000000000000000");
    // Zero shares are not worth a message: the four calls from here on yield three.
    logic.PublishPendRedPacket_Request(3, 0);
    logic.PublishPendRedPacket_Request(3, 5);
    logic.GrabPendRedPacket_Request(4);
    PDGuildCmd_WorldClient command;
    command.Cmd = PDGuildCmd_WorldClient::Leave;
    logic.GuildCmd_Request(command);
    EXPECT_EQ(session.Sent(), "798:0F020300000000000000050000000000000000 798:1001040000000000000000 798:060000");
}

TEST_F(GuildLogicTest, GathersThePagesOfAllGuilds) {
    // NoticeType tells the place of a page: 0 starts a new list, 1 adds to it, 2 adds the last
    // items and notifies. The tick is 50 plus the type, which shows whose tick was kept.
    const auto tell = [&](uint8_t notice, std::initializer_list<int64_t> ids) {
        PDGuildList page;
        page.NoticeType = notice;
        page.LastGetTick = 50 + notice;
        for (const int64_t id : ids) {
            GuildListItem item;
            item.GuildID = id;
            page.GuildList.Add(item);
        }
        return session.Tell(page);
    };
    const auto listed = [&] {
        std::string ids;
        for (const GuildListItem& item : logic.GetGuildList().ClientGuildList)
            ids += std::to_string(item.GuildID) + " ";
        return ids;
    };
    // The items of the opening page are not taken, so guild 1 is missing below. Type 3 is ignored,
    // and guild 5 with it.
    EXPECT_EQ(tell(0, {1}), "");
    EXPECT_EQ(tell(1, {2, 3}), "");
    EXPECT_EQ(tell(1, {4}), "");
    EXPECT_EQ(tell(3, {5}), "");
    EXPECT_EQ(tell(2, {6}), "OnGuildList()");
    EXPECT_EQ(listed(), "2 3 4 6 ");
    EXPECT_EQ(logic.GetGuildList().LastGetTick, 52u);
    // The list of all guilds outlives the session, unlike the player's own guild. After entering
    // again, an opening page leaves it empty with a tick of 0, not the 50 it carries.
    session.Client().Stop();
    EXPECT_EQ(listed(), "2 3 4 6 ");
    session.EnterScene();
    tell(0, {});
    EXPECT_EQ(listed(), "");
    EXPECT_EQ(logic.GetGuildList().LastGetTick, 0u);
}

TEST_F(GuildLogicTest, RedPacketsKeepTheirPlaces) {
    std::string shown; // shares before and after
    const auto tellPend = [&](uint16_t index, uint16_t num) {
        PDGuildCmdPendRedPacketSC message;
        message.Index = index;
        message.RedPacket.CharGUID = 7;
        message.RedPacket.Price = 100;
        message.RedPacket.Num = num;
        shown.clear();
        return session.Tell(message);
    };
    // Each call passes the packet twice, first as it is now and then as it was. Filling a free
    // place gives "10 0", emptying one of 20 gives "0 20".
    session.graphics.Watch<PendRedPacketInfo>([&](const auto& info) { shown += std::to_string(info.Num) + " "; });
    const auto& pending = guild.PendRedPacketList;
    // Index 5 stretches the list to six places, and the five before it stay invalid. The index
    // must keep its meaning, so the packet cannot simply be appended.
    EXPECT_EQ(tellPend(5, 10), "OnGuildPendRedPacketUpdate(5)");
    EXPECT_EQ(shown, "10 0 ");
    EXPECT_EQ(pending.GetSize(), 6);
    EXPECT_FALSE(pending[0].IsValid());
    tellPend(2, 20);
    // Zero shares empty a place. The list keeps six places, because index 5 is still in use behind
    // it.
    tellPend(2, 0);
    EXPECT_EQ(shown, "0 20 ");
    EXPECT_EQ(pending.GetSize(), 6);

    // A script that leaves the guild from within still sees both.
    session.graphics.onCall = [&](const std::string&) { logic.CleanUp(); };
    tellPend(5, 11);
    EXPECT_EQ(shown, "11 10 ");
    EXPECT_EQ(pending.GetSize(), 0);
    // Without this the handler would go on clearing the guild, and the size checks below would
    // find nothing.
    session.graphics.onCall = nullptr;

    // Index 299 is the last one allowed. Once it is emptied no valid packet remains, and the list
    // shrinks from 300 places to none; 300 and 65535 are refused without a call.
    tellPend(299, 5);
    EXPECT_EQ(pending.GetSize(), 300);
    tellPend(299, 0);
    EXPECT_EQ(pending.GetSize(), 0);
    EXPECT_EQ(tellPend(300, 5) + tellPend(65535, 5), "");

    PDGuildCmdRedPacketSC published;
    // Published packets have a limit of their own: 149 is the last index taken, and 150 leaves the
    // size at 150.
    published.Index = 149;
    published.RedPacket.CharGUID = 7;
    published.RedPacket.Price = published.RedPacket.Num = 60;
    published.RedPacket.MemberList.Add({});
    EXPECT_EQ(session.Tell(published), "OnGuildRedPacketUpdate(149)");
    EXPECT_EQ(guild.RedPacketList[149].MemberList.GetSize(), 1);
    published.Index = 150;
    EXPECT_EQ(session.Tell(published), "");
    EXPECT_EQ(guild.RedPacketList.GetSize(), 150);
}

TEST_F(GuildLogicTest, ScriptsMayCallBackFromANotification) {
    TellGuild();
    session.Sent();
    std::string seen;
    // Calls back into the module while it is notifying. The list must already be up to date then,
    // and a request must go out normally. The test on the name keeps the calls that Stop itself
    // causes from stopping the session again.
    session.graphics.onCall = [&](const std::string& call) {
        seen += Members() + "; ";
        logic.GetGuildInfo_Request();
        if (call.starts_with("OnGuildNewMember")) session.Client().Stop();
    };
    EXPECT_EQ(Tell(6, {2}, "Player2"), "OnGuildLeave(2,Player2,4)");
    EXPECT_EQ(session.Sent(), "798:010000");
    session.graphics.Watch<GUILD_MEMBER>(
        [&](const GUILD_MEMBER& member) { seen += member.CharName.GetString() + ": "; });
    TellMember(Member(6));
    // The member is shown before the call runs, hence the name ahead of the list. Just the start
    // is compared, since stopping the session adds further calls to the text.
    EXPECT_TRUE(seen.starts_with("1 3 4 5 / 4; Player6: 1 3 4 5 6 / 5; ")) << seen;
    EXPECT_FALSE(guild.IsValid());
}
