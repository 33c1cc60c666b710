#pragma once

#include <set>

#include "qor/element/element.h"

namespace KIVO::QOR {

/// What a container, wrapper or stack keeps in each of its parts: a change or the end of a part
/// invalidates the parent. Stacks that share their layers are several parents of one callback.
class PartCallback final : public Element::AttributesChangedCallback {
public:
    /// A parent that ends first has to be removed.
    void AddParent(Element* parent) { parents_.insert(parent); }
    void RemoveParent(Element* parent) { parents_.erase(parent); }

    /// Listens to `part`. False, with a log line, when a parent would come to contain itself.
    bool Attach(Element& part);
    /// False, with the same line, when `parent` is `part` or within it.
    static bool MayContain(const Element& parent, const Element& part);

    void OnAttributeChanged() override;
    bool CanBeSeen() const override;
    bool CanInvalidate(const Element& element) const override;

private:
    std::set<Element*> parents_;
};

}  // namespace KIVO::QOR
