#pragma once

#include "qor/text/rich/rich_style.h"
#include "qor/text/util/text_utils.h"
#include "qorcoreui_adapter/jni/native.h"

// Shared by the natives of rich texts and their styles. `native` is the exported name of the native
// that calls the function, for log lines.

namespace KIVO::QOR {

/// Writes a line to the log, but only if TextUtils::IS_DEBUG_LOG_ON is set.
template <typename... Arguments>
void TraceText([[maybe_unused]] const char* format, [[maybe_unused]] Arguments... arguments) {
    if constexpr (TextUtils::IS_DEBUG_LOG_ON) {
        Logger("QOR_TEXT").Output(Logger::DEBUG, format, arguments...);
    }
}

/// Returns the handle of a new style, which belongs to the host from now on. Traces the call:
/// `format` takes the name of the native and the handle.
inline jlong NewStyleHandle(const char* native, RichStyle* style,
                            const char* format = "RichText %s Create RichStyle : [%ld] ") {
    TraceText(format, native, ToHandle(style));
    return ToHandle(style);
}

/// Returns false for handle 0, and logs an error.
inline bool RequireHandle(const char* native, jlong handle) {
    if (handle == 0) {
        LogError("RichText %s Error Vale: [%ld] ", native, handle);
    }
    return handle != 0;
}

/// Returns null for handle 0, and logs an error.
template <typename Style>
Style* RequireStyle(const char* native, jlong handle) {
    return RequireHandle(native, handle) ? FromHandle<Style>(handle) : nullptr;
}

/// Calls a getter of the style behind the handle. Returns `noStyle` for handle 0. That value
/// differs from native to native, and hosts rely on it.
template <typename Style, typename Getter, typename Result>
Result ReadFromStyle(const char* native, jlong handle, Getter getter, Result noStyle) {
    const Style* style = RequireStyle<Style>(native, handle);
    return style != nullptr ? static_cast<Result>((style->*getter)()) : noStyle;
}

}  // namespace KIVO::QOR
