/*
 * Merges sets of character attributes, guided by a mask that tells which were set. Construction
 * from host values, copying and assignment all end in Apply, which takes the attributes marked in
 * the other form and marks them here too. Unmarked ones keep their present values.
 */
#include "qor/text/rich/text_form.h"

#include "base/logger.h"
#include "base/numbers.h"

namespace KIVO::QOR {

TextForm::TextForm(const Font* font, std::span<const float, 3> floats,
                   std::span<const int32_t, 4> ints, std::span<const uint8_t, 4> bools) {
    // Collect everything first. Apply then takes only what is marked and valid.
    TextForm given;
    given.mask_ = static_cast<uint32_t>(ints[0]);
    if (font != nullptr) {
        given.font_ = *font;
    } else {
        // Otherwise Apply would copy the empty font and mark it as set.
        given.mask_ &= ~FONT;
    }
    given.textSize_ = ints[1];
    given.textColor_ = static_cast<uint32_t>(ints[2]);
    given.backgroundColor_ = static_cast<uint32_t>(ints[3]);
    given.scaleX_ = TruncToInt(floats[0]);  // only the whole part: callers rely on that
    given.lineHeight_ = floats[1];
    given.relativeSize_ = floats[2];
    given.strikethrough_ = bools[0] != 0;
    given.underline_ = bools[1] != 0;
    given.superscript_ = bools[2] != 0;
    given.subscript_ = bools[3] != 0;
    // The raw mask stays behind in the temporary, so bits that match no attribute are dropped. A
    // marked size of 0 leaves the default 60, unmarked.
    Apply(given);
}

TextForm& TextForm::operator=(const TextForm& other) {
    if (this != &other) {
        Apply(other);
    }
    return *this;
}

void TextForm::Apply(const TextForm& other) {
    if ((other.mask_ & TEXT_SIZE) != 0) {
        SetTextSize(other.textSize_);  // ignores an invalid size
    }
    const auto take = [&](auto attribute, Mark mark) {
        if ((other.mask_ & mark) != 0) {
            Set(this->*attribute, other.*attribute, mark);
        }
    };
    take(&TextForm::textColor_, TEXT_COLOR);
    take(&TextForm::font_, FONT);
    take(&TextForm::scaleX_, SCALE_X);
    take(&TextForm::strikethrough_, STRIKETHROUGH);
    take(&TextForm::backgroundColor_, BACKGROUND_COLOR);
    take(&TextForm::lineHeight_, LINE_HEIGHT);
    take(&TextForm::underline_, UNDERLINE);
    take(&TextForm::relativeSize_, RELATIVE_SIZE);
    take(&TextForm::superscript_, SUPERSCRIPT);
    take(&TextForm::subscript_, SUBSCRIPT);
}

void TextForm::SetTextSize(int size) {
    if (size < 1) {
        LogWarn("Invalid text size [%d].", size);
        return;
    }
    Set(textSize_, size, TEXT_SIZE);
}

void TextForm::SetFont(const Font* font) {
    if (font != nullptr) {
        // Set deduces one type from both arguments, so the font needs the optional around it.
        Set(font_, std::optional(*font), FONT);
    }
}

const Font* TextForm::GetFont() const {
    // A font that was set is returned as a pointer into this form, and must not be used after the
    // form is gone.
    return font_ ? &*font_ : &Font::ResolveDefault(nullptr);
}

void TextForm::SetScaleX(float scale) {
    Set(scaleX_, TruncToInt(scale), SCALE_X);
}

int TextForm::GetScaledTextSize() const {
    // Size 25 with factor 1.5 gives 37.5, so 37.
    return TruncToInt(relativeSize_ * static_cast<float>(textSize_));
}

}  // namespace KIVO::QOR
