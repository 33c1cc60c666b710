#include "platform/font/font_face.h"

#include <fontconfig/fontconfig.h>
#include <hb-ot.h>

#include <algorithm>

#include "include/core/SkFontArguments.h"
#include "include/core/SkFontMgr.h"
#include "include/core/SkStream.h"
#include "include/ports/SkFontMgr_fontconfig.h"

namespace KIVO::QOR {
namespace {

/// Units per em in the HarfBuzz fonts. There are many because HarfBuzz rounds advances to whole
/// units.
constexpr int ADVANCE_SCALE = 1 << 16;

/// Returns all axes of the face with their values: those of the named instance with the number
/// `instance`, or the defaults if that is 0, except where `settings` has another value.
std::vector<minikin::FontVariation> ReadAxes(hb_face_t* face, unsigned instance,
                                             const std::vector<minikin::FontVariation>& settings) {
    unsigned count = hb_ot_var_get_axis_count(face);
    std::vector<hb_ot_var_axis_info_t> infos(count);
    hb_ot_var_get_axis_infos(face, /*start_offset=*/0, &count, infos.data());
    std::vector<float> values;
    for (const hb_ot_var_axis_info_t& info : infos) {
        values.push_back(info.default_value);
    }
    if (instance > 0) {
        hb_ot_var_named_instance_get_design_coords(face, instance - 1, &count, values.data());
    }
    std::vector<minikin::FontVariation> axes;
    for (size_t i = 0; i < infos.size(); ++i) {
        for (const minikin::FontVariation& setting : settings) {
            if (setting.axisTag == infos[i].tag) {
                values[i] = std::clamp(setting.value, infos[i].min_value, infos[i].max_value);
            }
        }
        axes.emplace_back(infos[i].tag, values[i]);
    }
    return axes;
}

/// Creates a HarfBuzz font that measures advances with these settings. It can't change any more, so
/// any thread may use it.
hb_font_t* MakeMeasuringFont(hb_face_t* face, const std::vector<minikin::FontVariation>& axes) {
    hb_font_t* font = hb_font_create(face);
    hb_font_set_scale(font, ADVANCE_SCALE, ADVANCE_SCALE);
    std::vector<hb_variation_t> variations;
    for (const minikin::FontVariation& axis : axes) {
        variations.push_back({axis.axisTag, axis.value});
    }
    hb_font_set_variations(font, variations.data(), variations.size());
    hb_font_make_immutable(font);
    return font;
}

/// Returns a font manager that shares the configuration that fontconfig has read already. Skia's
/// default one would read it again.
SkFontMgr& GetSkFontMgr() {
    static SkFontMgr* manager = SkFontMgr_New_FontConfig(FcConfigReference(nullptr)).release();
    return *manager;
}

}  // namespace

std::shared_ptr<const FontFace> FontFace::Open(sk_sp<SkData> data, int index,
                                               const std::vector<minikin::FontVariation>& axes) {
    if (!data || index < 0) {
        return nullptr;
    }
    const unsigned faceIndex = index & 0xFFFF;
    const unsigned namedInstance = index >> 16;
    // The blob only refers to the bytes, which `data` owns.
    hb_blob_t* blob = hb_blob_create(static_cast<const char*>(data->data()), data->size(),
                                     HB_MEMORY_MODE_READONLY, nullptr, nullptr);
    hb_face_t* face = faceIndex < hb_face_count(blob) ? hb_face_create(blob, faceIndex) : nullptr;
    hb_blob_destroy(blob);
    if (!face || hb_face_get_glyph_count(face) == 0) {
        hb_face_destroy(face);
        return nullptr;
    }

    std::shared_ptr<FontFace> result(new FontFace(std::move(data), faceIndex));
    result->axes_ = ReadAxes(face, namedInstance, axes);
    result->hbFont_.reset(MakeMeasuringFont(face, result->axes_));
    hb_face_destroy(face);
    return result;
}

float FontFace::GetAdvance(uint32_t glyph) const {
    return static_cast<float>(hb_font_get_glyph_h_advance(hbFont_.get(), glyph)) / ADVANCE_SCALE;
}

const sk_sp<SkTypeface>& FontFace::GetSkTypeface() const {
    std::call_once(typefaceOnce_, [this] {
        // Skia ignores the settings unless all axes are given.
        std::vector<SkFontArguments::VariationPosition::Coordinate> coordinates;
        for (const minikin::FontVariation& axis : axes_) {
            coordinates.push_back({axis.axisTag, axis.value});
        }
        SkFontArguments arguments;
        arguments.setCollectionIndex(index_);
        arguments.setVariationDesignPosition(
            {coordinates.data(), static_cast<int>(coordinates.size())});
        typeface_ = GetSkFontMgr().makeFromStream(SkMemoryStream::Make(data_), arguments);
    });
    return typeface_;
}

}  // namespace KIVO::QOR
