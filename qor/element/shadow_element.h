#pragma once

#include <memory>

#include "qor/element/element.h"
#include "qor/element/shadow_element_utils.h"

namespace KIVO::QOR {

/// Holds the four numbers that shape the shadow of a component. The element itself draws nothing.
class ShadowElement : public ElementWithPlugin {
    QOR_TYPE(ShadowElement, ElementWithPlugin)

public:
    /// The host keeps the address of these numbers, and may change them after it has given them to
    /// an element.
    struct ShadowStyleParams {
        float elevation = 0;     ///< The altitude that the component gets.
        float ambientAlpha = 0;  ///< From 0 to 1. The shadow on all sides.
        float spotAlpha = 0;     ///< From 0 to 1. The shadow that the light casts to one side.
        float translationY = 0;  ///< The vertical offset of the shadow. Has no effect with Skia.
    };

    /// Takes ownership of the parameters. If they are null, all four numbers are always 0.
    explicit ShadowElement(ShadowStyleParams* params) : shadowParams_(params) {}

    int GetType() const override { return TYPE_SHADOW; }

    float GetElevation() const { return GetParams().elevation; }
    float GetAmbientAlpha() const { return GetParams().ambientAlpha; }
    float GetSpotAlpha() const { return GetParams().spotAlpha; }
    float GetTranslationY() const { return GetParams().translationY; }
    /// Does not invalidate the element. A component shows the new numbers when it next updates its
    /// shadow.
    void SetShadowEffectParams(float elevation, float ambientAlpha, float spotAlpha,
                               float translationY);

    // The device's configuration. See ShadowElementUtils. -----------------------------------------

    static int GetShadowFeatureEnable() { return ShadowElementUtils::GetShadowFeatureEnable(); }
    static const ShadowElementUtils::Table& GetDeviceInfoList() {
        return ShadowElementUtils::GetDeviceInfoList();
    }
    static const ShadowElementUtils::Table& GetEffectInfoList() {
        return ShadowElementUtils::GetEffectInfoList();
    }

private:
    ShadowStyleParams GetParams() const;

    std::unique_ptr<ShadowStyleParams> shadowParams_;
};

}  // namespace KIVO::QOR
