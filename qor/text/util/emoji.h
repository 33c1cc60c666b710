#pragma once

#include <cstdint>

/// What a code point is to an emoji sequence. Any thread.
namespace KIVO::QOR::Emoji {

/// One of a fixed list of late emoji, which older character data does not know.
bool IsNewEmoji(uint32_t c);
bool IsEmoji(uint32_t c);
/// Whether it can take a skin tone.
bool IsEmojiBase(uint32_t c);
/// A skin tone.
bool IsEmojiModifier(uint32_t c);
/// Half of a flag.
bool IsRegionalIndicatorSymbol(uint32_t c);
/// '#', '*' or a digit.
bool IsKeycapBase(uint32_t c);
/// A tag character, but not the one that ends a sequence of them.
bool IsTagSpecChar(uint32_t c);

}  // namespace KIVO::QOR::Emoji
