#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "platform/font/font.h"
#include "qorcoreui_adapter/geometry/rect.h"
#include "qorcoreui_adapter/geometry/vector2.h"
#include "qorcoreui_adapter/paint/brush.h"

namespace KIVO::QOR {

class QORPath;

/// The standard deviation of a blur, as Skia takes it, for a radius in pixels.
inline float BlurRadiusToSigma(float radius) {
    return radius > 0 ? radius * 0.57735f + 0.5f : 0;
}

/// The one paint of the engine: how shapes, images and text are drawn, and how text is laid out.
///
/// The brush is what draws. Blur, dash and colour matrix are also kept as records, which the
/// getters return. A new paint made from another draws the same, but starts with empty blur and
/// dash records; an assigned one has the other's.
///
/// Copies are cheap: what is large or has memory of its own is shared until one of the paints
/// changes it.
class QORPaint : public Brush {
public:
    /// Bits of the text alignment.
    enum TextAlignment : uint32_t {
        ALIGN_LEFT = 4,
        ALIGN_HORIZONTAL_CENTER = 8,
        ALIGN_RIGHT = 16,
        ALIGN_VERTICAL_CENTER = 64,
        ALIGN_BOTTOM = 128,
    };

    /// The truncation modes: where text that is too long gives way to an ellipsis.
    enum TruncateAt : uint32_t {
        TRUNCATE_NONE = 0,
        TRUNCATE_START = 1,
        TRUNCATE_MIDDLE = 2,
        TRUNCATE_END = 3,
        MARQUEE = 4,  // never shortened: the text may move instead
    };

    /// Distances from the baseline; those above it are negative.
    struct FontMetrics {
        float top = 0;
        float bottom = 0;
        float ascent = 0;
        float descent = 0;
        float leading = 0;
    };

    static constexpr int MAX_DASH_INTERVALS = 20;
    static constexpr int COLOR_MATRIX_SIZE = 20;

    QORPaint() = default;
    QORPaint(const QORPaint& other) = default;
    QORPaint& operator=(const QORPaint& other) = default;
    virtual ~QORPaint() = default;

    /// The values of a new paint, but without anti-aliasing.
    void Reset();

    // Effects. ---------------------------------------------------------------------------------

    /// A 4 x 5 matrix, row by row, whose last column runs from 0 to 255. Null forgets the record
    /// and leaves the filter as it is.
    void SetQORPaintColorFilter(const float* matrix);
    bool HasColorMatrix() const { return hasColorMatrix_; }
    const std::array<float, COLOR_MATRIX_SIZE>& GetColorMatrix() const {
        return shared_->colorMatrix;
    }

    /// Lengths of lines and gaps in turn: an even number of them, from 2 to 20. Anything else
    /// forgets the record and leaves the path effect as it is.
    void SetDashPathEffectIntervals(const float* intervals, int count);
    void SetDashPathEffectPhase(float phase);
    bool HasDash() const { return records_.hasDash; }
    const std::array<float, MAX_DASH_INTERVALS>& GetDashIntervals() const {
        return records_.dashIntervals;
    }
    int GetDashIntervalCount() const { return dashIntervalCount_; }
    float GetDashPhase() const { return dashPhase_; }

    /// Rounds corners in place of a dash; a negative radius removes any path effect, 0 changes
    /// none.
    void SetCornerPathEffectRadius(float radius);
    float GetCornerPathEffectRadius() const { return cornerRadius_; }

    /// A radius of 0 or less removes the shadow. A copy casts it too, though its record is empty.
    void SetBlurDrawLooper(const QORBlurDrawLooper& looper);
    const QORBlurDrawLooper& GetBlurDrawLooper() const { return records_.blur; }

    // Text. ------------------------------------------------------------------------------------

    /// Null sets the default font.
    void SetFont(const Font* font);
    const Font& GetFont() const { return *font_; }

