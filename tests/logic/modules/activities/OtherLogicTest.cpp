/*
 * Drives OtherLogic through a LogicSession, with server messages as input. Tell hands over one
 * message and returns the calls that the presentation got for it, so an empty string means that
 * nothing was told. Sent returns the requests of the client since it was last asked, as message
 * ids with their arguments in hexadecimal, and Step lets time pass. The tests then read the boxes
 * that the logic keeps, often in the written form of the protocol, to see which notices were taken
 * over, which were refused and what a scene change or reset clears.
 */
#include "logic/modules/activities/OtherLogic.h"

#include "logic/protocol/activities/WelfareMessages.h"
#include "logic/protocol/items/CollectionMessages.h"
#include "logic/protocol/items/ItemMessages.h"
#include "logic/protocol/player/CommandMessages.h"
#include "logic/protocol/player/PlayerMessages.h"
#include "logic/protocol/player/SceneEventMessages.h"
#include "logic/protocol/player/SceneObjectMessages.h"
#include "logic/protocol/quests/DailyQuestMessages.h"
#include "support/logic/ConfigTables.h"
#include "support/logic/LogicSession.h"

using namespace ClientLogic;

struct OtherLogicTest : testing::Test {
    // The session has to stand before the reference to its logic: members are built in the order
    // of their declaration, and the reference is bound from the session.
    LogicSession session;
    ConfigTables tables;
    OtherLogic& other = session.Get<OtherLogic>();

    OtherLogicTest() { session.EnterScene(); }

    // Builds the general notice, whose Type decides what the other numbers mean. The type is cut
    // to 8 bits and the id to 16, so 65535 is the largest id that arrives unchanged.
    std::string TellNotice(int type, int val, int val2 = 0, int id = 0) {
        PDPlayerToClientSC notice;
        notice.Type = static_cast<uint8_t>(type);
        notice.PropID = static_cast<uint16_t>(id);
        notice.Val = val;
        notice.Val2 = val2;
        return session.Tell(notice);
    }
    /// What the client has sent apart from the pings.
    std::string Sent() {
        std::string text;
        // Asking the session also empties its record, so a second call returns only what is new.
        // Pings are dropped as they depend on the time that was stepped, not on the logic under
        // test.
        for (const std::string& message : base::Split(session.Sent(), " ", false))
            if (message != std::to_string(MessageId<PDPing>)) text += (text.empty() ? "" : " ") + message;
        return text;
    }
    /// A claim of the next bag slot.
    static constexpr const char* Claim = "610:FFFFFFFF2F010000";

    void TellVip(uint32_t timeout) {
        PDGetVipBoxResult vip;
        vip.VipBox.VipMember.Timeout = timeout;
        EXPECT_EQ(session.Tell(vip), "OnGetVipBox()");
    }
};

TEST_F(OtherLogicTest, AsksForEverythingAtTheFirstScene) {
    session.Player().GetEventBox().DoEvent(MainPlayerEvent::EnterSceneFirst);
    const std::string sent = session.Sent();
    // Only this run of requests has to appear, in this order; the session may send others before
    // or after it.
    EXPECT_NE(sent.find("776 787 790 824 831 860 864 725:0100000000 732 739"), sent.npos) << sent;
}

TEST_F(OtherLogicTest, SendsItsRequests) {
    other.Sign_Request(3);
    other.UnlockSign_Request();
    other.SevenSign_Request();
    other.FullSign_Request(4);
    other.GetHangUpReward_OnRequest();
    other.GetFirstChargeReward_Request();
    other.DailyQuestSubmit(258);
    // Arguments are written low byte first: 258 is 0x0102 and goes out as 0201. Message 818
    // carries a command, a count and 8 bytes for an argument, so 0A 01 04... is command 10 with
    // the single argument 4, and 0B00 is command 11 with none.
    EXPECT_EQ(session.Sent(), "777:03 780 781 818:0A010400000000000000 829 818:0B00 834:0201");

    // Services: type, command, arguments.
    other.SignOnline(65535);
    other.BuyFund(-1);
    other.SweepCarnival(7, 3);
    other.DailyQuestBuy_OnRequest(6);
    // 65535 has to stay positive in its 8 bytes, as FFFF000000000000, while -1 fills all of them
    // with FF. The two arguments of the sweep keep their order, 7 before 3.
    EXPECT_EQ(session.Sent(), "610:FFFFFFFF210001FFFF00000000000000 610:FFFFFFFF310001FFFFFFFFFFFFFFFF00 "
                              "610:FFFFFFFF3C00020700000000000000030000000000000000 "
                              "610:FFFFFFFF340101060000000000000000");
}

