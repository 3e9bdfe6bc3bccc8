/*
 * Checks messages about the player, teams, friends, ranks, gifts and NPC services, mostly by
 * comparing written bytes with hex patterns. Several records carry a flag field that decides which
 * optional fields travel, so their size varies and reading touches just the flagged ones. Others
 * are containers or shared instances, where the tests fix what a clean-up, a deletion or a lookup
 * leaves behind.
 */
#include "logic/protocol/player/PlayerMessages.h"

#include "logic/protocol/activities/DonateMessages.h"
#include "logic/protocol/activities/RankMessages.h"
#include "logic/protocol/items/EquipmentMessages.h"
#include "logic/protocol/player/ObjectMessages.h"
#include "logic/protocol/player/SceneObjectMessages.h"
#include "logic/protocol/quests/NpcMessages.h"
#include "logic/protocol/quests/QuestMessages.h"
#include "logic/protocol/social/FriendMessages.h"
#include "logic/protocol/social/RecruitMessages.h"
#include "logic/protocol/social/TeamMessages.h"
#include "support/logic/RecordLayout.h"

using namespace ClientLogic;

// These are the smallest forms: lists and texts are empty and optional fields are left out.
// PlayerRankClientDataBase writes 112 bytes here and grows as flags are set.
TEST(PlayerMessages, Layouts) {
    EXPECT_LAYOUT(PDNpcService, 8, "FF*5 00*3");
    EXPECT_LAYOUT(PDNpcServiceResult, 7, "00*7", "00*4 FF 00*2");
    EXPECT_LAYOUT(PDNpcServiceAddItemResult, 10, "FF*6 00*3 FF");
    EXPECT_LAYOUT(PDNpcInfo, 30, "00 FF*8 00*21");
    EXPECT_LAYOUT(PDPlayerToClientSC, 11, "00 FFFF 00*8");
    EXPECT_LAYOUT(PDUseItem, 42, "FF*8  FF*5 00*3  FF*4 00*16 FF*6");
    EXPECT_LAYOUT(PDTransmission, 5, "00 FFFF0000");
    EXPECT_LAYOUT(PDQuestClientHookEvent, 13, "FF*13");
    EXPECT_LAYOUT(PDItemFashion, 14, "FF*14");
    EXPECT_LAYOUT(PDForceFieldTrigger, 16, "00*16", "00*12 FF*4");
    EXPECT_LAYOUT(PDTouchObjResult, 8, "00*8", "FF*8");
    EXPECT_LAYOUT(PDReqObjBaseInfoResult, 11, "FF*4 00*4 FFFF 00");
    EXPECT_LAYOUT(PDOpenDynamicObstacles, 9, "00*9");

    EXPECT_LAYOUT(PDTeamInvite, 21, "FF*21");
    EXPECT_LAYOUT(PDInviteInfo, 112, "FF*8 00*56 FF*12 00*31 FF*5");
    EXPECT_LAYOUT(PDTeamInviteReturn, 22, "FF*8 00 FF*13");
    EXPECT_LAYOUT(PDTeamJoinReturn, 17, "FF 00*7 FF*8 00");
    EXPECT_LAYOUT(PDApplyListResult, 3, "FF 0000");
    EXPECT_LAYOUT(PDTeamFightMessage, 5, "BA0B0000 00");
    EXPECT_LAYOUT(PDRecruitListResult, 11, "FF*4 00*4 0000 FF");
    EXPECT_LAYOUT(CopySceneTeamInfo, 83, "FF*27 00*56");

    EXPECT_LAYOUT(PDFriendCmd, 11, "FF*9 00*2");
    EXPECT_LAYOUT(DFriendRelationClient, 160, "FF*9 00 FF*4  00*68 FF*10 00*65  00 FF*2");
    EXPECT_LAYOUT(PlayerRankClientDataBase, 112, "00*56 FF*3 0000  FF*35 00*8  00 00 FFFF 01000000");
}

TEST(PlayerMessages, LockCountsMoreThanTravels) {
    PDItemLockInfo lock;
    // Eight, one, four and one byte are used, 14 in total, and the EE bytes behind them stay
    // unread. GetSize still says 17, so for this message it is not the number of bytes on the
    // wire.
    EXPECT_EQ(ReadFrom(lock, "0500000000000000 02 07000000 01" + Hex("EE*20")), 14);
    EXPECT_TRUE(lock.IsLock);
    EXPECT_EQ(lock.GetSize(), 17u);
}

