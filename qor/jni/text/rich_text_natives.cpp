/*
 * Lets the host edit and search a RichText that it knows only by a handle. The natives deal with
 * handle 0, convert the host's strings to UTF-16 and leave the work to the object, including what
 * to do with positions out of range. Lookups come in two kinds, by type and by capability mask,
 * and both go through the same helpers, which receive the RichText function to call as a member
 * pointer. Ranged styles travel back as Java objects, and exceptions raised while building them
 * are cleared. A handle starts with one of the two create natives and is dead after the release
 * native.
 */
#include "kivo_qor_text_RichText.h"
#include "qor/jni/text/rich_style_natives.h"
#include "qor/jni/text/text_values.h"
#include "qor/text/rich/rich_text.h"
#include "qorcoreui_adapter/host/jni_exceptions.h"
#include "qorcoreui_adapter/thread/release_on_ui_thread.h"

using namespace KIVO::QOR;

namespace {

using TypeID = RichStyle::TypeID;

// With -1 for a missing text, the host can tell it from an empty one, whose length is 0.
constexpr Receiver<RichText> SELF{.numberForHandleZero = -1};  // the text length for handle 0

/// In trace lines, all natives that return a list of styles have this name.
constexpr const char* LIST_ROUTINE = "getRichStylesList";

/// A host class with one of its constructors, valid until the native returns. If the host lacks the
/// class or a method, or throws, the functions return null and leave no exception pending.
class HostClass {
public:
    // FindClass leaves an exception pending if the class is missing, and JNI forbids looking up a
    // method in that state. So the exception is cleared first, and the constructor is looked up
    // only if there was none.
    HostClass(JNIEnv* env, const char* path, const char* constructorSignature)
        : env_(env), type_(env, env->FindClass(path)) {
        constructor_ =
            ClearHostException(env) ? nullptr : FindMethod("<init>", constructorSignature);
    }

    // One test covers both failures, since `constructor_` is also null when the class itself was
    // not found.
    explicit operator bool() const { return constructor_ != nullptr; }

    // Needs a class that was found, so test the object before calling this from outside.
    // GetMethodID throws if there is no such method, which is turned into null here.
    jmethodID FindMethod(const char* name, const char* signature) const {
        const jmethodID method = env_->GetMethodID(GetType(), name, signature);
        return ClearHostException(env_) ? nullptr : method;
    }

    // The arguments pass through C varargs, where nothing converts them to the types in the
    // constructor's signature. Each must already have the matching JNI type or one of the same
    // size.
    template <typename... Arguments>
    jobject New(Arguments... arguments) const {
        // Because of this test, New may be called on a class that was not found, and then returns
        // null.
        const jobject object =
            *this ? env_->NewObject(GetType(), constructor_, arguments...) : nullptr;
        // A constructor that throws ends here as well: its exception is cleared and the caller
        // sees null.
        return ClearHostException(env_) ? nullptr : object;
    }

private:
    jclass GetType() const { return static_cast<jclass>(type_.Get()); }

    JNIEnv* env_;
    JobjHolder type_;
    jmethodID constructor_;
};

/// The host's class RangedRichStyle.
struct HostRangedStyleClass : HostClass {
    // The signature stands for three ints and a long: start, end, flag and style handle, in the
    // order in which New passes them.
    explicit HostRangedStyleClass(JNIEnv* env)
        : HostClass(env, "kivo/qor/text/richstyles/RangedRichStyle", "(IIIJ)V") {}

