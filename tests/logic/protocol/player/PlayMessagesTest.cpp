/*
 * Checks the wire format of login, movement, combat, item, chat and tunnel messages. Records are
 * filled, written and compared with hex patterns, or read from hex, where ReadFrom returns the
 * number of bytes used. Much of it concerns limits: texts that are cut, lists that are too long,
 * and counts out of range. Written returns hex text, so one byte takes two characters.
 */
#include "logic/protocol/combat/CombatMessages.h"
#include "logic/protocol/combat/SkillMessages.h"
#include "logic/protocol/items/ItemMessages.h"
#include "logic/protocol/player/LoginMessages.h"
#include "logic/protocol/player/MoveMessages.h"
#include "logic/protocol/player/TunnelMessages.h"
#include "logic/protocol/social/ChatMessages.h"
#include "support/logic/RecordLayout.h"

using namespace ClientLogic;

namespace {
// An empty item of 117 bytes, shared by the patterns of the messages that carry one. PDUpdateItem
// is 13 bytes of its own plus this, 130 in total.
const std::string Item = "FF*12 00*2 FF*4  00*3 FF*4  00*5  FF*5 00*25  FF*8 00*40  00  FF*8";
}

// Where a row has two patterns, the first is what a new record writes and the second is a further
// state of the same size.
TEST(PlayMessages, WhatNewOnesWrite) {
    EXPECT_LAYOUT(PDClientRegisterResult, 16, "FF*4 00*8 FF*3 7F");
    EXPECT_LAYOUT(PDAccountLogin, 147, "00*147", "00*134 01*4 00*8 01 01"); // the challenge and the device stay
    EXPECT_LAYOUT(PDAccountReLogin, 77, "00*61 FF*8 00*8");
    EXPECT_LAYOUT(PDAccountLoginResult, 89, "00*61 FF*12 00*16");
    EXPECT_LAYOUT(PDCreateCharResult, 89, "01 00*3 FF*8 00*56 FF*12 01 0000 0100 00*4");
    EXPECT_LAYOUT(PDEnterSceneNotify, 40, "FF*16 00*16 FF*8");
    EXPECT_LAYOUT(PDEnterSceneConfirm, 4, "00*4", "FF*4");
    EXPECT_LAYOUT(PDChat, 159, "00*112 FFFF 00 FF*34 00 FF 00*6 FFFF");
    EXPECT_LAYOUT(PDChatNotify, 74, "00*56 FF*13 00*3 FFFF");
    EXPECT_LAYOUT(PDUpdateItem, 130, "00*5 FF*5 00*3 " + Item);
    EXPECT_LAYOUT(PDSwapItem, 16, "00*16", "01*5 00*3 01*5 00*3"); // both stay
    EXPECT_LAYOUT(PDItemRewardNoticeResult, 12, "FF*11 00");
    EXPECT_LAYOUT(PDUseSkillResult, 41, "FF*8 00 FF*4 00*12 FF*4 00*12");
    EXPECT_LAYOUT(SkillLevelUp_Info, 6, "FF*4 FF00");
    EXPECT_LAYOUT(PDSkillSlotChange, 21, "FF*9 00 FF*8 00 0100");
    EXPECT_LAYOUT(PDCDInfo, 9, "FFFF0000 00*5");
    EXPECT_LAYOUT(PDObjEffect, 29, "FF*15 00*14");
    EXPECT_LAYOUT(PDMoveUpdatePos, 30, "FF*4 00*25 FF");
    EXPECT_LAYOUT(PDWorldClientToClientSC, 4, "FF 00*3");
    EXPECT_LAYOUT(PDCommonServerToClientSC, 6, "FFFF 00*4");
}

TEST(PlayMessages, FieldsInTheirPlaces) {
    PDMoveTo move;
    move.ObjID = 7;
    move.SrcPos.Init(1, 0, 2);
    move.NodeList.Add(POS(3, 4));
    // The order on the wire is that of the record, not of the assignments: the node list comes
    // before SrcPos. Coordinates are floats with the low byte first, so 3 is 00004040, 4 is
    // 00008040, 1 is 0000803F and 2 is 00000040.
    EXPECT_EQ(Written(move), Hex("07000000 01 00*4 00004040 00008040 01 00*4 00*4 0000803F 00000040 FF*4"));

    PDDamageInfo damage;
    damage.DmgFlag.Set(0, true);
    damage.DmgFlag.Set(1, true);
    damage.SkillID = 1;
    damage.EffectID = 2;
    damage.TargetID = 3;
    damage.CasterID = 4;
    damage.Dmg = -5;
    damage.DmgType = 6;
    damage.DmgClass = 7;
    // Flags 0 and 1 are bits of one byte, 1 + 2 = 3. EffectID takes two bytes, and the negative
    // damage travels as FBFFFFFF.
    EXPECT_EQ(Written(damage), Hex("03 01000000 0200 03000000 04000000 FBFFFFFF 06 07"));

    PDSellItemBatch sale;
    sale.SellItemList.Add(BOX_POS(2, 5));
    // After the two-byte count the second argument of BOX_POS goes first, in four bytes; the 2
    // follows in one byte, with three zero bytes behind it.
    EXPECT_EQ(Written(sale), Hex("0100 05000000 02 000000"));

    PDCDList cooldowns;
    // One count byte and two entries of nine bytes give 19. E8030000 is 1000, and the id of
    // FFFFFFFF makes the second entry invalid.
    EXPECT_EQ(ReadFrom(cooldowns, "02 05000000 E8030000 00 FFFFFFFF 02000000 01"), 19);
    EXPECT_EQ(cooldowns.CdList[0].TotalTime, 1000u);
    EXPECT_FALSE(cooldowns.CdList[1].IsValid());
}

