#include "qor/text/bidi/bidi_wrapper.h"

#include "qor/text/bidi/bidi_character.h"
#include "qor/text/rich/rich_text.h"

namespace KIVO::QOR {
namespace {

using Direction = BidiWrapper::Direction;
using BidiStrategy = BidiAnalyzer::BidiStrategy;

Direction GetLetterDirection(UCharDirection kind) {
    if (kind == U_RIGHT_TO_LEFT || kind == U_RIGHT_TO_LEFT_ARABIC) {
        return Direction::RTL;
    }
    return kind == U_LEFT_TO_RIGHT ? Direction::LTR : Direction::NONE;
}

/// Returns NONE for a character that begins no embedding.
Direction GetEmbeddingDirection(UCharDirection kind) {
    if (kind == U_RIGHT_TO_LEFT_EMBEDDING || kind == U_RIGHT_TO_LEFT_OVERRIDE) {
        return Direction::RTL;
    }
    const bool ltr = kind == U_LEFT_TO_RIGHT_EMBEDDING || kind == U_LEFT_TO_RIGHT_OVERRIDE;
    return ltr ? Direction::LTR : Direction::NONE;
}

/// Returns the direction of the innermost embedding around `index`, or NONE.
Direction FindOpenEmbedding(const std::u16string& text, uint32_t index) {
    int closed = 0;  // the embeddings that end before `index` and whose beginning is still to come
    while (index > 0) {
        const UCharDirection kind = BidiWrapper::GetBackwardDirection(text, index);
        if (kind == U_POP_DIRECTIONAL_FORMAT) {
            ++closed;
        } else if (GetEmbeddingDirection(kind) != Direction::NONE) {
            if (closed == 0) {
                return GetEmbeddingDirection(kind);
            }
            --closed;
        }
    }
    return Direction::NONE;
}

}  // namespace

std::u16string BidiWrapper::WrapUnicode(const std::u16string& text, bool isolate) const {
    RichText richText(text);
    WrapUnicode(richText, isolate);
    return richText.GetText();
}

void BidiWrapper::WrapUnicode(RichText& text, bool isolate) const {
    const bool rtl = BidiAnalyzer::IsRtl(strategy_, text.GetText(), locale_);
    // With a fixed strategy, DoHead and DoTail need not search for the direction again.
    const BidiStrategy fixed = rtl ? BidiStrategy::RTL : BidiStrategy::LTR;
    // Without a stereo reset, only the text after the wrapped one is protected.
    std::u16string head = stereoReset_ && isolate ? DoHead(text.GetText(), fixed, locale_) : u"";
    std::u16string tail = isolate ? DoTail(text.GetText(), fixed, locale_) : u"";
    if (rtl != rtlContext_) {  // put the text into an embedding of its own direction
        head += rtl ? USTR_RLE : USTR_LRE;
        tail = std::u16string(USTR_PDF).append(tail);
    }
    text.Insert(0, head);
    text.Append(tail);
}

std::u16string BidiWrapper::DoHead(const std::u16string& text, BidiStrategy strategy,
                                   const std::string& locale) const {
    return GetMark(BidiAnalyzer::IsRtl(strategy, text, locale), GetHeadDirection(text));
}

std::u16string BidiWrapper::DoTail(const std::u16string& text, BidiStrategy strategy,
                                   const std::string& locale) const {
    return GetMark(BidiAnalyzer::IsRtl(strategy, text, locale), GetTailDirection(text));
}

std::u16string BidiWrapper::GetMark(bool rtlText, Direction edge) const {
    const Direction opposite = rtlContext_ ? Direction::LTR : Direction::RTL;
    const bool runsAgainstContext = rtlText != rtlContext_ || edge == opposite;
    if (!runsAgainstContext) {
        return {};
    }
    return rtlContext_ ? USTR_RLM : USTR_LRM;
}

Direction BidiWrapper::GetHeadDirection(const std::u16string& text) {
    // Usually, the first letter tells the direction. But if a visible character inside an embedding
    // comes earlier, the innermost embedding around that character does.
    int opened = 0;  // how many embeddings have begun, minus those that have ended
    for (uint32_t index = 0; index < text.size();) {
        const UCharDirection kind = GetForwardDirection(text, index);
        if (GetEmbeddingDirection(kind) != Direction::NONE) {
            ++opened;
        } else if (kind == U_POP_DIRECTIONAL_FORMAT) {
            --opened;
        } else if (opened != 0 && kind != U_BOUNDARY_NEUTRAL) {
            return FindOpenEmbedding(text, index);
        } else if (GetLetterDirection(kind) != Direction::NONE) {
            return GetLetterDirection(kind);
        }
    }
    return Direction::NONE;
}

Direction BidiWrapper::GetTailDirection(const std::u16string& text) {
    // Does the same as GetHeadDirection, but from the end of the text.
    int closed = 0;  // the embeddings that end after `index` and begin before it
    for (auto index = static_cast<uint32_t>(text.size()); index > 0;) {
        const UCharDirection kind = GetBackwardDirection(text, index);
        if (kind == U_POP_DIRECTIONAL_FORMAT) {
            ++closed;
        } else if (GetEmbeddingDirection(kind) != Direction::NONE) {
            if (closed == 0) {  // this embedding has no end
                return GetEmbeddingDirection(kind);
            }
            --closed;
        } else if (closed != 0 && kind != U_BOUNDARY_NEUTRAL) {
            return FindOpenEmbedding(text, index);
        } else if (GetLetterDirection(kind) != Direction::NONE) {
            return GetLetterDirection(kind);
        }
    }
    return Direction::NONE;
}

UCharDirection BidiWrapper::GetForwardDirection(const std::u16string& text, uint32_t& index) {
    const uint32_t codePoint = BidiCharacter::CodePointAt(text, index);
    index += BidiCharacter::CharCount(codePoint);
    return GetCharDirectionality(codePoint);
}

UCharDirection BidiWrapper::GetBackwardDirection(const std::u16string& text, uint32_t& index) {
    const uint32_t codePoint = BidiCharacter::CodePointBefore(text, index);
    index -= BidiCharacter::CharCount(codePoint);
    return GetCharDirectionality(codePoint);
}

UCharDirection BidiWrapper::GetCharDirectionality(uint32_t codePoint) {
    return BidiAnalyzer::DoBidiCallback(/*context=*/nullptr, static_cast<int>(codePoint));
}

}  // namespace KIVO::QOR
