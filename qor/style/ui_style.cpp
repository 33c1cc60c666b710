#include "qor/style/ui_style.h"

#include <utility>

namespace KIVO::QOR::UIStyles {

std::shared_ptr<UIValue> UIStyle::GetPropertyValue(const std::string& name) const {
    const auto found = properties_.find(name);
    return found != properties_.end() ? found->second : nullptr;
}

std::shared_ptr<UIStyle> UIStyle::Merge(const std::shared_ptr<UIStyle>& other) {
    if (other != nullptr) {
        name_ = other->name_ + u"." + name_;
        for (auto& [name, value] : std::exchange(other->properties_, {})) {
            properties_[name] = std::move(value);
        }
    }
    return shared_from_this();
}

}  // namespace KIVO::QOR::UIStyles