TEST_F(OtherLogicTest, RemembersTheDoorsOfAScene) {
    // Writes the doors in the order in which they are kept, with + for a closed one and - for an
    // open one.
    const auto doors = [&] {
        std::string text;
        for (const auto& [door, isClosed] : other.GetObstacles())
            text += std::to_string(door) + (isClosed ? "+ " : "- ");
        return text;
    };
    PDUpdateObstacle door;
    door.IsObstacle = true;
    // A message without a door id is told with -1 but must not be kept, as the list after the next
    // message shows.
    EXPECT_EQ(session.Tell(door), "OnUpdateObstacle(-1,true)");
    door.DoorID = 5;
    EXPECT_EQ(session.Tell(door), "OnUpdateObstacle(5,true)");
    EXPECT_EQ(doors(), "5+ ");

    // The flags belong to places in the list, not to door ids: bits 0 and 2 close the doors 9 and
    // 12, and door 5 at place 1 is open. The new list replaces the old one, so door 5 loses its
    // earlier closed state and its first place.
    PDOpenDynamicObstacles all;
    for (const int id : {9, 5, 12}) all.OpenObstacles.Add(id);
    all.ObstaclesFlag.Set(0, true);
    all.ObstaclesFlag.Set(2, true);
    EXPECT_EQ(session.Tell(all), "OnUpdateObstacle(9,true) OnUpdateObstacle(5,false) OnUpdateObstacle(12,true)");
    EXPECT_EQ(doors(), "9+ 5- 12+ ");
    other.OnLeaveScene(0);
    EXPECT_EQ(doors(), "");

    // A script that is told of the first door finds all of them, and may leave the game.
    session.graphics.onCall = [&](const std::string& call) {
        if (call != "OnUpdateObstacle(9,true)") return;
        EXPECT_EQ(doors(), "9+ 5- 12+ ");
        session.Client().Stop();
    };
    // Stopping the client empties the kept doors during the first call, yet the other two doors
    // are still told. The logic therefore can't walk the kept list while it tells. The stop may
    // cause calls of its own, so the text is searched and not compared as a whole.
    const std::string told = session.Tell(all);
    EXPECT_NE(told.find("OnUpdateObstacle(5,false) OnUpdateObstacle(12,true)"), told.npos) << told;
    EXPECT_EQ(doors(), "");
}

TEST_F(OtherLogicTest, PassesOnWhatOnlyThePresentationNeeds) {
    EXPECT_EQ(session.Tell(PDClientShowMessage()), "OnClientShowMessage()");
    EXPECT_EQ(session.Tell(PDPlayScenario()), "OnPlayerScenario()");
    EXPECT_EQ(session.Tell(PDNotifyClient()), "OnNotifyClient()");
    EXPECT_EQ(session.Tell(PDChargeResult()), "OnChargeResult()");
}

