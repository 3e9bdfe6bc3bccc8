/*
 * Drives CarnivalLogic with server messages, notices and clock changes, then compares its lists,
 * the calls to the presentation and the bytes of its requests. The first half covers carnivals
 * held, the player's progress, what can be retrieved and the lists of news; the second covers the
 * festival, whose parts are changed by numbered notices. Config tables added by a test decide what
 * a reset touches. The module keeps its state across messages within a test, so the order of the
 * steps matters.
 */
#include "logic/modules/activities/CarnivalLogic.h"

#include "base/Format.h"
#include "logic/modules/items/ItemLogic.h"
#include "logic/protocol/activities/WelfareMessages.h"
#include "logic/protocol/items/ShopMessages.h"
#include "logic/protocol/player/CommandMessages.h"
#include "logic/protocol/player/PlayerMessages.h"
#include "support/logic/ConfigTables.h"
#include "support/logic/LogicSession.h"

using namespace ClientLogic;

struct CarnivalLogicTest : testing::Test {
    static constexpr uint32_t Day = 86400;

    LogicSession session;
    ConfigTables tables;
    CarnivalLogic& carnivals = session.Get<CarnivalLogic>();

    CarnivalLogicTest() { session.EnterScene(); }

    // The index takes the low 32 bits and the time the high ones: Key(5, 77) is 77 * 4294967296 +
    // 5 = 330712481797. The time is widened first, as shifting a 32-bit number by 32 is undefined.
    static uint64_t Key(uint32_t index, uint32_t time = 0) { return uint64_t{time} << 32 | index; }
    /// The status of a carnival changes; keys of all ones name none.
    std::string TellStatus(uint64_t before, uint64_t now) {
        PDCarnivalStatus status;
        status.OldStatus.CarnivalID.m_CarnivalID = before;
        status.NewStatus.CarnivalID.m_CarnivalID = now;
        status.NewStatus.StatusFlag.Set(0, now != INVALID_ID);
        return session.Tell(status);
    }
    std::string TellProgress(uint16_t id, uint8_t state = 1, uint32_t time = 0) {
        PDCarnivalPlayerStatus progress;
        progress.CarnivalID = id;
        progress.Data.CarnivalID = Key(id, time);
        progress.Data.CompleteState = state;
        return session.Tell(progress);
    }
    std::string TellNotice(int type, int val, int val2 = 0) {
        PDPlayerToClientSC notice;
        notice.Type = static_cast<uint8_t>(type);
        notice.Val = val;
        notice.Val2 = val2;
        return session.Tell(notice);
    }
    /// The GUIDs of a list's records.
    template<class T>
    static std::string Show(const CustomArray<T>& list, auto guid) {
        std::string text;
        for (const T& record : list) text += std::to_string(guid(record)) + " ";
        return text;
    }
};

TEST_F(CarnivalLogicTest, AsksForItsListsAtTheFirstScene) {
    session.Player().GetEventBox().DoEvent(MainPlayerEvent::EnterSceneFirst);
    // The wanted requests are searched for as one run, so their order counts while requests sent
    // before or after them do no harm.
    const std::string sent = session.Sent();
    EXPECT_NE(sent.find("751:00 843 818:0D00 815:0B01000000000000000000 815:0C01000000000000000000"), sent.npos)
        << sent;

    carnivals.CarnivalListQuery_OnRequest(PDCarnivalQuery::CQT_CAN_JOIN_LIST);
    carnivals.CarnivalOpr_OnRequest(PDCarnivalOpr::COT_JOIN, 5);
    EXPECT_EQ(session.Sent(), "");
    carnivals.CarnivalOpr_OnRequest(PDCarnivalOpr::COT_REWARD, 5);
    session.Get<BaseLogic>().ReCharName_Request("Bob", true); // whose arguments go nowhere else
    // Throws away what the two calls before have sent, so that the next check sees the request of
    // JoinRandPvp alone.
    session.Sent();
    carnivals.JoinRandPvp(9);
    EXPECT_EQ(session.Sent(), "815:0701090000000000000000");
}