TEST(PlayMessages, ChatLine) {
    PDChat line;
    line.SetMsg("0123456789");
    line.Args.Set(1, 5);
    line.Voice.SetFileID("abcdefghijklmnopqrst");
    line.Index = 3;
    // An empty line takes 159 bytes; 10 of text, two arguments of eight and 20 of file id bring it
    // to 205. The comparison starts behind the first 149 bytes, at the length of the text.
    EXPECT_EQ(line.GetSize(), 205u);
    EXPECT_EQ(Written(line).substr(2 * 149), Hex("0A 30 31 32 33 34 35 36 37 38 39 FF 02 FF*8 05 00*7 14") +
                                                 base::ToHex("abcdefghijklmnopqrst") + Hex("00*4 FFFF"));

    // Times puts a blank after each repetition, so this makes 40 * 3 = 120 bytes and the two of
    // the last character. The text holds 121 (79 hex), and the length byte and the FF behind the
    // text make up the 123 bytes compared.
    line.SetMsg(Times(40, "ab") + "é"); // only one half fits
    EXPECT_EQ(Written(line).substr(2 * 149, 2 * 123), Hex("79 " + Times(40, "616220") + "C3 FF"));

    PDChat other;
    EXPECT_FALSE(other.Equals(line));
    other.CopyFrom(line);
    EXPECT_TRUE(other.Equals(line)) << "the number of the line is copied, though it doesn't travel";
}

TEST(PlayMessages, RewardNotice) {
    PDItemRewardNoticeResult notice;
    // A line takes nine bytes. The one ending in 01 stops there, while the one ending in 03 is
    // followed by a whole item, 9 + 117 = 126.
    const std::string first = "0A000000 02000000 01", whole = "0B000000 01000000 03 " + Item;
    EXPECT_EQ(ReadFrom(notice, Hex("19 01 FF*9 02 " + first + " " + whole)), 12 + 9 + 126);
    EXPECT_EQ(notice.ItemList[1].ItemID, 11u);
    EXPECT_EQ(notice.GetSize(), 147u);

    EXPECT_EQ(notice.FindClientItemList(notice.ItemList[0]), nullptr);
    notice.ClientItemList.push_back(notice.ItemList[1]);
    // The two lines are stored in reverse, so the match at index 1 shows that the search goes by
    // content and not by position. CleanUp leaves this client-side list alone.
    notice.ClientItemList.push_back(notice.ItemList[0]);
    EXPECT_EQ(notice.FindClientItemList(notice.ItemList[0]), &notice.ClientItemList[1]);
    notice.CleanUp();
    EXPECT_EQ(notice.ClientItemList.size(), 2u);

    // An overlong list is dropped whole: reading stops after the 12 bytes of the head, and the
    // list ends up empty.
    EXPECT_EQ(ReadFrom(notice, Hex("19 01 FF*9 0B " + Times(11, first))), 12) << "eleven lines are too many";
    EXPECT_TRUE(notice.ItemList.IsEmpty());
}

TEST(PlayMessages, EffectListEndsAtItsCapacity) {
    const std::string effect = "0500 01 00*7 0100 00*4 00*8 ";
    PDObjEffectList effects;
    // Unlike the reward list, this one is cut: of the announced 70 effects (46 hex) 64 are read,
    // 24 bytes each, and Count is corrected to 64.
    EXPECT_EQ(ReadFrom(effects, Hex("07000000 46000000 " + Times(70, effect))), 8 + 64 * 24);
    EXPECT_EQ(effects.Count, 64);
    EXPECT_EQ(effects.ObjEffectList[63].EffectID, 5);

    // Count can be set past the array or below zero. Size and writing both clamp it to 0..64, so
    // that they agree with each other.
    effects.Count = 70;
    EXPECT_EQ(effects.GetSize(), 8u + 64 * 24);
    EXPECT_EQ(Written(effects), Hex("07000000 40000000 " + Times(64, effect)));
    effects.Count = -3;
    EXPECT_EQ(Written(effects), Hex("07000000 00000000"));
    EXPECT_EQ(effects.GetSize(), 8u);
}

TEST(PlayMessages, CommandTunnels) {
    PDClientToWorldClientCS& world = PDClientToWorldClientCS::GetIns();
    world.Cmd = PDClientToWorldClientCS::ReCharName;
    world.SetArg(0, -1);
    world.StrArg.SetString("ab");
    EXPECT_EQ(Written(world), Hex("0A 01 FF*8 02 6162"));
    // Asking for the instance clears it, so a command has to be written before GetIns is called
    // again.
    EXPECT_EQ(Written(PDClientToWorldClientCS::GetIns()), Hex("FF 00 00")) << "nothing is left of the one before";

    PDClientToPlayerCS player;
    player.CmdID = PDClientToPlayerCS::FullSign;
    // The byte is widened without a sign and travels as 255, FF and seven zeros, not as -1.
    player.SetArg_BYTE(1, 0xFF);
    player.SetArg(3, 1); // there are three
    EXPECT_EQ(Written(player), Hex("0A 02 FF*8 FF 00*7"));

    PDCommonClientToServerCS script;
    script.PacketID = 1;
    PacketStream body;
    body.Init(script.CommonBuff.ToArray());
    body.WriteUShort(0x0203);
    body.WriteByte(4);
    // The stream writes straight into the array of CommonBuff, which knows nothing of it. Without
    // SetSize the three bytes would not be counted; with it the size is 2 + 4 + 3 = 9.
    script.CommonBuff.SetSize(body.GetWriteSize());
    EXPECT_EQ(Written(script), Hex("0100 03000000 030204"));
    EXPECT_EQ(script.GetSize(), 9u);
}
