/*
 * Pins how positions measure distance and in which order their parts travel. Distances use x and z
 * and leave out the height y.
 */
#include "logic/records/player/Positions.h"

#include "support/logic/WireBytes.h"

#include <gtest/gtest.h>

using namespace ClientLogic;

TEST(Positions, MeasureOnTheGround) {
    POS from;
    from.Init(1, 7, 2);
    const POS to(4, 6);
    // The legs are 4 - 1 = 3 and 6 - 2 = 4, which gives 5; the height of 7 plays no part.
    EXPECT_EQ(from.GetDist_Sqrt(to), 5);
    // A range of -5 works like 5, and a distance equal to it counts as near.
    EXPECT_TRUE(from.DistIsNear(to, -5));
    EXPECT_TRUE(from.DistIsFar(to, 4.9f));
    EXPECT_FLOAT_EQ(from.GetRadian(POS(1, 3)), 1.5707963f);
    EXPECT_TRUE(POS(-1, 2).IsValid());
    EXPECT_FALSE(POS(-3, 2).IsValid());
    EXPECT_EQ(from.ToString(), "x=1\r\nz=2\r\ny=7");
}

TEST(Positions, Travel) {
    SCENE_POS position;
    position.GetPos().Init(2, 1, 3); // the height travels first
    position.SetDir(0.5f);
    EXPECT_EQ(Written(position), "0000803f"
                                 "00000040"
                                 "00004040"
                                 "0000003f");
    EXPECT_EQ(position.ToString(), "Dir:0.5\r\npos:x=2\r\nz=3\r\ny=1");

    SCENE_KEY key;
    EXPECT_EQ(Written(key), std::string(24, '0'));
    // A cleaned key is not a fresh one: CleanUp turns its zero bytes into ff.
    key.CleanUp();
    EXPECT_EQ(Written(key), std::string(24, 'f'));
    ReadFrom(key, "0100000000000000 0200 03 04");
    EXPECT_EQ(key.MapID, 2);
    EXPECT_EQ(key.LineID, 4);

    CustomArray<POS, 16> path;
    path.Add({1, 1});
    path.Remove(0);
    EXPECT_EQ(path.Add({2, 2}), 1) << "a point is never a hole";
}
