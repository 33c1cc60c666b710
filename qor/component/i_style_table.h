#pragma once

#include <memory>

namespace KIVO::QOR {

class UIComponent;

namespace UIStyles {
class UIStyle;
}

/// The properties of a style that every component understands, and their setters.
class IStyleTable {
public:
    virtual ~IStyleTable() = default;

    /// Sets those that the style holds, in the order of the table. Neither is null.
    virtual void ApplyTo(UIComponent* component,
                         const std::shared_ptr<UIStyles::UIStyle>& style) const = 0;
};

}  // namespace KIVO::QOR
