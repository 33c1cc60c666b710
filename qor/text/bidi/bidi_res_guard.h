#pragma once

#include <unicode/ubidi.h>

#include <cstddef>
#include <span>

namespace KIVO::QOR {

/// Owns a bidi object of ICU.
class BidiResGuard {
public:
    BidiResGuard() : bidi_(ubidi_open()) {}
    ~BidiResGuard() { ubidi_close(bidi_); }
    BidiResGuard(const BidiResGuard&) = delete;
    BidiResGuard& operator=(const BidiResGuard&) = delete;

    /// Returns null if there was not enough memory.
    UBiDi* Get() const { return bidi_; }
    /// Returns the embedding level of each UTF-16 unit of the analysed text, or an empty span if
    /// the analysis has failed. Faster than asking ICU for each unit, which searches its paragraph.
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
