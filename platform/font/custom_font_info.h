#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/font/font_data_buffer.h"
#include "platform/minikin/FontStyle.h"

namespace KIVO::QOR {

/// Weight (400 is regular) and slant, as the host reads them.
class FontStyle {
public:
    FontStyle() = default;
    FontStyle(int weight, bool italic) : weight_(weight), italic_(italic) {}

    int GetWeight() const { return weight_; }
    bool IsItalic() const { return italic_; }

    /// The style for text layout, which knows weights from 1 to 1000.
    minikin::FontStyle ToMinikin() const;

private:
    int weight_ = 400;
    bool italic_ = false;
};

/// Where a font face comes from and what it is.
class CustomFontInfo {
public:
    /// A face in memory. A weight of 0 or less, and a negative `italic`, are left to AnalyzeStyle.
    CustomFontInfo(std::shared_ptr<FontDataBuffer> buffer, int weight, int italic, int index,
                   std::vector<minikin::FontVariation> axes);
    /// An installed face; `index` as for FontFace::Open.
    CustomFontInfo(std::string path, int index, FontStyle style, std::string localeProfile);

    /// Reads the weight and the slant from the font itself where they are unknown.
    void AnalyzeStyle();

    /// False when the bytes in memory were no font. An installed one is taken at its word.
    bool HasFont() const { return !buffer_ || buffer_->GetFace(); }

    /// Null when there is no font, or its file is gone.
    std::shared_ptr<const FontFace> OpenFace() const;

    /// Empty for a font in memory.
    const std::string& GetPath() const { return path_; }
    /// Which face of a collection file.
    int GetCollectionIndex() const { return index_ & 0xFFFF; }
    /// The languages it is preferred for, as minikin's locale lists have them. Mostly empty.
    const std::string& GetLocaleProfile() const { return localeProfile_; }
    const std::vector<minikin::FontVariation>& GetVariationAxes() const { return axes_; }
    void SetVariationAxes(std::vector<minikin::FontVariation> axes) { axes_ = std::move(axes); }
    const FontStyle& GetStyle() const { return style_; }

private:
    std::shared_ptr<FontDataBuffer> buffer_;
    std::string path_;
    int index_;
    std::string localeProfile_;
    std::vector<minikin::FontVariation> axes_;
    FontStyle style_;
    bool weightIsUnknown_ = false;
    bool slantIsUnknown_ = false;
};

}  // namespace KIVO::QOR
