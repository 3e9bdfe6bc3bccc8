#pragma once

#include "base/Math.h"

namespace engine {

/// Four rows of four numbers that act on columns: the right factor of a product acts first.
struct Matrix {
    float m[4][4] = {{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}, {0, 0, 0, 1}};

    float& operator()(int row, int column) { return m[row][column]; }
    float operator()(int row, int column) const { return m[row][column]; }

    static Matrix Pose(base::Vec3 position, base::Quat rotation, base::Vec3 scale = base::Vec3::One);
    /// The identity when there is none.
    Matrix Inverse() const;
    /// Divides by the fourth coordinate, as projections need it.
    base::Vec3 Project(base::Vec3 point) const;

    friend Matrix operator*(const Matrix& a, const Matrix& b);
    friend bool operator==(const Matrix&, const Matrix&) = default;
};

} // namespace engine
