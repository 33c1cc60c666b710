#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "qor/text/paragraph/layout_records.h"

namespace KIVO::QOR {

/// Leads from a text to measured paragraphs. Made for one text.
class ParagraphMeasurer {
public:
    /// `richText` has the styles of the text, and may be null.
    ParagraphMeasurer(const LayoutInput& input, const std::u16string& text,
                      const RichText* richText);

    MeasuredParagraphs Measure();

private:
    void AddParagraph(uint32_t start, uint32_t end);
    void ReadLineStyles(ParagraphInfo& paragraph, std::u16string_view content);
    /// Cuts [start, end), which is of one level, into images and text in one style.
    void AddRuns(ParagraphInfo& paragraph, uint32_t start, uint32_t end, uint8_t level);
    /// Up to where the styles change, or to the end of the letter that they change in.
    StyleWalk::Piece GetPiece(uint32_t start, uint32_t limit);
    /// Makes `styles` the current ones. Returns whether letters keep the shapes and places that
    /// they had in the previous styles.
    bool SwitchStylesKeepingShapes(const std::shared_ptr<const Styles>& styles);
    void MeasureRuns(ParagraphInfo& paragraph);

    LayoutInput input_;
    StyleWalk letterStyles_;
    StyleWalk lineStyles_;
    std::shared_ptr<const Styles> lastStyles_;  // of the last text run
    QORPaint lastPaint_;                        // which its letters look like
    MeasuredParagraphs made_;
};

}  // namespace KIVO::QOR
