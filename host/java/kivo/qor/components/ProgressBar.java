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

    /** {@return the smallest progress} */
    public int getMin() {
        return nativeGetProgressBarMin(handle);
    }

    /** {@return the largest progress} */
    public int getMax() {
        return nativeGetProgressBarMax(handle);
    }

    /**
     * Sets the distance between two possible values, by default 1. `setProgress` goes to the nearest of them.
     * Values below 1 are ignored.
     */
    public void setStep(int step) {
        nativeSetProgressBarStep(handle, step);
    }

    /** {@return the distance between two possible values} */
    public int getStep() {
        return nativeGetProgressBarStep(handle);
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

    /** {@return what `setSecondaryProgress` sets, or 0 while the bar is indeterminate} */
    public int getSecondaryProgress() {
        return nativeGetProgressBarSecondaryProgress(handle);
    }

    /**
     * Sets whether the bar shows a moving part, for work of unknown length. Until you set it to false again,
     * `setProgress` does nothing and `getProgress` returns 0.
     */
    public void setIndeterminate(boolean indeterminate) {
        nativeSetProgressBarIndeterminate(handle, indeterminate);
    }

    /** {@return whether the bar shows a moving part} */
    public boolean isIndeterminate() {
        return nativeGetProgressBarIndeterminate(handle);
    }

    /** Sets the direction of the bar: HORIZONTAL or VERTICAL. */
    public void setOrientation(int orientation) {
        nativeSetOrientation(handle, orientation);
    }

    /** {@return the direction of the bar} */
    public int getOrientation() {
        return nativeGetOrientation(handle);
    }

    /** Sets the largest width in pixels, padding included. By default there is no limit. */
    public void setMaxWidth(int width) {
        nativeSetProgressBarMaxWidth(handle, width);
    }

    /** {@return what `setMaxWidth` sets} */
    public int getMaxWidth() {
        return nativeGetProgressBarMaxWidth(handle);
    }

    /** Sets the largest height, as `setMaxWidth` does for the width. */
    public void setMaxHeight(int height) {
        nativeSetProgressBarMaxHeight(handle, height);
    }

    /** {@return what `setMaxHeight` sets} */
    public int getMaxHeight() {
        return nativeGetProgressBarMaxHeight(handle);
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

    /** {@return how thick the bar is, in pixels} */
    public int getProgressWidth() {
        return nativeGetProgressBarProgressWidth(handle);
    }

    /**
     * Sets the colour of the progress, or of the moving part while the bar is indeterminate. This changes
     * the default elements, and a ShapeElement with the shape OVAL, ARC or PATH. It does not change any
     * other element.
     */
    public void setProgressColor(int color) {
        nativeSetColor(handle, color);
    }

    /** {@return the colour of the progress, or of the moving part while the bar is indeterminate} */
    public int getProgressColor() {
        return nativeGetColor(handle);
    }

    /**
     * Gives the progress a gradient: of the border if its element is a ShapeElement with the shape OVAL or ARC, and
     * otherwise of the fill. An OVAL also gets a red fill. The default element of a bar shows no gradient: first call
     * `setProgressElement` with a ShapeElement.
     */
    public void setProgressColors(int... colors) {
        nativeSetColors(handle, colors);
    }

    /** {@return the colours of that gradient, or null if the progress element is no ShapeElement} */
    public int[] getProgressColors() {
        return nativeGetColors(handle);
    }

    /** Divides the bar with this many lines, evenly spread. `thickness` is in pixels. */
    public void setDividerLines(int count, int thickness, int color) {
        nativeSetDividerLinesNumber(handle, count);
        nativeSetDividerLineThickness(handle, thickness);
        nativeSetDividerLineColor(handle, color);
        nativeEnableDividerLines(handle, true);
    }

    /** {@return how many lines `setDividerLines` sets} */
    public int getDividerLineCount() {
        return nativeGetDividerLinesNumber(handle);
    }

    /** {@return how thick the divider lines are, in pixels} */
    public int getDividerLineThickness() {
        return nativeGetDividerLineThickness(handle);
    }

    /** {@return the colour of the divider lines} */
    public int getDividerLineColor() {
        return nativeGetDividerLineColor(handle);
    }

    /** Shows or hides the divider lines. `setDividerLines` shows them, too. */
    public void setDividerLinesEnabled(boolean enabled) {
        nativeEnableDividerLines(handle, enabled);
    }

    /** {@return whether the divider lines are shown} */
    public boolean isDividerLinesEnabled() {
        return nativeIsDividerLinesEnabled(handle);
    }

    /** Shows a text on the bar, for example the progress in percent. By default there is none. */
    public void setHintText(String text) {
        nativeSetHintText(handle, text);
    }

    /** {@return the text on the bar} */
    public String getHintText() {
        return nativeGetHintText(handle);
    }

    /** Sets the height of the hint's letters in pixels. By default it is 60. */
    public void setHintTextSize(int size) {
        nativeSetHintTextSize(handle, size);
    }

    /** {@return the height of the hint's letters in pixels} */
    public int getHintTextSize() {
        return nativeGetHintTextSize(handle);
    }

    /** Sets the colour of the hint. By default it is white. */
    public void setHintTextColor(int color) {
        nativeSetHintTextColor(handle, color);
    }

    /** {@return the colour of the hint} */
    public int getHintTextColor() {
        return nativeGetHintTextColor(handle);
    }

    /**
     * Sets where the hint stands: one horizontal and one vertical ALIGN constant of {@link Text}, joined with
     * `|`. By default it stands in the middle. A horizontal bar makes space for a hint at the top or the
     * bottom.
     */
    public void setHintTextAlignment(int alignment) {
        nativeSetTextAlignment(handle, alignment);
    }

    /** {@return where the hint stands} */
    public int getHintTextAlignment() {
        return nativeGetTextAlignment(handle);
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetProgressBarHandle();
    native void nativeSetProgressBarMin(long handle, int min);
    native int nativeGetProgressBarMin(long handle);
    native void nativeSetProgressBarMax(long handle, int max);
    native int nativeGetProgressBarMax(long handle);
    native void nativeSetProgressBarProgress(long handle, int progress);
    native int nativeGetProgressBarProgress(long handle);
    native void nativeSetProgressBarSecondaryProgress(long handle, int progress);
    native int nativeGetProgressBarSecondaryProgress(long handle);
    native void nativeSetProgressBarStep(long handle, int step);
    native int nativeGetProgressBarStep(long handle);
    native void nativeSetProgressBarIndeterminate(long handle, boolean indeterminate);
    native boolean nativeGetProgressBarIndeterminate(long handle);
    native boolean nativeIsIndeterminate(long handle);
    native void nativeSetOrientation(long handle, int orientation);
    native int nativeGetOrientation(long handle);
    native void nativeSetProgressBarMaxWidth(long handle, int width);
    native int nativeGetProgressBarMaxWidth(long handle);
    native void nativeSetProgressBarMaxHeight(long handle, int height);
    native int nativeGetProgressBarMaxHeight(long handle);
    native void nativeSetProgressBackgroundElement(long handle, long element);
    native void nativeSetProgressElement(long handle, long element);
    native void nativeSetSecondaryProgressElement(long handle, long element);
    native void nativeSetProgressBarIndeterminateElement(long handle, long element);
    native void nativeSetProgressBarProgressWidth(long handle, int width);
    native int nativeGetProgressBarProgressWidth(long handle);
    native void nativeSetColor(long handle, int color);
    native int nativeGetColor(long handle);
    native void nativeSetHintText(long handle, String text);
    native String nativeGetHintText(long handle);
    native void nativeSetHintTextSize(long handle, int size);
    native int nativeGetHintTextSize(long handle);
    native void nativeSetHintTextColor(long handle, int color);
    native int nativeGetHintTextColor(long handle);
    native void nativeSetTextAlignment(long handle, int alignment);
    native int nativeGetTextAlignment(long handle);
    native void nativeEnableDividerLines(long handle, boolean enabled);
    native boolean nativeIsDividerLinesEnabled(long handle);
    native void nativeSetDividerLineThickness(long handle, int thickness);
    native int nativeGetDividerLineThickness(long handle);
    native void nativeSetDividerLineColor(long handle, int color);
    native int nativeGetDividerLineColor(long handle);
    native void nativeSetDividerLinesNumber(long handle, int number);
    native int nativeGetDividerLinesNumber(long handle);
    native void nativeSetColors(long handle, int[] colors);
    native int[] nativeGetColors(long handle);
}
