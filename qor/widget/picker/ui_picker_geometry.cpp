// How large a picker is, and where its rows and decorations stand.
#include <algorithm>

#include "base/call_if_set.h"
#include "base/numbers.h"
#include "qor/label/ui_text.h"
#include "qor/text/label/text_layout.h"
#include "qor/widget/picker/ui_picker.h"
#include "qor/widget/progress/element_slot.h"

namespace KIVO::QOR {
namespace {

constexpr int DEFAULT_ELEMENT_SIZE = 100;
constexpr float UNLIMITED_WIDTH = 2147483648.0f;
/// A picker that is free to choose gives each row a margin of this part of the selected text.
constexpr int MARGIN_DIVISOR = 4;
/// To visit a million values takes seconds. Of more than these, the picker visits the first and the
/// last ones only.
constexpr size_t MOST_VISITED_VALUES = 10'000;
constexpr size_t VISITED_AT_EACH_END = 500;

char16_t FindWidestDigit(const QORPaint& paint, bool rtl) {
    char16_t widest = u'0';
    float width = 0;
    for (char16_t digit = u'0'; digit <= u'9'; ++digit) {
        const float measured = paint.MeasureText(std::u16string(1, digit), rtl);
        if (measured > width) {
            width = measured;
            widest = digit;
        }
    }
    return widest;
}

int MeasureTextHeight(const UIText& row, bool rtl) {
    return TruncToInt(TextLayout(L"Text", *row.GetPaint(), UNLIMITED_WIDTH, rtl, true).GetHeight());
}

uint32_t Exactly(int size) {
    return MeasureSpec::Make(std::clamp<int>(size, 0, MEASURED_SIZE_MASK), MeasureSpec::EXACTLY);
}

}  // namespace

bool UIPicker::HasTooManyValues() const {
    return HasValues() && maxValue_ - minValue_ >= MOST_VISITED_VALUES;
}

template <typename Visitor>
void UIPicker::ForEachValue(const Visitor& visit) const {
    const size_t first = minValue_;
    const size_t count = HasValues() ? maxValue_ - first + 1 : 0;
    const bool skips = HasTooManyValues();
    for (size_t i = 0; i < count; ++i) {
        if (skips && i == VISITED_AT_EACH_END) {
            i = count - VISITED_AT_EACH_END;
        }
        visit(first + i);
    }
}

// The preferred size. -----------------------------------------------------------------------------

int UIPicker::GetPickerWidth() const {
    const QORPaint paint = *SelectedRow().GetPaint();
    const bool rtl = IsLayoutRtl();
    // With this digit for each, the numbers at the ends of the range are as wide as the others.
    const char16_t digit = HasTooManyValues() ? FindWidestDigit(paint, rtl) : u'\0';
    const int gap = compoundElementsPadding_;
    int widest = 0;
    ForEachValue([&](size_t value) {
        std::u16string text = GetScrollSelectorValue(value);
        if (digit != u'\0') {
            std::ranges::replace_if(
                text, [](char16_t each) { return each >= u'0' && each <= u'9'; }, digit);
        }
        int width = TruncToInt(paint.MeasureText(text, rtl));
        for (const auto side :
             {&UIPicker::leftElementFormatter_, &UIPicker::rightElementFormatter_}) {
            if (const Element* element = CallIfSet(this->*side, value)) {
                width =
                    SaturatingAdd(width, GetBoundsExtent(element, DEFAULT_ELEMENT_SIZE).width, gap);
            }
        }
        widest = std::max(widest, width);
    });
    return widest;
}

UIPicker::ContentHeights UIPicker::MeasureContentHeights() const {
    const int selected = MeasureTextHeight(SelectedRow(), IsLayoutRtl());
    int normal = MeasureTextHeight(*rows_.front(), IsLayoutRtl());
    if (leftElementFormatter_ && rightElementFormatter_) {
        ForEachValue([&](size_t value) {
            for (const auto side :
                 {&UIPicker::leftElementFormatter_, &UIPicker::rightElementFormatter_}) {
                if (const Element* element = CallIfSet(this->*side, value)) {
                    normal =
                        std::max(normal, GetBoundsExtent(element, DEFAULT_ELEMENT_SIZE).height);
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
    const float others = static_cast<float>(itemNum_ - 1);
    const float shares = others + marginRatio_;
    const float spare = SaturatingSubtract(height, heights.selected) - others * heights.normal;
    normal_.margin = NearlyEqual(shares, 0) ? 0 : TruncToInt(spare / shares);
    selected_.margin = TruncToInt(marginRatio_ * normal_.margin);
}

void UIPicker::OnMeasureContent(uint32_t widthSpec, uint32_t heightSpec) {
    const bool wrapsWidth = GetLayoutConfig()->width == MATCH_CONTENT;
    const bool wrapsHeight = GetLayoutConfig()->height == MATCH_CONTENT;

    // 1. What the values need. Their widths are dear, and mostly decide nothing.
    const bool widthIsGiven = MeasureSpec::GetMode(widthSpec) == MeasureSpec::EXACTLY ||
                              UILayoutConfig::IsFixedSize(GetLayoutConfig()->width);
    const int wantedWidth = wrapsWidth || !widthIsGiven ? GetPickerWidth() : 0;
    const ContentHeights heights = MeasureContentHeights();
    const int wantedHeight = GetPickerHeight(heights);

    // 2. The picker's size, and the rows' shares of it.
    const int width =
        GetWidthByMeasureSpec(wrapsWidth ? Exactly(wantedWidth) : widthSpec, wantedWidth);
    const int height =
        GetHeightByMeasureSpec(wrapsHeight ? Exactly(wantedHeight) : heightSpec, wantedHeight);
    UpdateItemHeight(height, heights);
    // Elements stand at a row's ends, so there it has to fit its text. Without them it takes the
    // whole width, and does not cut off a glyph that reaches beyond its advance.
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
    int top = SaturatingSubtract(rect.y, SaturatingAdd(normal_.BoxHeight(), scrollOffset_));
    for (size_t i = 0; i < rows_.size(); ++i) {
        const int width = rows_[i]->GetMeasuredWidth();
        const int height = KindOf(i).BoxHeight();
        rows_[i]->Layout({rect.x + SaturatingSubtract(rect.width, width) / 2, top, width, height});
        top = SaturatingAdd(top, height);
    }
    fadeLayer_.SetRect(rect);
    lines_.Place(*this);
    DrawSelectedTextBackground();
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
    const auto rowsAbove = static_cast<int64_t>(GetMiddleSelectorItemIndex()) - 1;
    return SaturatedInt(rowsAbove * normal_.BoxHeight());
}

Vector2<int> UIPicker::GetLinePosition(int lineHeight, bool isTop) const {
    return {0, SaturatingAdd(GetSelectedRowTop(), isTop ? 0 : selected_.BoxHeight(),
                             -(lineHeight / 2))};
}

void UIPicker::DrawSelectedTextBackground() {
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
