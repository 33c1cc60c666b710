#pragma once

#include <cstdint>

#include "base/shared_data_pointer.h"

namespace KIVO::QOR {

/// One styling fact that rich texts apply to a range: a colour, an image, an indent, a link.
///
/// Layouts never ask for a class. They look styles up by capability, and see them through the
/// matching interface of rich_style_capabilities.h. A style belongs to whoever made it and may
/// serve several rich texts, whose links to it are weak.
class RichStyle {
public:
    using HandleType = RichStyle;

    /// The host knows these numbers.
    enum class TypeID : uint32_t {
        BACKGROUND_COLOR = 1,
        FONT = 2,
        FONT_SIZE = 3,
        FOREGROUND_COLOR = 4,
        IMAGE = 5,
        HORIZONTAL_SCALE = 6,
        STRIKE_THROUGH = 7,
        SUBSCRIPT = 8,
        SUPERSCRIPT = 9,
        UNDERLINE = 10,
        URL = 11,
        CLICK = 14,
        ALIGNMENT = 51,
        INDENT = 52,
        LINE_HEIGHT = 53,
        LINE_BACKGROUND = 54,
        TAB_STOPS = 56,
        BULLET = 57,
        TEXT_FORM = 97,
        TOUCH = 98,
    };

    /// Bits of the capability mask. A lookup matches the styles that have all the bits asked for.
    enum Capability : uint32_t {
        ANY = 0,
        UPDATE_PAINT = 0x1,
        /// Text is measured in runs that end where such a style begins or ends.
        AFFECT_METRICS = 0x2,
        /// Background, underline or strike-through.
        DECORATION = 0x4,
        ON_CLICK = 0x8,
        REPLACEMENT = 0x10,
        REPLACE_DRAW = 0x20,
        CUSTOM_DRAW = 0x40,
        ON_TOUCH = 0x800,
        /// Its range snaps to whole paragraphs.
        PARAGRAPH = 0x10000,
        INDENTS = 0x20000,
        UPDATE_LINE_HEIGHT = 0x40000,
        ALIGNMENT = 0x80000,
        TAB_STOP = 0x100000,
        LINE_BACKGROUND = 0x200000,
        /// In the mask of every kind.
        BASE = 0x40000000,
    };

    virtual ~RichStyle() = default;
    RichStyle(const RichStyle&) = delete;
    RichStyle& operator=(const RichStyle&) = delete;

    /// A rich text files a style under the type and capability that it has when it is applied.
    uint32_t GetCapability() const { return capability_; }
    void SetCapability(uint32_t capability) { capability_ = capability; }
    TypeID GetRichStyleTypeID() const { return type_; }
    void SetRichStyleTypeID(TypeID type) { type_ = type; }

    const SelfReference<RichStyle>& GetSelfReference() const { return self_; }

protected:
    RichStyle(TypeID type, uint32_t capability) : capability_(capability | BASE), type_(type) {}

private:
    uint32_t capability_;
    TypeID type_;
    SelfReference<RichStyle> self_{this};
};

}  // namespace KIVO::QOR
