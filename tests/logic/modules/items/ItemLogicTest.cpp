/*
 * Plays server messages and player requests against the item logic and compares three things: the
 * bytes sent, the graphics calls made, and what the boxes then hold. Session.Tell delivers a
 * message and returns the graphics calls it led to, while Sent, Moved and graphics.Take hand over
 * what has gathered since they were last asked, so a check also clears the way for the next one. A
 * move request leaves the boxes as they are until the server answers, which is why many tests fill
 * boxes by hand and look only at the request.
 */
#include "logic/protocol/items/EquipmentMessages.h"
#include "logic/protocol/player/OtherPlayerMessages.h"
#include "support/logic/ItemSession.h"

using namespace ClientLogic;

TEST_F(ItemSession, TheBagArrivesAndAPieceOfItIsWorn) {
    session.Player().GetEventBox().DoEvent(MainPlayerEvent::EnterSceneFirst);
    // Only this run of six ids is looked for, so messages before or after it don't matter, but the
    // order within it does.
    EXPECT_NE(session.Sent().find("536 538 540 552 841 848"), std::string::npos);
    // Drops the graphics calls of the entry, because the checks below compare whole texts.
    session.graphics.Take();

    EXPECT_EQ(TellBag({{0, MakeItem(1, 500, 10)}, {1, MakeItem(2, 1000001)}}), "OnItemBoxUpdate(2,true)");
    EXPECT_EQ(items.GetItemNum(500), 10);

    // The same request runs at the starting level and at level 40, so only the level can explain
    // why the first is refused with 914 and the second is sent.
    const auto use = [&] {
        items.OnGetItemUse_Request({2, 1}, nullptr, 0, INVALID_ID, 0, false, 1, -1);
        return session.Sent();
    };
    EXPECT_EQ(use(), "");
    EXPECT_EQ(session.graphics.Take(), "OnServerError(914,)");
    session.Player().SetLevel(40);
    // Using a piece that can be worn becomes a move. Four little-endian numbers give slot 1 of box
    // 2 as the source and slot 3 of box 1 as the target, the slot before the box.
    EXPECT_EQ(use(), "545:01000000020000000300000001000000");

    PDSwapItemResult result;
    result.Source = {2, 1};
    result.Target = {1, 3};
    // The equipment is told of first, then each end of the move once; shown lists those ends, the
    // source before the target.
    EXPECT_EQ(session.Tell(result), "OnUpdateEquip(100,3,true) OnUpdateBoxPos() OnUpdateBoxPos()");
    EXPECT_EQ(shown, "2/1 1/3");
    EXPECT_EQ(items.GetItem(1, 3)->ItemGUID, 2u);
    // The target was empty, so the swap has nothing to put back into the bag.
    EXPECT_EQ(items.GetItem(2, 1), nullptr);

    // Stopping the client empties the worn equipment as well as the bag.
    session.Client().Stop();
    EXPECT_EQ(items.GetItem(1, 3), nullptr);
    EXPECT_EQ(items.GetItemNum(500), 0);
}

TEST_F(ItemSession, TellsOfSingleItemsAndTheirCounts) {
    TellBag({{0, MakeItem(1, 500, 10)}});
    std::string counted, before;
    session.Player().GetEventBox().AddEventHandler(
        MainPlayerEvent::ItemNum,
        LogicEventHandler([&](const base::ObjectRef& player, int32_t item_id, uint64_t arg2, Args*) {
            EXPECT_EQ(player.Get(), &session.Player());
            EXPECT_EQ(arg2, EventBox::NoArg2);
            // The total is asked for inside the handler, which proves that the box has already
            // changed when the event is raised.
            counted += std::to_string(item_id) + ":" + std::to_string(items.GetItemNum(item_id)) + " ";
        }));
    // Updates and deletions hand over the item as it was before: 5 and 7 are the stacks the two
    // updates replaced, 10 is the deleted one. The addition hands over none.
    session.graphics.Watch<DItem>([&](const DItem& old) { before += std::to_string(old.StackCount) + " "; });

    PDAddItem added;
    added.BoxPos = {2, 3};
    added.Item = MakeItem(2, 500, 5);
    EXPECT_EQ(session.Tell(added), "OnItemAdd()");
    PDUpdateItem updated;
    updated.BoxPos = {2, 3};
    updated.Item = MakeItem(2, 500, 7);
    EXPECT_EQ(session.Tell(updated), "OnItemUpdate()");
    updated.Item.StarLevel = 1; // the same stack
    EXPECT_EQ(session.Tell(updated), "OnItemUpdate()");
    PDDeleteItemResult deleted;
    deleted.BoxPos = {2, 0};
    EXPECT_EQ(session.Tell(deleted), "OnItemDelete()");
    // Adding gives 10 + 5 = 15, the update to 7 gives 17, and deleting the ten leaves 7. The
    // second update changes only the star level, so the total stays 17 and no event is raised.
    EXPECT_EQ(counted, "500:15 500:17 500:7 ");
    EXPECT_EQ(before, "5 7 10 ");
    // The update that raised no event was stored all the same.
    EXPECT_EQ(items.GetItem(2, 3)->StarLevel, 1);

    PDMergeItemResult merged;
    merged.BoxPos = {2, 3};
    // A merge puts the server's stack in place of the old one instead of adding to it, so the 7
    // become 20 and not 27.
    merged.Item = MakeItem(2, 500, 20);
    EXPECT_EQ(session.Tell(merged), "OnUpdateBoxPos()");
    EXPECT_EQ(items.GetItemNum(500), 20);
}

