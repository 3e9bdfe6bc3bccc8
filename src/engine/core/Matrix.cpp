#include "engine/core/Matrix.h"

#include <algorithm>

namespace engine {

Matrix Matrix::Pose(base::Vec3 position, base::Quat rotation, base::Vec3 scale) {
    const base::Vec3 columns[] = {rotation * base::Vec3::Right * scale.x, rotation * base::Vec3::Up * scale.y,
                                  rotation * base::Vec3::Forward * scale.z, position};
    Matrix result;
    for (int i = 0; i < 4; ++i) result(0, i) = columns[i].x, result(1, i) = columns[i].y, result(2, i) = columns[i].z;
    return result;
}

// Gauss and Jordan: what turns the matrix into the identity turns the identity into the inverse.
Matrix Matrix::Inverse() const {
    Matrix from = *this, result;
    for (int column = 0; column < 4; ++column) {
        int pivot = column;
        for (int row = column + 1; row < 4; ++row)
            if (std::abs(from(row, column)) > std::abs(from(pivot, column))) pivot = row;
        if (from(pivot, column) == 0) return {};
        std::swap(from.m[pivot], from.m[column]);
        std::swap(result.m[pivot], result.m[column]);
        const float scale = 1 / from(column, column);
        for (int i = 0; i < 4; ++i) from(column, i) *= scale, result(column, i) *= scale;
        for (int row = 0; row < 4; ++row) {
            if (row == column) continue;
            const float share = from(row, column);
            for (int i = 0; i < 4; ++i) {
                from(row, i) -= from(column, i) * share;
                result(row, i) -= result(column, i) * share;
            }
        }
    }
    return result;
}

base::Vec3 Matrix::Project(base::Vec3 p) const {
    float result[4];
    for (int row = 0; row < 4; ++row) result[row] = m[row][0] * p.x + m[row][1] * p.y + m[row][2] * p.z + m[row][3];
    return base::Vec3{result[0], result[1], result[2]} / result[3];
}

Matrix operator*(const Matrix& a, const Matrix& b) {
    Matrix result;
    for (int row = 0; row < 4; ++row)
        for (int column = 0; column < 4; ++column) {
            float sum = 0;
            for (int i = 0; i < 4; ++i) sum += a(row, i) * b(i, column);
            result(row, column) = sum;
        }
    return result;
}

} // namespace engine
