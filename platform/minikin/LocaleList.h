#pragma once

#include <cstdint>
#include <string>

namespace minikin {

/// Returns the id of a comma-separated list of language tags, most wanted first ("ja,en-GB"). Equal
/// strings have the same id as long as the process runs. The id is 0 if no tag is valid.
///
/// Fonts and paints name their languages with such an id. A font counts as a colour emoji font if
/// its list has the script Zsye ("und-Zsye") or the extension "-u-em-emoji".
///
/// getLocaleList() in Locale.h returns the list. Any thread may call both.
uint32_t registerLocaleList(const std::string& locales);

}  // namespace minikin
