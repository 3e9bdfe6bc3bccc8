/*
 * Compares the bytes that activity, mail, guild and profile messages write with literal hex
 * patterns. New records are checked by size and default bytes, filled ones field by field, and one
 * command is also read back from bytes. In the patterns a byte followed by a star and a number is
 * repeated that often, and numbers travel with their low byte first.
 */
#include "logic/protocol/activities/AchieveMessages.h"
#include "logic/protocol/activities/CarnivalMessages.h"
#include "logic/protocol/activities/CarnivalNewsMessages.h"
#include "logic/protocol/activities/RankMessages.h"
#include "logic/protocol/activities/WelfareMessages.h"
#include "logic/protocol/items/CollectionMessages.h"
#include "logic/protocol/items/ShopMessages.h"
#include "logic/protocol/player/OtherPlayerMessages.h"
#include "logic/protocol/player/SceneEventMessages.h"
#include "logic/protocol/quests/DailyQuestMessages.h"
#include "logic/protocol/social/GuildMessages.h"
#include "logic/protocol/social/MailMessages.h"
#include "support/logic/RecordLayout.h"

using namespace ClientLogic;

// The size must equal the length of the pattern: in PDAchieveUpdate 4 bytes of FF and 9 of 00 make
// 13. FF runs are fields that start at -1, and lists and texts show up as zero counts. In
// PDRetrieveUpdate each 07 is the low byte of an eight-byte 7.
TEST(ActivityMessages, WhatNewOnesWrite) {
    EXPECT_LAYOUT(PDTitleUpdate, 9, "FF*9");
    EXPECT_LAYOUT(PDAchieveUpdate, 13, "FF*4 00*9");
    EXPECT_LAYOUT(PDFashionBoxUpdate, 16, "FF*10 00*6");
    EXPECT_LAYOUT(PDMallItemList, 6, "00*2 FF*4");
    EXPECT_LAYOUT(PDRetrieveUpdate, 33, "FF*6 00*2 FF*4 00 07 00*7 07 00*11");
    EXPECT_LAYOUT(PDCarnivalPlayerStatus, 30, "FF*11 00*11 FF*4 00*4");
    EXPECT_LAYOUT(PDMailList, 10, "00 FF*8 00");
    EXPECT_LAYOUT(PDMailSend, 22, "FF*18 00*4");
    EXPECT_LAYOUT(PDAcceptRepeatQuest, 1, "00", "FF");
    EXPECT_LAYOUT(PDBoard, 8, "0000 FF 0000 01 FFFF");
    EXPECT_LAYOUT(PDMonthCard, 13, "FF 00*4 FF*8");
    EXPECT_LAYOUT(PDGuildMemberStatus, 17, "FF*13 00*4");
    EXPECT_LAYOUT(PDGuildList, 6, "FF 00*5");
    EXPECT_LAYOUT(PDGuildCmdPendRedPacketSC, 21, "FF*15 00*6");
    EXPECT_LAYOUT(PDCarnivalNotifyMsg, 35, "FF*33 00*2");
    EXPECT_LAYOUT(PDGambItemMsg, 85, "FF*17 00*56 FF*12");
    EXPECT_LAYOUT(PDGambItemMsgList, 4, "00*4");
    EXPECT_LAYOUT(PDCarnival1v1RecordMsg, 139, "FF*4 00 FF*22 00*112");
    EXPECT_LAYOUT(PDDieHonorRecordMsgList, 5, "00*5");
    EXPECT_LAYOUT(PDGuildRankResult, 6, "FF*5 00");
    EXPECT_LAYOUT(PDPlayerRankPraiseResult, 7, "00*7");
    EXPECT_LAYOUT(PlayerRankClientData, 177, "00*56 FF*3 00*2 FF*35 00*10 FF*2 01 00*58 FF*10");
    EXPECT_LAYOUT(RankDataPraise, 10, "00*10", "FF*8 00*2");
    EXPECT_LAYOUT(PDDailyQuestUpdate, 12, "FF*4 00*8");
    EXPECT_LAYOUT(PDGetSuitBoxResult, 51, "00*50 01");
    EXPECT_LAYOUT(PDClientScriptEventEx, 65, "00*65");
    EXPECT_LAYOUT(PDAddExp, 13, "01 00*12");
}

