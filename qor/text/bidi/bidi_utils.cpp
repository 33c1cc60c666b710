/*
 * Runs ICU's bidi analysis once, in the constructor, on a UTF-16 copy of the text, and answers the
 * level queries from that result. A missing bidi object or a failed analysis is only logged, so
 * the caller gets no other sign of it.
 */
#include "qor/text/bidi/bidi_utils.h"

#include "base/logger.h"
#include "base/text_utils.h"
#include "qor/text/bidi/bidi_character.h"

namespace KIVO::QOR {

BidiUtils::BidiUtils(const std::wstring& text) : text_(text) {
    SetBidiPara();
}

void BidiUtils::SetBidiPara() {
    if (guard_.Get() == nullptr) {
        LogError("GetHorizaontalCoordinate::SetBidiPara: bidiObject is NUll! Please debug!");
        return;
    }
    units_ = TextUtils::WstringToU16(text_);
    UErrorCode error = U_ZERO_ERROR;
    ubidi_setPara(guard_.Get(), units_.data(), static_cast<int32_t>(units_.size()),
                  UBIDI_DEFAULT_LTR, /*embeddingLevels=*/nullptr, &error);
    if (U_FAILURE(error)) {
        LogError("GetHorizaontalCoordinate::ubidi_setPara: return error");
    }
}

void BidiUtils::GetLevels(uint8_t* levels) const {
    const std::span<const UBiDiLevel> found = guard_.GetLevels();
    // If the sizes differ, the text consists of code points, of which some take two units.
    const bool isUtf16 = units_.size() == text_.size();
    uint32_t unit = 0;
    // Characters for which no level was found keep whatever `levels` held before.
    for (size_t i = 0; i < text_.size() && unit < found.size(); ++i) {
        levels[i] = found[unit];
        // With the code points U+1F600 and 'a', `unit` goes from 0 to 2, past the second half of
        // the pair.
        unit += isUtf16 ? 1 : BidiCharacter::CharCount(BidiCharacter::CodePointAt(units_, unit));
    }
}

uint8_t BidiUtils::GetParaLevel() const {
    return guard_.Get() != nullptr ? ubidi_getParaLevel(guard_.Get()) : 0;
}

}  // namespace KIVO::QOR
