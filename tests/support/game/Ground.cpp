/*
 * Computes a hillside as a function of place and derives everything else from it. The constructor
 * turns a seed into a direction, a number of steps and some walls; Profile gives the raw height
 * along and across the hill, and HeightAt shifts it so that the origin is at 0. Build makes
 * colliders from these heights and Draw makes navigation cells from them, so a change to Profile
 * reaches both, but the rows and columns in Build must still match its edges.
 */
#include "support/game/Ground.h"

#include "engine/core/Layers.h"
#include "engine/core/Node.h"
#include "engine/physics/Collider.h"

#include <algorithm>
#include <random>

using base::Vec3;
using engine::Node;

namespace {

constexpr float Reach = 100, GraphReach = 20, CellSize = 0.5f;
constexpr float Foot = -12, Top = 12, Rise = 0.3f, Ledge = 1.5f;
constexpr float Strip = 9.5f; // half the width of the middle strip
constexpr float WallHeight = 4;

Node* NewPart(const char* name, engine::Layer layer) {
    Node* node = Node::Create(name);
    node->SetLayer(static_cast<int>(layer));
    return node;
}

} // namespace

Ground::Ground(int seed, float clearing) : isOnStairs_(seed % 2 != 0) {
    std::minstd_rand random(static_cast<unsigned>(seed) * 7919 + 1);
    random.discard(2); // neighbouring seeds begin alike
    const auto draw = [&](float from, float to) { return std::uniform_real_distribution<float>(from, to)(random); };
    // Each turn is a quarter: up_ takes the old side_, and side_ the old up_ reversed. Seeds 0 to
    // 7 give 0, 0, 2, 2, 1, 1, 3, 3 turns, so eight seeds in a row cover all four directions, each
    // with the slope and with the stairs in the middle.
    for (int turns = seed % 4 / 2 * 2 + seed / 4 % 2; turns > 0; --turns) up_ = std::exchange(side_, -up_);
    steps_ = static_cast<int>(draw(14, 29.9f));
    for (int i = 0; i < 6; ++i) {
        const bool isPillar = i % 2 == 0, isAlongX = random() % 2 == 0;
        const Wall wall{{draw(-GraphReach, GraphReach), 0, draw(-GraphReach, GraphReach)},
                        isPillar   ? 1
                        : isAlongX ? 5
                                   : 0.6f,
                        isPillar   ? 1
                        : isAlongX ? 0.6f
                                   : 5};
        // The longest wall reaches about 2.5 m from its centre, so the margin of 3 m keeps walls
        // out of the clearing. Those too near are dropped, not drawn again, so there may be fewer
        // than six.
        if (wall.centre.Length() > clearing + 3) walls_.push_back(wall);
    }
}

float Ground::Profile(float along, float aside) const {
    const float height = static_cast<float>(steps_) * Rise;
    const float share = std::clamp((along - Foot) / (Top - Foot), 0.0f, 1.0f);
    if (aside < -Strip) return share * (height - Ledge) + (along > 0 ? Ledge : 0);
    const bool isStairs = (aside < Strip) == isOnStairs_;
    // The first step rises right behind the foot, and the minimum keeps the top from getting one
    // step too many. With 20 steps the middle has floor(0.5 * 20 + 1) = 11 steps, 3.3 m, and the
    // top has 20 instead of 21, 6 m like the slope beside it.
    return isStairs ? std::min(std::floor(share * static_cast<float>(steps_) + 1), static_cast<float>(steps_)) * Rise *
                          (along > Foot ? 1.0f : 0.0f)
                    : share * height;
}

float Ground::HeightAt(Vec3 place) const {
    return steps_ == 0 ? 0 : Profile(Dot(place, up_), Dot(place, side_)) - Profile(0, 0);
}

float Ground::RestAt(Vec3 place, float radius) const {
    constexpr int Rings = 5, Points = 16;
    float rest = HeightAt(place);
    for (int i = 0; i < Rings * Points; ++i) {
        const float share = static_cast<float>(i / Points + 1) / Rings;
        const Vec3 point = base::Quat::Euler({0, 360.0f / Points * static_cast<float>(i), 0}) * Vec3::Forward * radius;
        // A ball's underside is higher the farther it is from the middle, so ground out there
        // lifts the feet by less. With a radius of 0.5, the ring at 0.6 of it lies 0.1 m above the
        // lowest point: a stair 0.3 m higher there lifts the feet by 0.2 m.
        rest = std::max(rest, HeightAt(place + point * share) - radius * (1 - std::sqrt(1 - share * share)));
    }
    return rest;
}

