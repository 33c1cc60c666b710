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

/// Creates the font collection of a Font when text first needs it. Any thread may use it.
class LazyFontCollection {
public:
    using Collection = std::shared_ptr<minikin::FontCollection>;

    explicit LazyFontCollection(std::function<Collection()> make) : make_(std::move(make)) {}

    /// Returns the collection, which the first call creates.
    const Collection& Get() const;

private:
    mutable std::once_flag once_;
    mutable std::function<Collection()> make_;
    mutable Collection collection_;
};

/// A font as applications choose it: a family name, a style, and the collection of fonts that draws
/// the text. Cheap to copy: copies share the collection.
class Font {
public:
    /// Creates a font without a collection: its text measures 0.
    Font() = default;
    Font(std::string familyName, minikin::FontStyle style,
         std::shared_ptr<minikin::FontCollection> collection);
    Font(std::string familyName, minikin::FontStyle style,
         std::shared_ptr<const LazyFontCollection> collection);

    /// Returns `*font`, or the default font if `font` is null.
    static const Font& ResolveDefault(const Font* font);

    /// Returns the id of the locale list that new paints have. It is always English and not the
    /// machine's locale, so that a text looks the same everywhere.
    static uint32_t GetDefaultLocaleList();

    /// Returns null if the font has no collection.
    const std::shared_ptr<minikin::FontCollection>& GetFontCollection() const;
    minikin::FontStyle GetStyle() const { return style_; }
    const std::string& GetFamilyName() const { return familyName_; }
    int GetWeight() const { return style_.weight(); }
    bool IsBold() const;
    bool IsItalic() const;

    /// Returns this font in another style.
    Font WithStyle(minikin::FontStyle style) const { return {familyName_, style, lazyCollection_}; }

    /// Returns whether text looks the same in both fonts: they have the same collection and style.
    /// Null stands for the default font.
    bool Equal(const Font* other) const;

private:
    std::string familyName_;
    minikin::FontStyle style_;
    std::shared_ptr<const LazyFontCollection> lazyCollection_;
};

}  // namespace KIVO::QOR
