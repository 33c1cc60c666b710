#pragma once

#include <array>
#include <cstdint>
#include <string>

namespace KIVO::QOR {

/// An input method, as the engine sees it.
class InputMethodImplInterface {
public:
    /// Pixels of the screen.
    struct CursorCoordinate {
        float horizontal = 0;
        float bottom = 0;
        float top = 0;
        std::array<float, 9> matrix{};  ///< Row by row.
        int32_t matrixSize = 0;

        bool operator==(const CursorCoordinate&) const = default;
    };

    /// `text` stands in place of what lay between `changedStart` and `changedEnd`.
    struct EditingText {
        static constexpr int32_t WHOLE_TEXT = -1;  ///< As both ends.
        static constexpr int32_t FLAG_SINGLE_LINE = 0x1;

        int32_t token = 0;  ///< The one that the host gave the editor.
        int32_t changedStart = WHOLE_TEXT;
        int32_t changedEnd = WHOLE_TEXT;
        std::u16string text;
        int32_t flags = 0;
        int32_t reserved = 0;
        int32_t selectionStart = 0;
        int32_t selectionEnd = 0;
        std::u16string hint;
    };

    virtual ~InputMethodImplInterface() = default;

    virtual bool StartInput(int flags) = 0;
    virtual bool RestartInput(int flags) = 0;
    virtual bool StopInput(int flags) = 0;
    /// Which reports of the cursor the input method has asked for.
    virtual void SetCursorNotifyMode(int mode) = 0;
    virtual int GetKeyboardWindowHeight() = 0;
    virtual bool IsFullScreenMode() = 0;
    virtual bool IsCursorSubscribed() = 0;
    virtual void NotifyEditingTextChanged(const EditingText& text) = 0;
    virtual void NotifyCursorChanged(const CursorCoordinate& coordinate) = 0;
    virtual void NotifySelectionChanged(int start, int end) = 0;
    /// Whether one is attached at all.
    virtual bool IsAvailable() = 0;
};

}  // namespace KIVO::QOR