void Ground::Build() const {
    std::vector<float> rows{-Reach, Foot, 0, Top, Reach}, columns{-Reach, -Strip, Strip, Reach};
    for (int i = 1; i < steps_; ++i)
        rows.push_back(Foot + (Top - Foot) * static_cast<float>(i) / static_cast<float>(steps_));
    std::ranges::sort(rows);
    // An even number of steps puts an edge at 0, where the ledge already has its row; without this
    // a piece of almost no length would come between them.
    rows.erase(std::unique(rows.begin(), rows.end(), [](float a, float b) { return b - a < 0.01f; }), rows.end());

    auto* mesh = engine::NewAsset<engine::Mesh>();
    const auto addSquare = [&](Vec3 a, Vec3 b, Vec3 c, Vec3 d) {
        const int first = static_cast<int>(mesh->vertices.size());
        mesh->vertices.insert(mesh->vertices.end(), {a, b, c, d});
        for (const int corner : {0, 1, 2, 2, 1, 3}) mesh->triangles.push_back(first + corner);
    };
    // A corner as it belongs to the piece that lies from it in that direction: across an edge the heights may differ.
    const auto corner = [&](std::size_t row, std::size_t column, int toRow, int toColumn) {
        // The height is read 1 mm inside the piece, but the corner stays on the edge itself.
        // Pieces on both sides of a step so meet in the same line with different heights.
        constexpr float Inward = 0.001f;
        const float along = rows[row], aside = columns[column];
        const float height =
            Profile(along + Inward * static_cast<float>(toRow), aside + Inward * static_cast<float>(toColumn));
        return up_ * along + side_ * aside + Vec3::Up * (height - Profile(0, 0));
    };
    for (std::size_t row = 0; row + 1 < rows.size(); ++row)
        for (std::size_t column = 0; column + 1 < columns.size(); ++column) {
            const Vec3 far = corner(row + 1, column, -1, 1), farther = corner(row + 1, column + 1, -1, -1);
            const Vec3 right = corner(row, column + 1, 1, -1);
            addSquare(corner(row, column, 1, 1), right, far, farther);
            // Upright squares close the gap to the next row and the next column, such as the front
            // of a stair or the 1.5 m of the ledge. Where both sides are equally high they have no
            // area. The last row and column have no neighbour to join.
            if (row + 2 < rows.size())
                addSquare(far, farther, corner(row + 1, column, 1, 1), corner(row + 1, column + 1, 1, -1));
            if (column + 2 < columns.size())
                addSquare(right, farther, corner(row, column + 1, 1, 1), corner(row + 1, column + 1, -1, 1));
        }
    NewPart("hillside", engine::Layer::Ground)->Add<engine::MeshCollider>()->SetSharedMesh(mesh);
    for (const Wall& wall : walls_) Build(wall);
}

Node* Ground::Build(const Wall& wall) const {
    const auto [low, high] = std::minmax({HeightAt(wall.centre + Vec3{wall.width, 0, wall.depth} / 2),
                                          HeightAt(wall.centre + Vec3{wall.width, 0, -wall.depth} / 2),
                                          HeightAt(wall.centre + Vec3{-wall.width, 0, wall.depth} / 2),
                                          HeightAt(wall.centre + Vec3{-wall.width, 0, -wall.depth} / 2)});
    Node* box = NewPart("wall", engine::Layer::Wall);
    // The box reaches from the lowest corner to 4 m above the highest, so no corner hangs in the
    // air on a slope. Corners at 1 and 2 m give a size of 5 and a centre at 3.5. The y of the
    // wall's centre plays no part.
    box->SetPosition({wall.centre.x, (low + high + WallHeight) / 2, wall.centre.z});
    box->Add<engine::BoxCollider>()->SetSize({wall.width, high + WallHeight - low, wall.depth});
    return box;
}

void Ground::Draw(engine::NavGraph& graph, const std::vector<Wall>& more, float radius) const {
    constexpr int Cells = static_cast<int>(GraphReach * 2 / CellSize);
    // A little more than one stair, so that rounding doesn't close the stairs, while the ledge of
    // 1.5 m stays too high.
    constexpr float HighestStep = Rise + 0.02f;
    std::vector<engine::NavGraph::Cell> cells;
    for (int i = 0; i < Cells * Cells; ++i) {
        const Vec3 place{(static_cast<float>(i % Cells) + 0.5f) * CellSize - GraphReach, 0,
                         (static_cast<float>(i / Cells) + 0.5f) * CellSize - GraphReach};
        const float height = HeightAt(place), room = radius + CellSize / 2;
        const auto isInTheWay = [&](const Wall& wall) {
            return std::abs(place.x - wall.centre.x) < wall.width / 2 + room &&
                   std::abs(place.z - wall.centre.z) < wall.depth / 2 + room;
        };
        const auto isEdge = [&](Vec3 way) { return std::abs(HeightAt(place + way * radius) - height) > HighestStep; };
        // A cell is open if its middle keeps the radius and half a cell away from walls, and if
        // the ground one radius away in four directions differs by no more than a step.
        cells.push_back({height, std::ranges::none_of(walls_, isInTheWay) && std::ranges::none_of(more, isInTheWay) &&
                                     !isEdge(up_) && !isEdge(-up_) && !isEdge(side_) && !isEdge(-side_)});
    }
    // The grid starts at its corner, and the cells follow along x first, then z; the first has its
    // middle at -19.75.
    graph.GetNode()->SetPosition({-GraphReach, 0, -GraphReach});
    graph.cellSize = CellSize;
    graph.maxClimb = HighestStep;
    graph.Build(Cells, std::move(cells));
}
