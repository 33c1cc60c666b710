#pragma once

#include <cstdint>
#include <vector>

#include "base/shared_data_pointer.h"
#include "qor/component/ui_component.h"

namespace KIVO::QOR {

/// The lines into which a row of children is folded. Each measuring makes them anew, and the
/// layouts after it use them.
class UITreskFoldManager {
public:
    /// The children of one line. Widths and heights include the margins.
    struct Line {
        /// Adds a child that has been measured. `referenceSize` is the width that counts when the
        /// lines are filled. With UITreskLayoutConfig::NO_REFERENCE_SIZE, the real width counts.
        void AddChild(UIComponent& child, int referenceSize);

        std::vector<SharedDataPointer<UIComponent>> children;
        int totalWidth = 0;
        int maxHeight = 0;
        /// Sum of the reference sizes, which decides when the line is full.
        int64_t referenceWidth = 0;
    };

    /// If `upwards` is true, each new line lies above the earlier ones.
    explicit UITreskFoldManager(bool upwards) : upwards_(upwards) {}

    void Add(Line line);
    int GetTotalHeight() const { return totalHeight_; }

    /// The position that a child gets.
    struct Placement {
        UIComponent* child;
        Vector2<int> origin;
    };
    /// Returns the positions of the children. `alignment` places the block of lines in the
    /// container, `foldAlignment` places each line in the block and each child within the height of
    /// its line.
    std::vector<Placement> Arrange(const RectT<int>& containerRect, uint64_t alignment,
                                   uint64_t foldAlignment, int layoutDirection) const;

private:
    bool upwards_;
    std::vector<Line> lines_;  // in the order of the children
    int totalHeight_ = 0;
    int maxWidth_ = 0;
};

}  // namespace KIVO::QOR
