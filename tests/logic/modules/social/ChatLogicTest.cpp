/*
 * Checks the chat logic in both directions. Lines from the server are filtered, turned into
 * display text, numbered and kept both by channel and in one common list, and the graphics side is
 * told of each. Outgoing lines get the player's own data or become game master commands. The last
 * tests cover requests for linked items, where callbacks wait for an answer that may come late,
 * twice, as an error or not at all.
 */
#include "logic/modules/social/ChatLogic.h"

#include "logic/config/LogicClientConfig.h"
#include "logic/config/StringChecker.h"
#include "logic/modules/activities/OtherLogic.h"
#include "logic/modules/items/ItemLogic.h"
#include "logic/protocol/player/CommandMessages.h"
#include "logic/protocol/player/TunnelMessages.h"
#include "logic/protocol/social/FriendMessages.h"
#include "logic/support/GameError.h"
#include "support/logic/LogicSession.h"

using namespace ClientLogic;

struct ChatLogicTest : testing::Test {
    LogicSession session;
    ChatLogic& chat = session.Get<ChatLogic>();

    ChatLogicTest() { session.EnterScene(); }

    static PDChatToClient Line(uint8_t chat_type, const std::string& text, uint64_t sender = 400) {
        PDChatToClient line;
        line.ChatType = chat_type;
        line.OwnerCharGUID = sender;
        line.SetMsg(text);
        return line;
    }
    std::string Hear(uint8_t chat_type, const std::string& text, uint64_t sender = 400) {
        return session.Tell(Line(chat_type, text, sender));
    }
    static std::string Show(const ChatLogic::ChatList& list) {
        std::string text;
        for (const auto& line : list) text += std::to_string(line->Index) + line->GetMsg() + "|";
        return text;
    }
    // Sends without a target, an alias or a voice.
    void Say(uint8_t chat_type, const std::string& text) {
        chat.OnChat_Request(chat_type, text, INVALID_ID, "", "", nullptr);
    }
    void SetAuthority(uint8_t authority) {
        PDPlayerModelInfo model;
        model.AccountAuth = authority;
        session.Player().SetModelInfo(model);
    }
};

TEST_F(ChatLogicTest, KeepsTheLatestLinesOfEachChannel) {
    PDFriendInfoResult enemy;
    enemy.Cmd = PDFriendInfoResult::BlackList;
    enemy.FriendData.Relation.CharGUID = 300;
    EXPECT_EQ(session.Tell(enemy), "OnFriendAddBlack(300)");
    // A line from the blacklist is dropped before it gets an index, which is why the numbering
    // below still starts at 0.
    EXPECT_EQ(Hear(1, "buy", 300), "");

    for (int i = 0; i < 41; ++i) EXPECT_EQ(Hear(1, "hello"), "OnRecvChatMessage()");
    ASSERT_EQ(chat.GetChatList(1)->size(), 40u);
    EXPECT_EQ(chat.GetChatList(1)->front()->Index, 1);
    EXPECT_EQ(chat.GetChat(0), nullptr);
    EXPECT_EQ(chat.GetChat(-1), nullptr);
    const auto kept = chat.GetChat(1); // by a script
    Hear(2, "other");
    EXPECT_EQ(chat.GetChatList(1)->front()->Index, 1);
    EXPECT_EQ(chat.GetChatList().front()->Index, 2);
    EXPECT_EQ(kept->GetMsg(), "hello");

    EXPECT_EQ(Hear(11, "?"), "");
    EXPECT_EQ(Hear(255, "?"), "");
    EXPECT_EQ(chat.GetChatList(11), nullptr);
    session.Client().Stop();
    EXPECT_TRUE(chat.GetChatList(1)->empty() && chat.GetChatList().empty());
}

