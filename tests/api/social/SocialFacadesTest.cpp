#include "logic/modules/social/ChatLogic.h"
#include "logic/modules/social/FriendLogic.h"
#include "logic/modules/social/GuildLogic.h"
#include "logic/modules/social/MailLogic.h"
#include "logic/modules/social/TeamLogic.h"
#include "logic/protocol/social/ChatMessages.h"
#include "logic/protocol/social/TeamMessages.h"
#include "support/game/FacadeTest.h"
#include "support/game/TestWorld.h"

using namespace ClientLogic;

using SocialFacades = FacadeTest;

TEST_F(SocialFacades, AVoiceLineGoesOutAndComesBackAsALink) {
    Run("Chat = ChatInterface Chat.SetVoiceString('s') Chat.SendVoice(1, '', 'f1', 2.5)");
    const auto sent = session.Receive<PDChat2>();
    EXPECT_EQ(sent.Voice.Time, 2500u);
    EXPECT_EQ(session.Sent(), "");

    PDChatToClient line;
    line.ChatType = 1;
    line.Voice = sent.Voice;
    EXPECT_EQ(session.Tell(line), "OnRecvChatMessage()");
    Expect({
        {"kept = filled(Chat.GetChatList, 1, 5)[1] local t = filled(Chat.GetChatInfo, kept) "
         "return t.Msg, t.VoiceFileID, t.VoiceTime",
         "<link=\"4,0\"><x=115></link>2s|f1|2500"},
        {"Chat.RemoveMsg('') return got(Chat.GetChatList, 1, 5), filled(Chat.GetChatInfo, kept).VoiceFileID", "{}|f1"},
    });
}

TEST(ChatInTheWorld, ScriptsHearOfAVoiceLineWithItsLink) {
    TestWorld world;
    world.Enter();
    world.scripts.RunText(
        "Chat = LuaInterfaces.ChatInterface Chat.SetVoiceString('s') Chat.SendVoice(1, '', 'f1', 2.5)");
    PDChatToClient line;
    line.ChatType = 1;
    line.Voice = world.Receive<PDChat2>().Voice;
    EXPECT_TRUE(world.Tell(line).starts_with("32("));
    const auto text = world.scripts.RunText("local t = {} Chat.GetChatInfo(arguments[1], t) return t.Msg");
    EXPECT_EQ(text.at(0).Print(), "<link=\"4,0\"><x=115></link>2s");
}

TEST_F(SocialFacades, ScriptsKeepLinesOfTheirOwn) {
    Run(R"(
        Chat = ChatInterface
        for i = 1, 4 do Chat.ReceiveMsg({Msg = 'line' .. i, ChatType = 1, OwnerCharGUID = uint64.New(i)}) end
        function said(lines)
            for i, line in ipairs(lines) do lines[i] = filled(Chat.GetChatInfo, line).Msg end
            return show(lines)
        end)");
    Expect({
        {"return said(filled(Chat.GetChatList, 1, 2)), said(filled(Chat.GetChatList, 1, -1))", "{line3,line4}|{}"},
        {"return said(filled(Chat.GetChatList, 11, 2)), #filled(Chat.GetChatListAll, 99)", "{}|4"},
        {"local t = filled(Chat.GetChatInfo, filled(Chat.GetChatList, 1, 1)[1]) return t.WorldID, t.OwnerCharGUID",
         "-1|4"},
    });
}

