/*
 * Builds font families for the host, derives variations of them and answers questions about their
 * fonts. A family handle points to a holder on the heap, which shares the family with other
 * holders, so releasing a handle drops one reference. To build a family, the host calls
 * nativeInitBuilder, then nativeAddRawFont for its fonts, and then nativeBuild, which uses up the
 * builder.
 */
#include "kivo_qor_text_FontFamily.h"
#include "platform/font/font_variation_utils.h"
#include "platform/minikin/FontFamily.h"
#include "platform/minikin/LocaleList.h"
#include "qor/jni/text/text_values.h"

using namespace KIVO::QOR;

namespace {

using FamilyBuilder = std::vector<minikin::Font>;

// Goes through two pointers: from the handle to the holder, and from there to the family. The
// result is borrowed and must not outlive the holder.
const minikin::FontFamily* FindFamily(jlong handle) {
    return handle != 0 ? FromHandle<FontFamilyHolder>(handle)->get() : nullptr;
}

/// Returns a new handle, which holds a reference to the family; 0 for null.
jlong NewFamilyHandle(FontFamilyHolder family) {
    return family ? ToHandle(new FontFamilyHolder(std::move(family))) : 0;
}

}  // namespace

#define NATIVE_CLASS kivo_qor_text_FontFamily

STATIC_NATIVE(jint, nativeGetClosestMatch, jlong handle, jint weight, jboolean italic) {
    const minikin::FontFamily* family = FindFamily(handle);
    if (family == nullptr) {
        return 0;
    }
    // The weight is cut to 16 bits. The braces turn the boolean directly into the slant's enum
    // value.
    const minikin::FontStyle style(static_cast<uint16_t>(weight),
                                   minikin::FontStyle::Slant{italic != JNI_FALSE});
    const minikin::Font* match = family->getClosestMatch(style).font;
    // Finds the index of the match in the family, by its typeface.
    for (size_t i = 0; match != nullptr && i < family->getNumFonts(); ++i) {
        // If two fonts share a typeface, the lower index wins. If the third font matches first,
        // the result is 2.
        if (family->getFont(i)->typeface() == match->typeface()) {
            return static_cast<jint>(i);
        }
    }
    // No match gives 0, the same result as a match with the first font.
    return 0;
}

STATIC_NATIVE(jlong, nativeCreateFamilyWithVariation, jlong handle, jstring settings) {
    const minikin::FontFamily* family = FindFamily(handle);
    if (family == nullptr) {
        return 0;
    }
    // The source family is const here and stays as it is. A null result becomes handle 0.
    return NewFamilyHandle(family->createFamilyWithVariation(
        FontVariationUtils::GetFontVariationAxis(JStringToString(env, settings))));
}

STATIC_NATIVE(jboolean, nativeHasGlyph, jlong handle, jint codePoint, jint variationSelector) {
    const minikin::FontFamily* family = FindFamily(handle);
    return family != nullptr && family->hasGlyph(codePoint, variationSelector);
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_text_FontFamily_00024Builder

STATIC_NATIVE(jlong, nativeInitBuilder) {
    return ToHandle(new FamilyBuilder());
}

STATIC_NATIVE(void, nativeAddRawFont, jlong builder, jlong rawFont) {
    if (builder != 0 && rawFont != 0) {
        // Copies the font into the builder, so the host keeps its own raw font handle.
        FromHandle<FamilyBuilder>(builder)->push_back(*FromHandle<minikin::Font>(rawFont));
    }
}

STATIC_NATIVE(jlong, nativeBuild, jlong builder, jstring locales, jint variant,
              jboolean isCustomFallback) {
    // Also deletes the builder.
    const std::unique_ptr<FamilyBuilder> fonts(FromHandle<FamilyBuilder>(builder));
    // The builder's handle is invalid after this call, even if the result is 0, because the unique
    // pointer has taken the builder over.
    if (!fonts) {
        return 0;
    }
    const auto family = std::make_shared<minikin::FontFamily>(
        minikin::registerLocaleList(JStringToString(env, locales)),
        static_cast<minikin::FamilyVariant>(variant), std::move(*fonts), isCustomFallback);
    // Fonts without any character make no family.
    return family->getCoverage().length() > 0 ? NewFamilyHandle(family) : 0;
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_text_FontFamily_00024FontFamilyCleaner

STATIC_NATIVE(void, nativeFontFamilyRelease, jlong handle) {
    // Deletes the holder; the family lives on while others hold it. Handle 0 is harmless, as
    // deleting null does nothing.
    delete FromHandle<FontFamilyHolder>(handle);
}
