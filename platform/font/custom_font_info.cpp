#include "platform/font/custom_font_info.h"

#include <algorithm>

#include "base/numbers.h"
#include "platform/font/font_variation_utils.h"

namespace KIVO::QOR {
namespace {

/// Returns the style of a face. For a variable font, its settings count more than the style that
/// Skia reads from the file.
FontStyle ReadStyle(const FontFace& face, const SkTypeface& typeface) {
    constexpr auto WEIGHT = FontVariationAxis::ToTag(FontVariationAxis::FONT_VARIATION_WEIGHT_TAG);
    constexpr auto ITALIC = FontVariationAxis::ToTag(FontVariationAxis::FONT_VARIATION_ITALIC_TAG);
    int weight = typeface.fontStyle().weight();
    bool italic = typeface.fontStyle().slant() != SkFontStyle::kUpright_Slant;
    for (const minikin::FontVariation& axis : face.GetAxes()) {
        if (axis.axisTag == WEIGHT) {
            weight = TruncToInt(axis.value);
        } else if (axis.axisTag == ITALIC) {
            italic = axis.value > 0;
        }
    }
    return {weight, italic};
}

}  // namespace

minikin::FontStyle FontStyle::ToMinikin() const {
    return {static_cast<uint16_t>(std::clamp(weight_, 1, 1000)),
            minikin::FontStyle::Slant(italic_)};
}

CustomFontInfo::CustomFontInfo(std::shared_ptr<FontDataBuffer> buffer, int weight, int italic,
                               int index, std::vector<minikin::FontVariation> axes)
    : buffer_(std::move(buffer)),
      index_(index),
      axes_(std::move(axes)),
      style_(weight > 0 ? weight : FontStyle().GetWeight(), italic > 0),
      weightIsUnknown_(weight <= 0),
      slantIsUnknown_(italic < 0) {}

CustomFontInfo::CustomFontInfo(std::string path, int index, FontStyle style,
                               std::string localeProfile)
    : path_(std::move(path)),
      index_(index),
      localeProfile_(std::move(localeProfile)),
      style_(style) {}

void CustomFontInfo::AnalyzeStyle() {
    if (!weightIsUnknown_ && !slantIsUnknown_) {
        return;
    }
    const std::shared_ptr<const FontFace> face = OpenFace();
    if (!face || !face->GetSkTypeface()) {
        return;
    }
    const FontStyle fromFont = ReadStyle(*face, *face->GetSkTypeface());
    style_ = {weightIsUnknown_ ? fromFont.GetWeight() : style_.GetWeight(),
              slantIsUnknown_ ? fromFont.IsItalic() : style_.IsItalic()};
}

std::shared_ptr<const FontFace> CustomFontInfo::OpenFace() const {
    return buffer_ ? buffer_->GetFace()
                   : FontFace::Open(SkData::MakeFromFileName(path_.c_str()), index_, axes_);
}

}  // namespace KIVO::QOR
