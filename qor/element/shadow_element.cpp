/*
 * Writes new numbers into the struct that the host also points to, instead of replacing it;
 * without a struct, the writes are dropped.
 */
#include "qor/element/shadow_element.h"

namespace KIVO::QOR {

void ShadowElement::SetShadowEffectParams(float elevation, float ambientAlpha, float spotAlpha,
                                          float translationY) {
    if (shadowParams_ != nullptr) {
        *shadowParams_ = {elevation, ambientAlpha, spotAlpha, translationY};
    }
}

ShadowElement::ShadowStyleParams ShadowElement::GetParams() const {
    return shadowParams_ != nullptr ? *shadowParams_ : ShadowStyleParams();
}

}  // namespace KIVO::QOR