TEST_F(CarnivalLogicTest, FollowsWhatIsHeld) {
    constexpr uint64_t none = INVALID_ID;
    EXPECT_EQ(TellStatus(none, Key(5, 77)), "OnUpdateCarnivalStatus(5,true)");
    // The index of a carnival is also its place in the list, so index 5 makes a list of six with
    // five empty places before it.
    EXPECT_EQ(carnivals.CarnivalStatusList().GetSize(), 6);
    EXPECT_TRUE(carnivals.FindCarnivalStatus(5)->StatusFlag[0]);
    EXPECT_EQ(TellStatus(Key(5, 77), Key(5, 78)), "") << "neither begins nor ends";
    EXPECT_EQ(carnivals.FindCarnivalStatus(5)->CarnivalID.m_CarnivalID, Key(5, 77));
    // An end is told with the index from the old status, as the new one names nothing. The place
    // is emptied but stays in the list.
    EXPECT_EQ(TellStatus(Key(5, 77), none), "OnUpdateCarnivalStatus(5,false)");
    EXPECT_FALSE(carnivals.FindCarnivalStatus(5)->IsValid());
    // Index 256 is out of range whether it begins or ends, and so is ~1u, 4294967294. A change
    // from none to none has nothing to tell.
    for (const auto& [before, now] : {std::pair{none, Key(256)}, {Key(256), none}, {none, none}, {none, Key(~1u)}})
        EXPECT_EQ(TellStatus(before, now), "");
    EXPECT_EQ(carnivals.CarnivalStatusList().GetSize(), 6);
    EXPECT_EQ(carnivals.FindCarnivalStatus(256), nullptr);

    PDCarnivalStatusList list;
    CarnivalStatus status;
    status.CarnivalID.m_CarnivalID = Key(1);
    // A full list replaces what was held: the size falls from six to two, with place 0 left empty.
    list.StatusList.Update(1, status);
    EXPECT_EQ(session.Tell(list), "OnCarnivalStatusList()");
    EXPECT_TRUE(carnivals.FindCarnivalStatus(1)->IsValid());
    EXPECT_EQ(carnivals.CarnivalStatusList().GetSize(), 2);
}

TEST_F(CarnivalLogicTest, KeepsThePlayersProgress) {
    tables.Add("Carnival", "INT SET\nID ServerOption\n2 OPTION_CARNIVAL_RESET_MODE=1\n3 OPTION_CARNIVAL_RESET_MODE=2");
    EXPECT_EQ(TellProgress(2), "OnCarnivalUpdate()");
    // A completion state of 3 has the update told twice.
    EXPECT_EQ(TellProgress(3, 3), "OnCarnivalUpdate() OnCarnivalUpdate()");
    EXPECT_EQ(TellProgress(40), "OnCarnivalUpdate()");
    EXPECT_EQ(TellProgress(256), "");
    const DCarnivalBox& box = carnivals.CarnivalBox();
    EXPECT_EQ(box.CarnivalList.GetSize(), 41);

    PDCarnivalLivenessUpdate liveness;
    liveness.CarnivalLiveness = 30;
    EXPECT_EQ(session.Tell(liveness), "OnCarnivalLivenessUpdate()");
    PDCarnivalLivenessRewardFlagUpdate rewards;
    rewards.LivenessReward.Set(9, true);
    EXPECT_EQ(session.Tell(rewards), "OnCarnivalLivenessRewardFlagUpdate()");
    EXPECT_TRUE(box.LivenessReward[9]);
    EXPECT_EQ(box.CarnivalLiveness, 30);

    EXPECT_EQ(session.Tell(PDResetDaily()), "OnResetDaily()");
    EXPECT_EQ(box.CarnivalLiveness, 0);
    // The daily reset looks up each carnival's row: reset mode 1 clears the progress, mode 2 keeps
    // it, and a carnival without a row is kept too.
    EXPECT_FALSE(box.FindCarnival(2)->IsValid());
    EXPECT_TRUE(box.FindCarnival(3)->IsValid()) << "another way of resetting";
    EXPECT_TRUE(box.FindCarnival(40)->IsValid()) << "without a row";

    carnivals.OnLeaveScene(0);
    EXPECT_TRUE(box.FindCarnival(3)->IsValid());
    session.Client().Stop();
    EXPECT_EQ(box.CarnivalList.GetSize(), 0);
}