TEST_F(ItemSession, AMoveFollowsTheRulesOfItsTarget) {
    // One more would fit on the ten in the bag, so only the lock keeps this stack off it.
    DItem locked = MakeItem(3, 500, 1);
    locked.Locker.LockFlag.Set(2, true);
    // Slots 6 and 9 stay empty on purpose: 6 is the first one free, and 9 is the last one open,
    // since slot 10 is refused below.
    TellBag({{0, MakeItem(1, 500, 10)},
             {1, MakeItem(2, 1000001)},
             {2, MakeItem(4, 1000002)},
             {3, MakeItem(5, 500, 11)},
             {4, MakeItem(6, 1000003)},
             {5, MakeItem(7, 1000004)},
             {7, MakeItem(8, 600)},
             {8, MakeItem(9, 601)}});
    // The last number given to Fill is how many slots are open, so with 40 in box 14 the first
    // slot refused there is 40.
    Fill(*items.GetItemBox(1), {{0, MakeItem(11, 500, 10)}, {4, MakeItem(12, 500, 11)}, {5, locked}}, 55);
    Fill(*items.GetItemBox(6), {{0, MakeItem(13, 502)}}, 5);
    Fill(*items.GetItemBox(14), {{0, MakeItem(14, 600)}, {1, MakeItem(15, 600)}}, 40);
    Fill(*items.GetItemBox(16), {{0, MakeItem(16, 500)}}, 10);

    // As a slot it leaves the choice of the place to the logic.
    constexpr uint32_t any = INVALID_ID;
    // Where both texts are empty, the move is dropped in silence. In the bag a stack of item 500
    // holds 20: 10 + 10 goes onto slot 0, but 10 + 11 is 21 and goes to the empty slot 6. In box
    // 16 the same 21 still fits. Naming a slot skips the checks made when one is chosen: 2/1 is
    // refused for its level with any slot of box 1, yet is sent to 1/7.
    const struct {
        BOX_POS source, target;
        const char* sent;
        const char* told = "";
    } moves[] = {
        {{1, 0}, {2, any}, "1/0>2/0"},                    // ten and ten fill the stack
        {{1, 4}, {2, any}, "1/4>2/6"},                    // eleven are too many for it
        {{1, 5}, {2, any}, "1/5>2/6"},                    // only equal locks stack
        {{1, 0}, {2, 9}, "1/0>2/9"},                      //
        {{1, 0}, {2, 10}, "", "OnServerError(1100,)"},    // closed
        {{1, 0}, {2, 300}, "", "OnServerError(1100,)"},   //
        {{1, 0}, {17, 0}, "", "OnServerError(1100,)"},    // no such box
        {{1, 0}, {17, any}, "", "OnServerError(1100,)"},  //
        {{1, 4}, {16, any}, "1/4>16/0"},                  // there the stack has room
        {{2, 3}, {2, 3}, ""},                             //
        {{2, 3}, {2, 6}, "2/3>2/6"},                      //
        {{2, 3}, {16, 1}, ""},                            // from bag to bag
        {{16, 0}, {16, 5}, "16/0>16/5"},                  //
        {{6, 0}, {2, any}, ""},                           // runes stay where they are
        {{2, 9}, {2, 6}, ""},                             // nothing there
        {{2, 0}, {18, 0}, ""},                            //
        {{2, 0}, {1, any}, "", "OnServerError(1,)"},      // no equipment
        {{2, 1}, {1, any}, "", "OnServerError(914,)"},    // level
        {{2, 2}, {1, any}, "", "OnServerError(921,)"},    // role
        {{2, 4}, {1, any}, "", "OnServerError(125,)"},    // situation
        {{2, 5}, {1, any}, "", "OnServerError(911,)"},    // worn nowhere
        {{2, 1}, {1, 7}, "2/1>1/7"},                      // the server decides
        {{1, 0}, {1, 7}, ""},                             //
        {{2, 7}, {13, any}, "2/7>14/2"},                  // into the bag of its own spirit
        {{2, 8}, {13, any}, "", "OnServerError(980,)"},   // which doesn't take it
        {{2, 0}, {13, any}, "", "OnServerError(1,)"},     // no gem
        {{2, 0}, {14, 5}, "2/0>14/5"},                    // the server decides
        {{2, 7}, {14, 40}, "", "OnServerError(1100,)"},   //
        {{9, 0}, {2, any}, ""},                           //
        {{static_cast<uint8_t>(any), any}, {2, any}, ""}, //
    };
    for (const auto& [source, target, sent, told] : moves) {
        SCOPED_TRACE(Show(source) + ">" + Show(target));
        session.clock.Advance(1000); // none waits for the answer to another
        // No answer follows, so the boxes stay as they were filled and each row starts from the
        // same contents.
        items.SwapItem(source, target);
        EXPECT_EQ(Moved(), sent);
        EXPECT_EQ(session.graphics.Take(), told);
    }

    session.clock.Advance(1000);
    // With slot 2 taken as well, gem 600 finds no place and gets 981, although box 14 has 40 open
    // slots. The table above still found 14/2 for it.
    items.GetItemBox(14)->Update(2, MakeItem(17, 600));
    items.SwapItem({2, 7}, {14, any});
    EXPECT_EQ(session.graphics.Take(), "OnServerError(981,)");
    // Slots 6 and 9 were the last empty ones. With both taken, the eleven fit neither onto a stack
    // nor into a slot, which gives 904.
    items.GetItemBox(2)->Update(6, MakeItem(18, 600));
    items.GetItemBox(2)->Update(9, MakeItem(19, 600));
    items.SwapItem({1, 4}, {2, any});
    EXPECT_EQ(session.graphics.Take(), "OnServerError(904,)");
    // Covers both refusals above: neither move was sent.
    EXPECT_EQ(Moved(), "");
}

