#pragma once

#include <array>
#include <cmath>

namespace KIVO::QOR {

/// A 3 x 3 matrix, stored row by row.
template <typename T>
class Matrix3 {
public:
    /// The identity.
    Matrix3() : values_{1, 0, 0, 0, 1, 0, 0, 0, 1} {}
    explicit Matrix3(const std::array<T, 9>& values) : values_(values) {}

    const std::array<T, 9>& GetValues() const { return values_; }
    T Get(int index) const { return values_[index]; }
    void Set(int index, T value) { values_[index] = value; }

    /// Returns the product of a rotation matrix and this one. The first rows of the rotation matrix
    /// are (cos, sin, 0) and (-sin, cos, 0) of `angle`, which is in radians.
    Matrix3 Rotate(T angle) const {
        const T cosine = std::cos(angle);
        const T sine = std::sin(angle);
        Matrix3 rotated(*this);
        for (int column = 0; column < 3; ++column) {
            rotated.values_[column] = cosine * values_[column] + sine * values_[3 + column];
            rotated.values_[3 + column] = -sine * values_[column] + cosine * values_[3 + column];
        }
        return rotated;
    }

private:
    std::array<T, 9> values_;
};

/// A 4 x 4 matrix.
template <typename T>
struct Matrix4 {
    static const Matrix4 IDENTITY;

    std::array<T, 16> values{};
};

template <typename T>
inline const Matrix4<T> Matrix4<T>::IDENTITY{{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1}};

}  // namespace KIVO::QOR
