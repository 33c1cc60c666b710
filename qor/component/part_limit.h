#pragma once

namespace KIVO::QOR {

/// How many parts of one kind a host can have a component make at once: rows, lines, lanes or
/// pages. It is far beyond any use, and keeps a mistaken number from filling the memory.
constexpr int PART_LIMIT = 1'000;

}  // namespace KIVO::QOR
