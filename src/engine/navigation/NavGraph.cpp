/*
 * Turns rows of text into a walking grid and finds ways on it. Build stores the cells, Connect
 * works out which of its eight neighbours each cell can step to and what leaving it costs, erosion
 * thins the edges, and NumberAreas marks what hangs together. A path query picks its two cells
 * from one area, runs Search between them and lets Straighten turn the trail left in places_ into
 * a few points. Such queries write to the graph's own buffers, so two must not run on one graph at
 * the same time.
 */
#include "engine/navigation/NavGraph.h"

#include "base/Numbers.h"
#include "base/Statics.h"
#include "engine/core/Node.h"

#include <algorithm>
#include <bit>

namespace engine {

namespace {

// The four straight directions, then the slanted one between each and the next.
constexpr int AlongX[] = {1, 0, -1, 0, 1, -1, -1, 1}, AlongZ[] = {0, 1, 0, -1, 1, 1, -1, -1};
constexpr int Straight = 10, Slanted = 14; // the length of a step
constexpr int AllLinks = 0xff, AnyToll = 0xff;
constexpr std::size_t MostCells = 2048 * 2048;

// Graphs in the order they were built. The last is the active one, and when it goes the one before
// it takes over.
base::StaticSlot<std::vector<Ref<NavGraph>>, base::ResetStage::Engine> built;

} // namespace

NavGraph* NavGraph::Active() {
    const auto* graphs = built.Peek();
    return graphs && !graphs->empty() ? graphs->back().Get() : nullptr;
}

void NavGraph::OnAdded() {
    if (rows.empty()) return;
    std::size_t width = 0;
    for (const std::string& row : rows) width = std::max(width, row.size());
    if (width * rows.size() > MostCells) throw base::ArgumentError("the graph is too large");
    std::vector<Cell> cells;
    // The last row of text becomes z = 0, so z grows upwards in the picture. Heights follow the
    // same cell order, with 0 where their list ends early. Short rows are filled with blanks,
    // which can't be walked.
    for (auto row = rows.rbegin(); row != rows.rend(); ++row)
        for (std::size_t x = 0; x < width; ++x) {
            const char sign = x < row->size() ? (*row)[x] : ' ';
            cells.push_back({cells.size() < heights.size() ? heights[cells.size()] : 0, sign != '#' && sign != ' ',
                             sign == '=' ? RoadCost : UsualCost});
        }
    Build(static_cast<int>(width), std::move(cells));
}

void NavGraph::OnDestroyed() {
    if (auto* graphs = built.Peek()) std::erase_if(*graphs, [this](const auto& g) { return !g || g == this; });
}

void NavGraph::Build(int width, std::vector<Cell> cells) {
    // The width is tested first, since the modulo must not divide by 0, and !(cellSize > 0) also
    // refuses NaN. Nothing is stored before all tests pass.
    if (width <= 0 || cells.size() % width != 0 || cells.size() > MostCells || !(cellSize > 0))
        throw base::ArgumentError("the cells of the graph make no grid");
    width_ = width;
    depth_ = static_cast<int>(cells.size()) / width;
    origin_ = GetNode()->Position();
    cells_ = std::move(cells);
    places_.assign(cells_.size(), {});
    Connect();
    for (int i = std::min(erosion, width_); i > 0; --i) Erode();
    NumberAreas();
    // Takes out an earlier entry of this graph, so building again moves it to the end instead of
    // listing it twice.
    OnDestroyed();
    built.Get().emplace_back(this);
}

int NavGraph::Step(int direction) const { return AlongX[direction] + AlongZ[direction] * width_; }

void NavGraph::Connect() {
    leastToll_ = UsualCost;
    for (int cell = 0; cell < std::ssize(cells_); ++cell) {
        const Cell& here = cells_[cell];
        const auto isOpen = [&](int direction) {
            const int x = cell % width_ + AlongX[direction], z = cell / width_ + AlongZ[direction];
            if (x < 0 || z < 0 || x >= width_ || z >= depth_) return false;
            const Cell& there = cells_[cell + Step(direction)];
            return here.isWalkable && there.isWalkable && std::abs(there.height - here.height) <= maxClimb;
        };
        Place& place = places_[cell];
        place.links = 0;
        // Bit d stands for direction d, and bit 4 + d for the slant between d and the next one.
        // For d = 3, bit 7 leads to x + 1 and z - 1 and needs directions 3 and 0 open.
        for (int d = 0; d < 4; ++d) {
            if (!isOpen(d)) continue;
            place.links |= 1 << d;
            if (isOpen((d + 1) % 4) && isOpen(4 + d)) place.links |= 1 << (4 + d); // no corner is cut
        }
        // A cost of 0 counts as 1, so no step is free. leastToll_ ends at the cheapest walkable
        // cell, but at most at the usual cost, and FindPath builds its estimate on it.
        place.toll = std::max<std::uint8_t>(here.cost, 1);
        if (here.isWalkable) leastToll_ = std::min(leastToll_, place.toll);
    }
}

// Judges by the links of the last Connect, so a cell closed in this pass doesn't close its
// neighbours as well. A flat, open grid of 5 by 5 keeps 3 by 3 cells, then one, then none.
void NavGraph::Erode() {
    for (std::size_t cell = 0; cell < cells_.size(); ++cell)
        if (places_[cell].links != AllLinks) cells_[cell].isWalkable = false;
    Connect();
}

// A flood fill over the straight links, with way_ as its stack. The exchange marks a cell as it is
// pushed, so none is pushed twice. Numbers start at 1; 0 stays for cells that can't be walked.
void NavGraph::NumberAreas() {
    areas_.assign(cells_.size(), 0);
    for (int first = 0, area = 0; first < std::ssize(cells_); ++first) {
        if (areas_[first] != 0 || !cells_[first].isWalkable) continue;
        areas_[first] = ++area;
        for (way_.assign(1, first); !way_.empty();) {
            const int cell = way_.back();
            way_.pop_back();
            for (int d = 0; d < 4; ++d)
                if (places_[cell].links >> d & 1 && std::exchange(areas_[cell + Step(d)], area) != area)
                    way_.push_back(cell + Step(d));
        }
    }
}

// With cells of 2 and the origin at 10, x = 15 gives 2.5, the middle of cell 2.
Vec2 NavGraph::OnGrid(Vec3 point) const { return {(point.x - origin_.x) / cellSize, (point.z - origin_.z) / cellSize}; }

int NavGraph::CellAt(Vec2 place) const {
    // Written as a negation so that NaN counts as outside too.
    if (!(place.x >= 0 && place.y >= 0 && place.x < width_ && place.y < depth_)) return -1;
    return static_cast<int>(place.x) + static_cast<int>(place.y) * width_;
}

Vec3 NavGraph::Middle(int cell) const {
    return origin_ + Vec3{(cell % width_ + 0.5f) * cellSize, cells_[cell].height, (cell / width_ + 0.5f) * cellSize};
}

bool NavGraph::IsWalkable(Vec3 point) const {
    const int cell = CellAt(OnGrid(point));
    return cell >= 0 && cells_[cell].isWalkable;
}

// Walks square rings outwards from the point's cell, or from the closest border cell if the point
// is outside. Area 0 accepts any area; -1 means that no cell fits. After a first find in ring 4
// the search still goes on to ring 4 * 3 / 2 + 1 = 7.
int NavGraph::Nearest(Vec3 point, int area) const {
    if (cells_.empty()) return -1;
    const Vec2 place = OnGrid(point);
    const int centreX = std::clamp(base::ToInt32(place.x), 0, width_ - 1);
    const int centreZ = std::clamp(base::ToInt32(place.y), 0, depth_ - 1);
    int best = -1, lastRing = std::max(width_, depth_);
    float least = 0;
    for (int ring = 0; ring <= lastRing; ++ring)
        for (int z = std::max(centreZ - ring, 0); z <= std::min(centreZ + ring, depth_ - 1); ++z)
            for (int x = centreX - ring; x <= centreX + ring; x += std::abs(z - centreZ) == ring ? 1 : 2 * ring) {
                const int cell = x + z * width_;
                // x is tested before the areas are read, because the index of a cell beside the
                // grid would fall into another row.
                if (x < 0 || x >= width_ || areas_[cell] == 0 || (area != 0 && areas_[cell] != area)) continue;
                const float distance = std::hypot(x + 0.5f - place.x, z + 0.5f - place.y);
                if (best >= 0 && !(distance < least)) continue;
                // The corner of a ring is farther off than the sides of the next few.
                if (best < 0) lastRing = std::min(lastRing, ring == 0 ? 0 : ring * 3 / 2 + 1);
                best = cell;
                least = distance;
            }
    return best;
}

// Walks cell by cell along the line and returns the last cell it gets to, or -1 if it can't begin.
// The borders to cross are counted beforehand, so a free way ends exactly in the cell of "to".
int NavGraph::Follow(Vec2 from, Vec2 to, std::uint8_t mostToll) const {
    int cell = CellAt(from);
    if (cell < 0 || !cells_[cell].isWalkable) return -1;
    const Vec2 way = to - from;
    const int dirX = way.x >= 0 ? 0 : 2, dirZ = way.y >= 0 ? 1 : 3;
    const int slanted = 4 + ((dirX + 1) % 4 == dirZ ? dirX : dirZ);
    const auto crossings = [](float a, float b) { return std::abs(std::floor(b) - std::floor(a)); };
    float leftX = crossings(from.x, to.x), leftZ = crossings(from.y, to.y);
    // How far it is to the next border along each axis.
    double toX = std::abs(std::floor(from.x) + (way.x >= 0) - from.x);
    double toZ = std::abs(std::floor(from.y) + (way.y >= 0) - from.y);
    while (leftX > 0 || leftZ > 0) {
        // Tells which border comes first, multiplied out so that a way along one axis causes no
        // division by 0. Near 0 the line meets a corner and takes a slanted step: from (0.5, 0.5)
        // to (2.5, 2.5) lead is 0 both times, and two such steps arrive.
        const double lead = toZ * std::abs(way.x) - toX * std::abs(way.y);
        const bool inX = leftX > 0 && (!(leftZ > 0) || lead > -1e-4), inZ = !inX || (leftZ > 0 && lead < 1e-4);
        const int direction = inX && inZ ? slanted : inX ? dirX : dirZ;
        if (!(places_[cell].links >> direction & 1) || places_[cell + Step(direction)].toll > mostToll) break;
        cell += Step(direction);
        if (inX) ++toX, --leftX;
        if (inZ) ++toZ, --leftZ;
    }
    return cell;
}

bool NavGraph::IsStraight(Vec3 from, Vec3 to, Vec3* reached) const {
    const int last = Follow(OnGrid(from), OnGrid(to), AnyToll);
    if (reached) *reached = last < 0 ? from : Middle(last);
    // CellAt gives -1 for an end outside the grid, so a walk that couldn't begin must not pass as
    // equal to it.
    return last >= 0 && last == CellAt(OnGrid(to));
}

template<class Estimate, class IsDone>
void NavGraph::Search(int start, bool paysToll, Estimate estimate, IsDone isDone) {
    // An A* search. The new number makes the marks of earlier searches stale without clearing
    // places_. Open entries hang in lists by cost plus estimate, in steps of Nearness. nearest_
    // holds the list heads as a ring, so the order holds only while open entries span fewer steps
    // than it has heads.
    ++search_;
    open_.clear();
    nearest_.fill(-1);
    const int startX = start % width_, startZ = start / width_;
    std::uint32_t least = estimate(startX, startZ) / Nearness; // no open cell costs less
    const auto reach = [&](int x, int z, std::uint32_t cost, int from) {
        Place& place = places_[x + z * width_];
        if (place.search == search_ && place.cost <= cost) return;
        // A cheaper way opens the cell again and adds another entry; the entry that comes up later
        // is skipped through isSettled.
        place.search = search_, place.cost = cost, place.from = from, place.isSettled = false;
        int& nearest = nearest_[std::max((cost + estimate(x, z)) / Nearness, least) % nearest_.size()];
        open_.push_back({x, z, std::exchange(nearest, static_cast<int>(open_.size()))});
    };
    reach(startX, startZ, 0, 0);
    for (std::size_t done = 0; done < open_.size(); ++done) {
        while (nearest_[least % nearest_.size()] < 0) ++least;
        int& nearest = nearest_[least % nearest_.size()];
        // A copy, because reach may grow open_ and move its entries.
        const auto [x, z, next] = open_[nearest];
        nearest = next;
        const int cell = x + z * width_;
        Place& place = places_[cell];
        if (std::exchange(place.isSettled, true)) continue;
        if (isDone(cell)) return;
        const int toll = paysToll ? place.toll : UsualCost;
        // Each turn clears the lowest bit, so 0b10011 gives the directions 0, 1 and 4. The toll
        // paid is that of the cell being left.
        for (unsigned links = place.links; links != 0; links &= links - 1) {
            const int d = std::countr_zero(links);
            reach(x + AlongX[d], z + AlongZ[d], place.cost + (d < 4 ? Straight : Slanted) * toll, d);
        }
    }
}

/// Keeps the cells of the last search that can't be passed by in a straight line, and those where a road begins or
/// ends.
void NavGraph::Straighten(Vec3 start, int first, int last, Vec3 end, bool paysToll, std::vector<Vec3>& points) {
    // Without tolls all cells look alike, and AnyToll, the largest value, keeps Follow from
    // stopping for one.
    const auto tollOf = [&](int cell) { return paysToll ? places_[cell].toll : std::uint8_t{AnyToll}; };
    way_.assign(1, last); // its turns, backwards
    for (int cell = last; cell != first;) {
        const int before = cell - Step(places_[cell].from);
        if (tollOf(before) != tollOf(cell) && way_.back() != cell) way_.push_back(cell);
        if (before == first || places_[before].from != places_[cell].from || tollOf(before) != tollOf(cell))
            way_.push_back(before);
        cell = before;
    }
    points.push_back(start);
    int corner = first;
    for (auto i = std::ssize(way_) - 1; i >= 0; --i) {
        const int cell = way_[i], next = way_[std::max<std::ptrdiff_t>(i - 1, 0)];
        const Vec3 onward = i == 0 ? end : Middle(next);
        const bool isRoadKept = tollOf(next) == tollOf(cell) && tollOf(cell) == tollOf(corner);
        // The turn is dropped if the line from the last kept point gets to the next turn without
        // entering a cell dearer than this one.
        if (isRoadKept && Follow(OnGrid(points.back()), OnGrid(onward), tollOf(cell)) == next) continue;
        if (Middle(cell) != points.back() && Middle(cell) != end) points.push_back(Middle(cell));
        corner = cell;
    }
    points.push_back(end);
}

void NavGraph::FindPath(Vec3 start, Vec3 end, End mode, bool prefersRoads, std::vector<Vec3>& points) {
    points.clear();
    const int first = Nearest(start, 0);
    if (first < 0) return;
    // Straight links join the cells of an area both ways, so the search is sure to reach this
    // cell. The first cell itself would fit, so the result can't be -1.
    const int last = Nearest(end, areas_[first]);
    const int lastX = last % width_, lastZ = last / width_;
    // A little more than it can cost at least, so that of equal ways the one nearest to the end is followed.
    const int toll = (prefersRoads ? leastToll_ : UsualCost) + 1;
    const auto estimate = [=](int x, int z) -> std::uint32_t {
        // For 5 cells by 2 this gives 10 * 5 + 4 * 2 = 58, the same as three straight and two
        // slanted steps.
        const int dx = std::abs(x - lastX), dz = std::abs(z - lastZ);
        return (Straight * std::max(dx, dz) + (Slanted - Straight) * std::min(dx, dz)) * toll;
    };
    Search(first, prefersRoads, estimate, [last](int cell) { return cell == last; });

    Vec3 goal = Middle(last);
    if (mode == End::ClosestOnCell) {
        // Just under half a cell, so that the goal stays off the border, where it could count to
        // the next cell.
        const float reach = cellSize * 0.499f;
        goal.x += base::Clamp(end.x - goal.x, -reach, reach);
        goal.z += base::Clamp(end.z - goal.z, -reach, reach);
    }
    Straighten(start, first, last, goal, prefersRoads, points);
}

void NavGraph::FindFlight(Vec3 start, Vec3 avoid, float length, std::vector<Vec3>& points) {
    points.clear();
    const int first = Nearest(start, 0);
    if (first < 0) return;
    // Steps in eight directions make a way up to a twelfth longer than the straight line.
    const float mostCost = (length * 1.09f / cellSize + 1) * Straight * UsualCost;
    int best = first;
    float farthest = 0;
    const auto isDone = [&](int cell) {
        // With an estimate of 0 cells are settled roughly by rising cost, so the first one beyond
        // the limit ends the search. For a length of 10 and cells of 1 the limit is (10.9 + 1) *
        // 10 = 119 times the usual cost.
        if (!(places_[cell].cost <= mostCost)) return true;
        const Vec3 away = Middle(cell) - avoid;
        if (const float distance = away.x * away.x + away.z * away.z; distance > farthest)
            farthest = distance, best = cell;
        return false;
    };
    Search(
        first, false, [](int, int) { return 0u; }, isDone);
    Straighten(start, first, best, Middle(best), false, points);
}

} // namespace engine
