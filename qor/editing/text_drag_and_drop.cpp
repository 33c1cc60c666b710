#include "qor/editing/text_drag_and_drop.h"

#include <utility>

#include "base/delayed_ref_singleton.h"
#include "base/numbers.h"
#include "qor/component/drag_feedback_provider.h"
#include "qor/component/ui_component_container.h"
#include "qor/component/ui_floating_layout_config.h"
#include "qor/editing/length_filter.h"
#include "qor/editing/text_selection.h"
#include "qor/label/ui_text.h"
#include "qorcoreui_adapter/thread/release_on_ui_thread.h"

namespace KIVO::QOR {

namespace {

constexpr size_t MAX_DRAGGED_UNITS = 21;
/// By so many pixels the letters of a shadow are larger.
constexpr int SHADOW_GROWTH = 2;

DragFeedbackProvider& Provider() {
    return *DelayedRefSingleton<DragFeedbackProvider>::GetInstance();
}

/// Where the corner of something is that the finger holds at `grip`.
Vector2<int> CornerOf(Vector2<float> finger, Vector2<int> grip) {
    return {RestOf(TruncToInt(finger.x), grip.x), RestOf(TruncToInt(finger.y), grip.y)};
}

}  // namespace

TextDragAndDrop::TextDragAndDrop(UIText& text, TextSelection& selection)
    : text_(text), selection_(selection) {}

TextDragAndDrop::~TextDragAndDrop() = default;

// Out of the text. -------------------------------------------------------------------------------

void TextDragAndDrop::Start(Vector2<float> finger) {
    dragging_ = true;
    start_ = finger;
    grip_ = CornerOf(finger, text_.GetAbsoluteCursorCoordsByPosition(selection_.GetRange().start));
    MakeShadow();
    text_.StartDragAndDrop(Provider());
}

void TextDragAndDrop::MakeShadow() {
    ReleaseOnUiThread(std::exchange(shadow_, std::make_unique<UIText>()));
    shadow_->SetText(std::u16string(LengthFilter::Head(selection_.GetText(), MAX_DRAGGED_UNITS)));
    shadow_->SetTextSize(SumOf(text_.GetTextSize(), SHADOW_GROWTH));
    shadow_->SetTextColor(text_.GetTextColor());
    shadow_->SetTextAlignment(UIText::ALIGN_LAYOUT_RELATIVE | UIText::ALIGN_LEFT |
                              UIText::ALIGN_TOP);
    Provider().AddDragShadow(shadow_.get());
}

Vector2<int> TextDragAndDrop::GetCorner(Vector2<float> finger) const {
    return CornerOf(finger, grip_);
}

void TextDragAndDrop::Finish(const LongPressInfo& info) {
    if (std::exchange(dragging_, false) && !info.takenAway && !IsUnderFinger(info.globalPoint)) {
        text_.SetSelectText(0, 0);
    }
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
    if (text_.IsFocused()) {
        text_.Insert(shadow->GetText(), UIText::AT_CURSOR);
        return;
    }

    const Vector2<int> corner = FromScreen(*shadow, text_.GetLocationOnScreen());
    const uint32_t offset = text_.GetCursorOffsetByCoordinates(
        Vector2<double>(RestOf(shadow->GetLeft(), corner.x), RestOf(shadow->GetTop(), corner.y)));
    text_.SetCursorVisible(true);
    text_.Insert(shadow->GetText(), offset);
    text_.RequestFocus();
}

}  // namespace KIVO::QOR
