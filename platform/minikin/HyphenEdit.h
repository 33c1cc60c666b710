#pragma once

#include <cstdint>

namespace minikin {

/// The character that a line shows before its first letter if it begins inside a word.
enum class StartHyphenEdit : uint8_t {
    NO_EDIT = 0,
    INSERT_HYPHEN = 1,  ///< U+2010
    INSERT_ZWJ = 2,     ///< Zero-width joiner: the first letter keeps its joined form.
};

/// The character that a line shows after its last letter if it ends inside a word.
enum class EndHyphenEdit : uint8_t {
    NO_EDIT = 0,
    REPLACE_WITH_HYPHEN = 1,  ///< Replaces the last character.
    INSERT_HYPHEN = 2,        ///< U+2010
    INSERT_ARMENIAN_HYPHEN = 3,
    INSERT_MAQAF = 4,        ///< The Hebrew hyphen.
    INSERT_UCAS_HYPHEN = 5,  ///< The hyphen of Canadian syllabics.
    INSERT_ZWJ_AND_HYPHEN = 6,
};

}  // namespace minikin
