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
    ForEach<UpdatePaintCapability>([&](const auto& style) { style.UpdatePaint(changed); });
    return changed;
}

StyleWalk::StyleWalk(const RichText* text, uint32_t anyOf)
    : styles_(std::make_shared<Styles>(here_)) {
    if (text == nullptr) {
        return;
    }
    for (const RangedRichStyle& range : text->GetRangedRichStyles()) {
        if ((range.capability & anyOf) != 0 && range.start < range.end && range.style) {
            ahead_.push_back(&range);
        }
    }
    std::ranges::sort(ahead_, std::greater(), &RangedRichStyle::start);
}

std::shared_ptr<const Styles> StyleWalk::GetStyles(uint32_t start, uint32_t end) {
    bool changed = std::erase_if(here_, [&](const auto* range) { return range->end <= start; }) > 0;
    for (; !ahead_.empty() && ahead_.back()->start < end; ahead_.pop_back()) {
        if (ahead_.back()->end > start) {
            // The text keeps them in the order of application, which their addresses tell.
            here_.insert(std::ranges::upper_bound(here_, ahead_.back()), ahead_.back());
            changed = true;
        }
    }
    if (changed) {
        styles_ = std::make_shared<Styles>(here_);
    }
    return styles_;
}

StyleWalk::Piece StyleWalk::GetPiece(uint32_t start, uint32_t limit) {
    Piece piece{limit, GetStyles(start, start + 1)};
    for (const RangedRichStyle* range : here_) {
        piece.end = std::min(piece.end, range->end);
    }
    if (!ahead_.empty()) {
        piece.end = std::min(piece.end, ahead_.back()->start);
    }
    return piece;
}

}  // namespace KIVO::QOR
