// The style properties of text and text field.
//
// A row that is OnlyWithoutHost is skipped for a component with a host object: that object takes
// the property itself.
#include "platform/font/font.h"
#include "qor/editing/ui_text_field.h"
#include "qor/style/ui_style_properties.h"

namespace KIVO::QOR {

using Colors::RgbColor;
using std::u16string;
using UIStyles::CreateRegularFont;
using UIStyles::UIStyle;
using UIStyles::UIStyleProperties;

namespace {

using enum UIText::BubbleKind;
using enum UIText::ElementSide;

/// True keeps the text conversion, such as UPPER_CASE. False replaces it with SINGLE_LINE.
void SetMultipleLines(UIText& text, bool multiple) {
    text.SetMultipleLine(multiple, /*updateConversion=*/!multiple);
}

void SetExtraSpacing(UIText& text, float extra) {
    text.SetLineSpacing(extra, text.GetLineSpacingMultiplier());
}

void SetSpacingMultiplier(UIText& text, float multiplier) {
    text.SetLineSpacing(text.GetLineSpacingExtra(), multiplier);
}

/// Stores the element. After the last row, ApplyStyle shows all stored elements together.
template <UIText::ElementSide SIDE>
void StoreElement(UIText& text, Element* element) {
    text.SetStyleElement(SIDE, element);
}

/// The setters of the sizes, in the order of BubbleKind.
constexpr std::array SET_BUBBLE_SIZE{&UIText::SetBubbleSize, &UIText::SetLeftBubbleSize,
                                     &UIText::SetRightBubbleSize};

/// If only the width is set, the bubble is square. The height is negative until it is set.
template <UIText::BubbleKind KIND>
void SetBubbleWidth(UIText& text, int width) {
    const int height = text.GetBubbleLook(KIND).height;
    std::invoke(SET_BUBBLE_SIZE[KIND], text, width, height < 0 ? width : height);
}

/// If only the height is set, the bubble is square, as with SetBubbleWidth.
template <UIText::BubbleKind KIND>
void SetBubbleHeight(UIText& text, int height) {
    const int width = text.GetBubbleLook(KIND).width;
    std::invoke(SET_BUBBLE_SIZE[KIND], text, width < 0 ? height : width, height);
}

void SetFontFamily(UIText& text, const u16string& family) {
    text.SetFont(CreateRegularFont(family).get());
}

/// False keeps the text conversion.
void SetAllUppercase(UIText& text, bool uppercase) {
    if (uppercase) {
        text.SetTextConversion(UIText::ConversionType::UPPER_CASE);
    }
}

}  // namespace

template <>
const UIStyleProperties<UIText>::Table UIStyleProperties<UIText>::attrMethodMap_ = {
    Row<u16string>("text", [](UIText& text, const u16string& source) { text.SetText(source); }),
    Row<int>("text_size", &UIText::SetTextSize),
    Row<int>("text_alignment", &UIText::SetTextAlignment),
    Row<bool>("multiple_lines", SetMultipleLines),
    Row<int>("max_text_lines", &UIText::SetMaxLines),
    Row<bool>("auto_font_size",
              [](UIText& text, bool on) { text.SetAutoFontSize(on, /*userSizeFirst=*/false); }),
    Row<int>("auto_font_size_max_size", &UIText::SetAutoFontSizeMaxSize),
    Row<int>("auto_font_size_min_size", &UIText::SetAutoFontSizeMinSize),
    Row<int>("auto_font_size_step", &UIText::SetAutoFontSizeStep),
    Row<bool>("auto_font_wrap_first", &UIText::SetAutoFontWrapFirst),
    Row<bool>("text_cursor_visible", &UIText::SetCursorVisible),
    Row<bool>("scrollable", &UIText::SetScrollable),
    Row<u16string>("hint", &UIText::SetHint),
    Row<double>("additional_line_spacing", SetExtraSpacing),
    Row<double>("line_height_num", SetSpacingMultiplier),
    OnlyWithoutHost(Row<Element*>("element_left", StoreElement<ELEMENT_LEFT>)),
    OnlyWithoutHost(Row<Element*>("element_top", StoreElement<ELEMENT_TOP>)),
    OnlyWithoutHost(Row<Element*>("element_right", StoreElement<ELEMENT_RIGHT>)),
    OnlyWithoutHost(Row<Element*>("element_bottom", StoreElement<ELEMENT_BOTTOM>)),
    OnlyWithoutHost(Row<Element*>("element_start", StoreElement<ELEMENT_START>)),
    OnlyWithoutHost(Row<Element*>("element_end", StoreElement<ELEMENT_END>)),
    OnlyWithoutHost(Row<Element*>("element_cursor_bubble", &UIText::SetTextCursorBubbleElement)),
    OnlyWithoutHost(
        Row<Element*>("element_selection_left_bubble", &UIText::SetSelectionLeftBubbleElement)),
    OnlyWithoutHost(
        Row<Element*>("element_selection_right_bubble", &UIText::SetSelectionRightBubbleElement)),
    Row<int>("element_padding", &UIText::SetAroundElementsPadding),
    Row<int>("bubble_width", SetBubbleWidth<CURSOR_BUBBLE>),
    Row<int>("bubble_height", SetBubbleHeight<CURSOR_BUBBLE>),
    Row<int>("bubble_left_width", SetBubbleWidth<LEFT_BUBBLE>),
    Row<int>("bubble_left_height", SetBubbleHeight<LEFT_BUBBLE>),
    Row<int>("bubble_right_width", SetBubbleWidth<RIGHT_BUBBLE>),
    Row<int>("bubble_right_height", SetBubbleHeight<RIGHT_BUBBLE>),
    Row<RgbColor>("selection_color", &UIText::SetSelectionColor),
    Row<int>("text_input_type", [](UIText& text, int type) { text.SetTextInputType(type); }),
    OnlyWithoutHost(Row<u16string>("text_font", SetFontFamily)),
    Row<int>("ellipsize", &UIText::SetEllipsize),
    Row<u16string>("font_features", &UIText::SetFontFeatures),
    Row<u16string>("font_variations", &UIText::SetFontVariations),
    Row<int>("max_height", &UIText::SetMaxTextHeight),
    Row<int>("max_width", &UIText::SetMaxTextWidth),
    Row<RgbColor>("text_shadow_color", &UIText::SetTextShadowColor),
    Row<double>("text_shadow_offset_x", &UIText::SetTextShadowOffsetX),
    Row<double>("text_shadow_offset_y", &UIText::SetTextShadowOffsetY),
    Row<double>("text_shadow_radius", &UIText::SetTextShadowRadius),
    Row<bool>("text_selectable", &UIText::SetTextSelectable),
    Row<bool>("auto_select_enabled", &UIText::SetAutoSelectEnabled),
    Row<bool>("all_uppercase", SetAllUppercase),
    Row<double>("letter_spacing", &UIText::SetLetterSpacing),
};

void UIText::ApplyStyle(std::shared_ptr<UIStyle> style) {
    UIStyleProperties<UIText>::ApplyAfter<UIComponent>(this, style);
    ApplyStyleElementsFromAttr();
}

template <>
const UIStyleProperties<UITextField>::Table UIStyleProperties<UITextField>::attrMethodMap_ = {
    OnlyWithoutHost(Row<Element*>("basement", &UITextField::SetBasement)),
};

void UITextField::ApplyStyle(std::shared_ptr<UIStyle> style) {
    UIStyleProperties<UITextField>::ApplyAfter<UIText>(this, style);
}

}  // namespace KIVO::QOR
