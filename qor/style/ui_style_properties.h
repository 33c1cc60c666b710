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

    /// Despite its name, a list: the rows are applied in its order.
    static const Table attrMethodMap_;

    UIStyleProperties() = delete;

    /// Applies the rows for which the style has a value.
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

    /// Calls the ApplyStyle of `Base`, and then applies this table.
    template <typename Base>
    static void ApplyAfter(T* component, const std::shared_ptr<UIStyle>& style) {
        component->Base::ApplyStyle(style);
        ApplyTo(component, style);
    }

    /// Makes a row that reads a value of the type `Type` and passes it to `set`. `set` is a member
    /// function of the component, or a function whose first parameter is the component. A number is
    /// converted to the type of the parameter of `set`. If the value has another type, the row logs
    /// an error and passes a default, as the functions of UIValue do.
    template <typename Type, typename Set>
    static Property Row(const char* name, Set set) {
        return {name, [set](T* component, std::shared_ptr<UIValue> value) {
                    if (component != nullptr && value != nullptr) {
                        std::invoke(set, *component, Read<Type>(*value));
                    }
                }};
    }

    /// Makes a row that is skipped for a component bound to its host object: that object takes the
    /// property from the style, and passes it to its own setter.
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
            return value.AsElement().get();  // the value owns it
        } else {
            static_assert(std::is_same_v<Type, std::u16string>);
            return value.AsU16String();
        }
    }
};

/// Returns the layout configuration of the component. If the configuration is not a `Config`, first
/// replaces it by a new `Config`, which keeps only the width and height of the old one. Returns
/// null if a listener of this change has set a configuration of yet another type.
template <typename Config>
Config* GetOrConvertLayoutConfig(UIComponent* component) {
    UILayoutConfig* current = component->GetLayoutConfig();
    if (Config* config = QorDynamicCast<Config>(current)) {
        return config;
    }
    const Config converted(current->width, current->height);
    component->SetLayoutConfig(&converted);
    return QorDynamicCast<Config>(component->GetLayoutConfig());
}

/// Creates the regular, upright font of a family, for rows that take the name of a family.
std::unique_ptr<Font> CreateRegularFont(const std::u16string& family);

}  // namespace UIStyles
}  // namespace KIVO::QOR