TEST_F(SocialFacades, TellOfTheTeam) {
    Expect({
        {"Team = TeamInterface return Team.GetPriorTeamType(), Team.HaveTeam(2), Team.IsTeamFull(0)", "-1|False|True"},
        {"local key = Team.CreateTeamKey(0, 12) return Team.ToString(key), Team.GetTeamCreateValue(key)", "0,12|12"},
    });
    PDTeamInfoSC message;
    message.Team.TeamID = 77;
    message.Team.TeamType = message.Team.LeaderPos = 0;
    message.Team.MaxMemberNum = 5;
    for (const uint64_t guid : {LogicSession::PlayerGUID, uint64_t{200}}) {
        MemberInfo member;
        member.MemberID = guid;
        member.RealInfo.HP = 30;
        member.MemberState.Set(MemberInfo::Robot, guid == 200);
        message.Team.MemberList.Add(member);
    }
    session.Tell(message);
    session.Sent();
    Expect({
        {"return Team.GetTeamID(0), Team.IsTeamFull(0), Team.OwnerIsLeader(0), Team.GetTeamValidNum(0)",
         "77|False|True|2"},
        {"members = {'mine'} Team.GetOwnerTeamMemberInfo(0, members) return #members, members[3].MemberID", "3|200"},
        {"local t = filled(Team.GetMemberInfo, members[3]) return t.CharRole, t.IsRobot, t.HP, t.RealInfo.HP, "
         "t.WorldID",
         "-1|True|30|30|-1"},
        {"return filled(Team.GetMemberInfo, 0, uint64.New(200)).MemberID, got(Team.GetMemberInfo, 0, uint64.New(9))",
         "200|{}"},
        {"return Team.IsTeamMeberFollow(0, uint64.New(200)), Team.HaveMember(0, 2^32 - 1)", "True|False"},
        {"return filled(Team.GetTeamData, 0).TeamKey:IsValid(), filled(Team.GetTeamData, 1).MaxMemberNum", "False|0"},
    });
    Run("Team.TeamLeave_Request(2) Team.AutoMatchRecruit_Request(filled(Team.GetTeamData, 1).TeamKey)");
    EXPECT_EQ(session.Sent(), "");
}

TEST_F(SocialFacades, TellOfTheGuildAndItsRedPackets) {
    tables.Add("GuildPower", R"(
        INT BOOL    SET
        ID  Appoint PowerPositionSet
        1   0       a=3)");
    Expect({{"Guild = GuildInterface return Guild.HaveGuild(), Guild.GetGuildID(), "
             "filled(Guild.GetGuildDetailInfo).GuildID",
             "False|-1|-1"}});
    DGuild& guild = Edit(session.Get<GuildLogic>().GetGuild());
    guild.GuildID = (int64_t{1} << 32) + 5;
    for (const uint32_t left : {0, 10}) {
        RedPacketInfo packet;
        packet.CharGUID = 9;
        packet.Timeout = TimeAPI::GetTime() + left;
        packet.Num = 5;
        packet.Price = 30;
        RedPacketMemberInfo share;
        share.CharGUID = 8;
        share.Price = 20 + left;
        packet.MemberList.Add(share);
        guild.RedPacketList.Add(packet);
    }
    Expect({
        {"return Guild.GetGuildID(), Guild.GetGuildIDForLong()", "5|4294967301"},
        {"return got(Guild.GetRedPacketList), got(Guild.GetGrabRedPacketMemberList, 1)",
         "{{Index=1}}|{{CharGUID=8,Price=30}}"},
        {"return filled(Guild.GetRedPacketDetail, false, 0).IsGet, filled(Guild.GetRedPacketDetail, false, 1).IsGet",
         "False|True"},
        {"return got(Guild.GetRedPacketDetail, true, -1), Guild.GetGuildBuildLevel(999), Guild.GetGuildSkillLevel(1)",
         "{}|0|0"},
        {"return Guild.CheckGuildAuth(1, 'Appoint', 3), Guild.CheckGuildAuth(1, 'Appoint', 255), "
         "Guild.CheckGuildAuth(2, 'Appoint')",
         "True|False|False"},
    });
}

TEST_F(SocialFacades, ACommandCarriesNothingOfTheOneBefore) {
    Run("GuildInterface.RequestJoinGuild(int64.New(7)) GuildInterface.QuitGuild()");
    EXPECT_EQ(session.Receive<PDGuildCmd_WorldClient>().Args[0], 7);
    const auto quit = session.Receive<PDGuildCmd_WorldClient>();
    EXPECT_EQ(quit.Cmd, 6);
    EXPECT_EQ(quit.Args.GetSize(), 0);

    Run("FriendInterface.Request_FindFriend('Mira') FriendInterface.Request_AddFriend(uint64.New(5))");
    const auto search = session.Receive<PDFriendCmd>(), add = session.Receive<PDFriendCmd>();
    EXPECT_EQ(search.Cmd, 6);
    EXPECT_EQ(search.StrArg.GetString(), "Mira");
    EXPECT_EQ(add.CharGUID, 5u);
    EXPECT_EQ(add.StrArg.GetString(), "");
    ExpectServices({{"RechargeInterface.ExchangeGold()", "40/0:"}, {"RechargeInterface.ExchangeAcc()", "40/1:"}});
}

