#pragma once

#include <cstdint>

#include "qorcoreui/timer/vsync_timer.h"

namespace KIVO::QOR {

class TextBubbles;
class UIElementLayer;
class UIText;

/// The cursor of a text: its offset, its layer, and its blinking. One that has no layer yet, as in
/// a text that was never editable, shows nothing.
class TextCursor {
public:
    static constexpr int BLINK_MS = 500;
    static constexpr int WIDTH_VP = 2;

    TextCursor(UIText& text, const TextBubbles& bubbles);

    /// Does nothing when there is a layer already.
    void CreateLayer();
    UIElementLayer* GetLayer() const { return layer_; }
    /// Adapts the width to the density, which the text only knows in its scene. Needs the layer.
    void UpdateWidth();
    int GetWidth() const { return width_; }

    /// A blinking cursor that has moved shows for a whole blink.
    void SetOffset(uint32_t offset);
    uint32_t GetOffset() const { return offset_; }

    /// Whether the host wants one, while the text is editable.
    void SetWanted(bool wanted) { wanted_ = wanted; }
    bool IsWanted() const { return wanted_; }
    /// A paused cursor stays dark, as in a window without the focus.
    void SetPaused(bool paused) { paused_ = paused; }

    /// While it blinks, only `force` shows it.
    void SetVisibility(bool visible, bool force);
    /// Makes the cursor invisible, and stops the blinking.
    void Hide();
    /// Shows the cursor, and blinks from then on. Does nothing while it blinks or is paused.
    void StartBlinking();
    /// The cursor stays visible or invisible, as it is at that moment.
    void StopBlinking() { timer_.Stop(); }
    bool IsBlinking() const { return timer_.IsActive(); }
    /// Shows or hides the cursor in turn. It stays visible while the user drags a handle.
    void Blink();

private:
    UIText& text_;
    const TextBubbles& bubbles_;
    UIElementLayer* layer_ = nullptr;  // ends with the component's layers
    VsyncTimer timer_;
    uint32_t offset_ = 0;
    int width_ = 0;
    bool wanted_ = true;
    bool paused_ = false;
    bool blinkOn_ = false;
};

}  // namespace KIVO::QOR
