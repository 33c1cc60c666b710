#pragma once

#include <cstdint>

namespace KIVO::QOR {

class UIText;
struct KeyEvent;

/// Turns keys into edits of a text. The functions return whether the key was used. A listener keeps
/// nothing about a text, so all texts can share it. This base class handles Backspace and Delete.
class BaseKeyEventListener {
public:
    virtual ~BaseKeyEventListener() = default;

    virtual bool OnKeyDown(UIText& text, const KeyEvent& event);
    virtual bool OnKeyUp(UIText&, const KeyEvent&) { return false; }
    virtual bool OnKeyLongPress(UIText&, const KeyEvent&) { return false; }
    /// Returns the UIText::InputType that fits the characters which the listener types.
    virtual uint32_t GetInputType() const;

protected:
    /// Inserts a UTF-16 unit at the cursor, or in place of the selection. Ignores the second half
    /// of a surrogate pair if the first is missing.
    static void Type(UIText& text, char16_t unit);

private:
    /// Handles Backspace or Delete. Calls one of the three functions below.
    static bool BackspaceKeyOrDeleteKey(bool isBackspace, UIText& text);
    static bool OnDeleteSelection(UIText& text, int start, int end);
    /// Deletes what is before the cursor. Returns true even at the start of the text, where there
    /// is nothing to delete: callers may rely on it.
    static bool OnBackspaceKey(UIText& text, int cursor);
    /// Deletes what is behind the cursor. Returns false at the end of the text.
    static bool OnDeleteKey(UIText& text, int length, int cursor);
};

/// Types any character, and handles Backspace and Delete.
class QwertyKeyEventListener : public BaseKeyEventListener {
public:
    bool OnKeyDown(UIText& text, const KeyEvent& event) override;
    uint32_t GetInputType() const override;
};

/// Holds the listener that types and deletes in all texts.
class TextKeyEventListener {
public:
    static QwertyKeyEventListener* GetInstance();
};

}  // namespace KIVO::QOR
