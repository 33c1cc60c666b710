#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "platform/minikin/HyphenEdit.h"
#include "platform/minikin/MinikinPaint.h"
#include "platform/minikin/Range.h"
#include "platform/minikin/U16StringPiece.h"

namespace minikin {

/// A measured paragraph: all that breaking it into lines needs, but for the text itself.
class MeasuredText {
public:
    /// A stretch of text in one style, or one thing that stands in for it.
    struct Run {
        Range range;
        std::shared_ptr<const MinikinPaint> paint;  ///< Null for a replacement.
        bool rtl = false;
        uint32_t localeListId = 0;
        float replacementWidth = 0;
    };

    /// A place where a word may be parted.
    struct HyphenPoint {
        uint32_t offset;
        EndHyphenEdit edit;  ///< What the line that ends here shows behind it.
        float endExtra;      ///< How much wider the word's first part is than its advances tell,
        float startExtra;    ///< and its second.
    };

    /// One advance for each unit, without word spacing.
    std::vector<float> widths;

    /// In the order of the text, without overlaps. What none of them covers has no width.
    const std::vector<Run>& runs() const { return runs_; }
    /// In the order of the text; empty unless they were asked for.
    const std::vector<HyphenPoint>& hyphenPoints() const { return hyphenPoints_; }
    /// How far the fonts reach that draw the text of a range.
    MinikinExtent getExtent(const Range& range) const;

private:
    friend class MeasuredTextBuilder;
    explicit MeasuredText(uint32_t length) : widths(length), unitExtents_(length) {}

    /// How far a font reaches with a paint.
    struct Extent {
        const MinikinPaint* paint = nullptr;
        FakedFont font;
        MinikinExtent extent;
    };

    void measure(const U16StringPiece& text, const Run& run);
    void findHyphenPoints(const U16StringPiece& text);
    void findHyphenPoints(const U16StringPiece& text, const Range& word);
    /// Null for a unit that no run covers.
    const Run* findRun(uint32_t offset) const;
    float sumOfWidths(const Range& range) const;

    std::vector<Run> runs_;
    std::vector<HyphenPoint> hyphenPoints_;
    std::vector<Extent> extents_{1};     // the first one is that of no font
    std::vector<uint32_t> unitExtents_;  // by unit, indexes into extents_
};

/// Collects the runs of a paragraph, in the order of its text, and measures them.
class MeasuredTextBuilder {
public:
    /// Text of one style and direction. What lies outside the text or in an earlier run is ignored.
    void addStyleRun(int start, int end, MinikinPaint&& paint, bool rtl);
    /// A text of many runs takes a fraction of the memory when those of one style share their
    /// paint.
    void addStyleRun(int start, int end, std::shared_ptr<const MinikinPaint> paint, bool rtl);

    /// Something of a given width that takes the place of text. Lines never break inside.
    void addReplacementRun(int start, int end, float width, uint32_t localeListId);

    /// Measures `text`. `hyphenation` also finds the places where words may be parted, without
    /// which no line breaks there. `layout` and `hint` make no difference. Takes the runs: a second
    /// call would measure none.
    std::unique_ptr<MeasuredText> build(const U16StringPiece& text, bool hyphenation, bool layout,
                                        MeasuredText* hint);

private:
    void add(int start, int end, MeasuredText::Run&& run);

    std::vector<MeasuredText::Run> runs_;
};

}  // namespace minikin