TEST_F(CarnivalLogicTest, BringsForwardWhatCanBeRetrieved) {
    // Row 1 goes by days and row 2 by weeks. Row 3 has no free count, row 4 no time range and
    // record 99 no row, so those three must stay as they are through every change of day or week.
    tables.Add("Retrieve", R"(
        INT SET        INT       INT
        ID  TimeRange  FreeCount AccCount
        1   a=[每日]   2         1
        2   a=[每周]   4         4
        3   a=[每日]   -         1
        4   -          2         1)");
    PDCarnivalResult result;
    TimeAPI::Reset(19675 * Day, 0); // a Tuesday
    result.CarnivalList.LastRetrieveTime = 19675;
    result.CarnivalList.LastRetrieveWeekTime = TimeAPI::GetWeek(Day);
    for (const uint16_t id : {1, 2, 3, 4, 99}) {
        RetrieveInfo info;
        info.RetrieveID = id;
        // Nothing can be retrieved yet, and the present period has used 1 free and 9 paid goes.
        // The paid use is beyond any allowance in the table, to show that the result stops at
        // zero.
        info.LastFreeCount = info.LastAccCount = 0;
        info.FreeCount = 1;
        info.AccCount = 9;
        info.FlagList.Set(0, true);
        result.CarnivalList.RetrieveList.Add(info);
    }
    EXPECT_EQ(session.Tell(result), "OnCarnivalResult()");
    const DCarnivalBox& box = carnivals.CarnivalBox();
    const auto counts = [&](uint16_t id) {
        const RetrieveInfo& info = box.FindRetrieve(id);
        return base::Format("{0} {1}, {2} {3}", info.LastFreeCount, info.LastAccCount, info.FreeCount, info.AccCount);
    };

    session.Step(3000);
    EXPECT_EQ(counts(1), "0 0, 1 9") << "still the same day";
    TimeAPI::Reset(19680 * Day, 0);
    session.Step(2000);
    EXPECT_EQ(counts(1), "0 0, 1 9") << "only looked at every three seconds";
    EXPECT_EQ(session.Step(1000), "");
    // From day 19675 to 19680 five days have passed, but no more than three are counted.
    EXPECT_EQ(box.RetrieveDays, 3);
    // What was allowed over the counted days, less what was used: 3 * 2 - 1 = 5 free, and 3 * 1 -
    // 9 is below zero and gives 0. The used counts then start again at 0.
    EXPECT_EQ(counts(1), "5 0, 0 0") << "three of five days; more than the allowance was used";
    EXPECT_TRUE(box.FindRetrieve(1).FlagList[1]);
    for (const uint16_t id : {2, 3, 4, 99}) EXPECT_EQ(counts(id), "0 0, 1 9") << id;

    TimeAPI::Reset(19681 * Day, 0); // the next Monday
    session.Step(3000);
    EXPECT_EQ(box.RetrieveWeeks, 1);
    // One week at four of each: 4 - 1 = 3 free, and 4 - 9 gives 0.
    EXPECT_EQ(counts(2), "3 0, 0 0");
    // One more day with nothing used gives 2 and 1. They replace the 5 and 0 from before instead
    // of adding to them.
    EXPECT_EQ(counts(1), "2 1, 0 0");

    PDRetrieveUpdate update;
    update.Info.RetrieveID = 7;
    update.Info.FreeCount = 1;
    EXPECT_EQ(session.Tell(update), "OnRetrieveUpdate()");
    // The second update has the same ID, so it replaces the record: five from the result and one
    // new make six.
    update.Info.FreeCount = 2;
    session.Tell(update);
    EXPECT_EQ(box.RetrieveList.GetSize(), 6);
    EXPECT_EQ(box.FindRetrieve(7).FreeCount, 2);
}

