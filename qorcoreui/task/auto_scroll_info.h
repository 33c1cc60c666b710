#pragma once

namespace KIVO::QOR {

/// One frame of a marquee: a text that moves through its view, followed by a copy of itself. Each
/// offset is the distance, in pixels, from where the text stands at rest; positive to the right.
struct AutoScrollInfo {
    bool scrolling = false;
    bool textVisible = false;  // the text itself
    float textOffset = 0;
    bool copyVisible = false;  // the copy
    float copyOffset = 0;

    bool operator==(const AutoScrollInfo&) const = default;
};

}  // namespace KIVO::QOR
