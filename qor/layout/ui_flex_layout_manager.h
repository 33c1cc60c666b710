#pragma once

#include <jni.h>

#include <cstddef>
#include <cstdint>

#include "qor/component/ui_layout_manager.h"

namespace KIVO::QOR {

/// Hands the children to a flex container of the host, which measures and places them.
///
/// What fails is logged. An exception of the host is described and cleared: from its `measure` it
/// counts as no result, which gives the size 0; from anything else it ends the pass.
class UIFlexLayoutManager : public UILayoutManager {
public:
    ~UIFlexLayoutManager() override;

    /// The first object hands out the children. Both may be collected, and then count as null. Asks
    /// for no layout.
    void SetFlexContainer(JNIEnv* env, jobject componentContainer, jobject flexContainer);

    /// Unlike that of a component, it takes AT_MOST 0 as a limit.
    static int ResolveSize(int size, uint32_t spec);

    void OnMeasure(uint32_t widthSpec, uint32_t heightSpec) override;
    /// All children, whatever the range.
    void OnLayout(const RectT<int>& rect, size_t first, size_t last) override;
    using UILayoutManager::OnLayout;

private:
    bool HasHostObjects() const {
        return componentContainer_ != nullptr || flexContainer_ != nullptr;
    }
    void ReleaseHostObjects(JNIEnv* env);

    jweak componentContainer_ = nullptr;
    jweak flexContainer_ = nullptr;
};

}  // namespace KIVO::QOR
