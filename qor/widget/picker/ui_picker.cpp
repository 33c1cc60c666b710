// A picker's values, and the rows that show them.
#include "qor/widget/picker/ui_picker.h"

#include <algorithm>
#include <utility>

#include "base/call_if_set.h"
#include "base/logger.h"
#include "base/numbers.h"
#include "base/text_utils.h"
#include "qor/component/part_limit.h"
#include "qor/device/barrierfree_records.h"
#include "qor/label/ui_text.h"
#include "qor/text/util/text_utils.h"
#include "qorcoreui_adapter/thread/release_on_ui_thread.h"

namespace KIVO::QOR {
namespace {

// Keeps one number within a range and shows it with its neighbours in a column of text rows. A new
// value passes through SetValueInternal, which clamps or wraps it, reports the change and then has
// RecalculateValues write new texts into the rows. Changes to the range, the wrapping, the
// formatters or the number of rows end in the same refill. The callbacks run in the middle of this
// work and may call back into the picker, so the state is stored before a callback runs, and a
// refill stops once a nested one has replaced it.
constexpr size_t DEFAULT_ITEM_NUM = 5;
constexpr char16_t NO_VALUE[] = u" ";

}  // namespace

UIPicker::UIPicker() {
    SetClassName("UIPicker");
    fadeElement_.SetShaderType(ShapeElement::LINEAR_GRADIENT);
    fadeElement_.SetGradientOrientation(ShapeElement::TOP_TO_BOTTOM);
    fadeLayer_.SetElement(&fadeElement_, GetComponentState(), GetLayoutDirection());
    AddLayer(fadeLayer_);
    InitSelectorWheelItem(DEFAULT_ITEM_NUM);
    RecalculateValues();

    SetDragMode(DragMode::VERTICAL);
    SetClickable(true);
    UIComponent::SetRotationSensitivity(ROTATION_SENSITIVITY);
    SetRotationDeadZoneEnabled(true);
}

UIPicker::~UIPicker() {
    // The rows belong to `rows_` but are also children of this component, so they are detached
    // before `rows_` destroys them.
    ResetSelectorWheelItem();
}

// Listeners. --------------------------------------------------------------------------------------

void UIPicker::SetOnPlaySoundCallback(std::function<void()> callback) {
    playSoundCallback_ = std::move(callback);
}

void UIPicker::NotifyChange(size_t oldValue, size_t newValue) {
    if (oldValue != newValue) {
        CallIfSet(onValueChanged_, this, oldValue, newValue);
    }
}

void UIPicker::OnScrollStateChange(int state) {
    // The new state is stored before the callback runs, so a state change made inside the callback
    // is compared with the right one. A repeated state is not reported.
    if (std::exchange(wheelState_, state) != state) {
        CallIfSet(onScrollStateChanged_, this, state);
    }
}

// The value and its range. ------------------------------------------------------------------------
//
// Values are signed numbers, although they are passed as size_t.

void UIPicker::SetValue(size_t value) {
    // Setting the present value again does not stop a running turn. Any other value ends the turn
    // first, so that the turn cannot move the wheel away from it.
    if (value != value_) {
        EndTurn();
        SetValueInternal(value);
    }
}

void UIPicker::SetValueInternal(size_t value) {
    if (value == value_) {
        return;
    }
    // In a range of 1 to 12 with the present value 12, setting 13 gives 12 again without wrapping,
    // so nothing is reported. With wrapping it gives 1, and the change from 12 to 1 is reported.
    const size_t old = std::exchange(value_, BringIntoRange(value));
    if (value_ == old) {
        // The new value was clamped or wrapped to the present one: put the rows into their places.
        scroller_.AbortAnimation();
        scrollOffset_ = 0;
    }
    // The listener runs before the rows are refilled. If it sets yet another value, the refill
    // below still shows the right one, because FillRow reads `value_` afresh.
    NotifyChange(old, value_);
    RecalculateValues();
}

void UIPicker::SetRange(size_t minValue, size_t maxValue) {
    if (minValue == minValue_ && maxValue == maxValue_) {
        return;
    }
    minValue_ = minValue;
    maxValue_ = maxValue;
    // An empty range leaves `value_` as it is, since there is nothing to clamp it to.
    if (!HasValues() || IsInRange(value_)) {
        RecalculateValues();
    } else {
        // Clamps even if the wheel wraps: when the range shrinks from 1..31 to 1..30, the value 31
        // becomes 30, not 1.
        SetValueInternal(ClampIntoRange(value_));
    }
}

// Compares as signed numbers: in a range of 0 to 59, -1 passed as size_t gives 0, whereas an
// unsigned comparison would give 59. The range must not be empty, because std::clamp needs a
// minimum that is not above the maximum.
size_t UIPicker::ClampIntoRange(size_t value) const {
    return std::clamp(Signed(value), Signed(minValue_), Signed(maxValue_));
}

size_t UIPicker::BringIntoRange(size_t value) const {
    if (!HasValues()) {
        return value_;
    }
    return GetWrapSelectorWheel() ? GetWrappedSelectorIndex(value) : ClampIntoRange(value);
}

// Refuses to turn wrapping on while the range is too small, and then keeps the present setting.
// Turning it off always works. SetWrapWhenAllowed stores the setting without this check.
bool UIPicker::SetWrapSelectorWheel(bool wrap) {
    if (!wrap || WrappingAllowed()) {
        SetWrapWhenAllowed(wrap);
    }
    return wrapSelectorWheel_;
}

void UIPicker::SetWrapWhenAllowed(bool wrap) {
    if (std::exchange(wrapSelectorWheel_, wrap) != wrap) {
        RecalculateValues();
    }
}

bool UIPicker::WrappingAllowed() const {
    // Needs at least one value more than there are visible rows, so that any `itemNum_` + 1
    // neighbouring rows differ. With 5 visible rows, 0..4 is too small and 0..5 is enough.
    // HasValues comes first, because the unsigned difference of an empty range would be huge.
    return HasValues() && maxValue_ - minValue_ >= itemNum_;
}

size_t UIPicker::GetWrappedSelectorIndex(size_t value) const {
    if (!HasValues()) {
        return value;
    }
    // With 1..12 the count is 12: 13 gives 1 + 12 % 12 = 1, 0 gives 12 - 0 % 12 = 12, and -1 gives
    // 12 - 1 % 12 = 11. The two branches keep each difference from going below zero, where the
    // unsigned remainder would be wrong.
    const size_t count = maxValue_ - minValue_ + 1;
    // Below the minimum, the values go on from the maximum downwards.
    return Signed(value) >= Signed(minValue_) ? minValue_ + (value - minValue_) % count
                                              : maxValue_ - (minValue_ - value - 1) % count;
}

// The rows. ---------------------------------------------------------------------------------------

void UIPicker::SetSelectorWheelItemNum(size_t wanted) {
    const size_t count = std::min<size_t>(wanted, PART_LIMIT);
    // Tests `wanted`, not `count`: -2 passed as size_t is a huge number, which the line above has
    // already cut down to PART_LIMIT.
    if (Signed(wanted) <= 0 || count == itemNum_) {
        return;
    }
    ResetSelectorWheelItem();  // removes the rows
    for (std::unique_ptr<UIText>& row : rows_) {
        ReleaseOnUiThread(std::move(row));  // a callback of the row may be running now
    }
    InitSelectorWheelItem(count);
    RecalculateValues();
}

// Expects the old rows to be detached already, because `generate` overwrites every pointer in
// `rows_`. The new rows have no text until RecalculateValues runs.
void UIPicker::InitSelectorWheelItem(size_t count) {
    itemNum_ = count;
    rows_.resize(count + 2);  // one more above and one below the visible rows
    std::ranges::generate(rows_, [] { return std::make_unique<UIText>(); });
    for (size_t i = 0; i < rows_.size(); ++i) {
        UIText& row = *rows_[i];
        row.SetTextColor(KindOf(i).color);
        row.SetTextSize(static_cast<int>(KindOf(i).textSize));
        row.SetTextAlignment(UIText::ALIGN_HORIZONTAL_CENTER | UIText::ALIGN_VERTICAL_CENTER);
        row.SetMultipleLine(false, /*updateConversion=*/true);  // line breaks become spaces
        row.SetEnabled(permission_.enabled);
        AddComponent(&row);
    }
    UpdateFade();
}

void UIPicker::ResetSelectorWheelItem() {
    for (const std::unique_ptr<UIText>& row : rows_) {
        if (row->GetParent() == this) {
            RemoveComponent(row.get());
        }
    }
}

// The look belongs to a place in the column, not to a value. A turn only changes the texts, so the
// middle row keeps the selected look whatever it shows.
const UIPicker::RowKind& UIPicker::KindOf(size_t row) const {
    return row == GetMiddleSelectorItemIndex() ? selected_ : normal_;
}

template <typename Visitor>
void UIPicker::ForEachNormalRow(const Visitor& visit) {
    for (size_t i = 0; i < rows_.size(); ++i) {
        if (i != GetMiddleSelectorItemIndex()) {
            visit(*rows_[i]);
        }
    }
}

void UIPicker::SetDisplayedValues(const std::vector<std::u16string>& values) {
    displayedValues_ = values;
    RecalculateValues();
}

void UIPicker::SetFormatter(Formatter formatter) {
    formatter_ = std::move(formatter);
    RecalculateValues();
}

void UIPicker::SetElementsFormatter(ElementFormatter left, ElementFormatter right) {
    leftElementFormatter_ = std::move(left);
    rightElementFormatter_ = std::move(right);
    RecalculateValues();
}

void UIPicker::SetCompoundElementsPadding(int padding) {
    compoundElementsPadding_ = padding;
    RecalculateValues();
}

std::u16string UIPicker::GetScrollSelectorValue(size_t value) const {
    // Without wrapping, the rows beyond either end of the range are blank: at value 1 of 1..12,
    // nothing is shown above the selected row.
    if (!IsInRange(value)) {
        return NO_VALUE;
    }
    if (displayedValues_.empty()) {
        return FormatNumber(value);
    }
    // The value itself is the index, not its distance from the minimum: a range of 1..3 shows
    // entries 1 to 3 and skips entry 0. A negative value is a huge index and so gives a blank
    // text.
    return value < displayedValues_.size() ? displayedValues_[value] : NO_VALUE;
}

std::u16string UIPicker::FormatNumber(size_t value) const {
    return formatter_ ? CallIfSet(formatter_, value)
                      : TextUtils::StringToU16(std::to_string(Signed(value)));
}

void UIPicker::RecalculateValues() {
    // Marks all earlier fills as outdated. If a formatter or listener calls this method again, the
    // nested call completes the rows, the fade and the layout request, and the outer call returns
    // without overwriting them with older texts.
    ++fillCount_;
    for (size_t i = 0; i < rows_.size(); ++i) {
        if (!FillRow(i)) {
            return;
        }
    }
    if (leftElementFormatter_ || rightElementFormatter_) {
        UpdateFade();  // raises the fade and the lines above the new elements
    }
    RequestLayout();
}

bool UIPicker::FillRow(size_t index) {
    const uint64_t fill = fillCount_;
    // May pass below zero, which size_t arithmetic handles. With the middle row at index 3 and the
    // value 1, row 0 gets -2. In a wrapping range of 1..12 that becomes 10, so the rows from the
    // top read 10, 11, 12, 1.
    size_t value = value_ - GetMiddleSelectorItemIndex() + index;
    if (GetWrapSelectorWheel()) {
        value = GetWrappedSelectorIndex(value);
    }
    const std::u16string text = GetScrollSelectorValue(value);
    Element* left = IsInRange(value) ? CallIfSet(leftElementFormatter_, value) : nullptr;
    Element* right = IsInRange(value) ? CallIfSet(rightElementFormatter_, value) : nullptr;
    if (fillCount_ != fill) {  // a formatter has called RecalculateValues, which filled all rows
        return false;
    }
    // The row is looked up only after the check above, because a formatter that calls
    // SetSelectorWheelItemNum replaces the rows and may leave fewer of them.
    UIText& row = *rows_[index];
    row.SetText(text);
    row.SetAroundElementsPadding(compoundElementsPadding_);
    row.SetAroundElements(left, /*top=*/nullptr, right, /*bottom=*/nullptr);
    return fillCount_ == fill;  // a listener of the row may have called RecalculateValues too
}

// The look. ---------------------------------------------------------------------------------------

void UIPicker::SetNormalTextSize(uint32_t size) {
    // Stored as well as applied, so that rows created later by InitSelectorWheelItem get the same
    // size. The colours work in the same way.
    normal_.textSize = size;
    ForEachNormalRow([size](UIText& row) { row.SetTextSize(static_cast<int>(size)); });
}

void UIPicker::SetSelectedTextSize(uint32_t size) {
    selected_.textSize = size;
    SelectedRow().SetTextSize(static_cast<int>(size));
}

void UIPicker::SetTextSize(uint32_t normal, uint32_t selected) {
    SetNormalTextSize(normal);
    SetSelectedTextSize(selected);
}

void UIPicker::SetNormalTextColor(const Colors::RgbColor& color) {
    normal_.color = color;
    ForEachNormalRow([&color](UIText& row) { row.SetTextColor(color); });
}

void UIPicker::SetSelectedTextColor(const Colors::RgbColor& color) {
    selected_.color = color;
    SelectedRow().SetTextColor(color);
}

void UIPicker::SetTextColor(const Colors::RgbColor& normal, const Colors::RgbColor& selected) {
    SetNormalTextColor(normal);
    SetSelectedTextColor(selected);
}

void UIPicker::SetNormalTextFont(const Font* font) {
    if (font != nullptr) {
        ForEachNormalRow([font](UIText& row) { row.SetFont(font); });
    }
}

void UIPicker::SetSelectedTextFont(const Font* font) {
    if (font != nullptr) {
        SelectedRow().SetFont(font);
    }
}

const Font* UIPicker::GetNormalTextFont() const {
    // The first row is the extra one above the visible rows, so it is never the selected one.
    return rows_.front()->GetFont();
}

const Font* UIPicker::GetSelectedTextFont() const {
    return SelectedRow().GetFont();
}

void UIPicker::SetSelectedNormalTextMarginRatio(float ratio) {
    if (ratio < 0) {
        LogError("The text margin ratio value must be greater than or equal to 0.0f");
        return;
    }
    if (NearlyEqual(ratio, marginRatio_)) {
        return;
    }
    marginRatio_ = ratio;
    RequestLayout();
    Invalidate();
}

void UIPicker::SetShaderColor(const Colors::RgbColor& color) {
    if (color.AsArgbInt() == shaderColor_.AsArgbInt()) {
        return;
    }
    shaderColor_ = color;
    UpdateFade();
}

void UIPicker::UpdateFade() {
    Colors::RgbColor clear = shaderColor_;
    clear.SetAlpha(0);
    // The colour is full at both edges and transparent in the middle, so the rows fade with their
    // distance from the selected one. `clear` keeps the colour and drops only its alpha, which
    // prevents a tint between the stops.
    fadeElement_.SetColors({shaderColor_, clear, shaderColor_});
    RemoveLayer(fadeLayer_);  // and add it again, above the rows
    AddLayer(fadeLayer_);
    lines_.Raise();
}

void UIPicker::SetSelectedTextBackground(Element* element) {
    if (element == nullptr) {
        if (selectedBackgroundLayer_ != nullptr) {
            // The layer has to leave the component before `reset` destroys it.
            RemoveLayer(*selectedBackgroundLayer_);
            selectedBackgroundLayer_.reset();
        }
        return;
    }
    if (selectedBackgroundLayer_ == nullptr) {
        selectedBackgroundLayer_ = std::make_unique<UIElementLayer>();
        // Position 0 puts the background beneath the other layers. A later element reuses this
        // layer and so keeps its position.
        InsertLayer(*selectedBackgroundLayer_, 0);
    }
    RequestLayout();
    selectedBackgroundLayer_->SetElement(element, GetComponentState(), GetLayoutDirection());
}

Element* UIPicker::GetSelectedTextBackground() const {
    return selectedBackgroundLayer_ != nullptr ? selectedBackgroundLayer_->GetElement() : nullptr;
}

void UIPicker::SetDisplayedLinesElements(Element* top, Element* bottom) {
    lines_.SetElements(top, bottom);
    lines_.Place(*this);
}

// Accessibility. ----------------------------------------------------------------------------------

void UIPicker::InitBarrierfreeEventImpl(BarrierfreeEvent& event) {
    UIComponent::InitBarrierfreeEventImpl(event);
    // This sum can differ from GetStepDistance, but accessibility services may rely on the sum.
    const double pitch = SaturatingAdd(normal_.margin, selected_.contentHeight);
    event.className = GetClassName();
    event.scrollable = true;
    // With a pitch of 40 and a range of 1..12, the value 3 is reported as 80 of at most 440.
    // Subtracting the minimum first makes the scale begin at 0 for ranges with a negative minimum
    // too.
    event.scrollY = TruncToInt(pitch * Signed(value_ - minValue_));
    event.maxScrollY = TruncToInt(pitch * Signed(maxValue_ - minValue_));
}

void UIPicker::InitBarrierfreeNodeInfoImpl(BarrierfreeNodeInfo& info) {
    UIDirectionalLayout::InitBarrierfreeNodeInfoImpl(info);
    info.scrollable = true;
    info.childIds.clear();  // the service sees the picker as one component, without its rows
    if (!IsAtEnd(/*upper=*/true)) {
        info.actions.push_back(BarrierfreeAction::SCROLL_FORWARD);
    }
    if (!IsAtEnd(/*upper=*/false)) {
        info.actions.push_back(BarrierfreeAction::SCROLL_BACKWARD);
    }
    // The selected text stands in for the removed rows. It is built anew from `value_`, so this
    // can call the number formatter.
    info.text = TextUtils::U16ToWstring(GetScrollSelectorValue(value_));
}

}  // namespace KIVO::QOR
