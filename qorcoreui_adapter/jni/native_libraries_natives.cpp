/*
 * Quiets native logging for the whole process by setting the level to ERROR and sending time
 * stamps to /dev/null.
 */
#include "base/logger.h"
#include "base/time_stamp_logger.h"
#include "kivo_qor_utils_NativeLibraries.h"
#include "qorcoreui_adapter/jni/native.h"

namespace KIVO::QOR {

#define NATIVE_CLASS kivo_qor_utils_NativeLibraries

STATIC_NATIVE(void, nativeLogOnlyMistakes) {
    SetGlobalLogLevel(Logger::ERROR);
    DropFalseErrors();
    SetGlobalTimeStampLog("/dev/null");
}

}  // namespace KIVO::QOR
