#pragma once

#include <cstdint>
#include <string_view>

#include "qor/text/paragraph/layout_records.h"

namespace KIVO::QOR {

/// Breaks measured paragraphs into lines and places these. Each object makes the lines of one text.
///
/// The course of events: Make goes through the paragraphs. AddBlankLine adds the line of an empty
/// one, and AddBrokenLines has minikin break the others. For each of their lines,
/// 1. BeginLine sets its range, its indent and its direction;
/// 2. AppendRuns and FinishRuns add the runs and place them;
/// 3. Justify widens the spaces, and Shorten puts in an ellipsis, where the line needs it;
/// 4. FitMetricsToRuns and AddLine give the line its height and add it to the result.
/// A line that is shortened is the last one.
class LineMaker {
public:
    LineMaker(const LayoutInput& input, const MeasuredParagraphs& measured);

    LaidOutLines Make();

private:
    /// The range that an ellipsis replaces.
    struct HiddenRange {
        uint32_t start;
        uint32_t end;
    };

    void AddBlankLine(uint32_t paragraphIndex);
    /// Adds the line behind a line feed at the end of the text, or that of an empty text.
    void AddFinalBlankLine();
    void AddBrokenLines(uint32_t paragraphIndex);
    minikin::LineBreakResult Break(const ParagraphInfo& paragraph) const;
    LineInfo BeginLine(uint32_t paragraphIndex, uint32_t start, uint32_t end,
                       size_t indexInParagraph) const;
    /// Returns whether the spaces of the line must change their width so that the line fills the
    /// available width.
    bool MustFillWidth(const LineInfo& line, bool endsParagraph) const;
    /// Returns the start x of the aligned line. A `filled` line takes the whole width.
    float GetStartX(const LineInfo& line, bool filled) const;
    /// Returns the width by which the line is aligned. It includes the spaces at the end of a
    /// paragraph, because the cursor stands behind them while the user types. In other lines, the
    /// spaces at the end hang over the edge.
    float GetAlignedWidth(const LineInfo& line) const;
    /// Makes the line high enough for its runs, and applies the styles that change its height.
    void FitMetricsToRuns(LineInfo& line) const;
    /// Applies the font padding and the line spacing, and adds the line to the result.
    void AddLine(LineInfo&& line);
    /// Removes the font padding, which is the space above the ascent and below the descent, where
    /// the strategy does not want it. Sets `heightAsLast`.
    void ApplyFontPadding(LineInfo& line, bool isLast);

    // The runs of a line. Defined in line_maker_runs.cpp.

    /// Removes the runs, and what AppendRuns has added to the height of the line.
    void ClearRuns(LineInfo& line) const;
    /// Appends the runs of [start, end), with the advances of their letters. These are the runs of
    /// the paragraph, cut at the ends of the range and at tabs. Makes the line high enough for
    /// fallback fonts, if LayoutStrategies::fallbackFontMetrics is set.
    void AppendRuns(LineInfo& line, uint32_t start, uint32_t end);
    /// Ends a text run before its first tab. If the tab comes first, the run becomes a tab run of
    /// just that character.
    void CutAtTab(TextRunInfo& run) const;
    /// Sets the range that is shaped together: the letters of the run, and the rest of the words at
    /// both its ends, within [start, end).
    void SetShapedRange(TextRunInfo& run, uint32_t start, uint32_t end) const;
    /// Returns whether the letters of the run can have other shapes than in the paragraph, because
    /// [start, end) cuts through their word, or a hyphen is added to it.
    bool MayHaveOtherShapes(const LineInfo& line, const TextRunInfo& run, uint32_t start,
                            uint32_t end) const;
    /// Measures the letters of the run in the shapes that they have in this line.
    void MeasureLetters(const LineInfo& line, const TextRunInfo& run);
    /// Gives the spaces in [start, end) the direction of the line. With the other direction, the
    /// spaces behind a word would stand before it, and at the end of a line push it over the edge.
    static void ApplyLineDirection(LineInfo& line, uint32_t start, uint32_t end);
    /// Call this when the line has all its runs. Finds the trailing spaces and the widths of tabs,
    /// and calls PlaceRuns.
    void FinishRuns(LineInfo& line);
    /// Computes the widths and places of the runs, and the widths of the line.
    void PlaceRuns(LineInfo& line) const;
    /// Widens the spaces so that the line fills the width. Narrows them if the line is too wide.
    void Justify(LineInfo& line);
    float SumOfAdvances(uint32_t start, uint32_t end) const;
    bool IsWordEdge(uint32_t offset) const;

    // The ellipsis. Defined in line_maker_truncation.cpp.

    /// Returns whether the paint's truncation mode applies. If the paint allows several lines, only
    /// TRUNCATE_END does.
    bool CheckIfNeedTruncation() const;
    /// Returns whether the line that is being made is the last that the paint allows.
    bool IsLastAllowedLine() const { return laidOut_.lines.size() + 1 == maxLines_; }
    /// Returns whether the line that is being made gets an ellipsis if text is left over.
    bool MayBeShortened() const;
    /// Puts an ellipsis into the line if it is too wide, or to show that more text follows.
    void Shorten(LineInfo& line);
    /// Moves the end of the line to that of its paragraph.
    void TakeRestOfParagraph(LineInfo& line);
    /// Returns the range that an ellipsis of this width has to replace.
    HiddenRange ChooseHiddenRange(const LineInfo& line, float ellipsisWidth) const;
    /// Returns the run of the letter beside the hidden range. The ellipsis has the style of that
    /// run.
    const TextRunInfo& GetRunBeside(const LineInfo& line, HiddenRange hidden) const;
    /// Returns the range with one more letter: the one before it or, at the start of the line, the
    /// one behind it.
    HiddenRange WithOneMoreLetter(const LineInfo& line, HiddenRange hidden) const;
    /// Replaces the range by an ellipsis. Shorten calls this again with larger ranges until the
    /// line fits. Each must contain the last one.
    void Hide(LineInfo& line, HiddenRange hidden);
    /// Gives the ellipsis and the spaces beside it the direction of the line. But between letters
    /// of the other direction, the ellipsis gets theirs.
    void SetEllipsisDirection(LineInfo& line, size_t ellipsisIndex) const;

    std::u16string_view GetText(uint32_t start, uint32_t end) const {
        return std::u16string_view(laidOut_.text).substr(start, end - start);
    }

    const LayoutInput input_;
    const MeasuredParagraphs& measured_;
    const uint32_t textEnd_;  // the length of the text without a line feed that ends it
    const uint32_t maxLines_;
    LaidOutLines laidOut_;
};

}  // namespace KIVO::QOR
