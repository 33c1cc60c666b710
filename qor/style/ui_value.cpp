#include "qor/style/ui_value.h"

#include <cmath>
#include <limits>

#include "base/logger.h"

namespace KIVO::QOR::UIStyles {

template <typename T>
T UIValue::As(const char* mismatch) const {
    if (const T* value = std::get_if<T>(&value_)) {
        return *value;
    }
    LogError("%s", mismatch);
    return T();
}

bool UIValue::AsBool() const {
    return As<bool>("UIValue is not bool");
}

int UIValue::AsInteger() const {
    return As<int>("UIValue is not int");
}

long long UIValue::AsLong() const {
    return As<long long>("UIValue is not long");
}

double UIValue::AsDouble() const {
    return As<double>("UIValue is not double");
}

Colors::RgbColor UIValue::AsColor() const {
    return As<Colors::RgbColor>("UIValue is not RgbColor");
}

std::shared_ptr<UIStateColor> UIValue::AsStateColor() const {
    return As<std::shared_ptr<UIStateColor>>("UIValue is not UIStateColor");
}

std::shared_ptr<Element> UIValue::AsElement() const {
    return As<std::shared_ptr<Element>>("UIValue is not Element");
}

std::u16string UIValue::AsU16String() const {
    return As<std::u16string>("UIValue is not u16string");
}

bool UIValue::operator==(const UIValue& other) const {
    if (IsDouble() && other.IsDouble()) {
        return std::abs(AsDouble() - other.AsDouble()) <= std::numeric_limits<double>::epsilon();
    }
    return value_ == other.value_;
}

}  // namespace KIVO::QOR::UIStyles
