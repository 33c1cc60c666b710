package kivo.qor.components;

import java.util.function.ToLongFunction;
import kivo.qor.components.element.Element;
import kivo.qor.styles.Style;
import kivo.qor.utils.NativeObject;

/** Shows a progress between a minimum and a maximum, at first 0 and 100. Give it a size. */
public class ProgressBar extends Component {
    public static final int HORIZONTAL = 0;
    public static final int VERTICAL = 1;

    // Kept alive here: the engine holds only their addresses.
    private Element mProgressBackgroundElement;
    private Element mProgressElement;
    private Element mSecondaryProgressElement;
    private Element mIndeterminateElement;

    public ProgressBar() {
        this(self -> nativeGetProgressBarHandle());
    }

    protected ProgressBar(ToLongFunction<NativeObject> create) {
        super(create);
    }

    @Override
    public void applyStyle(Style style) {
        super.applyStyle(style);
        if (style != null) {
            style.takeInt("progress_width", this::setProgressWidth);  // the elements may be new
        }
    }

    public void setRange(int min, int max) {
        nativeSetProgressBarMin(handle, min);
        nativeSetProgressBarMax(handle, max);
    }

    public void setStep(int step) {
        nativeSetProgressBarStep(handle, step);
    }

    public void setProgress(int progress) {
        nativeSetProgressBarProgress(handle, progress);
    }

    public int getProgress() {
        return nativeGetProgressBarProgress(handle);
    }

    public void setSecondaryProgress(int progress) {
        nativeSetProgressBarSecondaryProgress(handle, progress);
    }

    public void setIndeterminate(boolean indeterminate) {
        nativeSetProgressBarIndeterminate(handle, indeterminate);
    }

    public void setOrientation(int orientation) {
        nativeSetOrientation(handle, orientation);
    }

    /** What lies behind the progress. Elements are placed with the next change of size or value. */
    public void setProgressBackgroundElement(Element element) {
        mProgressBackgroundElement = withOwnStates(element);
        nativeSetProgressBackgroundElement(handle, handleOf(mProgressBackgroundElement));
    }

    /** A shape; any other element logs an error at each update. */
    public void setProgressElement(Element element) {
        mProgressElement = withOwnStates(element);
        nativeSetProgressElement(handle, handleOf(mProgressElement));
    }

    public void setSecondaryProgressElement(Element element) {
        mSecondaryProgressElement = withOwnStates(element);
        nativeSetSecondaryProgressElement(handle, handleOf(mSecondaryProgressElement));
    }

    public void setIndeterminateElement(Element element) {
        mIndeterminateElement = withOwnStates(element);
        nativeSetProgressBarIndeterminateElement(handle, handleOf(mIndeterminateElement));
    }

    /** Sets the thickness of the shapes that the bar shows now. Call it again after setting another element. */
    public void setProgressWidth(int width) {
        if (width == nativeGetProgressBarProgressWidth(handle)) {
            nativeSetProgressBarProgressWidth(handle, width + 1);  // the engine skips the present one
        }
        nativeSetProgressBarProgressWidth(handle, width);
    }

    /** Strokes the progress, or in that mode the indeterminate arc, with the progress width. */
    public void setProgressColor(int color) {
        nativeSetColor(handle, color);
    }

    public void setDividerLines(int number, int thickness, int color) {
        nativeSetDividerLinesNumber(handle, number);
        nativeSetDividerLineThickness(handle, thickness);
        nativeSetDividerLineColor(handle, color);
        nativeEnableDividerLines(handle, true);
    }

    public void setHintText(String text) {
        nativeSetHintText(handle, text);
    }

    public void setHintTextSize(int size) {
        nativeSetHintTextSize(handle, size);
    }

    public void setHintTextColor(int color) {
        nativeSetHintTextColor(handle, color);
    }

    /** From its next update on, a horizontal bar makes room for a hint at its top or bottom. */
    public void setHintTextAlignment(int alignment) {
        nativeSetTextAlignment(handle, alignment);
    }

    public static native long nativeGetProgressBarHandle();

    public native void nativeSetProgressBarMin(long handle, int min);
    public native int nativeGetProgressBarMin(long handle);
    public native void nativeSetProgressBarMax(long handle, int max);
    public native int nativeGetProgressBarMax(long handle);
    public native void nativeSetProgressBarProgress(long handle, int progress);
    public native int nativeGetProgressBarProgress(long handle);
    public native void nativeSetProgressBarSecondaryProgress(long handle, int progress);
    public native int nativeGetProgressBarSecondaryProgress(long handle);
    public native void nativeSetProgressBarStep(long handle, int step);
    public native int nativeGetProgressBarStep(long handle);
    public native void nativeSetProgressBarIndeterminate(long handle, boolean indeterminate);
    public native boolean nativeGetProgressBarIndeterminate(long handle);
    public native boolean nativeIsIndeterminate(long handle);

    public native void nativeSetOrientation(long handle, int orientation);
    public native int nativeGetOrientation(long handle);
    public native void nativeSetProgressBarMaxWidth(long handle, int width);
    public native int nativeGetProgressBarMaxWidth(long handle);
    public native void nativeSetProgressBarMaxHeight(long handle, int height);
    public native int nativeGetProgressBarMaxHeight(long handle);

    public native void nativeSetProgressBackgroundElement(long handle, long element);
    public native void nativeSetProgressElement(long handle, long element);
    public native void nativeSetSecondaryProgressElement(long handle, long element);
    public native void nativeSetProgressBarIndeterminateElement(long handle, long element);
    public native void nativeSetProgressBarProgressWidth(long handle, int width);
    public native int nativeGetProgressBarProgressWidth(long handle);
    public native void nativeSetColor(long handle, int color);
    public native int nativeGetColor(long handle);

    public native void nativeSetHintText(long handle, String text);
    public native String nativeGetHintText(long handle);
    public native void nativeSetHintTextSize(long handle, int size);
    public native int nativeGetHintTextSize(long handle);
    public native void nativeSetHintTextColor(long handle, int color);
    public native int nativeGetHintTextColor(long handle);
    public native void nativeSetTextAlignment(long handle, int alignment);
    public native int nativeGetTextAlignment(long handle);

    public native void nativeEnableDividerLines(long handle, boolean enabled);
    public native boolean nativeIsDividerLinesEnabled(long handle);
    public native void nativeSetDividerLineThickness(long handle, int thickness);
    public native int nativeGetDividerLineThickness(long handle);
    public native void nativeSetDividerLineColor(long handle, int color);
    public native int nativeGetDividerLineColor(long handle);
    public native void nativeSetDividerLinesNumber(long handle, int number);
    public native int nativeGetDividerLinesNumber(long handle);

    /** The gradient of the progress element: of the stroke of an oval or an arc, else of the fill. */
    public native void nativeSetColors(long handle, int[] colors);
    /** Null unless that element is a shape. */
    public native int[] nativeGetColors(long handle);
}
