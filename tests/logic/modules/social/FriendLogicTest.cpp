/*
 * Feeds friend messages to a session that stands in a scene and compares three things: the
 * interface calls that Tell returns as text, the bytes that Sent returns, and the lists the module
 * keeps. TellNew delivers a whole relation and TellNews a numbered command, while Lists flattens
 * the three lists into one string. The text of Sent starts afresh after it is read, so a test sees
 * just what was sent since.
 */
#include "logic/modules/social/FriendLogic.h"

#include "support/logic/LogicSession.h"

using namespace ClientLogic;

struct FriendLogicTest : testing::Test {
    LogicSession session;
    FriendLogic& friends = session.Get<FriendLogic>();

    FriendLogicTest() { session.EnterScene(); }

    static DFriendRelationClient Relation(uint64_t char_guid) {
        DFriendRelationClient relation;
        relation.Relation.CharGUID = char_guid;
        relation.CharName.SetString("Player" + std::to_string(char_guid));
        return relation;
    }
    std::string TellNew(uint8_t list, uint64_t char_guid) {
        PDFriendInfoResult message;
        message.Cmd = list;
        message.FriendData = Relation(char_guid);
        return session.Tell(message);
    }
    std::string TellNews(uint8_t cmd, std::initializer_list<int64_t> args) {
        PDFriendCmdResult message;
        message.Cmd = cmd;
        for (const int64_t arg : args) message.Args.Set(message.Args.GetSize(), arg);
        message.StrArg.SetString("Guild");
        return session.Tell(message);
    }
    /// The GUIDs of friends, black list and kill list, with a star for who is online.
    std::string Lists() const {
        const PDFriendInfoListResult& data = friends.GetFriendData();
        std::string text;
        for (const CustomArray<DFriendRelationClient>* list :
             std::initializer_list<const CustomArray<DFriendRelationClient>*>{&data.FriendList, &data.BlackList,
                                                                              &data.KillList}) {
            for (const DFriendRelationClient& relation : *list)
                text += std::to_string(relation.Relation.CharGUID) + (relation.IsOnLine ? "* " : " ");
            text += "|";
        }
        return text;
    }
};

TEST_F(FriendLogicTest, FetchesTheListsWhenTheyAreNewer) {
    // Cuts one message out of the sent text, from its number to the next space. With no space
    // after it, substr stops at the end; with no 661 at all, substr throws and the test fails.
    const auto asked = [&] {
        session.Player().GetEventBox().DoEvent(MainPlayerEvent::EnterSceneFirst);
        session.graphics.Take();
        const std::string sent = session.Sent();
        const auto at = sent.find("661:");
        return sent.substr(at, sent.find(' ', at) - at);
    };
    // Command 04 with one argument, the version held, in eight bytes with the lowest first, then
    // an empty text. It is 0 here and 7 once a list of version 7 has arrived.
    EXPECT_EQ(asked(), "661:FFFFFFFFFFFFFFFF0401000000000000000000");

    PDFriendInfoListResult lists;
    lists.FriendList.Add(Relation(200));
    lists.BlackList.Add(Relation(300));
    lists.KillList.Add(Relation(400));
    lists.Version = 7;
    EXPECT_EQ(session.Tell(lists), "OnFriendInfoList()");
    EXPECT_EQ(Lists(), "200 |300 |400 |");
    EXPECT_EQ(asked(), "661:FFFFFFFFFFFFFFFF0401070000000000000000");

    session.Client().Stop();
    EXPECT_EQ(Lists(), "|||");
    EXPECT_EQ(friends.GetFriendData().Version, 0);
}

TEST_F(FriendLogicTest, RelationsComeAndGo) {
    EXPECT_EQ(TellNew(0, 200), "OnFriendAddFriend(200)");
    TellNew(0, 201);
    TellNew(0, 202);
    EXPECT_EQ(TellNew(1, 300), "OnFriendAddBlack(300)");
    // The same character may be in two lists at once, so the login below puts a star on both
    // entries.
    EXPECT_EQ(TellNew(2, 200), "OnFriendAddKill(200)");
    EXPECT_EQ(TellNew(3, 200), "");

    EXPECT_EQ(TellNews(4, {200}), "OnFriendCharLogin(200)");
    EXPECT_EQ(Lists(), "200* 201 202 |300 |200* |");
    EXPECT_EQ(TellNews(5, {200}), "OnFriendCharLogout(200)");
    EXPECT_EQ(TellNews(4, {999}) + TellNews(4, {}), "");

    // A script that looks inside the notification finds the list without the player.
    std::string seen;
    // Runs during the notification. The entry must be gone by then, yet the call still carries its
    // name, so the name has to outlive the entry.
    session.graphics.onCall = [&](const std::string&) { seen = Lists(); };
    EXPECT_EQ(TellNews(1, {201}), "OnFriendDelFriend(201,Player201)");
    EXPECT_EQ(seen, "200 202 |300 |200 |");
    EXPECT_EQ(TellNews(3, {300}), "OnFriendDelBlack(300,Player300)");
    EXPECT_EQ(TellNews(9, {200}), "OnFriendDelKill(200,Player200)");
    EXPECT_EQ(Lists(), "200 202 |||");
    for (const uint8_t cmd : {1, 3, 9, 2, 8, 77}) EXPECT_EQ(TellNews(cmd, {201}) + TellNews(cmd, {}), "");
    EXPECT_EQ(Lists(), "200 202 |||");

    // These 98 join 200 and 202 to make 100. The next one is announced but not stored.
    for (uint64_t guid = 1000; guid < 1098; ++guid) TellNew(0, guid);
    EXPECT_EQ(TellNew(0, 5), "OnFriendAddFriend(5)") << "there is no room for it";
    EXPECT_EQ(friends.GetFriendData().FriendList.GetSize(), 100);
    EXPECT_FALSE(friends.GetFriendData().GetFriendRelationClient(5).IsValid());
}

TEST_F(FriendLogicTest, OthersMakeFriends) {
    // The third argument is packed: 0x0102003C gives 1, 2 and 60 from its high byte, the next byte
    // and the low 16 bits.
    EXPECT_EQ(TellNews(6, {200, 0, 0x0102003C, 9, 5000}), "OnFriendByAddFriend(200,1,2,60,5000,9,Guild,0)");
    EXPECT_EQ(TellNews(7, {200, 1}), "OnFriendBothFriend(200,1)");
    EXPECT_EQ(session.Tell(PDRandFriendInfoListResult()), "FriendRandList()");
    EXPECT_EQ(Lists(), "|||");

    PDFriendCmd& command = PDFriendCmd::GetIns();
    // The command object is shared, so it is emptied before use lest arguments of an earlier
    // command go out with this one.
    command.CleanUp();
    command.Cmd = PDFriendCmd::AddByName;
    command.StrArg.SetString("Bob");
    friends.OnFriendCmdRequest(command);
    EXPECT_EQ(session.Sent(), "661:FFFFFFFFFFFFFFFF060003426F62");
}
