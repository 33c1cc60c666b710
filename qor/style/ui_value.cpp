#include "qor/style/ui_value.h"

#include <cmath>
#include <limits>

#include "base/logger.h"

namespace KIVO::QOR::UIStyles {

template <typename T>
T UIValue::RepeatA(const char* mismatch) const {
    if (const T* value = std::get_if<T>(&value_)) {
        return *value;
    }
    LogError("%s", mismatch);
    return T();
}

bool UIValue::AsBool() const {
    return RepeatA<bool>("UIValue is not bool");
}

int UIValue::AsInteger() const {
    return RepeatA<int>("UIValue is not int");
}

long long UIValue::AsLong() const {
    return RepeatA<long long>("UIValue is not long");
}

double UIValue::AsDouble() const {
    return RepeatA<double>("UIValue is not double");
}

Colors::RgbColor UIValue::AsColor() const {
    return RepeatA<Colors::RgbColor>("UIValue is not RgbColor");
}

std::shared_ptr<UIStateColor> UIValue::AsStateColor() const {
    return RepeatA<std::shared_ptr<UIStateColor>>("UIValue is not UIStateColor");
}

std::shared_ptr<Element> UIValue::AsElement() const {
    return RepeatA<std::shared_ptr<Element>>("UIValue is not Element");
}

std::u16string UIValue::AsU16String() const {
    return RepeatA<std::u16string>("UIValue is not u16string");
}

bool UIValue::operator==(const UIValue& other) const {
    if (IsDouble() && other.IsDouble()) {
        return std::abs(AsDouble() - other.AsDouble()) <= std::numeric_limits<double>::epsilon();
    }
    return value_ == other.value_;
}

}  // namespace KIVO::QOR::UIStyles
