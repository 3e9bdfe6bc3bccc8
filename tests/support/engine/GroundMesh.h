#pragma once

#include "engine/physics/Physics.h"

namespace engine {

/// A square of ground about the origin, with two triangles to the square metre, in waves of that height.
inline MeshCollider* MakeGroundMesh(int side, float waves = 0) {
    auto* mesh = NewAsset<Mesh>();
    const int row = side + 1;
    for (int i = 0; i < row * row; ++i) {
        const float x = i % row - side / 2.f, z = i / row - side / 2.f;
        mesh->vertices.push_back({x, waves * std::sin(x / 3) * std::sin(z / 3), z});
        if (i >= row && i % row > 0)
            mesh->triangles.insert(mesh->triangles.end(), {i - row - 1, i - 1, i, i - row - 1, i, i - row});
    }
    Node* node = Node::Create("ground");
    node->SetLayer(static_cast<int>(Layer::Ground));
    auto* collider = node->Add<MeshCollider>();
    collider->SetSharedMesh(mesh);
    return collider;
}

} // namespace engine
