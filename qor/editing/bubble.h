#pragma once

#include <climits>
#include <memory>

#include "qor/component/ui_component.h"

namespace KIVO::QOR {

class BubbleDragRecognizer;
class ShapeElement;

/// A handle that the user drags to move the cursor or an end of the selection: a stem that spans a
/// line of text, and a knob above or below it, inside a frame that is large enough for a finger.
/// UITextBubbleController owns the three that there are, and hears of their gestures.
///
/// In the names of this class, "Bubble" is the knob and "Handle" the stem.
class Bubble : public UIComponent, public OnDestroyListener<Element> {
    QOR_TYPE(Bubble, UIComponent)

public:
    enum BubbleType : int { CURSOR = 0, LEFT = 1, RIGHT = 2 };
    static constexpr int TYPE_COUNT = 3;
    static constexpr int NO_OFFSET = INT_MAX;

    /// How things stood when a drag began.
    struct DragStart {
        Vector2<int> position;
        Vector2<int> textScroll;
        int cursorOffset = 0;
    };

    /// Hidden at first.
    explicit Bubble(BubbleType type);
    ~Bubble() override;

    /// CURSOR hides the stem.
    void SetType(BubbleType type);
    BubbleType GetType() const { return type_; }
    /// The offset in the text that it points at.
    void SetCursorOffset(int offset) { cursorOffset_ = offset; }
    int GetCursorOffset() const { return cursorOffset_; }
    /// By how much it is moved sideways, so that it stays inside the text.
    void SetFixWidth(int fixWidth) { fixWidth_ = fixWidth; }
    int GetFixWidth() const { return fixWidth_; }

    // Knob and stem. ------------------------------------------------------------------------------

    /// Takes the default sizes from the present density. The knob keeps its size until it is reset.
    void InitBubbleSize();
    Element* GetDefaultBubble() const;
    /// What the knob shows.
    Element* GetBubble() const;
    /// Despite its name, sets the element that the knob shows. The element stays with the caller.
    /// Once it is destroyed, the knob shows the default one.
    void ArrangeBubbleElement(Element& element);
    void OnDestroy(const Element* /*element*/) override { ResetBubbleElement(); }
    void ResetBubbleElement() { ArrangeBubbleElement(*GetDefaultBubble()); }
    /// The frame grows with the knob.
    void SetBubbleWidth(int width);
    void SetBubbleHeight(int height);
    void ResetWidth() { SetBubbleWidth(knobSize_); }
    void ResetHeight() { SetBubbleHeight(knobSize_); }
    void SetHandleVisibility(bool visible);
    const UIElementLayer& GetBubbleLayer() const { return *knobLayer_; }
    const UIElementLayer& GetHandleLayer() const { return *stemLayer_; }

    // Whether it shows. ---------------------------------------------------------------------------

    /// A wanted handle shows unless something lies over the letter that it points at.
    void SetWanted(bool wanted);
    void AfterUpdate() override;

    // Its place in the parent. --------------------------------------------------------------------

    /// Puts the left edge of the stem on a point at the top of a line.
    void SetBubblePosition(Vector2<int> point, int lineHeight);
    void SetBubblePosition(Vector2<int> point, int lineHeight, int fixWidth);
    void SetBubblePosition(int x, int y, int lineHeight) { SetBubblePosition({x, y}, lineHeight); }
    /// Moves the frame's corner to that point, and fits the stem to the height of the line.
    void SetExcactPosition(Vector2<int> corner, int lineHeight);

    // Gestures. -----------------------------------------------------------------------------------

    /// Only on the knob and close to it. The line that the stem spans is left to the text.
    bool IsHotZoneHit(const QorVec2& point) const override;
    /// Replaces the listener before, whose functions are emptied. Null is logged and refused.
    void SetMoveRecognizer(const std::shared_ptr<OnDragListener>& listener);
    void StoreDragData(Vector2<int> textScroll);
    const DragStart& GetDragStart() const { return dragStart_; }

    void HandleTapUp(const TapUpDownInfo& info) override;
    void HandleShadowComponentDrop(const LongPressInfo& info) override;
    void HandleLongPressStart(const LongPressInfo& info) override;
    void HandleLongPressMotion(const LongPressInfo& info) override;
    void HandleLongPressEnd(const LongPressInfo& info) override;
    void HandleLongPressUp() override {}

private:
    void InitDefaultKnob();
    void InitKnobLayer();
    void InitStemLayer();
    void SetHeightByBubbleHeight(int height);
    int ConvertVp2Px(int vp) const;

    BubbleType type_;
    int cursorOffset_ = NO_OFFSET;
    int fixWidth_ = 0;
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
    int stemGap_ = 0;  // how far the stem reaches above the line
    bool wanted_ = false;
    bool covered_ = false;
};

}  // namespace KIVO::QOR
