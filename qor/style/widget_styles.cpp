// The style properties of image, badge, pager, scroll view, search bar, drawer and tab list.
//
// A row that is OnlyWithoutHost is skipped for a component with a host object: that object takes
// the property itself.
#include "platform/font/font.h"
#include "qor/style/ui_style_properties.h"
#include "qor/widget/badge/ui_event_badge.h"
#include "qor/widget/drawer/ui_slide_drawer.h"
#include "qor/widget/image/ui_image.h"
#include "qor/widget/pager/ui_page_slider_indicator.h"
#include "qor/widget/scroll/ui_tab_list.h"
#include "qor/widget/search/ui_search_bar.h"

namespace KIVO::QOR {

using Colors::RgbColor;
using std::u16string;
using UIStyles::CreateRegularFont;
using UIStyles::UIStyle;
using UIStyles::UIStyleProperties;

namespace {

using Side = UISlideDrawer::SlideDirection;

// Rows read plain ints from a style, while SetMode takes an enum. This adapter does the cast, and
// shows that a row accepts a free function as well as a member function.
void SetBadgeMode(UIEventBadge& badge, int mode) {
    badge.SetMode(static_cast<UIEventBadge::ModeState>(mode));
}

// The row supplies only a family name, so the font is built here. It is a temporary that ends with
// the statement, which is why the raw pointer may be passed only to a setter that copies.
void SetFontFamily(UIEventBadge& badge, const u16string& family) {
    badge.SetCountFont(CreateRegularFont(family).get());  // copies the font
}

// The side is a template parameter so that each instance keeps the signature of a row setter: a
// drawer and one value. The table uses one instance per side.
template <Side SIDE>
void SetDisplayMode(UISlideDrawer& drawer, int mode) {
    drawer.SetDisplayMode(static_cast<UISlideDrawer::DisplayMode>(mode), SIDE);
}

/// Indicators and tab lists have a look for the selected item, and one for all others.
enum Look { NORMAL, SELECTED };

/// Sets the element of one look, and keeps that of the other.
template <Look LOOK>
void SetItemElement(UIPageSliderIndicator& indicator, Element* element) {
    // The setter takes both elements at once, but a row brings only one. The other is read back
    // from the indicator, so the two rows work alone or together, in either order.
    indicator.SetItemElement(LOOK == NORMAL ? element : indicator.GetNormalElement(),
                             LOOK == SELECTED ? element : indicator.GetSelectedElement());
}

/// Sets the text colour of one look, and keeps that of the other.
template <Look LOOK>
void SetTabColor(UITabList& list, const RgbColor& color) {
    // With red for normal and blue for selected, the first row sets red and the old selected
    // colour, and the second then sets red and blue.
    const RgbColor normal = LOOK == NORMAL ? color : list.GetNormalTabTextColor();
    const RgbColor selected = LOOK == SELECTED ? color : list.GetSelectedTabTextColor();
    list.SetTabTextColors(normal, selected);
}

}  // namespace

// The type given to Row is the one that is read from the style value, without conversion. The
// string is the name that styles use, and it must be unique within its table.
template <>
const UIStyleProperties<UIImage>::Table UIStyleProperties<UIImage>::attrMethodMap_ = {
    Row<int>("clip_direction", &UIImage::SetClipDirection),
    Row<int>("clip_alignment", &UIImage::SetClipAlignment),
    Row<int>("scale_mode", &UIImage::SetScaleMode),
    Row<int>("max_height", &UIImage::SetMaxImageHeight),
    Row<int>("max_width", &UIImage::SetMaxImageWidth),
};

// Applies the rows of UIComponent first and then those of the image. UIImageButton gets the same
// two tables. A null style applies no rows.
void UIImage::ApplyStyle(std::shared_ptr<UIStyle> style) {
    UIStyleProperties<UIImage>::ApplyAfter<UIComponent>(this, style);
}

// With a host object, the count, its maximum and the font are left to the host, while mode, size,
// colour and padding still come from the style.
template <>
const UIStyleProperties<UIEventBadge>::Table UIStyleProperties<UIEventBadge>::attrMethodMap_ = {
    OnlyWithoutHost(Row<int>("count", &UIEventBadge::SetCount)),
    OnlyWithoutHost(Row<int>("max_count", &UIEventBadge::SetMaxCount)),
    Row<int>("mode", SetBadgeMode),
    Row<int>("count_size", &UIEventBadge::SetCountSize),
    Row<RgbColor>("count_color", &UIEventBadge::SetCountColor),
    Row<int>("lr_padding", &UIEventBadge::SetLeftRightPadding),
    OnlyWithoutHost(Row<u16string>("count_font", SetFontFamily)),
};

void UIEventBadge::ApplyStyle(std::shared_ptr<UIStyle> style) {
    UIStyleProperties<UIEventBadge>::ApplyAfter<UIComponent>(this, style);
}

template <>
const UIStyleProperties<UIPageSlider>::Table UIStyleProperties<UIPageSlider>::attrMethodMap_ = {
    Row<int>("page_cache_size", &UIPageSlider::SetOffscreenPageLimit),
    Row<bool>("sliding_enable", &UIPageSlider::SetSlidingEnabled),
    Row<int>("orientation", &UIPageSlider::SetOrientation),
    Row<bool>("rebound_effect", &UIPageSlider::SetReboundEffect),
    Row<int>("page_margin", &UIPageSlider::SetPageMargin),
};

void UIPageSlider::ApplyStyle(std::shared_ptr<UIStyle> style) {
    UIStyleProperties<UIPageSlider>::ApplyAfter<UIComponent>(this, style);
}

// With a host object, only "item_offset" is applied from this table.
template <>
const UIStyleProperties<UIPageSliderIndicator>::Table
    UIStyleProperties<UIPageSliderIndicator>::attrMethodMap_ = {
        OnlyWithoutHost(Row<Element*>("normal_element", SetItemElement<NORMAL>)),
        OnlyWithoutHost(Row<Element*>("selected_element", SetItemElement<SELECTED>)),
        Row<int>("item_offset", &UIPageSliderIndicator::SetItemOffset),
};

void UIPageSliderIndicator::ApplyStyle(std::shared_ptr<UIStyle> style) {
    UIStyleProperties<UIPageSliderIndicator>::ApplyAfter<UIComponent>(this, style);
}

// These rows also reach UINestedScrollView and UITabList, so a change here affects their styles
// too.
template <>
const UIStyleProperties<UIScrollView>::Table UIStyleProperties<UIScrollView>::attrMethodMap_ = {
    Row<bool>("match_viewport", &UIScrollView::SetFillComponentPort),
    Row<bool>("rebound_effect", &UIScrollView::SetReboundEffect),
};

void UIScrollView::ApplyStyle(std::shared_ptr<UIStyle> style) {
    UIStyleProperties<UIScrollView>::ApplyAfter<UIComponent>(this, style);
}

template <>
const UIStyleProperties<UISearchBar>::Table UIStyleProperties<UISearchBar>::attrMethodMap_ = {
    Row<int>("max_width", &UISearchBar::SetMaxWidth),
    Row<int>("text_size", &UISearchBar::SetTextSize),
    Row<u16string>("query_hint", &UISearchBar::SetQueryHint),
    Row<RgbColor>("query_text_color", &UISearchBar::SetTextColor),
    Row<bool>("iconified_by_default", &UISearchBar::SetIconifiedByDefault),
    Row<bool>("search_button_enabled", &UISearchBar::SetSubmitButtonEnabled),
};

// The base is UIDirectionalLayout, so the order is component rows, directional rows, then search
// bar rows.
void UISearchBar::ApplyStyle(std::shared_ptr<UIStyle> style) {
    UIStyleProperties<UISearchBar>::ApplyAfter<UIDirectionalLayout>(this, style);
}

// "open_threshold" is the one row here that reads a double. An int 1 in the style is not converted
// for it, but logged as an error. The four display mode rows differ only in the side they pass.
template <>
const UIStyleProperties<UISlideDrawer>::Table UIStyleProperties<UISlideDrawer>::attrMethodMap_ = {
    Row<int>("startup_direction", &UISlideDrawer::OpenAtStartUp),
    Row<bool>("touch_for_close", &UISlideDrawer::SetTouchForClose),
    Row<bool>("slide_enabled", &UISlideDrawer::SetSlideEnabled),
    Row<double>("open_threshold", &UISlideDrawer::SetOpenThreshold),
    Row<int>("max_slide_distance", &UISlideDrawer::SetMaximumSlideDistance),
    Row<int>("start_display_mode", SetDisplayMode<Side::START>),
    Row<int>("top_display_mode", SetDisplayMode<Side::TOP>),
    Row<int>("end_display_mode", SetDisplayMode<Side::END>),
    Row<int>("bottom_display_mode", SetDisplayMode<Side::BOTTOM>),
};

void UISlideDrawer::ApplyStyle(std::shared_ptr<UIStyle> style) {
    UIStyleProperties<UISlideDrawer>::ApplyAfter<UIComponent>(this, style);
}

template <>
const UIStyleProperties<UITabList>::Table UIStyleProperties<UITabList>::attrMethodMap_ = {
    Row<int>("orientation", &UITabList::SetOrientation),
    Row<RgbColor>("normal_text_color", SetTabColor<NORMAL>),
    Row<RgbColor>("selected_text_color", SetTabColor<SELECTED>),
    Row<int>("text_size", &UITabList::SetTabTextSize),
    Row<int>("text_alignment", &UITabList::SetTabTextAlignment),
    Row<int>("tab_length", &UITabList::SetTabLength),
    Row<int>("tab_margin", &UITabList::SetTabMargin),
    Row<bool>("fixed_mode", &UITabList::SetFixedMode),
    Row<RgbColor>("selected_tab_indicator_color", &UITabList::SetSelectedTabIndicatorColor),
    Row<int>("selected_tab_indicator_height", &UITabList::SetSelectedTabIndicatorHeight),
    Row<int>("tab_indicator_type", &UITabList::SetSelectedTabIndicatorType),
};

// The base must be UIScrollView: with UIComponent instead, tab lists would no longer take
// "match_viewport" and "rebound_effect" from a style.
void UITabList::ApplyStyle(std::shared_ptr<UIStyle> style) {
    UIStyleProperties<UITabList>::ApplyAfter<UIScrollView>(this, style);
}

}  // namespace KIVO::QOR