TEST_F(ItemSession, ThingsMovedBeforeTheFirstAnswerAllFindTheirPlace) {
    TellBag({{0, MakeItem(1, 600)}, {1, MakeItem(2, 600)}, {2, MakeItem(3, 600)}, {3, MakeItem(4, 1000010)}});
    Fill(*items.GetItemBox(1), {{3, MakeItem(5, 1000001)}, {10, MakeItem(6, 1000010)}, {12, MakeItem(7, 1000012)}}, 55);
    Fill(*items.GetItemBox(14), {}, 40);
    constexpr uint32_t any = INVALID_ID;
    const auto move = [&](const BOX_POS& source, const BOX_POS& target) {
        items.SwapItem(source, target);
        return Moved();
    };
    // The rows depend on each other. None is answered, so the boxes look unchanged, yet the gems
    // get slots 0, 1 and 2 in turn, and the two pieces taken off get 2/4 and then 2/5, because a
    // slot that something was sent to no longer counts as free.
    const struct {
        BOX_POS source, target;
        const char* sent;
    } moves[] = {{{2, 0}, {14, any}, "2/0>14/0"}, {{2, 1}, {14, any}, "2/1>14/1"}, {{2, 2}, {14, any}, "2/2>14/2"},
                 {{2, 3}, {1, any}, "2/3>1/10"},  {{1, 3}, {2, any}, "1/3>2/4"},   {{1, 12}, {2, any}, "1/12>2/5"}};
    for (const auto& [source, target, sent] : moves) {
        EXPECT_EQ(move(source, target), sent);
        // The source is already on its way, so a second request must not claim another slot for
        // it.
        EXPECT_EQ(move(source, target), "") << "a second tap on " << sent;
    }
    EXPECT_EQ(session.graphics.Take(), "");

    // The answer ends the wait at both ends of this move, so the piece that now lies in 2/4 can go
    // on at once.
    PDSwapItemResult answer;
    answer.Source = {1, 3};
    answer.Target = {2, 4};
    session.Tell(answer);
    EXPECT_EQ(move({2, 4}, {2, 9}), "2/4>2/9");
    // Nothing tells of a move that was refused.
    session.clock.Advance(1000);
    // After a second the unanswered moves no longer hold anything, and 14/0 and 2/5 are on offer
    // again.
    EXPECT_EQ(move({2, 0}, {14, any}), "2/0>14/0");
    EXPECT_EQ(move({1, 12}, {2, any}), "1/12>2/5");
    // The two gems change places while the move from slot 0 is still open. The gem now in that
    // slot isn't mistaken for a second tap, and it gets 14/1 because 14/0 stays promised to the
    // other.
    TellBag({{0, MakeItem(2, 600)}, {1, MakeItem(1, 600)}});
    EXPECT_EQ(move({2, 0}, {14, any}), "2/0>14/1") << "another gem lies there after a sort";
}

