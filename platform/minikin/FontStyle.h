#pragma once

#include <cstdint>

namespace minikin {

/// Weight (400 is regular) and slant of a font.
class FontStyle {
public:
    enum class Slant : bool { UPRIGHT = false, ITALIC = true };

    FontStyle() = default;
    FontStyle(uint16_t weight, Slant slant) : weight_(weight), slant_(slant) {}

    uint16_t weight() const { return weight_; }
    Slant slant() const { return slant_; }

    bool operator==(const FontStyle&) const = default;

private:
    uint16_t weight_ = 400;
    Slant slant_ = Slant::UPRIGHT;
};

}  // namespace minikin