    // Hides the New of the base class, so the arguments always fit the signature above. The flag
    // is widened to a jint explicitly, and the handle is that of the style itself, not of a copy.
    jobject New(const RangedRichStyle& range) const {
        return HostClass::New(range.start, range.end, jint{range.GetFlag()},
                              ToHandle(range.style.Get()));
    }
};

/// A function of RichText that looks up styles in a range of the text, by a type or by a mask of
/// capabilities: the `Key`.
template <typename Key, typename Result, typename... Out>
using Lookup = Result (RichText::*)(uint32_t, uint32_t, Key, Out&...) const;

/// Returns what `lookup` finds, as a new host ArrayList of RangedRichStyles. Returns null for
/// handle 0, or if the host can't create the list.
template <typename Key>
jobject ListStyles(JNIEnv* env, jlong handle, jint start, jint end, jint key,
                   Lookup<Key, void, RichText::RangedStyles> lookup) {
    // Both classes are resolved before the text is searched, so no lookup is wasted if the host
    // lacks one of them.
    const HostClass listClass(env, "java/util/ArrayList", "()V");
    const HostRangedStyleClass rangedStyleClass(env);
    // Returns null without an error line, unlike the helpers for transition points, which log
    // handle 0 through RequireText.
    if (handle == 0 || !listClass || !rangedStyleClass) {
        return nullptr;
    }
    // The Z at the end of the signature means that `add` returns a boolean, which is why it must
    // be called with CallBooleanMethod below.
    const jmethodID add = listClass.FindMethod("add", "(Ljava/lang/Object;)Z");
    const jobject list = add != nullptr ? listClass.New() : nullptr;
    if (list == nullptr) {
        return nullptr;
    }
    // `Key` follows from the member pointer: the type ID for one native, the mask type for the
    // other. The positions become unsigned in this call, so -1 arrives as 4294967295.
    RichText::RangedStyles ranges;
    (SELF(handle)->*lookup)(start, end, static_cast<Key>(key), ranges);
    for (const auto& range : ranges) {
        TraceText("RichText %s  New RangeRichStyle value: [%ld] [%d] [%d] [%d] ", LIST_ROUTINE,
                  ToHandle(range->style.Get()), range->start, range->end, range->GetFlag());
        // The holder lives for one round only. An object that was added stays alive through the
        // list's own reference.
        const JobjHolder element(env, rangedStyleClass.New(*range));
        // A range whose host object can't be built is left out, so the list may be shorter than
        // `ranges`: with three ranges and one failure, the host gets two elements.
        if (element.Get() != nullptr) {
            env->CallBooleanMethod(list, add, element.Get());
            // An exception from `add` must not stay pending, because the next round makes more JNI
            // calls.
            ClearHostException(env);
        }
    }
    // If nothing was found this is an empty list, so null is left to mean failure or handle 0.
    return list;
}

/// For handle 0, logs an error with the arguments of the lookup, and returns false.
bool RequireText(const char* native, jlong handle, jint start, jint end, jint key) {
    // The arguments are logged because the caller returns at once and the lookup never runs.
    if (handle == 0) {
        LogError("RichText %s Error value: [%ld] [%d] [%d] [%d]", native, handle, start, end, key);
    }
    return handle != 0;
}

// Returns the single position that `lookup` finds, or -1 for handle 0. The unsigned result is cast
// to a jint, so a value of 4294967295 from RichText would also reach the host as -1.
template <typename Key>
jint FindNextPoint(const char* native, jlong handle, jint start, jint end, jint key,
                   Lookup<Key, uint32_t> lookup) {
    if (!RequireText(native, handle, start, end, key)) {
        return -1;
    }
    return static_cast<jint>((SELF(handle)->*lookup)(start, end, static_cast<Key>(key)));
}

// Works like FindNextPoint, but the lookup fills a vector, which is then copied into a Java array.
// Handle 0 gives null.
template <typename Key>
jintArray FindAllPoints(JNIEnv* env, const char* native, jlong handle, jint start, jint end,
                        jint key, Lookup<Key, void, std::vector<uint32_t>> lookup) {
    if (!RequireText(native, handle, start, end, key)) {
        return nullptr;
    }
    std::vector<uint32_t> points;
    (SELF(handle)->*lookup)(start, end, static_cast<Key>(key), points);
    return NewIntArray(env, points, "RichText : Fail to new int array of java.");
}

}  // namespace

#define NATIVE_CLASS kivo_qor_text_RichText

