package kivo.qor.components;

import kivo.qor.components.element.Element;
import kivo.qor.styles.Style;
import kivo.qor.text.Font;

/**
 * A wheel that selects one number of a range: at first 1 of 0 to 9, in five rows. A tap above or below
 * the middle turns it by one row, and while it turns it takes no other.
 */
public class Picker extends DirectionalLayout {
    public static final int SCROLL_IDLE = 0;
    public static final int SCROLL_DRAGGING = 1;
    /** Reported when a fling begins. It lasts until the next drag or tap, even after the wheel has stopped. */
    public static final int SCROLL_FLINGING = 2;

    public interface Formatter {
        /** Null stands for the digits. */
        String format(int value);
    }

    /** Both may return null. Keep the elements alive: the engine holds only their addresses. */
    public interface ElementFormatter {
        Element leftElement(int value);

        Element rightElement(int value);
    }

    public interface ValueChangedListener {
        void onValueChanged(Picker picker, int oldValue, int newValue);
    }

    public interface ScrolledListener {
        void onScrollStateUpdated(Picker picker, int state);
    }

    public interface OnPlaySoundListener {
        void onPlaySound(Picker picker);
    }

    /** Called for each step that scrolling makes, of every picker that has called `nativeSetOnPlaySoundCallback`. */
    public static OnPlaySoundListener ON_PLAY_SOUND_LISTENER;

    public Formatter mFormatter;
    public ElementFormatter mElementFormatter;
    public ValueChangedListener mValueChangedListener;
    public ScrolledListener mScrolledListener;

    // Kept alive here: the engine holds only their addresses.
    private Element mTopLine;
    private Element mBottomLine;
    private Element mSelectedBackground;

    private Font mNormalFont;
    private Font mSelectedFont;

    public Picker() {
        super(self -> ((Picker) self).nativeGetPickerHandle());
    }

    @Override
    protected void takeStyle(Style style) {
        super.takeStyle(style);
        style.takeInt("selector_item_num", this::setSelectorItemNum);
        style.takeElement(
                "top_line_element", top -> setDisplayedLinesElements(top, mBottomLine));
        style.takeElement(
                "bottom_line_element", bottom -> setDisplayedLinesElements(mTopLine, bottom));
    }

    /** Both `min` and `max` can be chosen. A range must lie on one side of zero. */
    public void setRange(int min, int max) {
        nativeSetMinValue(handle, min);
        nativeSetMaxValue(handle, max);
    }

    public void setValue(int value) {
        nativeSetValue(handle, value);
    }

    /**
     * Returns the value that the user has chosen by a tap or a key, even while the wheel still turns there. The
     * listener is then called during this call, and not when the wheel arrives. After a fling, returns the value
     * that the wheel is passing.
     */
    public int getValue() {
        nativeTakeComingValue(handle);
        return nativeGetValue(handle);
    }

    /** Whether the ends meet. Refused unless there are more values than rows; returns the result. */
    public boolean setWheelModeEnabled(boolean enabled) {
        return nativeSetWheelModeEnabled(handle, enabled);
    }

    /** How many rows show. */
    public void setSelectorItemNum(int count) {
        nativeSetSelectorItemNum(handle, count);
        setTextFont(mNormalFont, mSelectedFont);  // the rows may be new
    }

    /** Shows texts in place of the numbers. The text of a value is at the index `value`, wherever the range begins. */
    public void setDisplayedData(String... values) {
        nativeSetDisplayedData(handle, values);
    }

    public void setTextSize(int normal, int selected) {
        nativeSetTextSize(handle, normal, selected);
    }

    public void setTextColor(int normal, int selected) {
        nativeSetTextColor(handle, normal, selected);
    }

    /** Null leaves a font as it is. */
    public void setTextFont(Font normal, Font selected) {
        mNormalFont = normal != null ? normal : mNormalFont;
        mSelectedFont = selected != null ? selected : mSelectedFont;
        nativeSetNormalTextFont(handle, handleOf(normal));
        nativeSetSelectedTextFont(handle, handleOf(selected));
    }

