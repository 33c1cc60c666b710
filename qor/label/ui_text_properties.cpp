// The limits, line spacing, truncation, font, strategies and input type of a text component.
#include <algorithm>

#include "base/call_if_set.h"
#include "base/numbers.h"
#include "qor/component/window_scene_manager.h"
#include "qor/label/text_log.h"
#include "qor/label/ui_text.h"
#include "qor/text/paragraph/const_layout.h"
#include "qor/text/ui_text_layer.h"

namespace KIVO::QOR {

// Limits. -----------------------------------------------------------------------------------------

void UIText::SetMaxWidth(int width) {
    // While maxWidthInPixels_ is true, MeasureWidth takes this value and ignores maxWidthInEms_,
    // which keeps its old number. Setting the value without the flag would change nothing while
    // the last maximum was in ems.
    maxTextWidth_ = width;
    maxWidthInPixels_ = true;
    LayoutAndRedraw();
}

// MeasureWidth applies the minimum after the maximum, so the minimum wins if they cross. A text 60
// wide with a maximum of 30 and a minimum of 70 first gets 30, then 70.
void UIText::SetMinTextWidth(int width) {
    minTextWidth_ = width;
    minWidthInPixels_ = true;
    LayoutAndRedraw();
}

// The number is kept in ems and multiplied by GetTextEMSWidth at each measuring, rounded up. So
// the limit in pixels follows a later change of the font.
void UIText::SetMaxWidthInEms(int ems) {
    maxWidthInEms_ = ems;
    maxWidthInPixels_ = false;
    LayoutAndRedraw();
}

void UIText::SetMinWidthInEms(int ems) {
    minWidthInEms_ = ems;
    minWidthInPixels_ = false;
    LayoutAndRedraw();
}

void UIText::SetTextWidthInEms(int ems) {
    maxWidthInEms_ = minWidthInEms_ = ems;
    maxWidthInPixels_ = minWidthInPixels_ = false;
    LayoutAndRedraw();
}

// With a maximum in pixels, MeasureHeight no longer looks at maxLines_. The elements at the start
// and the end still get their height, even if it exceeds this maximum.
void UIText::SetMaxTextHeight(uint32_t height) {
    maxTextHeight_ = static_cast<int>(height);
    maxHeightInPixels_ = true;
    LayoutAndRedraw();
}

void UIText::SetMinTextHeight(int height) {
    minTextHeight_ = height;
    minHeightInPixels_ = true;
    LayoutAndRedraw();
}

// Both limits get the same number, which pins the height: a text 20 high with 11 here gets min(20,
// 11), then max(11, 11). Higher elements, a suggested minimum or an exact spec still override it.
void UIText::SetTextHeight(int height) {
    maxTextHeight_ = minTextHeight_ = height;
    maxHeightInPixels_ = minHeightInPixels_ = true;
    LayoutAndRedraw();
}

// Clears both pixel flags, since either would take precedence over its line count. One line of 20
// pixels with 3 lines set here has 2 missing lines and becomes 20 + 2 * 20 = 60 high.
void UIText::SetLines(uint32_t lines) {
    maxLines_ = minLines_ = static_cast<int>(lines);
    maxHeightInPixels_ = minHeightInPixels_ = false;
    LayoutAndRedraw();
}

// Line spacing. -----------------------------------------------------------------------------------

void UIText::SetLineSpacing(float extra, float multiplier) {
    textLayer_->SetLineSpacing(extra, multiplier);
    RequestLayout();
}

float UIText::GetLineSpacingExtra() const {
    return textLayer_->GetLineSpacingExtra();
}

float UIText::GetLineSpacingMultiplier() const {
    return textLayer_->GetLineSpacingMultiplier();
}

// Reaches the height through the extra spacing alone. With font metrics of 20 and an extra of 10,
// a line has 30; asking for 36 adds the missing 6 and makes the extra 16, while asking for 15 adds
// -15 and makes it -5.
void UIText::SetLineHeight(uint32_t height) {
    // Asks the paint, because there may be no layout yet, or only one with the last font.
    const QORPaint::FontMetrics font = GetPaint()->GetFontMetrics();
    const float extra = GetLineSpacingExtra();
    // The ascent is negative, as it is measured upwards from the baseline, so the difference is
    // the full height of the font. A strongly negative extra cannot push the result below 0.
    const int presentHeight =
        std::max(TruncToInt((font.descent - font.ascent) * GetLineSpacingMultiplier() + extra), 0);
    if (const int missing = SaturatingSubtract(static_cast<int>(height), presentHeight);
        missing != 0) {
        // If the multiplier was not 1, the lines do not get `height`. Hosts may rely on that.
        SetLineSpacing(extra + static_cast<float>(missing), /*multiplier=*/1);
    }
}

// Truncation and marquee. -------------------------------------------------------------------------

void UIText::SetEllipsize(int mode) {
    if (editable_) {
        TEXT_TRACE("An editable text is not truncated.");
        return;
    }
    // Checked before the cast, so that a number outside the enumeration never reaches the layer.
    // The present mode then stays.
    if (mode < 0 || mode > static_cast<int>(QORPaint::MARQUEE)) {
        return;
    }
    // Has to come before ToggleAutoScroll, which asks the layer for its mode and would otherwise
    // still see the last one.
    textLayer_->SetEllipsize(static_cast<TruncateAt>(mode));
    RequestLayout();
    ToggleAutoScroll(/*on=*/true);  // does nothing unless the new mode is MARQUEE
}

int UIText::GetEllipsize() const {
    return static_cast<int>(textLayer_->GetEllipsize());
}

// Only notes the wish and asks for a layout, since whether the line is too long is known after
// that. Neither the mode nor the focus is checked here.
void UIText::StartAutoScroll() {
    autoScrollPending_ = true;
    RequestLayout();
}

// Clears the flag as well as stopping the layer. Without the first, a start that still waits for
// its layout would set the text moving again; without the second, a running marquee would go on.
void UIText::StopAutoScroll() {
    autoScrollPending_ = false;
    textLayer_->StopAutoScroll();
}

// Tells whether the single line is wider than the space beside elements and paddings. The line
// count is 0 without a layout, so the test for 1 also guards the use of layout_ behind it. The
// comparison is strict: a line of 50 fits into 50, but one of 50.2 is rounded up to 51 and does
// not.
bool UIText::SupportAutoScroll() const {
    const int space = GetTextSpaceWidth();
    return space > 0 && GetLineCount() == 1 &&
           CeilToInt(layout_->GetLineWidth(0, /*indent=*/true, /*trailing=*/true)) > space;
}

// The automatic start, in contrast to StartAutoScroll, needs focus or selection. A start that is
// pending already is not repeated, which saves another layout request.
void UIText::StartAutoScrollIfPossible() {
    if (!autoScrollPending_ && (IsFocused() || IsSelected())) {
        StartAutoScroll();
    }
}

void UIText::ToggleAutoScroll(bool on) {
    if (textLayer_->GetEllipsize() != QORPaint::MARQUEE) {
        return;
    }
    if (on) {
        StartAutoScrollIfPossible();
    } else {
        StopAutoScroll();
    }
}

void UIText::SetAutoScrollCount(int count) {
    textLayer_->SetAutoScrollCount(count);
}

int UIText::GetAutoScrollCount() {
    return textLayer_->GetAutoScrollCount();
}

void UIText::SetAutoScrollDuration(long ms) {
    textLayer_->SetAutoScrollDuration(ms);
}

long UIText::GetAutoScrollDuration() {
    return textLayer_->GetAutoScrollDuration();
}

// The width is kept twice, in the base class and in the layer. The getter below reads the one of
// the layer, so both have to be set together.
void UIText::SetFadeEffectBoundaryWidth(int width) {
    UIComponent::SetFadeEffectBoundaryWidth(width);
    textLayer_->SetFadeEffectBoundaryWidth(width);
    RequestLayout();
}

int UIText::GetFadeEffectBoundaryWidth() const {
    return textLayer_->GetFadeEffectBoundaryWidth();
}

// The font. ---------------------------------------------------------------------------------------

void UIText::SetFont(const Font* font) {
    textLayer_->SetFont(font);
    RequestLayout();
}

const Font* UIText::GetFont() const {
    return textLayer_->GetFont();
}

// Changes the paint of the layer in place, which by itself causes no new layout. UpdatePaint has
// to follow, and the early return spares it when the type stays the same.
void UIText::SetFontFamilyType(uint32_t type) {
    if (type == GetFontFamilyType()) {
        return;
    }
    textLayer_->GetPaintRef().SetFamilyVariant(type);
    UpdatePaint();
}

uint32_t UIText::GetFontFamilyType() const {
    return GetPaint()->GetFamilyVariant();
}

void UIText::SetFontFeatures(const std::u16string& features) {
    textLayer_->GetPaintRef().SetFontFeatureSettings(
        TextUtils::U16ToString(features, TextUtils::U16_CONVERSION_ERROR));
    UpdatePaint();
}

std::u16string UIText::GetFontFeatures() const {
    return TextUtils::StringToU16(GetPaint()->GetFontFeatureSettings());
}

// Stores the settings and hands them to the callback; the paint is not touched here. The result
// only tells whether the settings are not empty, not whether they differ from the last ones.
bool UIText::SetFontVariations(const std::u16string& variations) {
    fontVariations_.Edit().settings = variations;
    const bool hasSettings = !variations.empty();  // now, because the callback may change them
    CheckFontVariationsChanged();
    return hasSettings;
}

// Compares nothing, in spite of its name: each call reports the settings again unless they are
// empty. The callback gets a copy, because it may replace the settings while it still reads its
// argument.
void UIText::CheckFontVariationsChanged() {
    if (!GetFontVariations().empty()) {
        CallIfSet(fontVariations_->callback, std::u16string(GetFontVariations()));
    }
}

// The strategies of the layout. -------------------------------------------------------------------

void UIText::SetJustifyStrategy(JustifyStrategy strategy) {
    // The component has its own copy of the strategy beside that of the layer. This comparison
    // uses the copy, so a strategy set directly on the layer would go unnoticed here.
    if (strategy == justifyStrategy_) {
        return;
    }
    justifyStrategy_ = strategy;
    textLayer_->SetJustifyStrategy(strategy);
    LayoutAndRedraw();
}

void UIText::SetHyphenationStrategy(uint32_t strategy) {
    if (strategy == hyphenationStrategy_) {
        return;
    }
    hyphenationStrategy_ = strategy;
    textLayer_->SetHyphenationStrategy(static_cast<HyphenationStrategy>(strategy));
    LayoutAndRedraw();
}

void UIText::SetLineBreakStrategy(uint32_t strategy) {
    if (strategy == lineBreakStrategy_) {
        return;
    }
    lineBreakStrategy_ = strategy;
    textLayer_->SetLineBreakStrategy(static_cast<LineBreakStrategy>(strategy));
    LayoutAndRedraw();
}

void UIText::SetTextDirectionStrategy(BidiAnalyzer::BidiStrategy strategy) {
    textLayer_->SetBidiStrategy(strategy);
    // Comes after the layer has the new strategy, so that the alignment is resolved for the new
    // direction.
    ResoloveTextAlignment();
    RequestLayout();
}

BidiAnalyzer::BidiStrategy UIText::GetTextDirectionStrategy() const {
    return textLayer_->GetBidiStrategy();
}

void UIText::SetFallbackFontMetricsEnabled(bool enabled) {
    textLayer_->SetFallbackFontMetricsEnabled(enabled);
    LayoutAndRedraw();
}

bool UIText::IsFallbackFontMetricsEnabled() const {
    return textLayer_->IsFallbackFontMetricsEnabled();
}

void UIText::SetPaddingForText(bool included) {
    includeFontPadding_ = included;
    textLayer_->SetFontPaddingStrategy(included ? FontPaddingStrategy::OUTER_LINES
                                                : FontPaddingStrategy::NONE);
    LayoutAndRedraw();
}

// The input type. ---------------------------------------------------------------------------------

bool UIText::ShouldUpdateMultiLineInputType(uint32_t type) {
    // The class is compared as a whole under its mask, so a number type with the multi-line flag
    // does not count.
    return (type & INPUT_CLASS_MASK) == INPUT_CLASS_TEXT && (type & INPUT_FLAG_MULTI_LINE) != 0;
}

void UIText::SetTextInputType(uint32_t type, bool /*unused*/) {
    // Has to be read before textInputType_ is overwritten below.
    const bool wasPassword = IsPasswordTextInputType(textInputType_);
    const bool isPassword = IsPasswordTextInputType(type);
    // Compares with the conversion instead of the last type. So a change between two types that
    // are no passwords keeps a conversion such as UPPER_CASE. Leaving a password type sets NONE
    // and does not bring back the conversion from before it.
    if (isPassword != (conversionType_ == ConversionType::PASSWORD)) {
        SetTextConversion(isPassword ? ConversionType::PASSWORD : ConversionType::NONE);
    }

    // A text type with the multi-line flag allows several lines. A text type without it gets the
    // flag if the text has several lines already.
    textInputType_ = type;
    if (ShouldUpdateMultiLineInputType(type)) {
        // For a password, the conversion was settled above, and switching to several lines must
        // not replace it.
        SetMultipleLine(true, /*updateConversion=*/!isPassword);
    } else {
        UpdateSingleLineForEditor(singleLine_);
    }
    // Show the text again even if its conversion was right already. Callers may rely on the input
    // filters, which run again then.
    if (wasPassword != isPassword) {
        OnTextUpdateInternal();
    }
    // The input method restarts on each call, even with an unchanged type. A text outside a window
    // has no manager.
    if (GetWindowSceneManager() != nullptr) {
        GetWindowSceneManager()->RestartInputMethod();
    }
}

}  // namespace KIVO::QOR
