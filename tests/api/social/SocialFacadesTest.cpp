/*
 * Runs Lua snippets against the chat, team, guild, friend, mail and recharge interfaces and
 * compares their printed results with fixed text. Server messages enter through Tell, as C++
 * objects or as Lua table text, and what the scripts send is picked up with Receive, Sent or
 * ExpectRequests. Script globals such as Chat or kept live on between the Run and Expect calls of
 * a test, so later steps lean on earlier ones. In the snippets, filled returns the table that a
 * call has written to, got gives that table in printed form, and several results are joined by a
 * bar.
 */
#include "base/Format.h"
#include "logic/modules/activities/OtherLogic.h"
#include "logic/modules/social/ChatLogic.h"
#include "logic/modules/social/GuildLogic.h"
#include "logic/protocol/social/ChatMessages.h"
#include "logic/protocol/social/FriendMessages.h"
#include "logic/protocol/social/MailMessages.h"
#include "logic/protocol/social/TeamMessages.h"
#include "support/game/FacadeTest.h"
#include "support/game/TestWorld.h"

using namespace ClientLogic;

using SocialFacades = FacadeTest;

// Follows a voice line out and back: the Voice part of the sent message is copied into the
// server's line, so both directions are checked against the same data.
TEST_F(SocialFacades, AVoiceLineGoesOutAndComesBackAsALink) {
    Run("Chat = ChatInterface Chat.SetVoiceString('s') Chat.SendVoice(1, '', 'f1', 2.5)");
    const auto sent = session.Receive<PDChat2>();
    // The script gives the length in seconds and the message carries milliseconds, so 2.5 becomes
    // 2500.
    EXPECT_EQ(sent.Voice.Time, 2500u);
    // Receive has taken the voice message out, so an empty rest proves that one call sends one
    // message.
    EXPECT_EQ(session.Sent(), "");

    PDChatToClient line;
    line.ChatType = 1;
    line.Voice = sent.Voice;
    EXPECT_EQ(session.Tell(line), "OnRecvChatMessage()");
    // The link text is built on arrival: the voice string 's' appears as its character code 115,
    // and 2500 ms is cut to whole seconds, "2s". After RemoveMsg the list is empty, but the handle
    // in kept still gives the file id, so a script may hold a line longer than the list does.
    Expect({
        {"kept = filled(Chat.GetChatList, 1, 5)[1] local t = filled(Chat.GetChatInfo, kept) "
         "return t.Msg, t.VoiceFileID, t.VoiceTime",
         "<link=\"4,0\"><x=115></link>2s|f1|2500"},
        {"Chat.RemoveMsg('') return got(Chat.GetChatList, 1, 5), filled(Chat.GetChatInfo, kept).VoiceFileID", "{}|f1"},
    });
}

// Does the same round trip in a whole world, where the line must also reach the scripts as an
// event with usable arguments.
TEST(ChatInTheWorld, ScriptsHearOfAVoiceLineWithItsLink) {
    TestWorld world;
    world.Enter();
    world.scripts.RunText(
        "Chat = LuaInterfaces.ChatInterface Chat.SetVoiceString('s') Chat.SendVoice(1, '', 'f1', 2.5)");
    PDChatToClient line;
    line.ChatType = 1;
    line.Voice = world.Receive<PDChat2>().Voice;
    // Here Tell answers with the event's number followed by its arguments, so only the start is
    // compared.
    EXPECT_TRUE(world.Tell(line).starts_with("32("));
    // The first event argument is the line's handle, which GetChatInfo turns into a table. This
    // needs the event to have been raised by the Tell just before.
    const auto text = world.scripts.RunText("local t = {} Chat.GetChatInfo(arguments[1], t) return t.Msg");
    EXPECT_EQ(text.at(0).Print(), "<link=\"4,0\"><x=115></link>2s");
}

