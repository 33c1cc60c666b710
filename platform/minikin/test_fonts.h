#pragma once

#include <hb-ot.h>
#include <hb.h>

#include <atomic>
#include <fstream>
#include <iterator>
#include <memory>
#include <string>
#include <vector>

#include "platform/minikin/FontCollection.h"
#include "platform/minikin/LocaleList.h"
#include "platform/minikin/MinikinPaint.h"
#include "platform/minikin/U16StringPiece.h"

namespace minikin {

inline const std::string DEJAVU = "/usr/share/fonts/truetype/dejavu/";

/// A font with the characters and glyphs of a file, but each glyph is `width` pixels wide.
class FixedWidthFont : public MinikinFont {
public:
    explicit FixedWidthFont(const std::string& path, float width = 10)
        : MinikinFont(nextId()), path_(path), width_(width) {
        std::ifstream file(path, std::ios::binary);
        bytes_.assign(std::istreambuf_iterator<char>(file), {});
    }

    float GetHorizontalAdvance(uint32_t, const MinikinPaint&, const FontFakery&) const override {
        return width_;
    }
    void GetBounds(MinikinRect* bounds, uint32_t, const MinikinPaint&,
                   const FontFakery&) const override {
        *bounds = {1, -8, width_ - 1, 2};
    }
    void GetFontExtent(MinikinExtent* extent, const MinikinPaint& paint,
                       const FontFakery&) const override {
        *extent = {-paint.size, paint.size / 4};
    }
    const void* GetFontData() const override { return bytes_.data(); }
    size_t GetFontDataSize() const override { return bytes_.size(); }
    const std::vector<FontVariation>& GetAxes() const override { return axes_; }
    std::shared_ptr<MinikinFont> createFontWithVariation(
        const std::vector<FontVariation>& variations) const override {
        auto varied = std::make_shared<FixedWidthFont>(path_, width_);
        varied->axes_ = variations;
        return varied;
    }

private:
    static int nextId() {
        static std::atomic<int> last = 0;
        return ++last;
    }

    std::string path_;
    std::string bytes_;
    float width_;
    std::vector<FontVariation> axes_;
};

inline Font makeFont(const std::string& file, FontStyle style = {}) {
    return Font::Builder(std::make_shared<FixedWidthFont>(file)).setStyle(style).build();
}

inline std::shared_ptr<FontFamily> makeFamily(std::vector<Font> fonts,
                                              const std::string& locales = "") {
    return std::make_shared<FontFamily>(registerLocaleList(locales), FamilyVariant::DEFAULT,
                                        std::move(fonts), /*isCustomFallback=*/false);
}

/// A paint of size 20. Without a collection it uses DejaVu Sans, with glyphs that are 10 wide.
inline MinikinPaint makePaint(std::shared_ptr<FontCollection> collection = nullptr) {
    static const auto sans = std::make_shared<FontCollection>(
        std::vector{makeFamily({makeFont(DEJAVU + "DejaVuSans.ttf")})});
    MinikinPaint paint(collection ? collection : sans);
    paint.size = 20;
    return paint;
}

inline U16StringPiece piece(const std::u16string& text) {
    return {text.data(), static_cast<uint32_t>(text.size())};
}

}  // namespace minikin
