#pragma once

#include <cstdint>

namespace minikin {

/// What a line that begins inside a word shows in front of it.
enum class StartHyphenEdit : uint8_t {
    NO_EDIT = 0,
    INSERT_HYPHEN = 1,  ///< U+2010
    INSERT_ZWJ = 2,     ///< Keeps the first letter joined to the one on the line before.
};

/// What a line that ends inside a word shows behind it.
enum class EndHyphenEdit : uint8_t {
    NO_EDIT = 0,
    REPLACE_WITH_HYPHEN = 1,  ///< In place of the last character.
    INSERT_HYPHEN = 2,        ///< U+2010
    INSERT_ARMENIAN_HYPHEN = 3,
    INSERT_MAQAF = 4,
    INSERT_UCAS_HYPHEN = 5,
    INSERT_ZWJ_AND_HYPHEN = 6,
};

}  // namespace minikin
