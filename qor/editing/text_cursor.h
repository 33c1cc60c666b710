#pragma once

#include <cstdint>

#include "qorcoreui/timer/vsync_timer.h"

namespace KIVO::QOR {

class TextBubbles;
class UIElementLayer;
class UIText;

/// The cursor of a text: its offset, its layer, and its blinking. It is invisible until it has a
/// layer, which a text creates when it first becomes editable.
class TextCursor {
public:
    static constexpr int BLINK_MS = 500;
    static constexpr int WIDTH_VP = 2;

    TextCursor(UIText& text, const TextBubbles& bubbles);

    /// Does nothing when there is a layer already.
    void CreateLayer();
    UIElementLayer* GetLayer() const { return layer_; }
    /// Computes the width from the density, which a text only knows in a scene. Requires a layer.
    void UpdateWidth();
    int GetWidth() const { return width_; }

    /// If a blinking cursor moves, its blinking starts again, so that the cursor is visible.
    void SetOffset(uint32_t offset);
    uint32_t GetOffset() const { return offset_; }

    /// Sets whether the host wants a cursor while the text is editable.
    void SetWanted(bool wanted) { wanted_ = wanted; }
    bool IsWanted() const { return wanted_; }
    /// A paused cursor can't be shown. The text pauses it while the window has no focus.
    void SetPaused(bool paused) { paused_ = paused; }

    /// Showing a blinking cursor does nothing without `force`: the blinking decides when it shows.
    void SetVisibility(bool visible, bool force);
    /// Makes the cursor invisible, and stops the blinking.
    void Hide();
    /// Shows the cursor and starts the blinking. Does nothing while it blinks or is paused.
    void StartBlinking();
    /// The cursor stays visible or invisible, as it is at that moment.
    void StopBlinking() { timer_.Stop(); }
    bool IsBlinking() const { return timer_.IsActive(); }
    /// Called at each interval of the blinking. Shows or hides the cursor in turn, but leaves it
    /// visible while text is selected or the user drags a bubble. Stops the blinking if the bubbles
    /// are not attached to the text any more.
    void Blink();

private:
    UIText& text_;
    const TextBubbles& bubbles_;
    UIElementLayer* layer_ = nullptr;  // belongs to the component's layer group
    VsyncTimer timer_;
    uint32_t offset_ = 0;
    int width_ = 0;
    bool wanted_ = true;
    bool paused_ = false;
    bool blinkOn_ = false;  // the blinking shows the cursor now
};

}  // namespace KIVO::QOR
