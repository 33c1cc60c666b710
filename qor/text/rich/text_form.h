#pragma once

#include <cstdint>
#include <optional>
#include <span>

#include "platform/font/font.h"

namespace KIVO::QOR {

/// A bundle of character attributes, and a mask that says which of them were given. Each setter
/// marks its attribute. Colours are ARGB, lengths pixels.
class TextForm {
public:
    enum Mark : uint32_t {
        TEXT_SIZE = 0x1,
        TEXT_COLOR = 0x2,
        FONT = 0x4,
        SCALE_X = 0x8,
        STRIKETHROUGH = 0x10,
        BACKGROUND_COLOR = 0x20,
        LINE_HEIGHT = 0x40,
        UNDERLINE = 0x80,
        RELATIVE_SIZE = 0x100,
        SUPERSCRIPT = 0x200,
        SUBSCRIPT = 0x400,
    };

    TextForm() = default;
    /// From the host's arrays. Only what the mask names is taken.
    ///   floats: scale, line height, relative size
    ///   ints:   mask, text size, text colour, background colour
    ///   bools:  strike-through, underline, superscript, subscript
    TextForm(const Font* font, std::span<const float, 3> floats, std::span<const int32_t, 4> ints,
             std::span<const uint8_t, 4> bools);
    TextForm(const TextForm& other) { Apply(other); }
    /// Merges, like Apply: what the other does not set stays.
    TextForm& operator=(const TextForm& other);

    /// Takes over the attributes that the other has marked.
    void Apply(const TextForm& other);

    /// Adds marks and leaves the values.
    void SetDirtyFlag(uint32_t marks) { mask_ |= marks; }
    uint32_t GetDirtyFlag() const { return mask_; }
    bool IsMarkLineHeight() const { return (mask_ & LINE_HEIGHT) != 0; }
    bool IsMarkBackgroundColor() const { return (mask_ & BACKGROUND_COLOR) != 0; }

    /// A size below 1 is refused with a log line.
    void SetTextSize(int size);
    int GetTextSize() const { return textSize_; }
    void SetTextColor(uint32_t color) { Set(textColor_, color, TEXT_COLOR); }
    uint32_t GetTextColor() const { return textColor_; }
    /// Keeps a copy. Null is ignored.
    void SetFont(const Font* font);
    /// The default font until one is set.
    const Font* GetFont() const;
    /// Kept as a whole number: the fraction is cut.
    void SetScaleX(float scale);
    float GetScaleX() const { return static_cast<float>(scaleX_); }
    void SetStrikethrough(bool enabled) { Set(strikethrough_, enabled, STRIKETHROUGH); }
    bool GetStrikethrough() const { return strikethrough_; }
    void SetBackgroundColor(uint32_t color) { Set(backgroundColor_, color, BACKGROUND_COLOR); }
    uint32_t GetBackgroundColor() const { return backgroundColor_; }
    void SetLineHeight(float height) { Set(lineHeight_, height, LINE_HEIGHT); }
    float GetLineHeight() const { return lineHeight_; }
    void SetUnderline(bool enabled) { Set(underline_, enabled, UNDERLINE); }
    bool GetUnderline() const { return underline_; }
    /// A factor for the text size.
    void SetRelativeSize(float factor) { Set(relativeSize_, factor, RELATIVE_SIZE); }
    float GetRelativeSize() const { return relativeSize_; }
    void SetSuperscript(bool enabled) { Set(superscript_, enabled, SUPERSCRIPT); }
    bool GetSuperscript() const { return superscript_; }
    void SetSubscript(bool enabled) { Set(subscript_, enabled, SUBSCRIPT); }
    bool GetSubscript() const { return subscript_; }

    /// The text size times the relative size, in whole pixels.
    int GetScaledTextSize() const;

private:
    template <typename T>
    void Set(T& attribute, const T& value, Mark mark) {
        attribute = value;
        mask_ |= mark;
    }

    uint32_t mask_ = 0;
    std::optional<Font> font_;
    int textSize_ = 60;
    uint32_t textColor_ = 0xFF000000;
    int scaleX_ = 1;
    float lineHeight_ = 0;
    uint32_t backgroundColor_ = 0xFFFFFFFF;
    float relativeSize_ = 1;
    bool strikethrough_ = false;
    bool underline_ = false;
    bool superscript_ = false;
    bool subscript_ = false;
};

}  // namespace KIVO::QOR
