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

/// Converts the radius of a blur, in pixels, to the standard deviation that Skia uses.
inline float BlurRadiusToSigma(float radius) {
    return radius > 0 ? radius * 0.57735f + 0.5f : 0;  // radius / sqrt(3) + 0.5
}

/// Defines how shapes, images and text are drawn, and how text is laid out.
///
/// Everything that is needed for drawing is in the base class Brush. The paint also keeps the
/// parameters that were set for the shadow and the dashes. A copy-constructed paint draws the same
/// as the original, but does not get these parameters: GetBlurDrawLooper, HasDash and
/// GetDashIntervals return the defaults, and SetDashPathEffectPhase does not move the dashes. An
/// assignment copies the parameters too. Callers may rely on this difference.
///
/// Copies are cheap: they share the font and other large values until one of the paints changes
/// them.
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

    /// The truncation modes: where an ellipsis replaces a part of a text that is too long.
    enum TruncateAt : uint32_t {
        TRUNCATE_NONE = 0,
        TRUNCATE_START = 1,
        TRUNCATE_MIDDLE = 2,
        TRUNCATE_END = 3,
        MARQUEE = 4,  // no ellipsis: the text may move instead
    };

    /// Distances from the baseline; those above it are negative.
    struct FontMetrics {
        float top = 0;
        float bottom = 0;
        float ascent = 0;
        float descent = 0;
        float leading = 0;  // not from the baseline: the gap between two lines
    };

    static constexpr int MAX_DASH_INTERVALS = 20;
    static constexpr int COLOR_MATRIX_SIZE = 20;

    QORPaint() = default;
    QORPaint(const QORPaint& other) = default;
    QORPaint& operator=(const QORPaint& other) = default;
    virtual ~QORPaint() = default;

    /// Sets all values to those of a new paint, but turns anti-aliasing off. Callers may rely on
    /// that.
    void Reset();

    // Effects. ---------------------------------------------------------------------------------

    /// Sets a colour filter from a 4 x 5 matrix, given row by row. Its last column ranges from 0 to
    /// 255. Null only makes HasColorMatrix return false. The colour filter stays: hosts rely on
    /// this.
    void SetQORPaintColorFilter(const float* matrix);
    bool HasColorMatrix() const { return hasColorMatrix_; }
    const std::array<float, COLOR_MATRIX_SIZE>& GetColorMatrix() const {
        return shared_->colorMatrix;
    }

    /// Sets a path effect that draws dashes. `intervals` holds the lengths of dashes and gaps in
    /// turn; `count` must be even and from 2 to 20. Otherwise, or if `intervals` is null, only
    /// makes HasDash return false. The path effect stays: hosts rely on this.
    void SetDashPathEffectIntervals(const float* intervals, int count);
    void SetDashPathEffectPhase(float phase);
    bool HasDash() const { return lostInCopies_.hasDash; }
    const std::array<float, MAX_DASH_INTERVALS>& GetDashIntervals() const {
        return lostInCopies_.dashIntervals;
    }
    int GetDashIntervalCount() const { return dashIntervalCount_; }
    float GetDashPhase() const { return dashPhase_; }

    /// Sets a path effect that rounds corners, in place of the present one, such as dashes. A
    /// negative radius removes the path effect, and 0 leaves it as it is.
    void SetCornerPathEffectRadius(float radius);
    float GetCornerPathEffectRadius() const { return cornerRadius_; }

    /// Sets the shadow. A radius of 0 or less removes it.
    void SetBlurDrawLooper(const QORBlurDrawLooper& looper);
    /// Returns what SetBlurDrawLooper has set, or the defaults in a copy-constructed paint.
    /// GetShadow returns the shadow that is drawn.
    const QORBlurDrawLooper& GetBlurDrawLooper() const { return lostInCopies_.blur; }

    // Text. ------------------------------------------------------------------------------------

    /// Null sets the default font.
    void SetFont(const Font* font);
    const Font& GetFont() const { return *font_; }

    uint32_t GetBackgroundColor() const { return backgroundColor_; }
    void SetBackgroundColor(uint32_t argb) { backgroundColor_ = argb; }
    /// A hyphen edit is the character, such as a hyphen, that a line shows where a word is broken:
    /// a value of minikin's StartHyphenEdit or EndHyphenEdit.
    uint8_t GetStartHyphenEdit() const { return startHyphenEdit_; }
    void SetStartHyphenEdit(uint8_t edit) { startHyphenEdit_ = edit; }
    uint8_t GetEndHyphenEdit() const { return endHyphenEdit_; }
    void SetEndHyphenEdit(uint8_t edit) { endHyphenEdit_ = edit; }
    bool IsMultipleLine() const { return multipleLine_; }
    void SetMultipleLine(bool multiple) { multipleLine_ = multiple; }
    uint32_t GetTextAlignment() const { return textAlignment_; }
    void SetTextAlignment(uint32_t alignment) { textAlignment_ = alignment; }
    /// In pixels.
    int GetTextSize() const { return textSize_; }
    void SetTextSize(int size) { textSize_ = size; }
    int GetMaxLines() const { return maxLines_; }
    void SetMaxLines(int lines) { maxLines_ = lines; }
    /// How far a text layer moves its text, in pixels.
    const Vector2<float>& GetPosition() const { return position_; }
    void SetPosition(const Vector2<float>& position) { position_ = position; }
    /// A line is as high as its font, times the coefficient, plus the offset in pixels.
    float GetLineHeightCoefficient() const { return lineHeightCoefficient_; }
    void SetLineHeightCoefficient(float factor) { lineHeightCoefficient_ = factor; }
    float GetLineHeightOffset() const { return lineHeightOffset_; }
    void SetLineHeightOffset(float pixels) { lineHeightOffset_ = pixels; }
    /// In pixels. A positive shift moves text down.
    int GetBaselineShift() const { return baselineShift_; }
    void SetBaselineShift(int shift) { baselineShift_ = shift; }
    uint32_t GetDecorationColor() const { return decorationColor_; }
    void SetDecorationColor(uint32_t argb) { decorationColor_ = argb; }
    /// In pixels. 0 or less stands for the default thickness.
    float GetUnderlineThickness() const { return underlineThickness_; }
    void SetUnderlineThickness(float pixels) { underlineThickness_ = pixels; }
    /// The direction of text as a value of minikin's Bidi. Functions with a parameter `rtl` ignore
    /// it.
    uint8_t GetBidiFlags() const { return bidiFlags_; }
    void SetBidiFlags(uint8_t flags) { bidiFlags_ = flags; }
    /// Selects a compact or an elegant design for scripts that have both: a value of minikin's
    /// FamilyVariant.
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
    /// A value of TruncateAt, or any other number that the host has set.
    uint32_t GetTruncationMode() const { return truncationMode_; }
    void SetTruncationMode(uint32_t mode) { truncationMode_ = mode; }
    /// The colours of the gradient that the canvas fills with in DrawPolylineShadow: ARGB, each in
    /// a 64-bit integer.
    const std::vector<int64_t>& GetGradientShaderColors() const {
        return shared_->gradientShaderColors;
    }
    void SetGradientShaderColors(const std::vector<int64_t>& colors);
    const std::string& GetFontFeatureSettings() const { return shared_->fontFeatureSettings; }
    void SetFontFeatureSettings(const std::string& settings);

    // Comparisons. -----------------------------------------------------------------------------

    /// Compares the text size, the alignment, the position, and how many lines there may be.
    bool IsSameParagraphStyle(const QORPaint& other) const;
    /// Compares the stroke width, the line height, and the spacing of letters and words.
    bool IsSameTextStyle(const QORPaint& other) const;
    /// Compares the font with its features and its variant, fake bold, the scale and skew in x, the
    /// baseline shift, the locales and the direction.
    bool IsSameFontForm(const QORPaint& other) const;
    /// Returns whether all three comparisons above are true.
    bool IsSameTextSpec(const QORPaint& other) const;

    // Measuring. -------------------------------------------------------------------------------

    /// Despite its name, moves nothing. Returns the left edge of a text of this width that is
    /// aligned to `x`.
    float MoveByHorizontalAlign(float width, float x) const;
    /// Despite its name, moves nothing. Returns the top edge of a text of this height that is
    /// aligned to `y`.
    float MoveByVerticalAlign(float height, float y) const;

    // `rtl` is the direction of text without a letter that has one. Offsets count UTF-16 units. A
    // range begins at `start` and ends before `end`. If it is not within the text, the function
    // logs an error and returns -1.

    float MeasureText(const std::wstring& text, bool rtl) const;
    float MeasureText(const std::u16string& text, bool rtl) const;
    float MeasureText(const std::u16string& text, unsigned start, unsigned end, bool rtl) const;
    /// Writes the advance of each unit to `widths` and returns their sum. Returns -1 for an empty
    /// text.
    float GetAdvanceWidths(const std::u16string& text, float* widths, bool rtl) const;
    /// Returns how many units fit into `maxWidth`, counted from the start or, if `forwards` is
    /// false, from the end. Writes the advances of all units of the text to `widths`.
    int BreakText(const std::u16string& text, bool forwards, float maxWidth, float* widths,
                  bool rtl) const;
    /// Returns a cursor position at or next to `offset`. `moveOption` tells which: it is a value of
    /// minikin's GraphemeBreak::MoveOpt.
    int MeasureOffsetForCursor(const std::u16string& text, unsigned start, unsigned end, bool rtl,
                               unsigned offset, unsigned moveOption) const;
    /// Returns the offset whose distance from `start` is nearest to `advance`, in pixels.
    int MeasureOffsetForAdvance(const std::u16string& text, unsigned start, unsigned end, bool rtl,
                                float advance) const;
    /// Returns the area that the text covers when it is drawn at the origin, in whole pixels.
    RectT<int> GetTextBounds(const std::u16string& text) const;
    FontMetrics GetFontMetrics() const;
    /// Appends the outlines of the text to `path`, as it would be drawn at (x, y).
    void GetTextPath(const std::u16string& text, float x, float y, QORPath* path) const;