// The string is passed on as UTF-16, which is also the encoding of Java strings. The host owns the
// result and must release it through nativeRichTextRelease.
STATIC_NATIVE(jlong, nativeCreateRichTextWithPlainText, jstring text) {
    const jlong handle = ToHandle(new RichText(JStringToU16String(env, text)));
    TraceText("RichText %s CreateRichText value: [%ld]", __func__, handle);
    return handle;
}

STATIC_NATIVE(jlong, nativeCreateRichTextWithRichText, jlong other) {
    if (other == 0) {
        LogError("RichText %s Create error for the parameter is null!", __func__);
        return 0;
    }
    // Makes a second object with the copy constructor. It has a handle of its own, which the host
    // must release separately from `other`.
    return ToHandle(new RichText(*SELF(other)));
}

GETTER(nativeGetText, jstring, GetText)
GETTER(nativeGetTextLength, jint, Length)

// Editing. ----------------------------------------------------------------------------------------

STATIC_NATIVE(void, nativeAppendText, jlong handle, jstring text) {
    // Both append natives ignore handle 0 silently, while the other editing natives log an error
    // for it.
    if (handle != 0) {
        SELF(handle)->Append(JStringToU16String(env, text));
    }
}

STATIC_NATIVE(void, nativeAppendRichText, jlong handle, jlong other) {
    if (handle != 0 && other != 0) {
        SELF(handle)->Append(*SELF(other));
    }
}

STATIC_NATIVE(void, nativeInsertText, jlong handle, jint index, jstring text) {
    if (handle == 0) {
        LogError("RichText %s Error value: [%ld] [%d]", __func__, handle, index);
        return;
    }
    // `index` is handed on as the host gave it, so RichText decides what happens to a position
    // outside the text.
    SELF(handle)->Insert(index, JStringToU16String(env, text));
}

STATIC_NATIVE(void, nativeInsertRichText, jlong handle, jint index, jlong other) {
    if (handle == 0 || other == 0) {
        LogError("RichText %s Error value: [%ld] [%d] [%ld]", __func__, handle, index, other);
        return;
    }
    SELF(handle)->Insert(index, *SELF(other));
}

// `from` and `to` refer to the inserted text, and `index` to the text being edited. The whole
// string is converted first, and Insert picks the section.
STATIC_NATIVE(void, nativeInsertTextSection, jlong handle, jint index, jstring text, jint from,
              jint to) {
    if (handle == 0) {
        LogError("RichText %s Error value: [%ld][%d][%d][%d]", __func__, handle, index, from, to);
        return;
    }
    SELF(handle)->Insert(index, JStringToU16String(env, text), from, to);
}

STATIC_NATIVE(void, nativeInsertRichTextSection, jlong handle, jint index, jlong other, jint from,
              jint to) {
    if (handle == 0 || other == 0) {
        LogError("RichText %s Error value:[%ld][%d][%ld][%d][%d]", __func__, handle, index, other,
                 from, to);
        return;
    }
    SELF(handle)->Insert(index, *SELF(other), from, to);
}

// `start` and `end` select the part of this text that gives way to the whole of `text`. The
// section variants below also limit the source.
STATIC_NATIVE(void, nativeReplaceText, jlong handle, jint start, jint end, jstring text) {
    if (handle == 0) {
        LogError("RichText %s Error value: [%ld] [%d] [%d]", __func__, handle, start, end);
        return;
    }
    SELF(handle)->Replace(start, end, JStringToU16String(env, text));
}

STATIC_NATIVE(void, nativeReplaceRichText, jlong handle, jint start, jint end, jlong other) {
    if (handle == 0 || other == 0) {
        LogError("RichText %s Error value:[%ld] [%d] [%d] [%ld]", __func__, handle, start, end,
                 other);
        return;
    }
    SELF(handle)->Replace(start, end, *SELF(other));
}

STATIC_NATIVE(void, nativeReplaceTextSection, jlong handle, jint start, jint end, jstring text,
              jintArray sourceRange) {
    if (handle == 0) {
        LogError("RichText %s Error value: [%ld] [%d] [%d]", __func__, handle, start, end);
        return;
    }
    // The section of the source comes as an array of two numbers, its bounds. If the array is too
    // short nothing is replaced, and no error is logged here.
    if (jint source[2]; ReadFirstElements(env, sourceRange, source)) {
        SELF(handle)->Replace(start, end, JStringToU16String(env, text), source[0], source[1]);
    }
}