TEST_F(CarnivalLogicTest, KeepsTheLatestNews) {
    PDKillHonorRecordMsgList kills;
    kills.UpdateTime = 0x55;
    EXPECT_EQ(session.Tell(kills), "OnKillHonorRecordMsgList()");
    for (uint64_t guid = 1; guid <= 21; ++guid) {
        PDKillHonorRecordMsg kill;
        kill.Info.TarGUID = guid;
        EXPECT_EQ(session.Tell(kill), "OnKillHonorRecordMsg()");
    }
    const auto& list = carnivals.GetKillHonorRecordList();
    EXPECT_EQ(list.GetSize(), 20);
    // With room for 20, the 21st record pushes out the oldest, GUID 1.
    EXPECT_EQ(list[0].Info.TarGUID, 2u);
    EXPECT_EQ(list[19].Info.TarGUID, 21u);

    PDCarnival1v1RecordMsgList duels;
    duels.UpdateTime = 0x66;
    EXPECT_EQ(session.Tell(duels), "OnCarnivalNotify1v1RecordMsgList()");
    carnivals.KillHonorRecord_OnRequest();
    carnivals.Carnival1v1Record_OnRequest();
    carnivals.Carnival1v1AllRecord_OnRequest();
    // The third byte repeats the update time the server gave with each list, 0x55 and 0x66. The
    // request for all duels carries none.
    EXPECT_EQ(session.Sent(), "815:0B01550000000000000000 815:0801660000000000000000 815:0901000000000000000000");
    session.Tell(PDResetDaily());
    EXPECT_EQ(list.GetSize(), 0);
    carnivals.KillHonorRecord_OnRequest();
    carnivals.Carnival1v1Record_OnRequest();
    // The daily reset forgets the kills together with their time, so that request starts from 0
    // again, while the time of the duels is kept.
    EXPECT_EQ(session.Sent(), "815:0B01000000000000000000 815:0801660000000000000000");
    EXPECT_EQ(session.Tell(PDCarnival1v1AllRecordMsg()) + session.Tell(PDDieHonorRecordMsg()),
              "OnCarnivalNotify1v1AllRecordMsg()OnDieHonorRecordMsg()");
    EXPECT_EQ(carnivals.GetCarnival1v1AllRecordList().GetSize() + carnivals.GetDieHonorRecordList().GetSize(), 2);
}

TEST_F(CarnivalLogicTest, ListsOfNewsCloseTheirGaps) {
    const auto kill = [](uint64_t guid) {
        PDKillBossRecordMsg message;
        message.CharGUID = guid;
        return message;
    };
    const auto guids = [&] { return Show(carnivals.GetRecordParamList(), [](const auto& r) { return r.CharGUID; }); };
    PDCarnivalNotifyKillBossRecordMsgList kills;
    kills.ParamList.Update(2, kill(3)); // two gaps before
    session.Tell(kills);
    session.Tell(kill(4));
    EXPECT_EQ(guids().substr(0, 2), "4 ") << "into the first gap";
    // Fills all 50 places, with a GUID of all ones at place 1 as a gap.
    for (uint64_t i = 0; i < 50; ++i) kills.ParamList.Update(static_cast<int32_t>(i), kill(i == 1 ? uint64_t(-1) : i));
    session.Tell(kills);
    session.Tell(kill(100));
    EXPECT_EQ(guids().substr(0, 6), "2 3 4 ");
    // Another record for the full list removes both the first one and the gap: 50 - 2 leaves GUIDs
    // 2 to 49, and the new one makes 49 records with 100 at the end.
    EXPECT_EQ(carnivals.GetRecordParamList().GetSize(), 49);
    EXPECT_EQ(carnivals.GetRecordParamList()[48].CharGUID, 100u);
}

