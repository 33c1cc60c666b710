#pragma once

#include <array>

#include "qor/label/ui_text.h"

namespace KIVO::QOR {

/// Controls the handles of the cursor and the selection for one text, and keeps how they look
/// there. The controller attaches them to one text at a time. For the others, placing and showing
/// them does nothing.
class TextBubbles {
public:
    using Kind = UIText::BubbleKind;

    explicit TextBubbles(UIText& text) : text_(text) {}

    void Take();
    void GiveBack();
    bool AreAttached() const;

    static Element* GetDefaultElement(Kind kind);
    const UIText::BubbleLook& GetLook(Kind kind) const { return looks_[kind]; }
    /// Null sets the default one.
    void SetElement(Kind kind, Element* element);
    void Resize(Kind kind, int width, int height);

    /// Whether the user drags any of the handles.
    bool IsDragged() const;
    /// Whether the user drags a handle at an end of the selection.
    bool IsSelectionDragged() const;

    /// Moves the handles to the ends of a new selection, or to a new cursor.
    void SetOffsets(int start, int end);
    /// Shows or hides the handles and the cursor. Without the focus it only hides the cursor.
    void UpdateVisibility();
    /// Moves the handles to where their offsets are now, and shows those that are in view: two
    /// for a selection, or else that of the cursor.
    void Update();
    /// Call it when the text was touched: the cursor's handle may then show for a while.
    void Capture();
    /// Call it when the text was typed into: hides the cursor's handle.
    void Release();

private:
    void UpdatePosition(Kind kind);

    UIText& text_;
    std::array<UIText::BubbleLook, 3> looks_;  // by kind
};

}  // namespace KIVO::QOR
