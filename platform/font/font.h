#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <mutex>
#include <string>

#include "platform/minikin/FontStyle.h"

namespace minikin {
class FontCollection;
}

namespace KIVO::QOR {

/// The fonts behind a Font, brought together when text first needs them. Any thread.
class LazyFontCollection {
public:
    using Collection = std::shared_ptr<minikin::FontCollection>;

    explicit LazyFontCollection(std::function<Collection()> make) : make_(std::move(make)) {}

    const Collection& Get() const;

private:
    mutable std::once_flag once_;
    mutable std::function<Collection()> make_;
    mutable Collection collection_;
};

/// What applications choose text by: a family name, a style and the fonts behind them. A small
/// value; copies share the fonts.
class Font {
public:
    /// A font without any fonts behind it: text measures 0.
    Font() = default;
    Font(std::string familyName, minikin::FontStyle style,
         std::shared_ptr<minikin::FontCollection> collection);
    Font(std::string familyName, minikin::FontStyle style,
         std::shared_ptr<const LazyFontCollection> fonts);

    /// `*font`, or the default font for null.
    static const Font& ResolveDefault(const Font* font);

    /// The locale list of new paints, as minikin's id: English, whatever the machine is set to. A
    /// text looks the same everywhere.
    static uint32_t GetDefaultLocaleList();

    /// Null when the font has no fonts behind it.
    const std::shared_ptr<minikin::FontCollection>& GetFontCollection() const;
    minikin::FontStyle GetStyle() const { return style_; }
    const std::string& GetFamilyName() const { return familyName_; }
    int GetWeight() const { return style_.weight(); }
    bool IsBold() const;
    bool IsItalic() const;

    /// This font's family in another style.
    Font WithStyle(minikin::FontStyle style) const { return {familyName_, style, fonts_}; }

    /// Whether text looks the same in both: the same collection and style. Null counts as the
    /// default font.
    bool Equal(const Font* other) const;

private:
    std::string familyName_;
    minikin::FontStyle style_;
    std::shared_ptr<const LazyFontCollection> fonts_;
};

}  // namespace KIVO::QOR
