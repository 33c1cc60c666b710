#pragma once

#include <cstdint>
#include <vector>

#include "include/core/SkPixmap.h"

namespace KIVO::Media {

/// Shrinks a picture whose rows are added one by one, so that it is never in memory as a whole.
/// Each pixel of the target is the average of all pixels of the picture that it covers, so that
/// thin lines stay visible.
///
/// A row of the target covers parts of the picture's rows. To compute with whole numbers, heights
/// are counted in units. To shrink 5 rows to 3, for example, each row of the picture has 3 units,
/// and each row of the target 5: the first one covers a whole row of the picture, and 2 of the 3
/// units of the next. Widths are counted in the same way.
class RowShrinker {
public:
    /// `target` has to outlive the shrinker, and must not be wider or higher than the picture.
    RowShrinker(SkISize picture, const SkPixmap& target);

    /// Adds the next row of the picture: premultiplied, with the channels in the target's order.
    void AddRow(const uint8_t* row);

private:
    /// Shrinks the sums to the target's width, and writes them as its next row.
    void FinishRow();

    const SkISize picture_;
    const SkPixmap& target_;
    /// The sum of the picture's rows that the current row of the target covers, each multiplied by
    /// the number of its units that are covered. One value for each column and channel.
    std::vector<uint32_t> sums_;
    int targetRow_ = 0;
    int filledHeight_ = 0;  // the units of the current target row that are in `sums_`
};

}  // namespace KIVO::Media
