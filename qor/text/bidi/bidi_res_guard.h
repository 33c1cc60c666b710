#pragma once

#include <unicode/ubidi.h>

#include <cstddef>
#include <span>

namespace KIVO::QOR {

/// Owns one of ICU's bidi objects.
class BidiResGuard {
public:
    BidiResGuard() : bidi_(ubidi_open()) {}
    ~BidiResGuard() { ubidi_close(bidi_); }
    BidiResGuard(const BidiResGuard&) = delete;
    BidiResGuard& operator=(const BidiResGuard&) = delete;

    /// Null when there was no memory for it.
    UBiDi* Get() const { return bidi_; }
    /// The level of each unit of the text that it was set to; none when that failed. Asking ICU for
    /// the level of one unit would search the text's paragraphs each time.
    std::span<const UBiDiLevel> GetLevels() const {
        UErrorCode status = U_ZERO_ERROR;
        const UBiDiLevel* levels = ubidi_getLevels(bidi_, &status);
        return U_SUCCESS(status) ? std::span(levels, ubidi_getProcessedLength(bidi_))
                                 : std::span<const UBiDiLevel>();
    }

private:
    UBiDi* bidi_;
};

}  // namespace KIVO::QOR
