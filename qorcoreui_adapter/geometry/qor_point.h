#pragma once

#include <initializer_list>

namespace KIVO::QOR {

struct QORPoint {
    float x = 0;
    float y = 0;

    bool operator==(const QORPoint&) const = default;
};

/// An arc, with angles in degrees. If `useCenter` is set, it is drawn as a slice of a pie.
struct QORArc {
    float startAngle = 0;
    float sweepAngle = 0;
    bool useCenter = false;
};

/// The radii of one rounded corner, which is a quarter of an ellipse.
struct BorderRadius {
    float x = 0;
    float y = 0;

    bool operator==(const BorderRadius&) const = default;
};

/// Despite its name, no border: the radii of a rounded rectangle's corners.
struct Border {
    BorderRadius upperLeft;
    BorderRadius upperRight;
    BorderRadius lowerRight;
    BorderRadius lowerLeft;

    bool HasRadiusValue() const {
        for (const BorderRadius& corner : {upperLeft, upperRight, lowerRight, lowerLeft}) {
            if (corner.x > 0 || corner.y > 0) {
                return true;
            }
        }
        return false;
    }
    bool operator==(const Border&) const = default;
};

}  // namespace KIVO::QOR