// Lines given by a script through ReceiveMsg are stored like lines from the server and can be read
// back by channel.
TEST_F(SocialFacades, ScriptsKeepLinesOfTheirOwn) {
    // Owner ids follow the line numbers, so a line can later be recognised by its OwnerCharGUID.
    // The helper said replaces the handles in a list with their texts before printing.
    Run(R"(
        Chat = ChatInterface
        for i = 1, 4 do Chat.ReceiveMsg({Msg = 'line' .. i, ChatType = 1, OwnerCharGUID = uint64.New(i)}) end
        function said(lines)
            for i, line in ipairs(lines) do lines[i] = filled(Chat.GetChatInfo, line).Msg end
            return show(lines)
        end)");
    // A length asks for the newest lines, listed oldest first: 2 of 4 gives line3 and line4. A
    // negative length gives none, an unused channel is empty, and asking for 99 returns just the 4
    // there are. The last line has owner 4, and its WorldID, which the script did not set, reads
    // -1.
    Expect({
        {"return said(filled(Chat.GetChatList, 1, 2)), said(filled(Chat.GetChatList, 1, -1))", "{line3,line4}|{}"},
        {"return said(filled(Chat.GetChatList, 11, 2)), #filled(Chat.GetChatListAll, 99)", "{}|4"},
        {"local t = filled(Chat.GetChatInfo, filled(Chat.GetChatList, 1, 1)[1]) return t.WorldID, t.OwnerCharGUID",
         "-1|4"},
    });
}

// Gives nearly every field a value of its own, so that two fields swapped on the way to Lua would
// show in the printed table.
TEST_F(SocialFacades, ALineWithAllItsParts) {
    Run("Chat = ChatInterface");
    // The second argument, 2 ^ 40, does not fit in 32 bits and must come out whole as
    // 1099511627776.
    Tell<PDChatToClient>(R"({ChatType = 9, CharName = 'Mira', TargetCharName = 'Tom', MsgTemplateID = 1,
        OwnerCharGUID = 2, OwnerObjID = 3, TargetCharGUID = 4, CharRole = 5, CharSex = 6, CharLevel = 7,
        CharVipLevel = 8, CampID = 10, CreateTime = 11, Msg = 'hello', ShowType = 12, Args = {13, 2 ^ 40}, WorldID = 14,
        ShowPos = 2})");
    // ShowPos is 0 here although the message carries 2, so the place sent by the server is not
    // what scripts read. Index is the line's running number, which starts at 0.
    constexpr const char* shown =
        "{Args0=13,Args1=1099511627776,CampID=10,CharLevel=7,CharName=Mira,CharRole=5,CharSex=6,CharVipLevel=8,"
        "ChatType=9,Index=0,Msg=hello,MsgTemplateID=1,OwnerCharGUID=2,OwnerObjID=3,ShowPos=0,ShowType=12,"
        "TargetCharGUID=4,TargetCharName=Tom,VoiceFileID=,VoiceTime=0,WorldID=14}";
    // Numbers that no line has, 1 and -1, leave the table empty. GetOne2OneChatMsg appends to the
    // list it is given and keeps 'mine': id 2, the line's owner, adds one table and id 3 adds
    // nothing. A nil handle is accepted and fills nothing.
    Expect({
        {"return got(Chat.GetChatInfoByIndex, 0), got(Chat.GetChatInfoByIndex, 1), got(Chat.GetChatInfoByIndex, -1)",
         (std::string(shown) + "|{}|{}").c_str()},
        {"local list = {'mine'} Chat.GetOne2OneChatMsg(uint64.New(2), list) Chat.GetOne2OneChatMsg(uint64.New(3), "
         "list) "
         "return show(list)",
         ("{mine," + std::string(shown) + "}").c_str()},
        {"return got(Chat.GetChatInfo, nil), #filled(Chat.GetChatListAll, 5)", "{}|1"},
    });
    // Unlike the server's line, these keep the ShowPos they are given, so GetChatListAll can pick
    // them by place.
    Run(R"(for i, place in ipairs({0, 2, 2, 0}) do Chat.ReceiveMsg({Msg = 'line' .. i, ChatType = 1, ShowPos = place}) end
        function placed(len, place)
            local list = {}
            Chat.GetChatListAll(len, list, place)
            for i, line in ipairs(list) do list[i] = filled(Chat.GetChatInfo, line).Msg end
            return show(list)
        end)");
    // Place 2 holds line2 and line3 only; the server's line is not among them. The length bounds
    // the matching lines, since placed(2, 2) still finds both although line4 is newer, and length
    // 0 gives none.
    Expect({{"return placed(5, 2), placed(2, 2), placed(0, 2)", "{line2,line3}|{line2,line3}|{}"}});

    // By its number a line is found as long as any list holds it: the first one stands alone in its channel.
    Run("for i = 1, 50 do Chat.ReceiveMsg({Msg = 'busy', ChatType = 1}) end");
    // Numbers run on over all channels: 0 is the first line, 1 to 4 the placed ones and 5 to 54
    // the busy ones. Channel 1 has now had 54 lines and number 1 has dropped out, while number 0
    // stays because channel 9 got no more. RemoveMsg goes by text and takes out that last holder
    // too.
    Expect({{"return got(Chat.GetChatInfoByIndex, 0), got(Chat.GetChatInfoByIndex, 1), "
             "filled(Chat.GetChatInfoByIndex, 54).Msg",
             (std::string(shown) + "|{}|busy").c_str()},
            {"Chat.RemoveMsg('hello') return got(Chat.GetChatInfoByIndex, 0)", "{}"}});
}

