#pragma once

#include <unicode/uchar.h>

#include <cstdint>
#include <string>
#include <utility>

#include "qor/text/bidi/bidi_analyzer.h"

namespace KIVO::QOR {

class RichText;

inline constexpr char16_t USTR_LRE[] = u"\u202A";
inline constexpr char16_t USTR_RLE[] = u"\u202B";
inline constexpr char16_t USTR_PDF[] = u"\u202C";
inline constexpr char16_t USTR_LRM[] = u"\u200E";
inline constexpr char16_t USTR_RLM[] = u"\u200F";

/// Puts formatting characters around a text, so that it keeps its own direction inside another.
class BidiWrapper {
public:
    enum class Direction : int { NONE = 0, LTR = 1, RTL = 2 };

    /// `rtlContext` is the direction of the text around. With `stereoReset` the text is also kept
    /// from disturbing what stands before it. The strategy tells the direction of the text itself.
    BidiWrapper(bool rtlContext, bool stereoReset, BidiAnalyzer::BidiStrategy strategy,
                std::string locale)
        : rtlContext_(rtlContext),
          stereoReset_(stereoReset),
          strategy_(strategy),
          locale_(std::move(locale)) {}

    /// `isolate` adds the marks that keep the text from disturbing its neighbours.
    std::u16string WrapUnicode(const std::u16string& text, bool isolate = true) const;
    void WrapUnicode(RichText& text, bool isolate = true) const;

    /// The mark to put before the text, and after it; empty when it needs none.
    std::u16string DoHead(const std::u16string& text, BidiAnalyzer::BidiStrategy strategy,
                          const std::string& locale) const;
    std::u16string DoTail(const std::u16string& text, BidiAnalyzer::BidiStrategy strategy,
                          const std::string& locale) const;

    /// The direction that a text starts with, and ends with.
    static Direction GetHeadDirection(const std::u16string& text);
    static Direction GetTailDirection(const std::u16string& text);
    /// The class of the code point at the index, and before it. The index steps over it.
    static UCharDirection GetForwardDirection(const std::u16string& text, uint32_t& index);
    static UCharDirection GetBackwardDirection(const std::u16string& text, uint32_t& index);
    static UCharDirection GetCharDirectionality(uint32_t codePoint);

private:
    std::u16string GetMark(bool rtlText, Direction edge) const;

    bool rtlContext_;
    bool stereoReset_;
    BidiAnalyzer::BidiStrategy strategy_;
    std::string locale_;
};

}  // namespace KIVO::QOR
