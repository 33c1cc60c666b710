#include "qor/editing/text_drag_and_drop.h"

#include <algorithm>
#include <string>
#include <utility>

#include "base/delayed_ref_singleton.h"
#include "base/numbers.h"
#include "qor/component/drag_feedback_provider.h"
#include "qor/component/own_coordinates.h"
#include "qor/component/ui_component_container.h"
#include "qor/editing/length_filter.h"
#include "qor/editing/text_selection.h"
#include "qor/label/ui_text.h"
#include "qorcoreui_adapter/thread/release_on_ui_thread.h"

namespace KIVO::QOR {

namespace {

constexpr size_t MAX_SHOWN_UNITS = 21;
/// The text size of a shadow is larger by this many pixels.
constexpr int SHADOW_GROWTH = 2;

/// The component under the finger. It shows only the start of the dragged text.
struct DragShadow : UIText {
    QOR_TYPE(DragShadow, UIText)

    std::u16string fullText;
};

DragFeedbackProvider& Provider() {
    return *DelayedRefSingleton<DragFeedbackProvider>::GetInstance();
}

/// Replaces each line break by a space, and drops the line breaks at the end.
std::u16string PutOnOneLine(const std::u16string& text) {
    std::u16string line;
    size_t breaks = 0;
    for (size_t i = 0; i < text.size(); ++i) {
        if (text[i] == u'\n' || text[i] == u'\r') {
            const bool endsCrLf = text[i] == u'\n' && i > 0 && text[i - 1] == u'\r';
            breaks += endsCrLf ? 0 : 1;  // "\r\n" is one line break
        } else {
            line.append(std::exchange(breaks, 0), u' ');
            line += text[i];
        }
    }
    return line;
}

/// Returns the finger's position minus `offset`.
Vector2<int> Subtract(Vector2<float> finger, Vector2<int> offset) {
    return {SaturatingSubtract(TruncToInt(finger.x), offset.x),
            SaturatingSubtract(TruncToInt(finger.y), offset.y)};
}

}  // namespace

TextDragAndDrop::TextDragAndDrop(UIText& text, TextSelection& selection)
    : text_(text), selection_(selection) {}

TextDragAndDrop::~TextDragAndDrop() = default;

// Dragging the selection. ------------------------------------------------------------------------

void TextDragAndDrop::Start(Vector2<float> finger) {
    draggedRange_ = selection_.GetRange();
    startPoint_ = finger;
    MakeShadow();
    fingerInShadow_ =
        Subtract(finger, text_.GetAbsoluteCursorCoordsByPosition(draggedRange_->start));
    // The selection may begin far away, and have more lines than the shadow.
    fingerInShadow_ = {std::clamp(fingerInShadow_.x, 0, shadow_->GetMeasuredWidth()),
                       std::clamp(fingerInShadow_.y, 0, shadow_->GetMeasuredHeight())};
    text_.StartDragAndDrop(Provider());
}

void TextDragAndDrop::MakeShadow() {
    auto shadow = std::make_unique<DragShadow>();
    shadow->fullText = selection_.GetText();
    shadow->SetText(std::u16string(LengthFilter::Head(shadow->fullText, MAX_SHOWN_UNITS)));
    ReleaseOnUiThread(std::exchange(shadow_, std::move(shadow)));
    shadow_->SetTextSize(SaturatingAdd(text_.GetTextSize(), SHADOW_GROWTH));
    shadow_->SetTextColor(text_.GetTextColor());
    shadow_->SetTextAlignment(UIText::ALIGN_LAYOUT_RELATIVE | UIText::ALIGN_LEFT |
                              UIText::ALIGN_TOP);
    shadow_->Measure(MeasureSpec::UNSPECIFIED, MeasureSpec::UNSPECIFIED);
    Provider().AddDragShadow(shadow_.get());
}

Vector2<int> TextDragAndDrop::GetCorner(Vector2<float> finger) const {
    return Subtract(finger, fingerInShadow_);
}

void TextDragAndDrop::Follow(Vector2<float> point) {
    const uint32_t offset = text_.FindNearestCursor(text_.GetCursorOffsetByCoordinates(point));
    const bool isInDraggedRange = offset >= draggedRange_->start && offset <= draggedRange_->end;
    SelectInPlace(isInDraggedRange || !text_.IsEditable() ? *draggedRange_
                                                          : TextRange{offset, offset});
}

void TextDragAndDrop::Finish(const LongPressInfo& info) {
    const std::optional<TextRange> dragged = std::exchange(draggedRange_, std::nullopt);
    if (!dragged || !text_.IsFocused()) {
        return;
    }
    if (info.wasCancelled) {
        SelectInPlace(*dragged);
    } else if (!IsUnderFinger(info.globalPoint)) {
        SelectInPlace({dragged->end, dragged->end});  // the copy was dropped elsewhere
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

// Accepting a drop. ------------------------------------------------------------------------------

void TextDragAndDrop::Accept() {
    const UIComponentContainer* root = text_.GetSceneRoot();
    const UIText* shadow =
        root != nullptr ? QorDynamicCast<UIText>(root->GetDragShadow()) : nullptr;
    // Follow selects the dragged range while the copy is over it.
    const bool isOnOwnRange = shadow == shadow_.get() && selection_.IsActive();
    if (shadow == nullptr || isOnOwnRange) {
        return;
    }
    const auto* dragShadow = QorDynamicCast<DragShadow>(shadow);
    const std::u16string fullText =
        dragShadow != nullptr ? dragShadow->fullText : shadow->GetText();
    // A single line would keep the line breaks, but not show them.
    const std::u16string text = text_.IsMultipleLine() ? fullText : PutOnOneLine(fullText);
    if (text_.IsFocused()) {
        // A drag begins in the text with the focus. So the copy comes from this text, and Follow
        // has moved its cursor with the finger.
        text_.Insert(text, UIText::AT_CURSOR);
    } else {
        InsertAtShadow(text, *shadow);
    }
}

void TextDragAndDrop::InsertAtShadow(const std::u16string& text, const UIText& shadow) {
    // The corner of this text, in the same coordinates as the position of the shadow.
    const Vector2<int> textCorner = ScreenToPosition(shadow, text_.GetLocationOnScreen());
    const uint32_t offset = text_.GetCursorOffsetByCoordinates(
        ToLocalPoint(text_, Vector2<double>(SaturatingSubtract(shadow.GetLeft(), textCorner.x),
                                            SaturatingSubtract(shadow.GetTop(), textCorner.y))));
    text_.SetCursorVisible(true);
    text_.Insert(text, offset);
    text_.RequestFocus();
}

}  // namespace KIVO::QOR
