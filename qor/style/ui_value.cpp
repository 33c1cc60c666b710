/*
 * Reads the typed content of a UIValue and compares two values. Each As function passes its type
 * and error text to GetAs, which does the lookup.
 */
#include "qor/style/ui_value.h"

#include <cmath>
#include <limits>

#include "base/logger.h"

namespace KIVO::QOR::UIStyles {

template <typename T>
T UIValue::GetAs(const char* typeError) const {
    // get_if gives null for another type, where std::get would throw.
    if (const T* value = std::get_if<T>(&value_)) {
        return *value;
    }
    // Tests match this text, including the type name at its end.
    LogError("%s", typeError);
    return T();
}

bool UIValue::AsBool() const {
    return GetAs<bool>("UIValue is not bool");
}

int UIValue::AsInteger() const {
    return GetAs<int>("UIValue is not int");
}

long long UIValue::AsLong() const {
    return GetAs<long long>("UIValue is not long");
}

double UIValue::AsDouble() const {
    return GetAs<double>("UIValue is not double");
}

Colors::RgbColor UIValue::AsColor() const {
    return GetAs<Colors::RgbColor>("UIValue is not RgbColor");
}

std::shared_ptr<UIStateColor> UIValue::AsStateColor() const {
    return GetAs<std::shared_ptr<UIStateColor>>("UIValue is not UIStateColor");
}

std::shared_ptr<Element> UIValue::AsElement() const {
    return GetAs<std::shared_ptr<Element>>("UIValue is not Element");
}

std::u16string UIValue::AsU16String() const {
    return GetAs<std::u16string>("UIValue is not u16string");
}

bool UIValue::operator==(const UIValue& other) const {
    if (IsDouble() && other.IsDouble()) {
        return std::abs(AsDouble() - other.AsDouble()) <= std::numeric_limits<double>::epsilon();
    }
    // Variants that hold different types are unequal, so int 1 differs from double 1.0. Shared
    // pointers compare by address.
    return value_ == other.value_;
}

}  // namespace KIVO::QOR::UIStyles