TEST_F(OtherLogicTest, NoticesChangeTheBoxes) {
    // Unlocks goal 0 ahead of the table, so that the written box shows two goals later on.
    TellNotice(129, 0);
    struct Case {
        int type, val, val2;
        const char* told;
    };
    // The order of the rows matters, since they share one session: reward 7 comes before a fund is
    // bought and reward 8 after it. For types 20 and 26 the low byte of the value counts: 258
    // gives fund 2 and 260 gives 4, which is refused; 262 gives day 6 and 263 gives 7, which is
    // past the last day.
    for (const Case& c : std::initializer_list<Case>{
             {128, 0, 0, "OnDailyGoalReward()"},
             {129, 5, 0, "OnUnlockRebornGoal(5)"},
             {129, 99, 0, "OnUnlockRebornGoal(99)"}, // told, though there is no such goal
             {131, 70, 0, "OnHangUpEnterSceneTime()"},
             {133, 80, 0, "OnFirstCharge()"},
             {134, 3, 86400, "OnFirstChargeReward(3,86400)"},
             {135, 1, 1, ""},
             {157, 1, 1, ""},
             {44, 4, 0, "OnFullSignUpdate(4)"},
             {44, 5, 0, ""},
             {44, -1, 0, ""},
             {20, 260, 0, ""},
             {21, 7, 0, "OnGetFundRewardResult(7)"}, // told, though there is no fund
             {20, 258, 0, "OnBuyFundResult(2)"},
             {21, 8, 0, "OnGetFundRewardResult(8)"},
             {26, 263, 0, ""},
             {26, 262, 0, "OnDailyRewarded()"},
         })
        EXPECT_EQ(TellNotice(c.type, c.val, c.val2), c.told) << c.type;
    EXPECT_EQ(other.GetDailyGoalBox().IsAllReward, 1);
    // Goals 0 and 5 are the bits 0x01 and 0x20, together 21. Goal 99 has left no trace.
    EXPECT_EQ(Written(other.GetRebornBox()), "2100");
    EXPECT_EQ(TellNotice(130, 258), "OnDoReborn()");
    // The rebirth clears the goals and stores 258 cut to one byte, which is 2.
    EXPECT_EQ(Written(other.GetRebornBox()), "0002");
    // Low byte first this reads 80 from notice 133, then 86400 (0x15180) and 3 from notice 134,
    // whose two values are stored in the opposite order.
    EXPECT_EQ(Written(other.GetVipBox().FirstCharge), "500000008051010003000000");
    // The 01 in the tenth byte is bit 8 of its number, for reward 8; bit 7 is missing because no
    // fund had been bought then. The closing 04 is bit 2, for fund 2.
    EXPECT_EQ(Written(other.GetWelfare().Fund), "00000000000000000001000000000000"
                                                "04");
    EXPECT_TRUE(other.GetSignData().FullSignList[4]);
    EXPECT_EQ(other.GetWelfare().HangUp.SceneTime, 70u);
    EXPECT_TRUE(other.GetDailyQuest().DayList[6].FlagList[0]);
}

// Sign-in and welfare.

TEST_F(OtherLogicTest, TakesOverSignInAndWelfare) {
    PDSignResult signs;
    signs.Data.ThirtySignList.Set(29, true);
    EXPECT_EQ(session.Tell(signs), "OnGetSigns()");
    EXPECT_TRUE(other.GetSignData().ThirtySignList[29]);
    // An update replaces all the sign-in data and isn't merged, so an empty one clears day 29.
    EXPECT_EQ(session.Tell(PDSignUpdate()), "OnSignUpdate()");
    EXPECT_FALSE(other.GetSignData().ThirtySignList[29]);

    PDGetWelfareResult welfare;
    welfare.WelfareData.Level.SignList.Set(3, true);
    welfare.WelfareData.Online.SignList.Set(4, true);
    welfare.WelfareData.OneDayTime = 50;
    EXPECT_EQ(session.Tell(welfare), "OnGetWelfare()");
    PDFightSign fight;
    fight.SignData.SignList.Set(5, true);
    EXPECT_EQ(session.Tell(fight), "");
    // Four numbers of 4 bytes: bit 3 of the level signs is 08, bit 5 of the fight signs is 20, bit
    // 4 of the online signs is 10, and 50 is 0x32. The fight signs come from their own message,
    // which tells the presentation nothing.
    EXPECT_EQ(Written(other.GetWelfare()).substr(0, 32), "08000000"
                                                         "20000000"
                                                         "10000000"
                                                         "32000000");
    EXPECT_EQ(session.Tell(PDLevelSign()), "");
    session.Tell(PDResetDaily());
    // The empty level message and the daily reset together clear everything but the fight signs,
    // which have to outlast the day.
    EXPECT_EQ(Written(other.GetWelfare()).substr(0, 32), "00000000"
                                                         "20000000"
                                                         "00000000"
                                                         "00000000");

    std::string times;
    session.graphics.Watch<HangUpReward>(
        [&](const HangUpReward& reward) { times += std::to_string(reward.OfflineTime) + " "; });
    PDHangUpUpdate update;
    for (const uint32_t time : {10, 20}) {
        update.HangUp.OfflineTime = time;
        EXPECT_EQ(session.Tell(update), "OnHangUpUpdate()");
    }
    // The presentation gets the new reward and then the old one: 10 after 0, then 20 after 10. The
    // old one has to be copied before the update overwrites it.
    EXPECT_EQ(times, "10 0 20 10 ");
}

