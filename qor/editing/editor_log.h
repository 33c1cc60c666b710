#pragma once

namespace KIVO::QOR {

/// The start of each log line of UITextFieldHelper and its TextFieldInputDataChannel.
inline constexpr char EDITOR_TAG[] = "[FW TEXTFIELDHELPER]";

}  // namespace KIVO::QOR
