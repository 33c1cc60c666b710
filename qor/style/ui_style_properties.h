#pragma once

#include <functional>
#include <memory>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

#include "qor/component/ui_component.h"
#include "qor/style/ui_style.h"

namespace KIVO::QOR {

class Font;

namespace UIStyles {

/// The properties that the component class `T` adds to those of its base: a table of names and
/// what each does. A source file defines `attrMethodMap_` for the class, and then its ApplyStyle:
///
///     template <>
///     const UIStyleProperties<UIImage>::Table UIStyleProperties<UIImage>::attrMethodMap_ = {
///         Row<int>("scale_mode", &UIImage::SetScaleMode),
///     };
///
///     void UIImage::ApplyStyle(std::shared_ptr<UIStyle> style) {
///         UIStyleProperties<UIImage>::ApplyAfter<UIComponent>(this, style);
///     }
template <typename T>
class UIStyleProperties {
public:
    using Setter = std::function<void(T*, std::shared_ptr<UIValue>)>;
    using Property = std::pair<std::string, Setter>;
    using Table = std::vector<Property>;

    /// In the order of application.
    static const Table attrMethodMap_;

    UIStyleProperties() = delete;

    /// Runs the rows that the style has a value for.
    static void ApplyTo(T* component, std::shared_ptr<UIStyle> style) {
        if (style == nullptr) {
            return;
        }
        for (const auto& [name, setter] : attrMethodMap_) {
            if (std::shared_ptr<UIValue> value = style->GetPropertyValue(name)) {
                setter(component, std::move(value));
            }
        }
    }

    /// The ApplyStyle of `Base`, then this table.
    template <typename Base>
    static void ApplyAfter(T* component, const std::shared_ptr<UIStyle>& style) {
        component->Base::ApplyStyle(style);
        ApplyTo(component, style);
    }

    /// A row that reads a `Type` and hands it to `set`: a member function, or a function that takes
    /// the component first. A number is converted to the parameter's type as by a cast. A value of
    /// another type is logged, and gives the default.
    template <typename Type, typename Set>
    static Property Row(const char* name, Set set) {
        return {name, [set](T* component, std::shared_ptr<UIValue> value) {
                    if (component != nullptr && value != nullptr) {
                        std::invoke(set, *component, Read<Type>(*value));
                    }
                }};
    }

    /// Makes a row that is skipped for a component bound to its host object: that component takes
    /// the property from the style, and hands it to its own setter.
    static Property OnlyWithoutHost(Property row) {
        return {std::move(row.first),
                [set = std::move(row.second)](T* component, std::shared_ptr<UIValue> value) {
                    if (component != nullptr && !component->IsObjectBound()) {
                        set(component, std::move(value));
                    }
                }};
    }

private:
    template <typename Type>
    static Type Read(const UIValue& value) {
        if constexpr (std::is_same_v<Type, bool>) {
            return value.AsBool();
        } else if constexpr (std::is_same_v<Type, int>) {
            return value.AsInteger();
        } else if constexpr (std::is_same_v<Type, long long>) {
            return value.AsLong();
        } else if constexpr (std::is_same_v<Type, double>) {
            return value.AsDouble();
        } else if constexpr (std::is_same_v<Type, Colors::RgbColor>) {
            return value.AsColor();
        } else if constexpr (std::is_same_v<Type, Element*>) {
            return value.AsElement().get();  // the value keeps it
        } else {
            static_assert(std::is_same_v<Type, std::u16string>);
            return value.AsU16String();
        }
    }
};

/// The component's own layout configuration. One that is no `Config` is first replaced by a new
/// one, which keeps only width and height. Null when a listener of that change has put yet another
/// kind in its place.
template <typename Config>
Config* GetLayoutConfig(UIComponent* component) {
    UILayoutConfig* present = component->GetLayoutConfig();
    if (Config* config = QorDynamicCast<Config>(present)) {
        return config;
    }
    const Config converted(present->width, present->height);
    component->SetLayoutConfig(&converted);
    return QorDynamicCast<Config>(component->GetLayoutConfig());
}

/// For the rows that name a font family: its regular, upright font.
std::unique_ptr<Font> CreateRegularFont(const std::u16string& family);

}  // namespace UIStyles
}  // namespace KIVO::QOR
