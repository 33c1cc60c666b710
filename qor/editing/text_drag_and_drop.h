#pragma once

#include <memory>
#include <optional>

#include "qor/component/ui_component.h"
#include "qor/editing/text_range.h"

namespace KIVO::QOR {

class TextSelection;
class UIText;

/// Drags a copy of the selection out of a text, and takes in the copies that are dropped on it.
class TextDragAndDrop {
public:
    TextDragAndDrop(UIText& text, TextSelection& selection);
    ~TextDragAndDrop();

    /// Begins to drag the selection from that point of the window.
    void Start(Vector2<float> finger);
    bool IsDragging() const { return carried_.has_value(); }
    /// Moves the cursor to where a drop at that point of the text would insert the copy. Where a
    /// drop would change nothing, as over the carried range, selects that range instead.
    void Follow(Vector2<float> point);
    /// Where the copy's upper left corner is while the finger is at that point of the window.
    Vector2<int> GetCorner(Vector2<float> finger) const;
    Vector2<int> GetFirstCorner() const { return GetCorner(start_); }
    /// Ends the drag. If the finger lifts outside the text, only a cursor is left of the selection.
    /// The copy stays until ReleaseShadow.
    void Finish(const LongPressInfo& info);
    void ReleaseShadow();
    /// Forgets a drag whose press was cancelled, and so has reported no end.
    void Forget() { carried_.reset(); }

    /// Inserts the text that is being dragged. For an editable text.
    void Accept();

private:
    void MakeShadow();
    /// Whether the text is what a drop there would reach.
    bool IsUnderFinger(Vector2<float> finger) const;
    /// Without scrolling to it.
    void SelectInPlace(TextRange range);

    UIText& text_;
    TextSelection& selection_;
    std::unique_ptr<UIText> shadow_;
    Vector2<float> start_;              // in the window
    Vector2<int> grip_;                 // from the start of the selection to the finger
    std::optional<TextRange> carried_;  // while the press goes on
};

}  // namespace KIVO::QOR
