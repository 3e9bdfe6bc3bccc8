/*
 * Checks how the scene logic picks up dropped items, takes the player through doors and passes on
 * script events. Each test fills config tables, enters a scene, changes the level, camp or
 * position, and compares the exact messages sent to the server and the calls made to the graphics
 * side. Sent() and Take() also empty what they return, so an expectation covers only what happened
 * since the last read.
 */
#include "logic/modules/player/SceneLogic.h"

#include "logic/protocol/player/SceneEventMessages.h"
#include "support/logic/ConfigTables.h"
#include "support/logic/FakeGameplay.h"

using namespace ClientLogic;

struct SceneLogicTest : testing::Test {
    LogicSession session{FakeGameplay::Use};
    ConfigTables tables;
    // Bound to the session, so it must stay declared after it: members are initialized in the
    // order of their declaration.
    SceneLogic& scene = session.Get<SceneLogic>();

    void SetLevel(uint16_t level) { session.Player().SetLevel(level); }
};

TEST_F(SceneLogicTest, PicksUpWhatLiesAround) {
    tables.Add("Item", "INT BYTE\nID DefaultBox\n4000001 2\n4000002 251");
    session.EnterScene();
    const auto drop = [&](uint32_t obj_id, uint32_t item_id, float x) {
        PDNewDisplayBox box;
        box.ObjID = obj_id;
        box.ItemID = item_id;
        box.Pos = POS(x, 0);
        session.Tell(box);
    };
    drop(21, 4000001, 25);
    drop(22, 4000001, 25.1f);
    drop(23, 4000002, 1);         // an item that no bag takes
    drop(24, 4000009, 1);         // an item that no table knows
    drop(0x80000019, 4000001, 0); // an id travels as a signed number
    session.Step(1500);
    EXPECT_EQ(session.Sent(), "") << "the bag has no free slot";
    // Gives box 2 room. The first try at 1500 found none, and the next comes only after another
    // full 1500, hence 1499 with nothing and then one more.
    session.Get<IItemLogic>().GetItemBox(2)->SetValidTime(0, INVALID_ID);
    session.Step(1499);
    EXPECT_EQ(session.Sent(), "");
    session.Step(1);
    // Object 21 is 15000000 in little endian. 0x80000019 goes out as 19000080 followed by
    // FFFFFFFF, because it is widened with its sign. Object 22, at 25.1, lies just beyond the
    // reach of 25.
    EXPECT_EQ(session.Sent(), "818:01011500000000000000 818:010119000080FFFFFFFF");
}

