#pragma once

#include <cstdint>
#include <optional>
#include <span>

#include "platform/font/font.h"

namespace KIVO::QOR {

/// A set of character attributes, and a mask that marks those that were set. Each setter marks its
/// attribute. Colours are ARGB, lengths pixels.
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
    /// Reads the attributes that the mask marks from the host's arrays. These contain:
    ///   floats: scale, line height, relative size
    ///   ints:   mask, text size, text colour, background colour
    ///   bools:  strike-through, underline, superscript, subscript
    TextForm(const Font* font, std::span<const float, 3> floats, std::span<const int32_t, 4> ints,
             std::span<const uint8_t, 4> bools);
    TextForm(const TextForm& other) { Apply(other); }
    /// Does the same as Apply: attributes that `other` does not mark keep their values here.
    /// Callers rely on that.
    TextForm& operator=(const TextForm& other);

    /// Copies the attributes that `other` marks.
    void Apply(const TextForm& other);

    /// Despite its name, only adds marks to the mask. Changes no values.
    void SetDirtyFlag(uint32_t marks) { mask_ |= marks; }
    uint32_t GetDirtyFlag() const { return mask_; }
    bool IsMarkLineHeight() const { return (mask_ & LINE_HEIGHT) != 0; }
    bool IsMarkBackgroundColor() const { return (mask_ & BACKGROUND_COLOR) != 0; }

    /// Ignores a size below 1, and logs a warning.
    void SetTextSize(int size);
    int GetTextSize() const { return textSize_; }
    void SetTextColor(uint32_t color) { Set(textColor_, color, TEXT_COLOR); }
    uint32_t GetTextColor() const { return textColor_; }
    /// Stores a copy. Ignores null.
    void SetFont(const Font* font);
    /// Returns the default font if none was set.
    const Font* GetFont() const;
    /// Stores only the whole part of the scale: callers rely on that.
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
    /// Sets a factor for the text size.
    void SetRelativeSize(float factor) { Set(relativeSize_, factor, RELATIVE_SIZE); }
    float GetRelativeSize() const { return relativeSize_; }
    void SetSuperscript(bool enabled) { Set(superscript_, enabled, SUPERSCRIPT); }
    bool GetSuperscript() const { return superscript_; }
    void SetSubscript(bool enabled) { Set(subscript_, enabled, SUBSCRIPT); }
    bool GetSubscript() const { return subscript_; }

    /// Returns the text size times the relative size, in whole pixels.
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
