/*
 * Drives the grid path finder over small maps made from a predicate, and a node graph finder over
 * a hand-made graph. A map is added to the config tables, read back as a row and handed to
 * LoadPath; Seek then turns the answer callback into a returned list of points. Fixed maps pin
 * down exact corners, while a seeded random run compares the finder with a plain flood fill.
 */
#include "presentation/navigation/PathFinder.h"

#include "presentation/navigation/SceneMap.h"
#include "support/game/TestWorld.h"

#include <random>

using base::Vec3;
using Client::SceneMap;

namespace {

class PathFinderTest : public testing::Test, protected ManualClock, protected ConfigTables {
protected:
    // Counting up grids_ gives each table a name of its own, so one test can load many grids, as
    // the random run does.
    void Load(int size, const std::function<bool(int x, int z)>& isOpen) {
        const std::string name = "Grid" + std::to_string(++grids_);
        Add(name, GridTable(size, isOpen));
        finder.LoadPath(ClientLogic::Config().GetRow(name, 1));
    }
    // The answer has to come before finder.Seek returns, because the lambda writes to a local by
    // reference. An empty result means either an answer without points or no answer.
    std::vector<Vec3> Seek(Vec3 from, Vec3 to) {
        std::vector<Vec3> way;
        finder.Seek(0, from, to, [&](const std::vector<Vec3>& points, float, const base::Variant&) { way = points; });
        return way;
    }

    Client::PathFinder finder;

private:
    int grids_ = 0;
};

Vec3 Centre(int x, int z) { return {SceneMap::GridXToPosX(x), 0, SceneMap::GridZToPosZ(z)}; }

} // namespace

TEST_F(PathFinderTest, GoesAroundAWallAndNotOverTheEdgeOfTheMap) {
    EXPECT_TRUE(Seek(Centre(2, 2), Centre(8, 2)).empty()) << "there is no grid yet";
    Load(10, [](int x, int z) { return x != 5 || z > 6; });
    EXPECT_EQ(Seek(Centre(2, 2), Centre(8, 2)), (std::vector{Centre(4, 7), Centre(6, 7), Centre(8, 2)}));
    EXPECT_EQ(Seek(Centre(2, 2), {3.2f, 0, 7.9f}), (std::vector{Vec3{3.2f, 0, 7.9f}})) << "in sight";
    EXPECT_EQ(Seek(Centre(2, 2), Centre(5, 2)), std::vector{Centre(4, 2)}) << "up to the wall";

    // Cells are numbered x + z * size, so 75 is x 5, z 7, and these three are the whole gap in the
    // wall. They are shut twice and opened once, and the way must return: shutting is not counted.
    const std::array door{75, 85, 95};
    finder.UpdateWalkable(door, false);
    finder.UpdateWalkable(door, false);
    EXPECT_TRUE(Seek(Centre(2, 2), Centre(8, 2)).empty());
    finder.UpdateWalkable(door, true);
    EXPECT_EQ(Seek(Centre(2, 2), Centre(8, 2)).size(), 3u);
}

TEST_F(PathFinderTest, OnlyWhoIsInsideAGateThatHasShutGetsThrough) {
    constexpr int Size = 12;
    // Columns 4 to 6 are solid but for rows 4 to 6, so shutting those nine cells parts west from
    // east.
    Load(Size, [](int x, int z) { return x < 4 || x > 6 || (z >= 4 && z <= 6); });
    std::vector<int> gate;
    for (const int z : {4, 5, 6})
        for (const int x : {4, 5, 6}) gate.push_back(z * Size + x);
    finder.UpdateWalkable(gate, false);
    const Vec3 inside = Centre(5, 5), west = Centre(1, 5), east = Centre(9, 5);
    EXPECT_EQ(Seek(inside, east), std::vector{east});
    EXPECT_FALSE(Seek(inside, Centre(1, 1)).empty());
    EXPECT_TRUE(finder.LineFindPath(0, inside, west, nullptr)) << "by the stick";
    EXPECT_TRUE(Seek(west, east).empty());
    EXPECT_FALSE(finder.CanLineGo(west, east));
    EXPECT_EQ(Seek(west, inside), std::vector{Centre(3, 5)}) << "it ends before the gate";
    EXPECT_FALSE(finder.LineFindPath(0, Centre(3, 5), inside, nullptr));
}

TEST_F(PathFinderTest, AnAnswerMayBeginAnotherSearch) {
    Load(10, [](int x, int z) { return x != 5 || z > 6; });
    std::vector<Vec3> inner, outer;
    finder.Seek(0, Centre(2, 2), Centre(8, 2), [&](const std::vector<Vec3>& points, float, const base::Variant&) {
        inner = Seek(Centre(2, 2), Centre(3, 3));
        // Copied only after the nested search on the same finder, so the size checked below shows
        // that the outer answer was not overwritten.
        outer = points;
    });
    EXPECT_EQ(inner, std::vector{Centre(3, 3)});
    EXPECT_EQ(outer.size(), 3u);
}

