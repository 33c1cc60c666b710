#pragma once

#include <memory>
#include <string>
#include <unordered_map>

#include "qor/style/ui_value.h"

namespace KIVO::QOR::UIStyles {

/// A named set of values, to be applied to any number of components. For one thread at a time.
class UIStyle : public std::enable_shared_from_this<UIStyle> {
public:
    explicit UIStyle(std::u16string name) : name_(std::move(name)) {}

    /// A share of a style that stays with the host, for the time of one call.
    static std::shared_ptr<UIStyle> Borrow(UIStyle* style) {
        return {style, [](UIStyle*) {}};
    }

    const std::u16string& GetName() const { return name_; }
    bool HasProperty(const std::string& name) const { return properties_.contains(name); }
    /// Null when there is none.
    std::shared_ptr<UIValue> GetPropertyValue(const std::string& name) const;
    void SetPropertyValue(const std::string& name, std::shared_ptr<UIValue> value) {
        properties_[name] = std::move(value);
    }
    /// Whether there was one.
    bool RemoveProperty(const std::string& name) { return properties_.erase(name) != 0; }

    /// Takes all properties away from the other, whose values win, and puts its name and a dot
    /// before the own. Null changes nothing. Returns this style, which a shared pointer must hold.
    std::shared_ptr<UIStyle> Merge(const std::shared_ptr<UIStyle>& other);

private:
    std::u16string name_;
    std::unordered_map<std::string, std::shared_ptr<UIValue>> properties_;
};

}  // namespace KIVO::QOR::UIStyles
