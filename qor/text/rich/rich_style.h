#pragma once

#include <cstdint>

#include "base/shared_data_pointer.h"

namespace KIVO::QOR {

/// A style that a rich text applies to a range, such as a colour, an image, an indent or a link.
///
/// Layouts find a style by its capability, and use it through the matching interface in
/// rich_style_capabilities.h.
///
/// The creator of a style owns it. Several rich texts can use the same style. They lose it when it
/// is destroyed.
class RichStyle {
public:
    using HandleType = RichStyle;  // the host's handles point to this base class

    /// The kinds of styles. The host uses the same numbers.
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

    /// Bits of the capability mask. RichText finds the styles that have all the bits asked for. The
    /// host uses the same numbers.
    enum Capability : uint32_t {
        ANY = 0,
        UPDATE_PAINT = 0x1,
        /// The style can change the size of its text. The engine does not read this bit: it assumes
        /// that every style with UPDATE_PAINT or REPLACEMENT can.
        AFFECT_METRICS = 0x2,
        /// Background, underline or strike-through.
        DECORATION = 0x4,
        ON_CLICK = 0x8,
        /// An object, such as an image, stands in place of the characters.
        REPLACEMENT = 0x10,
        /// The style draws that object. The engine does not read this bit.
        REPLACE_DRAW = 0x20,
        /// The style can draw something before a line. The engine does not read this bit.
        CUSTOM_DRAW = 0x40,
        ON_TOUCH = 0x800,
        /// A rich text fits the range of such a style to whole paragraphs.
        PARAGRAPH = 0x10000,
        INDENTS = 0x20000,
        UPDATE_LINE_HEIGHT = 0x40000,
        ALIGNMENT = 0x80000,
        TAB_STOP = 0x100000,
        LINE_BACKGROUND = 0x200000,
        /// Set for every style.
        BASE = 0x40000000,
    };

    virtual ~RichStyle() = default;
    RichStyle(const RichStyle&) = delete;
    RichStyle& operator=(const RichStyle&) = delete;

    // A rich text stores the type and the capability of a style when the style is applied. It does
    // not notice later changes.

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
