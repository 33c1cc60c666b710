// The natives of BidiAnalyzer, DateFormat and LinkRecognizer.
#include "kivo_qor_text_BidiAnalyzer.h"
#include "kivo_qor_text_DateFormat.h"
#include "kivo_qor_text_LinkRecognizer.h"
#include "qor/jni/text/text_values.h"
#include "qor/text/bidi/bidi_analyzer.h"
#include "qor/text/link/link_recognizer.h"
#include "qor/text/rich/rich_text.h"
#include "qor/text/util/date_format.h"

using namespace KIVO::QOR;

namespace {

std::u16string ToDecimal(uint32_t number) {
    const std::string digits = std::to_string(number);
    return {digits.begin(), digits.end()};
}

}  // namespace

#define NATIVE_CLASS kivo_qor_text_BidiAnalyzer

STATIC_NATIVE(jboolean, nativeIsRtl, jint strategy, jstring text, jstring locale) {
    return BidiAnalyzer::IsRtl(static_cast<BidiAnalyzer::BidiStrategy>(strategy),
                               JStringToU16String(env, text), JStringToString(env, locale));
}

STATIC_NATIVE(jintArray, nativeGetBidiRuns, jint strategy, jstring text, jstring locale) {
    std::vector<BidiAnalyzer::BidiRun> runs;
    const bool isRtl = BidiAnalyzer::GetBidiRuns(static_cast<BidiAnalyzer::BidiStrategy>(strategy),
                                                 JStringToU16String(env, text), runs,
                                                 JStringToString(env, locale));
    // The host expects three numbers for the whole text, of which only the direction is used. Then
    // follow the start, the length and the direction of each run.
    std::vector<uint32_t> values = {0, 0, isRtl};
    for (const BidiAnalyzer::BidiRun& run : runs) {
        values.insert(values.end(), {run.start, run.length, run.IsRtl()});
    }
    return NewIntArray(env, values, /*failure=*/nullptr);
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_text_DateFormat

STATIC_NATIVE(jstring, nativeFormatMilliSeconds, jlong millis, jstring pattern, jstring locale) {
    return U16StringToJString(
        env, DateFormat::Format(static_cast<double>(millis), JStringToU16String(env, pattern),
                                JStringToString(env, locale)));
}

STATIC_NATIVE(jstring, nativeFormatDateTime, jstring date, jstring pattern, jstring sourcePattern,
              jstring locale) {
    return U16StringToJString(
        env,
        DateFormat::Format(JStringToU16String(env, date), JStringToU16String(env, pattern),
                           JStringToU16String(env, sourcePattern), JStringToString(env, locale)));
}

// A rich text holds the pattern, and the date replaces it there.

STATIC_NATIVE(void, nativeRichFormatMilliSeconds, jlong millis, jlong richText, jstring locale) {
    if (auto* text = FromHandle<RichText>(richText)) {
        DateFormat::Format(static_cast<double>(millis), *text, JStringToString(env, locale));
    }
}

STATIC_NATIVE(void, nativeRichFormatDateTime, jstring date, jlong richText, jstring sourcePattern,
              jstring locale) {
    if (auto* text = FromHandle<RichText>(richText)) {
        DateFormat::Format(JStringToU16String(env, date), *text,
                           JStringToU16String(env, sourcePattern), JStringToString(env, locale));
    }
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_text_LinkRecognizer

STATIC_NATIVE(jobjectArray, nativeRecognizeLinks, jstring text, jint mask) {
    std::vector<LinkRecognizer::Link> links;
    LinkRecognizer::RecognizeLinks(JStringToU16String(env, text), static_cast<uint8_t>(mask),
                                   links);
    // The host gets the four fields of each link, one link after the other.
    std::vector<std::u16string> fields;
    for (const LinkRecognizer::Link& link : links) {
        fields.insert(fields.end(), {ToDecimal(link.category), ToDecimal(link.start),
                                     ToDecimal(link.end), link.target});
    }
    return links.empty() ? nullptr : NewStringArray(env, fields);
}