TEST_F(CarnivalLogicTest, DropsNewsOfNothing) {
    PDGambItemMsg draw;
    draw.CharGUID = 7;
    for (const auto& [type, told] : {std::pair{3, "OnGambItemMsg()"}, {4, ""}, {255, ""}}) {
        draw.GambType = static_cast<uint8_t>(type);
        EXPECT_EQ(session.Tell(draw), told);
    }
    EXPECT_EQ(carnivals.GetGambItemList(3)->GetSize(), 1);
    // The number of a list is checked at both ends, -1 and 4, and gives null instead of a list.
    EXPECT_EQ(carnivals.GetGambItemList(-1), nullptr);
    EXPECT_EQ(carnivals.GetGambItemList(4), nullptr);
    EXPECT_EQ(session.Tell(PDGambItemMsgList()), "OnGambItemMsgList()");
    EXPECT_EQ(carnivals.GetGambItemList(3)->GetSize(), 0);

    PDCarnivalNotifyMsg notice;
    notice.Param.ArgList[0] = 5;
    for (const auto& [index, told] : {std::pair{249, "OnCarnivalNotifyMsg(249)"}, {250, ""}, {255, ""}}) {
        notice.Index = static_cast<uint8_t>(index);
        EXPECT_EQ(session.Tell(notice), told);
    }
    // The notice is written straight to its place, 249 being the last, without raising the count.
    // That is why the size is still 0 on the next line.
    EXPECT_EQ(carnivals.GetParamList()[249].ArgList[0], 5);
    EXPECT_EQ(carnivals.GetParamList().GetSize(), 0);

    PDCarnivalNotifyKillBossCombatMsgList combat;
    PDKillBossRecordMsg hurt;
    hurt.CharGUID = 1;
    combat.ParamList.Add(hurt);
    combat.MsgType = 1;
    EXPECT_EQ(session.Tell(combat), "OnCarnivalNotifyCombatMsg(1)");
    combat.MsgType = 2;
    EXPECT_EQ(session.Tell(combat), "OnCarnivalNotifyCombatMsg(2)");
    EXPECT_EQ(carnivals.GetCombatParamList().GetSize(), 0);
    EXPECT_EQ(carnivals.GetCombatParamList2().GetSize(), 1);
}

// The festival.

