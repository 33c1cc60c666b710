#pragma once

#include <array>

#include "qor/label/ui_text.h"

namespace KIVO::QOR {

/// The handles, as one text sees them: how they look there, and whether the controller has lent
/// them to it. While another text has them, placing and showing them does nothing.
class TextBubbles {
public:
    using Kind = UIText::BubbleKind;

    explicit TextBubbles(UIText& text) : text_(text) {}

    void Take();
    void GiveBack();
    bool AreHere() const;

    static Element* GetDefaultElement(Kind kind);
    const UIText::BubbleLook& GetLook(Kind kind) const { return looks_[kind]; }
    /// Null sets the default one.
    void SetElement(Kind kind, Element* element);
    void Resize(Kind kind, int width, int height);

    /// Whether the user drags one of them, and whether that is an end of the selection.
    bool IsDragged() const;
    bool IsSelectionDragged() const;

    /// For a new selection.
    void SetOffsets(int start, int end);
    /// Also of the cursor. Without the focus it hides that.
    void UpdateVisibility();
    /// Puts the cursor's, or those of the selection, where their offsets are now, and shows what
    /// is in view there.
    void Update();
    /// The text was touched: the cursor's may show for a while.
    void Capture();
    /// The text was typed into: it goes.
    void Release();

private:
    void UpdatePosition(Kind kind);

    UIText& text_;
    std::array<UIText::BubbleLook, 3> looks_;  // by kind
};

}  // namespace KIVO::QOR
