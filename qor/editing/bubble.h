#pragma once

#include <climits>
#include <memory>

#include "qor/component/ui_component.h"

namespace KIVO::QOR {

class BubbleDragRecognizer;
class ShapeElement;

/// A bubble that the user drags to move the cursor or an end of the selection: a stem that spans a
/// line of text, and a knob above or below it, inside a frame that is large enough for a finger.
/// UITextBubbleController owns the three bubbles of the process, and gets their gestures.
///
/// In names, "Handle" is the stem, and "Bubble" sometimes the knob.
class Bubble : public UIComponent, public OnDestroyListener<Element> {
    QOR_TYPE(Bubble, UIComponent)

public:
    enum BubbleType : int { CURSOR = 0, LEFT = 1, RIGHT = 2 };
    static constexpr int TYPE_COUNT = 3;
    static constexpr int NO_OFFSET = INT_MAX;

    /// The state at the start of a drag.
    struct DragStart {
        Vector2<int> position;
        Vector2<int> textScroll;
        int cursorOffset = 0;
    };

    /// Creates a hidden bubble.
    explicit Bubble(BubbleType type);
    ~Bubble() override;

    /// Sets the type. For CURSOR, also hides the stem, which then shows only during a drag.
    void SetType(BubbleType type);
    BubbleType GetType() const { return type_; }
    /// Sets the offset in the text that the bubble points at.
    void SetCursorOffset(int offset) { cursorOffset_ = offset; }
    int GetCursorOffset() const { return cursorOffset_; }
    /// Stores by how many pixels a cursor at the offset is moved sideways to stay inside the text.
    /// Does not move the bubble.
    void SetCursorShift(int shift) { cursorShift_ = shift; }
    int GetCursorShift() const { return cursorShift_; }

    // Knob and stem. ------------------------------------------------------------------------------

    /// Computes the default sizes for the present density. The knob keeps its size until ResetWidth
    /// and ResetHeight.
    void InitBubbleSize();
    Element* GetDefaultBubble() const;
    /// Returns the element that the knob shows.
    Element* GetBubble() const;
    /// Despite its name, sets the element that the knob shows. The element stays with the caller.
    /// Once it is destroyed, the knob shows the default one.
    void ArrangeBubbleElement(Element& element);
    void OnDestroy(const Element* /*element*/) override { ResetBubbleElement(); }
    void ResetBubbleElement() { ArrangeBubbleElement(*GetDefaultBubble()); }
    /// Sets the width of the knob, and makes the frame at least as wide.
    void SetBubbleWidth(int width);
    /// Sets the height of the knob, and makes the frame at least as high.
    void SetBubbleHeight(int height);
    void ResetWidth() { SetBubbleWidth(knobSize_); }
    void ResetHeight() { SetBubbleHeight(knobSize_); }
    /// Shows or hides the stem.
    void SetHandleVisibility(bool visible);
    const UIElementLayer& GetBubbleLayer() const { return *knobLayer_; }
    const UIElementLayer& GetHandleLayer() const { return *stemLayer_; }  // of the stem

    // Visibility. ---------------------------------------------------------------------------------

    /// Shows or hides the bubble. A bubble that is to be shown stays invisible while another
    /// component covers the letter that it points at.
    void SetWanted(bool wanted);
    void AfterUpdate() override;

    // Position in the parent. ---------------------------------------------------------------------

    /// Moves the bubble so that the left edge of its stem is at `point`, the top of a line.
    void SetBubblePosition(Vector2<int> point, int lineHeight);
    /// Also calls SetCursorShift.
    void SetBubblePosition(Vector2<int> point, int lineHeight, int shift);
    void SetBubblePosition(int x, int y, int lineHeight) { SetBubblePosition({x, y}, lineHeight); }
    /// Moves the upper left corner of the frame to `corner`, and adapts the stem to the line
    /// height.
    void SetExcactPosition(Vector2<int> corner, int lineHeight);

    // Gestures. -----------------------------------------------------------------------------------

    /// Returns whether the point is on the knob or close to it. Touches on the line are for the
    /// text.
    bool IsHotZoneHit(const QorVec2& point) const override;
    /// Despite its name, sets the listener for drags of this bubble. The previous listener loses
    /// its functions, and can't be used again. A null listener is logged and ignored.
    void SetMoveRecognizer(const std::shared_ptr<OnDragListener>& listener);
    /// Stores the present state for GetDragStart.
    void StoreDragData(Vector2<int> textScroll);
    const DragStart& GetDragStart() const { return dragStart_; }

    void HandleTapUp(const TapUpDownInfo& info) override;
    void HandleShadowComponentDrop(const LongPressInfo& info) override;
    void HandleLongPressStart(const LongPressInfo& info) override;
    void HandleLongPressMotion(const LongPressInfo& info) override;
    void HandleLongPressEnd(const LongPressInfo& info) override;
    void HandleLongPressUp() override {}

private:
    void InitDefaultBubble();
    void InitKnobLayer();
    void InitStemLayer();
    /// Sets the height of the frame for a knob of that height.
    void SetHeightByBubbleHeight(int height);
    int ConvertVp2Px(int vp) const;

    BubbleType type_;
    int cursorOffset_ = NO_OFFSET;
    int cursorShift_ = 0;
    DragStart dragStart_;
    std::unique_ptr<ShapeElement> defaultKnob_;
    std::unique_ptr<ShapeElement> stemElement_;
    std::shared_ptr<BubbleDragRecognizer> moveRecognizer_;
    UIElementLayer* knobLayer_ = nullptr;  // belongs to the component's layer group
    UIElementLayer* stemLayer_ = nullptr;  // belongs to the component's layer group
    int knobSize_ = 0;                     // width and height of the default knob
    int minFrameSize_ = 0;                 // width and height without the stem
    int stemWidth_ = 0;
    int stemHeight_ = 0;
    int stemOverhang_ = 0;  // by how much the stem sticks out of the line, on the side without knob
    bool wanted_ = false;
    bool covered_ = false;  // a component covers the letter
};

}  // namespace KIVO::QOR