TEST_F(CarnivalLogicTest, NoticesChangeTheFestival) {
    const DFestivalBox& box = carnivals.GetFestivalBox();
    struct Case {
        int type, val, val2;
        const char* told;
    };
    // Each notice is a type with two numbers, and the call shows how they were read. Type 52 keeps
    // 16 bits of its count, 70000 - 65536 = 4464, and type 53 keeps 8 bits, 258 - 256 = 2. Type 54
    // tells both numbers whole, though the box stores them shortened.
    for (const Case& c : std::initializer_list<Case>{
             {47, 3, 1, "OnRewardFestivalSign(3,true)"},
             {47, 3, 2, "OnRewardFestivalSign(3,false)"}, // only 1 sets
             {47, 31, 1, "OnRewardFestivalSign(31,true)"},
             {49, 70, 0, "OnUpdateFestivalAccMoneyCount(70)"},
             {50, 29, 1, "OnRewardFestivalAccMoney(29,true)"},
             {51, 9, 1, "OnRewardFestivalHotSpot(9,true)"},
             {52, 1, 70000, "OnGambRollCountUpdate(1,4464)"},
             {53, 1, 258, "OnGambPoolIndexUpdate(1,2)"},
             {54, 70001, 259, "OnGetWorldRollCount(70001,259)"},
             {55, 80, 0, "OnUpdateFestivalAccMoneyCount2(80)"},
             {56, 0, 1, "OnRewardFestivalAccMoney2(0,true)"},
             {57, 0, 0, "OnRewardFestivalGuildSubject()"},
             {58, 6, 11, "OnFestivalFirstAccMoneyDayCountUpdateFirstWeek(6,11)"},
             {59, 12, 0, "OnFestivalFirstAccMoneyWeekCountUpdateFirstWeek(12)"},
             {60, 6, 19, "OnFestivalFirstAccMoneyDayRewardedFirstWeek(6,19)"},
             {61, 19, 0, "OnFestivalFirstAccMoneyWeekRewardedFirstWeek(19)"},
             {62, 0, 13, "OnFestivalFirstAccMoneyDayCountUpdate(0,13)"},
             {63, 14, 0, "OnFestivalFirstAccMoneyWeekCountUpdate(14)"},
             {64, 0, 0, "OnFestivalFirstAccMoneyDayRewarded(0,0)"},
             {65, 1, 0, "OnFestivalFirstAccMoneyWeekRewarded(1)"},
             {66, 23, 5, "OnFestivalRaffleLotteryHit(23)"},
             {67, 23, 0, "OnFestivalRaffleAccReward(23)"},
             {68, 90, 0, "OnFestivalRaffleAccMoneyUpdate()"},
         })
        EXPECT_EQ(TellNotice(c.type, c.val, c.val2), c.told);

    // A day takes seven bytes, 14 hex digits: four for the money and three for its reward flags.
    // Six untouched days are therefore 84 zeros.
    const std::string six_days(6 * 14, '0');
    // Numbers and flags are written with the low byte first: flag 31 gives 00000080, flag 29 gives
    // 00000020 and 70 is 46000000. For the lottery, 70001 keeps its low 16 bits, 0x1171, and 259
    // its low 8, so 711103.
    std::string bytes = "00000080"                           // sign-in, where day 3 went again
                        "0000002046000000"                   // money charged
                        "000002"                             // hot spots
                        "711103"                             // the lottery, as 54 has it
                        "0100000050000000"                   // money charged, the second list
                        "01";                                // guild subject
    // Day 6 is the last of the week, so the empty days come before it: 11 is 0b000000 and flag 19
    // is 000008. Below, day 0 is the one changed, so they follow it.
    bytes += six_days + "0b000000000008" + "0c000000000008"; // the first week, and its sum
    bytes += "0d000000010000" + six_days + "0e000000020000"; // the present one
    bytes += "05000000000080000000805a000000";               // raffle
    EXPECT_EQ(Written(box), bytes);

    const std::string before = Written(box);
    // These lie just outside the range of their notice or further, such as flag 32 of the sign-in,
    // day 7 of a week or reward 20; 69 is no festival notice here. They must neither be told nor
    // change a byte of the box.
    for (const auto& [type, val, val2] : std::initializer_list<std::array<int, 3>>{
             {47, 32, 1}, {47, -1, 1}, {48, 12, 0}, {48, -1, 0}, {48, 30, 0}, {50, 30, 1}, {51, 10, 1},
             {56, -5, 1}, {58, 7, 1},  {58, -1, 1}, {60, 7, 1},  {60, 0, 20}, {60, 0, -1}, {61, 20, 0},
             {62, 7, 1},  {64, 0, 20}, {65, -1, 0}, {66, 24, 9}, {67, 24, 0}, {69, 1, 1}})
        EXPECT_EQ(TellNotice(type, val, val2), "") << type << ' ' << val << ' ' << val2;
    EXPECT_EQ(Written(box), before);
}

