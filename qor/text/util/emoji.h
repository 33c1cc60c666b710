#pragma once

#include <cstdint>

/// Tells which parts of an emoji sequence a code point can be. Can be used on any thread.
namespace KIVO::QOR::Emoji {

/// Returns whether `c` is in a fixed list of emoji that older versions of ICU do not know.
bool IsNewEmoji(uint32_t c);
bool IsEmoji(uint32_t c);
/// Returns whether a skin tone may follow `c`.
bool IsEmojiBase(uint32_t c);
/// Returns whether `c` is a skin tone.
bool IsEmojiModifier(uint32_t c);
/// Returns whether `c` is one of the letters of which two make a flag.
bool IsRegionalIndicatorSymbol(uint32_t c);
/// Returns whether `c` is '#', '*' or a digit.
bool IsKeycapBase(uint32_t c);
/// Returns whether `c` is a tag: one of the invisible letters that, behind a black flag, name its
/// region, such as Scotland. The character that ends such a sequence does not count.
bool IsTagSpecChar(uint32_t c);

}  // namespace KIVO::QOR::Emoji