// Checks which message a chat call produces, and that the commands for money and items depend on
// the player's account.
TEST_F(SocialFacades, WhatIsSaidGoesOut) {
    Run("Chat = ChatInterface");
    // Runs a call that must print nothing and sums up what went out. Messages 533 and 528 are
    // decoded as PDChat, with the voice time added when it isn't zero; other text comes back
    // unchanged, so a surprise message shows up in the comparison.
    const auto sent = [&](const std::string& call) {
        EXPECT_EQ(Run(call), "") << call;
        const std::string message = session.Sent();
        if (!message.starts_with("533:") && !message.starts_with("528:")) return message;
        PDChat line;
        // The first four characters are the three-digit number and its colon; the rest is the
        // body.
        ReadFrom(line, message.substr(4));
        return message.substr(0, 3) + " to " + std::to_string(static_cast<int64_t>(line.TargetCharGUID)) + ": " +
               line.GetMsg() + (line.Voice.Time ? " " + std::to_string(line.Voice.Time) : "");
    };
    // With no target given, the id has all bits set, which the signed cast prints as -1. Channel 0
    // leaves as 528, the other channels tried here as 533.
    EXPECT_EQ(sent("Chat.SendMsg(1, 'hi')"), "533 to -1: hi");
    EXPECT_EQ(sent("Chat.SendMsg(0, 'hi')"), "528 to -1: hi");
    EXPECT_EQ(sent("Chat.SendMsg(9, 'hi', uint64.New(7))"), "533 to 7: hi");
    EXPECT_EQ(sent("Chat.SendVoice(257, 'hi', 'file', 2.5, uint64.New(7))"), "533 to 7: hi 2500");
    // Half a thousandth of a second is cut to 0 ms, so the line goes out without a time.
    EXPECT_EQ(sent("Chat.SendVoice(1, 'hi', 'file', 0.0005)"), "533 to -1: hi");
    EXPECT_EQ(sent("Chat.OnCreateMoney('500') Chat.OnCreateItem('101,5')"), "") << "not for everybody";

    // The model info is changed in a copy and set back as a whole. From here on AccountAuth is 1,
    // which lets the same money and item calls send commands.
    PDPlayerModelInfo master = session.Player().GetModelInfo();
    master.AccountAuth = 1;
    session.Player().SetModelInfo(master);
    // One call may send several commands, so the sent text is split at spaces and the command
    // strings are joined with "; " in sending order.
    const auto commands = [&](const std::string& call) {
        EXPECT_EQ(Run(call), "") << call;
        std::string texts;
        for (const std::string& message : base::Split(session.Sent(), " ", false)) {
            PDGMCmd command;
            ReadFrom(command, message.substr(4));
            texts += (texts.empty() ? "" : "; ") + command.CmdStr.GetString();
        }
        return texts;
    };
    // An amount has to be a single number: '500,1' sends nothing.
    EXPECT_EQ(commands("Chat.OnCreateMoney('500') Chat.OnCreateMoney('500,1')"), "modifymoney 500");
    // Items are read as pairs of id and count, with one command for each pair.
    EXPECT_EQ(commands("Chat.OnCreateItem('101,5,102,1')"), "createitem 101 5; createitem 102 1");
    // An id left without a count is dropped while the pair before it still goes out. A count that
    // isn't a number sends nothing.
    EXPECT_EQ(commands("Chat.OnCreateItem('101,5,102') Chat.OnCreateItem('101') Chat.OnCreateItem('101,x')"),
              "createitem 101 5");
}

