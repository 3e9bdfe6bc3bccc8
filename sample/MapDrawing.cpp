#include "sample/MapDrawing.h"

#include "base/Format.h"
#include "base/Numbers.h"
#include "base/Text.h"

namespace sample {

using engine::Json;

namespace {

constexpr char Wall = '#', Road = '=';
constexpr float WallHeight = 20; // a blow may throw somebody 12 m up

Json Block(const char* layer, base::Vec3 low, base::Vec3 size) {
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
    size_ = static_cast<int>(rows_.size());
    for (const std::string& row : rows_) size_ = std::max(size_, static_cast<int>(row.size()));
}

char MapDrawing::At(int x, int z) const {
    if (z < 0 || z >= std::ssize(rows_)) return Wall;
    const std::string& row = rows_[rows_.size() - 1 - z];
    return x >= 0 && x < std::ssize(row) ? row[x] : Wall;
}

bool MapDrawing::IsOpen(float x, float z) const {
    return At(base::ToInt32(std::floor(x)), base::ToInt32(std::floor(z))) != Wall;
}

std::string MapDrawing::PathTable() const {
    constexpr int Walkable = 1, MainRoad = 32;
    std::string heights, mask;
    for (int cell = 0; cell < size_ * size_; ++cell) {
        const char sign = At(cell % size_, cell / size_);
        heights += "10|"; // the grid lies a tenth above the ground
        mask += std::to_string(sign == Wall ? 0 : sign == Road ? Walkable | MainRoad : Walkable) + "|";
    }
    return base::Format("INT\tINT\tARRAYUINT16\tARRAYBYTE\nID\tSize\tPointsY\tMask\n.\t.\t.\t.\n1\t{0}\t{1}\t{2}\n",
                        size_, heights, mask);
}

Json MapDrawing::SceneNode() const {
    const auto side = static_cast<float>(size_);
    Json blocks = Json::array({Block("Ground", {0, -1, 0}, {side, 1, side})});
    for (int z = 0; z < std::ssize(rows_); ++z)
        for (int x = 0, first = 0; x <= size_; ++x) {
            if (x < size_ && At(x, z) == Wall) continue;
            // Bullets and the camera look for walls on the one layer, blinks and summonings on the other.
            for (const char* layer : {"Wall", "InvisibleWall"})
                if (x > first)
                    blocks.push_back(Block(layer, base::Vec3(first, 0, z), base::Vec3(x - first, WallHeight, 1)));
            first = x + 1;
        }
    const Json graph{{"class", "NavGraph"}, {"fields", {{"rows", rows_}}}};
    return {{"name", "Terrain"}, {"components", Json::array({graph})}, {"children", blocks}};
}

} // namespace sample
