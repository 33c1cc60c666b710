#include "qor/editing/text_drag_and_drop.h"

#include <algorithm>
#include <string>
#include <utility>

#include "base/delayed_ref_singleton.h"
#include "base/numbers.h"
#include "qor/component/drag_feedback_provider.h"
#include "qor/component/own_coordinates.h"
#include "qor/component/ui_component_container.h"
#include "qor/component/ui_floating_layout_config.h"
#include "qor/editing/length_filter.h"
#include "qor/editing/text_selection.h"
#include "qor/label/ui_text.h"
#include "qorcoreui_adapter/thread/release_on_ui_thread.h"

namespace KIVO::QOR {

namespace {

constexpr size_t MAX_SHOWN_UNITS = 21;
/// By so many pixels the letters of a shadow are larger.
constexpr int SHADOW_GROWTH = 2;

/// The copy under the finger, which shows only how the carried text begins.
struct CarriedText : UIText {
    QOR_TYPE(CarriedText, UIText)

    std::u16string whole;
};

DragFeedbackProvider& Provider() {
    return *DelayedRefSingleton<DragFeedbackProvider>::GetInstance();
}

/// With a space for each line break, and without those at its end.
std::u16string PutOnOneLine(const std::u16string& text) {
    std::u16string line;
    size_t breaks = 0;
    for (size_t i = 0; i < text.size(); ++i) {
        if (text[i] == u'\n' || text[i] == u'\r') {
            breaks += text[i] == u'\n' && i > 0 && text[i - 1] == u'\r' ? 0 : 1;
        } else {
            line.append(std::exchange(breaks, 0), u' ');
            line += text[i];
        }
    }
    return line;
}

/// Where the corner of something is that the finger holds at `grip`.
Vector2<int> CornerOf(Vector2<float> finger, Vector2<int> grip) {
    return {SaturatingSubtract(TruncToInt(finger.x), grip.x),
            SaturatingSubtract(TruncToInt(finger.y), grip.y)};
}

}  // namespace

TextDragAndDrop::TextDragAndDrop(UIText& text, TextSelection& selection)
    : text_(text), selection_(selection) {}

TextDragAndDrop::~TextDragAndDrop() = default;

// Out of the text. -------------------------------------------------------------------------------

void TextDragAndDrop::Start(Vector2<float> finger) {
    carried_ = selection_.GetRange();
    start_ = finger;
    MakeShadow();
    grip_ = CornerOf(finger, text_.GetAbsoluteCursorCoordsByPosition(carried_->start));
    // The selection may begin far away, and have more lines than the copy.
    grip_ = {std::clamp(grip_.x, 0, shadow_->GetMeasuredWidth()),
             std::clamp(grip_.y, 0, shadow_->GetMeasuredHeight())};
    text_.StartDragAndDrop(Provider());
}

void TextDragAndDrop::MakeShadow() {
    auto shadow = std::make_unique<CarriedText>();
    shadow->whole = selection_.GetText();
    shadow->SetText(std::u16string(LengthFilter::Head(shadow->whole, MAX_SHOWN_UNITS)));
    ReleaseOnUiThread(std::exchange(shadow_, std::move(shadow)));
    shadow_->SetTextSize(SaturatingAdd(text_.GetTextSize(), SHADOW_GROWTH));
    shadow_->SetTextColor(text_.GetTextColor());
    shadow_->SetTextAlignment(UIText::ALIGN_LAYOUT_RELATIVE | UIText::ALIGN_LEFT |
                              UIText::ALIGN_TOP);
    shadow_->Measure(MeasureSpec::UNSPECIFIED, MeasureSpec::UNSPECIFIED);
    Provider().AddDragShadow(shadow_.get());
}

Vector2<int> TextDragAndDrop::GetCorner(Vector2<float> finger) const {
    return CornerOf(finger, grip_);
}

void TextDragAndDrop::Follow(Vector2<float> point) {
    const uint32_t offset = text_.FindNearestCursor(text_.GetCursorOffsetByCoordinates(point));
    const bool within = offset >= carried_->start && offset <= carried_->end;
    SelectInPlace(within || !text_.IsEditable() ? *carried_ : TextRange{offset, offset});
}

void TextDragAndDrop::Finish(const LongPressInfo& info) {
    const std::optional<TextRange> carried = std::exchange(carried_, std::nullopt);
    if (!carried || !text_.IsFocused()) {
        return;
    }
    if (info.takenAway) {
        SelectInPlace(*carried);
    } else if (!IsUnderFinger(info.globalPoint)) {
        SelectInPlace({carried->end, carried->end});
    }
}

void TextDragAndDrop::SelectInPlace(TextRange range) {
    if (range == selection_.GetRange()) {
        return;
    }
    const Vector2<int> scroll(text_.GetScrollX(), text_.GetScrollY());
    text_.SetSelectText(range.start, range.end);
    text_.ScrollTo(scroll.x, scroll.y);
}

void TextDragAndDrop::ReleaseShadow() {
    ReleaseOnUiThread(std::move(shadow_));
}

bool TextDragAndDrop::IsUnderFinger(Vector2<float> finger) const {
    UIComponentContainer* root = text_.GetSceneRoot();
    if (root == nullptr) {
        return false;
    }
    return root->FindZOrderedComponentByPoint(TruncToInt(finger.x), TruncToInt(finger.y)) == &text_;
}

// Into it. ---------------------------------------------------------------------------------------

void TextDragAndDrop::Accept() {
    const UIComponentContainer* root = text_.GetSceneRoot();
    const UIText* shadow =
        root != nullptr ? QorDynamicCast<UIText>(root->GetDragShadow()) : nullptr;
    if (shadow == nullptr || (shadow == shadow_.get() && selection_.IsActive())) {
        return;
    }
    const auto* carried = QorDynamicCast<CarriedText>(shadow);
    const std::u16string whole = carried != nullptr ? carried->whole : shadow->GetText();
    // As a paste does: nobody would see the breaks.
    const std::u16string text = text_.IsMultipleLine() ? whole : PutOnOneLine(whole);
    if (text_.IsFocused()) {
        text_.Insert(text, UIText::AT_CURSOR);
        return;
    }

    const Vector2<int> corner = FromScreen(*shadow, text_.GetLocationOnScreen());
    const uint32_t offset = text_.GetCursorOffsetByCoordinates(
        ToLocalPoint(text_, Vector2<double>(SaturatingSubtract(shadow->GetLeft(), corner.x),
                                            SaturatingSubtract(shadow->GetTop(), corner.y))));
    text_.SetCursorVisible(true);
    text_.Insert(text, offset);
    text_.RequestFocus();
}

}  // namespace KIVO::QOR
