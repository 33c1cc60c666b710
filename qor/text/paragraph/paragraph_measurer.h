#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "qor/text/paragraph/layout_records.h"

namespace KIVO::QOR {

/// Splits a text into paragraphs and measures them. Each object measures one text.
///
/// The course of events: Measure cuts the text after each line feed and calls AddParagraph for each
/// part. For a paragraph,
/// 1. ReadLineStyles reads the styles of whole lines, such as the indents;
/// 2. AddRuns cuts each stretch of one writing direction into runs: images, and text in one style;
/// 3. MeasureRuns measures the runs.
class ParagraphMeasurer {
public:
    /// Takes the styles of the text from `richText`. Null means a text without styles.
    ParagraphMeasurer(const LayoutInput& input, const std::u16string& text,
                      const RichText* richText);

    /// Call this only once.
    MeasuredParagraphs Measure();

private:
    void AddParagraph(uint32_t start, uint32_t end);
    void ReadLineStyles(ParagraphInfo& paragraph, std::u16string_view content);
    /// Adds the runs of [start, end). `level` is the embedding level of that whole range.
    void AddRuns(ParagraphInfo& paragraph, uint32_t start, uint32_t end, uint8_t level);
    /// Returns the piece from `start` to where the styles change, but at most to `limit`. If they
    /// change inside a letter, the piece goes on to its end, or to an image that replaces the rest.
    StyleWalk::Piece GetPiece(uint32_t start, uint32_t limit);
    /// Sets `textStyles_` and `textPaint_` for the next text run. Returns whether letters have the
    /// same shapes and positions as in the previous text run. Returns false for the first run.
    bool SwitchTextStyles(const std::shared_ptr<const Styles>& styles);
    void MeasureRuns(ParagraphInfo& paragraph);
    /// Tells minikin what to measure. Runs that are shaped together are measured as one. Also sets
    /// the shaped end of each run, and puts U+FFFC in place of the text that an image replaces.
    void DescribeRuns(ParagraphInfo& paragraph, minikin::MeasuredTextBuilder& builder);

    LayoutInput input_;
    StyleWalk letterStyles_;  // styles that change letters, or replace them by an image
    StyleWalk lineStyles_;    // styles that change whole lines
    std::shared_ptr<const Styles> textStyles_;  // of the last text run; null before the first
    QORPaint textPaint_;                        // with `textStyles_` applied
    MeasuredParagraphs result_;
};

}  // namespace KIVO::QOR
