#pragma once

#include <cstdint>
#include <string_view>

#include "qor/text/paragraph/layout_records.h"

namespace KIVO::QOR {

/// Leads from measured paragraphs to placed lines. Made for one pass.
class LineMaker {
public:
    LineMaker(const LayoutInput& input, const MeasuredParagraphs& measured);

    LaidOutLines Make();

private:
    struct HiddenRange {
        uint32_t start;
        uint32_t end;
    };

    void AddBlankLine(uint32_t paragraphIndex);
    void AddFinalBlankLine();
    void AddBrokenLines(uint32_t paragraphIndex);
    /// `number` counts the lines of the paragraph.
    LineInfo BeginLine(uint32_t paragraphIndex, uint32_t start, uint32_t end, size_t number) const;
    /// A line that is `filled` takes all the room there is.
    float GetStartX(const LineInfo& line, bool filled) const;
    /// Where the paragraph goes on, the spaces hang over the edge. At its end they count, since
    /// that is where one writes.
    float GetAlignedWidth(const LineInfo& line) const;
    void FitMetricsToRuns(LineInfo& line) const;
    /// Also gives it its padding and spacing.
    void AddLine(LineInfo&& line);

    // line_maker_runs.cpp
    void ClearRuns(LineInfo& line) const;
    /// Appends the paragraph's runs that lie in the range, cut to it and at tabs, with the
    /// advances of their letters and the heights of their fonts.
    void AppendRuns(LineInfo& line, uint32_t start, uint32_t end);
    /// Ends the run before its first tab, or makes one of that when it comes first.
    void CutAtTab(TextRunInfo& run) const;
    /// Finds the letters that are shaped along with those of a run, none of which lie outside the
    /// range. Where that parts a word, or a hyphen joins it, they are measured anew.
    void FitLetters(const LineInfo& line, TextRunInfo& run, uint32_t start, uint32_t end);
    void MeasureLetters(const LineInfo& line, const TextRunInfo& run);
    /// Gives the range the line's direction. Spaces in a run of the other direction would stand on
    /// the far side of its letters, and at the end of a line push those past the edge.
    static void ApplyLineDirection(LineInfo& line, uint32_t start, uint32_t end);
    /// Once all runs are there: their directions, widths and places, and the widths of the line.
    void FinishRuns(LineInfo& line);
    void PlaceRuns(LineInfo& line) const;
    void Justify(LineInfo& line);
    float SumOfAdvances(uint32_t start, uint32_t end) const;
    bool IsWordEdge(uint32_t offset) const;

    // line_maker_truncation.cpp
    /// Whether the paint's truncation mode applies to a text of as many lines as it allows.
    bool CheckIfNeedTruncation() const;
    /// Whether the line that is being made is the last that the maximum allows.
    bool IsLastAllowedLine() const { return made_.lines.size() + 1 == maxLines_; }
    bool MayBeShortened() const;
    /// When it is too wide, or has to tell that more follows.
    void Shorten(LineInfo& line);
    /// What gives way to an ellipsis of that width.
    HiddenRange ChooseHiddenRange(const LineInfo& line, float ellipsisWidth) const;
    /// The one with the letter that an ellipsis looks like.
    const TextRunInfo& GetRunBeside(const LineInfo& line, HiddenRange hidden) const;
    /// Puts an ellipsis there. What was hidden before lies in the range.
    void Hide(LineInfo& line, HiddenRange hidden);

    std::u16string_view GetText(uint32_t start, uint32_t end) const {
        return std::u16string_view(made_.text).substr(start, end - start);
    }

    const LayoutInput input_;
    const MeasuredParagraphs& measured_;
    const uint32_t textEnd_;  // without the break at its end
    const uint32_t maxLines_;
    LaidOutLines made_;
};

}  // namespace KIVO::QOR
