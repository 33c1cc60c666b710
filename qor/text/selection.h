#pragma once

#include <cstdint>
#include <functional>
#include <memory>

#include "qorcoreui_adapter/color/colors.h"

namespace KIVO::QOR {

class ConstLayout;
class MoveStepIterator;
enum class CursorMoveDirection : uint8_t;

/// The cursor or the selection of a text: a start that stays and an end that moves, in either
/// order. Every operation but ClearSelection calls the callback, as the last thing it does.
class Selection {
public:
    static constexpr int NONE = -1;
    using LayoutPointer = std::shared_ptr<ConstLayout>;

    int GetSelectionStart() const { return start_; }
    int GetSelectionEnd() const { return end_; }
    const Colors::RgbColor& GetColor() const { return color_; }
    /// Tells nobody.
    void SetColor(const Colors::RgbColor& color) { color_ = color; }
    /// An empty function leaves the callback as it is.
    void SetSelectionCallback(const std::function<void()>& callback);

    // Setting. The next move up or down goes to the x of `columnOffset`. Any change that passes
    // none clears it. -----------------------------------------------------------------------------

    void SetSelection(int start, uint32_t end);
    void SetSelection(int start, uint32_t end, const Colors::RgbColor& color);
    void SetSelection(int start, int end, const Colors::RgbColor& color, int columnOffset);
    void SetSelection(int cursor, const Colors::RgbColor& color);
    void SelectAll(uint32_t length, const Colors::RgbColor& color);
    /// `columnOffset` only replaces one that is set already.
    void ExtendSelection(int end, int columnOffset = NONE);
    /// NONE for both ends, and blue.
    void ClearSelection();

    // Moving leaves a cursor; extending moves the end alone. False, and no callback, without a
    // layout or when there is nowhere to go. ------------------------------------------------------

    /// Beyond the first and the last line lie the ends of the text.
    bool MoveUp(const LayoutPointer& layout);
    bool MoveDown(const LayoutPointer& layout, uint32_t textLength);
    bool ExtendUp(const LayoutPointer& layout);
    bool ExtendDown(const LayoutPointer& layout, uint32_t textLength);
    /// A selection shrinks to that side of it.
    bool MoveLeft(const LayoutPointer& layout);
    bool MoveRight(const LayoutPointer& layout);
    bool ExtendLeft(const LayoutPointer& layout);
    bool ExtendRight(const LayoutPointer& layout);

    /// To an edge of the end's line, or to NONE without a layout. Always true.
    bool MoveToLeftEdge(const LayoutPointer& layout);
    bool MoveToRightEdge(const LayoutPointer& layout);
    bool ExtendToLeftEdge(const LayoutPointer& layout);
    bool ExtendToRightEdge(const LayoutPointer& layout);

    /// Moving by words is not supported: these do nothing.
    bool MoveToPreceding(const LayoutPointer&, MoveStepIterator&, bool) { return false; }
    bool MoveToFollowing(const LayoutPointer&, MoveStepIterator&, bool) { return false; }

private:
    enum class Mode { MOVE, EXTEND };

    void GoTo(int offset, Mode mode, int columnOffset = NONE);
    /// `textEdge` is where the text ends in that direction.
    bool GoVertically(const ConstLayout* layout, CursorMoveDirection direction, int textEdge,
                      Mode mode);
    bool GoSideways(const ConstLayout* layout, CursorMoveDirection direction, Mode mode);
    bool GoToEdge(const ConstLayout* layout, CursorMoveDirection side, Mode mode);
    /// The one of start and end that lies on that side.
    int GetSide(const ConstLayout& layout, CursorMoveDirection side) const;
    int GetLineEdge(const ConstLayout& layout, CursorMoveDirection side) const;

    Colors::RgbColor color_ = Colors::RgbColor::FromArgbInt(0x330A59F7);
    int start_ = NONE;
    int end_ = NONE;
    int columnOffset_ = NONE;
    std::function<void()> callback_;
};

}  // namespace KIVO::QOR
