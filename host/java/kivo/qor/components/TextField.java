package kivo.qor.components;

import kivo.qor.components.element.Element;
import kivo.qor.render.Paint;
import kivo.qor.styles.Style;

/**
 * A text that the user can edit. Two calls make it look like a field: `setCursorElement` gives it a cursor,
 * and `setFocusedEffect(true)` lets its background show the focus. A tap places the cursor, a long press
 * selects a word. Home goes to the left edge of a line and End to the right one, in right-to-left text too.
 * An arrow key at the end of the text moves the focus on, and in a page slider may turn the page; to keep the
 * focus, call `setNextFocus(side, ownId)`.
 */
public class TextField extends Text {
    CursorChangedListener mCursorChangedListener;  // read by the engine at every call

    // Kept alive here: the engine holds only their addresses.
    private final Paint paint;
    private Element basement;

    /** Creates an empty field with default colours. */
    public TextField() {
        this(/*paint=*/null);
    }

    /**
     * Creates an empty field that uses this paint instead of one of its own, and has no default
     * colours. The field also changes the paint, so give each field another one. With null, the
     * field has its own paint and default colours.
     */
    public TextField(Paint paint) {
        this(paint, TextFieldHelper.nativeGetTextFieldHelperHandle());
    }

    private TextField(Paint paint, long helper) {
        super(self -> nativeGetTextFieldHandle(handleOf(paint), helper));
        this.paint = paint;
        mHelper = new TextFieldHelper(helper, this);
        useClipboard();
    }

    @Override
    protected void takeStyle(Style style) {
        super.takeStyle(style);
        style.takeElement("basement", this::setBasement);
    }

    /** Sets what is drawn as the line below the text, 5 pixels high. Null removes it. */
    public void setBasement(Element element) {
        basement = copyIfStatesAreShared(element);
        nativeSetBasement(handle, handleOf(basement));
    }

    /** Sets a listener that is called when the user has dragged the cursor's handle. Null removes the listener. */
    public void setCursorChangedListener(CursorChangedListener listener) {
        mCursorChangedListener = listener;
        nativeSetCursorChangedListener(handle);
    }

    /** See {@link #setCursorChangedListener}. */
    public interface CursorChangedListener {
        /**
         * Called when the user has dragged the cursor's handle. `start` and `end` are both the position of
         * the cursor.
         */
        void onCursorChange(TextField field, int start, int end);
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetTextFieldHandle(long paint, long helper);
    native void nativeSetBasement(long handle, long element);
    native void nativeSetCursorChangedListener(long handle);
}
