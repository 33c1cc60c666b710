#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/font/font_data_buffer.h"
#include "platform/minikin/FontStyle.h"

namespace KIVO::QOR {

/// The weight (400 is regular) and slant of a font, as the application gives or reads them.
class FontStyle {
public:
    FontStyle() = default;
    FontStyle(int weight, bool italic) : weight_(weight), italic_(italic) {}

    int GetWeight() const { return weight_; }
    bool IsItalic() const { return italic_; }

    /// Converts the style for text layout, which has weights from 1 to 1000.
    minikin::FontStyle ToMinikin() const;

private:
    int weight_ = 400;
    bool italic_ = false;
};

/// Despite its name, describes any font face, whether the application has loaded it or it is
/// installed: its source, style, locales and variation settings.
class CustomFontInfo {
public:
    /// Describes a face in memory. A `weight` of 0 or less and a negative `italic` are unknown:
    /// AnalyzeStyle reads them from the font.
    CustomFontInfo(std::shared_ptr<FontDataBuffer> buffer, int weight, int italic, int index,
                   std::vector<minikin::FontVariation> axes);
    /// Describes an installed face. The lower 16 bits of `index` are the index of the face in its
    /// file, and the upper 16 bits the number of a named instance of a variable font, or 0.
    CustomFontInfo(std::string path, int index, FontStyle style, std::string localeProfile);

    /// Reads the weight and the slant from the font itself where they are unknown.
    void AnalyzeStyle();

    /// Returns false if the bytes in memory are not a font. Does not check installed fonts: that
    /// would open their files.
    bool HasFont() const { return !buffer_ || buffer_->GetFace(); }

    /// Returns the face, and opens the file of an installed font for that. Returns null if the
    /// bytes are not a font, or the file is gone.
    std::shared_ptr<const FontFace> OpenFace() const;

    /// Returns the path of the font file; empty for a font in memory.
    const std::string& GetPath() const { return path_; }
    /// Returns the index of the face in its file. Only collection files have more than one.
    int GetCollectionIndex() const { return index_ & 0xFFFF; }
    /// Returns the locales whose text prefers this font, separated by commas, such as "zh-Hans".
    /// Empty for most fonts.
    const std::string& GetLocaleProfile() const { return localeProfile_; }
    const std::vector<minikin::FontVariation>& GetVariationAxes() const { return axes_; }
    void SetVariationAxes(std::vector<minikin::FontVariation> axes) { axes_ = std::move(axes); }
    const FontStyle& GetStyle() const { return style_; }

private:
    std::shared_ptr<FontDataBuffer> buffer_;  // null for an installed face
    std::string path_;
    int index_;  // with the named instance in the upper 16 bits
    std::string localeProfile_;
    std::vector<minikin::FontVariation> axes_;
    FontStyle style_;
    bool weightIsUnknown_ = false;
    bool slantIsUnknown_ = false;
};

}  // namespace KIVO::QOR
