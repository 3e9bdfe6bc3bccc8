/*
 * Checks that handlers may be added, removed and cleared while an event is being raised, and that
 * the ids of client objects stay in their range. A handler is known by its place: removal leaves a
 * hole, a later addition fills it, and calls go in the order of places, not of arrival. The shared
 * string records who ran and when.
 */
#include "logic/support/EventBox.h"

#include "base/Error.h"

#include <gtest/gtest.h>

using namespace ClientLogic;

TEST(EventBox, KeepsThePlacesOfItsHandlers) {
    EventBox box(8);
    std::string calls;
    const auto handler = [&](char name) {
        return LogicEventHandler([&calls, name](const base::ObjectRef&, int32_t, uint64_t, Args*) { calls += name; });
    };
    EXPECT_EQ(box.AddEventHandler(1, handler('A')), 0);
    EXPECT_EQ(box.AddEventHandler(1, handler('B')), 1);
    EXPECT_EQ(box.AddEventHandler(1, handler('C')), 2);
    box.RemoveEventHandlerByIndex(1, 1);
    EXPECT_EQ(box.AddEventHandler(1, handler('D')), 1);
    box.DoEvent(1);
    EXPECT_EQ(calls, "ADC");
    // A box of 8 has the events 0 to 7, so 8 gets no place and raising it calls nothing.
    EXPECT_EQ(box.AddEventHandler(8, handler('E')), -1);
    box.DoEvent(8);
    EXPECT_EQ(calls, "ADC");
}

TEST(EventBox, MayBeChangedByItsHandlers) {
    EventBox box(1);
    std::string calls;
    using Handler = LogicEventHandler;
    // Empties its own place while it runs and still uses its captures afterwards, so the call must
    // outlive the removal. Its error stays inside DoEvent, and the walk goes on to place 1.
    box.AddEventHandler(0, Handler([&](const base::ObjectRef&, int32_t arg1, uint64_t arg2, Args*) {
                            calls += "A" + std::to_string(arg1) + (arg2 == EventBox::NoArg2 ? "" : "?");
                            box.RemoveEventHandlerByIndex(0, 0);
                            box.RemoveEventHandlerByIndex(0, 1);
                            // The first two fill places 0 and 1; the other 48 lie past the end
                            // that the walk began with.
                            for (int i = 0; i < 50; ++i)
                                box.AddEventHandler(0, Handler([&](const base::ObjectRef&, int32_t, uint64_t, Args*) {
                                                        calls += "n";
                                                    }));
                            throw base::Error("broken");
                        }));
    box.AddEventHandler(0, Handler([&](const base::ObjectRef&, int32_t, uint64_t, Args*) { calls += "B"; }));
    box.DoEvent(0, {}, 7);
    EXPECT_EQ(calls, "A7n") << "the second place was taken by a new handler; those appended wait";
}

TEST(LogicEvent, MayBeCleanedByItsHandlers) {
    LogicEvent event;
    EXPECT_FALSE(event.IsValid());
    event.RemoveHandlerByIndex(event.AddHandler([](const base::ObjectRef&, int32_t, uint64_t, Args*) { FAIL(); }));
    EXPECT_TRUE(event.IsValid()) << "an empty place counts";
    // Clearing ends the running walk, so the handler after this one isn't called.
    event.AddHandler([&](const base::ObjectRef&, int32_t, uint64_t, Args*) { event.CleanUp(); });
    event.AddHandler([](const base::ObjectRef&, int32_t, uint64_t, Args*) { FAIL(); });
    event.DoEvent({}, 0, 0, nullptr);
    EXPECT_FALSE(event.IsValid());
}

TEST(ObjMgr, CyclesThroughTheIdsOfTheClient) {
    ObjMgr ids;
    EXPECT_EQ(ids.NewObjID(), 0xF0000000u);
    EXPECT_EQ(ids.NewObjID(), 0xF0000001u);
    ObjMgr nearTheEnd(0xFFFFFFFE);
    EXPECT_EQ(nearTheEnd.NewObjID(), 0xFFFFFFFEu);
    // 0xFFFFFFFF is no client id, so the count starts over after 0xFFFFFFFE.
    EXPECT_EQ(nearTheEnd.NewObjID(), 0xF0000000u);
    EXPECT_EQ(ObjMgr(5).NewObjID(), 0xF0000000u);
    EXPECT_FALSE(ObjMgr::IsClientObjID(0xEFFFFFFF));
    EXPECT_TRUE(ObjMgr::IsClientObjID(0xF0000000));
    EXPECT_TRUE(ObjMgr::IsClientObjID(0xFFFFFFFE));
    EXPECT_FALSE(ObjMgr::IsClientObjID(0xFFFFFFFF));
}
