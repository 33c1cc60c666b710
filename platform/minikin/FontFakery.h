#pragma once

namespace minikin {

/// Whether the glyphs of a font are drawn bolder or slanted, because its family has no font of the
/// requested style.
class FontFakery {
public:
    FontFakery() = default;
    FontFakery(bool fakeBold, bool fakeItalic) : fakeBold_(fakeBold), fakeItalic_(fakeItalic) {}

    bool isFakeBold() const { return fakeBold_; }
    bool isFakeItalic() const { return fakeItalic_; }

    bool operator==(const FontFakery&) const = default;

private:
    bool fakeBold_ = false;
    bool fakeItalic_ = false;
};

}  // namespace minikin