TEST_F(OtherLogicTest, CountsTheTimeOnlineToday) {
    TellNotice(12, 82800);
    TimeAPI::Reset(90000, 0);
    // The notice has set the start to 82800, but the day turns at 86400, so only 90000 - 86400 =
    // 3600 seconds count and not the full 7200.
    EXPECT_EQ(other.GetOnlineTime(), 3600u) << "since midnight";
    TimeAPI::Reset(86000, 0);
    other.GetWelfare().OneDayTime = 100;
    // Before midnight the whole stretch counts and the earlier time of the day is added: 86000 -
    // 82800 + 100 = 3300.
    EXPECT_EQ(other.GetOnlineTime(), 3300u);
}

TEST_F(OtherLogicTest, ClaimsBagSlotsItself) {
    // Row 5 gives the waiting time of 600 seconds that slot 105 uses. Row 6 exists without a time,
    // and there is no row 7.
    tables.Add("Level", "INT INT\nID OfflineOpenBagSlotTime\n5 600\n6 -");
    PDGetBagResult bag;
    // INVALID_ID as its time marks a slot as open, so here slot 0 is open.
    bag.Bag.SetValidTime(0, INVALID_ID);
    session.Tell(bag);
    other.GetMainPlayer().SetIsEnterScene(true);
    other.GetMainPlayer().SetIsEnterSceneComplete(true);
    TimeAPI::Reset(1000, 0);
    EXPECT_EQ(TellNotice(17, 400 + 1, 0, 105), "OnBagSlotTimeUpdate()");
    // The notice gives the time from which the waiting counts: 1000 - 401 = 599, one second short
    // of the 600 that are needed.
    EXPECT_EQ(other.GetCurrentyBagSlotTime(), 599);
    session.Step(999);
    // Throws away what was sent so far, so that the next check sees the last millisecond alone.
    // With it the clock reaches 1001, and 1001 - 401 = 600.
    Sent();
    session.Step(1);
    EXPECT_EQ(Sent(), Claim);
    session.Step(4999);
    EXPECT_EQ(Sent(), "") << "the answer may take its time";
    session.Step(1001);
    // Without an answer the claim is repeated: not yet after 4999 ms, but by 6000 ms.
    EXPECT_EQ(Sent(), Claim);

    other.OnPreEnterScene(0);
    session.Step(1000);
    EXPECT_EQ(Sent(), Claim) << "a new scene doesn't wait";

    other.GetMainPlayer().SetIsEnterSceneComplete(false);
    session.Step(6000);
    EXPECT_EQ(Sent(), "") << "not after the connection was lost";
    other.GetMainPlayer().SetIsEnterSceneComplete(true);
    other.GetMainPlayer().SetIsEnterScene(false);
    session.Step(6000);
    EXPECT_EQ(Sent(), "") << "only in the world";
    other.OnLeaveScene(1);
    other.GetMainPlayer().SetIsEnterScene(true);
    other.OnPreEnterScene(1);
    session.Step(1000);
    EXPECT_EQ(Sent(), Claim) << "a logout leaves the time to its character";
    other.OnOtherCharacter();
    session.Step(6000);
    EXPECT_EQ(Sent(), "") << "another one has to earn his own";

    for (const int slot : {106, 107, 99, 65535}) {
        // Entering a scene ends the pause after an earlier claim, so the silence below must come
        // from the slot. A start of 0 makes more than 600 seconds pass, enough for a slot that had
        // that time.
        other.OnPreEnterScene(0);
        TellNotice(17, 0, 0, slot);
        session.Step(1000);
        EXPECT_EQ(Sent(), "") << "no time opens slot " << slot;
    }
    // Slot 105 is long due again, which leaves the full bag as the only thing to stop the claim.
    TellNotice(17, 0, 0, 105);
    for (uint32_t slot = 0; slot < 300; ++slot) bag.Bag.SetValidTime(slot, INVALID_ID);
    session.Tell(bag);
    session.Step(1000);
    EXPECT_EQ(Sent(), "") << "all slots are open";
}

// VIP.

