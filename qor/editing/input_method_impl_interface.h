#pragma once

#include <array>
#include <cstdint>
#include <string>

namespace KIVO::QOR {

/// Starts and stops the host's input method, and informs it of the text, the selection and the
/// cursor.
class InputMethodImplInterface {
public:
    /// Where the cursor is on the screen, in pixels.
    struct CursorCoordinate {
        float horizontal = 0;
        float bottom = 0;
        float top = 0;
        std::array<float, 9> matrix{};  ///< 3 x 3, row by row. The engine sends the identity.
        int32_t matrixSize = 0;         ///< How many values of `matrix` are set.

        bool operator==(const CursorCoordinate&) const = default;
    };

    /// A change of the text: `text` replaces what was between the offsets `changedStart` and
    /// `changedEnd`.
    struct EditingText {
        /// The value of both offsets if `text` replaces the whole text.
        static constexpr int32_t WHOLE_TEXT = -1;
        static constexpr int32_t FLAG_SINGLE_LINE = 0x1;

        int32_t token = 0;  ///< The number that the host has set for these reports.
        int32_t changedStart = WHOLE_TEXT;
        int32_t changedEnd = WHOLE_TEXT;
        std::u16string text;
        int32_t flags = 0;  ///< FLAG_SINGLE_LINE or 0.
        int32_t reserved = 0;
        int32_t selectionStart = 0;
        int32_t selectionEnd = 0;
        std::u16string hint;
    };

    virtual ~InputMethodImplInterface() = default;

    // The host defines the flags. The engine itself only calls StopInput, with 0.

    virtual bool StartInput(int flags) = 0;
    virtual bool RestartInput(int flags) = 0;
    virtual bool StopInput(int flags) = 0;
    /// Sets which reports of the cursor the input method wants: 1 for one report at once, 2 for one
    /// after each change, or 3 for both.
    virtual void SetCursorNotifyMode(int mode) = 0;
    virtual int GetKeyboardWindowHeight() = 0;
    virtual bool IsFullScreenMode() = 0;
    /// Returns whether the input method wants to be told where the cursor is.
    virtual bool IsCursorSubscribed() = 0;
    virtual void NotifyEditingTextChanged(const EditingText& text) = 0;
    virtual void NotifyCursorChanged(const CursorCoordinate& coordinate) = 0;
    virtual void NotifySelectionChanged(int start, int end) = 0;
    /// Returns whether an input method is attached.
    virtual bool IsAvailable() = 0;
};

}  // namespace KIVO::QOR
