#pragma once

#include <hb.h>

#include <cstdint>
#include <string>
#include <vector>

namespace minikin {

/// What a language tag says of small pictures such as U+2764.
enum class EmojiStyle : uint8_t { NONE, EMOJI, TEXT };

/// One language tag, completed by what is most likely where it is silent.
struct Locale {
    std::string name;  ///< As ICU takes it: "ja_Jpan_JP".
    std::string language;
    std::string region;
    hb_script_t script = HB_SCRIPT_UNKNOWN;
    EmojiStyle emojiStyle = EmojiStyle::NONE;
    hb_language_t hbLanguage = HB_LANGUAGE_INVALID;

    /// Whether text of `other` can be written in it: Japanese takes Han and both kana.
    bool includesScript(hb_script_t other) const;
};

using LocaleList = std::vector<Locale>;

/// The list that an id of registerLocaleList() stands for; it lives forever. Empty for any other
/// id.
const LocaleList& getLocaleList(uint32_t id);

/// How well a font made for `offered` suits text in `wanted`: more is better, 0 is not at all.
uint32_t scoreLocales(const LocaleList& wanted, const LocaleList& offered);

}  // namespace minikin
