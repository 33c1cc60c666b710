// The size of a picker, and the positions of its rows, its fade, its lines and the selected row's
// background.
#include <algorithm>

#include "base/call_if_set.h"
#include "base/numbers.h"
#include "qor/label/ui_text.h"
#include "qor/text/label/text_layout.h"
#include "qor/widget/picker/ui_picker.h"
#include "qor/widget/progress/element_slot.h"

namespace KIVO::QOR {
namespace {

constexpr int DEFAULT_ELEMENT_SIZE = 100;  // for an element without bounds
constexpr float UNLIMITED_WIDTH = 2147483648.0f;
/// At the preferred height of a picker, the margin of a row is the height of the selected row's
/// text, divided by this.
constexpr int MARGIN_DIVISOR = 4;

int MeasureTextHeight(const UIText& row, bool rtl) {
    return TruncToInt(
        TextLayout(L"Text", *row.GetPaint(), UNLIMITED_WIDTH, rtl, /*includeFontPadding=*/true)
            .GetHeight());
}

/// Calls `visit` for a few numbers from `first` to `last`, among them the widest. If 8 is the
/// widest digit, 28 stands for 20 to 29, and 388 for 300 to 399.
template <typename Visitor>
void ForEachWideNumber(uint64_t first, uint64_t last, unsigned widestDigit, const Visitor& visit) {
    while (first <= last) {
        // Find the longest run like 300 to 399 that begins at `first`. None begins at 0, because 0
        // to 99 do not all have the same number of digits.
        uint64_t length = 1;
        uint64_t ones = 0;  // 11 for 300 to 399
        while (first != 0 && first % (length * 10) == 0 && (last - first + 1) / 10 >= length) {
            length *= 10;
            ones = ones * 10 + 1;
        }
        visit(first + ones * widestDigit);
        first += length;
    }
}

uint32_t Exactly(int size) {
    return MeasureSpec::Make(std::clamp<int>(size, 0, MEASURED_SIZE_MASK), MeasureSpec::EXACTLY);
}

}  // namespace

template <typename Visitor>
void UIPicker::ForEachValue(const Visitor& visit) const {
    const size_t first = minValue_;
    const size_t count = HasValues() ? maxValue_ - first + 1 : 0;
    for (size_t i = 0; i < count; ++i) {
        visit(first + i);
    }
}

// The preferred size. -----------------------------------------------------------------------------

int UIPicker::GetPickerWidth() const {
    if (displayedValues_.empty() && !formatter_ && !leftElementFormatter_ &&
        !rightElementFormatter_) {
        return GetWidestNumberWidth();
    }
    const QORPaint paint = *SelectedRow().GetPaint();
    const bool rtl = IsLayoutRtl();
    const int gap = compoundElementsPadding_;
    int widest = 0;
    ForEachValue([&](size_t value) {
        int width = TruncToInt(paint.MeasureText(GetScrollSelectorValue(value), rtl));
        for (const auto side :
             {&UIPicker::leftElementFormatter_, &UIPicker::rightElementFormatter_}) {
            if (const Element* element = CallIfSet(this->*side, value)) {
                width =
                    SaturatingAdd(width, GetBoundsEnd(element, DEFAULT_ELEMENT_SIZE).width, gap);
            }
        }
        widest = std::max(widest, width);
    });
    return widest;
}

int UIPicker::GetWidestNumberWidth() const {
    if (!HasValues()) {
        return 0;
    }
    const QORPaint paint = *SelectedRow().GetPaint();
    const auto measure = [&](size_t value) {
        return paint.MeasureText(FormatNumber(value), IsLayoutRtl());
    };
    unsigned widestDigit = 0;
    for (unsigned digit = 1; digit < 10; ++digit) {
        widestDigit = measure(digit) > measure(widestDigit) ? digit : widestDigit;
    }
    const int64_t first = Signed(minValue_);
    const int64_t last = Signed(maxValue_);
    float widest = 0;
    if (first < 0) {  // the negative numbers, from the one nearest to 0 on
        ForEachWideNumber(last < 0 ? -last : 1, -first, widestDigit,
                          [&](size_t number) { widest = std::max(widest, measure(-number)); });
    }
    if (last >= 0) {
        ForEachWideNumber(std::max<int64_t>(first, 0), last, widestDigit,
                          [&](size_t number) { widest = std::max(widest, measure(number)); });
    }
    return TruncToInt(widest);
}

UIPicker::ContentHeights UIPicker::MeasureContentHeights() const {
    const int selected = MeasureTextHeight(SelectedRow(), IsLayoutRtl());
    int normal = MeasureTextHeight(*rows_.front(), IsLayoutRtl());
    // Elements on only one side do not count: the layouts of applications may rely on that.
    if (leftElementFormatter_ && rightElementFormatter_) {
        ForEachValue([&](size_t value) {
            for (const auto side :
                 {&UIPicker::leftElementFormatter_, &UIPicker::rightElementFormatter_}) {
                if (const Element* element = CallIfSet(this->*side, value)) {
                    normal = std::max(normal, GetBoundsEnd(element, DEFAULT_ELEMENT_SIZE).height);
                }
            }
        });
    }
    return {std::max(selected, normal), normal};
}

int UIPicker::GetPickerHeight() const {
    return GetPickerHeight(MeasureContentHeights());
}

int UIPicker::GetPickerHeight(const ContentHeights& heights) const {
    const float others = static_cast<float>(itemNum_ - 1);
    // Add the margins of all rows, where the selected row counts as marginRatio_ normal ones, and
    // the heights of their contents.
    return TruncToInt((others + marginRatio_) * (heights.selected / MARGIN_DIVISOR) +
                      others * heights.normal + heights.selected);
}

// Measuring. --------------------------------------------------------------------------------------

void UIPicker::UpdateItemHeight(int height) {
    UpdateItemHeight(height, MeasureContentHeights());
}

void UIPicker::UpdateItemHeight(int height, const ContentHeights& heights) {
    selected_.contentHeight = heights.selected;
    normal_.contentHeight = heights.normal;
    // The margins share the height that the contents leave.
    const float others = static_cast<float>(itemNum_ - 1);
    const float normalMargins = others + marginRatio_;
    const float spare = SaturatingSubtract(height, heights.selected) - others * heights.normal;
    normal_.margin = NearlyEqual(normalMargins, 0) ? 0 : TruncToInt(spare / normalMargins);
    selected_.margin = TruncToInt(marginRatio_ * normal_.margin);
}

void UIPicker::OnMeasureContent(uint32_t widthSpec, uint32_t heightSpec) {
    const bool wrapsWidth = GetLayoutConfig()->width == MATCH_CONTENT;
    const bool wrapsHeight = GetLayoutConfig()->height == MATCH_CONTENT;

    // 1. Find the preferred size. The widths of all values take long to measure, and are not needed
    // if the width is given.
    const bool widthIsGiven = MeasureSpec::GetMode(widthSpec) == MeasureSpec::EXACTLY ||
                              UILayoutConfig::IsFixedSize(GetLayoutConfig()->width);
    const int preferredWidth = wrapsWidth || !widthIsGiven ? GetPickerWidth() : 0;
    const ContentHeights heights = MeasureContentHeights();
    const int preferredHeight = GetPickerHeight(heights);

    // 2. Choose the size of the picker, and divide it among the rows.
    const int width =
        GetWidthByMeasureSpec(wrapsWidth ? Exactly(preferredWidth) : widthSpec, preferredWidth);
    const int height = GetHeightByMeasureSpec(wrapsHeight ? Exactly(preferredHeight) : heightSpec,
                                              preferredHeight);
    UpdateItemHeight(height, heights);
    // Elements are placed at the ends of a row, so a row with elements is only as wide as it needs.
    // Other rows have the whole width: they do not cut off a glyph that is wider than its advance.
    const uint32_t rowWidth = leftElementFormatter_ || rightElementFormatter_
                                  ? MeasureSpec::Make(width, MeasureSpec::AT_MOST)
                                  : Exactly(width);
    for (size_t i = 0; i < rows_.size(); ++i) {
        rows_[i]->Measure(rowWidth, Exactly(KindOf(i).contentHeight));
    }
    SetContentMeasuredDimension(width, height);
}

// Layout. -----------------------------------------------------------------------------------------

void UIPicker::OnLayout(const RectT<int>& rect) {
    UIComponent::OnLayout(rect);
    // The parent may give the picker another height than it has measured.
    UpdateItemHeight(rect.height, {selected_.contentHeight, normal_.contentHeight});
    // The first row lies above the visible ones.
    int top = SaturatingSubtract(rect.y, SaturatingAdd(normal_.BoxHeight(), scrollOffset_));
    for (size_t i = 0; i < rows_.size(); ++i) {
        const int width = rows_[i]->GetMeasuredWidth();
        const int height = KindOf(i).BoxHeight();
        rows_[i]->Layout({rect.x + SaturatingSubtract(rect.width, width) / 2, top, width, height});
        top = SaturatingAdd(top, height);
    }
    fadeLayer_.SetRect(rect);
    lines_.Place(*this);
    PlaceSelectedTextBackground();
}

void UIPicker::OnWidthChanged(int width) {
    fadeLayer_.SetWidth(std::max(SaturatingSubtract(width, GetHPadding()), 0));
    UIDirectionalLayout::OnWidthChanged(width);
}

void UIPicker::OnHeightChanged(int height) {
    fadeLayer_.SetHeight(std::max(SaturatingSubtract(height, GetVPadding()), 0));
    UIDirectionalLayout::OnHeightChanged(height);
}

int UIPicker::GetSelectedRowTop() const {
    // The row at index 0 lies above the picker.
    const auto rowsAbove = static_cast<int64_t>(GetMiddleSelectorItemIndex()) - 1;
    return SaturatedInt(rowsAbove * normal_.BoxHeight());
}

Vector2<int> UIPicker::GetLinePosition(int lineHeight, bool isTop) const {
    return {0, SaturatingAdd(GetSelectedRowTop(), isTop ? 0 : selected_.BoxHeight(),
                             -(lineHeight / 2))};
}

void UIPicker::PlaceSelectedTextBackground() {
    const Element* element = GetSelectedTextBackground();
    if (element == nullptr) {
        return;
    }
    const int width = GetBoundsSize(element, GetContentWidth()).width;
    const int height = GetBoundsSize(element, selected_.BoxHeight()).height;
    selectedBackgroundLayer_->SetRect(
        {SaturatingSubtract(GetContentWidth(), width) / 2,
         SaturatingAdd(GetSelectedRowTop(), SaturatingSubtract(selected_.BoxHeight(), height) / 2),
         width, height});
}

}  // namespace KIVO::QOR