    uint32_t GetBackgroundColor() const { return backgroundColor_; }
    void SetBackgroundColor(uint32_t argb) { backgroundColor_ = argb; }
    /// minikin's StartHyphenEdit and EndHyphenEdit.
    uint8_t GetStartHyphenEdit() const { return startHyphenEdit_; }
    void SetStartHyphenEdit(uint8_t edit) { startHyphenEdit_ = edit; }
    uint8_t GetEndHyphenEdit() const { return endHyphenEdit_; }
    void SetEndHyphenEdit(uint8_t edit) { endHyphenEdit_ = edit; }
    bool IsMultipleLine() const { return multipleLine_; }
    void SetMultipleLine(bool multiple) { multipleLine_ = multiple; }
    uint32_t GetTextAlignment() const { return textAlignment_; }
    void SetTextAlignment(uint32_t alignment) { textAlignment_ = alignment; }
    /// Pixels.
    int GetTextSize() const { return textSize_; }
    void SetTextSize(int size) { textSize_ = size; }
    int GetMaxLines() const { return maxLines_; }
    void SetMaxLines(int lines) { maxLines_ = lines; }
    const Vector2<float>& GetPosition() const { return position_; }
    void SetPosition(const Vector2<float>& position) { position_ = position; }
    float GetLineHeightCoefficient() const { return lineHeightCoefficient_; }
    void SetLineHeightCoefficient(float factor) { lineHeightCoefficient_ = factor; }
    float GetLineHeightOffset() const { return lineHeightOffset_; }
    void SetLineHeightOffset(float pixels) { lineHeightOffset_ = pixels; }
    /// Pixels; a positive shift moves text down.
    int GetBaselineShift() const { return baselineShift_; }
    void SetBaselineShift(int shift) { baselineShift_ = shift; }
    uint32_t GetDecorationColor() const { return decorationColor_; }
    void SetDecorationColor(uint32_t argb) { decorationColor_ = argb; }
    /// 0 or less stands for the default thickness.
    float GetUnderlineThickness() const { return underlineThickness_; }
    void SetUnderlineThickness(float pixels) { underlineThickness_ = pixels; }
    /// minikin's Bidi, for text that is laid out to be drawn.
    uint8_t GetBidiFlags() const { return bidiFlags_; }
    void SetBidiFlags(uint8_t flags) { bidiFlags_ = flags; }
    /// minikin's FamilyVariant.
    uint32_t GetFamilyVariant() const { return familyVariant_; }
    void SetFamilyVariant(uint32_t variant) { familyVariant_ = variant; }
    float GetScaleX() const { return scaleX_; }
    void SetScaleX(float scale) { scaleX_ = scale; }
    float GetSkewX() const { return skewX_; }
    void SetSkewX(float skew) { skewX_ = skew; }
    bool IsStrikeThrough() const { return strikeThrough_; }
    void SetStrikeThrough(bool enabled) { strikeThrough_ = enabled; }
    bool IsUnderline() const { return underline_; }
    void SetUnderline(bool enabled) { underline_ = enabled; }
    bool IsSubpixel() const { return subpixel_; }
    void SetSubpixel(bool enabled) { subpixel_ = enabled; }
    /// In ems.
    float GetLetterSpacing() const { return letterSpacing_; }
    void SetLetterSpacing(float ems) { letterSpacing_ = ems; }
    /// In pixels.
    float GetWordSpacing() const { return wordSpacing_; }
    void SetWordSpacing(float pixels) { wordSpacing_ = pixels; }
    uint32_t GetLocaleListId() const { return localeListId_; }
    void SetLocaleListId(uint32_t id) { localeListId_ = id; }
    bool IsFakeBold() const { return fakeBold_; }
    void SetFakeBold(bool enabled) { fakeBold_ = enabled; }
    /// A TruncateAt; the host's value is kept as it came.
    uint32_t GetTruncationMode() const { return truncationMode_; }
    void SetTruncationMode(uint32_t mode) { truncationMode_ = mode; }
    /// ARGB in 64-bit slots.
    const std::vector<int64_t>& GetGradientShaderColors() const {
        return shared_->gradientShaderColors;
    }
    void SetGradientShaderColors(const std::vector<int64_t>& colors);
    const std::string& GetFontFeatureSettings() const { return shared_->fontFeatureSettings; }
    void SetFontFeatureSettings(const std::string& settings);

    // Comparisons. -----------------------------------------------------------------------------

    bool IsSameParagraphStyle(const QORPaint& other) const;
    bool IsSameTextStyle(const QORPaint& other) const;
    bool IsSameFontForm(const QORPaint& other) const;
    /// All three above.
    bool IsSameTextSpec(const QORPaint& other) const;