TEST_F(CarnivalLogicTest, PartsOfTheFestivalBeginAnew) {
    PDGetFestivalBoxResult result;
    DFestivalBox& full = result.FestivalBox;
    full.SignInfo.SetFlag(1, true);
    full.AccMoney.AccMoneyCount = full.AccMoney2.AccMoneyCount = 5;
    full.HotSpotBox.RewardFlagList.Set(1, true);
    full.GambBox.RollCount = 5;
    full.GuildSubjectInfo.FlagList.Set(0, true);
    full.FirstAccMoney.WeekData.WeekAccMoneyCount = 5;
    full.Raffle.RaffleCount = 5;
    EXPECT_EQ(session.Tell(result), "OnGetFestivalBox()");
    PDGetOtherBoxResult other;
    // The fortune is kept in another module's box, yet resetting the festival's parts has to clear
    // it as well.
    other.OtherBox.Fortune.Score = 5;
    session.Tell(other);

    std::string told;
    // Parts 0 to 11 exist, so twelve resets are told and the thirteenth stays silent.
    for (int part = 0; part < 13; ++part) told += TellNotice(48, part);
    EXPECT_EQ(told, "OnFestivalReset(0)OnFestivalReset(1)OnFestivalReset(2)OnFestivalReset(3)OnFestivalReset(4)"
                    "OnFestivalReset(5)OnFestivalReset(6)OnFestivalReset(7)OnFestivalReset(8)OnFestivalReset(9)"
                    "OnFestivalReset(10)OnFestivalReset(11)");
    EXPECT_EQ(carnivals.GetFestivalBox().GambBox.RollCount, 5) << "without its table";
    tables.Add("Gamb", "INT\nID\n1");
    // Part 6 was told above but kept its count for want of the Gamb table. With a row there the
    // same notice clears it, and the whole box then matches a new one byte for byte.
    TellNotice(48, 6);
    EXPECT_EQ(Written(carnivals.GetFestivalBox()), Written(DFestivalBox()));
    EXPECT_EQ(session.Get<BaseLogic>().GetOtherBox().Fortune.Score, 0u);
    EXPECT_FALSE(carnivals.IsFestivalActive(FestivalPart::Sign)) << "no carnival runs it";
    EXPECT_EQ(session.Tell(PDResetMonth()), "OnResetWeek()");
}

TEST_F(CarnivalLogicTest, TheFestivalsShopForgetsItsPurchases) {
    // Only rows that are renewed with the festival and belong to the festival being reset lose
    // their purchases, here 1 and 5. Row 2 is renewed otherwise, 3 belongs to festival 6, 4 to
    // none, and 99 has no row.
    tables.Add("Shop", R"(
        INT SET          BYTE
        ID  BuyLimitType FestivalID
        1   a=[节日刷新] 5
        2   a=[每周刷新] 5
        3   a=[节日刷新] 6
        4   a=[节日刷新] -
        5   a=[节日刷新] 5)");
    for (const uint16_t id : {1, 2, 3, 4, 5, 99}) {
        PDShopItem bought;
        bought.ItemInfo.ShopID = id;
        session.Tell(bought);
    }
    EXPECT_EQ(TellNotice(48, 5), "OnFestivalReset(5)");
    EXPECT_EQ(Show(session.Get<ItemLogic>().GetPlayerDBShopBox().ItemList, [](const auto& i) { return i.ShopID; }),
              "2 3 4 99 ");
}

TEST_F(CarnivalLogicTest, CountsTheDaysOfTheFirstCharges) {
    constexpr uint32_t start = 19675; // a Tuesday
    const auto day = [&](uint32_t today) {
        // Sets the clock to 100 seconds into the day, earlier than the 500 at which the player's
        // carnival starts. Whole days must be counted by date: five days less 400 seconds still
        // give 5.
        TimeAPI::Reset(today * Day + 100, 0);
        int32_t day = 0, days_since = 0;
        FestivalFirstAccMoneyHelper::GetCurDay(carnivals.CarnivalBox(), day, days_since);
        return std::to_string(day) + " " + std::to_string(days_since);
    };
    tables.Add("Carnival", "INT BYTE\nID FestivalID\n3 9");
    EXPECT_EQ(day(start), "-1 -1") << "the player has no part in it";
    TellProgress(3, 1, start * Day + 500);
    EXPECT_EQ(day(start - 1), "-1 -1");
    EXPECT_EQ(day(start + 5), "5 5");
    // The first seven days, 0 to 6, are counted from the start, whatever the weekday. After that
    // the day is the weekday with Monday as 0, so day 12, a Sunday, gives 6 and day 13 gives 0.
    EXPECT_EQ(day(start + 6), "6 6");
    EXPECT_EQ(day(start + 12), "6 12") << "a Sunday";
    EXPECT_EQ(day(start + 13), "0 13") << "a Monday";

    TellNotice(59, 11);
    TellNotice(63, 12);
    EXPECT_EQ(session.Tell(PDResetMonth()), "OnResetWeek()") << "the part isn't held";
    TellStatus(INVALID_ID, Key(3));
    EXPECT_TRUE(carnivals.IsFestivalActive(FestivalPart::FirstAccMoney));
    // Called for its effect on the clock alone; the returned text is not needed.
    day(start + 6);
    EXPECT_EQ(session.Tell(PDResetMonth()), "OnResetWeek()") << "its first week";
    EXPECT_EQ(carnivals.GetFestivalBox().FirstAccMoney.WeekData.WeekAccMoneyCount, 12u);
    day(start + 7);
    // Seven days after the start the first week is over, so the reset clears the present week's
    // sum. The sum of the first week is kept apart and stays at 11.
    EXPECT_EQ(session.Tell(PDResetMonth()), "OnFestivalFirstAccMoneyWeekReset() OnResetWeek()");
    EXPECT_EQ(carnivals.GetFestivalBox().FirstAccMoney.WeekData.WeekAccMoneyCount, 0u);
    EXPECT_EQ(carnivals.GetFestivalBox().FirstAccMoney.FirstWeekData.WeekAccMoneyCount, 11u);
}

