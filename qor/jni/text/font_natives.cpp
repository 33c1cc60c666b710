/*
 * Reads the weight, slant and family name of an engine Font for the host, and deletes the Font
 * when the host's cleaner passes in its handle.
 */
#include "kivo_qor_text_Font.h"
#include "platform/font/font.h"
#include "qorcoreui_adapter/jni/native.h"

using namespace KIVO::QOR;

namespace {

constexpr Receiver<Font> SELF;

}  // namespace

#define NATIVE_CLASS kivo_qor_text_Font

GETTER(nativeIsBold, jboolean, IsBold)
GETTER(nativeGetWeight, jint, GetWeight)
GETTER(nativeIsItalic, jboolean, IsItalic)
GETTER(nativeGetFamilyName, jstring, GetFamilyName)

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_text_Font_00024FontCleaner

STATIC_NATIVE(void, nativeFontRelease, jlong handle) {
    delete SELF(handle);
}
