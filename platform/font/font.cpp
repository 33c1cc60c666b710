/*
 * Pairs a family name and style with a collection that is built only on first use. Both
 * constructors end up holding a LazyFontCollection, so GetFontCollection and Equal treat ready and
 * deferred collections alike. Where a font pointer may be null, ResolveDefault puts the current
 * default font in its place.
 */
#include "platform/font/font.h"

#include "platform/font/font_manager.h"
#include "platform/minikin/LocaleList.h"

namespace KIVO::QOR {
namespace {

constexpr int BOLD_WEIGHT = 600;  // this weight and all above are bold

}  // namespace

const LazyFontCollection::Collection& LazyFontCollection::Get() const {
    std::call_once(once_, [this] {
        // If this throws, call_once does not count the call as done, and make_ is still there for
        // the next try.
        collection_ = make_();
        make_ = nullptr;  // frees what the function holds
    });
    return collection_;
}

Font::Font(std::string familyName, minikin::FontStyle style,
           std::shared_ptr<minikin::FontCollection> collection)
    : Font(std::move(familyName), style,
           std::make_shared<LazyFontCollection>(
               [collection = std::move(collection)] { return collection; })) {}

Font::Font(std::string familyName, minikin::FontStyle style,
           std::shared_ptr<const LazyFontCollection> collection)
    : familyName_(std::move(familyName)), style_(style), lazyCollection_(std::move(collection)) {}

const Font& Font::ResolveDefault(const Font* font) {
    return font ? *font : *FontManager::DEFAULT;
}

uint32_t Font::GetDefaultLocaleList() {
    static const uint32_t id = minikin::registerLocaleList("en-US");
    return id;
}

const std::shared_ptr<minikin::FontCollection>& Font::GetFontCollection() const {
    // Static because the function returns a reference, which must outlive the call.
    static const std::shared_ptr<minikin::FontCollection> NONE;
    return lazyCollection_ ? lazyCollection_->Get() : NONE;
}

bool Font::IsBold() const {
    return GetWeight() >= BOLD_WEIGHT;
}

bool Font::IsItalic() const {
    return style_.slant() == minikin::FontStyle::Slant::ITALIC;
}

// Ignores the family name. Fonts with different lazy collections have both created here, and two
// without a collection match if their styles do.
bool Font::Equal(const Font* other) const {
    const Font& font = ResolveDefault(other);
    // Copies of a font share the lazy collection. Comparing that first saves creating it.
    return style_ == font.style_ && (lazyCollection_ == font.lazyCollection_ ||
                                     GetFontCollection() == font.GetFontCollection());
}

}  // namespace KIVO::QOR
