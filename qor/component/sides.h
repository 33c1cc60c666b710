#pragma once

#include <climits>

namespace KIVO::QOR {

/// One number for each side of a rectangle: its edges, margins or paddings.
struct Sides {
    int left = 0;
    int top = 0;
    int right = 0;
    int bottom = 0;

    bool operator==(const Sides&) const = default;
};

/// Margins or paddings. Their left and right can also be set as start and end, which depend on the
/// layout direction.
struct RelativeSides : Sides {
    static constexpr int NOT_SET = INT_MIN;

    int start = NOT_SET;
    int end = NOT_SET;
    /// Left and right as they were last set. Resolve uses them where start or end is not set.
    int rawLeft = 0;
    int rawRight = 0;

    bool operator==(const RelativeSides&) const = default;

    /// Sets all four sides, and removes start and end.
    void Set(const Sides& sides) { *this = {sides, NOT_SET, NOT_SET, sides.left, sides.right}; }

    void SetRelative(int newStart, int newTop, int newEnd, int newBottom, bool rtl) {
        Set({rtl ? newEnd : newStart, newTop, rtl ? newStart : newEnd, newBottom});
        start = newStart;
        end = newEnd;
    }

    /// Updates left and right for a layout direction.
    void Resolve(bool rtl) {
        const int forLeft = rtl ? end : start;
        const int forRight = rtl ? start : end;
        left = forLeft != NOT_SET ? forLeft : rawLeft;
        right = forRight != NOT_SET ? forRight : rawRight;
    }
};

}  // namespace KIVO::QOR
