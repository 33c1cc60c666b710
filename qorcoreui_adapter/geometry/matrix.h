#pragma once

#include <array>
#include <cmath>

namespace KIVO::QOR {

/// Nine values, row by row.
template <typename T>
class Matrix3 {
public:
    /// The identity.
    Matrix3() : values_{1, 0, 0, 0, 1, 0, 0, 0, 1} {}
    explicit Matrix3(const std::array<T, 9>& values) : values_(values) {}

    const std::array<T, 9>& GetValues() const { return values_; }
    T Get(int index) const { return values_[index]; }
    void Set(int index, T value) { values_[index] = value; }

    /// The product of a turn by `angle` radians and this matrix.
    Matrix3 Rotate(T angle) const {
        const T c = std::cos(angle);
        const T s = std::sin(angle);
        Matrix3 turned(*this);
        for (int column = 0; column < 3; ++column) {
            turned.values_[column] = c * values_[column] + s * values_[3 + column];
            turned.values_[3 + column] = -s * values_[column] + c * values_[3 + column];
        }
        return turned;
    }

private:
    std::array<T, 9> values_;
};

/// Sixteen values.
template <typename T>
struct Matrix4 {
    static const Matrix4 IDENTITY;

    std::array<T, 16> values{};
};

template <typename T>
inline const Matrix4<T> Matrix4<T>::IDENTITY{{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1}};

}  // namespace KIVO::QOR