TEST_F(OtherLogicTest, WatchesTheMembership) {
    session.Player().GetPlayerDetail().Detail.ExtProp[PlayerPropertyType::VIP_LEVEL] = 7;
    const uint32_t end = TimeAPI::GetTime() + 2;
    TellVip(end);
    EXPECT_EQ(other.GetFixVipLevel(), 7);
    std::string told;
    // The 40 beats of 100 ms cover 4 seconds, well past the end after 2. The two updates must come
    // once each and not on every beat.
    for (int beat = 0; beat < 40; ++beat) told += session.Step(100);
    const std::string update = "OnVipMemberUpdate(" + std::to_string(end) + ")";
    EXPECT_EQ(told, update + update) << "once when it runs, once when it has ended";
    // The level property is still 7, but it counts only while the membership runs.
    EXPECT_EQ(other.GetFixVipLevel(), 0);

    EXPECT_EQ(TellNotice(14, -1, 1), "OnVipMemberUpdate(4294967295)") << "a membership without end";
    EXPECT_EQ(session.Step(1000), "OnVipMemberUpdate(4294967295)");
    EXPECT_EQ(other.GetVipBox().VipMember.GetLeftTime(), 0xFFFFFFFF);
    EXPECT_TRUE(other.GetVipBox().VipMember.FlagList[0]);
    // The second value is taken as flag bits: 1 sets flag 0, while 2 sets another bit and so
    // clears flag 0.
    TellNotice(14, -1, 2);
    EXPECT_FALSE(other.GetVipBox().VipMember.FlagList[0]);
}

TEST_F(OtherLogicTest, KeepsWhatWasCharged) {
    PDMonthCard card;
    card.CardInfo.ActiveTime = 5;
    card.MonthCardType = 1;
    EXPECT_EQ(session.Tell(card), "OnMonthCardUpdate()");
    // The types are places in a list of three cards, so 3 is the first one to be refused, without
    // a call.
    card.MonthCardType = 3;
    EXPECT_EQ(session.Tell(card), "");
    // A reference to the kept box, so the checks further down see each later change.
    const PlayerDBVipBox& box = other.GetVipBox();
    EXPECT_TRUE(!box.MonthCardList[0].IsValid() && box.MonthCardList[1].IsValid() && !box.MonthCardList[2].IsValid());

    PDVipGiftFlag gifts;
    gifts.GiftFlag.Set(20, true);
    EXPECT_EQ(session.Tell(gifts), "OnVipBoxUpdate()");
    PDChargeFlag charge;
    charge.ChargeFlag.Set(1, true);
    EXPECT_EQ(session.Tell(charge), "OnChargeFlagUpdate()");
    PDChargedFlag charged;
    charged.ChargedFlag.Set(127, true);
    EXPECT_EQ(session.Tell(charged), "OnChargedFlagUpdate()");
    EXPECT_TRUE(box.GiftFlag[20] && box.ChargeFlag[1] && box.ChargedFlag[127]);
    // The gift flags are replaced as a whole: an empty message takes back gift 20.
    session.Tell(PDVipGiftFlag());
    EXPECT_FALSE(box.GiftFlag[20]);
}

// Quests, goals and wispers.

