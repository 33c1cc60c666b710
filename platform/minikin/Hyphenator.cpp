#include "platform/minikin/Hyphenator.h"

#include <hyphen.h>
#include <unicode/uchar.h>
#include <unicode/ucnv.h>
#include <unicode/utf16.h>
#include <unicode/utf8.h>

#include <algorithm>
#include <cstdlib>
#include <memory>
#include <mutex>
#include <string>
#include <unordered_map>

namespace minikin {
namespace {

constexpr const char* DICTIONARY_PREFIX = "/usr/share/hyphen/hyph_";
constexpr uint32_t SOFT_HYPHEN = 0x00AD;
constexpr uint32_t MAX_WORD_LENGTH = 45;  // in characters; longer texts are no real words

HyphenDict* loadDictionary(const Locale& locale) {
    for (const std::string& name : {locale.language + "_" + locale.region, locale.language}) {
        if (HyphenDict* dictionary = hnj_hyphen_load((DICTIONARY_PREFIX + name + ".dic").c_str())) {
            return dictionary;
        }
    }
    return nullptr;
}

/// Returns the hyphenation patterns of a language, or null if none are installed. Each dictionary
/// is read once and never freed. Any thread may use it.
HyphenDict* dictionaryOf(const Locale& locale) {
    static std::mutex& mutex = *new std::mutex;
    static auto& dictionaries = *new std::unordered_map<std::string, HyphenDict*>;
    std::lock_guard lock(mutex);
    const auto [entry, isNew] =
        dictionaries.try_emplace(locale.language + "_" + locale.region, nullptr);
    if (isNew) {
        entry->second = loadDictionary(locale);
    }
    return entry->second;
}

hb_script_t scriptOf(uint32_t c) {
    return hb_unicode_script(hb_unicode_funcs_get_default(), c);
}

/// Returns what a line shows at its end if its last letter is `c`.
EndHyphenEdit editAfter(uint32_t c) {
    switch (scriptOf(c)) {
        case HB_SCRIPT_ARMENIAN:
            return EndHyphenEdit::INSERT_ARMENIAN_HYPHEN;
        case HB_SCRIPT_CANADIAN_SYLLABICS:
            return EndHyphenEdit::INSERT_UCAS_HYPHEN;
        case HB_SCRIPT_TAMIL:
        case HB_SCRIPT_TELUGU:
        case HB_SCRIPT_KANNADA:
        case HB_SCRIPT_MALAYALAM:
            return EndHyphenEdit::NO_EDIT;
        default:
            return EndHyphenEdit::INSERT_HYPHEN;
    }
}

struct Character {
    uint32_t code;
    uint32_t end;  // offset behind it in the text
};

/// Returns the characters of a word without the punctuation and space around it.
std::vector<Character> strip(const U16StringPiece& word) {
    constexpr uint32_t SURROUNDINGS = U_GC_P_MASK | U_GC_S_MASK | U_GC_Z_MASK | U_GC_C_MASK;
    std::vector<Character> characters;
    size_t lengthToLastLetter = 0;
    for (uint32_t next = 0; next < word.size();) {
        uint32_t c;
        U16_NEXT_OR_FFFD(word, next, word.size(), c);
        const bool surrounds = (U_GET_GC_MASK(c) & SURROUNDINGS) != 0;
        if (surrounds && characters.empty()) {
            continue;
        }
        characters.push_back({c, next});
        if (!surrounds) {
            lengthToLastLetter = characters.size();
        }
    }
    characters.resize(lengthToLastLetter);
    return characters;
}

/// Returns the breaks after the hyphens inside a word. A line that ends after a soft hyphen shows a
/// hyphen; other hyphens are visible anyway.
std::vector<HyphenBreak> breakAfterHyphens(const std::vector<Character>& word) {
    std::vector<HyphenBreak> breaks;
    for (size_t i = 1; i + 1 < word.size(); ++i) {
        if (isHyphen(word[i].code) && !isHyphen(word[i + 1].code)) {
            const bool isVisible = word[i].code != SOFT_HYPHEN;
            breaks.push_back(
                {word[i].end, isVisible ? EndHyphenEdit::NO_EDIT : editAfter(word[i - 1].code)});
        }
    }
    return breaks;
}

/// Returns the word in lower case, in the encoding of the dictionary: UTF-8, or one byte for each
/// character. Letters that the encoding lacks become a byte that no pattern has. Empty on failure.
std::string encode(const std::vector<Character>& word, const HyphenDict& dictionary) {
    std::string utf8;
    for (const Character& character : word) {
        char bytes[U8_MAX_LENGTH];
        int32_t length = 0;
        U8_APPEND_UNSAFE(bytes, length, static_cast<uint32_t>(u_tolower(character.code)));
        utf8.append(bytes, length);
    }
    if (dictionary.utf8) {
        return utf8;
    }
    std::string encoded(word.size() + 1, '\0');  // ICU also writes the terminator
    UErrorCode error = U_ZERO_ERROR;
    const int32_t length =
        ucnv_convert(dictionary.cset, "UTF-8", encoded.data(), static_cast<int32_t>(encoded.size()),
                     utf8.data(), static_cast<int32_t>(utf8.size()), &error);
    encoded.resize(word.size());
    return U_SUCCESS(error) && static_cast<size_t>(length) == word.size() ? encoded : "";
}

std::vector<HyphenBreak> breakByPatterns(const std::vector<Character>& word,
                                         HyphenDict* dictionary) {
    std::vector<HyphenBreak> breaks;
    const std::string encoded = encode(word, *dictionary);
    if (encoded.empty()) {
        return breaks;
    }
    std::string digits(encoded.size() + 5, '\0');  // the library needs 5 more than letters
    char** respellings = nullptr;                  // for breaks that also change letters
    int* positions = nullptr;                      // only for the library, like `cuts`
    int* cuts = nullptr;
    const int failed = hnj_hyphen_hyphenate2(
        dictionary, encoded.data(), static_cast<int>(encoded.size()), digits.data(),
        /*hyphenated_word=*/nullptr, &respellings, &positions, &cuts);
    // There is a digit for each character, also in UTF-8. An odd one allows a break after that
    // character. Breaks that change letters are left out.
    for (size_t i = 0; !failed && i + 1 < word.size(); ++i) {
        if ((digits[i] & 1) != 0 && !(respellings && respellings[i])) {
            breaks.push_back({word[i].end, editAfter(word[i].code)});
        }
    }
    if (respellings) {
        std::for_each_n(respellings, encoded.size(), std::free);
    }
    std::free(respellings);
    std::free(positions);
    std::free(cuts);
    return breaks;
}

}  // namespace

bool isHyphen(uint32_t c) {
    switch (c) {
        case '-':
        case SOFT_HYPHEN:
        case 0x058A:  // Armenian hyphen
        case 0x05BE:  // Hebrew maqaf
        case 0x1400:  // Canadian syllabics hyphen
        case 0x2010:  // hyphen
        case 0x2013:  // en dash
        case 0x2027:  // hyphenation point
        case 0x2E17:  // double oblique hyphen
        case 0x2E40:  // double hyphen
            return true;
        default:
            return false;
    }
}

std::vector<HyphenBreak> hyphenate(const U16StringPiece& word, const LocaleList& locales) {
    const std::vector<Character> letters = strip(word);
    if (letters.size() < 2 || letters.size() > MAX_WORD_LENGTH) {
        return {};
    }
    if (std::any_of(letters.begin(), letters.end(),
                    [](const Character& letter) { return isHyphen(letter.code); })) {
        return breakAfterHyphens(letters);
    }
    const hb_script_t script = scriptOf(letters.front().code);
    const auto locale = std::find_if(locales.begin(), locales.end(), [&](const Locale& candidate) {
        return candidate.includesScript(script);
    });
    HyphenDict* dictionary = locale == locales.end() ? nullptr : dictionaryOf(*locale);
    return dictionary ? breakByPatterns(letters, dictionary) : std::vector<HyphenBreak>();
}

}  // namespace minikin