    // Measuring. `rtl` is the direction of paragraphs whose text does not tell one. ---------------

    // Despite their names, these two return where a text of that width or height starts that is
    // aligned to x or y.
    float MoveByHorizontalAlign(float width, float x) const;
    float MoveByVerticalAlign(float height, float y) const;

    float MeasureText(const std::wstring& text, bool rtl) const;
    float MeasureText(const std::u16string& text, bool rtl) const;
    /// -1 for a range that is not one of the text.
    float MeasureText(const std::u16string& text, unsigned start, unsigned end, bool rtl) const;
    /// Fills one advance for each unit and returns their sum; -1 for an empty text.
    float GetAdvanceWidths(const std::u16string& text, float* widths, bool rtl) const;
    /// How many units fit into `maxWidth`, counted from the start or from the end. `widths` has
    /// room for the whole text and receives its advances.
    int BreakText(const std::u16string& text, bool forwards, float maxWidth, float* widths,
                  bool rtl) const;
    /// The next place for a cursor; `moveOption` is minikin's GraphemeBreak::MoveOpt. -1 for a bad
    /// range.
    int MeasureOffsetForCursor(const std::u16string& text, unsigned start, unsigned end, bool rtl,
                               unsigned offset, unsigned moveOption) const;
    /// The offset whose advance from `start` is nearest; -1 for a bad range.
    int MeasureOffsetForAdvance(const std::u16string& text, unsigned start, unsigned end, bool rtl,
                                float advance) const;
    /// What the text covers when it is drawn at the origin, in whole pixels.
    RectT<int> GetTextBounds(const std::u16string& text) const;
    FontMetrics GetFontMetrics() const;
    /// Puts the outlines of the text drawn at (x, y) into `path`.
    void GetTextPath(const std::u16string& text, float x, float y, QORPath* path) const;

private:
    /// Never changed, but replaced: other paints may read it, also on another thread.
    struct Shared {
        std::vector<int64_t> gradientShaderColors{0xFF000000, 0xFF000000};
        std::string fontFeatureSettings;
        std::array<float, COLOR_MATRIX_SIZE> colorMatrix{};
    };

    /// Empty in a copy, taken over by an assignment.
    struct Records {
        Records() = default;
        Records(const Records&) {}
        Records& operator=(const Records&) = default;

        QORBlurDrawLooper blur;
        std::array<float, MAX_DASH_INTERVALS> dashIntervals{};
        bool hasDash = false;
    };

    static std::shared_ptr<const Font> GetDefaultFont();
    static std::shared_ptr<const Shared> GetDefaults();
    template <typename T>
    void ReplaceShared(T Shared::*field, const T& value);
    void ApplyDash();

    std::shared_ptr<const Font> font_ = GetDefaultFont();
    std::shared_ptr<const Shared> shared_ = GetDefaults();
    Records records_;
    int dashIntervalCount_ = 0;
    float dashPhase_ = 0;
    float cornerRadius_ = 0;

    uint32_t backgroundColor_ = 0;
    uint32_t textAlignment_ = ALIGN_LEFT;
    int textSize_ = 24;
    int maxLines_ = 0x7FFFFFFF;
    Vector2<float> position_;
    float lineHeightCoefficient_ = 1;
    float lineHeightOffset_ = 0;
    int baselineShift_ = 0;
    uint32_t decorationColor_ = 0;
    float underlineThickness_ = 0;
    uint32_t familyVariant_ = 0;
    float scaleX_ = 1;
    float skewX_ = 0;
    float letterSpacing_ = 0;
    float wordSpacing_ = 0;
    uint32_t localeListId_ = Font::GetDefaultLocaleList();
    uint32_t truncationMode_ = TRUNCATE_NONE;
    uint8_t startHyphenEdit_ = 0;
    uint8_t endHyphenEdit_ = 0;
    uint8_t bidiFlags_ = 2;
    bool multipleLine_ = false;
    bool strikeThrough_ = false;
    bool underline_ = false;
    bool subpixel_ = false;
    bool fakeBold_ = false;
    bool hasColorMatrix_ = false;
};

}  // namespace KIVO::QOR