TEST_F(ChatLogicTest, WhatIsSaidIsShownAsText) {
    StringChecker::Instance().AddRule(CHK_CHAT_CONT, "bad");
    const std::string broken = "<link=\"4,0\"><x= {0}{4} \xF0\x9F";
    // Columns are the channel, the show type, the voice length, what was said and what must be
    // shown. The word filter works without regard to case, and here only on channel 1 with show
    // type 0.
    const struct {
        uint8_t chat_type, show_type;
        uint32_t voice; // milliseconds, or 0
        std::string said, shown;
    } lines[] = {
        {1, 0, 0, "a BAD word", "a *** word"},
        {3, 0, 0, "a bad word", "a bad word"},
        {8, 0, 0, "a bad word", "a bad word"},
        {1, 1, 0, "a bad word", "a bad word"},
        {1, 0, 0, broken, "<link=\"4,0\"><x= {0}{4} \uFFFD"}, // the end of a character is missing
        {1, 0, 2500, "", "<link=\"4,5\"><x=115></link>2秒"},
        {1, 0, 999, "bad {0}</link>", "<link=\"4,6\"><x=115></link>0秒\n*** {0}</link>"},
    };
    std::string told;
    session.graphics.Watch<PDChat>([&](const PDChat& chat) { told = chat.GetMsg(); });
    for (const auto& [chat_type, show_type, voice, said, shown] : lines) {
        PDChatToClient line = Line(chat_type, said);
        line.ShowType = show_type;
        if (voice != 0) line.Voice.SetFileID("file");
        line.Voice.Time = voice;
        session.Tell(line);
        // The listener and the stored line must agree, so the text is finished before anyone is
        // told.
        EXPECT_EQ(told, shown);
        EXPECT_EQ(chat.GetChatList().back()->GetMsg(), shown);
    }

    session.Client().GetClientConfig()->SetVoiceString("s");
    PDChat line = Line(1, "");
    line.Voice.SetFileID("file");
    line.Voice.Time = 3000;
    chat.AddMsg(line);
    EXPECT_TRUE(chat.GetChatList().back()->GetMsg().ends_with("</link>3s"));
}

TEST_F(ChatLogicTest, SomeLinesAreNotForAll) {
    session.Player().SetCampID(2);
    PDChatToClient line = Line(7, "camp");
    line.CampID = 3;
    // The line for the other camp takes no index either, so the next one is still 0.
    EXPECT_EQ(session.Tell(line), "");
    line.CampID = 2;
    EXPECT_EQ(session.Tell(line), "OnRecvChatMessage()");
    // With this set the line is told and kept in its channel, but stays out of the common list.
    line.ShowPos = 1; // a script's own line
    chat.AddMsg(line);
    EXPECT_EQ(session.graphics.Take(), "OnRecvChatMessage()");
    EXPECT_EQ(Show(*chat.GetChatList(7)), "0camp|1camp|");
    EXPECT_EQ(Show(chat.GetChatList()), "0camp|");
    EXPECT_EQ(session.Tell(PDChatNotify()), "OnChatNofity()");
}

TEST_F(ChatLogicTest, ScriptsAddAndRemoveLinesWhileTheyAreTold) {
    session.graphics.Watch<PDChat>([&](const PDChat& line) {
        // Without this check the answer added below would bring on another answer, and so on
        // without end.
        if (line.GetMsg() != "ping") return;
        // Removes every line containing an i, including the one being told right now. Its text
        // must remain readable until the listener returns.
        chat.RemoveMsg("i");
        chat.AddMsg(Line(2, "pong"));
        EXPECT_EQ(line.GetMsg(), "ping");
    });
    Hear(1, "hi");
    Hear(1, "ho");
    EXPECT_EQ(Hear(1, "ping"), "OnRecvChatMessage() OnRecvChatMessage()");
    EXPECT_EQ(Show(*chat.GetChatList(1)), "1ho|");
    EXPECT_EQ(Show(chat.GetChatList()), "1ho|3pong|");
    Hear(1, "");
    // An empty text is found in ho and pong, but the line that is empty itself stays.
    chat.RemoveMsg("");
    EXPECT_EQ(Show(chat.GetChatList()), "4|");
}

