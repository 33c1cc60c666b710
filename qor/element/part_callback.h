#pragma once

#include <vector>

#include "qor/element/element.h"

namespace KIVO::QOR {

/// What a container, wrapper or stack keeps in each of its parts: it passes their invalidations on
/// to the parent's listeners, without a new layout. Stacks that share their layers are several
/// parents of one callback.
class PartCallback final : public Element::AttributesChangedCallback {
public:
    void AddParent(Element* parent);
    void RemoveParent(const Element* parent);

    /// Listens to `part`. False, with a log line, when a parent would come to contain itself.
    bool Attach(Element& part);
    /// False, with the same line, when `parent` is `part` or within it.
    static bool MayContain(const Element& parent, const Element& part);

    void OnAttributeChanged() override;
    bool LeadsTo(const Element& element) const override;

private:
    std::vector<SharedDataPointer<Element>> parents_;
};

}  // namespace KIVO::QOR
