#pragma once

#include <cstdint>
#include <string>

#include "qor/text/bidi/bidi_res_guard.h"

namespace KIVO::QOR {

/// Finds the embedding levels of a wide string. Odd levels run right to left. A paragraph has the
/// direction of its first strong letter, or runs left to right if there is none.
class BidiUtils {
public:
    /// The characters of `text` are code points or UTF-16 units.
    explicit BidiUtils(const std::wstring& text);

    /// Writes one level for each wide character of the text.
    void GetLevels(uint8_t* levels) const;
    /// Returns the level of the first paragraph.
    uint8_t GetParaLevel() const;
    bool IsTextDirectionRTL() const { return GetParaLevel() == 1; }

private:
    void SetBidiPara();

    std::wstring text_;
    std::u16string units_;  // must exist as long as guard_, since ICU does not copy them
    BidiResGuard guard_;
};

}  // namespace KIVO::QOR
