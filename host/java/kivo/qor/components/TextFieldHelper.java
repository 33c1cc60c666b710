package kivo.qor.components;

import kivo.qor.utils.CallbackHelper;
import kivo.qor.utils.NativeObject;

/**
 * Lets an input method read and edit a text, for example a keyboard that the application draws itself. `Text.getHelper`
 * returns it. For the keys of a real keyboard, an application does not need it.
 *
 * <p>While the user composes a word, the input method marks it: the next text that it inserts replaces the marked one.
 */
public class TextFieldHelper extends NativeObject {
    /** For `sendKeyFunction`: the Enter key. */
    public static final int ENTER = 0;
    /** For `sendKeyFunction`: moves the focus to the next text field. */
    public static final int NEXT = 5;
    /** For `sendKeyFunction`: ends the input. */
    public static final int DONE = 6;
    /** For `sendKeyFunction`: moves the focus to the previous text field. */
    public static final int PREVIOUS = 7;

    /** For `needsCapital`: all letters are capitals. */
    public static final int CAPITALIZE_CHARACTERS = 0x1000;
    /** For `needsCapital`: each word begins with a capital. */
    public static final int CAPITALIZE_WORDS = 0x2000;
    /** For `needsCapital`: each sentence begins with a capital. */
    public static final int CAPITALIZE_SENTENCES = 0x4000;

    /** A flag of `nativeSetEditingCapability`. */
    private static final int REPORT_TEXT = 0x1;

    // The engine reads each listener from its field at every call.
    InputMethodWrapper.InputMethodListener mInputMethodWrapperListener;
    Text.EditorActionListener mEditorActionListener;

    /** Kept alive here: the native helper and its channel are destroyed with the text. */
    private final Text text;

    /** `handle` is that of a native helper, which belongs to `text` or is given to it next. */
    TextFieldHelper(long handle, Text text) {
        super(handle, /*release=*/null);
        this.text = text;
        CallbackHelper.add(handle, this);
    }

    /** {@return the handle through which the natives read and edit the text} */
    private long channel() {
        return nativeInputDataChannelGetHandle(handle);
    }

    /**
     * Sets the input method of all texts, in place of one that another helper has set. It is in use as long as the text
     * of this helper exists. Null removes it.
     */
    public void setInputMethodListener(InputMethodWrapper.InputMethodListener listener) {
        mInputMethodWrapperListener = listener;
        nativeSetInputMethodWrapper(handle);
    }

    /** Sets whether the input method hears of each change of this text, with this token. By default it does not. */
    public void setTextReported(boolean reported, int token) {
        nativeSetEditingCapability(handle, token, reported ? REPORT_TEXT : 0);
    }

    /** Sets whether the text may bring up the keyboard. By default it may. */
    public void setKeyboardEnabled(boolean enabled) {
        nativeSetSoftInputVisible(handle, enabled);
    }

    /** {@return whether the text may bring up the keyboard} */
    public boolean isKeyboardEnabled() {
        return nativeIsSoftInputVisible(handle);
    }

    // Reading and selecting. ----------------------------------------------------------------------

    /** {@return up to `length` characters before the cursor} */
    public String getTextBeforeCursor(int length) {
        return nativeInputDataChannelGetTextBeforeCursor(channel(), length);
    }

    /** {@return up to `length` characters behind the cursor} */
    public String getTextAfterCursor(int length) {
        return nativeInputDataChannelGetTextAfterCursor(channel(), length);
    }

    /** {@return the selected text} */
    public String getSelectedText() {
        return nativeInputDataChannelGetSelectedText(channel(), /*flags=*/0);
    }

    /** Selects the text from `start` up to, but without, `end`. If both are equal, only the cursor moves. */
    public void setSelection(int start, int end) {
        nativeInputDataChannelSelectText(channel(), start, end);
    }

    /** {@return whether a letter at the cursor has to be a capital; `mode` is one of the CAPITALIZE constants} */
    public boolean needsCapital(int mode) {
        // The native returns 0 for an empty text, which begins with a capital in each mode.
        return text.getText().isEmpty() || nativeInputDataChannelGetAutoCapitalizeMode(channel(), mode) != 0;
    }

    // Editing. ------------------------------------------------------------------------------------

    /** Inserts a text in place of the marked one, or else of the selection. */
    public void insertText(String text) {
        nativeInputDataChannelInsertText(channel(), text);
    }

    /** Does the same as pressing Backspace `count` times. */
    public void deleteBackward(int count) {
        nativeInputDataChannelDeleteBackward(channel(), count);
    }

    /** Does the same as pressing Delete `count` times. */
    public void deleteForward(int count) {
        nativeInputDataChannelDeleteForward(channel(), count);
    }

    /** Marks the text from `start` up to, but without, `end`. */
    public void markText(int start, int end) {
        nativeInputDataChannelMarkText(channel(), start, end);
    }

    /** Leaves the marked text as it is, and removes the mark. */
    public void unmarkText() {
        nativeInputDataChannelUnmarkText(channel());
    }

    /** Like `insertText`, but marks the new text. */
    public void replaceMarkedText(String text) {
        nativeInputDataChannelReplaceMarkedText(channel(), text);
    }

    /** Begins a batch of edits, which are reported as one. `endBatch` ends it. */
    public void beginBatch() {
        nativeInputDataChannelLock(channel());
    }

    /** Ends a batch of edits. */
    public void endBatch() {
        nativeInputDataChannelUnlock(channel());
    }

    /** Does what ENTER, NEXT, DONE or PREVIOUS says, or calls the text's editor action listener instead. */
    public void sendKeyFunction(int action) {
        nativeInputDataChannelSendKeyFunction(channel(), action);
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetTextFieldHelperHandle();
    native void nativeSetInputMethodWrapper(long handle);
    native void nativeSetEditorActionListener(long handle);
    native void nativeSetEditingCapability(long handle, int token, int flags);
    /** Despite its name, sets whether the text may bring up the keyboard. */
    native void nativeSetSoftInputVisible(long handle, boolean visible);
    native boolean nativeIsSoftInputVisible(long handle);
    native long nativeInputDataChannelGetHandle(long handle);
    native boolean nativeInputDataChannelInsertText(long channel, String text);
    native boolean nativeInputDataChannelDeleteBackward(long channel, int length);
    native boolean nativeInputDataChannelDeleteForward(long channel, int length);
    native boolean nativeInputDataChannelReviseText(long channel, int offset, String oldText, String newText);
    native boolean nativeInputDataChannelMarkText(long channel, int start, int end);
    native boolean nativeInputDataChannelUnmarkText(long channel);
    native boolean nativeInputDataChannelReplaceMarkedText(long channel, String text);
    native String nativeInputDataChannelGetTextBeforeCursor(long channel, int length);
    native String nativeInputDataChannelGetTextAfterCursor(long channel, int length);
    native String nativeInputDataChannelGetSelectedText(long channel, int flags);
    native int nativeInputDataChannelGetAutoCapitalizeMode(long channel, int modes);
    native boolean nativeInputDataChannelSelectText(long channel, int start, int end);
    native boolean nativeInputDataChannelSendEventKey(long channel, int[] ints, long[] longs,
            Object[] objects);
    native boolean nativeInputDataChannelClearNoncharacterKeyState(long channel, int states);
    native boolean nativeInputDataChannelSendKeyFunction(long channel, int action);
    native boolean nativeInputDataChannelSubscribeCaretContext(long channel, int mode);
    native boolean nativeInputDataChannelLock(long channel);
    native boolean nativeInputDataChannelUnlock(long channel);
    native void nativeInputDataChannelClose(long channel);
}
