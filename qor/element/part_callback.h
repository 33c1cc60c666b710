#pragma once

#include <set>

#include "qor/element/element.h"

namespace KIVO::QOR {

/// Invalidates an element, the parent, when one of its parts changes or is destroyed. LayerElements
/// that share their layers also share the callback, which then has several parents.
class PartCallback final : public Element::AttributesChangedCallback {
public:
    /// The parent must be removed before it is destroyed, unless the callback is destroyed first.
    void AddParent(Element* parent) { parents_.insert(parent); }
    void RemoveParent(Element* parent) { parents_.erase(parent); }

    /// Starts to listen to `part`. Returns false, and logs an error, if a parent would then contain
    /// itself.
    bool Attach(Element& part);
    /// Returns whether `part` may be added to `parent`. If `parent` is `part` or a part of it, logs
    /// an error and returns false.
    static bool RequireMayContain(const Element& parent, const Element& part);

    void OnAttributeChanged() override;
    bool CanBeSeen() const override;
    bool CanInvalidate(const Element& element) const override;

private:
    std::set<Element*> parents_;
};

}  // namespace KIVO::QOR