TEST_F(CarnivalLogicTest, ShowsAHotSpotBeforeAndAfter) {
    std::string states;
    // The presentation gets the new state and then the one it replaces. For a spot not known
    // before, the second is an empty record, 65535 with state 255.
    session.graphics.Watch<FestivalHotSpot>([&](const FestivalHotSpot& spot) {
        states += std::to_string(spot.HotSpotID) + ":" + std::to_string(spot.State) + " ";
    });
    PDHotSpotUpdate update;
    for (const int state : {0, 1}) {
        update.HotSpot.HotSpotID = 4;
        update.HotSpot.State = static_cast<uint8_t>(state);
        EXPECT_EQ(session.Tell(update), "OnHotSpotUpdate(4)");
    }
    EXPECT_EQ(states, "4:0 65535:255 4:1 4:0 ");
    // Spot 4 already has one of the 30 places, so of these 31 spots 100 to 128 fit and the last
    // two find no room.
    for (uint16_t id = 100; id < 131; ++id) {
        update.HotSpot.HotSpotID = id;
        session.Tell(update);
    }
    const FestivalHotSpotBox& box = carnivals.GetFestivalBox().HotSpotBox;
    EXPECT_EQ(box.HotSpotList.GetSize(), 30);
    EXPECT_FALSE(box.FindQuest(130).IsValid()) << "no room, but told";

    PDRaffleList raffle;
    raffle.RaffleList.Add(3);
    EXPECT_EQ(session.Tell(raffle), "OnFestivalRaffleListUpdate()");
    EXPECT_EQ(carnivals.GetFestivalBox().Raffle.RaffleList[0], 3);
}

TEST_F(CarnivalLogicTest, AScriptMayLeaveTheGameWhileItIsTold) {
    PDDieHonorRecordMsg record;
    session.graphics.onCall = [&](const std::string& call) {
        // Stopping the client may bring further calls through this same hook. Returning on those
        // keeps Stop from being called again from inside itself.
        if (call != "OnDieHonorRecordMsg()") return;
        // The record is already in the list when the script is told, so a script can read it from
        // within the call.
        EXPECT_EQ(carnivals.GetDieHonorRecordList().GetSize(), 1);
        session.Client().Stop();
        EXPECT_EQ(carnivals.GetDieHonorRecordList().GetSize(), 0);
    };
    // Compares only the first 21 characters, the length of this call, as the stop inside it may
    // add calls of its own after it.
    EXPECT_EQ(session.Tell(record).substr(0, 21), "OnDieHonorRecordMsg()");
    EXPECT_EQ(carnivals.GetDieHonorRecordList().GetSize(), 0);
}
