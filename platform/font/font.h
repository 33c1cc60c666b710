#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "platform/minikin/FontStyle.h"

namespace minikin {
class FontCollection;
}

namespace KIVO::QOR {

/// What applications choose text by: a family name, a style and the fonts behind them. A small
/// value; copies share the fonts.
class Font {
public:
    /// A font without any fonts behind it: text measures 0.
    Font() = default;
    Font(std::string familyName, minikin::FontStyle style,
         std::shared_ptr<minikin::FontCollection> collection);

    /// `*font`, or the default font for null.
    static const Font& ResolveDefault(const Font* font);

    /// The locale list of new paints, as minikin's id.
    static uint32_t GetDefaultLocaleList();

    /// Null when the font has no fonts behind it.
    const std::shared_ptr<minikin::FontCollection>& GetFontCollection() const {
        return collection_;
    }
    minikin::FontStyle GetStyle() const { return style_; }
    const std::string& GetFamilyName() const { return familyName_; }
    int GetWeight() const;
    bool IsBold() const;
    bool IsItalic() const;

    /// Whether text looks the same in both: the same collection and style. Null counts as the
    /// default font.
    bool Equal(const Font* other) const;

private:
    std::string familyName_;
    minikin::FontStyle style_;
    std::shared_ptr<minikin::FontCollection> collection_;
};

}  // namespace KIVO::QOR