private:
    /// Values that a paint shares with its copies. They are never modified, since other paints may
    /// read them, also on other threads. ReplaceShared replaces all of them by a changed copy.
    struct Shared {
        std::vector<int64_t> gradientShaderColors{0xFF000000, 0xFF000000};
        std::string fontFeatureSettings;
        std::array<float, COLOR_MATRIX_SIZE> colorMatrix{};
    };

    /// Copied by an assignment, but not by the copy constructor.
    struct LostInCopies {
        LostInCopies() = default;
        LostInCopies(const LostInCopies&) {}
        LostInCopies& operator=(const LostInCopies&) = default;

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
    LostInCopies lostInCopies_;
    int dashIntervalCount_ = 0;
    float dashPhase_ = 0;

    float cornerRadius_ = 0;

    uint32_t backgroundColor_ = 0;
    uint32_t textAlignment_ = ALIGN_LEFT;
    int textSize_ = 24;
    int maxLines_ = 0x7FFFFFFF;  // no limit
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
    uint8_t bidiFlags_ = 2;  // minikin::Bidi::DEFAULT_LTR
    bool multipleLine_ = false;
    bool strikeThrough_ = false;
    bool underline_ = false;
    bool subpixel_ = false;
    bool fakeBold_ = false;
    bool hasColorMatrix_ = false;
};

}  // namespace KIVO::QOR
