package kivo.qor.components;

import java.util.function.ToLongFunction;
import kivo.qor.components.element.Element;
import kivo.qor.styles.Style;
import kivo.qor.utils.NativeObject;

/**
 * Shows how far something has come, from 0 to 100 by default. By default it is a thin line, cyan up to the
 * progress and pale gray beyond it. It has no useful size of its own: set width and height.
 */
public class ProgressBar extends Component {
    /** The bar fills to the side, as by default. */
    public static final int HORIZONTAL = 0;
    /** The bar fills from the bottom. */
    public static final int VERTICAL = 1;

    // Kept alive here: the engine holds only their addresses.
    private Element progressBackgroundElement;
    private Element progressElement;
    private Element secondaryProgressElement;
    private Element indeterminateElement;

    /** Creates a bar with the progress 0. */
    public ProgressBar() {
        this(self -> nativeGetProgressBarHandle());
    }

    /** For a subclass: `create` calls the native that creates the engine's object, and returns its handle. */
    protected ProgressBar(ToLongFunction<NativeObject> create) {
        super(create);
    }

    @Override
    public void applyStyle(Style style) {
        super.applyStyle(style);
        if (style != null) {
            // The engine ignores a width that the bar has already. So set it again for the new elements of the style.
            style.takeInt("progress_width", this::setProgressWidth);
        }
    }

    /** Sets the smallest and the largest progress. A progress outside moves to the nearer end. */
    public void setRange(int min, int max) {
        nativeSetProgressBarMin(handle, min);
        nativeSetProgressBarMax(handle, max);
    }

    /**
     * Sets the distance between two possible values, by default 1. `setProgress` goes to the nearest of them.
     * Values below 1 are ignored.
     */
    public void setStep(int step) {
        nativeSetProgressBarStep(handle, step);
    }

    /** Sets the progress, rounded to a step and limited to the range. */
    public void setProgress(int progress) {
        nativeSetProgressBarProgress(handle, progress);
    }

    /** {@return the progress, or 0 while the bar is indeterminate} */
    public int getProgress() {
        return nativeGetProgressBarProgress(handle);
    }

    /** Sets a second value, which is shown behind the progress, for example how much of a film is loaded. */
    public void setSecondaryProgress(int progress) {
        nativeSetProgressBarSecondaryProgress(handle, progress);
    }

    /**
     * Sets whether the bar shows a moving part, for work of unknown length. Until you set it to false again,
     * `setProgress` does nothing and `getProgress` returns 0.
     */
    public void setIndeterminate(boolean indeterminate) {
        nativeSetProgressBarIndeterminate(handle, indeterminate);
    }

    /** Sets the direction of the bar: HORIZONTAL or VERTICAL. */
    public void setOrientation(int orientation) {
        nativeSetOrientation(handle, orientation);
    }

    /** Sets how the whole bar looks behind the progress. Null draws nothing there. */
    public void setProgressBackgroundElement(Element element) {
        progressBackgroundElement = copyIfStatesAreShared(element);
        nativeSetProgressBackgroundElement(handle, handleOf(progressBackgroundElement));
    }

    /**
     * Sets how the filled part looks. Use a ShapeElement: any other kind prints an error whenever the bar is
     * drawn. Null draws nothing there.
     */
    public void setProgressElement(Element element) {
        progressElement = copyIfStatesAreShared(element);
        nativeSetProgressElement(handle, handleOf(progressElement));
    }

    /** Sets how the part up to the secondary progress looks. Null draws nothing there. */
    public void setSecondaryProgressElement(Element element) {
        secondaryProgressElement = copyIfStatesAreShared(element);
        nativeSetSecondaryProgressElement(handle, handleOf(secondaryProgressElement));
    }

    /** Sets how the moving part looks while the bar is indeterminate. Null draws nothing there. */
    public void setIndeterminateElement(Element element) {
        indeterminateElement = copyIfStatesAreShared(element);
        nativeSetProgressBarIndeterminateElement(handle, handleOf(indeterminateElement));
    }

    /** Sets how thick the bar is, in pixels, by default 10. Call it again after you have set another element. */
    public void setProgressWidth(int width) {
        if (width == nativeGetProgressBarProgressWidth(handle)) {
            nativeSetProgressBarProgressWidth(handle, width + 1);  // the engine ignores the width that it has already
        }
        nativeSetProgressBarProgressWidth(handle, width);
    }

    /**
     * Sets the colour of the progress, or of the moving part while the bar is indeterminate. This changes
     * the default elements, and a ShapeElement with the shape OVAL, ARC or PATH. It does not change any
     * other element.
     */
    public void setProgressColor(int color) {
        nativeSetColor(handle, color);
    }

    /** Divides the bar with this many lines, evenly spread. `thickness` is in pixels. */
    public void setDividerLines(int number, int thickness, int color) {
        nativeSetDividerLinesNumber(handle, number);
        nativeSetDividerLineThickness(handle, thickness);
        nativeSetDividerLineColor(handle, color);
        nativeEnableDividerLines(handle, true);
    }

    /** Shows a text on the bar, for example the progress in percent. By default there is none. */
    public void setHintText(String text) {
        nativeSetHintText(handle, text);
    }

    /** Sets the height of the hint's letters in pixels. By default it is 60. */
    public void setHintTextSize(int size) {
        nativeSetHintTextSize(handle, size);
    }

    /** Sets the colour of the hint. By default it is white. */
    public void setHintTextColor(int color) {
        nativeSetHintTextColor(handle, color);
    }

    /**
     * Sets where the hint stands: one horizontal and one vertical ALIGN constant of {@link Text}, joined with
     * `|`. By default it stands in the middle. A horizontal bar makes space for a hint at the top or the
     * bottom.
     */
    public void setHintTextAlignment(int alignment) {
        nativeSetTextAlignment(handle, alignment);
    }

    /** Creates the native bar. */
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
    /** Does the same as {@link #nativeGetProgressBarIndeterminate}. */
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

    /** Sets the gradient of the progress element: of the stroke of an oval or an arc, or else of the fill. */
    public native void nativeSetColors(long handle, int[] colors);
    /** Returns the colours of that gradient, or null if the element is no shape. */
    public native int[] nativeGetColors(long handle);
}
