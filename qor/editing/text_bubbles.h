#pragma once

#include <array>

#include "qor/label/ui_text.h"

namespace KIVO::QOR {

/// The bubbles of one text, which the user drags to move the cursor or an end of the selection.
/// There are three for all texts. UITextBubbleController owns them, and attaches them to one text
/// at a time. This class stores how they look on its text, and controls them while they are
/// attached to it.
class TextBubbles {
public:
    using Kind = UIText::BubbleKind;

    explicit TextBubbles(UIText& text) : text_(text) {}

    /// Attaches the bubbles to this text, and so takes them from any other.
    void Attach();
    /// Detaches the bubbles, unless they are attached to another text.
    void Detach();
    bool AreAttached() const;

    static Element* GetDefaultElement(Kind kind);
    const UIText::BubbleLook& GetLook(Kind kind) const { return looks_[kind]; }
    /// Sets what the knob of a bubble shows. Null sets the default element.
    void SetElement(Kind kind, Element* element);
    /// Sets the size of the knob. A negative length counts as 0.
    void Resize(Kind kind, int width, int height);

    /// Returns whether the user drags any of the bubbles.
    bool IsDragged() const;
    /// Returns whether the user drags a bubble at an end of the selection.
    bool IsSelectionDragged() const;

    /// Moves the bubbles to the ends of a new selection, or to a new cursor.
    void SetOffsets(int start, int end);
    /// Shows or hides the bubbles and the cursor, depending on the state of the text. If the text
    /// does not have the focus, only hides the cursor.
    void UpdateVisibility();
    /// Call it when the text has moved or scrolled. Moves the bubbles with it, and hides those that
    /// are out of view.
    void FollowText();
    /// Call it when the text was touched. For the next five seconds, UpdateVisibility also shows
    /// the cursor's bubble.
    void ShowAfterTouch();
    /// Call it when the text was edited. Hides the cursor's bubble, unless a bubble is dragged.
    void HideAfterTyping();

private:
    void UpdatePosition(Kind kind);

    UIText& text_;
    std::array<UIText::BubbleLook, 3> looks_;  // by kind
};

}  // namespace KIVO::QOR
