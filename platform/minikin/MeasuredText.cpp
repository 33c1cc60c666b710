#include "platform/minikin/MeasuredText.h"

#include <algorithm>
#include <numeric>
#include <utility>

#include "platform/minikin/BreakOpportunities.h"
#include "platform/minikin/Hyphenator.h"
#include "platform/minikin/Words.h"

namespace minikin {
namespace {

Bidi directionOf(const MeasuredText::Run& run) {
    return run.rtl ? Bidi::FORCE_RTL : Bidi::FORCE_LTR;
}

/// Returns the width of a part of a word if a line break separates it from the rest. Leaves out the
/// text around the word: in a long text without spaces, shaping it each time would take quadratic
/// time.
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
    const Range inText =
        range.intersection(Range(0, static_cast<uint32_t>(fontExtentOfUnit_.size())));
    for (uint32_t i = inText.getStart(); i < inText.getEnd(); ++i) {
        const MinikinExtent& unitExtent = fontExtents_[fontExtentOfUnit_[i]].extent;
        extent.ascent = std::min(extent.ascent, unitExtent.ascent);
        extent.descent = std::max(extent.descent, unitExtent.descent);
    }
    return extent;
}

void MeasuredText::measure(const U16StringPiece& text, const Run& run) {
    // 1. Store the advance of each unit, and which entry of fontExtents_ belongs to its font.
    const size_t oldCount = fontExtents_.size();
    visitWords(text, run.range, directionOf(run), *run.paint, StartHyphenEdit::NO_EDIT,
               EndHyphenEdit::NO_EDIT, [&](const Range& part, const Word& word) {
                   const uint32_t start = part.getStart();
                   std::copy(word.advances.begin(), word.advances.end(), &widths[start]);
                   if (text[start] == '\n' || text[start] == '\r') {
                       return;  // invisible: its font does not make the line taller
                   }
                   for (size_t i = 0; i < word.fontRuns.size(); ++i) {
                       const Range units = word.getRangeOfFontRun(i);
                       std::fill_n(&fontExtentOfUnit_[start + units.getStart()], units.getLength(),
                                   findOrAddFontExtent(word.fontRuns[i].font, *run.paint));
                   }
               });
    // 2. Fill the new entries. A font may take long to find its extent, so this waits until
    // visitWords() has unlocked the word cache, which other threads need.
    for (size_t i = oldCount; i < fontExtents_.size(); ++i) {
        const FakedFont& font = fontExtents_[i].font;
        font.font->typeface()->GetFontExtent(&fontExtents_[i].extent, *run.paint, font.fakery);
    }
}

uint32_t MeasuredText::findOrAddFontExtent(const FakedFont& font, const MinikinPaint& paint) {
    // Neighbouring runs often share a paint, so look through the last entries with this one. The
    // loop ends at the first entry at the latest, as that has no paint.
    for (size_t i = fontExtents_.size() - 1; fontExtents_[i].paint == &paint; --i) {
        if (fontExtents_[i].font == font) {
            return static_cast<uint32_t>(i);
        }
    }
    fontExtents_.push_back({&paint, font, {}});
    return static_cast<uint32_t>(fontExtents_.size() - 1);
}

void MeasuredText::findHyphenPoints(const U16StringPiece& text) {
    // Web and e-mail addresses are not hyphenated.
    std::vector<uint8_t> inAddress(text.size());
    for (const Range& address : findAddresses(text)) {
        std::fill_n(inAddress.begin() + address.getStart(), address.getLength(), 1);
    }
    uint32_t start = 0;
    for (const BreakOpportunity& opportunity : findBreakOpportunities(text, runs_)) {
        const Range word(start, opportunity.offset);
        start = opportunity.offset;
        if (!inAddress[word.getStart()]) {
            findHyphenPointsOfWord(text, word);
        }
    }
}

void MeasuredText::findHyphenPointsOfWord(const U16StringPiece& text, const Range& word) {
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
        // Letters are not joined or kerned across the break, so both parts are measured again.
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
    addStyleRun(start, end, std::make_shared<MinikinPaint>(std::move(paint)), rtl);
}

void MeasuredTextBuilder::addStyleRun(int start, int end, std::shared_ptr<const MinikinPaint> paint,
                                      bool rtl) {
    const uint32_t localeListId = paint->localeListId;
    add(start, end, {/*range=*/{}, std::move(paint), rtl, localeListId});
}

void MeasuredTextBuilder::addReplacementRun(int start, int end, float width,
                                            uint32_t localeListId) {
    add(start, end, {/*range=*/{}, /*paint=*/nullptr, /*rtl=*/false, localeListId, width});
}

void MeasuredTextBuilder::add(int start, int end, MeasuredText::Run&& run) {
    const uint32_t lastEnd = runs_.empty() ? 0 : runs_.back().range.getEnd();
    const uint32_t freeStart = std::max(lastEnd, static_cast<uint32_t>(std::max(start, 0)));
    run.range = Range(freeStart, static_cast<uint32_t>(std::max(end, 0)));
    if (!run.range.isEmpty()) {
        runs_.push_back(std::move(run));
    }
}

std::unique_ptr<MeasuredText> MeasuredTextBuilder::build(const U16StringPiece& text,
                                                         bool hyphenation, bool /*layout*/,
                                                         MeasuredText* /*hint*/) {
    std::unique_ptr<MeasuredText> measured(new MeasuredText(text.size()));
    for (MeasuredText::Run& run : runs_) {
        run.range = run.range.intersection(Range(0, text.size()));
    }
    std::erase_if(runs_, [](const MeasuredText::Run& run) { return run.range.isEmpty(); });
    for (const MeasuredText::Run& run : runs_) {
        if (run.paint) {
            measured->measure(text, run);
        } else {
            measured->widths[run.range.getStart()] = run.replacementWidth;
        }
    }
    measured->runs_ = std::exchange(runs_, {});
    if (hyphenation) {
        measured->findHyphenPoints(text);
    }
    return measured;
}

}  // namespace minikin
