package kivo.qor.components;

import kivo.qor.components.element.Element;
import kivo.qor.styles.Style;
import kivo.qor.text.Font;

/**
 * Lets the user choose a number by turning a column of rows. At first the numbers go from 0 to 9, 1 is chosen, and
 * five rows are shown. A tap above or below the middle turns it by one row; further taps count only when it has
 * stopped.
 *
 * <p>While it has the focus, the Up and Down keys choose the value before and after. At the end of the column they
 * move the focus on.
 */
public class Picker extends DirectionalLayout {
    /** The column stands still. */
    public static final int SCROLL_IDLE = 0;
    /** A finger turns the column. */
    public static final int SCROLL_DRAGGING = 1;
    /**
     * The column turns by itself. Reported when a fling begins. This state lasts until the next drag or tap,
     * even after the column has stopped.
     */
    public static final int SCROLL_FLINGING = 2;

    /** The listener of all pickers of this class on which `subscribePlaySound` was called. It can play a sound. */
    public static OnPlaySoundListener ON_PLAY_SOUND_LISTENER;

    // The engine reads these formatters and listeners from their fields at every call.
    Formatter mFormatter;
    ElementFormatter mElementFormatter;
    ValueChangedListener mValueChangedListener;
    ScrolledListener mScrolledListener;

    // Kept alive here: the engine holds only their addresses.
    private Element topLine;
    private Element bottomLine;
    private Element selectedBackground;

    // The fonts of `setTextFont`, for rows that are added later.
    private Font normalFont;
    private Font selectedFont;

    /** Creates a picker for the numbers from 0 to 9. */
    public Picker() {
        super(self -> ((Picker) self).nativeGetPickerHandle());
    }

    @Override
    protected void takeStyle(Style style) {
        super.takeStyle(style);
        style.takeInt("selector_item_num", this::setSelectorItemNum);
        style.takeElement(
                "top_line_element", top -> setDisplayedLinesElements(top, bottomLine));
        style.takeElement(
                "bottom_line_element", bottom -> setDisplayedLinesElements(topLine, bottom));
    }

    /**
     * Sets the smallest and the largest number, which may be negative. If the present value lies outside, it
     * changes to the nearer end, and the listener is called.
     */
    public void setRange(int min, int max) {
        nativeSetMinValue(handle, min);
        nativeSetMaxValue(handle, max);
    }

    /** {@return the smallest number} */
    public int getMin() {
        return nativeGetMinValue(handle);
    }

    /** {@return the largest number} */
    public int getMax() {
        return nativeGetMaxValue(handle);
    }

    /**
     * Sets the value. One outside the range becomes the nearer end. But if the column wraps around, it goes on from
     * the other end: in a range from 0 to 9, 11 becomes 1.
     */
    public void setValue(int value) {
        nativeSetValue(handle, value);
    }

    /**
     * Returns the chosen value. While the picker still turns to a new value after a tap or a key, this calls
     * the listener at once, and returns the new value. While the picker spins freely, it returns the value that
     * is just passing.
     */
    public int getValue() {
        nativeTakeComingValue(handle);
        return nativeGetValue(handle);
    }

    /**
     * Sets whether the column wraps around: the first value follows the last. This needs more values than
     * rows, and is refused otherwise. Returns whether the setting is on now.
     */
    public boolean setWheelModeEnabled(boolean enabled) {
        return nativeSetWheelModeEnabled(handle, enabled);
    }

    /** {@return whether the column wraps around now} */
    public boolean isWheelModeEnabled() {
        return nativeIsWheelModeEnabled(handle);
    }

    /** Sets how many rows are shown, by default 5. */
    public void setSelectorItemNum(int count) {
        nativeSetSelectorItemNum(handle, count);
        setTextFont(normalFont, selectedFont);  // new rows do not have these fonts yet
    }

    /** {@return how many rows are shown} */
    public int getSelectorItemNum() {
        return nativeGetSelectorItemNum(handle);
    }

    /**
     * Shows texts in place of the numbers. The first text belongs to the number 0, wherever the range begins:
     * for a range from 1 on, begin with an empty text.
     */
    public void setDisplayedData(String... values) {
        nativeSetDisplayedData(handle, values);
    }

