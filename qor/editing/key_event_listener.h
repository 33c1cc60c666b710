#pragma once

#include <cstdint>

namespace KIVO::QOR {

class UIText;
struct KeyEvent;

/// Turns keys into edits of a text, and returns whether it has used the key. Listeners have no
/// state: all texts share them. This one knows Backspace and Delete.
class BaseKeyEventListener {
public:
    virtual ~BaseKeyEventListener() = default;

    virtual bool OnKeyDown(UIText& text, const KeyEvent& event);
    virtual bool OnKeyUp(UIText&, const KeyEvent&) { return false; }
    virtual bool OnKeyLongPress(UIText&, const KeyEvent&) { return false; }
    /// The input type of a text for such keys.
    virtual uint32_t GetInputType() const;

protected:
    /// In place of the selection.
    static void Type(UIText& text, char16_t unit);

private:
    static bool BackspaceKeyOrDeleteKey(bool isBackspace, UIText& text);
    static bool OnDeleteSelection(UIText& text, int start, int end);
    static bool OnBackspaceKey(UIText& text, int cursor);
    static bool OnDeleteKey(UIText& text, int length, int cursor);
};

/// Types any character.
class QwertyKeyEventListener : public BaseKeyEventListener {
public:
    bool OnKeyDown(UIText& text, const KeyEvent& event) override;
    uint32_t GetInputType() const override;
};

/// Where a text sends all keys that do not move the cursor.
class TextKeyEventListener {
public:
    static QwertyKeyEventListener* GetInstance();
};

}  // namespace KIVO::QOR
