#include <malloc.h>

#include "kivo_qor_utils_NativeHeap.h"
#include "qorcoreui_adapter/jni/native.h"

#define NATIVE_CLASS kivo_qor_utils_NativeHeap

STATIC_NATIVE(jlong, countBytes) {
    const struct mallinfo2 info = mallinfo2();
    // Bytes in use on the heap, and in large blocks that are mapped separately.
    return static_cast<jlong>(info.uordblks + info.hblkhd);
}