TEST_F(ItemSession, AStackHasNoRoomForWhatIsOnItsWayToIt) {
    TellBag({{0, MakeItem(1, 500, 5)}});
    Fill(*items.GetItemBox(1), {{0, MakeItem(2, 500, 8)}, {1, MakeItem(3, 500, 8)}, {2, MakeItem(4, 500, 7)}}, 55);
    // A stack holds 20 and 2/0 has 5. The first 8 brings the expected count to 13, the second 8
    // would make 21 and goes to 2/1, and the 7 makes exactly 20 and still fits. Counting only what
    // lies in the box would send all three to 2/0.
    for (const auto& [slot, sent] : {std::pair{0, "1/0>2/0"}, {1, "1/1>2/1"}, {2, "1/2>2/0"}}) {
        items.SwapItem({1, static_cast<uint32_t>(slot)}, {2, INVALID_ID});
        EXPECT_EQ(Moved(), sent);
    }
}

TEST_F(ItemSession, SendsTheUseOfAnItem) {
    TellBag({{0, MakeItem(7, 500, 10)}, {1, MakeItem(8, 1000002)}});
    items.OnGetItemUse_Request({2, 0}, nullptr, 0, INVALID_ID, 0, false, 2, -1);
    // In order: GUID 7, slot 0 and box 2, INVALID_ID, twelve zero bytes because no place was
    // given, and at the end the 2 and the -1 from the call.
    EXPECT_EQ(session.Sent(), "688:0700000000000000"
                              "0000000002000000"
                              "FFFFFFFF"
                              "000000000000000000000000"
                              "00000000"
                              "0002FFFFFFFF");
    // Worn equipment can be used too, and a place can be given.
    const POS place(1, 2);
    items.OnGetItemUse_Request({2, 1}, &place, 3, 9, 1, true, 1, 4);
    session.Step();
    // Read as a message instead of hex, so that single fields can be checked.
    const auto use = session.server.Receive<PDUseItem>();
    EXPECT_EQ(use.ItemGUID, 8u);
    EXPECT_EQ(use.TargetPos.Z, 2);
    EXPECT_EQ(use.UseArg, 4);
    // Slot 2 is empty, so its use sends nothing and the sort is the only message found below.
    items.OnGetItemUse_Request({2, 2}, nullptr, 0, INVALID_ID, 0, false, 1, -1);
    items.OnItemSort_Request(2);
    EXPECT_EQ(session.Sent(), "556:02");
}

TEST_F(ItemSession, PositionsOutsideTheBoxesChangeNothing) {
    TellBag({{0, MakeItem(1, 500, 10)}});
    const std::string before = Boxes();
    // The slots lie beyond the end, and INVALID_ID and 0x80000000 are also negative when read as
    // signed, so a check of the upper end alone could miss them.
    for (const BOX_POS& pos : {BOX_POS(2, 300), BOX_POS(2, INVALID_ID), BOX_POS(1, 55), BOX_POS(3, 0x80000000),
                               BOX_POS(0, 0), BOX_POS(9, 0), BOX_POS(17, 0), BOX_POS(250, 0), BOX_POS(255, 0)}) {
        SCOPED_TRACE(Show(pos));
        // What is told depends on whether the box exists, although nothing is stored either way:
        // an addition is told only if it does, a swap only if it doesn't.
        const bool hasBox = pos.BoxType >= 1 && pos.BoxType <= 3;
        PDAddItem added;
        added.BoxPos = pos;
        added.Item = MakeItem(2, 500, 5);
        EXPECT_EQ(session.Tell(added), hasBox ? "OnItemAdd()" : "");
        PDUpdateItem updated;
        updated.BoxPos = pos;
        updated.Item = added.Item;
        EXPECT_EQ(session.Tell(updated), "");
        PDDeleteItemResult deleted;
        deleted.BoxPos = pos;
        EXPECT_EQ(session.Tell(deleted), "");
        PDSwapItemResult swapped;
        swapped.Source = pos;
        // This end is real and occupied, so a swap carried out by half would lose the item or show
        // up in the comparison of the boxes.
        swapped.Target = {2, 0};
        EXPECT_EQ(session.Tell(swapped), hasBox ? "" : "OnUpdateBoxPos() OnUpdateBoxPos()");
        PDMergeItemResult merged;
        merged.BoxPos = pos;
        merged.Item = added.Item;
        EXPECT_EQ(session.Tell(merged), "OnUpdateBoxPos()");
        EXPECT_EQ(items.GetItem(pos), nullptr);
    }
    PDEquipSlotPropertyUpdate exp;
    exp.SlotIndex = 55;
    exp.Val = 1;
    PDEquipSlotLevel levels;
    PDEquipBoxStar stars;
    // The equipment has 55 slots, so 55 is the first index past the end; the other two are
    // negative as signed numbers.
    for (const uint32_t slot : {55u, 0x80000001u, 0xFFFFFFFFu}) {
        EquipSlotLevel_Info level;
        level.SlotIndex = slot;
        level.Level = 9;
        // An update at the index equal to the size appends.
        levels.SlotLevelList.Update(levels.SlotLevelList.GetSize(), level);
        EquipBoxStar_Info star;
        star.SlotIndex = slot;
        star.Star = star.Stage = 9;
        stars.BoxStarList.Update(stars.BoxStarList.GetSize(), star);
    }
    EXPECT_EQ(session.Tell(exp) + session.Tell(levels) + session.Tell(stars), "");
    // One comparison covers every message of this test.
    EXPECT_EQ(Boxes(), before);
    for (const int32_t type : {-1, 0, 17, 251, 1 << 20}) EXPECT_EQ(items.GetItemBox(type), nullptr) << type;
    EXPECT_EQ(items.GetItemNum(-1, 500), 0);
}