// The callback notes its index and the item's id, or '-' when there is no item, so both the number
// of calls and their content can be compared.
TEST_F(SocialFacades, AnItemInALinkIsFetchedOnce) {
    Run("told, big = {}, uint64.New('18446744073709551615') "
        "function hear(index, item) table.insert(told, index .. ' ' .. (item and item.ItemID or '-')) end "
        "ChatInterface.GetChatItem_Request(big, hear) ChatInterface.GetChatItem_Request(uint64.New(5), nil)");
    // An id with all bits set, or a request without a callback, asks the server for nothing.
    EXPECT_EQ(session.Sent(), "");
    // Two requests for the same item while the first is unanswered make one message. Its body is
    // two 8-byte numbers, low byte first: 1 and then 5.
    ExpectRequests({{"ChatInterface.GetChatItem_Request(uint64.New(5), hear) "
                     "ChatInterface.GetChatItem_Request(uint64.New(5), hear)",
                     "531:01000000000000000500000000000000"}});
    Tell<PDGetChatItemResult>("{ItemInfo = {ItemGUID = 5, ItemID = 500}}");
    Run("ChatInterface.GetChatItem_Request(uint64.New(5), hear)");
    // Three requests with hear have been made for item 5, and it has been called twice in all,
    // both times with item 500.
    EXPECT_EQ(Run("return show(told)"), "{0 500,0 500}");
}

// Starts without a team, then receives one with the player and a robot.
TEST_F(SocialFacades, TellOfTheTeam) {
    // Without a team, type 0 counts as full, so a caller can't take "not full" to mean that a team
    // exists. A key prints as its type and value, here 0 and 12.
    Expect({
        {"Team = TeamInterface return Team.GetPriorTeamType(), Team.HaveTeam(2), Team.IsTeamFull(0)", "-1|False|True"},
        {"local key = Team.CreateTeamKey(0, 12) return Team.ToString(key), Team.GetTeamCreateValue(key)", "0,12|12"},
    });
    // LeaderPos 0 makes the first member, the player, the leader. The second one, 200, is the
    // robot.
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
    // Drops whatever the news of the team made the client send, so that the later check for
    // silence counts only its own calls.
    session.Sent();
    // Members are appended after 'mine', which puts 200 at position 3. GetMemberInfo takes either
    // such a member or a team type with an id, and an unknown id fills nothing. 2^32 - 1 must not
    // match a member whose number was never set. A type without a team still yields a table, with
    // MaxMemberNum 0.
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
    // Leaving a team that doesn't exist and matching with an invalid key must both stay silent.
    Run("Team.TeamLeave_Request(2) Team.AutoMatchRecruit_Request(filled(Team.GetTeamData, 1).TeamKey)");
    EXPECT_EQ(session.Sent(), "");
}