TEST_F(ChatLogicTest, Sends) {
    session.Get<OtherLogic>().GetVipBox().VipMember.Timeout = INVALID_ID;
    session.Player().GetPlayerDetail().Detail.ExtProp[PlayerPropertyType::VIP_LEVEL] = 3;
    session.Player().SetLevel(39);
    VoiceInfo voice;
    voice.SetFileID("file");
    // The leading space keeps this from being a command, and it is sent unchanged. With an empty
    // alias the player's own name is used.
    chat.OnChat_Request(4, " !!no command", 200, "", "Bob", &voice);
    const PDChat line = session.Receive<PDChat>();
    EXPECT_EQ(line.ChatType, 4);
    EXPECT_EQ(line.GetMsg(), " !!no command");
    EXPECT_EQ(line.CharName.GetString(), "Player1");
    EXPECT_EQ(line.TargetCharName.GetString(), "Bob");
    EXPECT_EQ(line.TargetCharGUID, 200u);
    EXPECT_EQ(line.OwnerCharGUID, LogicSession::PlayerGUID);
    EXPECT_EQ(line.CharLevel, 39);
    EXPECT_EQ(line.CharVipLevel, 3);
    EXPECT_EQ(line.Voice.GetFileID(), "file");
    EXPECT_EQ(line.CreateTime, INVALID_ID);

    chat.OnChat_Request(2, "hi", INVALID_ID, "Alias", "", nullptr);
    EXPECT_EQ(session.Receive<PDChat2>().CharName.GetString(), "Alias");
    for (const uint8_t chat_type : {0, 1, 11}) Say(chat_type, "hi");
    session.Client().GetNetHandler().Flush();
    // The IDs stand in the order of the channels 0, 1 and 11. Channel 11 can be sent to, although
    // lines received on it are not kept.
    EXPECT_EQ(session.server.ReceiveIds(), (std::vector{528, 533, 533}));
}

TEST_F(ChatLogicTest, OnlyGameMastersCommand) {
    Say(2, "!! createitem 5 1");
    // Without authority the text is not sent as ordinary chat either.
    EXPECT_EQ(session.Sent(), "");
    SetAuthority(1);
    // The ideographic space and the plain ones around the command are trimmed, which leaves abc
    // with its length of 3.
    Say(2, "!!\u3000 abc ");
    EXPECT_EQ(session.Sent(), "534:03000000616263");
    // Neither command reaches the server, and in the second the word isn't even at the start.
    Say(2, "!!fashionput 5");
    chat.OnGMCmd_Request("x fashionput");
    EXPECT_EQ(session.Sent(), "");
}

