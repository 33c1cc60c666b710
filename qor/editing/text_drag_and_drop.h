#pragma once

#include <memory>
#include <optional>

#include "qor/component/ui_component.h"
#include "qor/editing/text_range.h"

namespace KIVO::QOR {

class TextSelection;
class UIText;

/// Drags a copy of the selection out of a text, and inserts a text that is dropped on it. The
/// shadow is the component that follows the finger meanwhile.
///
/// 1. A long press on the selection calls Start, which creates the shadow.
/// 2. With each move of the finger, GetCorner returns the new position of the shadow. While the
///    finger is over the text, Follow shows where a drop would insert the copy.
/// 3. When the finger lifts, Finish ends the drag, and Accept is called for the text under the
///    finger, which may be this one. Then ReleaseShadow deletes the shadow.
class TextDragAndDrop {
public:
    TextDragAndDrop(UIText& text, TextSelection& selection);
    ~TextDragAndDrop();

    /// Starts to drag the selection. `finger` is a point of the window.
    void Start(Vector2<float> finger);
    bool IsDragging() const { return draggedRange_.has_value(); }
    /// Moves the cursor to where a drop at `point`, a point of the text, would insert the copy.
    /// Selects the dragged range instead if a drop would change nothing: over that range, or if the
    /// text is not editable.
    void Follow(Vector2<float> point);
    /// Returns the top left corner of the shadow for a finger at that point of the window.
    Vector2<int> GetCorner(Vector2<float> finger) const;
    Vector2<int> GetFirstCorner() const { return GetCorner(startPoint_); }
    /// Ends the drag. If the finger was lifted outside the text, a cursor at the end of the dragged
    /// range replaces the selection. If the press was cancelled, the range is selected again.
    void Finish(const LongPressInfo& info);
    void ReleaseShadow();
    /// Call it before a new press. Drops an earlier drag for which Finish was not called.
    void Forget() { draggedRange_.reset(); }

    /// Inserts the text of the window's drag shadow, whichever component it comes from. Does
    /// nothing if the copy was dropped on its own range. Requires an editable text.
    void Accept();

private:
    void MakeShadow();
    /// Returns whether a drop at `finger` would reach this text.
    bool IsUnderFinger(Vector2<float> finger) const;
    /// Selects the range without scrolling to it.
    void SelectInPlace(TextRange range);
    /// Inserts the text at the top left corner of the shadow, and gives this text the focus.
    void InsertAtShadow(const std::u16string& text, const UIText& shadow);

    UIText& text_;
    TextSelection& selection_;
    std::unique_ptr<UIText> shadow_;
    Vector2<float> startPoint_;              // of the finger, in the window
    Vector2<int> fingerInShadow_;            // from the shadow's corner to the finger
    std::optional<TextRange> draggedRange_;  // set while the drag goes on
};

}  // namespace KIVO::QOR
