#include "platform/minikin/LineBreaker.h"

#include <algorithm>
#include <cmath>

#include "platform/minikin/BreakOpportunities.h"
#include "platform/minikin/BreakPlaces.h"
#include "platform/minikin/GraphemeBreak.h"

namespace minikin {
namespace {

using Kind = BreakPlace::Kind;

/// Measures one line, one UTF-16 unit after the other.
class LineMeter {
public:
    /// Begins a line at `start`. Hyphenation there makes the line wider by `startExtra`.
    LineMeter(const Paragraph& paragraph, uint32_t start, double startExtra)
        : paragraph_(paragraph), next_(start), x_(startExtra), visible_(startExtra) {}

    /// Adds the units up to `end`. Stops at the first one that does not fit, and returns false.
    bool advanceTo(uint32_t end, double limit) {
        for (; next_ < end; ++next_) {
            const uint16_t c = paragraph_.text[next_];
            const double x = c == '\t' ? paragraph_.tabStops.nextStop(static_cast<float>(x_))
                                       : x_ + paragraph_.widthAt(next_);
            if (!isLineEndSpace(c)) {
                if (!fits(x, limit)) {
                    return false;
                }
                visible_ = x;
            }
            x_ = x;
        }
        return true;
    }

    /// The width without the spaces at the end.
    double visibleWidth() const { return visible_; }

private:
    const Paragraph& paragraph_;
    uint32_t next_;   // the first unit that is not yet added
    double x_;        // the width of all added units
    double visible_;  // the same without the spaces at the end
};

bool hasTab(const U16StringPiece& text, const Range& range) {
    const uint16_t* const end = text.data() + range.getEnd();
    return std::find(text.data() + range.getStart(), end, '\t') != end;
}

std::vector<BreakPlace> findPlacesWithoutHyphens(const Paragraph& paragraph) {
    std::vector<BreakPlace> places;
    for (const BreakOpportunity& found :
         findBreakOpportunities(paragraph.text, paragraph.measured.runs())) {
        places.push_back({found.offset, found.inAddress ? Kind::ADDRESS : Kind::WORD});
    }
    return places;
}

std::vector<BreakPlace> findPlacesWithHyphens(const Paragraph& paragraph) {
    // Joins the places between words with those of the hyphens inside words. These lie at different
    // offsets, unless a caller has passed the measurements of another text by mistake. Then a
    // hyphen beyond the end of this text is left out, and of two places at one offset, set_union
    // takes the one between words.
    std::vector<BreakPlace> hyphens;
    for (const MeasuredText::HyphenPoint& point : paragraph.measured.hyphenPoints()) {
        if (point.offset < paragraph.text.size()) {
            hyphens.push_back(
                {point.offset, Kind::HYPHEN, point.edit, point.endExtra, point.startExtra});
        }
    }
    const std::vector<BreakPlace> places = findPlacesWithoutHyphens(paragraph);
    std::vector<BreakPlace> all;
    all.reserve(places.size() + hyphens.size());
    std::set_union(places.begin(), places.end(), hyphens.begin(), hyphens.end(),
                   std::back_inserter(all),
                   [](const BreakPlace& a, const BreakPlace& b) { return a.offset < b.offset; });
    return all;
}

/// Returns a line that ends inside a word, after the last letter that fits. It has at least one
/// letter, even if that is too wide.
BrokenLine breakBetweenLetters(const Paragraph& paragraph, uint32_t start, double startExtra,
                               double limit) {
    LineMeter meter(paragraph, start, startExtra);
    BrokenLine line = {start, 0};
    for (uint32_t end = start + 1; end <= paragraph.text.size(); ++end) {
        const bool fitting = meter.advanceTo(end, limit);
        if (!fitting && line.end > start) {
            break;
        }
        // If not even the first letter fits, the search goes on to the end of that letter.
        if (end == paragraph.text.size() || paragraph.isLetterStart(end, line.end)) {
            if (!fitting) {
                meter.advanceTo(end, HUGE_VAL);  // measures the first letter, which is too wide
            }
            line = {end, meter.visibleWidth()};
        }
    }
    return line;
}

/// Fills one line after the other. A line ends at the last place of the best kind that fits.
std::vector<BrokenLine> breakGreedily(const Paragraph& paragraph,
                                      const std::vector<BreakPlace>& places) {
    std::vector<BrokenLine> lines;
    uint32_t start = 0;
    double startExtra = 0;
    auto next = places.begin();
    while (next != places.end()) {
        // 1. Find the best place that fits.
        const double limit = paragraph.limitAt(lines.size());
        LineMeter meter(paragraph, start, startExtra);
        auto best = places.end();
        BrokenLine line;
        for (auto place = next; place != places.end() && meter.advanceTo(place->offset, limit);
             ++place) {
            const double width = meter.visibleWidth() + place->endExtra;
            if (fits(width, limit) && (best == places.end() || place->kind >= best->kind)) {
                best = place;
                line = {place->offset, width, place->edit};
            }
        }
        // 2. If none fits, break the word between its letters.
        if (best == places.end()) {
            line = breakBetweenLetters(paragraph, start, startExtra, limit);
            startExtra = 0;
        } else {
            startExtra = best->startExtra;
        }
        lines.push_back(line);
        // 3. Begin the next line.
        start = line.end;
        while (next != places.end() && next->offset <= start) {
            ++next;
        }
    }
    return lines;
}

/// Returns the lines together with their heights and flags.
LineBreakResult describe(const Paragraph& paragraph, const std::vector<BrokenLine>& lines) {
    LineBreakResult result;
    uint32_t start = 0;
    for (const BrokenLine& line : lines) {
        const Range range(start, line.end);
        const MinikinExtent extent = paragraph.measured.getExtent(range);
        result.breakPoints.push_back(static_cast<int>(line.end));
        result.widths.push_back(static_cast<float>(line.width));
        result.ascents.push_back(extent.ascent);
        result.descents.push_back(extent.descent);
        result.flags.push_back(static_cast<int>(line.edit) |
                               (hasTab(paragraph.text, range) ? LineBreakResult::TAB_BIT : 0));
        start = line.end;
    }
    return result;
}

std::vector<BrokenLine> breakParagraph(const Paragraph& paragraph, BreakStrategy strategy,
                                       HyphenationFrequency frequency, bool justified) {
    const U16StringPiece& text = paragraph.text;
    if (text.size() == 0) {
        return {};
    }
    if (paragraph.measured.runs().empty()) {
        return {{text.size(), /*width=*/0}};
    }
    // A text without tabs that fits into one line needs no search for places where it may break.
    const bool hasTabs = hasTab(text, Range(0, text.size()));
    LineMeter whole(paragraph, /*start=*/0, /*startExtra=*/0);
    if (!hasTabs && whole.advanceTo(text.size(), paragraph.limitAt(0))) {
        return {{text.size(), whole.visibleWidth()}};
    }
    const std::vector<BreakPlace> places = frequency == HyphenationFrequency::None
                                               ? findPlacesWithoutHyphens(paragraph)
                                               : findPlacesWithHyphens(paragraph);
    // The width of a tab depends on where its line begins, and breakOptimally needs fixed widths.
    if (strategy == BreakStrategy::Greedy || hasTabs) {
        return breakGreedily(paragraph, places);
    }
    return breakOptimally(paragraph, places, strategy == BreakStrategy::Balanced, frequency,
                          justified);
}

}  // namespace

float TabStops::nextStop(float x) const {
    const auto stop = std::find_if(stops_.begin(), stops_.end(), [x](float s) { return s > x; });
    if (stop != stops_.end()) {
        return *stop;
    }
    if (!(tabWidth_ > 0)) {
        return x;
    }
    const float next = (std::floor(x / tabWidth_) + 1) * tabWidth_;
    return next > x ? next : x + tabWidth_;  // x may lie a rounding error below a stop
}

bool Paragraph::isLetterStart(uint32_t offset, uint32_t before) const {
    // A unit without an advance belongs to the letter or the replacement before it. A space stays
    // on the line before, where it takes no room.
    return widthAt(offset) != 0 && !isLineEndSpace(text[offset]) &&
           GraphemeBreak::isGraphemeBreak(/*advances=*/nullptr, text.data(), before,
                                          text.size() - before, offset);
}

LineBreakResult breakIntoLines(const U16StringPiece& text, BreakStrategy strategy,
                               HyphenationFrequency frequency, bool justified,
                               const MeasuredText& measured, const LineWidth& lineWidth,
                               const TabStops& tabStops) {
    const Paragraph paragraph(text, measured, lineWidth, tabStops);
    return describe(paragraph, breakParagraph(paragraph, strategy, frequency, justified));
}

}  // namespace minikin
