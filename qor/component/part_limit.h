#pragma once

namespace KIVO::QOR {

/// The maximum number of rows, lines, lanes or pages that the host can make a component create at
/// once. It is far more than anybody needs, but keeps a wrong number from filling the memory.
constexpr int PART_LIMIT = 1'000;

}  // namespace KIVO::QOR