    /** {@return the texts that `setDisplayedData` sets, or null if there are none} */
    public String[] getDisplayedData() {
        return nativeGetDisplayedData(handle);
    }

    /** Sets the height of the letters in pixels, of the other rows and of the chosen one. By default both are 25. */
    public void setTextSize(int normal, int selected) {
        nativeSetTextSize(handle, normal, selected);
    }

    /** {@return the height of the letters in the other rows, in pixels} */
    public int getNormalTextSize() {
        return nativeGetNormalTextSize(handle);
    }

    /** {@return the height of the letters in the chosen row, in pixels} */
    public int getSelectedTextSize() {
        return nativeGetSelectedTextSize(handle);
    }

    /**
     * Sets the colour of the other rows and of the chosen one. By default they are gray and black. While the
     * picker is disabled, the chosen row is gray too, until you set another colour for it.
     */
    public void setTextColor(int normal, int selected) {
        nativeSetTextColor(handle, normal, selected);
    }

    /** {@return the colour of the other rows} */
    public int getNormalTextColor() {
        return nativeGetNormalTextColor(handle);
    }

    /** {@return the colour of the chosen row} */
    public int getSelectedTextColor() {
        return nativeGetSelectedTextColor(handle);
    }

    /** Sets the font of the other rows and of the chosen one. Null leaves a font as it is. */
    public void setTextFont(Font normal, Font selected) {
        normalFont = normal != null ? normal : normalFont;
        selectedFont = selected != null ? selected : selectedFont;
        nativeSetNormalTextFont(handle, handleOf(normal));
        nativeSetSelectedTextFont(handle, handleOf(selected));
    }

    /**
     * Sets the space above and below the chosen row, as a multiple of the space around the other rows. By default it is
     * 1.
     */
    public void setSelectedNormalTextMarginRatio(float ratio) {
        nativeSetSelectedNormalTextMarginRatio(handle, ratio);
    }

    /** {@return what `setSelectedNormalTextMarginRatio` sets} */
    public float getSelectedNormalTextMarginRatio() {
        return nativeGetSelectedNormalTextMarginRatio(handle);
    }

    /** Sets the colour into which the rows fade at the top and the bottom. By default they do not fade. */
    public void setShaderColor(int color) {
        nativeSetShaderColor(handle, color);
    }

    /** {@return the colour into which the rows fade} */
    public int getShaderColor() {
        return nativeGetShaderColor(handle);
    }

    /**
     * Sets the lines above and below the chosen row. Their bounds set how thick and how long they are. Null removes a
     * line.
     */
    public void setDisplayedLinesElements(Element top, Element bottom) {
        nativeSetDisplayedLinesElements(handle, handleOf(top), handleOf(bottom));
        topLine = top;
        bottomLine = bottom;
    }

    /**
     * Sets what is drawn behind the chosen row. It has the size of its bounds. Without bounds, it fills the
     * row. Null removes it.
     */
    public void setSelectedTextBackground(Element background) {
        selectedBackground = copyIfStatesAreShared(background);
        nativeSetSelectedTextBackground(handle, handleOf(selectedBackground));
    }

    /** Sets what makes the text of each row. Null shows the digits. */
    public void setFormatter(Formatter formatter) {
        mFormatter = formatter;
        nativeSetFormatter(handle, formatter);
    }

    /** Sets what chooses the icons beside the text of each row. Null removes them. */
    public void setElementFormatter(ElementFormatter formatter) {
        mElementFormatter = formatter;
        nativeSetElementsFormatter(handle, formatter);
    }

    /** Sets the distance between the text of a row and the icons beside it, in pixels. By default it is 0. */
    public void setElementPadding(int padding) {
        nativeSetCompoundElementsPadding(handle, padding);
    }

    /** {@return the distance between the text of a row and the icons beside it, in pixels} */
    public int getElementPadding() {
        return nativeGetCompoundElementsPadding(handle);
    }

    /** Sets a listener that is called when the value changes, by the user or by a call. Null removes the listener. */
    public void setValueChangedListener(ValueChangedListener listener) {
        mValueChangedListener = listener;
        nativeSetOnValueChangedListener(handle, listener);
    }

    /** Sets a listener that is called when the scroll state changes: see SCROLL_FLINGING. Null removes it. */
    public void setScrolledListener(ScrolledListener listener) {
        mScrolledListener = listener;
        nativeSetOnScrollListener(handle, listener);
    }

