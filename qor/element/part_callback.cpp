/*
 * Passes changes of a part up to the elements in parents_, and answers questions about visibility
 * and containment by asking those same parents. Attach checks every current parent before it
 * registers the callback, so a refused part is never listened to.
 */
#include "qor/element/part_callback.h"

#include <algorithm>

#include "base/logger.h"

namespace KIVO::QOR {

bool PartCallback::Attach(Element& part) {
    const auto mayContain = [&](const Element* parent) { return RequireMayContain(*parent, part); };
    // Without parents, all_of is true and the part is accepted.
    if (!std::ranges::all_of(parents_, mayContain)) {
        return false;
    }
    part.AddAttributesChangedCallBack(this);
    return true;
}

bool PartCallback::RequireMayContain(const Element& parent, const Element& part) {
    if (parent.IsWithin(part)) {
        LogError("An element can't contain itself");
        return false;
    }
    return true;
}

void PartCallback::OnAttributeChanged() {
    // Invalidate may call a listener that removes other parents. So the next one is looked up.
    for (auto next = parents_.begin(); next != parents_.end();) {
        Element* const parent = *next;
        parent->Invalidate();
        // Searches by address, so this works even if the parent was just erased.
        next = parents_.upper_bound(parent);
    }
}

bool PartCallback::CanBeSeen() const {
    return std::ranges::any_of(parents_, &Element::CanBeSeen);
}

bool PartCallback::CanInvalidate(const Element& element) const {
    return std::ranges::any_of(parents_,
                               [&](const Element* parent) { return parent->IsWithin(element); });
}

}  // namespace KIVO::QOR
