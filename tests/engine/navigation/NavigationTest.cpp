/*
 * Tests path finding on grids drawn as text, where '#' is a wall, '=' a road and '.' open ground.
 * Draw makes a graph and Find asks the active one, so a test that holds several graphs depends on
 * which is active. Cells are one unit wide with centres at .5, and the last row of text lies at z
 * = 0. The Seeker tests then cover the delayed answers.
 */
#include "engine/navigation/Seeker.h"
#include "support/engine/EngineTest.h"

#include <random>

namespace engine {
namespace {

class NavigationTest : public EngineTest {
protected:
    static NavGraph* Draw(std::vector<std::string> rows, int erosion = 0) {
        Node* node = Node::Create("graph");
        // The node stays inactive until the rows and the erosion are set, so the graph doesn't
        // become active with empty fields.
        node->SetActive(false);
        NavGraph* graph = node->Add<NavGraph>();
        graph->rows = std::move(rows);
        graph->erosion = erosion;
        node->SetActive(true);
        return graph;
    }
    static std::vector<Vec3> Find(Vec3 start, Vec3 end, bool prefersRoads = false,
                                  NavGraph::End mode = NavGraph::End::SnapToCell) {
        std::vector<Vec3> points;
        NavGraph::Active()->FindPath(start, end, mode, prefersRoads, points);
        return points;
    }
    using Points = std::vector<Vec3>;
};

TEST_F(NavigationTest, GoesRoundAWallByItsCornersAndEndsWhereItCan) {
    Draw({".....#.", //
          "..#..#.", //
          "..#..#."});
    // The wall at x = 2 is open only in the top row, z = 2.5, so the path goes up, across and
    // down. The end at (3.4, 0.2) snaps to the centre of its cell, (3.5, 0.5).
    EXPECT_EQ(Find({1.5f, 0, 0.5f}, {3.4f, 0, 0.2f}),
              (Points{{1.5f, 0, 0.5f}, {1.5f, 0, 2.5f}, {3.5f, 0, 2.5f}, {3.5f, 0, 0.5f}}));
    EXPECT_EQ(Find({0.2f, 0, 2.2f}, {4.4f, 0, 2.3f}, false, NavGraph::End::ClosestOnCell),
              (Points{{0.2f, 0, 2.2f}, {4.4f, 0, 2.3f}}));
    // Column 5 is wall in every row, so the path stops in the nearest column on this side, x =
    // 4.5.
    EXPECT_EQ(Find({3.5f, 0, 0.5f}, {6.5f, 0, 0.5f}).back(), Vec3(4.5f, 0, 0.5f)) << "the end is cut off";
    // An end far outside, even with a NaN coordinate, still gives a path, which ends in the first
    // column.
    EXPECT_EQ(Find({3.5f, 0, 0.5f}, {-100, 0, NAN}).back().x, 0.5f);
}

TEST_F(NavigationTest, KeepsToTheRoadWhenAskedTo) {
    Draw({"=========", //
          "=.......=", //
          "=.......="});
    EXPECT_EQ(Find({0.5f, 0, 0.5f}, {8.5f, 0, 0.5f}).size(), 2u);
    const Points byRoad = Find({0.5f, 0, 0.5f}, {8.5f, 0, 0.5f}, true);
    // The straight way along z = 0.5 has two points and crosses open ground. The road leads round
    // by the top row, whose centres lie at z = 2.5.
    EXPECT_TRUE(std::any_of(byRoad.begin(), byRoad.end(), [](Vec3 point) { return point.z > 2; }));
}

TEST_F(NavigationTest, ErosionAndClimbCloseWays) {
    const NavGraph* eroded = Draw({".......", ".......", ".......", "...#...", "......."}, 1);
    // The wall is at x = 3, z = 1. Erosion by one closes its neighbour at z = 2 and the cells
    // along the border, while z = 3 is two cells away and stays open.
    EXPECT_TRUE(eroded->IsWalkable({3.5f, 0, 3.5f}));
    EXPECT_FALSE(eroded->IsWalkable({3.5f, 0, 2.5f}));
    EXPECT_FALSE(eroded->IsWalkable({0.5f, 0, 2.5f}));

    NavGraph* cliff = Node::Create("cliff")->Add<NavGraph>();
    cliff->maxClimb = 1;
    // Three cells in a row with heights 0, 1 and 3. The first step of 1 is within maxClimb, the
    // second of 2 isn't, so the path ends on the middle cell.
    cliff->Build(3, {{0}, {1}, {3}});
    EXPECT_EQ(Find({0.5f, 0, 0.5f}, {2.5f, 3, 0.5f}).back(), Vec3(1.5f, 1, 0.5f));
    DestroyNow(cliff);
    EXPECT_EQ(NavGraph::Active(), eroded);
}

TEST_F(NavigationTest, OnRandomGridsEveryLegIsOpenAndEveryReachableEndIsReached) {
    constexpr int Size = 16;
    std::mt19937 random(7);
    for (int round = 0; round < 150; ++round) {
        std::vector<std::string> rows(Size, std::string(Size, '.'));
        for (std::string& row : rows)
            for (char& sign : row) sign = "##==...."[random() % 8];
        // The path starts in cell (0, 0), so that one is kept open. A quarter of the other cells
        // are walls on average.
        rows[Size - 1][0] = '.';
        NavGraph* graph = Draw(rows);
        const auto isOpen = [&](int x, int z) {
            return x >= 0 && z >= 0 && x < Size && z < Size && rows[Size - 1 - z][x] != '#';
        };
        std::set<std::pair<int, int>> reachable;
        // An independent check that spreads only over shared sides, so a path that slipped
        // diagonally between two walls would disagree with it.
        const std::function<void(int, int)> flood = [&](int x, int z) {
            if (!isOpen(x, z) || !reachable.emplace(x, z).second) return;
            flood(x + 1, z), flood(x - 1, z), flood(x, z + 1), flood(x, z - 1);
        };
        flood(0, 0);
        const int x = random() % Size, z = random() % Size;
        const Vec3 end{x + 0.5f, 0, z + 0.5f};
        const Points points = Find({0.3f, 0, 0.8f}, end, round % 2);
        EXPECT_EQ(points.back() == end, reachable.contains({x, z})) << round;
        for (std::size_t leg = 1; leg < points.size(); ++leg)
            for (float t = 0; t <= 1; t += 1.f / 257) {
                // Samples each leg at steps of 1/257 of its length, so a line that cuts through a
                // wall is noticed even between its corners.
                const Vec3 point = Lerp(points[leg - 1], points[leg], t);
                ASSERT_TRUE(isOpen(std::floor(point.x), std::floor(point.z))) << round;
            }
        // Removes the graph so that the next round's is the only one.
        DestroyNow(graph->GetNode());
    }
}

TEST_F(NavigationTest, ASeekerAnswersOnceInALaterFrame) {
    Seeker* seeker = Node::Create("seeker")->Add<Seeker>();
    std::vector<NavPath> answers;
    const Seeker::Done take = [&](const NavPath& path) { answers.push_back(path); };
    seeker->StartPath({}, {5, 0, 5}, take);
    EXPECT_TRUE(answers.empty());
    Frame::Step(0.1f);
    ASSERT_EQ(answers.size(), 1u);
    EXPECT_TRUE(answers[0].failed) << "there is no graph";

    Draw(std::vector<std::string>(30, std::string(30, '.')));
    seeker->StartPath({}, {5, 0, 5}, take);
    seeker->Cancel();
    Frame::Step(0.1f);
    seeker->StartPath({}, {5, 0, 5}, take);
    // The flight replaces the path ordered just before it, so the two orders give one answer, and
    // the cancelled one gave none. It runs away from x = 14.5, from 15.5 by about 6, and so ends
    // beyond x = 20.
    seeker->StartFlight({15.5f, 0, 15.5f}, {14.5f, 0, 15.5f}, 6, take);
    Frame::Step(0.1f);
    Frame::Step(0.1f);
    ASSERT_EQ(answers.size(), 2u);
    EXPECT_NEAR(answers[1].Length(), 7, 1);
    EXPECT_GT(answers[1].points.back().x, 20);
}

} // namespace
} // namespace engine
