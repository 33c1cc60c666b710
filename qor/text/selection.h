#pragma once

#include <cstdint>
#include <functional>
#include <memory>

#include "qorcoreui_adapter/color/colors.h"

namespace KIVO::QOR {

class ConstLayout;
class MoveStepIterator;
enum class CursorMoveDirection : uint8_t;

/// The cursor or the selection of a text, as two offsets. The end is the side that moves, so it may
/// lie before the start. If both are equal, the selection is a cursor. The functions that set or
/// move the selection call the callback at their end, except ClearSelection.
class Selection {
public:
    static constexpr int NONE = -1;
    using LayoutPointer = std::shared_ptr<ConstLayout>;

    int GetSelectionStart() const { return start_; }
    int GetSelectionEnd() const { return end_; }
    const Colors::RgbColor& GetColor() const { return color_; }
    /// Does not call the callback.
    void SetColor(const Colors::RgbColor& color) { color_ = color; }
    /// An empty function is ignored.
    void SetSelectionCallback(const std::function<void()>& callback);

    // Setting. ------------------------------------------------------------------------------------

    // `columnOffset` is the offset whose x position the next move up or down keeps, so that a short
    // line on the way does not change the column. With NONE, the default, the move keeps that of
    // the cursor. Each change of the selection replaces the column offset; only ClearSelection
    // keeps it.

    void SetSelection(int start, uint32_t end);
    void SetSelection(int start, uint32_t end, const Colors::RgbColor& color);
    void SetSelection(int start, int end, const Colors::RgbColor& color, int columnOffset);
    void SetSelection(int cursor, const Colors::RgbColor& color);
    void SelectAll(uint32_t length, const Colors::RgbColor& color);
    /// Moves only the end. If the stored column offset is NONE, ignores `columnOffset`: callers may
    /// rely on it.
    void ExtendSelection(int end, int columnOffset = NONE);
    /// Sets start and end to NONE, and the colour to blue, not to the default: callers may rely on
    /// it.
    void ClearSelection();

    // Moving. -------------------------------------------------------------------------------------

    // `Move` turns the selection into a cursor, and `Extend` moves only the end. If there is no
    // layout or no change, the functions return false and do not call the callback.

    // Up from the first line is the start of the text, and down from the last line is its end.

    bool MoveUp(const LayoutPointer& layout);
    bool MoveDown(const LayoutPointer& layout, uint32_t textLength);
    bool ExtendUp(const LayoutPointer& layout);
    bool ExtendDown(const LayoutPointer& layout, uint32_t textLength);

    /// If there is a selection, only makes a cursor at its left side.
    bool MoveLeft(const LayoutPointer& layout);
    /// If there is a selection, only makes a cursor at its right side.
    bool MoveRight(const LayoutPointer& layout);
    bool ExtendLeft(const LayoutPointer& layout);
    bool ExtendRight(const LayoutPointer& layout);

    // The edges are those of the line that contains the end of the selection. The functions always
    // return true, and call the callback. Without a layout, they go to NONE.

    bool MoveToLeftEdge(const LayoutPointer& layout);
    bool MoveToRightEdge(const LayoutPointer& layout);
    bool ExtendToLeftEdge(const LayoutPointer& layout);
    bool ExtendToRightEdge(const LayoutPointer& layout);

    // Moving by words is not supported: both functions do nothing.

    bool MoveToPreceding(const LayoutPointer&, MoveStepIterator&, bool) { return false; }
    bool MoveToFollowing(const LayoutPointer&, MoveStepIterator&, bool) { return false; }

private:
    enum class Mode { MOVE, EXTEND };

    /// Moves the cursor to the offset, or extends the selection to it.
    void GoTo(int offset, Mode mode, int columnOffset = NONE);
    /// `textEdge` is the first or the last offset of the text, depending on the direction.
    bool GoVertically(const ConstLayout* layout, CursorMoveDirection direction, int textEdge,
                      Mode mode);
    bool GoSideways(const ConstLayout* layout, CursorMoveDirection direction, Mode mode);
    bool GoToEdge(const ConstLayout* layout, CursorMoveDirection side, Mode mode);
    /// Returns the start or the end, whichever lies on that side.
    int GetSide(const ConstLayout& layout, CursorMoveDirection side) const;
    /// Returns the offset at that edge of the line that contains the end of the selection.
    int GetLineEdge(const ConstLayout& layout, CursorMoveDirection side) const;

    Colors::RgbColor color_ = Colors::RgbColor::FromArgbInt(0x330A59F7);
    int start_ = NONE;
    int end_ = NONE;
    int columnOffset_ = NONE;  // see SetSelection
    std::function<void()> callback_;
};

}  // namespace KIVO::QOR
