#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "platform/minikin/HyphenEdit.h"
#include "platform/minikin/MinikinPaint.h"
#include "platform/minikin/Range.h"
#include "platform/minikin/U16StringPiece.h"

namespace minikin {

/// The measurements of a paragraph that breakIntoLines() needs: widths, heights, and where words
/// may be hyphenated. Made by MeasuredTextBuilder. It does not hold the text.
class MeasuredText {
public:
    /// Text in one style, or a replacement: something that is shown in place of the text, such as
    /// an image.
    struct Run {
        Range range;
        std::shared_ptr<const MinikinPaint> paint;  ///< Null for a replacement.
        bool rtl = false;
        uint32_t localeListId = 0;
        float replacementWidth = 0;
    };

    /// A place where hyphenate() lets a line end inside a word, with what the break changes in the
    /// widths. A hyphen is added, and ligatures are dissolved, so that both parts of the word may
    /// be wider or narrower than the sum of their advances.
    struct HyphenPoint {
        uint32_t offset;     ///< From the start of the text.
        EndHyphenEdit edit;  ///< What the line shows at its end.
        float endExtra;      ///< Added to the width of the first part.
        float startExtra;    ///< Added to the width of the second part.
    };

    /// The advance of each unit, without word spacing.
    std::vector<float> widths;

    /// In the order of the text, without overlaps. Text outside of all runs has no width.
    const std::vector<Run>& runs() const { return runs_; }
    /// In the order of the text; empty if the text was built without hyphenation.
    const std::vector<HyphenPoint>& hyphenPoints() const { return hyphenPoints_; }
    /// Returns how far the tallest fonts of a range reach above and below the baseline.
    MinikinExtent getExtent(const Range& range) const;

private:
    friend class MeasuredTextBuilder;
    explicit MeasuredText(uint32_t length) : widths(length), fontExtentOfUnit_(length) {}

    /// The extent of a font in the size of a paint.
    struct FontExtent {
        const MinikinPaint* paint = nullptr;
        FakedFont font;
        MinikinExtent extent;
    };

    /// Sets the widths and extents of the units in a run.
    void measure(const U16StringPiece& text, const Run& run);
    /// Returns the index in fontExtents_ for a font and a paint. A new entry is empty at first.
    uint32_t findOrAddFontExtent(const FakedFont& font, const MinikinPaint& paint);
    void findHyphenPoints(const U16StringPiece& text);
    void findHyphenPointsOfWord(const U16StringPiece& text, const Range& word);
    /// Returns the run that covers the unit at `offset`, or null.
    const Run* findRun(uint32_t offset) const;
    float sumOfWidths(const Range& range) const;

    std::vector<Run> runs_;
    std::vector<HyphenPoint> hyphenPoints_;
    std::vector<FontExtent> fontExtents_{1};  // the first one is empty, for units without a font
    std::vector<uint32_t> fontExtentOfUnit_;  // for each unit, an index into fontExtents_
};

/// Collects the runs of a paragraph, in the order of its text, and measures them.
class MeasuredTextBuilder {
public:
    /// Adds text of one style and direction. Parts outside the text or in an earlier run are
    /// ignored.
    void addStyleRun(int start, int end, MinikinPaint&& paint, bool rtl);
    /// Runs of the same style can share a paint. A text with many runs takes much less memory then.
    void addStyleRun(int start, int end, std::shared_ptr<const MinikinPaint> paint, bool rtl);

    /// Adds something that is shown in place of text, like an image. Lines never break inside it.
    void addReplacementRun(int start, int end, float width, uint32_t localeListId);

    /// Measures `text`. With `hyphenation`, also finds the places where words may be hyphenated;
    /// breakIntoLines() hyphenates nowhere else. `layout` and `hint` are ignored. The runs move to
    /// the result, so a second call would have none.
    std::unique_ptr<MeasuredText> build(const U16StringPiece& text, bool hyphenation, bool layout,
                                        MeasuredText* hint);

private:
    /// Adds `run` with the given range, without the part that earlier runs cover.
    void add(int start, int end, MeasuredText::Run&& run);

    std::vector<MeasuredText::Run> runs_;
};

}  // namespace minikin
