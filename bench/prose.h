#pragma once

#include <fstream>
#include <iterator>
#include <stdexcept>
#include <string>
#include <vector>

namespace KIVO::QOR::Bench {

/// Returns the words of licences that every Debian machine has, such as "GPL-3".
inline std::vector<std::string> ReadWords(std::initializer_list<const char*> licences) {
    std::vector<std::string> words;
    for (const char* licence : licences) {
        std::ifstream file(std::string("/usr/share/common-licenses/") + licence);
        words.insert(words.end(), std::istream_iterator<std::string>(file), {});
    }
    return words;
}

/// Returns the first `length` code units of a text that was made of such words. Throws if the text
/// is shorter, as on a machine without the licences.
inline std::u16string GetPrefix(const std::u16string& text, size_t length) {
    if (text.size() < length) {
        throw std::runtime_error("the texts in /usr/share/common-licenses are missing");
    }
    return text.substr(0, length);
}

}  // namespace KIVO::QOR::Bench
