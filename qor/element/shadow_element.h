#pragma once

#include <memory>

#include "qor/element/element.h"
#include "qor/element/shadow_element_utils.h"

namespace KIVO::QOR {

/// The four numbers that shape a component's shadow. The element itself draws nothing.
class ShadowElement : public ElementWithPlugin {
    QOR_TYPE(ShadowElement, ElementWithPlugin)

public:
    /// The host writes into them also after an element has taken them over.
    struct ShadowStyleParams {
        float elevation = 0;
        float ambientAlpha = 0;
        float spotAlpha = 0;
        float translationY = 0;
    };

    /// Takes over the parameters. Without any, all four numbers are 0 for good.
    explicit ShadowElement(ShadowStyleParams* params) : shadowParams_(params) {}

    int GetType() const override { return TYPE_SHADOW; }

    float GetElevation() const { return GetParams().elevation; }
    float GetAmbientAlpha() const { return GetParams().ambientAlpha; }
    float GetSpotAlpha() const { return GetParams().spotAlpha; }
    float GetTranslationY() const { return GetParams().translationY; }
    /// Does not invalidate: a component reads the numbers when it is given the element.
    void SetShadowEffectParams(float elevation, float ambientAlpha, float spotAlpha,
                               float translationY);

    // The device's configuration, as ShadowElementUtils reads it. ---------------------------------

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