TEST_F(ChatLogicTest, LinkedItemsAreFetchedOnce) {
    std::string answers;
    const auto ask = [&](uint64_t item_id, const std::string& who) {
        // Takes who by value because the callback runs long after ask() has returned. A missing
        // item is written with a minus after its box index.
        chat.GetChatItem_Request(item_id, [&, who](uint32_t box_idx, const base::Shared<const DItem>& item) {
            answers += who + ":" + std::to_string(static_cast<int32_t>(box_idx)) + (item ? "" : "-") + " ";
        });
        return session.Sent();
    };
    const auto tell = [&](uint64_t item_id) {
        PDGetChatItemResult result;
        result.ItemInfo.ItemGUID = item_id;
        return session.Tell(result);
    };
    const auto fail = [&](uint64_t item_id) {
        PDError error;
        error.Error = ERR_GET_CHAT_ITEM_INFO;
        error.Arg1 = item_id;
        return session.Tell(error);
    };
    ItemLogic& items = session.Get<ItemLogic>();

    // An answer nobody waits for must not take up a slot in box 4.
    tell(50); // nobody has asked
    tell(INVALID_ID);
    EXPECT_EQ(items.GetItem(4, 0), nullptr);
    EXPECT_EQ(ask(INVALID_ID, "x"), "");
    chat.GetChatItem_Request(50, nullptr);
    EXPECT_EQ(ask(50, "a"), "531:01000000000000003200000000000000");
    // While item 50 is awaited, a second request is not sent, and its callback is not kept: b is
    // missing from the answers.
    EXPECT_EQ(ask(50, "b"), "");
    ask(51, "c");
    for (const uint64_t item_id : {51, 50, 50}) EXPECT_EQ(tell(item_id), "");
    // Item 50 already lies in box 4, so the callback gets slot 1 at once and nothing is sent.
    EXPECT_EQ(ask(50, "d"), "");
    EXPECT_EQ(answers, "c:0 a:1 d:1 ");
    EXPECT_EQ(items.GetItem(4, 1)->ItemGUID, 50u);
    EXPECT_EQ(items.GetItem(4, 2), nullptr);

    // A callback that asks again is heard again.
    answers.clear();
    // The waiting entry must be gone before the callback runs, or the new request would be taken
    // for a repeated one and dropped. The second error therefore reaches \"again\" with index -1
    // and no item, and the third finds nobody.
    chat.GetChatItem_Request(60, [&](uint32_t, const base::Shared<const DItem>&) { ask(60, "again"); });
    EXPECT_EQ(fail(60), "");
    EXPECT_EQ(fail(60) + fail(60), "");
    EXPECT_EQ(answers, "again:-1- ");

    ask(80, "lost");
    session.server.Close();
    session.Step();
    session.EnterScene();
    EXPECT_NE(ask(80, "f"), "") << "the answer went with the connection";

    ask(70, "late");
    // After this time both the waiting request and the items already fetched are forgotten. The
    // late answer for 70 is ignored, and 50 has to be asked for again and gets slot 0.
    session.Step(600000);
    tell(70);
    EXPECT_EQ(items.GetItem(4, 0), nullptr);
    EXPECT_NE(ask(50, "e"), "");
    tell(50);
    EXPECT_EQ(items.GetItem(4, 0)->ItemGUID, 50u);

    // The answer to an earlier session doesn't come any more, so the item is asked for again.
    ask(80, "gone");
    session.Client().Stop();
    session.EnterScene();
    // Fetched items outlive the end of a session, unlike the requests still waiting.
    EXPECT_EQ(items.GetItem(4, 0)->ItemGUID, 50u);
    EXPECT_NE(ask(80, "f"), "");
    tell(80);
    EXPECT_EQ(answers, "again:-1- e:0 f:1 ");
}

TEST_F(ChatLogicTest, WhatIsAskedWithoutAConnectionIsAskedAgain) {
    std::string answers;
    const auto ask = [&](const std::string& when) {
        chat.GetChatItem_Request(80, [](uint32_t, const base::Shared<const DItem>&) {});
        session.Get<BaseLogic>().FindTargetBaseInfo_Request(
            7, [&, when](const PDWorldClientToClientSC&) { answers += when + " "; }, -1);
        return session.server.ReceiveIds();
    };
    session.server.Close();
    session.Step();
    // A request that can't be sent must not be remembered as waiting, or the one made later with a
    // connection would be held back as a repeat.
    EXPECT_EQ(ask("down"), std::vector<int>());
    session.Start(RELOGIN_MODE_TYPE2);
    EXPECT_EQ(ask("connecting"), std::vector<int>());
    session.Step();
    // Clears what the login itself has sent, so that only the next requests are looked at.
    session.Sent();
    ask("up");
    EXPECT_NE(session.Sent().find("531:"), std::string::npos);
    PDWorldClientToClientSC person;
    person.Cmd = PDWorldClientToClientSC::PlayerBaseInfo;
    person.SetArg_INT64(0, 7);
    session.Tell(person);
    // The callbacks given before the connection stood are not called, even though they asked for
    // the same player 7.
    EXPECT_EQ(answers, "up ");
}
