// Converts between offsets and points of a text component, and measures its lines and selection.
#include <algorithm>
#include <cmath>

#include "base/numbers.h"
#include "qor/component/own_coordinates.h"
#include "qor/editing/editing.h"
#include "qor/label/text_log.h"
#include "qor/label/ui_text.h"
#include "qor/text/paragraph/const_layout.h"
#include "qor/text/ui_text_layer.h"

namespace KIVO::QOR {

namespace {

/// Returns whether the lower end of the cursor is inside `rect`, or on its edge.
bool ContainsCursorFoot(const RectT<int>& rect, const RectT<int>& cursor) {
    return cursor.x >= rect.x && cursor.Right() <= rect.Right() && cursor.Bottom() >= rect.y &&
           cursor.Bottom() <= rect.Bottom();
}

/// Limits the distance of a point from the start of the text. `last` counts from the edge of the
/// component, so the point may still lie beyond the text.
float LimitDistance(float distance, int last) {
    return std::min(std::max(distance, 0.0f), static_cast<float>(last));
}

/// Returns `cursor`, the top of a cursor, moved into the box if the cursor is outside. Points count
/// from the corner of the box. Changes only one coordinate, as a text scrolls on one axis.
Vector2<int> MoveIntoBox(Vector2<int> cursor, int lineHeight, SizeT<int> box) {
    if (cursor.x < 0) {
        return {0, cursor.y};
    }
    if (cursor.x > box.width) {
        return {box.width, cursor.y};
    }
    if (cursor.y < 0) {
        return {cursor.x, lineHeight};  // in the second line in view: the first may be cut off
    }
    const bool isBelowBox = SaturatingAdd(cursor.y, lineHeight) > box.height;
    return {cursor.x, isBelowBox ? SaturatingSubtract(box.height, lineHeight) : cursor.y};
}

}  // namespace

std::shared_ptr<ConstLayout> UIText::GetCurrentLayout() {
    if (layout_ == nullptr || IsHintShowing()) {
        return nullptr;
    }
    if (textLayer_->GetLayoutDirtyFlag() != UITextLayer::LayoutDirty::NOTHING) {
        // If the text was empty when it was measured, it has no width at which to break lines yet.
        const int measured = SaturatingSubtract(GetContentMeasuredWidth(), GetNonTextWidth());
        MakeLayoutFor(measured > 0 ? measured : INT_MAX);
    }
    return layout_;
}

Vector2<int> UIText::GetLayoutOrigin() const {
    return {SaturatingAdd(GetElementLeftWidth(), GetAdditivePaddingLeft()),
            SaturatingAdd(GetElementTopHeight(), GetAdditivePaddingTop(), textTopOffset_)};
}

Vector2<int> UIText::GetScrollShift() const {
    // A right-to-left line that is too wide is drawn further left, so that its start is visible.
    const auto width = static_cast<float>(textLayer_->GetWidth());
    const float shift = layout_ != nullptr ? layout_->GetShiftIn(width) : 0;
    return {SaturatingSubtract(scrollX_, TruncToInt(std::round(shift))), scrollY_};
}

// From offsets to points. ------------------------------------------------------------------------

// In the names of these functions, "Position" is an offset or a point: see the types. Only the
// point of GetCursorCoordsByPosition ignores the scroll offset.

Vector2<int> UIText::GetCursorCoordsByPosition(uint32_t offset) const {
    if (layout_ == nullptr || offset == UINT32_MAX) {
        return {};
    }
    const Vector2<float> point = layout_->GetCursorCoordsByOffset(offset);
    const Vector2<int> origin = GetLayoutOrigin();
    return {SaturatingAdd(TruncToInt(std::round(point.x)), origin.x),
            SaturatingAdd(TruncToInt(std::round(point.y)), origin.y)};
}

Vector2<int> UIText::GetCursorPositionByOffset(uint32_t offset) const {
    const Vector2<int> point = GetCursorCoordsByPosition(offset);
    const Vector2<int> shift = GetScrollShift();
    return {SaturatingSubtract(point.x, shift.x), SaturatingSubtract(point.y, shift.y)};
}

Vector2<int> UIText::GetAbsoluteCursorCoordsByPosition(uint32_t offset) {
    const Vector2<int> point = GetCursorPositionByOffset(offset);
    return LocalPointInWindow(
        *this, {SaturatingAdd(GetContentLeft(), point.x), SaturatingAdd(GetContentTop(), point.y)});
}

RectT<int> UIText::GetCursorRectByOffset(uint32_t offset) {
    const Vector2<int> point = GetCursorPositionByOffset(offset);
    return {SaturatingSubtract(point.x, GetCursorWidth() / 2), point.y, GetCursorWidth(),
            GetLineHeightByOffset(offset)};
}

int UIText::GetCursorPositionOnScreenX() {
    return SaturatingAdd(GetWindowOffset().x,
                         GetAbsoluteCursorCoordsByPosition(GetCursorPosition()).x);
}

int UIText::GetCursorPositionOnScreenY() {
    return SaturatingAdd(GetWindowOffset().y,
                         GetAbsoluteCursorCoordsByPosition(GetCursorPosition()).y);
}

int UIText::GetLineHeightByOffset(uint32_t offset) {
    if (layout_ == nullptr) {
        return 0;
    }
    // A cursor reaches from the rounded top of its line to the last pixel that the line touches. In
    // the last line it ends where the text ends, because the height of the text is rounded up too.
    constexpr float ROUNDING_ERROR = 0.01f;
    const uint32_t line = layout_->GetLineIndexByCharIndex(offset);
    const float top = layout_->GetLineStartY(line);
    const float height = layout_->GetLineHeight(line);
    if (height > 0) {
        lastLineHeight_ = SaturatingSubtract(CeilToInt(top + height - ROUNDING_ERROR),
                                             TruncToInt(std::round(top)));
    }
    return lastLineHeight_;  // that of the last call, if the line has no height
}

// From points to offsets. ------------------------------------------------------------------------

uint32_t UIText::FindCursorPosition(int x, int y) const {
    if (layout_ == nullptr) {
        return 0;
    }
    const Vector2<int> origin = GetLayoutOrigin();
    const uint32_t offset = layout_->GetCursorOffsetByCoords(
        static_cast<float>(SaturatingSubtract(x, GetContentLeft(), origin.x)),
        static_cast<float>(SaturatingSubtract(y, GetContentTop(), origin.y)));
    return std::min(offset, Length());  // the shown text may be longer than the source
}

uint32_t UIText::GetCursorOffsetByCoordinates(Vector2<double> point) const {
    const Vector2<int> shift = GetScrollShift();
    return FindCursorPosition(TruncToInt(point.x + shift.x), TruncToInt(point.y + shift.y));
}

uint32_t UIText::GetCursorOffsetByCoordinates(Vector2<float> point) const {
    return GetCursorOffsetByCoordinates(Vector2<double>(point.x, point.y));
}

uint32_t UIText::GetOffsetByCoordinates(float x, float y) {
    return layout_ != nullptr ? GetCursorOffsetByCoordinates(Vector2<float>(x, y)) : UINT32_MAX;
}

uint32_t UIText::GetNewCursorPositionByDistance(uint32_t offset, Vector2<int> distance) const {
    const Vector2<int> from = GetCursorPositionByOffset(offset);
    return GetCursorOffsetByCoordinates(
        Vector2<double>(SaturatingAdd(from.x, GetContentLeft(), distance.x),
                        SaturatingAdd(from.y, GetContentTop(), distance.y)));
}

float UIText::ConvertToHorizontal(float x) {
    const auto left = static_cast<float>(SaturatingAdd(GetContentLeft(), GetLayoutOrigin().x));
    return LimitDistance(x - left, SaturatingSubtract(GetWidth(), GetCombinedPaddingRight(), 1)) +
           static_cast<float>(GetScrollShift().x);
}

uint32_t UIText::GetLineAtMotionY(float y) const {
    if (layout_ == nullptr) {
        return 0;
    }
    const auto top = static_cast<float>(SaturatingAdd(GetContentTop(), GetLayoutOrigin().y));
    return layout_->GetLineIndexByYPos(
        LimitDistance(y - top, SaturatingSubtract(GetHeight(), GetTextToBottomSpace(), 1)) +
        static_cast<float>(scrollY_));
}

bool UIText::IsClickOnText(Vector2<float> point) {
    if (layout_ == nullptr) {
        return false;
    }
    const uint32_t line = GetLineAtMotionY(point.y);
    const float x = ConvertToHorizontal(point.x);
    const float left = layout_->GetLineLeftX(line, /*extras=*/true);
    return x >= left && x <= left + layout_->GetLineWidth(line, /*indent=*/true, /*trailing=*/true);
}

bool UIText::IsClickInSelection(Vector2<float> point) {
    if (!IsTextSelected()) {
        return false;
    }
    const TextRange range = editing_->selection.GetRange();
    const uint32_t offset = GetCursorOffsetByCoordinates(point);
    if (GetSelectionStart() > GetSelectionEnd()) {
        SetSelectText(range.start, range.end);  // swaps the ends: hosts may rely on it
    }
    return offset >= range.start && offset < range.end;
}

// What is in view. -------------------------------------------------------------------------------

bool UIText::IsCursorFootInView(const RectT<int>& cursor) const {
    RectT<int> visible;
    GetLocalVisibleRect(visible);
    visible.x = SaturatingSubtract(visible.x, GetContentLeft());
    visible.y = SaturatingSubtract(visible.y, GetContentTop());
    RectT<int> box = textLayer_->GetRect();
    box.width = SaturatingAdd(box.width, GetCursorWidth());  // includes a cursor at the right edge

    // If the line is higher than the box, only the part in the box counts.
    RectT<int> cursorInBox = cursor;
    if (cursor.height > box.height) {
        cursorInBox.height = std::min(cursor.height, SaturatingSubtract(box.Bottom(), cursor.y));
    }
    return ContainsCursorFoot(visible, cursorInBox) && ContainsCursorFoot(box, cursorInBox);
}

bool UIText::IsTargetCursorOffsetOutOfRange(uint32_t offset) {
    const Vector2<int> point = GetCursorPositionByOffset(offset);
    return !IsCursorFootInView({point.x, point.y, 0, GetLineHeightByOffset(offset)});
}

bool UIText::IsTargetCursorPositionOutOfRange(uint32_t offset, int shiftX) {
    RectT<int> cursor = GetCursorRectByOffset(offset);
    cursor.x = SaturatingAdd(cursor.x, shiftX);
    return !IsCursorFootInView(cursor);
}

uint32_t UIText::FindNearestCursor(int offset) {
    if (layout_ == nullptr) {
        return offset;
    }
    // 1. Find the point in the text layer to which the cursor has to move.
    const int width = textLayer_->GetWidth();
    const int lineHeight = GetLineHeightByOffset(offset);
    const Vector2<int> cursor = GetCursorPositionByOffset(offset) - GetLayoutOrigin();
    const Vector2<int> point = MoveIntoBox(cursor, lineHeight, {width, textLayer_->GetHeight()});
    if (point == cursor) {
        return offset;  // it is in view already
    }

    // 2. Find the offset there. If its cursor is just outside the view, take the next one inside.
    const Vector2<int> shift = GetScrollShift();
    const uint32_t nearest =
        layout_->GetCursorOffsetByCoords(static_cast<float>(SaturatingAdd(point.x, shift.x)),
                                         static_cast<float>(SaturatingAdd(point.y, shift.y)));
    const int x = SaturatingSubtract(CeilToInt(layout_->GetCursorXPosByOffset(nearest)), shift.x);
    if (x >= 0 && x <= width) {
        return nearest;
    }
    return layout_->GetOffsetByMoveDirection(
        nearest, x < 0 ? CursorMoveDirection::RIGHT : CursorMoveDirection::LEFT);
}

// Rectangles and lines. --------------------------------------------------------------------------

void UIText::GetSelectionRect(RectT<int>& rect) {
    const auto [start, end] = GetOrCreateEditing().selection.GetRange();
    const Vector2<int> from = GetCursorPositionByOffset(start);
    const Vector2<int> to = GetCursorPositionByOffset(end);
    const int lineHeight = GetLineHeightByOffset(end);
    if (start == end || layout_ == nullptr) {
        rect = GetCursorRectByOffset(start);
    } else if (layout_->GetLineIndexByCharIndex(start) == layout_->GetLineIndexByCharIndex(end)) {
        // Within a line, the rectangle reaches from the start to the end.
        const auto [left, right] = std::minmax(from.x, to.x);
        rect = {left, from.y, SaturatingSubtract(right, left), lineHeight};
    } else {
        // Over several lines, the rectangle is as wide as the layer, and only contains what is in
        // view.
        const RectT<int> box = textLayer_->GetRect();
        const int top = std::max(from.y, 0);
        const int bottom = std::min(box.Bottom(), SaturatingAdd(to.y, lineHeight));
        rect = {box.x, top, box.width, std::max(SaturatingSubtract(bottom, top), 0)};
    }
    rect.x = SaturatingAdd(rect.x, GetLocationOnScreen().x, GetContentLeft());
    rect.y = SaturatingAdd(rect.y, GetLocationOnScreen().y, GetContentTop());
}

RectT<int> UIText::GetTextContentRect() const {
    return layout_ != nullptr ? textLayer_->GetRect()
                              : RectT<int>(0, 0, GetContentWidth(), GetContentHeight());
}

RectT<int> UIText::GetActualTextRect() const {
    return {0, 0, GetTextWidth(), GetLayoutHeight()};
}

RectT<int> UIText::GetContentWindowRect() const {
    return {0, 0, GetTextSpaceWidth(), GetTextSpaceHeight()};
}

float UIText::GetLineAscent() const {
    const auto metrics = layout_ != nullptr ? layout_->GetDefaultHeightMetrics() : nullptr;
    return metrics != nullptr ? metrics->ascent : 0;
}

float UIText::GetLineDescent() const {
    const auto metrics = layout_ != nullptr ? layout_->GetDefaultHeightMetrics() : nullptr;
    return metrics != nullptr ? metrics->descent : 0;
}

int UIText::GetBaseLine() const {
    if (layout_ == nullptr) {
        TEXT_ERROR("layout is null.");
        return -1;
    }
    const bool hasBaseline = CeilToInt(layout_->GetLineBaseLine(0)) != 0;
    return hasBaseline ? GetBaseLine(0) : -1;
}

int UIText::GetBaseLine(uint32_t line) const {
    if (layout_ == nullptr) {
        return 0;
    }
    return SaturatingAdd(GetPaddingTop(), textLayer_->GetY(),
                         CeilToInt(layout_->GetLineBaseLine(line)));
}

void UIText::GetBoundingRect(uint32_t line, Rect& bounds) {
    if (layout_ == nullptr) {
        bounds = Rect(0, 0, 0, 0);
        return;
    }
    bounds = layout_->GetLineBounds(line);  // includes the alignment in the layer
    bounds.Move(static_cast<float>(SaturatingAdd(GetPaddingLeft(), textLayer_->GetX())),
                static_cast<float>(SaturatingAdd(GetPaddingTop(), textLayer_->GetY())));
}

}  // namespace KIVO::QOR
