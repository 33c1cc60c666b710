#pragma once

namespace KIVO::QOR {

/// One frame of a marquee: a text that moves through its view, followed by a copy of itself. Each
/// offset is the distance, in pixels, from where the text stands at rest; positive to the right.
struct AutoScrollInfo {
    bool scrolling = false;
    bool firstVisible = false;  // the text itself
    float firstOffset = 0;
    bool secondVisible = false;  // the copy
    float secondOffset = 0;

    bool operator==(const AutoScrollInfo&) const = default;
};

}  // namespace KIVO::QOR
