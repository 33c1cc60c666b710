#pragma once

#include <array>

#include "qor/label/ui_text.h"

namespace KIVO::QOR {

/// The handles of the cursor and the selection, as one text uses them. There are three for all
/// texts. UITextBubbleController owns them, and attaches them to one text at a time. This class
/// stores how they look on its text, and controls them while they are attached to it.
class TextBubbles {
public:
    using Kind = UIText::BubbleKind;

    explicit TextBubbles(UIText& text) : text_(text) {}

    /// Attaches the handles to this text, and so takes them from any other.
    void Attach();
    /// Detaches the handles, unless they are attached to another text.
    void Detach();
    bool AreAttached() const;

    static Element* GetDefaultElement(Kind kind);
    const UIText::BubbleLook& GetLook(Kind kind) const { return looks_[kind]; }
    /// Sets what the knob of a handle shows. Null sets the default element.
    void SetElement(Kind kind, Element* element);
    /// Sets the size of the knob. A negative length counts as 0.
    void Resize(Kind kind, int width, int height);

    /// Returns whether the user drags any of the handles.
    bool IsDragged() const;
    /// Returns whether the user drags a handle at an end of the selection.
    bool IsSelectionDragged() const;

    /// Moves the handles to the ends of a new selection, or to a new cursor.
    void SetOffsets(int start, int end);
    /// Shows or hides the handles and the cursor, depending on the state of the text. If the text
    /// does not have the focus, only hides the cursor.
    void UpdateVisibility();
    /// Call it when the text has moved or scrolled. Moves the handles with it, and hides those that
    /// are out of view.
    void Update();
    /// Call it when the text was touched. For the next five seconds, UpdateVisibility also shows
    /// the cursor's handle.
    void ShowAfterTouch();
    /// Call it when the text was edited. Hides the cursor's handle, unless a handle is dragged.
    void HideAfterTyping();

private:
    void UpdatePosition(Kind kind);

    UIText& text_;
    std::array<UIText::BubbleLook, 3> looks_;  // by kind
};

}  // namespace KIVO::QOR