TEST_F(ItemSession, TheEquipmentKeepsHowFarItsSlotsWereEnhanced) {
    PDEquipSlotLevel levels;
    EquipSlotLevel_Info level;
    level.SlotIndex = 3;
    level.Level = 12;
    levels.SlotLevelList.Add(level);
    session.Tell(levels);
    PDEquipBoxStar stars;
    EquipBoxStar_Info star;
    star.SlotIndex = 3;
    star.Star = 2;
    star.Stage = 1;
    star.Exp = 5;
    stars.BoxStarList.Add(star);
    session.Tell(stars);
    // The reference is kept across the next message, so the last check also shows that the same
    // box is changed and not replaced.
    const DItemBox& box = *items.GetItemBox(1);
    EXPECT_EQ(box.GetLevel(3), 12);
    EXPECT_EQ(box.GetMixStar(3), 7);
    EXPECT_EQ(box.GetExp(3), 5);
    PDEquipSlotPropertyUpdate exp;
    // This message carries the same value as the Exp of the star entry and overwrites it, 5
    // becoming 6.
    exp.SlotIndex = 3;
    exp.Val = 6;
    session.Tell(exp);
    EXPECT_EQ(box.GetExp(3), 6);
}

TEST_F(ItemSession, AsksAboutOtherPlayers) {
    PDOtherPlayerInfoResult answer;
    answer.Value = 77;
    Fill(answer.EquipBox.EquipBoxInfo, {{0, MakeItem(1, 1000002)}}, 55);

    std::string heard;
    // This callback is never called: the next question for the same player takes its place, though
    // both requests are sent.
    items.OnOtherPlayerInfo_OnRequest(1, 77, [&](const auto&) { heard += "first "; });
    items.OnOtherPlayerInfo_OnRequest(1, 77, [&](const PDOtherPlayerInfoResult& info) {
        heard += "second:" + std::to_string(info.Value) + " ";
        // The other player's equipment can be looked up as box 3 only while the callback runs; it
        // is gone once the message has been handled.
        EXPECT_TRUE(items.GetItem(3, 0));
        // The new question waits for the next answer.
        items.OnOtherPlayerInfo_OnRequest(1, 77, [&](const auto&) { heard += "third "; });
    });
    EXPECT_EQ(session.Sent(), "728:014D00000000000000 728:014D00000000000000");
    EXPECT_EQ(session.Tell(answer), "");
    EXPECT_EQ(heard, "second:77 ");
    EXPECT_FALSE(items.GetItem(3, 0));
    EXPECT_EQ(session.Tell(answer), "");
    EXPECT_EQ(heard, "second:77 third ");
    // With no callback left waiting, the answer goes to the graphics side instead.
    EXPECT_EQ(session.Tell(answer), "OtherPlayerInfo()");

    items.OnOtherPlayerInfo_OnRequest(0, 77, [&](const auto&) { heard += "late "; });
    // Leaving the scene drops the waiting callback, so the late answer must not reach it.
    session.Client().OnLeaveScene(1);
    session.Tell(answer);
    EXPECT_EQ(heard, "second:77 third ");
}
