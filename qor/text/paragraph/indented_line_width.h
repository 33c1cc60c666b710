#pragma once

#include <algorithm>
#include <cstdint>
#include <limits>
#include <span>

#include "platform/minikin/LineBreaker.h"

namespace KIVO::QOR {

/// Returns the indent of a line. The last entry of `indents` holds for all further lines.
inline uint32_t GetIndentAt(std::span<const uint32_t> indents, size_t line) {
    return indents.empty() ? 0 : indents[std::min(line, indents.size() - 1)];
}

/// Tells minikin how wide each line of a paragraph can be beside its indent.
class IndentedLineWidth : public minikin::LineWidth {
public:
    static constexpr int ANY_NUMBER = -1;

    /// `maxLines` is how many lines there can be, or ANY_NUMBER. The last of them can have any
    /// width, so that it takes the whole rest of the paragraph. `indents` is not copied.
    IndentedLineWidth(float width, std::span<const uint32_t> indents, int maxLines)
        : width_(width), indents_(indents), maxLines_(maxLines) {}

    float getAt(size_t line) const override {
        if (maxLines_ > 0 && line + 1 == static_cast<size_t>(maxLines_)) {
            return std::numeric_limits<float>::max();
        }
        return width_ - static_cast<float>(GetIndentAt(indents_, line));
    }
    float getMin() const override { return 0; }  // LineWidth allows any lower bound

private:
    float width_;
    std::span<const uint32_t> indents_;
    int maxLines_;
};

}  // namespace KIVO::QOR
