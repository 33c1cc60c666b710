#pragma once

#include <array>
#include <climits>
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "qor/gesture/velocity_detector.h"
#include "qor/label/ui_text.h"
#include "qor/text/selection.h"
#include "qorcoreui/timer/vsync_timer.h"

namespace KIVO::QOR {

/// What a text keeps once it is editable or selectable: cursor, selection, handles, long press and
/// clipboard. For the bodies of UIText alone.
struct UIText::Editing {
    UITextFieldHelper* presetEditor = nullptr;
    UITextFieldHelper* editor = nullptr;  // owned; from the time that the text was first editable

    // The cursor.
    UIElementLayer* cursorLayer = nullptr;  // as long as the editor
    VsyncTimer cursorTimer;
    uint32_t cursorPosition = 0;
    int cursorWidth = 0;
    bool cursorVisible = true;
    bool cursorBlinkOn = false;
    bool autoCursorAdjustment = true;
    std::function<void(uint32_t, uint32_t)> onCursorChange;

    // The selection.
    std::unique_ptr<Selection> selection;  // null until it is needed
    int lastStart = INT_MAX;               // as it was last told
    int lastEnd = INT_MAX;
    bool selectAll = false;  // with the first click after the focus came
    bool forceNotify = false;

    // Drags and long presses.
    VelocityDetector velocityDetector;
    Vector2<double> dragRest;  // what a drag went beyond the last whole pixel
    std::unique_ptr<UIText> dragShadowText;
    Vector2<float> longPressStartPoint;         // in the window
    Vector2<int> dragShift;                     // from the start of the selection to the finger
    std::optional<Range> motionSelectionRange;  // what a long press had selected before it moved

    // The clipboard and the batches.
    std::function<void(const std::u16string&)> onCopy;
    std::function<void()> onPaste;
    std::function<void()> onEditStart;
    std::function<void()> onEditEnd;

    std::array<BubbleLook, 3> bubbleLooks;  // by BubbleKind
};

}  // namespace KIVO::QOR
