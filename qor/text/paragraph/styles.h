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

/// The styles over a stretch of text, in the order in which they were applied.
class Styles {
public:
    explicit Styles(const std::vector<const RangedRichStyle*>& ranges);

    /// Calls `visit` for those that are of a class, or have a capability.
    template <typename Kind, typename Visit>
    void ForEach(Visit visit) const {
        for (const SharedDataPointer<RichStyle>& style : styles_) {
            if (const auto* wanted = dynamic_cast<const Kind*>(style.Get())) {
                visit(*wanted);
            }
        }
    }

    /// The one that wins; null when there is none.
    template <typename Kind>
    const Kind* FindLast() const {
        const Kind* last = nullptr;
        ForEach<Kind>([&](const Kind& style) { last = &style; });
        return last;
    }

    /// The paint as they change it.
    QORPaint Apply(const QORPaint& paint) const;

private:
    std::vector<SharedDataPointer<RichStyle>> styles_;
};

/// Reads the styles of a rich text along with its characters, and so looks at each of them once.
/// Queries go forwards.
class StyleWalk {
public:
    /// A stretch that the same styles cover.
    struct Piece {
        uint32_t end;
        std::shared_ptr<const Styles> styles;
    };

    /// Over the styles that have any of the capabilities. A null text has none.
    StyleWalk(const RichText* text, uint32_t anyOf);

    /// The piece that begins at `start`, cut off at `limit`.
    Piece GetPiece(uint32_t start, uint32_t limit);
    /// The styles that cover any of the characters. Never null.
    std::shared_ptr<const Styles> GetStyles(uint32_t start, uint32_t end);

private:
    std::vector<const RangedRichStyle*> ahead_;  // the next one last
    std::vector<const RangedRichStyle*> here_;
    std::shared_ptr<const Styles> styles_;  // of here_
};

}  // namespace KIVO::QOR
