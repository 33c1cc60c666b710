#pragma once

#include <jni.h>

#include <cstddef>
#include <cstdint>

#include "qor/component/ui_layout_manager.h"

namespace KIVO::QOR {

/// Lets a flex container, which is an object of the host, measure and place the children.
///
/// OnMeasure gives the flex container all children and asks it for the size of the content.
/// OnLayout tells it the rectangle, in which it places the children itself.
///
/// Failures are logged. An exception of the host is printed and cleared. After an exception from
/// `measure`, the content has the size 0; any other exception ends the pass.
class UIFlexLayoutManager : public UILayoutManager {
public:
    ~UIFlexLayoutManager() override;

    /// Sets the host objects: `componentContainer` returns the children, `flexContainer` measures
    /// and places them. Keeps only weak references; a collected object counts as null. Does not
    /// request a layout.
    void SetFlexContainer(JNIEnv* env, jobject componentContainer, jobject flexContainer);

    /// Returns the size that is nearest to `size` and allowed by the spec. AT_MOST with the size 0
    /// is a limit here, but not for UIComponent::ResolveSize.
    static int ResolveSize(int size, uint32_t spec);

    void OnMeasure(uint32_t widthSpec, uint32_t heightSpec) override;
    /// Places all children; `first` and `last` are ignored.
    void OnLayout(const RectT<int>& rect, size_t first, size_t last) override;
    using UILayoutManager::OnLayout;

private:
    /// Returns whether at least one of the two objects is set.
    bool HasHostObjects() const {
        return componentContainer_ != nullptr || flexContainer_ != nullptr;
    }
    /// Deletes the two references, but does not reset the fields.
    void ReleaseHostObjects(JNIEnv* env);

    jweak componentContainer_ = nullptr;
    jweak flexContainer_ = nullptr;
};

}  // namespace KIVO::QOR