STATIC_NATIVE(void, nativeReplaceRichTextSection, jlong handle, jint start, jint end, jlong other,
              jintArray sourceRange) {
    if (handle == 0 || other == 0) {
        LogError("RichText %s Error value:[%ld] [%d] [%d] [%ld]", __func__, handle, start, end,
                 other);
        return;
    }
    // The bounds are read before the text is touched, so a failed read leaves it unchanged.
    if (jint source[2]; ReadFirstElements(env, sourceRange, source)) {
        SELF(handle)->Replace(start, end, *SELF(other), source[0], source[1]);
    }
}

STATIC_NATIVE(void, nativeDelete, jlong handle, jint start, jint end) {
    if (handle == 0) {
        LogError("RichText %s Error value: [%ld] [%d] [%d]", __func__, handle, start, end);
        return;
    }
    SELF(handle)->Delete(start, end);
}

STATIC_NATIVE(void, nativeDeleteAll, jlong handle) {
    if (handle == 0) {
        LogError("RichText %s Error value: [%ld]", __func__, handle);
        return;
    }
    SELF(handle)->DeleteAll();
}

// Returns nothing, unlike a method of this name in Java, and changes the object behind the handle.
// A host that still needs the full text must copy it first with nativeCreateRichTextWithRichText.
STATIC_NATIVE(void, nativeSubSequence, jlong handle, jint start, jint end) {
    if (handle == 0) {
        LogError("RichText %s Error value: [%ld] [%d] [%d]", __func__, handle, start, end);
        return;
    }
    SELF(handle)->SubRichText(start, end);  // cuts the text itself down to this range
}

// Setting and removing styles. --------------------------------------------------------------------

STATIC_NATIVE(void, nativeSetRichStyle, jlong handle, jlong style, jint start, jint end,
              jint flags) {
    if (handle == 0 || style == 0) {
        LogError("RichText %s Parameter error value: [%ld] [%ld] [%d] [%d] [%d]", __func__, handle,
                 style, start, end, flags);
        return;
    }
    TraceText("RichText %s nativeSetRichStyle value: [%ld] [%ld] [%d] [%d] [%d]", __func__, handle,
              style, start, end, flags);
    // Only the lowest eight bits of the flags are kept: 257 is stored as 1.
    SELF(handle)->SetRichStyle(FromHandle<RichStyle>(style), start, end,
                               static_cast<uint8_t>(flags));
}

STATIC_NATIVE(void, nativeRemoveRichStyle, jlong handle, jlong style) {
    if (handle == 0 || style == 0) {
        LogError("RichText %s Error value: [%ld] [%ld]", __func__, handle, style);
        return;
    }
    // The style is identified by its handle, so the host must pass that of the very object it
    // wants removed, not that of an equal one.
    SELF(handle)->RemoveRichStyle(FromHandle<RichStyle>(style));
}

STATIC_NATIVE(void, nativeRemoveRichStyleByTypeId, jlong handle, jint type) {
    if (handle == 0) {
        LogError("RichText %s Error value: [%ld] [%d]", __func__, handle, type);
        return;
    }
    // The number becomes a TypeID without a check, so the host has to use the same numbering as
    // RichStyle.
    SELF(handle)->RemoveRichStyleByTypeID(static_cast<TypeID>(type));
}

STATIC_NATIVE(void, nativeRemoveRichStyleByCapability, jlong handle, jint capability) {
    if (handle == 0) {
        LogError("RichText %s Error value: [%ld] [%d]", __func__, handle, capability);
        return;
    }
    SELF(handle)->RemoveRichStyleByCapability(capability);
}

STATIC_NATIVE(void, nativeDeleteRichStyles, jlong handle) {
    if (handle == 0) {
        LogError("RichText %s Error value: [%ld]", __func__, handle);
        return;
    }
    SELF(handle)->DeleteRichStyles();
}