    /**
     * Returns the text of the row for this value, until `setFormatter` is called. Null stands for the digits. A new
     * picker shows the digits until something about it changes, such as its range: while it is being made, the engine
     * cannot call this method yet.
     */
    protected String formatNumber(int value) {
        return null;
    }

    /** Has the picker call ON_PLAY_SOUND_LISTENER. */
    public void subscribePlaySound() {
        nativeSetOnPlaySoundCallback(handle);
    }

    /** See {@link #setFormatter}. */
    public interface Formatter {
        /** Returns the text of the row for this value. Null stands for the digits. */
        String format(int value);
    }

    /** See {@link #setElementFormatter}. Keep the elements in fields: the picker does not keep them alive. */
    public interface ElementFormatter {
        /** Returns the element on the left of the value's text, or null for none. */
        Element leftElement(int value);

        /** Returns the element on the right of the value's text, or null for none. */
        Element rightElement(int value);
    }

    /** See {@link #setValueChangedListener}. */
    public interface ValueChangedListener {
        /** Called when the value changes, by the user or by a call. */
        void onValueChanged(Picker picker, int oldValue, int newValue);
    }

    /** See {@link #setScrolledListener}. */
    public interface ScrolledListener {
        /** Called with the new state: SCROLL_IDLE, SCROLL_DRAGGING or SCROLL_FLINGING. */
        void onScrollStateUpdated(Picker picker, int state);
    }

    /** See {@link #ON_PLAY_SOUND_LISTENER}. */
    public interface OnPlaySoundListener {
        /** Called for each step that the column turns. */
        void onPlaySound(Picker picker);
    }

    // Natives. ------------------------------------------------------------------------------------

    native long nativeGetPickerHandle();
    native void nativeSetValue(long handle, int value);
    native int nativeGetValue(long handle);
    native void nativeTakeComingValue(long handle);
    native void nativeSetMaxValue(long handle, int value);
    native int nativeGetMaxValue(long handle);
    native void nativeSetMinValue(long handle, int value);
    native int nativeGetMinValue(long handle);
    native boolean nativeSetWheelModeEnabled(long handle, boolean enabled);
    native boolean nativeIsWheelModeEnabled(long handle);
    native void nativeSetSelectorItemNum(long handle, int count);
    native int nativeGetSelectorItemNum(long handle);
    native void nativeSetNormalTextSize(long handle, int size);
    native int nativeGetNormalTextSize(long handle);
    native void nativeSetSelectedTextSize(long handle, int size);
    native int nativeGetSelectedTextSize(long handle);
    native void nativeSetTextSize(long handle, int normal, int selected);
    native void nativeSetNormalTextColor(long handle, int color);
    native int nativeGetNormalTextColor(long handle);
    native void nativeSetSelectedTextColor(long handle, int color);
    native int nativeGetSelectedTextColor(long handle);
    native void nativeSetTextColor(long handle, int normal, int selected);
    native void nativeSetNormalTextFont(long handle, long font);
    native void nativeSetSelectedTextFont(long handle, long font);
    native void nativeSetSelectedNormalTextMarginRatio(long handle, float ratio);
    native float nativeGetSelectedNormalTextMarginRatio(long handle);
    native void nativeSetShaderColor(long handle, int color);
    native int nativeGetShaderColor(long handle);
    native void nativeSetDisplayedLinesElements(long handle, long top, long bottom);
    native void nativeSetSelectedTextBackground(long handle, long element);
    native void nativeSetCompoundElementsPadding(long handle, int padding);
    native int nativeGetCompoundElementsPadding(long handle);
    native void nativeSetDisplayedData(long handle, String[] values);
    native String[] nativeGetDisplayedData(long handle);
    native void nativeSetFormatter(long handle, Formatter formatter);
    native void nativeSetElementsFormatter(long handle, ElementFormatter formatter);
    native void nativeSetOnValueChangedListener(long handle, ValueChangedListener listener);
    native void nativeSetOnScrollListener(long handle, ScrolledListener listener);
    native void nativeSetOnPlaySoundCallback(long handle);
    native void nativeSetTimePickerDisplayedLinesElements(long handle, long top, long bottom);
}
