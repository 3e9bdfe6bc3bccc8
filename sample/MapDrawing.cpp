/*
 * Turns a map drawn as text, one sign for a square, into a path table and a scene node with
 * colliders. The constructor stores and measures the rows, and the other methods only read them.
 * At reads a sign, GroundAt and Height turn signs into heights, and PathTable, Hills and SceneNode
 * build on these, so that table, mesh and navigation graph agree with one drawing.
 */
#include "sample/MapDrawing.h"

#include "base/Format.h"
#include "base/Numbers.h"
#include "base/Text.h"

namespace sample {

using engine::Json;

namespace {

constexpr char Wall = '#', Road = '=', Slope = '/', Lift = '|';
constexpr float WallHeight = 20; // a blow may throw somebody 12 m up
constexpr float Step = 0.3f;

/// How many steps high the ground lies that the sign stands for, if it is level.
int StepsUp(char sign) {
    // '3' gives 3 steps, 0.9 high, and 'c' gives 12, 3.6 high. Other signs give 0.
    return sign >= 'a' && sign <= 'z' ? sign - 'a' + 10 : sign >= '0' && sign <= '9' ? sign - '0' : 0;
}

Json Block(const char* layer, base::Vec3 low, base::Vec3 size) {
    // A box is placed by its middle: low (0, -1, 0) and size (60, 1, 60) give (30, -0.5, 30).
    const base::Vec3 middle = low + size / 2;
    const Json collider{{"class", "BoxCollider"}, {"fields", {{"size", {size.x, size.y, size.z}}}}};
    return {{"name", layer},
            {"layer", layer},
            {"position", {middle.x, middle.y, middle.z}},
            {"components", Json::array({collider})}};
}

} // namespace

MapDrawing::MapDrawing(std::string_view text) {
    for (const std::string_view row : base::SplitAny(text, "\r\n")) rows_.emplace_back(row);
    for (const std::string& row : rows_) {
        width_ = std::max(width_, static_cast<int>(row.size()));
        for (const char sign : row) highest_ = std::max(highest_, static_cast<float>(StepsUp(sign)) * Step);
    }
    size_ = std::max(width_, static_cast<int>(rows_.size()));
}

// The first row of the text is the north, so with 3 rows z = 0 reads rows_[2]. Squares outside,
// also past the end of a short row, count as wall.
char MapDrawing::At(int x, int z) const {
    if (z < 0 || z >= std::ssize(rows_)) return Wall;
    const std::string& row = rows_[rows_.size() - 1 - z];
    return x >= 0 && x < std::ssize(row) ? row[x] : Wall;
}

bool MapDrawing::IsOpen(float x, float z) const {
    return At(base::ToInt32(std::floor(x)), base::ToInt32(std::floor(z))) != Wall;
}

float MapDrawing::HeightAt(float x, float z) const {
    const float edge = std::floor(z);
    return Height(base::ToInt32(std::floor(x)), base::ToInt32(edge), z - edge);
}

// A wall takes the ground to its west: in "3##" x = 2 gives '3'. Where the row begins with wall,
// the wall sign remains, which StepsUp takes as 0.
char MapDrawing::GroundAt(int x, int z) const {
    while (x > 0 && At(x, z) == Wall) --x;
    return At(x, z);
}

float MapDrawing::Height(int x, int z, float north) const {
    const auto rises = [&](int row) { return GroundAt(x, row) == Slope || GroundAt(x, row) == Lift; };
    if (!rises(z)) return static_cast<float>(StepsUp(GroundAt(x, z))) * Step;
    // A run of slopes or lifts climbs evenly between the level squares south and north of it. With
    // 0, two slopes and 3, the middle of the first slope is 0.5 / 2 of the way to 0.9, so 0.225.
    // Outside counts as wall, which ends the search.
    int foot = z, top = z + 1;
    while (rises(foot - 1)) --foot;
    while (rises(top)) ++top;
    return base::Lerp(Height(x, foot - 1, 1), Height(x, top, 0),
                      (static_cast<float>(z - foot) + north) / static_cast<float>(top - foot));
}

std::string MapDrawing::PathTable() const {
    constexpr int Walkable = 1, MainRoad = 32;
    constexpr float AboveGround = 0.1f;
    std::string heights, mask;
    for (int cell = 0; cell < size_ * size_; ++cell) {
        const char sign = At(cell % size_, cell / size_);
        heights +=
            std::to_string(base::ToInt32((Height(cell % size_, cell / size_, 0.5f) + AboveGround) * 100 + 0.5f)) + "|";
        mask += std::to_string(sign == Wall ? 0 : sign == Road ? Walkable | MainRoad : Walkable) + "|";
    }
    return base::Format("INT\tINT\tARRAYUINT16\tARRAYBYTE\nID\tSize\tPointsY\tMask\n.\t.\t.\t.\n1\t{0}\t{1}\t{2}\n",
                        size_, heights, mask);
}

Json MapDrawing::Hills() const {
    Json vertices = Json::array(), triangles = Json::array();
    // Adds a square by two opposite edges, from `a` to `b` and from `c` to `d`. Both lead east, or both lead north.
    const auto addSquare = [&](base::Vec3 a, base::Vec3 b, base::Vec3 c, base::Vec3 d) {
        if (a == c && b == d) return; // no step between two squares
        // The indices come before the corners, while vertices.size() is still the index of the
        // first. Both triangles turn the same way round.
        for (const int corner : {0, 1, 2, 2, 1, 3}) triangles.push_back(vertices.size() + corner);
        for (const base::Vec3 corner : {a, b, c, d}) vertices.push_back({corner.x, corner.y, corner.z});
    };
    // The floor of a shaft is level: it goes on from the ground in the south of the lift.
    const auto corner = [&](int x, int z, int east, int north) {
        // Height would let a lift rise like a slope. This goes south to the first square that is
        // no lift and takes the height of its north edge.
        int foot = z;
        while (GroundAt(x, foot) == Lift) --foot;
        return base::Vec3(x + east, Height(x, foot, foot == z ? north : 1), z + north);
    };
    for (int z = 0; z < std::ssize(rows_); ++z)
        for (int x = 0; x < width_; ++x) {
            const base::Vec3 southEast = corner(x, z, 1, 0), northWest = corner(x, z, 0, 1),
                             northEast = corner(x, z, 1, 1);
            // First the floor, then the faces towards the east and north. Those towards a western
            // or southern neighbour come from that neighbour's turn.
            addSquare(corner(x, z, 0, 0), northWest, southEast, northEast);
            addSquare(southEast, northEast, corner(x + 1, z, 0, 0), corner(x + 1, z, 0, 1));
            addSquare(northWest, northEast, corner(x, z + 1, 0, 0), corner(x, z + 1, 1, 0));
        }
    const Json mesh{{"vertices", vertices}, {"triangles", triangles}};
    return {{"name", "Hills"},
            {"layer", "Ground"},
            {"components", Json::array({{{"class", "MeshCollider"}, {"fields", {{"sharedMesh", mesh}}}}})}};
}

Json MapDrawing::SceneNode() const {
    const auto side = static_cast<float>(size_);
    const bool isLevel = highest_ == 0;
    Json blocks = Json::array({isLevel ? Block("Ground", {0, -1, 0}, {side, 1, side}) : Hills()});
    for (int z = 0; z < std::ssize(rows_); ++z)
        for (int x = 0, first = 0; x <= size_; ++x) {
            // Neighbouring wall squares become one block: "##..#" gives 0 to 2 and 4 to 5. x runs
            // up to size_ itself to close the last block.
            if (x < size_ && At(x, z) == Wall) continue;
            // Bullets and the camera look for walls on the one layer, blinks and summonings on the other.
            for (const char* layer : {"Wall", "InvisibleWall"})
                if (x > first)
                    blocks.push_back(
                        Block(layer, base::Vec3(first, 0, z), base::Vec3(x - first, WallHeight + highest_, 1)));
            first = x + 1;
        }
    Json graph{{"class", "NavGraph"}, {"fields", {{"rows", rows_}}}};
    if (!isLevel) {
        Json heights = Json::array();
        for (int cell = 0; cell < width_ * std::ssize(rows_); ++cell)
            heights.push_back(Height(cell % width_, cell / width_, 0.5f));
        graph["fields"]["heights"] = heights;
        // Lies between one step and two, with a margin for rounding on a single step.
        graph["fields"]["maxClimb"] = Step * 1.1f;
    }
    return {{"name", "Terrain"}, {"components", Json::array({graph})}, {"children", blocks}};
}

} // namespace sample
