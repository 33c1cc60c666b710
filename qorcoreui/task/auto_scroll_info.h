#pragma once

namespace KIVO::QOR {

/// A moment of a text that moves through its view in a loop: where the text and the copy that
/// follows it stand. Offsets are in pixels.
struct AutoScrollInfo {
    bool scrolling = false;
    bool firstVisible = false;
    float firstOffset = 0;
    bool secondVisible = false;
    float secondOffset = 0;

    bool operator==(const AutoScrollInfo&) const = default;
};

}  // namespace KIVO::QOR
