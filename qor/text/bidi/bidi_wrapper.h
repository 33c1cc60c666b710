#pragma once

#include <unicode/uchar.h>

#include <cstdint>
#include <string>
#include <utility>

#include "qor/text/bidi/bidi_analyzer.h"

namespace KIVO::QOR {

class RichText;

inline constexpr char16_t USTR_LRE[] = u"\u202A";  // begins a left-to-right embedding
inline constexpr char16_t USTR_RLE[] = u"\u202B";  // begins a right-to-left embedding
inline constexpr char16_t USTR_PDF[] = u"\u202C";  // ends an embedding
inline constexpr char16_t USTR_LRM[] = u"\u200E";  // acts as an invisible left-to-right letter
inline constexpr char16_t USTR_RLM[] = u"\u200F";  // acts as an invisible right-to-left letter

/// Adds formatting characters to a text, so that it keeps its own direction inside another text.
class BidiWrapper {
public:
    enum class Direction : int { NONE = 0, LTR = 1, RTL = 2 };

    /// `rtlContext` tells whether the surrounding text runs right to left. With `stereoReset`,
    /// marks protect the text on both sides of the wrapped one, otherwise only the text after it.
    /// `strategy` finds the direction of the wrapped text.
    BidiWrapper(bool rtlContext, bool stereoReset, BidiAnalyzer::BidiStrategy strategy,
                std::string locale)
        : rtlContext_(rtlContext),
          stereoReset_(stereoReset),
          strategy_(strategy),
          locale_(std::move(locale)) {}

    /// Adds an embedding if the text runs against its context. With `isolate`, also adds marks that
    /// protect the surrounding text: without them, the wrapped text could change the order of the
    /// characters beside it.
    std::u16string WrapUnicode(const std::u16string& text, bool isolate = true) const;
    void WrapUnicode(RichText& text, bool isolate = true) const;

    // Despite their names, DoHead and DoTail do nothing to the text.

    /// Returns the mark to put before the text, or an empty string if it needs none.
    std::u16string DoHead(const std::u16string& text, BidiAnalyzer::BidiStrategy strategy,
                          const std::string& locale) const;
    /// Returns the mark to put after the text, or an empty string if it needs none.
    std::u16string DoTail(const std::u16string& text, BidiAnalyzer::BidiStrategy strategy,
                          const std::string& locale) const;

    /// Returns the direction with which the text starts: that of its first letter, or of an
    /// embedding that begins before it. Of nested embeddings the innermost counts; empty ones do
    /// not.
    static Direction GetHeadDirection(const std::u16string& text);
    /// Returns the direction with which the text ends: that of its last letter, or of an embedding
    /// that ends after it. Of nested embeddings the innermost counts; empty ones do not.
    static Direction GetTailDirection(const std::u16string& text);

    /// Despite its name, returns the bidi class of the code point at `index`, and moves `index`
    /// behind it.
    static UCharDirection GetForwardDirection(const std::u16string& text, uint32_t& index);
    /// Like GetForwardDirection, but goes back over the code point before `index`.
    static UCharDirection GetBackwardDirection(const std::u16string& text, uint32_t& index);
    static UCharDirection GetCharDirectionality(uint32_t codePoint);

private:
    /// Returns a mark in the direction of the context if the wrapped text or its edge runs against
    /// the context, otherwise an empty string.
    std::u16string GetMark(bool rtlText, Direction edge) const;

    bool rtlContext_;
    bool stereoReset_;
    BidiAnalyzer::BidiStrategy strategy_;
    std::string locale_;
};

}  // namespace KIVO::QOR
