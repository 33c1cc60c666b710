#pragma once

namespace KIVO::QOR {

/// What the log lines of the editor and of its channel begin with.
inline constexpr char EDITOR_TAG[] = "[FW TEXTFIELDHELPER]";

}  // namespace KIVO::QOR
