#pragma once

#include <algorithm>
#include <cstddef>
#include <cstring>
#include <new>
#include <type_traits>
#include <utility>

namespace KIVO::QOR {

/// A vector of trivially copyable values that stores up to `N` of them inline, without a heap
/// allocation. It suits lists that are created often and are mostly short. Moving a vector copies
/// its inline values, so pointers to them do not stay valid.
template <typename T, size_t N>
class SmallVector {
    static_assert(std::is_trivially_copyable_v<T> && alignof(T) <= alignof(std::max_align_t));

public:
    using value_type = T;
    using const_iterator = const T*;

    SmallVector() {}  // not `= default`: `SmallVector{}` would fill inlineValues_ with zeros
    SmallVector(size_t count, const T& value) {
        reserve(count);
        size_ = count;
        std::fill_n(data_, count, value);
    }
    SmallVector(const SmallVector& other) { *this = other; }
    SmallVector(SmallVector&& other) noexcept { *this = std::move(other); }
    ~SmallVector() { Free(); }

    SmallVector& operator=(const SmallVector& other) {
        if (this != &other) {
            clear();
            reserve(other.size_);
            size_ = other.size_;
            std::memcpy(data_, other.data_, size_ * sizeof(T));
        }
        return *this;
    }
    /// Leaves `other` empty.
    SmallVector& operator=(SmallVector&& other) noexcept {
        if (other.IsSmall() || this == &other) {
            *this = other;
        } else {
            Free();
            data_ = std::exchange(other.data_, other.GetInlineValues());
            capacity_ = std::exchange(other.capacity_, N);
            size_ = other.size_;
        }
        other.clear();
        return *this;
    }

    size_t size() const { return size_; }
    bool empty() const { return size_ == 0; }
    const T* data() const { return data_; }
    const T* begin() const { return data_; }
    const T* end() const { return data_ + size_; }
    T& operator[](size_t index) { return data_[index]; }
    const T& operator[](size_t index) const { return data_[index]; }

    /// Takes a copy, since `value` may be an element of this vector.
    void push_back(T value) {
        if (size_ == capacity_) {
            reserve(2 * size_ + 1);
        }
        data_[size_++] = value;
    }
    /// Keeps the capacity.
    void clear() { size_ = 0; }
    void reserve(size_t capacity) {
        if (capacity <= capacity_) {
            return;
        }
        T* larger = static_cast<T*>(::operator new(capacity * sizeof(T)));
        std::memcpy(larger, data_, size_ * sizeof(T));
        Free();
        data_ = larger;
        capacity_ = capacity;
    }

private:
    T* GetInlineValues() { return reinterpret_cast<T*>(inlineValues_); }
    bool IsSmall() const { return capacity_ == N; }
    void Free() {
        if (!IsSmall()) {
            ::operator delete(data_);
        }
    }

    T* data_ = GetInlineValues();
    size_t size_ = 0;
    size_t capacity_ = N;
    alignas(T) std::byte inlineValues_[N * sizeof(T)];
};

}  // namespace KIVO::QOR
