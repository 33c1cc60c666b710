package kivo.qor.components;

import kivo.qor.components.element.Element;
import kivo.qor.render.Paint;
import kivo.qor.styles.Style;

/**
 * A text that is editable from the start. It shows a cursor once it has an element for one, and the
 * focused state of its background after `setFocusedEffect(true)`. A long press selects a word, while
 * each tap places the cursor. Home goes to the left edge of a line and End to the right one, in
 * right-to-left text too. An arrow beyond the end of the text leaves the field, and may turn a page:
 * `setNextFocus` to the field's own id keeps the focus.
 */
public class TextField extends Text {
    public CursorChangedListener mCursorChangedListener;

    // Kept alive here: the engine holds only their addresses.
    private final Paint mPaint;
    private Element mBasement;

    public TextField() {
        this(null);
    }

    /** The field draws with the paint and writes into it. Without one it has default colours. */
    public TextField(Paint paint) {
        this(paint, TextFieldHelper.nativeGetTextFieldHelperHandle());
    }

    private TextField(Paint paint, long helper) {
        super(self -> nativeGetTextFieldHandle(handleOf(paint), helper));
        mPaint = paint;
        mHelper = new TextFieldHelper(helper, this);
        useClipboard();
    }

    @Override
    protected void takeStyle(Style style) {
        super.takeStyle(style);
        style.takeElement("basement", this::setBasement);
    }

    /** The line below the text. Null removes it. */
    public void setBasement(Element element) {
        mBasement = withOwnStates(element);
        nativeSetBasement(handle, handleOf(mBasement));
    }

    public interface CursorChangedListener {
        /** `start` and `end` are both the cursor's offset. */
        void onCursorChange(TextField field, int start, int end);
    }

    /** Either may be 0. The field owns the helper. */
    public static native long nativeGetTextFieldHandle(long paint, long helper);
    public native void nativeSetBasement(long handle, long element);
    public native void nativeSetCursorChangedListener(long handle);
}
