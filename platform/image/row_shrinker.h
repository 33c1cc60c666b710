#pragma once

#include <cstdint>
#include <vector>

#include "include/core/SkPixmap.h"

namespace KIVO::Media {

/// Shrinks a picture that comes row by row, and of which there is never more than a row in memory.
/// Each pixel is the average of all that it covers: none is left out, and thin lines stay.
class RowShrinker {
public:
    /// `target` is no larger than the picture on either side, and stays with the caller.
    RowShrinker(SkISize picture, const SkPixmap& target);

    /// The next row of the picture: premultiplied, in the order of the target's channels.
    void AddRow(const uint8_t* row);

private:
    void FinishRow();

    const SkISize picture_;
    const SkPixmap& target_;
    /// Weighted sums of the picture's rows in the current target row, by column and channel. A row
    /// of the picture weighs the target's height; the target row is full at the picture's height.
    std::vector<uint32_t> sums_;
    int row_ = 0;  // of the target
    int weight_ = 0;
};

}  // namespace KIVO::Media
