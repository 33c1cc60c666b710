#pragma once

#include <memory>
#include <string>
#include <variant>

#include "qorcoreui_adapter/color/colors.h"

namespace KIVO::QOR {

class Element;
class UIStateColor;

namespace UIStyles {

/// One value of a style, of one of eight types. No type counts as another: an int is no long.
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
    explicit UIValue(const char16_t* value) : value_(std::u16string(value)) {}  // or it were a bool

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

    /// A value of another type logs that, and returns false, 0, opaque white, null or nothing.
    bool AsBool() const;
    int AsInteger() const;
    long long AsLong() const;
    double AsDouble() const;
    Colors::RgbColor AsColor() const;
    std::shared_ptr<UIStateColor> AsStateColor() const;
    std::shared_ptr<Element> AsElement() const;
    std::u16string AsU16String() const;

    /// Doubles may differ by their epsilon; elements and state colours must be the same object.
    bool operator==(const UIValue& other) const;

private:
    template <typename T>
    T GetAs(const char* mismatch) const;

    std::variant<bool, int, long long, double, Colors::RgbColor, std::shared_ptr<UIStateColor>,
                 std::shared_ptr<Element>, std::u16string>
        value_;
};

}  // namespace UIStyles
}  // namespace KIVO::QOR
