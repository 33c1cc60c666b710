#pragma once

#include <memory>
#include <string>
#include <variant>

#include "qorcoreui_adapter/color/colors.h"

namespace KIVO::QOR {

class Element;
class UIStateColor;

namespace UIStyles {

/// The value of a style property. It has one of eight types, and is not converted to another: an
/// int is not read as a long.
class UIValue {
public:
    explicit UIValue(bool value) : value_(value) {}
    explicit UIValue(int value) : value_(value) {}
    explicit UIValue(long long value) : value_(value) {}
    explicit UIValue(double value) : value_(value) {}
    explicit UIValue(const Colors::RgbColor& value) : value_(value) {}
    explicit UIValue(std::shared_ptr<UIStateColor> value) : value_(std::move(value)) {}
    explicit UIValue(std::shared_ptr<Element> value) : value_(std::move(value)) {}
    explicit UIValue(const std::u16string& value) : value_(value) {}
    /// Without this constructor, a string literal would be converted to bool.
    explicit UIValue(const char16_t* value) : value_(std::u16string(value)) {}

    bool IsBool() const { return std::holds_alternative<bool>(value_); }
    bool IsInteger() const { return std::holds_alternative<int>(value_); }
    bool IsLong() const { return std::holds_alternative<long long>(value_); }
    bool IsDouble() const { return std::holds_alternative<double>(value_); }
    bool IsColor() const { return std::holds_alternative<Colors::RgbColor>(value_); }
    bool IsStateColor() const {
        return std::holds_alternative<std::shared_ptr<UIStateColor>>(value_);
    }
    bool IsElement() const { return std::holds_alternative<std::shared_ptr<Element>>(value_); }
    bool IsU16String() const { return std::holds_alternative<std::u16string>(value_); }

    // These functions return the value. If it has another type, they log an error and return false,
    // 0, opaque white, null or an empty string.

    bool AsBool() const;
    int AsInteger() const;
    long long AsLong() const;
    double AsDouble() const;
    Colors::RgbColor AsColor() const;
    std::shared_ptr<UIStateColor> AsStateColor() const;
    std::shared_ptr<Element> AsElement() const;
    std::u16string AsU16String() const;

    /// Two doubles are equal if they differ by at most the epsilon of double. Elements and state
    /// colours are equal only if they are the same object.
    bool operator==(const UIValue& other) const;

private:
    template <typename T>
    T GetAs(const char* typeError) const;

    std::variant<bool, int, long long, double, Colors::RgbColor, std::shared_ptr<UIStateColor>,
                 std::shared_ptr<Element>, std::u16string>
        value_;
};

}  // namespace UIStyles
}  // namespace KIVO::QOR
