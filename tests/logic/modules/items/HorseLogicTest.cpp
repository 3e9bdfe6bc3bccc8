/*
 * Drives the horse logic from both sides: server results and notices go in, and the test checks
 * the notices to the interface, the horse box and the bytes sent back. Horses share state with the
 * equipment, since the ridden or ready horse has a piece in slot 13 of box 1, and some results
 * concern fashions instead. Sent() hands out the commands gathered so far and empties them, so
 * each check covers what was sent since the last one.
 */
#include "logic/modules/items/HorseLogic.h"

#include "logic/modules/items/ItemLogic.h"
#include "logic/protocol/items/EquipmentMessages.h"
#include "logic/protocol/player/PlayerMessages.h"
#include "support/logic/ConfigTables.h"
#include "support/logic/LogicSession.h"

using namespace ClientLogic;

struct HorseLogicTest : testing::Test {
    LogicSession session;
    ConfigTables tables;
    // References into the session, which is declared before them and therefore exists when they
    // are bound.
    HorseLogic& logic = session.Get<HorseLogic>();
    DHorseBox& box = logic.GetHorseBox();

    HorseLogicTest() {
        // The type picks the entry in IntensifyList: 31 and 34 share entry 0, and 32 uses entry 2.
        // Type 7 of horse 33 has no entry, so that horse can be owned but not grown.
        tables.Add("ItemHorse", R"(
            INT INT  INT
            ID  Type EquipID
            31  0    1000031
            34  0    1000034
            32  2    -
            33  7    -)");
        tables.Add("Equip", "INT BYTE\nID EquipSlot\n1000031 13\n1000034 13");
        tables.Add("Monster", "INT\nID\n700");
        session.EnterScene();
    }

    std::string Tell(uint8_t opt, int32_t horse_id, uint8_t type = 255, int32_t param = -1, int32_t timeout = -1) {
        PDItemHorseResult result;
        result.Opt = opt;
        result.HorseID = horse_id;
        result.HorseType = type;
        result.Param = param;
        result.Timeout = timeout;
        return session.Tell(result);
    }
    std::string TellNotice(uint8_t type, int val, int val2 = 0) {
        PDPlayerToClientSC notice;
        notice.Type = type;
        notice.Val = val;
        notice.Val2 = val2;
        return session.Tell(notice);
    }
};

TEST_F(HorseLogicTest, AppliesTheServersResults) {
    FashionInfo fashion;
    fashion.FashionID = 8;
    session.Get<ItemLogic>().GetFashionBox().AddFashionInfo(fashion);
    // The cases run in order on one box, so moving a row changes what later rows find: the second
    // 4 for horse 31 is silent because the first one added it, and the second bless shows 50 as
    // its old value. Star values are cut to a byte, which turns 300 into 44 and 257 into 1.
    // Options 12 and 13 carry a fashion's id in the horse field, which is why fashion 8 is added
    // first.
    const struct {
        const char* told;
        uint8_t opt;
        int32_t horse;
        uint8_t type = 255;
        int32_t param = -1;
    } cases[] = {
        {"", 0, 31}, // not owned yet
        {"OnHorseUpdate(31)", 4, 31},
        {"", 4, 31},
        {"OnHorseUpdate(32)", 4, 32},
        {"OnHorseUpdate(33)", 4, 33},
        {"OnHorseUpdate(99)", 4, 99}, // in no table
        {"OnHorseTransfer(32)", 0, 32},
        {"", 0, 33}, // its type doesn't grow
        {"", 0, 99},
        {"onHorseUnTransfer(31)", 1, 31},
        {"", 2, 31},
        {"OnHorseUnuse(31)", 3, 31},
        {"", 3, 32}, // isn't ridden
        {"OnHorseStarUp(44)", 6, -1, 4, 300},
        {"", 6, -1, 5, 300},
        {"OnHorseBlessUp(2,0,50)", 8, -1, 2, 50},
        {"OnHorseBlessUp(2,50,70)", 8, -1, 2, 70},
        {"OnHorseExp(2,60)", 9, -1, 2, 60},
        {"OnHorseSlotUpdate(2,1)", 14, -1, 2, 1},
        {"OnHorseSlotUpdate(2,1)", 14, -1, 2, 1},
        {"", 14, -1, 2, 3},
        {"", 14, -1, 2, -1},
        {"", 14, -1, 255, 1},
        {"OnHorseDataUpdateExp(31,5)", 10, 31, 255, 5},
        {"OnHorseDataStarUp(31,1)", 11, 31, 255, 257},
        {"OnHorseAddTime(31)", 15, 31, 255, 500},
        {"", 10, 77, 255, 5},
        {"", 10, -1, 255, 5},
        {"OnFashionUpStar(8,3)", 12, 8, 255, 3},
        {"OnFashionUpStarExp(8,900)", 13, 8, 255, 900},
        {"", 12, 9, 255, 3},
        {"", 16, 31},
    };
    for (const auto& [told, opt, horse, type, param] : cases)
        EXPECT_EQ(Tell(opt, horse, type, param), told) << +opt << " for " << horse << ", " << +type << ", " << param;

    EXPECT_EQ(box.IntensifyList[0].HorseID, 31);
    EXPECT_EQ(box.IntensifyList[2].HorseID, 32);
    EXPECT_EQ(box.IntensifyList[2].TransferHorse, 32);
    // The same slot was reported twice above, and each report counts once. Slots 3 and -1 were
    // turned down.
    EXPECT_EQ(box.IntensifyList[2].SlotList[1].DailyTimes, 2u);
    EXPECT_EQ(box.FindHorseInfo(31).Star, 1);
    EXPECT_EQ(box.FindHorseInfo(31).TotalTime, 500u);
    EXPECT_EQ(Tell(7, -1, 2, 40), "OnHorseQualityUp(40)");
    EXPECT_EQ(box.IntensifyList[2].HorseID, 40);
    // A rise in quality puts the new horse in the entry and starts the bless, 70 until now, from 0
    // again.
    EXPECT_EQ(box.IntensifyList[2].Bless, 0);
}

