package kivo.qor.components;

import kivo.qor.utils.CallbackHelper;
import kivo.qor.utils.NativeObject;

/**
 * Connects a text with an input method, which reads and edits the text through a channel. An application does not need
 * this class. The helper and its channel belong to the text, and are destroyed with it.
 */
public class TextFieldHelper extends NativeObject {
    // The engine reads each listener from its field at every call.
    public InputMethodWrapper.InputMethodListener mInputMethodWrapperListener;
    public Text.EditorActionListener mEditorActionListener;

    /** Kept alive here: the native helper and its channel are destroyed with the text. */
    private final Text text;

    /** `handle` is that of a native helper, which belongs to `text` or is given to it next. */
    TextFieldHelper(long handle, Text text) {
        super(handle, /*release=*/null);
        this.text = text;
        CallbackHelper.add(handle, this);
    }

    /** Creates a native helper. Give it to a text, which then owns it. */
    public static native long nativeGetTextFieldHelperHandle();
    /**
     * Makes `mInputMethodWrapperListener` the input method of all texts, until another one is set.
     */
    public native void nativeSetInputMethodWrapper(long handle);
    /** Has the engine call `mEditorActionListener`, in place of what Enter does by itself. */
    public native void nativeSetEditorActionListener(long handle);
    /** If `flags` has the bit 0x1, changes of the text are reported to the input method, each with this token. */
    public native void nativeSetEditingCapability(long handle, int token, int flags);
    /** Despite its name, sets whether the text may bring up the keyboard. True by default. */
    public native void nativeSetSoftInputVisible(long handle, boolean visible);
    public native boolean nativeIsSoftInputVisible(long handle);
    /** Returns the handle that the natives below need as `channel`. */
    public native long nativeInputDataChannelGetHandle(long handle);

    // Committing and deleting. --------------------------------------------------------------------

    /** Inserts a text in place of the word that the input method composes, or else of the selection. */
    public native boolean nativeInputDataChannelInsertText(long channel, String text);
    public native boolean nativeInputDataChannelDeleteBackward(long channel, int length);
    public native boolean nativeInputDataChannelDeleteForward(long channel, int length);
    /** Does nothing but write to the log. */
    public native boolean nativeInputDataChannelReviseText(
            long channel, int offset, String oldText, String newText);

    // Composing. ----------------------------------------------------------------------------------

    // The marked range is the word that the input method composes.

    public native boolean nativeInputDataChannelMarkText(long channel, int start, int end);
    public native boolean nativeInputDataChannelUnmarkText(long channel);
    public native boolean nativeInputDataChannelReplaceMarkedText(long channel, String text);

    // Reading and selecting. ----------------------------------------------------------------------

    public native String nativeInputDataChannelGetTextBeforeCursor(long channel, int length);
    public native String nativeInputDataChannelGetTextAfterCursor(long channel, int length);
    /** Returns the selected text, whatever `flags` is. */
    public native String nativeInputDataChannelGetSelectedText(long channel, int flags);
    /** Returns which of these modes of capitalization apply to the next character that is typed. */
    public native int nativeInputDataChannelGetAutoCapitalizeMode(long channel, int modes);
    public native boolean nativeInputDataChannelSelectText(long channel, int start, int end);

    // Keys and actions. ---------------------------------------------------------------------------

    /**
     * Sends a key. `ints` has: action, key code, source, input device, shift, ctrl, alt, meta and character.
     * `longs` has duration and time. `objects` has the device's id, a String. Returns false if an
     * array is null or too short.
     */
    public native boolean nativeInputDataChannelSendEventKey(
            long channel, int[] ints, long[] longs, Object[] objects);
    /** Releases the Shift and Ctrl keys of the input method, whatever `states` is. */
    public native boolean nativeInputDataChannelClearNoncharacterKeyState(long channel, int states);
    /**
     * Performs an action of the input method: 5 next, 6 done, 7 previous; any other is Enter. If
     * the text has an editor action listener, only calls that.
     */
    public native boolean nativeInputDataChannelSendKeyFunction(long channel, int action);

    // The session. --------------------------------------------------------------------------------

    /** Asks for the place of the cursor: 1 reports it with the next frame, 2 when it changes. */
    public native boolean nativeInputDataChannelSubscribeCaretContext(long channel, int mode);
    /**
     * Begins a batch of edits, which are reported as one. `nativeInputDataChannelUnlock` ends it.
     */
    public native boolean nativeInputDataChannelLock(long channel);
    public native boolean nativeInputDataChannelUnlock(long channel);
    /** Ends the composing and all batches of edits. */
    public native void nativeInputDataChannelClose(long channel);
}