TEST_F(SocialFacades, EachGuildAndFriendRequestSendsItsCommand) {
    Run("big = uint64.New('18446744073709551614')");
    for (const auto& [call, command] : {std::pair{"SetGuildRecruit(1, 5000, 30)", "2: 1 30 5000"},
                                        {"RejectAllPlayerJoinGuild()", "4:"},
                                        {"RemoveGuildPlayer(big)", "5: -2"},
                                        {"ChangeGuildPosition(big, 3)", "7: -2 3"},
                                        {"AgreeOnePlayerJoinGuild(big)", "9: -2"},
                                        {"RejectOnePlayerJoinGuild(big)", "10: -2"},
                                        {"InviteTargetGuild(big)", "12: -2"},
                                        {"AgreeGuildInvite(uint64.New(4), big)", "13: 1 4 -2"},
                                        {"DeclineGuildInvite(uint64.New(4), big)", "13: 0 4 -2"},
                                        {"GuildBuildLevelUp(2)", "14:"},
                                        {"PublishPendRedPacket_Request(3, 8)", "15: 3 8"},
                                        {"GrabPendRedPacket(3)", "16: 3"},
                                        {"AnswerSubject_Request('b')", "18:b"},
                                        {"NotifyJoinCarnival_Request(6)", "19: 6"},
                                        {"DieGuildHelpGoto_Request(2)", "20: 2"}}) {
        ASSERT_EQ(Run(std::string("GuildInterface.") + call), "") << call;
        const auto sent = session.Receive<PDGuildCmd_WorldClient>();
        std::string shown = std::to_string(sent.Cmd) + ":";
        for (const int64_t arg : sent.Args) shown += " " + std::to_string(arg);
        EXPECT_EQ(shown + sent.StrArg.GetString(), command) << call;
    }
    for (const auto& [call, command] : {std::pair{"Request_RemoveFriend(big)", 1},
                                        {"Request_AddblackList(big)", 2},
                                        {"Request_RemoveBlackList(big)", 3},
                                        {"FriendList_OnRequest()", 4},
                                        {"Request_RandFriend()", 5},
                                        {"Request_RemoveKill(big)", 8}}) {
        ASSERT_EQ(Run(std::string("FriendInterface.") + call), "") << call;
        EXPECT_EQ(session.Receive<PDFriendCmd>().Cmd, command) << call;
    }
    ExpectServices({{"GuildInterface.RequestCreateGuild(2, 'Owls')", "31/0: 2"},
                    {"GuildInterface.RequestChangeName(2, 'Owls')", "31/1: 2"},
                    {"GuildInterface.RequestBossLevelGuild()", "32/0:"},
                    {"GuildInterface.GuildSkillLevelUp(4)", "51/0: 4"},
                    {"RechargeInterface.BuyVipPresent(3)", "39/0: 3"},
                    {"RechargeInterface.MonthCardSign(2)", "41/0: 2"}});
}

TEST_F(SocialFacades, TellOfFriendsMailsAndCards) {
    DFriendRelationClient foe;
    foe.Relation.CharGUID = 7;
    foe.CharName.SetString("Foe");
    Edit(session.Get<FriendLogic>().GetFriendData()).BlackList.Add(foe);
    DMailInfo mail;
    mail.MailID = 0x8000000000000001;
    mail.MailFlag.Set(3, true);
    MailItemInfo attachment;
    attachment.Item.ItemGUID = 4;
    attachment.Item.ItemID = 500;
    attachment.Item.StackCount = 2;
    mail.MailItemList.Add(attachment);
    Edit(session.Get<MailLogic>().AllMailInfo()).Set(mail.MailID, mail);
    Expect({
        {"return got(FriendInterface.GetFriendInfoByGUID, uint64.New(7)), "
         "filled(FriendInterface.GetBlackInfoByGUID, uint64.New(7)).CharName, "
         "filled(FriendInterface.GetBlackList)[1].Relation.CharGUID",
         "{}|Foe|7"},
        {"MailInterface.GetMailList(function(id) mail = filled(MailInterface.GetOneMail, uint64.New(id)) end) "
         "return mail.MailID, mail.RealMailID == uint64.New(mail.MailID), show(mail.MailFlag), show(mail.MailItemList)",
         "9223372036854775809|True|{false,false,true,0=false}|{{Index=0,ItemGUID=4,ItemID=500,StackCount=2}}"},
        {"return RechargeInterface.GetGiftFlag(21), filled(RechargeInterface.GetMonthCardInfoByID, 0).IsActive, "
         "got(RechargeInterface.GetMonthCardInfoByID, 3), RechargeInterface.GetChargeByIndex(-1)",
         "False|False|{}|"},
    });
}
