#pragma once

#include <cstdint>
#include <vector>

#include "base/shared_data_pointer.h"
#include "qor/component/ui_component.h"

namespace KIVO::QOR {

/// The lines into which a row is folded, from one measuring to the next.
class UITreskFoldManager {
public:
    /// Widths and heights are those with the margins.
    struct Line {
        /// For one that has been measured.
        void AddChild(UIComponent& child, int referenceSize);

        std::vector<SharedDataPointer<UIComponent>> children;
        int totalWidth = 0;
        int maxHeight = 0;
        /// What decides when the line is full.
        int64_t referenceWidth = 0;
    };

    /// With `upwards` each new line stands above the others.
    explicit UITreskFoldManager(bool upwards) : upwards_(upwards) {}

    void Add(Line line);
    int GetTotalHeight() const { return totalHeight_; }

    /// Where a child is to stand.
    struct Placement {
        UIComponent* child;
        Vector2<int> origin;
    };
    /// `alignment` places the block of lines in the room; `foldAlignment` each line in the block,
    /// and each child in the height of its line.
    std::vector<Placement> Arrange(const RectT<int>& room, uint64_t alignment,
                                   uint64_t foldAlignment, int layoutDirection) const;

private:
    bool upwards_;
    std::vector<Line> lines_;  // in the order of the children
    int totalHeight_ = 0;
    int maxWidth_ = 0;
};

}  // namespace KIVO::QOR
