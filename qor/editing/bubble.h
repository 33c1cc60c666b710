#pragma once

#include <climits>
#include <memory>

#include "qor/component/ui_component.h"

namespace KIVO::QOR {

class BubbleDragRecognizer;
class ShapeElement;

/// A handle of the text under edit: a stem that spans a line of text, and a knob above or below it,
/// inside a frame that is large enough for a finger. UITextBubbleController owns the three that
/// there are, and hears of their gestures.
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
    /// The element stays with the caller. Once it ends, the knob shows the default one.
    void ArrangeBubbleElement(Element& element);
    void OnDestroy(const Element* /*element*/) override { ResetBubbleElement(); }
    void ResetBubbleElement() { ArrangeBubbleElement(*GetDefaultBubble()); }
    /// Of the knob. The frame grows with it.
    void SetBubbleWidth(int width);
    void SetBubbleHeight(int height);
    void ResetWidth() { SetBubbleWidth(bubbleSize_); }
    void ResetHeight() { SetBubbleHeight(bubbleSize_); }
    /// Of the stem.
    void SetHandleVisibility(bool visible);
    const UIElementLayer& GetBubbleLayer() const { return *bubbleLayer_; }
    const UIElementLayer& GetHandleLayer() const { return *handleLayer_; }

    // Whether it shows. ---------------------------------------------------------------------------

    /// One that is wanted shows unless something lies over the letter that it points at.
    void SetWanted(bool wanted);
    void AfterUpdate() override;

    // Its place in the parent. --------------------------------------------------------------------

    /// Puts the left edge of the stem on a point at the top of a line.
    void SetBubblePosition(Vector2<int> point, int lineHeight);
    void SetBubblePosition(Vector2<int> point, int lineHeight, int fixWidth);
    void SetBubblePosition(int x, int y, int lineHeight) { SetBubblePosition({x, y}, lineHeight); }
    /// For a drag: puts the frame's corner there, and fits the stem to the line.
    void SetExcactPosition(Vector2<int> corner, int lineHeight);

    // Gestures. -----------------------------------------------------------------------------------

    /// Only on the knob and close to it. The line that the stem spans is left to the text.
    bool IsHotZoneHit(const QorVec2& point) const override;
    /// In place of the one before, whose functions are emptied. Null is logged and refused.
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
    void InitDefaultBubble();
    void InitBubbleLayer();
    void InitCursorLayer();
    void SetHeightByBubbleHeight(int height);
    int ConvertVp2Px(int vp) const;

    BubbleType type_;
    int cursorOffset_ = NO_OFFSET;
    int fixWidth_ = 0;
    DragStart dragStart_;
    std::unique_ptr<ShapeElement> defaultBubble_;
    std::unique_ptr<ShapeElement> handleElement_;
    std::shared_ptr<BubbleDragRecognizer> moveRecognizer_;
    UIElementLayer* bubbleLayer_ = nullptr;  // both end with the component's layers
    UIElementLayer* handleLayer_ = nullptr;
    int bubbleSize_ = 0;    // of the default knob, both ways
    int minFrameSize_ = 0;  // both ways, without the stem
    int handleWidth_ = 0;
    int handleHeight_ = 0;
    int handleGap_ = 0;  // how far the stem reaches above the line
    bool wanted_ = false;
    bool covered_ = false;
};

}  // namespace KIVO::QOR