TEST_F(SceneLogicTest, PassesThroughDoors) {
    tables.Add("Scene", "INT SET\nID ExtConfig\n2 C_PATH_BASE_MAP_ID=1");
    tables.Add("Path", R"(
        INT    SET   SET
        PathID MapID PosSet0
        1      1     10;0;10
        2      1     30;0;30
        3      1     50;0;50
        4      1     70;0
        5      1     90;0;90)");
    // Limit gives the lowest and the highest level, with -1 for an open end. Rows 15 to 17 share
    // one place and differ only in their level band.
    tables.Add("Transmission", R"(
        INT INT   INT    INT  INT    SET       SET
        ID  MapID PathID Type Radius CampIDSet Limit
        11  20    1      0    -1     -         TL_LEVEL=0(30,-1)
        12  20    2      0    5      -         TL_LEVEL=0(-1,40)
        13  20    3      0    5      2         -
        14  20    4      0    5      -         -
        15  22    5      0    5      -         TL_LEVEL=0(40,49)
        16  22    5      0    5      -         TL_LEVEL=0(30,39)
        17  22    5      0    5      -         TL_LEVEL=0(50,-1))");
    session.EnterScene();
    SCENE_KEY copy;
    copy.MapID = 2; // of map 1
    session.Player().SetSceneKey(copy);
    SetLevel(20);
    // Door 11 stands at 10/10 with a radius of -1, which works as 2: a distance of 2.1 is outside
    // and exactly 2 is inside.
    EXPECT_FALSE(scene.CheckTransmission(POS(10, 12.1f))) << "too far";
    EXPECT_EQ(session.graphics.Take(), "");
    for (int i = 0; i < 2; ++i) EXPECT_FALSE(scene.CheckTransmission(POS(10, 12)));
    EXPECT_EQ(session.graphics.Take(), "OnServerError(106,30,18446744073709551615)") << "once for each stay";
    // Walking out of reach ends the stay, so the refusal is told again on return. The long number
    // in it is the open upper end, -1, as an unsigned 64-bit value.
    scene.CheckTransmission(POS(100, 100));
    scene.CheckTransmission(POS(10, 12));
    EXPECT_EQ(session.graphics.Take(), "OnServerError(106,30,18446744073709551615)");

    EXPECT_TRUE(scene.CheckTransmission(POS(30, 30)));
    // 0C000000 is door 12 in little endian.
    EXPECT_EQ(session.Sent(), "692:000C000000");
    SetLevel(41);
    EXPECT_FALSE(scene.CheckTransmission(POS(30, 30)));
    EXPECT_EQ(session.graphics.Take(), "") << "nobody is told of being too strong";
    EXPECT_TRUE(scene.CheckTransmission(POS(50, 50))) << "without a camp every door is open";
    session.Player().SetCampID(1);
    EXPECT_FALSE(scene.CheckTransmission(POS(50, 50)));
    session.Player().SetCampID(2);
    EXPECT_TRUE(scene.CheckTransmission(POS(50, 50)));
    EXPECT_FALSE(scene.CheckTransmission(POS(70, 0))) << "a door without a whole position";
    session.Sent();

    // The second position is where the player is heading, and it decides whether the door opens.
    // 60/60 is about 14 from door 13, 52/50 only 2, within its radius of 5.
    const POS beyond(60, 60), there(52, 50);
    EXPECT_FALSE(scene.CheckTransmission(POS(50, 50), &beyond)) << "he is led past it";
    EXPECT_EQ(session.Sent(), "");
    EXPECT_TRUE(scene.CheckTransmission(POS(46, 50), &there)) << "or into it";
    SetLevel(20);
    EXPECT_FALSE(scene.CheckTransmission(POS(10, 12), &beyond));
    EXPECT_EQ(session.graphics.Take(), "OnServerError(106,30,18446744073709551615)") << "also on the way past it";

    session.graphics.Take();
    SetLevel(20);
    for (int i = 0; i < 3; ++i) EXPECT_FALSE(scene.CheckTransmission(POS(90, 90)));
    EXPECT_EQ(session.graphics.Take(), "OnServerError(106,30,39)") << "the lowest of its bands";
    SetLevel(35);
    EXPECT_TRUE(scene.CheckTransmission(POS(90, 90)));
    EXPECT_EQ(session.graphics.Take(), "");
    SetLevel(41);

    // At level 41 door 11 is open and comes first. At level 20 it is closed, while door 12 takes
    // everyone up to 40.
    EXPECT_EQ(scene.GetNewMapTransmission(20), 11);
    SetLevel(20);
    EXPECT_EQ(scene.GetNewMapTransmission(20), 12) << "the first that is open at this level";
    EXPECT_EQ(scene.GetNewMapTransmission(21), -1);
}

// Path 2 has no position, so door 12 is looked for at 10/10, where door 11 stands. Level 41 is too
// high for door 11, which leaves door 12 to answer.
TEST_F(SceneLogicTest, ADoorWithoutAPositionStandsAtTheOneBefore) {
    tables.Add("Scene", "INT\nID\n1");
    tables.Add("Path", "INT SET SET\nPathID MapID PosSet0\n1 1 10;0;10\n2 1 -");
    tables.Add("Transmission", "INT INT INT SET\nID PathID Type Limit\n11 1 0 TL_LEVEL=0(-1,40)\n12 2 0 -");
    session.EnterScene();
    SetLevel(41);
    EXPECT_FALSE(scene.CheckTransmission(POS(20, 20)));
    EXPECT_TRUE(scene.CheckTransmission(POS(10, 10)));
    EXPECT_EQ(session.Sent(), "692:000C000000");
}

TEST_F(SceneLogicTest, TellsScriptEvents) {
    session.EnterScene();
    EXPECT_EQ(session.Tell(PDClientScriptEvent()) + session.Tell(PDClientScriptEventEx()),
              "OnClientScriptEvent()OnClientScriptEventEx()");
}
