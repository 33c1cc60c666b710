#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "base/shared_data_pointer.h"
#include "qor/text/rich/rich_style.h"
#include "qor/text/rich/rich_style_capabilities.h"

namespace KIVO::QOR {

class RichText;
struct RangedRichStyle;

/// The styles that cover a piece of text, in the order in which they were applied.
class Styles {
public:
    explicit Styles(const std::vector<const RangedRichStyle*>& ranges);

    /// Calls `visit` for each style that derives from `Kind`: a class of styles or a capability.
    template <typename Kind, typename Visit>
    void ForEach(Visit visit) const {
        for (const SharedDataPointer<RichStyle>& style : styles_) {
            if (const auto* wanted = dynamic_cast<const Kind*>(style.Get())) {
                visit(*wanted);
            }
        }
    }

    /// Returns the style of this kind that was applied last, which wins over the others. Returns
    /// null if there is none.
    template <typename Kind>
    const Kind* FindLast() const {
        const Kind* last = nullptr;
        ForEach<Kind>([&](const Kind& style) { last = &style; });
        return last;
    }

    /// Returns a copy of the paint, changed by all styles.
    QORPaint Apply(const QORPaint& paint) const;

private:
    std::vector<SharedDataPointer<RichStyle>> styles_;
};

/// Finds the styles of a rich text, from its start to its end. It looks at each style only once, so
/// no query may start before the previous one.
class StyleWalk {
public:
    /// The text from the start of a query up to `end`. The same styles cover all of it.
    struct Piece {
        uint32_t end;
        std::shared_ptr<const Styles> styles;
    };

    /// Finds only styles that have at least one of the capabilities. A null text has no styles.
    StyleWalk(const RichText* text, uint32_t capabilities);

    /// Returns the piece that begins at `start` and ends at `limit` at the latest.
    Piece GetPiece(uint32_t start, uint32_t limit);
    /// Returns the styles that cover at least one character of [start, end). Never null.
    std::shared_ptr<const Styles> GetStyles(uint32_t start, uint32_t end);

private:
    std::vector<const RangedRichStyle*> upcoming_;  // not reached yet; the next one at the back
    std::vector<const RangedRichStyle*> current_;   // found by the last query
    std::shared_ptr<const Styles> styles_;          // the styles of `current_`
};

}  // namespace KIVO::QOR
