#pragma once

#include "base/Math.h"
#include "logic/config/ConfigTable.h"

#include <array>
#include <cstdint>
#include <optional>
#include <span>
#include <vector>

namespace Client {

/// The walk grid of a map: a square of cells of one unit each, from the origin along x and z. It says where one may
/// walk and how high the ground lies, and finds ways. The index of a cell is x + z * width.
class SceneMap {
    using Vec3 = base::Vec3;

public:
    static constexpr int DEFINE_MAX_GRID_NUM = 512 * 512;
    static constexpr std::uint32_t NoCell = 0xFFFFFFFF;
    struct Cell {
        int x = 0, z = 0;
        friend bool operator==(Cell, Cell) = default;
    };

    /// From the row of a map: "Size", and for each cell "PointsY" and "Mask". One that doesn't fit leaves no grid.
    void Create(const ClientLogic::RowPtr& conf);
    void CleanUp();
    bool IsValid() const { return Width != 0; }

    // Between places and cells. A cell lies at its centre.
    static int PosXToGridX(float x);
    static int PosZToGridZ(float z) { return PosXToGridX(z); }
    static float GridXToPosX(int x) { return static_cast<float>(x) + 0.5f; }
    static float GridZToPosZ(int z) { return GridXToPosX(z); }
    /// NoCell outside.
    std::uint32_t PosToGridIndex(Vec3 pos) const;
    // Takes a place outside to the border: by the shortest way, or along a direction.
    void FixPos(Vec3& pos) const;
    void FixPos(Vec3& pos, float dir) const;
    /// In steps along the axes.
    int CalcDistance(int src_zx, int target_zx) const;

    bool CanGo(int index) const { return (Flags(index) & (Walkable | Door)) == Walkable; }
    bool CanGo(Vec3 pos) const { return CanGo(static_cast<int>(PosToGridIndex(pos))); }
    /// A step to a neighbour. With `check_bear_obstacle` a diagonal one may not cut a blocked corner.
    bool CanGridGo(int index, int parent_index, bool check_bear_obstacle) const;
    bool IsMainRoad(int index) const { return (Flags(index) & MainRoad) != 0; }
    bool IsDoorObstacle(int pos) const { return (Flags(pos) & Door) != 0; }
    bool IsDoorObstacle(int x, int z) const { return IsDoorObstacle(Index({x, z})); }
    /// Opens or closes cells until the next map.
    void UpdateDoorObstacleGrids(std::span<const int> index, bool walkable);

    // Straight lines. The cell in which one begins is never asked.
    /// The cells of a line.
    static void LineBresenham(Cell from, Cell to, std::vector<Cell>& point_list);
    bool CanLineGo(Cell from, Cell to, bool check_bear_obstacle) const;
    bool CanLineGo(Vec3 begin_pos, Vec3 end_pos, bool check_bear_obstacle) const;
    /// The centre of the last cell that can be reached, at height 0; none when that is the first.
    std::optional<Vec3> LineGo(Cell from, Cell to) const;
    std::optional<Vec3> FindLinePath(Vec3 begin_pos, Vec3 end_pos) const;
    std::optional<Vec3> FindLinePath(Vec3 begin_pos, float dir, float max_dist) const;

    /// None outside, and over blocked ground for a place that has a height of its own.
    std::optional<float> GetHeight(Vec3 pos) const;
    Vec3 GetNormal(Vec3 pos) const;

    /// Appends the corners of a way, and its end: the target, or the first free cell from there towards the start.
    /// With `is_line` only a straight way will do.
    bool FindPath(Vec3 begin_pos, Vec3 end_pos, std::vector<Vec3>& node_list, bool is_line, bool check_bear_obstacle);

private:
    enum Flag : std::uint8_t { Walkable = 1, MainRoad = 32, Door = 128 };
    struct OpenNode {
        std::uint32_t f, g; // the cost of a whole way through the cell, estimated, and that up to it
        std::uint16_t x, z;
    };
    struct Corners {
        int x0, x1, z0, z1;
    };

    std::uint8_t Flags(int index) const {
        return static_cast<std::size_t>(index) < WorldGrid.size() ? WorldGrid[static_cast<std::size_t>(index)] : 0;
    }
    int Index(Cell cell) const { return cell.x + cell.z * Width; }
    Cell CellAt(Vec3 pos) const;
    static Vec3 Centre(Cell cell) { return {GridXToPosX(cell.x), 0, GridZToPosZ(cell.z)}; }
    bool CanStep(Cell from, Cell to, bool check_bear_obstacle) const;
    bool CanStep(Cell from, Cell to, bool check_bear_obstacle, bool passes_gates) const;
    /// Calls `step(from, to)` along a line, until it answers false.
    template<class F>
    static bool WalkLine(Cell from, Cell to, F&& step);
    std::optional<Corners> CornersAround(Vec3 pos) const;
    float HeightAt(int x, int z) const;

    std::optional<Cell> CalcNearestPoint(Cell start, Cell end) const;
    bool Search(Cell start, Cell end, bool check_bear_obstacle);
    void InsertNodeToHeap(OpenNode node);
    void RemoveRootFromHeap();
    void PackRoute(Cell start, Cell end, Vec3 end_pos, std::vector<Vec3>& node_list, bool check_bear_obstacle);

    int Width = 0;
    std::vector<std::uint8_t> WorldGrid;                                // flags
    ClientLogic::Common::ConfigBase::ConfigArray<std::uint16_t> WorldY; // hundredths

    // Of a search, kept for their memory.
    std::vector<std::uint8_t> m_WorkWorld; // the direction in which each cell was reached
    std::vector<OpenNode> m_Heap;          // from 1 on
    std::vector<Cell> m_Grids;             // the way, from its end
};

} // namespace Client