TEST_F(SocialFacades, TellOfTheGuildAndItsRedPackets) {
    // The rows give column types, column names and then data. PowerPositionSet with a=3 names the
    // position that row 1 may appoint.
    tables.Add("GuildPower", R"(
        INT BOOL    SET
        ID  Appoint PowerPositionSet
        1   0       a=3)");
    // Without a guild the ids read -1, also in the detail table.
    Expect({{"Guild = GuildInterface return Guild.HaveGuild(), Guild.GetGuildID(), "
             "filled(Guild.GetGuildDetailInfo).GuildID",
             "False|-1|-1"}});
    DGuild& guild = Edit(session.Get<GuildLogic>().GetGuild());
    // An id above 32 bits: GetGuildID returns just the low half, 5, while GetGuildIDForLong
    // returns all of 4294967301.
    guild.GuildID = (int64_t{1} << 32) + 5;
    // Makes two packets of price 30. The first times out now with a share of 20; the second has
    // ten seconds left and a share of 30, its whole price.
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
    // The timed-out packet is left out of the list, yet the other one keeps Index 1, its place in
    // the guild's own list. IsGet is true for packet 1, whose share equals the price, and false
    // for packet 0 with 20 of 30. Position 3 is in the row's set, so appointing it is allowed
    // although the Appoint column is 0; position 255 and the absent row 2 are refused.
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
    // An update for packet 0 must not move packet 1, whose index scripts hold on to.
    PDGuildCmdRedPacketSC emptied;
    emptied.Index = 0;
    session.Tell(emptied);
    EXPECT_EQ(Run("return got(Guild.GetRedPacketList)"), "{{Index=1}}");
}

TEST_F(SocialFacades, FriendsAndFoes) {
    // Role and Sex differ between the relation and the friend around it, 1 and 2 against 9 and 10,
    // so mixing up the two levels would show.
    const std::string mira = R"({Relation = {CharGUID = 7, Role = 1, Sex = 2, CreateTime = 3}, CharName = 'Mira',
        Level = 4, VipLevel = 5, Fighting = 6, CampID = 8, GuildID = -1, GuildName = 'Owls', IsOnLine = 1, Role = 9,
        Sex = 10})";
    // The black list names 8 twice, with and without a level, to show how duplicates are treated.
    Tell<PDFriendInfoListResult>(
        "{Version = 12, FriendList = {" + mira +
        "}, BlackList = {{Relation = {CharGUID = 8}}, {Relation = {CharGUID = 8}, Level = 1}}, "
        "KillList = {{Relation = {CharGUID = 9}}}}");
    constexpr const char* shown = "{CampID=8,CharName=Mira,Fighting=6,GuildID=-1,GuildName=Owls,IsOnLine=true,Level=4,"
                                  "Relation={CharGUID=7,CreateTime=3,Role=1,Sex=2},Role=9,Sex=10,VipLevel=5}";
    Run("Friend, big = FriendInterface, uint64.New('18446744073709551614')");
    // The three lists are searched apart: 8 is no friend and 7 isn't blocked. Both entries for 8
    // stay in the list, and the lookup gives the first, whose Level is 0. A new result prints as
    // an empty list, though its slot 0 can be read and has CampID 65535.
    Expect({
        {"return got(Friend.GetFriendInfoByGUID, uint64.New(7)), got(Friend.GetFriendInfoByGUID, uint64.New(8))",
         (std::string(shown) + "|{}").c_str()},
        {"return got(Friend.GetFriendList)", ("{" + std::string(shown) + "}").c_str()},
        {"return #filled(Friend.GetBlackList), filled(Friend.GetKILLList)[1].Relation.CharGUID, "
         "filled(Friend.GetBlackInfoByGUID, uint64.New(8)).Level, got(Friend.GetBlackInfoByGUID, uint64.New(7))",
         "2|9|0|{}"},
        {"local found = ClientLogic.PDRandFriendInfoListResult.New() return "
         "got(Friend.PDRandFriendInfoListResult2Lua, found), "
         "filled(Friend.DFriendRelationClient2Lua, found.FriendList[0]).CampID, "
         "filled(Friend.DFriendRelation2Lua, found.FriendList[0].Relation).Sex",
         "{}|65535|0"},
    });
    // The id in big, 2^64 - 2, must leave unsigned and without rounding. The list request sends
    // back 12, the Version of the list received above.
    ExpectRequests({{"Friend.Request_FindFriend('Mira')", "friend 6: Mira"},
                    {"Friend.Request_AddFriend(uint64.New(5))", "friend 0 of 5:"},
                    {"Friend.Request_RemoveFriend(big)", "friend 1 of 18446744073709551614:"},
                    {"Friend.Request_AddblackList(uint64.New(5))", "friend 2 of 5:"},
                    {"Friend.Request_RemoveBlackList(uint64.New(5))", "friend 3 of 5:"},
                    {"Friend.FriendList_OnRequest()", "friend 4: 12"},
                    {"Friend.Request_RandFriend()", "friend 5:"},
                    {"Friend.Request_RemoveKill(uint64.New(5))", "friend 8 of 5:"}});
}