// Lookups. ----------------------------------------------------------------------------------------

STATIC_NATIVE(jobject, nativeGetRangedRichStyle, jlong handle, jlong style) {
    // A missing handle gives null silently, while a style that is not found in the text gives null
    // with an error line.
    if (handle == 0 || style == 0) {
        return nullptr;
    }
    const auto range = SELF(handle)->GetRangedRichStyle(FromHandle<RichStyle>(style));
    if (range == nullptr) {
        LogError("RichText %s getRangedRichStyle error, value: [%ld] [%ld]", __func__, handle,
                 style);
        return nullptr;
    }
    // No test of the class is needed here, because New itself returns null if the host class or
    // its constructor is missing.
    return HostRangedStyleClass(env).New(*range);
}

STATIC_NATIVE(jobject, nativeGetRangedRichStylesByTypeId, jlong handle, jint start, jint end,
              jint type) {
    // Both list natives trace the same five values. The key that the native doesn't use is written
    // as 0.
    TraceText("RichText %s GetRangedRichStylesByTypeID value: [%ld] [%d] [%d] [%d] [%d]",
              LIST_ROUTINE, handle, start, end, type, /*capability=*/0);
    // The member pointer decides the kind of search and makes ListStyles cast the key to TypeID.
    return ListStyles(env, handle, start, end, type, &RichText::GetRangedRichStylesByTypeID);
}

STATIC_NATIVE(jint, nativeFindNextTransitionPointByTypeId, jlong handle, jint start, jint end,
              jint type) {
    return FindNextPoint(__func__, handle, start, end, type,
                         &RichText::FindNextTransitionPointByTypeID);
}

STATIC_NATIVE(jintArray, nativeFindAllTransitionPointsByTypeId, jlong handle, jint start, jint end,
              jint type) {
    return FindAllPoints(env, __func__, handle, start, end, type,
                         &RichText::FindAllTransitionPointsByTypeID);
}

STATIC_NATIVE(jobject, nativeGetRangedRichStylesByCapability, jlong handle, jint start, jint end,
              jint capability) {
    TraceText("RichText %s GetRangedRichStylesByCapability value: [%ld] [%d] [%d] [%d] [%d]",
              LIST_ROUTINE, handle, start, end, /*type=*/0, capability);
    return ListStyles(env, handle, start, end, capability,
                      &RichText::GetRangedRichStylesByCapability);
}

STATIC_NATIVE(jint, nativeFindNextTransitionPointByCapability, jlong handle, jint start, jint end,
              jint capability) {
    // Differs from the native for type IDs only in the member pointer, so `capability` reaches
    // RichText as a mask.
    return FindNextPoint(__func__, handle, start, end, capability,
                         &RichText::FindNextTransitionPointByCapability);
}

STATIC_NATIVE(jintArray, nativeFindAllTransitionPointsByCapability, jlong handle, jint start,
              jint end, jint capability) {
    return FindAllPoints(env, __func__, handle, start, end, capability,
                         &RichText::FindAllTransitionPointsByCapability);
}

#undef NATIVE_CLASS
// In JNI names `_00024` stands for a dollar sign, so this is the class RichTextCleaner nested in
// RichText. The exported name must follow if the host class is renamed.
#define NATIVE_CLASS kivo_qor_text_RichText_00024RichTextCleaner

STATIC_NATIVE(void, nativeRichTextRelease, jlong handle) {
    // Handle 0 is only worth a warning here, since there is nothing to release.
    if (handle == 0) {
        LogWarn("RichText %s RichTextRelease Error value: [%ld] ", __func__, handle);
        return;
    }
    TraceText("RichText %s nativeRichTextRelease Start value: [%ld] ", __func__, handle);
    // The handle must not be used for another call after this. The trace line below is fine, as it
    // prints the number and doesn't follow the pointer.
    ReleaseOnUiThread(SELF(handle));
    TraceText("RichText %s RichTextRelease End value: [%ld] ", __func__, handle);
}
