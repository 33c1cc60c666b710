#pragma once

#include <cstdint>
#include <string>

namespace minikin {

/// The id of a comma-separated list of language tags, most wanted first ("ja,en-GB"). Equal strings
/// give equal ids, for as long as the process runs. 0 for a list without any valid tag.
///
/// Fonts and paints both name their languages so. A colour emoji font is one whose list has the
/// script Zsye ("und-Zsye") or the extension "-u-em-emoji".
///
/// Any thread.
uint32_t registerLocaleList(const std::string& locales);

}  // namespace minikin
