#pragma once

#include "engine/core/Component.h"

#include <array>
#include <optional>
#include <string>
#include <vector>

namespace engine {

/// The ground of a map as a grid of square cells, for those who look for a way over it. It comes and goes with its
/// scene. The node's position is the corner of cell (0, 0); columns run along x and rows along z.
class NavGraph : public Component {
public:
    static constexpr std::uint8_t UsualCost = 100, RoadCost = 33;
    struct Cell {
        float height = 0;
        bool isWalkable = true;
        std::uint8_t cost = UsualCost; // of crossing it, for searches that prefer roads
    };

    /// What a scene stores: a drawing with north at the top, in which '#' and ' ' are closed and '=' is a road.
    std::vector<std::string> rows;
    std::vector<float> heights; // by cell, the southern row first; none for level ground
    float cellSize = 1;
    float maxClimb = 1000; // from a cell to its neighbour
    int erosion = 0;       // cells that are closed along every border

    /// The graph that was built last of those that are there, or null.
    static NavGraph* Active();

    /// Takes these cells in place of the drawing, the southern row first, and becomes the active graph.
    void Build(int width, std::vector<Cell> cells);

    bool IsWalkable(Vec3 point) const;
    /// Whether one can go straight from one point to the other. `reached` gets the middle of the last open cell.
    bool IsStraight(Vec3 from, Vec3 to, Vec3* reached = nullptr) const;

    enum class End { SnapToCell, ClosestOnCell };
    /// The corners of the shortest way, the start first. An end that is closed or cut off becomes the nearest place
    /// that can be reached. No points when the graph has no open cell.
    void FindPath(Vec3 start, Vec3 end, End mode, bool prefersRoads, std::vector<Vec3>& points);
    /// The corners of a way of about that length that ends as far from `avoid` as it can.
    void FindFlight(Vec3 start, Vec3 avoid, float length, std::vector<Vec3>& points);

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("rows", rows);
        v("heights", heights);
        v("cellSize", cellSize);
        v("maxClimb", maxClimb);
        v("erosion", erosion);
    }

protected:
    void OnAdded() override;
    void OnDestroyed() override;

private:
    /// What searches know of a cell; `cost` and `from` count only in the search whose number is `search`.
    struct Place {
        std::uint32_t cost = 0, search = 0;
        std::uint8_t links = 0, from = 0; // a bit for each direction that is open; the direction that led here
        std::uint8_t toll = UsualCost;
        bool isSettled = false;
    };

    void Connect();
    void Erode();
    void NumberAreas();
    int Step(int direction) const;
    Vec2 OnGrid(Vec3 point) const;
    int CellAt(Vec2 place) const; // -1 outside
    Vec3 Middle(int cell) const;
    /// Of one area, or of any with 0. -1 when there is none.
    int Nearest(Vec3 point, int area) const;
    /// Follows the line as far as it is open and no dearer than the limit, and gives the cell where that ends.
    int Follow(Vec2 from, Vec2 to, std::uint8_t mostToll) const;
    /// Settles cells in the order of cost plus estimate, near enough, until `isDone` says so.
    template<class Estimate, class IsDone>
    void Search(int start, bool paysToll, Estimate estimate, IsDone isDone);
    void Straighten(Vec3 start, int first, int last, Vec3 end, bool paysToll, std::vector<Vec3>& points);

    int width_ = 0, depth_ = 0;
    Vec3 origin_;
    std::uint8_t leastToll_ = UsualCost;
    std::vector<Cell> cells_;
    std::vector<int> areas_; // cells that are connected share a number; closed ones have 0
    std::vector<Place> places_;
    std::uint32_t search_ = 0;
    /// A cell that a search has reached, and the next one of about the same cost plus estimate.
    struct Open {
        int x, z, next;
    };
    std::vector<Open> open_;
    /// The last of `open_` for each cost, or -1. No step is as dear as the whole ring, so it can be used in turns.
    static constexpr std::uint32_t Nearness = 16;
    std::array<int, 512> nearest_;
    std::vector<int> way_;
};

} // namespace engine
