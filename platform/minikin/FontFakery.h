#pragma once

namespace minikin {

/// What a font has to have done to its glyphs to look as asked for: its nearest style was not near
/// enough.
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
