#pragma once

#include <cstdint>
#include <string>

#include "qor/text/bidi/bidi_res_guard.h"

namespace KIVO::QOR {

/// The embedding levels of a wide string, taken as one paragraph that runs the way of its first
/// strong letter, or else left to right. Odd levels run right to left.
class BidiUtils {
public:
    /// The text consists of code points or of UTF-16 units.
    explicit BidiUtils(const std::wstring& text);

    /// Writes one level for each wide character of the text.
    void GetLevels(uint8_t* levels) const;
    uint8_t GetParaLevel() const;
    bool IsTextDirectionRTL() const { return GetParaLevel() == 1; }

private:
    bool SetBidiPara();

    std::wstring text_;
    std::u16string units_;  // ICU reads them for as long as the guard lives
    BidiResGuard guard_;
};

}  // namespace KIVO::QOR