TEST_F(PathFinderTest, FindsAWayWheneverThereIsOneAndCrossesNoWall) {
    std::mt19937 random(16);
    int found = 0, cutOff = 0;
    for (int round = 0; round < 60; ++round) {
        // The last row is the border of a map; the other three sides are open.
        const int size = 6 + static_cast<int>(random() % 26);
        const auto walls = 10 + random() % 30;
        std::vector<bool> cells;
        for (int i = 0; i < size * size; ++i) cells.push_back(random() % 100 >= walls && i / size < size - 1);
        const auto isOpen = [&](int x, int z) {
            return x >= 0 && z >= 0 && x < size && z < size && cells[static_cast<std::size_t>(x + z * size)];
        };
        Load(size, isOpen);
        // No step cuts a corner, so whatever can be reached can be reached along the axes.
        const auto reachedFrom = [&](std::pair<int, int> start) {
            // insert tells whether a cell is new, so a cell is queued at most once and the fill
            // ends.
            std::set reached{start};
            for (std::deque queue{start}; !queue.empty(); queue.pop_front())
                for (const auto& [dx, dz] : {std::pair{1, 0}, {-1, 0}, {0, 1}, {0, -1}})
                    if (const std::pair next{queue[0].first + dx, queue[0].second + dz};
                        isOpen(next.first, next.second) && reached.insert(next).second)
                        queue.push_back(next);
            return reached;
        };
        for (int trip = 0; trip < 40; ++trip) {
            const auto any = [&] { return static_cast<int>(random() % static_cast<unsigned>(size - 1)); };
            const int x0 = any(), z0 = any(), x1 = any(), z1 = any();
            if (!isOpen(x0, z0) || !isOpen(x1, z1)) continue;
            SCOPED_TRACE(testing::Message() << "grid " << round << ", trip " << trip);
            const std::vector<Vec3> way = Seek(Centre(x0, z0), Centre(x1, z1));
            ASSERT_EQ(!way.empty(), reachedFrom({x0, z0}).contains({x1, z1}));
            ++(way.empty() ? cutOff : found);
            SceneMap::Cell at{x0, z0};
            for (const Vec3 corner : way) {
                std::vector<SceneMap::Cell> line;
                SceneMap::LineBresenham(at, {static_cast<int>(corner.x), static_cast<int>(corner.z)}, line);
                for (const SceneMap::Cell next : line) {
                    // A diagonal step from (2, 2) to (3, 3) needs (2, 3) and (3, 2) open as well.
                    // On a straight step those two are the cells already on the line.
                    ASSERT_TRUE(isOpen(next.x, next.z) && isOpen(at.x, next.z) && isOpen(next.x, at.z));
                    at = next;
                }
            }
            EXPECT_TRUE(way.empty() || way.back() == Centre(x1, z1));
        }
    }
    // Trips that start or end in a wall are skipped, so these floors make sure that both outcomes
    // were really tried.
    EXPECT_GT(found, 500);
    EXPECT_GT(cutOff, 50);
}

TEST_F(PathFinderTest, KnowsTheGroundAndRefusesAGridThatDoesNotFit) {
    Add("Slope", "INT INT ARRAYUINT16 ARRAYBYTE\nID Size PointsY Mask\n"
                 "1 2 10|210|10|210 1|1|1|1\n2 2 10|900|10|900 1|0|1|0\n3 3 10|10|10|10 1|1|1|1");
    finder.LoadPath(ClientLogic::Config().GetRow("Slope", 1));
    // A quarter of the way from 10 to 210 is 60, which must read as 0.5; a stored 10 reads as 0 in
    // row 2.
    EXPECT_NEAR(finder.GetMapY({0.25f, 0, 0.5f}), 0.5f, 1e-5f);
    EXPECT_EQ(finder.GetMapY({7, 3, 0}), 3) << "outside";
    finder.LoadPath(ClientLogic::Config().GetRow("Slope", 2));
    EXPECT_NEAR(finder.GetMapY({0.5f, 0, 0.5f}), 0, 1e-5f) << "a wall lifts nobody beside it";
    finder.LoadPath(ClientLogic::Config().GetRow("Slope", 3));
    // Row 3 has size 3 but four values where nine are needed. The same place is open in row 2, so
    // false also shows that the former grid is no longer used.
    EXPECT_FALSE(finder.GridWalkable({0.5f, 0, 0.5f}));
}

TEST(PointPathFinderTest, FindsTheShortestChainAlsoInADenseGraph) {
    PointPath::PointPathFinder finder;
    std::vector<int> all(40), chain;
    std::iota(all.begin(), all.end(), 0);
    for (const int id : all) finder.AddNode(id, all);
    finder.AddNode(38, std::array{50});
    finder.AddNode(39, std::array{51, 50});
    finder.AddNode(50, std::array{60});
    finder.FindClosetPath(chain, 0, 60);
    EXPECT_EQ(chain, (std::vector{0, 38, 50, 60}));
    // 38 and 39 reach 50 in equally few steps, so barring 38 must give a chain of the same length
    // through 39.
    finder.ConditionCheck = [](int id) { return id != 38; };
    finder.FindClosetPath(chain, 0, 60);
    EXPECT_EQ(chain, (std::vector{0, 39, 50, 60}));
    // chain still holds the last answer, so finding it empty shows that a failed search clears it.
    finder.FindClosetPath(chain, 60, 0);
    EXPECT_TRUE(chain.empty()) << "links lead one way";
}
