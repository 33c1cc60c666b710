#pragma once

#include <unicode/ubidi.h>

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

private:
    UBiDi* bidi_;
};

}  // namespace KIVO::QOR
