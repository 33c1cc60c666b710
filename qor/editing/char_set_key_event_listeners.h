#pragma once

#include <cstdint>
#include <string_view>

#include "qor/editing/key_event_listener.h"

namespace KIVO::QOR {

/// Despite its name, the base of all listeners that type only the characters of a set. Its own set
/// is empty. OnKeyDown returns false for characters that are not in the set.
class NumberKeyEventListener : public BaseKeyEventListener {
public:
    NumberKeyEventListener();

    bool OnKeyDown(UIText& text, const KeyEvent& event) override;
    uint32_t GetInputType() const override { return inputType_; }
    virtual std::u16string_view GetValidCharacters() const { return characters_; }

protected:
    /// The lowest digit of `inputType` is its class, such as 4 for phone numbers and 5 for date and
    /// time. The highest is its variation, such as 0x10000 for only a date.
    NumberKeyEventListener(uint32_t inputType, std::u16string_view characters)
        : inputType_(inputType), characters_(characters) {}

private:
    uint32_t inputType_;
    std::u16string_view characters_;
};

class DateKeyEventListener : public NumberKeyEventListener {
public:
    static DateKeyEventListener* GetInstance();

private:
    DateKeyEventListener() : NumberKeyEventListener(0x10005, u"0123456789/-.") {}
};

class TimeKeyEventListener : public NumberKeyEventListener {
public:
    static TimeKeyEventListener* GetInstance();

private:
    TimeKeyEventListener() : NumberKeyEventListener(0x20005, u"0123456789:AaMmPp") {}
};

class DateTimeKeyEventListener : public NumberKeyEventListener {
public:
    static DateTimeKeyEventListener* GetInstance();

private:
    DateTimeKeyEventListener() : NumberKeyEventListener(0x5, u"0123456789:/-AaMmPp ") {}
};

class DialerKeyEventListener : public NumberKeyEventListener {
public:
    static DialerKeyEventListener* GetInstance();

private:
    DialerKeyEventListener() : NumberKeyEventListener(0x4, u"0123456789#*+-(),/N. ;") {}
};

class DigitsKeyEventListener : public NumberKeyEventListener {
public:
    enum DigitsStyle : uint32_t { PLAIN = 0, SIGNED = 1, DECIMAL = 2, SIGNED_DECIMAL = 3 };

    /// Any other style counts as PLAIN.
    static DigitsKeyEventListener* GetInstance(DigitsStyle style);

private:
    DigitsKeyEventListener(uint32_t inputType, std::u16string_view characters)
        : NumberKeyEventListener(inputType, characters) {}
};

}  // namespace KIVO::QOR
