/*
 * Holds the walk grid of one map and answers from it whether a cell is open, how high the ground
 * lies and which way leads somewhere. Everything rests on one byte of flags per cell, which
 * `Create` fills and the gates change later. Straight lines, the nearest free cell and the
 * smoothing of found ways share one line walker and one test for a step. `FindPath` tries the
 * straight line first, then searches cell by cell and reduces the result to its corners. The
 * search writes into member buffers, so the steps after it must run before the next search.
 */
#include "presentation/navigation/SceneMap.h"

#include "base/Numbers.h"
#include "common/geometry/CommonHelper.h"

#include <algorithm>
#include <cmath>

namespace Client {

using base::Vec3;
using Common::CommonHelper;

namespace {

struct Direction {
    int dx, dz;
    std::uint32_t cost;
};
// The position in this table is what a search stores for each cell, and `PackRoute` subtracts the
// same entry to walk back. A diagonal costs 14 against 10, about the square root of two.
constexpr std::array<Direction, 8> Directions{
    {{0, -1, 10}, {1, 0, 10}, {0, 1, 10}, {-1, 0, 10}, {1, -1, 14}, {1, 1, 14}, {-1, 1, 14}, {-1, -1, 14}}};
// Added to each step onto a cell that isn't main road: a straight step costs 10 on the road and 30
// beside it, so a detour along the road can win.
constexpr std::uint32_t OffRoadCost = 20;
// Marks of a search beside the directions.
constexpr std::uint8_t NO_ROUTE = 8, Unreached = 0xFF;
/// A way is cut off before this corner.
constexpr int RECURETIMES = 128;

} // namespace

void SceneMap::Create(const ClientLogic::RowPtr& conf) {
    CleanUp();
    if (!conf) return;
    const std::int64_t size = conf->GetInt("Size", -1);
    const auto heights = conf->GetObject<std::uint16_t>("PointsY");
    const auto mask = conf->GetObject<std::uint8_t>("Mask");
    // The square is taken in 64 bits and limited before anything is stored. As `Width` is set only
    // after these checks, a bad row leaves the map invalid.
    if (size <= 0 || size * size > DEFINE_MAX_GRID_NUM || size * size != std::ssize(mask) ||
        heights.size() != mask.size())
        return;
    Width = static_cast<int>(size);
    WorldY = heights;
    WorldGrid.assign(mask.begin(), mask.end());
    // Drops all other bits of the mask, the gate bit among them, so every gate begins open.
    for (std::uint8_t& flags : WorldGrid) flags &= Walkable | MainRoad;
}

void SceneMap::CleanUp() {
    Width = 0;
    WorldGrid.clear();
    WorldY = {};
}

int SceneMap::PosXToGridX(float x) { return std::max(base::ToInt32(x), 0); }

std::uint32_t SceneMap::PosToGridIndex(Vec3 pos) const {
    const auto size = static_cast<float>(Width);
    // Written as a negation so that NaN, for which every comparison is false, also ends as
    // `NoCell`.
    if (!(pos.x >= 0 && pos.x < size && pos.z >= 0 && pos.z < size)) return NoCell;
    return static_cast<std::uint32_t>(Index({PosXToGridX(pos.x), PosZToGridZ(pos.z)}));
}

SceneMap::Cell SceneMap::CellAt(Vec3 pos) const {
    // Unlike `PosToGridIndex` this clamps, so a place outside yields a border cell. Without a grid
    // it is cell (0, 0).
    const int last = std::max(Width - 1, 0);
    return {std::min(PosXToGridX(pos.x), last), std::min(PosZToGridZ(pos.z), last)};
}

void SceneMap::FixPos(Vec3& pos) const {
    const auto last = static_cast<float>(Width - 1);
    CommonHelper::Fix(pos, 0, 0, last, last);
}

void SceneMap::FixPos(Vec3& pos, float dir) const {
    const auto last = static_cast<float>(Width - 1);
    CommonHelper::FixPosByDir(pos, dir, last, last, 0, 0);
}

int SceneMap::CalcDistance(int src_zx, int target_zx) const {
    // Also guards the divisions by `Width`. With a width of 100, cells 203 and 405 lie at (3, 2)
    // and (5, 4), which makes 4.
    if (!IsValid()) return 0;
    return std::abs(src_zx / Width - target_zx / Width) + std::abs(src_zx % Width - target_zx % Width);
}

bool SceneMap::CanStep(Cell from, Cell to, bool check_bear_obstacle) const {
    // Whoever stands in a gate that has shut gets out of it.
    return CanStep(from, to, check_bear_obstacle, IsDoorObstacle(Index(from)));
}

bool SceneMap::CanStep(Cell from, Cell to, bool check_bear_obstacle, bool passes_gates) const {
    // With `passes_gates` the gate bit is left out of the comparison, so a shut gate counts as
    // open ground, but a wall still bars the way.
    const std::uint8_t bars = passes_gates ? Walkable : Walkable | Door;
    const auto isOpen = [&](Cell cell) { return (Flags(Index(cell)) & bars) == Walkable; };
    if (!isOpen(to)) return false;
    if (!check_bear_obstacle || from.x == to.x || from.z == to.z) return true;
    return isOpen({from.x, to.z}) && isOpen({to.x, from.z});
}

bool SceneMap::CanGridGo(int index, int parent_index, bool check_bear_obstacle) const {
    // This comes before the divisions: without a grid no cell can be gone to, so `Width` isn't
    // zero below.
    if (!CanGo(index)) return false;
    const Cell from{parent_index % Width, parent_index / Width}, to{index % Width, index / Width};
    const bool isDiagonal = std::abs(from.x - to.x) == 1 && std::abs(from.z - to.z) == 1;
    return CanStep(from, to, check_bear_obstacle && isDiagonal, false);
}

void SceneMap::UpdateDoorObstacleGrids(std::span<const int> index, bool walkable) {
    for (const int cell : index) {
        if (cell < 0 || cell >= std::ssize(WorldGrid)) continue;
        std::uint8_t& flags = WorldGrid[static_cast<std::size_t>(cell)];
        // Only the gate bit changes. Opening a cell that the mask blocks doesn't make it walkable.
        flags = static_cast<std::uint8_t>(walkable ? flags & ~Door : flags | Door);
    }
}

// Bresenham's line: one step along the longer axis each time, and a sideways one whenever the
// error reaches zero. From (0, 0) to (4, 2) it visits (1, 1), (2, 1), (3, 2) and (4, 2). The way
// back visits (3, 1), (2, 1), (1, 0) and (0, 0), so a line may be open in one direction and
// blocked in the other. Equal ends give no step and true.
template<class F>
bool SceneMap::WalkLine(Cell from, Cell to, F&& step) {
    const int dx = std::abs(to.x - from.x), dz = std::abs(to.z - from.z);
    const Cell sign{to.x < from.x ? -1 : 1, to.z < from.z ? -1 : 1};
    const bool isSteep = dx < dz;
    const int major = std::max(dx, dz), minor = std::min(dx, dz);
    int error = 2 * minor - major;
    for (int i = 0; i < major; ++i) {
        const bool isDiagonal = error >= 0;
        error += 2 * (isDiagonal ? minor - major : minor);
        const Cell next{from.x + (isDiagonal || !isSteep ? sign.x : 0), from.z + (isDiagonal || isSteep ? sign.z : 0)};
        if (!step(from, next)) return false;
        from = next;
    }
    return true;
}

void SceneMap::LineBresenham(Cell from, Cell to, std::vector<Cell>& point_list) {
    WalkLine(from, to, [&](Cell, Cell next) {
        point_list.push_back(next);
        return true;
    });
}

bool SceneMap::CanLineGo(Cell from, Cell to, bool check_bear_obstacle) const {
    // Each step is judged from the cell before it, so a line that begins in a shut gate may cross
    // its cells, but can't enter a gate again once it has left.
    return IsValid() && WalkLine(from, to, [&](Cell a, Cell b) { return CanStep(a, b, check_bear_obstacle); });
}

bool SceneMap::CanLineGo(Vec3 begin_pos, Vec3 end_pos, bool check_bear_obstacle) const {
    return CanLineGo(CellAt(begin_pos), CellAt(end_pos), check_bear_obstacle);
}

std::optional<Vec3> SceneMap::LineGo(Cell from, Cell to) const {
    std::optional<Vec3> reached;
    WalkLine(from, to, [&](Cell a, Cell b) {
        if (!CanStep(a, b, true)) return false;
        reached = Centre(b);
        return true;
    });
    return reached;
}

std::optional<Vec3> SceneMap::FindLinePath(Vec3 begin_pos, Vec3 end_pos) const {
    // Needs no check for a grid: without one both ends fall on the same cell, and no step is made.
    return LineGo(CellAt(begin_pos), CellAt(end_pos));
}

std::optional<Vec3> SceneMap::FindLinePath(Vec3 begin_pos, float dir, float max_dist) const {
    Vec3 end = CommonHelper::GetRotatePos(begin_pos, dir, max_dist);
    // Brought back along the direction, as clamping each axis by itself would turn the line.
    FixPos(end, dir);
    return FindLinePath(begin_pos, end);
}

// Heights are known where the cells meet: that of a cell at its corner towards the origin.

std::optional<SceneMap::Corners> SceneMap::CornersAround(Vec3 pos) const {
    const auto last = static_cast<float>(Width - 1);
    if (!(pos.x >= 0 && pos.x <= last && pos.z >= 0 && pos.z <= last)) return {};
    const int x = static_cast<int>(pos.x), z = static_cast<int>(pos.z);
    // On a whole coordinate both corners are the same, so the last row and column never ask for a
    // height beyond the grid: with a width of 100, 98.5 lies between 98 and 99, but 99 between 99
    // and 99.
    return Corners{x, x + (static_cast<float>(x) < pos.x), z, z + (static_cast<float>(z) < pos.z)};
}

float SceneMap::HeightAt(int x, int z) const { return static_cast<float>(WorldY.begin()[Index({x, z})]) * 0.01f; }

std::optional<float> SceneMap::GetHeight(Vec3 pos) const {
    constexpr float Sunk = 0.1f; // feet stand that deep in the ground
    const auto around = CornersAround(pos);
    if (!around) return {};
    const auto [x0, x1, z0, z1] = *around;
    const std::array<Cell, 4> corners{{{x0, z0}, {x1, z0}, {x0, z1}, {x1, z1}}};

    // The top of a wall must not lift those who walk beside it.
    std::optional<float> walkable;
    // The last open corner in this order lends its height to the blocked ones. Beside a wall of
    // height 5 on ground of height 2, all corners count as 2, and the result is 1.9.
    for (const Cell corner : corners)
        if (CanGo(Index(corner))) walkable = HeightAt(corner.x, corner.z);
    if (!walkable && pos.y > 0) return {};
    const auto height = [&](Cell corner) {
        return (walkable && !CanGo(Index(corner)) ? *walkable : HeightAt(corner.x, corner.z)) - Sunk;
    };
    const auto mix = [](float a, float b, float share) { return (1 - share) * a + share * b; };
    const float fx = pos.x - static_cast<float>(x0), fz = pos.z - static_cast<float>(z0);
    // Blends between the four corners, first along x and then along z. On the edge of a cell one
    // blend is enough.
    if (fx <= 0.001f) return mix(height(corners[0]), height(corners[2]), fz);
    const float near = mix(height(corners[0]), height(corners[1]), fx);
    return fz <= 0.01f ? near : mix(near, mix(height(corners[2]), height(corners[3]), fx), fz);
}

Vec3 SceneMap::GetNormal(Vec3 pos) const {
    const auto around = CornersAround(pos);
    if (!around) return Vec3::Up;
    const auto [x0, x1, z0, z1] = *around;
    const auto point = [this](int x, int z) {
        return Vec3{static_cast<float>(x), HeightAt(x, z), static_cast<float>(z)};
    };
    // The cross product of the two diagonals, in the order that makes it point up. It isn't scaled
    // to length one: inside a level cell it is (0, 2, 0).
    return Cross(point(x0, z1) - point(x1, z0), point(x1, z1) - point(x0, z0));
}

bool SceneMap::FindPath(Vec3 begin_pos, Vec3 end_pos, std::vector<Vec3>& node_list, bool is_line,
                        bool check_bear_obstacle) {
    if (!IsValid()) return false;
    FixPos(end_pos);
    const Cell start = CellAt(begin_pos);
    Cell end = CellAt(end_pos);
    // A target that is blocked is replaced by a free cell, and the way then ends at its centre.
    // Otherwise the exact target is kept. A straight way is never shortened like this.
    if (!is_line && !CanGo(Index(end))) {
        const auto free = CalcNearestPoint(start, end);
        if (!free) return false;
        end = *free;
        end_pos = Centre(end);
    }
    // Cutting corners is forbidden here whatever the caller allows. This also settles the case of
    // equal cells, on which `PackRoute` relies.
    if (CanLineGo(start, end, true)) {
        node_list.push_back(end_pos);
        return true;
    }
    if (is_line || !Search(start, end, check_bear_obstacle)) return false;
    PackRoute(start, end, end_pos, node_list, check_bear_obstacle);
    return true;
}

std::optional<SceneMap::Cell> SceneMap::CalcNearestPoint(Cell start, Cell end) const {
    std::optional<Cell> free;
    WalkLine(end, start, [&](Cell from, Cell to) {
        // Gates count as shut even when the target lies in one, so the result is never a closed
        // cell. The start is the last candidate.
        if (CanStep(from, to, true, false)) free = to;
        return !free;
    });
    return free;
}

/// Best first. A cell keeps the way by which it was reached first, so the result is a good way, not the best one.
bool SceneMap::Search(Cell start, Cell end, bool check_bear_obstacle) {
    const auto node = [end](Cell cell, std::uint32_t cost) {
        // Steps along the axes at the cheapest rate. It can exceed the real cost: for 3 by 4 cells
        // it says 70, while three diagonals and a straight step on the road cost 52.
        const auto rest = static_cast<std::uint32_t>(10 * (std::abs(cell.x - end.x) + std::abs(cell.z - end.z)));
        return OpenNode{cost + rest, cost, static_cast<std::uint16_t>(cell.x), static_cast<std::uint16_t>(cell.z)};
    };
    m_WorkWorld.assign(WorldGrid.size(), Unreached);
    // Marks the start as reached, so that no step leads back into it. The value lies outside the
    // table of directions and must not be used as an index.
    m_WorkWorld[static_cast<std::size_t>(Index(start))] = NO_ROUTE;
    // Place 0 is only filler, so that the children of place n are 2n and 2n + 1. A size of 1
    // therefore means empty.
    m_Heap.assign(2, node(start, 0));
    while (m_Heap.size() > 1) {
        const OpenNode best = m_Heap[1];
        const Cell from{best.x, best.z};
        if (from == end) return true;
        RemoveRootFromHeap();
        for (std::uint8_t direction = 0; direction < Directions.size(); ++direction) {
            const Direction& step = Directions[direction];
            const Cell to{from.x + step.dx, from.z + step.dz};
            // The test of x must come before the index is used, which would otherwise run on into
            // the neighbouring row.
            if (to.x < 0 || to.x >= Width || to.z < 0 || to.z >= Width - 1) continue; // the last row is border
            std::uint8_t& route = m_WorkWorld[static_cast<std::size_t>(Index(to))];
            if (route != Unreached || !CanStep(from, to, check_bear_obstacle)) continue;
            // Marked on insertion, not on removal, so each cell enters the heap at most once.
            route = direction;
            InsertNodeToHeap(node(to, best.g + step.cost + (IsMainRoad(Index(to)) ? 0 : OffRoadCost)));
        }
    }
    return false;
}

// Not the library's heap: the order among equal costs decides which of two ways is walked.

void SceneMap::InsertNodeToHeap(OpenNode node) {
    std::size_t place = m_Heap.size();
    m_Heap.push_back(node);
    // A new node rises only past costlier ones and stays below its equals.
    for (; place > 1 && node.f < m_Heap[place / 2].f; place /= 2) m_Heap[place] = m_Heap[place / 2];
    m_Heap[place] = node;
}

void SceneMap::RemoveRootFromHeap() {
    const OpenNode node = m_Heap.back();
    m_Heap.pop_back();
    const std::size_t size = m_Heap.size();
    if (size == 1) return;
    std::size_t place = 1;
    for (std::size_t child; (child = 2 * place) < size; place = child) {
        // Takes the right child when both cost the same. The first condition covers a parent with
        // a single child.
        child += child + 1 < size && m_Heap[child].f >= m_Heap[child + 1].f;
        if (m_Heap[child].f >= node.f) break;
        m_Heap[place] = m_Heap[child];
    }
    m_Heap[place] = node;
}

/// Of the cells of the way keeps the farthest that can be seen from the start, the farthest from there, and so on.
void SceneMap::PackRoute(Cell start, Cell end, Vec3 end_pos, std::vector<Vec3>& node_list, bool check_bear_obstacle) {
    // Walks back from the end until a cell can be seen straight from the start, which becomes the
    // first corner. The cells after it are kept in `m_Grids`, the end first.
    m_Grids.assign(1, end);
    Cell at = end;
    while (true) {
        const Direction& step = Directions[m_WorkWorld[static_cast<std::size_t>(Index(at))]];
        at = {at.x - step.dx, at.z - step.dz};
        if (at == start) break;
        if (CanLineGo(start, at, check_bear_obstacle)) {
            node_list.push_back(Centre(at));
            break;
        }
        m_Grids.push_back(at);
    }
    auto passed = m_Grids.end();
    for (int corners = 1; corners < RECURETIMES && passed != m_Grids.begin(); ++corners) {
        // Searching from the front finds the cell nearest the end. With E, D, C, B stored and D
        // the first one seen, D becomes a corner and only E is left to look at.
        const auto seen =
            std::find_if(m_Grids.begin(), passed, [&](Cell cell) { return CanLineGo(at, cell, check_bear_obstacle); });
        if (seen == passed) return;
        passed = seen;
        at = *seen;
        // The last corner is the exact target, not the centre of its cell.
        node_list.push_back(at == end ? end_pos : Centre(at));
    }
}

} // namespace Client
