package kivo.qor.components;

/** What an input method gets from the text that has the focus. */
public final class InputMethodWrapper {
    private InputMethodWrapper() {}

    /** An input method. See `TextFieldHelper.setInputMethodListener`. */
    public interface InputMethodListener {
        /**
         * Return whether there is an input method. While there is none, the cursor is not reported,
         * and a changed text is reported only at the end of a batch of edits.
         */
        boolean isAvailable();
        /** Should start the input. The engine does not call it: the window starts the input method. */
        default boolean startInput(int flags) {
            return false;
        }

        /** Called when the input ends at this text, for example because it was disabled. */
        boolean stopInput(int flags);
        /** Should start the input anew. The engine does not call it. */
        default boolean restartInput(int flags) {
            return false;
        }

        /** Should return the height of the keyboard in pixels. The engine does not call it. */
        default int getKeyboardWindowHeight() {
            return 0;
        }

        /** Return whether the input method covers the whole screen. */
        boolean isFullScreenMode();
        /** Should remember how often the place of the cursor is wanted. The engine does not call it. */
        default void setCursorCoordinateNotifyMode(int mode) {}

        /** Return whether the place of the cursor is wanted. */
        boolean isCursorCoordinateSubscribed();
        /** Called when the cursor has another place. */
        void notifyCursorCoordinateChanged(CursorCoordinate cursor);
        /** Called when another part of the text is selected, or the cursor has moved. */
        void notifySelectionChanged(int start, int end);
        /** Called when the text has changed. */
        void notifyEditingTextChanged(EditingTextWrapper text);
    }

    /** Where the cursor is, in pixels of the screen. */
    public static final class CursorCoordinate {
        /** The x of the cursor. */
        public final float x;
        /** The y of the lower end of the cursor. */
        public final float bottom;
        /** The y of the upper end of the cursor. */
        public final float top;
        /** Always the identity matrix, as three rows of three numbers. */
        public final float[] matrix;

        /** Called by the engine, as if this were an inner class: `outer` is null. `count` is the length of `matrix`. */
        CursorCoordinate(InputMethodWrapper outer, float x, float bottom, float top, float[] matrix,
                int count) {
            this.x = x;
            this.bottom = bottom;
            this.top = top;
            this.matrix = matrix;
        }
    }

    /**
     * A change of the text: `text` replaces what was between `changedStart` and `changedEnd`, or the whole
     * text if both are -1.
     */
    public static final class EditingTextWrapper {
        /** The number that `TextFieldHelper.setTextReported` was given. */
        public final int token;
        /** Where the replaced part began, or -1. */
        public final int changedStart;
        /** Where the replaced part ended, or -1. */
        public final int changedEnd;
        /** Where the selection starts now. */
        public final int selectionStart;
        /** Where the selection ends now. */
        public final int selectionEnd;
        /** 1 for a text of one line, or else 0. */
        public final int flags;
        /** What the text shows while it is empty. */
        public final String hint;
        /** The new part, or the whole text. */
        public final String text;

        /** Called by the engine, as if this were an inner class: `outer` is null. */
        EditingTextWrapper(
                InputMethodWrapper outer, int token, int[] values, String hint, String text) {
            this.token = token;
            changedStart = values[0];
            changedEnd = values[1];
            selectionStart = values[2];
            selectionEnd = values[3];
            flags = values[4];
            this.hint = hint;
            this.text = text;
        }
    }
}
