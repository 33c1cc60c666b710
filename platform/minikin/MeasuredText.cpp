#include "platform/minikin/MeasuredText.h"

#include <algorithm>
#include <numeric>

#include "platform/minikin/BreakOpportunities.h"
#include "platform/minikin/Hyphenator.h"
#include "platform/minikin/Words.h"

namespace minikin {
namespace {

Bidi directionOf(const MeasuredText::Run& run) {
    return run.rtl ? Bidi::FORCE_RTL : Bidi::FORCE_LTR;
}

/// How wide a part of a word is when a line ends behind it. The text around the word is not read:
/// it may go on without a space for as long as it likes.
float measurePart(const U16StringPiece& text, const Range& word, const Range& part,
                  const MeasuredText::Run& run, EndHyphenEdit edit) {
    const uint32_t start = word.getStart();
    float width = 0;
    visitWords(U16StringPiece(text.data() + start, word.getLength()),
               Range(part.getStart() - start, part.getEnd() - start), directionOf(run), *run.paint,
               StartHyphenEdit::NO_EDIT, edit,
               [&](const Range&, const Word& shaped) { width += shaped.advance; });
    return width;
}

}  // namespace

// MeasuredText ---------------------------------------------------------------------------------

MinikinExtent MeasuredText::getExtent(const Range& range) const {
    MinikinExtent extent;
    const Range inText = range.intersection(Range(0, static_cast<uint32_t>(unitExtents_.size())));
    for (uint32_t i = inText.getStart(); i < inText.getEnd(); ++i) {
        const MinikinExtent& own = extents_[unitExtents_[i]];
        extent.ascent = std::min(extent.ascent, own.ascent);
        extent.descent = std::max(extent.descent, own.descent);
    }
    return extent;
}

void MeasuredText::measure(const U16StringPiece& text, const Run& run) {
    std::vector<FakedFont> fonts;  // their extents follow those of earlier runs
    const auto extentIndex = [&](const FakedFont& font) {
        const auto known = std::find(fonts.begin(), fonts.end(), font);
        const size_t index = extents_.size() + (known - fonts.begin());
        if (known == fonts.end()) {
            fonts.push_back(font);
        }
        return static_cast<uint32_t>(index);
    };
    visitWords(text, run.range, directionOf(run), *run.paint, StartHyphenEdit::NO_EDIT,
               EndHyphenEdit::NO_EDIT, [&](const Range& part, const Word& word) {
                   const uint32_t start = part.getStart();
                   std::copy(word.advances.begin(), word.advances.end(), &widths[start]);
                   if (text[start] == '\n' || text[start] == '\r') {
                       return;  // whatever glyph it has, it is not seen
                   }
                   for (size_t i = 0; i < word.runs.size(); ++i) {
                       const uint32_t end =
                           i + 1 < word.runs.size() ? word.runs[i + 1].start : part.getLength();
                       std::fill(&unitExtents_[start + word.runs[i].start],
                                 unitExtents_.data() + start + end, extentIndex(word.runs[i].font));
                   }
               });
    for (const FakedFont& font : fonts) {
        font.font->typeface()->GetFontExtent(&extents_.emplace_back(), *run.paint, font.fakery);
    }
}

void MeasuredText::findHyphenPoints(const U16StringPiece& text) {
    std::vector<uint8_t> inAddress(text.size());
    for (const Range& address : findAddresses(text)) {
        std::fill_n(inAddress.begin() + address.getStart(), address.getLength(), 1);
    }
    uint32_t start = 0;
    for (const BreakOpportunity& opportunity : findBreakOpportunities(text, runs_)) {
        const Range word(start, opportunity.offset);
        start = opportunity.offset;
        if (!inAddress[word.getStart()]) {
            findHyphenPoints(text, word);
        }
    }
}

void MeasuredText::findHyphenPoints(const U16StringPiece& text, const Range& word) {
    const Run* const first = findRun(word.getStart());
    if (!first || !first->paint) {
        return;
    }
    const U16StringPiece letters(text.data() + word.getStart(), word.getLength());
    for (const HyphenBreak& found : hyphenate(letters, getLocaleList(first->localeListId))) {
        const uint32_t offset = word.getStart() + found.offset;
        const Run* const before = findRun(offset - 1);
        const Run* const after = findRun(offset);
        if (!before || !after) {
            continue;
        }
        // Letters that were joined or kerned across the break no longer are.
        const Range ending = Range(word.getStart(), offset).intersection(before->range);
        const Range beginning = Range(offset, word.getEnd()).intersection(after->range);
        hyphenPoints_.push_back(
            {offset, found.edit,
             measurePart(text, word, ending, *before, found.edit) - sumOfWidths(ending),
             measurePart(text, word, beginning, *after, EndHyphenEdit::NO_EDIT) -
                 sumOfWidths(beginning)});
    }
}

const MeasuredText::Run* MeasuredText::findRun(uint32_t offset) const {
    const auto next = std::upper_bound(
        runs_.begin(), runs_.end(), offset,
        [](uint32_t wanted, const Run& run) { return wanted < run.range.getStart(); });
    if (next == runs_.begin() || std::prev(next)->range.getEnd() <= offset) {
        return nullptr;
    }
    return &*std::prev(next);
}

float MeasuredText::sumOfWidths(const Range& range) const {
    return std::accumulate(widths.begin() + range.getStart(), widths.begin() + range.getEnd(),
                           0.0f);
}

// MeasuredTextBuilder --------------------------------------------------------------------------

void MeasuredTextBuilder::addStyleRun(int start, int end, MinikinPaint&& paint, bool rtl) {
    const uint32_t localeListId = paint.localeListId;
    add(start, end, {{}, std::move(paint), rtl, localeListId}, 0);
}

void MeasuredTextBuilder::addReplacementRun(int start, int end, float width,
                                            uint32_t localeListId) {
    add(start, end, {{}, std::nullopt, false, localeListId}, width);
}

void MeasuredTextBuilder::add(int start, int end, MeasuredText::Run&& run, float replacementWidth) {
    const uint32_t free = runs_.empty() ? 0 : runs_.back().run.range.getEnd();
    const uint32_t from = std::max(free, static_cast<uint32_t>(std::max(start, 0)));
    run.range = Range(from, static_cast<uint32_t>(std::max(end, 0)));
    if (!run.range.isEmpty()) {
        runs_.push_back({std::move(run), replacementWidth});
    }
}

std::unique_ptr<MeasuredText> MeasuredTextBuilder::build(const U16StringPiece& text,
                                                         bool hyphenation, bool /*layout*/,
                                                         MeasuredText* /*hint*/) {
    std::unique_ptr<MeasuredText> measured(new MeasuredText(text.size()));
    for (PendingRun& pending : runs_) {
        MeasuredText::Run& run = pending.run;
        run.range = run.range.intersection(Range(0, text.size()));
        if (run.range.isEmpty()) {
            continue;
        }
        if (run.paint) {
            measured->measure(text, run);
        } else {
            measured->widths[run.range.getStart()] = pending.replacementWidth;
        }
        measured->runs_.push_back(std::move(run));
    }
    runs_.clear();
    if (hyphenation) {
        measured->findHyphenPoints(text);
    }
    return measured;
}

}  // namespace minikin
