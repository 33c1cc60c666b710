#pragma once

#include <hb.h>

#include <cstdint>
#include <string>
#include <vector>

namespace minikin {

/// How a language tag wants characters such as the heart U+2764: as colour emoji or as text.
enum class EmojiStyle : uint8_t { NONE, EMOJI, TEXT };

/// A language tag. If it does not name its script or region, they are the most likely ones.
struct Locale {
    std::string name;  ///< In the form of ICU: "ja_Jpan_JP".
    std::string language;
    std::string region;
    hb_script_t script = HB_SCRIPT_UNKNOWN;
    EmojiStyle emojiStyle = EmojiStyle::NONE;
    hb_language_t hbLanguage = HB_LANGUAGE_INVALID;

    /// Returns whether text of this locale may have letters of `other`: Japanese uses Han and both
    /// kana.
    bool includesScript(hb_script_t other) const;
};

/// The locales of one id. LocaleList.h has only the function that makes the ids, for callers that
/// need no more than these.
using LocaleList = std::vector<Locale>;

/// Returns the list that got this id from registerLocaleList(); it is never destroyed. Empty for an
/// unknown id.
const LocaleList& getLocaleList(uint32_t id);

/// Rates how well a font made for `offered` suits text in `wanted`: more is better, 0 is not at
/// all. A better match for an earlier locale of `wanted` outweighs all later ones.
uint32_t scoreLocales(const LocaleList& wanted, const LocaleList& offered);

}  // namespace minikin
