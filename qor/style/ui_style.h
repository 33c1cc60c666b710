#pragma once

#include <memory>
#include <string>
#include <unordered_map>

#include "qor/style/ui_value.h"

namespace KIVO::QOR::UIStyles {

/// A named set of properties, which can be applied to any number of components. Only one thread at
/// a time may use a style.
class UIStyle : public std::enable_shared_from_this<UIStyle> {
public:
    explicit UIStyle(std::u16string name) : name_(std::move(name)) {}

    /// Returns a shared pointer that does not own the style, for a function that takes one while
    /// the host owns the style. The function must not keep the pointer.
    static std::shared_ptr<UIStyle> Borrow(UIStyle* style) {
        return {style, [](UIStyle*) {}};
    }

    const std::u16string& GetName() const { return name_; }
    bool HasProperty(const std::string& name) const { return properties_.contains(name); }
    /// Returns null if the style does not have this property.
    std::shared_ptr<UIValue> GetPropertyValue(const std::string& name) const;
    void SetPropertyValue(const std::string& name, std::shared_ptr<UIValue> value) {
        properties_[name] = std::move(value);
    }
    /// Returns whether the style had this property.
    bool RemoveProperty(const std::string& name) { return properties_.erase(name) != 0; }

    /// Moves all properties of `other` to this style, where they replace properties of the same
    /// name. The name of this style becomes the name of `other`, a dot and its own name. Does
    /// nothing if `other` is null. Returns this style, to which a shared pointer must exist
    /// already.
    std::shared_ptr<UIStyle> Merge(const std::shared_ptr<UIStyle>& other);

private:
    std::u16string name_;
    std::unordered_map<std::string, std::shared_ptr<UIValue>> properties_;
};

}  // namespace KIVO::QOR::UIStyles
