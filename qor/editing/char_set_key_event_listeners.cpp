#include "qor/editing/char_set_key_event_listeners.h"

#include "qor/event/key_event.h"
#include "qor/label/ui_text.h"

namespace KIVO::QOR {

NumberKeyEventListener::NumberKeyEventListener()
    : NumberKeyEventListener(UIText::INPUT_CLASS_NONE, {}) {}

bool NumberKeyEventListener::OnKeyDown(UIText& text, const KeyEvent& event) {
    if (event.character == 0) {
        return BaseKeyEventListener::OnKeyDown(text, event);
    }
    const auto unit = static_cast<char16_t>(event.character);
    if (GetValidCharacters().find(unit) == std::u16string_view::npos) {
        return false;
    }
    Type(text, unit);
    return true;
}

DateKeyEventListener* DateKeyEventListener::GetInstance() {
    static DateKeyEventListener instance;
    return &instance;
}

TimeKeyEventListener* TimeKeyEventListener::GetInstance() {
    static TimeKeyEventListener instance;
    return &instance;
}

DateTimeKeyEventListener* DateTimeKeyEventListener::GetInstance() {
    static DateTimeKeyEventListener instance;
    return &instance;
}

DialerKeyEventListener* DialerKeyEventListener::GetInstance() {
    static DialerKeyEventListener instance;
    return &instance;
}

DigitsKeyEventListener* DigitsKeyEventListener::GetInstance(DigitsStyle style) {
    // In an input type, 3 is the class of numbers, 0x10 stands for a sign and 0x20 for decimals. So
    // the first type should be 0x3 and the last 0x33, but callers may rely on the wrong ones.
    static DigitsKeyEventListener byStyle[] = {
        {0x2, u"0123456789"},
        {0x13, u"0123456789-+"},
        {0x23, u"0123456789."},
        {0x3, u"0123456789-+."},
    };
    return &byStyle[style <= SIGNED_DECIMAL ? style : PLAIN];
}

}  // namespace KIVO::QOR
