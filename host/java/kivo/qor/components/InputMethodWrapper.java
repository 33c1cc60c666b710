package kivo.qor.components;

/** What an input method is told and asked. The engine makes the two values without an outer object. */
public final class InputMethodWrapper {
    private InputMethodWrapper() {}

    public interface InputMethodListener {
        /** Without it the cursor is not reported, and the text only at the end of a batch. */
        boolean isAvailable();
        boolean startInput(int flags);
        boolean stopInput(int flags);
        boolean restartInput(int flags);
        int getKeyboardWindowHeight();
        boolean isFullScreenMode();
        /** What was subscribed to through a channel. */
        void setCursorCoordinateNotifyMode(int mode);
        boolean isCursorCoordinateSubscribed();
        void notifyCursorCoordinateChanged(CursorCoordinate cursor);
        void notifySelectionChanged(int start, int end);
        void notifyEditingTextChanged(EditingTextWrapper text);
    }

    /** Pixels of the screen. */
    public static final class CursorCoordinate {
        public final float x;
        public final float bottom;
        public final float top;
        /** Three rows of three. */
        public final float[] matrix;

        CursorCoordinate(InputMethodWrapper outer, float x, float bottom, float top, float[] matrix,
                int count) {
            this.x = x;
            this.bottom = bottom;
            this.top = top;
            this.matrix = matrix;
        }
    }

    /** `text` stands in place of what lay between the changed ends; with -1 for both, of all. */
    public static final class EditingTextWrapper {
        public final int token;
        public final int changedStart;
        public final int changedEnd;
        public final int selectionStart;
        public final int selectionEnd;
        /** 1 for a text of one line. */
        public final int flags;
        public final String hint;
        public final String text;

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