TEST_F(HorseLogicTest, AHorseThatGoesIsTakenOff) {
    Tell(4, 31, 255, -1, 1000);
    EXPECT_EQ(box.FindHorseInfo(31).Timeout, 1000u);
    DItem saddle;
    saddle.ItemGUID = 5;
    session.Get<ItemLogic>().DoMoveItem({1, 13}, saddle);
    // Set by hand, so that horse 31 counts as ridden without a message that says so.
    box.IntensifyList[0].UseHorseID = 31;
    logic.UnUseHorse();
    // Taking off names no horse: after option 03, all fields are -1 or 255.
    EXPECT_EQ(session.Sent(), "708:03FFFFFFFFFFFFFFFFFFFFFFFFFF");

    Tell(4, 33);
    EXPECT_EQ(Tell(5, 33), "OnHorseUpdate(33)") << "he rides on";
    EXPECT_EQ(box.IntensifyList[0].UseHorseID, 31);
    EXPECT_EQ(Tell(5, 31), "OnHorseUnuse(31) OnHorseUpdate(31)");
    EXPECT_FALSE(box.FindHorseInfo(31).IsValid());
    EXPECT_EQ(session.Get<ItemLogic>().GetItem(1, 13), nullptr);
    logic.UnUseHorse();
    // With no horse in use there is nothing to take off, so no command goes out.
    EXPECT_EQ(session.Sent(), "");
}

TEST_F(HorseLogicTest, SendsItsCommands) {
    logic.OnHorseOpt_Request(0, 31, -1, -1);
    logic.UnlockHorse(-2);
    logic.HorseSlotUse(4, 200);
    // Numbers are written with the low byte first: 31 is 1F000000, and the slot command carries
    // 200 as C8 followed by zeros. The -2 keeps its sign when widened, hence FE followed by FF
    // bytes.
    EXPECT_EQ(session.Sent(), "708:001F000000FFFFFFFFFFFFFFFFFF 610:FFFFFFFF240001FEFFFFFFFFFFFFFF00 "
                              "610:FFFFFFFF2E00020400000000000000C80000000000000000");
    session.Player().GetEventBox().DoEvent(MainPlayerEvent::EnterSceneFirst);
    // Entering the scene may make other parts send too, so the test only looks for the request.
    EXPECT_NE(session.Sent().find("705"), std::string::npos);
    // Drops the notices of the event, so that the next Tell returns just its own.
    session.graphics.Take();
    PDHorseBoxResult result;
    result.HorseBox.SkillID = 12;
    EXPECT_EQ(session.Tell(result), "OnGetHorseBox()");
    EXPECT_EQ(box.SkillID, 12u);
}

TEST_F(HorseLogicTest, RidesVehicles) {
    session.Tell(NewMonster(700, 7));
    // Empties what was sent up to here, so that the next check sees the leave request alone.
    session.Sent();
    logic.VehicleLeave_Request();
    EXPECT_EQ(session.Sent(), "");

    // Val names the rider and Val2 the vehicle. No object 99 is in the scene, so nothing happens.
    EXPECT_EQ(TellNotice(32, 99, 7), "");
    EXPECT_EQ(TellNotice(32, 100, 7), "OnVehicleRide(100,7)");
    EXPECT_EQ(session.Player().GetVehicleObjID(), 7u);
    EXPECT_EQ(session.Objects().GetClientMonster(7)->GetVehicleData().UseObjID, 100u);
    logic.VehicleRide_Request(8);
    logic.VehicleLeave_Request();
    EXPECT_EQ(session.Sent(), "818:06010800000000000000 818:0700");

    // The notice names just the rider; the vehicle, 7, comes from what the player stored when he
    // mounted. Both sides of the link must be cleared.
    EXPECT_EQ(TellNotice(33, 100), "OnVehicleLeave(100,7)");
    EXPECT_EQ(session.Player().GetVehicleObjID(), INVALID_ID);
    EXPECT_FALSE(session.Objects().GetClientMonster(7)->GetVehicleData().IsValid());
}

TEST_F(HorseLogicTest, TheOneThatIsReadyStaysWhenAnotherRunsOut) {
    ItemLogic& items = session.Get<ItemLogic>();
    const auto saddle = [&](uint32_t item_id) {
        DItem item;
        item.ItemGUID = item_id;
        item.ItemID = item_id;
        items.DoMoveItem({1, 13}, item);
    };
    for (const int horse : {31, 34}) Tell(4, horse);
    // Neither horse is marked as ridden here, so the piece in slot 13 alone decides: its id is the
    // EquipID of horse 34, and the loss of 31 must leave it there.
    saddle(1000034);
    EXPECT_EQ(Tell(5, 31), "OnHorseUpdate(31)") << "he goes on foot, with the other horse at hand";
    ASSERT_TRUE(items.GetItem(1, 13));
    EXPECT_EQ(items.GetItem(1, 13)->ItemID, 1000034u);

    // Horse 31 is back, which shows that owning another horse of the same type doesn't save the
    // piece of the one that goes.
    Tell(4, 31);
    EXPECT_EQ(Tell(5, 34), "OnHorseUnuse(34) OnHorseUpdate(34)");
    EXPECT_EQ(items.GetItem(1, 13), nullptr);
}