TEST_F(SocialFacades, Mails) {
    // Before a list has arrived the callback isn't called, and nil in its place is accepted.
    Run("Mail, ids = MailInterface, {} Mail.GetMailList(function(id) table.insert(ids, id) end) Mail.GetMailList(nil)");
    EXPECT_EQ(Run("return #ids"), "0");
    Tell<PDMailList>(R"({Opt = 10})");
    // MailFlag lists the bits that are set. The money arrays hold two entries each, and the second
    // item has no id or count of its own.
    Tell<PDMailList>(
        R"({Opt = 11, MailList = {{MailID = 5, SenderID = 1, SenderName = 'Mira', ReceiverID = 2, MailType = 3,
        SendTime = 4, ValidTime = 6, TemplateID = 7, MailFlag = {0, 3, 4}, Title = 'gift', MailMsg = 'for you',
        MoneyType = {8, 9}, MoneyValue = {10, 11}, Exp = 12,
        MailItemList = {{Item = {ItemGUID = 13, ItemID = 14, StackCount = 15}}, {Item = {ItemID = 16}}}}}})");
    // Ids reach the callback as strings. The flags are a table from index 0, with bits 0 and 3
    // true and bit 4 not shown. The second item's ItemGUID is cleared first, as the message didn't
    // set it. An error raised inside the callback must pass through the native call to the
    // script's pcall.
    Expect({
        {"Mail.GetMailList(function(id) table.insert(ids, id) end) return show(ids), type(ids[1])", "{5}|string"},
        {"local t = filled(Mail.GetOneMail, uint64.New(5)) t.MailItemList[2].ItemGUID = nil return show(t)",
         "{Exp=12,MailFlag={false,false,true,0=true},MailID=5,"
         "MailItemList={{Index=0,ItemGUID=13,ItemID=14,StackCount=15},{Index=1,ItemID=16,StackCount=0}},"
         "MailMsg=for you,MailType=3,Money=10,Money2=11,MoneyType=8,MoneyType2=9,RealMailID=5,ReceiverID=2,SendTime=4,"
         "SenderID=1,SenderName=Mira,TemplateID=7,Title=gift,ValidTime=6}"},
        {"return got(Mail.GetOneMail, uint64.New(6)), filled(Mail.DMailInfo2Lua, ClientLogic.DMailInfo.New()).Exp, "
         "filled(Mail.MailItemInfo2Lua, ClientLogic.DMailInfo.New().MailItemList[0]).StackCount",
         "{}|0|0"},
        {"return select(2, pcall(Mail.GetMailList, function() error('stop', 0) end)):match('^stop')", "stop"},
    });
    // The body is the mail's id in 8 bytes, low byte first, then the operation in one byte.
    ExpectRequests({{"Mail.RequestMailOperate(uint64.New(5), 3)", "763:050000000000000003"}});
}

