#pragma once

namespace Engine {

/// Stand-in: the grass of a scene. Nothing is drawn: it keeps what it is told.
class GrassController {
public:
    static inline bool EnableGrassSwing = true;

    void InitGrass(int textureSize, float cellSize) {
        m_TextureSize = textureSize;
        m_CellSize = cellSize;
    }

private:
    int m_TextureSize = 0;
    float m_CellSize = 0;
};

} // namespace Engine
