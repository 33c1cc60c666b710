#include "qor/element/part_callback.h"

#include <algorithm>

#include "base/logger.h"

namespace KIVO::QOR {

void PartCallback::AddParent(Element* parent) {
    std::erase(parents_, nullptr);
    parents_.emplace_back(parent);
}

void PartCallback::RemoveParent(const Element* parent) {
    std::erase(parents_, parent);
}

bool PartCallback::Attach(Element& part) {
    for (const SharedDataPointer<Element>& parent : parents_) {
        if (parent && !MayContain(*parent, part)) {
            return false;
        }
    }
    part.AddAttributesChangedCallBack(this);
    return true;
}

bool PartCallback::MayContain(const Element& parent, const Element& part) {
    if (parent.IsWithin(part)) {
        LogError("An element can't contain itself");
        return false;
    }
    return true;
}

void PartCallback::OnAttributeChanged() {
    for (const SharedDataPointer<Element>& parent : std::vector(parents_)) {
        if (parent) {
            parent->Element::Invalidate();
        }
    }
}

bool PartCallback::LeadsTo(const Element& element) const {
    return std::any_of(parents_.begin(), parents_.end(),
                       [&](const auto& parent) { return parent && parent->IsWithin(element); });
}

}  // namespace KIVO::QOR