TEST(ActivityMessages, WhatFilledOnesWrite) {
    PDGossip gossip;
    gossip.ObjID = 7;
    gossip.MenuID = 2;
    gossip.Arg = 9;
    EXPECT_EQ(Written(gossip), Hex("07000000 0200 09000000"));

    PDGuildCmd_WorldClient command;
    command.Cmd = 4;
    // Setting argument 1 raises the count to 2, so argument 0 travels too, as eight bytes of FF.
    // -2 follows as FE and seven FF, then the text with its length in front.
    command.SetArg(1, -2);
    command.StrArg.SetString("ab");
    EXPECT_EQ(Written(command), Hex("04 02 FF*8 FE FF*7 02 6162")) << "an argument that nobody set is invalid";
    command.SetArg(3, 5);
    EXPECT_EQ(command.Args.GetSize(), 2) << "there is no fourth one";

    PDMailSend mail;
    mail.SenderID = 1;
    mail.ReceiverID = 2;
    mail.TemplateID = 3;
    mail.Title.SetString("xxxxxxxxxxxxxxxxxxxxxxxxxxxxxxxxé"); // 34 bytes: the last character is cut in two
    mail.MailMsg.SetString("hi");
    mail.MailItemList.Add({.ItemGUID = 5});
    // The title has a one-byte length, 21 hex or 33, and ends in C3, the first half of the last
    // character. The mail text has a two-byte length, and the item list a one-byte count. Together
    // with the 18 bytes of ids that gives the 22 of an empty mail.
    EXPECT_EQ(Written(mail), Hex("01 00*7 02 00*7 0300 21 78*32 C3 0200 6869 01 05 00*7"));
    EXPECT_EQ(mail.GetSize(), 22u + 33 + 2 + 8);

    PDCombatDamage damage;
    damage.Opt = 1;
    damage.ObjID = 2;
    CombatDamageInfo one;
    one.CharGUID = 3;
    one.Damage = -1;
    damage.DamageList.Add(one);
    EXPECT_EQ(Written(damage), Hex("01 02000000 01 03 00*7 FF*8"));
}

TEST(ActivityMessages, CommandArgumentsAreNarrowed) {
    PDGuildCmd_Client command;
    // 27 bytes are read: command, count, three arguments of eight bytes and an empty text.
    ASSERT_EQ(ReadFrom(command, Hex("09 03 0201 00*6 050001 00*5 0700000001 00*3 00")), 27);
    // The getters cut off high bytes: 0x0102 read as a byte is 2, 0x010005 as a short is 5, and
    // 0x1'0000'0007 as an int is 7. Just GetArg_INT64 shows the whole value.
    EXPECT_EQ(command.GetArg_BYTE(0), 2);
    EXPECT_EQ(command.GetArg_Short(1), 5);
    EXPECT_EQ(command.GetArg(2), 7);
    EXPECT_EQ(command.GetArg_INT64(2), 0x1'0000'0007);
    // Index 3, right behind the last argument, answers -1, but 200 answers 0, so a caller cannot
    // rely on one value for a missing argument.
    EXPECT_EQ(command.GetArg(3), -1);
    EXPECT_EQ(command.GetArg(200), 0);
}

TEST(ActivityMessages, AnotherPlayersProfileIsCopiedWhole) {
    PDOtherPlayerInfoResult profile;
    profile.Value = 5;
    profile.GuildID = 6;
    profile.EquipBox.EquipBoxInfo.GetRef(3).ItemGUID = 7;
    profile.HorseList.HorseList[4].HorseID = 8;
    PDOtherPlayerInfoResult kept;
    kept.CopyFrom(profile);
    // Comparing the written bytes covers nested boxes as well. The item adds 117 bytes to the
    // size, while the horse fills a place that is already counted and adds nothing.
    EXPECT_EQ(Written(kept), Written(profile));
    EXPECT_EQ(kept.GetSize(), 1614u + 117) << "one item more than none";
}