TEST_F(SocialFacades, RechargesAndTheMembership) {
    tables.Add("Vip", "INT INT\nID Gift\n2 70");
    // The rows are deliberately not in order of ID: index 1 must give the second row, with price
    // 61.
    tables.Add("Charge", "INT INT\nID Price\n5 60\n3 61");
    const uint32_t now = TimeAPI::GetTime();
    // Doubled braces come out of Format as single ones; {0} alone is replaced, by a time 100
    // seconds ahead.
    Put(session.Get<OtherLogic>().GetVipBox(), base::Format(R"({{GiftFlag = {{20}}, ChargeFlag = {{1}}, ChargedFlag =
        {{127}}, FirstCharge = {{FirstChargeTime = 1, LastFirstChargeRewardTime = 2, LastFirstChargeRewardIndex = -1}},
        MonthCardList = {{{{DayFlag = {{29}}, ActiveTime = 4, LastRewardTime = 5}}, {{ActiveTime = -1}}}},
        VipMember = {{Timeout = {0}, FlagList = {{0}}}}}})",
                                                            now + 100));
    Run("Vip = RechargeInterface");
    // Flags are looked up by bit number, so 20 is set and 21 isn't. The card with ActiveTime -1 is
    // inactive. MonthCardInfo2Lua on its own writes no IsActive; that field comes with
    // GetMonthCardInfoByID. A level or index without a row yields nothing.
    Expect({
        {"return Vip.GetChargeFlag(1), Vip.GetChargeFlag(2), Vip.GetChargeFlagByIndex(127), Vip.GetGiftFlag(20), "
         "Vip.GetGiftFlag(21)",
         "True|False|True|True|False"},
        {"return Vip.GetFirstChargeTime(), Vip.GetLastFirstChargeRewardTime(), Vip.GetLastFirstChargeRewardIndex()",
         "1|2|-1"},
        {"return Vip.GetVipMemberLeftTime(), Vip.GetIsVipTestOver()", "100|True"},
        {"return got(Vip.GetMonthCardInfoByID, 0), filled(Vip.GetMonthCardInfoByID, 1).IsActive",
         "{ActiveTime=4,DayFlag=[29],IsActive=true,LastRewardTime=5}|False"},
        {"local card = ClientLogic.MonthCardInfo.New() return got(Vip.MonthCardInfo2Lua, 3, card)",
         "{ActiveTime=0,DayFlag=[],LastRewardTime=0}"},
        {"local value = LuaInterfaces.DBCInterface.GetConfigInt return value(Vip.GetVipDataByVipLevel(2), 'Gift', 0), "
         "Vip.GetVipDataByVipLevel(3), Vip.GetChargeTableCount(), value(Vip.GetChargeByIndex(1), 'Price', 0), "
         "Vip.GetChargeByIndex(2)",
         "70||2|61|"},
    });
    // Time left never goes below zero, even for a timeout of 0, where an unsigned difference would
    // wrap round. INVALID_ID is handed on as it is instead of being counted down.
    for (const auto& [timeout, left] : {std::pair{now, "0"}, {0u, "0"}, {uint32_t{INVALID_ID}, "4294967295"}}) {
        Edit(session.Get<OtherLogic>().GetVipBox()).VipMember.Timeout = timeout;
        EXPECT_EQ(Run("return RechargeInterface.GetVipMemberLeftTime()"), left);
    }
    // Reads the timeout that the last round of the loop left behind.
    EXPECT_EQ(Run("return RechargeInterface.GetVipMemberTimeout()"), "4294967295");
    ExpectRequests({{"Vip.BuyVipPresent(3)", "39/0: 3"},
                    {"Vip.MonthCardSign(2)", "41/0: 2"},
                    {"Vip.ExchangeGold()", "40/0:"},
                    {"Vip.ExchangeAcc()", "40/1:"},
                    {"Vip.GetFirstChargeReward()", "player 11:"}});
}