TEST(PlayerMessages, FieldsInTheirPlaces) {
    PDItemHorse horse;
    horse.Opt = PDItemHorse::TypeStar;
    horse.HorseID = 1001;
    horse.Timeout = 0;
    horse.HorseType = 2;
    horse.Param = 3;
    // 1001 is 3E9 in hex and travels as E9030000. The values sit in the order in which they are
    // assigned here, with Opt and HorseType in one byte each.
    EXPECT_EQ(Written(horse), Hex("06 E9030000 00000000 02 03000000"));

    PDClientDataFlag flag;
    flag.FlagIndex = 5;
    flag.Value = true;
    EXPECT_EQ(Written(flag), "050001");
}

TEST(PlayerMessages, AModelFlagsWhatDiffers) {
    // Lists the numbers of the set bits with a blank after each, which is why the expected texts
    // end in a blank.
    const auto flags = [](PDPlayerModelInfo& info) {
        std::string bits;
        for (int32_t i = 0; i < info.UpdateFlag.GetMaxNum(); ++i)
            if (info.UpdateFlag[i]) bits += std::to_string(i) + " ";
        return bits;
    };
    PDPlayerModelInfo info;
    // Without an argument the model is compared with the defaults, so the four changes below add
    // four flags to bit 0.
    info.CreateUpdateFlag();
    EXPECT_EQ(flags(info), "0 ") << "always the id";
    info.Sex = 2;
    info.ModelList.Model[3].Info = 5;
    info.HorseList.HorseFoot.HorseID = 6;
    info.CharName.SetString("Tom");
    info.CreateUpdateFlag();
    EXPECT_EQ(flags(info), "0 2 6 8 19 ");
    const PDPlayerModelInfo before = info;
    info.Sex = 1;
    // Against an earlier model just the differences count: Sex is 2 there and 1 here. The flags
    // are built anew, so 6, 8 and 19 from the call before are gone.
    info.CreateUpdateFlag(before);
    EXPECT_EQ(flags(info), "0 2 ");
}

TEST(NpcMessages, ArgumentsAreWidened) {
    PDNpcService service;
    // Setting the third argument first makes the count 3 at once. The short -1 keeps its sign and
    // becomes eight FF, while the byte 255 becomes FF and seven zeros. Index 7 is ignored, and of
    // the 70 letters 64 (40 hex) are kept.
    service.SetArg_Short(2, -1);
    service.SetArg_Byte(0, 255);
    service.SetArg(1, -2);
    service.SetArg(7, 1); // there is no such place
    service.CmdStrArg.SetString(std::string(70, 'a'));
    EXPECT_EQ(Written(service), Hex("FF*5 00  03 FF 00*7 FE FF*7 FF*8  40 61*64"));

    // This shared instance is not cleared when it is fetched: the 3 is still there on the second
    // call. The test therefore cleans up by itself, or the value would reach whoever uses it next.
    PDNpcService::GetNpcServiceInstance().CmdID = 3;
    EXPECT_EQ(PDNpcService::GetNpcServiceInstance().CmdID, 3);
    PDNpcService::GetNpcServiceInstance().CleanUp();
}

TEST(DonateMessages, GiftsOutlastACleanUp) {
    DonateInfo request;
    EXPECT_EQ(Written(request), Hex("FF*20 00*13"));
    DonateChipInfo gift;
    gift.DonaterID = 7;
    gift.Favor = 1;
    request.DonateChipList.Add(gift);
    // 18420 seconds, shown as 05:07, hours and minutes.
    request.Time = 5 * 3600 + 7 * 60;
    request.RequesterID = 9;
    EXPECT_EQ(request.ToString(),
              "Count:4294967295 Time:05:07 请求者id:9 物品id:4294967295 个数:0 已经获得个数:0 点赞次数:0");
    request.CleanUp();
    // Time and RequesterID are back at their defaults, but the list still counts one gift of 13
    // bytes. Whoever reuses a request has to empty the list separately.
    EXPECT_EQ(Written(request), Hex("FF*20 00*12 01  07 00*11 01"));
    EXPECT_EQ(gift.ToString(), "捐献者id:7,捐献个数:0 已点赞");
}

