#include "qorcoreui_adapter/paint/qor_mask_filter.h"

#include <algorithm>
#include <cstring>
#include <string_view>

#include "base/numbers.h"
#include "include/effects/SkTableMaskFilter.h"
#include "qorcoreui_adapter/paint/qor_paint.h"

namespace KIVO::QOR {

namespace {

/// An emboss filter in Skia's serialized form. Skia has no public function that creates such a
/// filter, but it can deserialize one.
struct WrittenEmboss {
    static constexpr std::string_view NAME = "SkEmbossMaskFilter";

    uint32_t nameLength = NAME.size();
    char name[20] = {};       // ends with a zero; padded to a multiple of 4 bytes
    uint32_t size = 24;       // of all fields that follow, in bytes
    uint32_t lightSize = 16;  // of the next four fields, in bytes
    float direction[3];
    uint16_t padding = 0;
    uint8_t ambient;
    uint8_t specular;
    float sigma;
};
static_assert(sizeof(WrittenEmboss) == 52);
static_assert(sizeof(WrittenEmboss::name) > WrittenEmboss::NAME.size());

uint8_t ToByte(float fraction) {
    return static_cast<uint8_t>(TruncToInt(std::clamp(fraction, 0.0f, 1.0f) * 255 + 0.5f));
}

}  // namespace

SkBlurStyle QORMaskFilter::GetType(Blur style) {
    switch (style) {
        case Blur::SOLID:
            return kSolid_SkBlurStyle;
        case Blur::OUTER:
            return kOuter_SkBlurStyle;
        case Blur::INNER:
            return kInner_SkBlurStyle;
        default:
            return kNormal_SkBlurStyle;
    }
}

QORMaskFilterSkia* Render::CreateSkiaBlurMaskFilter(float radius, QORMaskFilter::Blur style) {
    return new QORMaskFilterSkia(
        SkMaskFilter::MakeBlur(QORMaskFilter::GetType(style), BlurRadiusToSigma(radius)));
}

QORMaskFilterSkia* Render::CreateSkiaEmbossMaskFilter(const float* direction, float ambient,
                                                      float specular, float blurRadius) {
    WrittenEmboss written;
    WrittenEmboss::NAME.copy(written.name, WrittenEmboss::NAME.size());
    std::copy_n(direction, 3, written.direction);
    written.ambient = ToByte(ambient);
    written.specular = ToByte(specular / 16);  // ranges from 0 to 16
    written.sigma = BlurRadiusToSigma(blurRadius);
    return new QORMaskFilterSkia(SkMaskFilter::Deserialize(&written, sizeof(written)));
}

QORMaskFilterSkia* Render::CreateSkiaTableMaskFilter(const uint8_t* table) {
    return new QORMaskFilterSkia(sk_sp<SkMaskFilter>(SkTableMaskFilter::Create(table)));
}

}  // namespace KIVO::QOR