    /** The colour into which the rows fade at the top and the bottom. */
    public void setShaderColor(int color) {
        nativeSetShaderColor(handle, color);
    }

    /** Above and below the selected row. */
    public void setDisplayedLinesElements(Element top, Element bottom) {
        nativeSetDisplayedLinesElements(handle, handleOf(top), handleOf(bottom));
        mTopLine = top;
        mBottomLine = bottom;
    }

    public void setSelectedTextBackground(Element background) {
        mSelectedBackground = withOwnStates(background);
        nativeSetSelectedTextBackground(handle, handleOf(mSelectedBackground));
    }

    public void setFormatter(Formatter formatter) {
        mFormatter = formatter;
        nativeSetFormatter(handle, formatter);
    }

    public void setElementFormatter(ElementFormatter formatter) {
        mElementFormatter = formatter;
        nativeSetElementsFormatter(handle, formatter);
    }

    public void setValueChangedListener(ValueChangedListener listener) {
        mValueChangedListener = listener;
        nativeSetOnValueChangedListener(handle, listener);
    }

    public void setScrolledListener(ScrolledListener listener) {
        mScrolledListener = listener;
        nativeSetOnScrollListener(handle, listener);
    }

    /** Asked from the first change on, until setFormatter. Null stands for the digits. */
    protected String formatNumber(int value) {
        return null;
    }

    public native long nativeGetPickerHandle();

    public native void nativeSetValue(long handle, int value);
    public native int nativeGetValue(long handle);
    public native void nativeTakeComingValue(long handle);
    public native void nativeSetMaxValue(long handle, int value);
    public native int nativeGetMaxValue(long handle);
    public native void nativeSetMinValue(long handle, int value);
    public native int nativeGetMinValue(long handle);
    public native boolean nativeSetWheelModeEnabled(long handle, boolean enabled);
    public native boolean nativeIsWheelModeEnabled(long handle);

    public native void nativeSetSelectorItemNum(long handle, int count);
    public native int nativeGetSelectorItemNum(long handle);
    public native void nativeSetNormalTextSize(long handle, int size);
    public native int nativeGetNormalTextSize(long handle);
    public native void nativeSetSelectedTextSize(long handle, int size);
    public native int nativeGetSelectedTextSize(long handle);
    public native void nativeSetTextSize(long handle, int normal, int selected);
    public native void nativeSetNormalTextColor(long handle, int color);
    public native int nativeGetNormalTextColor(long handle);
    public native void nativeSetSelectedTextColor(long handle, int color);
    public native int nativeGetSelectedTextColor(long handle);
    public native void nativeSetTextColor(long handle, int normal, int selected);
    public native void nativeSetNormalTextFont(long handle, long font);
    public native void nativeSetSelectedTextFont(long handle, long font);
    public native void nativeSetSelectedNormalTextMarginRatio(long handle, float ratio);
    public native float nativeGetSelectedNormalTextMarginRatio(long handle);
    public native void nativeSetShaderColor(long handle, int color);
    public native int nativeGetShaderColor(long handle);
    public native void nativeSetDisplayedLinesElements(long handle, long top, long bottom);
    public native void nativeSetSelectedTextBackground(long handle, long element);
    public native void nativeSetCompoundElementsPadding(long handle, int padding);
    public native int nativeGetCompoundElementsPadding(long handle);

    public native void nativeSetDisplayedData(long handle, String[] values);
    public native String[] nativeGetDisplayedData(long handle);
    public native void nativeSetFormatter(long handle, Formatter formatter);
    public native void nativeSetElementsFormatter(long handle, ElementFormatter formatter);
    public native void nativeSetOnValueChangedListener(long handle, ValueChangedListener listener);
    public native void nativeSetOnScrollListener(long handle, ScrolledListener listener);
    public native void nativeSetOnPlaySoundCallback(long handle);

    /** The handle is that of a time picker. */
    public native void nativeSetTimePickerDisplayedLinesElements(
            long handle, long top, long bottom);
}