TEST_F(OtherLogicTest, FollowsTheDailyQuests) {
    std::string states;
    session.graphics.Watch<DailyQuest>([&](const DailyQuest& quest) {
        states += std::to_string(quest.QuestID) + ":" + std::to_string(quest.State) + " ";
    });
    PDDailyQuestUpdate update;
    update.day = 6;
    for (const int state : {0, 1}) {
        update.QuestInfo.QuestID = 4;
        update.QuestInfo.State = static_cast<uint8_t>(state);
        EXPECT_EQ(session.Tell(update), "OnDailyQuestUpdate(6)");
    }
    // Each update hands over the new quest and then the one it replaces. The first update has no
    // predecessor, so an empty quest with id 65535 and state 255 stands in; the second shows state
    // 1 and then 0.
    EXPECT_EQ(states, "4:0 65535:255 4:1 4:0 ");
    for (const int day : {7, 255}) {
        update.day = static_cast<uint8_t>(day);
        EXPECT_EQ(session.Tell(update), "");
    }
    PDDailyQuestUpdate fill;
    fill.day = 6;
    // Quest 4 already takes one of the 20 places, so 19 of these 30 quests fit. Those that don't
    // are still told.
    for (uint16_t id = 100; id < 130; ++id) {
        fill.QuestInfo.QuestID = id;
        EXPECT_EQ(session.Tell(fill), "OnDailyQuestUpdate(6)");
    }
    const PlayerDBDailyQuestBox& box = other.GetDailyQuest();
    EXPECT_EQ(box.DayList[6].QuestList.GetSize(), 20);

    PDGetEachDailyQuest day;
    day.CurDay = 7;
    EXPECT_EQ(session.Tell(day), "");
    EXPECT_EQ(box.CurDay, 255) << "there is no such day";
    day.CurDay = 6;
    day.EachDay.BuyCount = 2;
    EXPECT_EQ(session.Tell(day), "OnGetDailyQuest()");
    EXPECT_EQ(box.CurDay, 6);
    EXPECT_EQ(Written(box.DayList[6]), "000002000000") << "without the quests that are gone";
    // The count is cut to 16 bits: 65539 is 0x10003 and leaves 3. Notice 124 sets the second
    // count, so the written day ends in 0300 and 0400.
    EXPECT_EQ(TellNotice(31, 6, 65539), "OnDailyBuyCount()");
    EXPECT_EQ(TellNotice(124, 6, 4), "OnDailyBuyCount2()");
    EXPECT_EQ(Written(box.DayList[6]), "000003000400");
    EXPECT_EQ(session.Tell(PDGetDailyQuestResult()), "OnGetDailyQuest()");
    EXPECT_EQ(Written(box), Written(PlayerDBDailyQuestBox()));
}

TEST_F(OtherLogicTest, FollowsGoalsAndWispers) {
    std::string ids;
    session.graphics.Watch<CommonGoal>([&](const CommonGoal& goal) { ids += std::to_string(goal.GoalID) + " "; });
    session.graphics.Watch<WisperPiece>([&](const WisperPiece& piece) {
        ids += std::to_string(piece.PieceID) + "/" + std::to_string(piece.State) + " ";
    });
    PDDailyGoalUpdate goal;
    EXPECT_EQ(session.Tell(goal), "") << "of nothing";
    // The list has room for 8 goals, so the ninth, with id 8, is told but not kept. Looking it up
    // yields an invalid goal.
    for (uint16_t id = 0; id < 9; ++id) {
        goal.DailyGoal.GoalID = id;
        EXPECT_EQ(session.Tell(goal), "OnDailyGoalUpdate()");
    }
    const CommonGoalBox& goals = other.GetDailyGoalBox().GoalBox;
    EXPECT_EQ(goals.GoalList.GetSize(), 8);
    EXPECT_FALSE(goals.FindGoal(8).IsValid());
    ids.clear();

    PDWisperPieceUpdate piece;
    for (const int state : {0, 2}) {
        piece.PieceInfo.PieceID = 4;
        piece.PieceInfo.State = static_cast<uint8_t>(state);
        EXPECT_EQ(session.Tell(piece), "OnWisperPieceUpdate()");
    }
    // Here only the replaced piece is handed over: an empty one for the first update, then piece 4
    // in its old state 0. The new state 2 has to be read from the box.
    EXPECT_EQ(ids, "65535/255 4/0 ");
    EXPECT_EQ(other.GetWisperBox().FindPiece(4).State, 2);
    PDWisperUpdate wisper;
    wisper.Wisper.WisperID = 3;
    wisper.Wisper.IsActive = 1;
    EXPECT_EQ(session.Tell(wisper), "OnWisperUpdate()");
    EXPECT_EQ(other.GetWisperBox().FindWisper(3).IsActive, 1);

    // These empty answers replace whole boxes, which removes piece 4, wisper 3 and the goals. The
    // reference to the goals stays usable, as its box is emptied in place.
    EXPECT_EQ(session.Tell(PDGetWisperResult()), "OnGetWisperResult()");
    EXPECT_EQ(session.Tell(PDGetDailyGoalBoxResult()), "OnGetDailyGoalBox()");
    EXPECT_EQ(session.Tell(PDGetRebornBoxResult()), "OnGetRebornBox()");
    EXPECT_EQ(Written(other.GetWisperBox()), "0000");
    EXPECT_EQ(goals.GoalList.GetSize(), 0);
}
