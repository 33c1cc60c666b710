#include "qor/text/selection.h"

#include <algorithm>

#include "base/call_if_set.h"
#include "qor/text/paragraph/const_layout.h"

namespace KIVO::QOR {
namespace {

using Direction = CursorMoveDirection;

uint32_t GetLineAt(const ConstLayout& layout, int offset) {
    return layout.GetLineIndexByCharIndex(static_cast<uint32_t>(offset));
}

float GetCursorX(const ConstLayout& layout, int offset) {
    return layout.GetCursorXPosByOffset(static_cast<uint32_t>(offset));
}

int GetNextOffset(const ConstLayout& layout, int offset, Direction direction) {
    return static_cast<int>(
        layout.GetOffsetByMoveDirection(static_cast<uint32_t>(offset), direction));
}

/// Returns whether the line starts on this side.
bool IsStartSide(const ConstLayout& layout, uint32_t line, Direction side) {
    return layout.IsLineMainDirectionRTL(line) == (side == Direction::RIGHT);
}

}  // namespace

void Selection::SetSelectionCallback(const std::function<void()>& callback) {
    if (callback) {
        callback_ = callback;
    }
}

// Setting. ---------------------------------------------------------------------------------------

void Selection::SetSelection(int start, int end, const Colors::RgbColor& color, int columnOffset) {
    start_ = start;
    end_ = end;
    color_ = color;
    columnOffset_ = columnOffset;
    CallIfSet(callback_);
}

void Selection::SetSelection(int start, uint32_t end) {
    SetSelection(start, end, color_);
}

void Selection::SetSelection(int start, uint32_t end, const Colors::RgbColor& color) {
    SetSelection(start, static_cast<int>(end), color, NONE);
}

void Selection::SetSelection(int cursor, const Colors::RgbColor& color) {
    SetSelection(cursor, cursor, color, NONE);
}

void Selection::SelectAll(uint32_t length, const Colors::RgbColor& color) {
    SetSelection(0, length, color);
}

void Selection::ExtendSelection(int end, int columnOffset) {
    // Extending never begins to remember a column: callers may rely on it.
    SetSelection(start_, end, color_, columnOffset_ != NONE ? columnOffset : NONE);
}

void Selection::ClearSelection() {
    start_ = NONE;
    end_ = NONE;
    color_ = Colors::RgbPalette::Blue();
}

void Selection::GoTo(int offset, Mode mode, int columnOffset) {
    if (mode == Mode::EXTEND) {
        ExtendSelection(offset, columnOffset);
    } else {
        SetSelection(offset, offset, color_, columnOffset);
    }
}

// Up and down. -----------------------------------------------------------------------------------

bool Selection::MoveUp(const LayoutPointer& layout) {
    return GoVertically(layout.get(), Direction::UP, /*textEdge=*/0, Mode::MOVE);
}

bool Selection::MoveDown(const LayoutPointer& layout, uint32_t textLength) {
    return GoVertically(layout.get(), Direction::DOWN, static_cast<int>(textLength), Mode::MOVE);
}

bool Selection::ExtendUp(const LayoutPointer& layout) {
    return GoVertically(layout.get(), Direction::UP, /*textEdge=*/0, Mode::EXTEND);
}

bool Selection::ExtendDown(const LayoutPointer& layout, uint32_t textLength) {
    return GoVertically(layout.get(), Direction::DOWN, static_cast<int>(textLength), Mode::EXTEND);
}

bool Selection::GoVertically(const ConstLayout* layout, Direction direction, int textEdge,
                             Mode mode) {
    if (layout == nullptr) {
        return false;
    }
    // 1. Up from the first line, go to the start of the text. Down from the last, go to its end.
    const bool up = direction == Direction::UP;
    const uint32_t line = GetLineAt(*layout, end_);
    if (up ? line == 0 : line + 1 >= layout->GetLineCount()) {
        if (end_ == textEdge) {
            return false;
        }
        GoTo(textEdge, mode);
        return true;
    }

    // 2. From any other line, go to the line above or below. If that line has the other direction,
    // go to its start.
    const uint32_t next = up ? line - 1 : line + 1;
    if (layout->IsLineMainDirectionRTL(line) != layout->IsLineMainDirectionRTL(next)) {
        GoTo(static_cast<int>(layout->GetLineFirstCharIndex(next)), mode);
    } else if (columnOffset_ == NONE) {
        // The next move goes to the present column, except after extending.
        GoTo(GetNextOffset(*layout, end_, direction), mode, /*columnOffset=*/end_);
    } else {
        // Go to the column that the last move has stored. It serves only this move.
        GoTo(static_cast<int>(
                 layout->GetCursorOffsetByXPos(next, GetCursorX(*layout, columnOffset_))),
             mode);
    }
    return true;
}

// Left and right. --------------------------------------------------------------------------------

bool Selection::MoveLeft(const LayoutPointer& layout) {
    return GoSideways(layout.get(), Direction::LEFT, Mode::MOVE);
}

bool Selection::MoveRight(const LayoutPointer& layout) {
    return GoSideways(layout.get(), Direction::RIGHT, Mode::MOVE);
}

bool Selection::ExtendLeft(const LayoutPointer& layout) {
    return GoSideways(layout.get(), Direction::LEFT, Mode::EXTEND);
}

bool Selection::ExtendRight(const LayoutPointer& layout) {
    return GoSideways(layout.get(), Direction::RIGHT, Mode::EXTEND);
}

bool Selection::GoSideways(const ConstLayout* layout, Direction direction, Mode mode) {
    if (layout == nullptr) {
        return false;
    }
    if (mode == Mode::MOVE && start_ != end_) {  // the selection becomes a cursor at its side
        GoTo(GetSide(*layout, direction), mode);
        return true;
    }
    const int target = GetNextOffset(*layout, end_, direction);
    if (target == end_) {
        return false;
    }
    GoTo(target, mode);
    return true;
}

int Selection::GetSide(const ConstLayout& layout, Direction side) const {
    const uint32_t line = GetLineAt(layout, start_);
    if (line != GetLineAt(layout, end_)) {
        // On several lines the x positions say nothing. There, the lower offset is the one on the
        // side where the line starts.
        return IsStartSide(layout, line, side) ? std::min(start_, end_) : std::max(start_, end_);
    }
    const float startX = GetCursorX(layout, start_);
    const float endX = GetCursorX(layout, end_);
    const bool isStartThere = side == Direction::LEFT ? startX < endX : startX > endX;
    return isStartThere ? start_ : end_;
}

// The edges of a line. ---------------------------------------------------------------------------

bool Selection::MoveToLeftEdge(const LayoutPointer& layout) {
    return GoToEdge(layout.get(), Direction::LEFT, Mode::MOVE);
}

bool Selection::MoveToRightEdge(const LayoutPointer& layout) {
    return GoToEdge(layout.get(), Direction::RIGHT, Mode::MOVE);
}

bool Selection::ExtendToLeftEdge(const LayoutPointer& layout) {
    return GoToEdge(layout.get(), Direction::LEFT, Mode::EXTEND);
}

bool Selection::ExtendToRightEdge(const LayoutPointer& layout) {
    return GoToEdge(layout.get(), Direction::RIGHT, Mode::EXTEND);
}

bool Selection::GoToEdge(const ConstLayout* layout, Direction side, Mode mode) {
    GoTo(layout != nullptr ? GetLineEdge(*layout, side) : NONE, mode);
    return true;
}

int Selection::GetLineEdge(const ConstLayout& layout, Direction side) const {
    const uint32_t line = GetLineAt(layout, end_);
    if (IsStartSide(layout, line, side) || layout.GetLineCount() == 0) {
        return static_cast<int>(layout.GetLineFirstCharIndex(line));
    }
    const auto end = static_cast<int>(layout.GetLineLastCharIndex(line, /*trailing=*/true) + 1);
    // In a wrapped line, that offset belongs to the next line already.
    return GetLineAt(layout, end) == line ? end : GetNextOffset(layout, end, Direction::BEFORE);
}

}  // namespace KIVO::QOR
