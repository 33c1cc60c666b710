/*
 * Keeps track of which styles cover the current stretch of text. As queries move forward,
 * GetStyles takes ranges from `upcoming_` into `current_` and drops those that have ended, and
 * GetPiece uses both lists to find the next change. The walk points into the rich text, which
 * therefore has to stay alive and unchanged meanwhile.
 */
#include "qor/text/paragraph/styles.h"

#include <algorithm>

#include "qor/text/rich/rich_text.h"

namespace KIVO::QOR {

Styles::Styles(const std::vector<const RangedRichStyle*>& ranges) {
    for (const RangedRichStyle* range : ranges) {
        styles_.push_back(range->style);
    }
}

QORPaint Styles::Apply(const QORPaint& paint) const {
    QORPaint changed = paint;
    // The order matters: from 20, a size of 30 pixels and then a ratio of 2 give 60, the reverse
    // gives 30.
    ForEach<UpdatePaintCapability>([&](const auto& style) { style.UpdatePaint(changed); });
    return changed;
}

StyleWalk::StyleWalk(const RichText* text, uint32_t capabilities)
    : styles_(std::make_shared<Styles>(current_)) {
    if (text == nullptr) {
        return;
    }
    for (const RangedRichStyle& range : text->GetRangedRichStyles()) {
        // An empty range covers nothing, but its start would still cut a piece in two.
        if ((range.capability & capabilities) != 0 && range.start < range.end && range.style) {
            upcoming_.push_back(&range);
        }
    }
    // The next range has to be at the back.
    std::ranges::sort(upcoming_, std::greater(), &RangedRichStyle::start);
}

std::shared_ptr<const Styles> StyleWalk::GetStyles(uint32_t start, uint32_t end) {
    bool changed =
        std::erase_if(current_, [&](const auto* range) { return range->end <= start; }) > 0;
    for (; !upcoming_.empty() && upcoming_.back()->start < end; upcoming_.pop_back()) {
        if (upcoming_.back()->end > start) {
            // The text keeps its styles in one array, in the order in which they were applied. So
            // their addresses tell that order.
            current_.insert(std::ranges::upper_bound(current_, upcoming_.back()), upcoming_.back());
            changed = true;
        }
    }
    // Makes a new object, because earlier runs still share the old one.
    if (changed) {
        styles_ = std::make_shared<Styles>(current_);
    }
    return styles_;
}

StyleWalk::Piece StyleWalk::GetPiece(uint32_t start, uint32_t limit) {
    // What remains in `upcoming_` begins after `start`, so a piece is never empty if `limit` is
    // beyond `start`.
    Piece piece{limit, GetStyles(start, start + 1)};
    for (const RangedRichStyle* range : current_) {
        piece.end = std::min(piece.end, range->end);
    }
    if (!upcoming_.empty()) {
        piece.end = std::min(piece.end, upcoming_.back()->start);
    }
    return piece;
}

}  // namespace KIVO::QOR
