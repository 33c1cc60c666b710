/*
 * Forwards the host's requests about fonts to the static functions of FontManager: getting
 * predefined fonts, creating new ones, listing the installed ones and updating them. Nothing is
 * stored here, so the state that these calls share lives in FontManager. Fonts cross the border as
 * handles to a Font, and families as arrays of handles to a FontFamilyHolder, which ReadFamilies
 * turns into a list.
 */
#include "kivo_qor_text_FontManager.h"
#include "platform/font/font_manager.h"
#include "qor/jni/text/text_values.h"

using namespace KIVO::QOR;

namespace {

/// Returns the families behind the handles. Leaves out 0, which stands for a family that could not
/// be built.
FontManager::Families ReadFamilies(JNIEnv* env, jlongArray handles) {
    FontManager::Families families;
    for (const jlong handle : ReadArray(env, handles)) {
        // The handle points to a holder, not to the family itself. Handles {a, 0, b} give a list
        // of two families, so positions in the list can differ from those in the array.
        if (const auto* family = FromHandle<FontFamilyHolder>(handle)) {
            // Copies the holder, so the list has its own reference to the family and does not
            // depend on the host's handle.
            families.push_back(*family);
        }
    }
    return families;
}

}  // namespace

#define NATIVE_CLASS kivo_qor_text_FontManager

// Predefined fonts. -------------------------------------------------------------------------------

STATIC_NATIVE(jlong, nativeGetDefault) {
    // Reads the pointer atomically, as another thread may replace it. No font is created: repeated
    // calls return the same handle until the stored pointer changes. The four natives below work
    // the same way.
    return ToHandle(FontManager::DEFAULT.load());
}

STATIC_NATIVE(jlong, nativeGetDefaultBold) {
    return ToHandle(FontManager::DEFAULT_BOLD.load());
}

STATIC_NATIVE(jlong, nativeGetSans) {
    return ToHandle(FontManager::SANS_SERIF.load());
}

STATIC_NATIVE(jlong, nativeGetSerif) {
    return ToHandle(FontManager::SERIF.load());
}

STATIC_NATIVE(jlong, nativeGetMono) {
    return ToHandle(FontManager::MONOSPACE.load());
}

// New fonts. --------------------------------------------------------------------------------------

STATIC_NATIVE(jlong, nativeCreateFontWithName, jstring name, jint weight, jint italic) {
    // Here `italic` is an int, while nativeUpdateVariableFonts takes a boolean.
    return ToHandle(FontManager::CreateFont(JStringToString(env, name), weight, italic));
}

STATIC_NATIVE(jlong, nativeCreateFontWithDifferentWeight, jlong font, jint weight, jint italic) {
    return ToHandle(FontManager::CreateFontByStyle(FromHandle<Font>(font), weight, italic));
}

STATIC_NATIVE(jlong, nativeCreateFontByArray, jlongArray handles, jstring name, jint weight,
              jint italic) {
    // The host's families must be read first, since the system's are appended to this same list.
    // In the other order, the system's families would come before the host's.
    FontManager::Families families = ReadFamilies(env, handles);
    // Appends the system's family of that name, and the families for the characters that it lacks.
    FontManager::CloneSystemFontFamilies(JStringToString(env, name), families);
    // The list has to be complete at this point, because the font is made from what it holds now.
    return ToHandle(FontManager::CreateFontFromFamilies(families, weight, italic));
}

STATIC_NATIVE(jlong, nativeCreateFontWithVariation, jlong font, jstring settings) {
    return ToHandle(FontManager::CreateFontWithVariations(FromHandle<Font>(font),
                                                          JStringToString(env, settings)));
}

STATIC_NATIVE(jlong, nativeGetSystemDefaultFont, jstring name) {
    return ToHandle(FontManager::GetSystemDefaultFont(JStringToString(env, name)));
}

// Installed fonts. --------------------------------------------------------------------------------

STATIC_NATIVE(jobjectArray, nativeGetSystemFontFamilyNames) {
    return NewStringArray(env, FontManager::GetSystemFontFamilyNames());
}

STATIC_NATIVE(jlongArray, nativeGetSystemRawFonts) {
    std::vector<int64_t> handles;
    // Fills the vector passed to it instead of returning one. The handles are then copied into a
    // new host array of longs.
    FontManager::GetSystemRawFonts(handles);
    return NewArray<jlong>(env, handles);
}

STATIC_NATIVE(jint, nativeGetSystemFontsType) {
    return FontManager::GetSystemFontsType();
}

// Updates. ----------------------------------------------------------------------------------------

STATIC_NATIVE(void, nativeUpdateVariableFonts, jstring name, jint weight, jboolean italic) {
    FontManager::tryUpdateVariableFonts(JStringToString(env, name), weight, italic);
}

STATIC_NATIVE(void, nativeUpdateFontFamily, jstring name, jlongArray families) {
    // Zeros in the array are left out, so the update may receive fewer families than the host
    // passed.
    FontManager::UpdateFontFamily(JStringToString(env, name), ReadFamilies(env, families));
}

STATIC_NATIVE(void, nativeUpdateFontAlias, jstring name, jstring alias, jint weight) {
    FontManager::UpdateFontAlias(JStringToString(env, name), JStringToString(env, alias), weight);
}

STATIC_NATIVE(void, nativeUpdateCompleted) {
    FontManager::UpdateCompleted();
}
