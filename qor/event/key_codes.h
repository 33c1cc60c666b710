/*
 * Gives names to the numbers that arrive in KeyEvent::keyCode, so that handlers can compare with
 * them; codes without a name here may arrive too.
 */
#pragma once

#include <cstdint>

/// The platform's codes of the keys that the engine handles.
namespace KIVO::QOR::KeyCode {

inline constexpr int32_t BACK = 2;
inline constexpr int32_t DPAD_UP = 2012;
inline constexpr int32_t DPAD_DOWN = 2013;
inline constexpr int32_t DPAD_LEFT = 2014;
inline constexpr int32_t DPAD_RIGHT = 2015;
inline constexpr int32_t DPAD_CENTER = 2016;
// The letters lie at their alphabetical distance from this one: C is 2017 + 2 = 2019, and Z is
// 2017 + 25 = 2042.
inline constexpr int32_t A = 2017;
inline constexpr int32_t C = 2019;
inline constexpr int32_t V = 2038;
inline constexpr int32_t X = 2040;
inline constexpr int32_t Z = 2042;
// Left and right have codes of their own, so a test for one misses the other.
inline constexpr int32_t SHIFT_LEFT = 2047;
inline constexpr int32_t SHIFT_RIGHT = 2048;
inline constexpr int32_t TAB = 2049;
inline constexpr int32_t SPACE = 2050;
inline constexpr int32_t ENTER = 2054;
inline constexpr int32_t BACKSPACE = 2055;
inline constexpr int32_t MINUS = 2057;
inline constexpr int32_t EQUALS = 2058;
inline constexpr int32_t PLUS = 2066;
inline constexpr int32_t MENU = 2067;
inline constexpr int32_t PAGE_UP = 2068;
inline constexpr int32_t PAGE_DOWN = 2069;
inline constexpr int32_t ESCAPE = 2070;
inline constexpr int32_t FORWARD_DELETE = 2071;  // the Delete key
inline constexpr int32_t CTRL_LEFT = 2072;
inline constexpr int32_t CTRL_RIGHT = 2073;
inline constexpr int32_t MOVE_HOME = 2081;
inline constexpr int32_t MOVE_END = 2082;
inline constexpr int32_t F10 = 2099;
// Differs from ENTER, so code that accepts either key has to compare with both.
inline constexpr int32_t NUMPAD_ENTER = 2119;

}  // namespace KIVO::QOR::KeyCode