TEST(TeamMessages, DetailHoldsWhatItsFlagsSay) {
    PDMemberDetail detail;
    detail.HP = 5;
    // The flag byte 10 hex has bit 4 alone, so two bytes of Level follow (80 is 5000). HP was not
    // sent and keeps its 5: reading merges into the record instead of resetting it.
    EXPECT_EQ(ReadFrom(detail, "10 5000"), 3);
    EXPECT_EQ(detail.Level, 80);
    EXPECT_EQ(detail.HP, 5);
    EXPECT_EQ(detail.GetSize(), 3u);
    // With five flags set the same record writes 1 + 8 + 4 + 4 + 4 + 2 = 23 bytes.
    detail.UpdateFlag.GetData()[0] = 0x1F;
    EXPECT_EQ(Written(detail), Hex("1F FF*8 05000000 01000000 00000000 5000"));
}

TEST(RankMessages, LineHoldsWhatItsFlagsSay) {
    PlayerRankClientDataBase line;
    const std::string head = Hex("00*56 FF*3 0000  FF*35 00*8");
    // Flags 05 are bits 0 and 2. The fixed 112 bytes are followed by Fight in four bytes and by
    // the guild name in 65, without a length in front. GuildID and GuildLevel are not flagged and
    // keep -1 and 1.
    EXPECT_EQ(ReadFrom(line, head + Hex("05 02 0300 04000000  64000000 61*65")), 112 + 4 + 65);
    EXPECT_EQ(line.Fight, 100);
    EXPECT_EQ(line.GuildName.GetString(), std::string(65, 'a'));
    EXPECT_EQ(line.GuildID, -1);
    EXPECT_EQ(line.GuildLevel, 1);
    line.UpdateFlag.GetData()[0] = 0x0F;
    // The two further flags add ten bytes: 112 + 4 + 65 + 10 = 191.
    EXPECT_EQ(line.GetPacketSize(), 191u);
}

TEST(FriendMessages, Commands) {
    PDFriendCmd command;
    command.Cmd = PDFriendCmd::GetLists;
    command.SetArg(0, 7);
    EXPECT_EQ(Written(command), Hex("FF*8 04 01 07 00*7 00"));

    PDFriendCmdResult result;
    ReadFrom(result, Hex("06 05  09 00*7  00*8  50000201 00*4  03 00*7  FF*8  00"));
    // The third of five arguments packs three numbers into one int: 50000201 is 0x01020050, with 1
    // in the top byte, 2 in the next and 80 in the low half.
    EXPECT_EQ(result.GetArg(2), 1 << 24 | 2 << 16 | 80);
    EXPECT_EQ(result.GetArg_INT64(4), -1);
}

TEST(FriendMessages, ListsCloseTheGap) {
    PDFriendInfoListResult lists;
    DFriendRelationClient player;
    for (uint64_t guid : {1, 2, 3}) {
        // The list keeps copies, so one object can serve for the three entries.
        player.Relation.CharGUID = guid;
        lists.KillList.Add(player);
    }
    EXPECT_FALSE(lists.DelKillRelation(4));
    // Guid 2 is in the kill list alone, so the friend list reports that it removed nothing.
    EXPECT_FALSE(lists.DelFriendRelation(2));
    EXPECT_TRUE(lists.DelKillRelation(2));
    EXPECT_EQ(lists.KillList.GetSize(), 2);
    // The entry behind the deleted one moves down, so positions and references taken before a
    // deletion may name another player afterwards.
    EXPECT_EQ(lists.KillList[1].Relation.CharGUID, 3u);
    // A hit refers to the entry inside the list. A miss gives an invalid entry rather than null,
    // so callers test IsValid; INVALID_ID matches nothing.
    EXPECT_EQ(&lists.GetKillRelationClient(3), &std::as_const(lists).KillList[1]);
    EXPECT_FALSE(lists.GetBlockRelationClient(3).IsValid());
    EXPECT_FALSE(lists.GetKillRelationClient(INVALID_ID).IsValid());
}
