package kivo.qor.components;

import kivo.qor.components.element.Element;
import kivo.qor.styles.Style;

/**
 * Lets the user choose a time. At first it shows the present time, in 24-hour mode and with seconds.
 * `set24Hour(false)` adds a column for AM and PM; `getHour` still returns 0 to 23. Turning the minutes past
 * 59 also changes the hour.
 *
 * <p>Each column turns as in a {@link Picker}, also by the Up and Down keys. Tab, Left and Right lead from column to
 * column.
 */
public class TimePicker extends StackLayout {
    /** AM and PM stand before the time, as by default. */
    public static final int START = 0;
    /** AM and PM stand behind the time. */
    public static final int END = 1;
    /** AM and PM stand on the left, whatever the layout direction. */
    public static final int LEFT = 2;
    /** AM and PM stand on the right, whatever the layout direction. */
    public static final int RIGHT = 3;

    /** See {@link #setTimeChangedListener}. */
    public interface TimeChangedListener {
        /**
         * Called after each change, by the user or by a call. One change may be reported several times, for
         * example for each part of `setTime`.
         */
        void onTimeChanged(TimePicker picker, int hour, int minute, int second);
    }

    /** See {@link #ON_PLAY_SOUND_LISTENER}. */
    public interface OnPlaySoundListener {
        /** Called for each step that a column turns. */
        void onPlaySound(TimePicker picker);
    }

    /** The listener of all pickers of this class on which `subscribePlaySound` was called. It can play a sound. */
    public static OnPlaySoundListener ON_PLAY_SOUND_LISTENER;

    public TimeChangedListener mTimeChangedListener;  // read by the engine at every call

    // Kept alive here: the engine holds only their addresses.
    private Element selectedBackground;
    private Element operatedBackground;
    private Element topLine;
    private Element bottomLine;

    /** Creates a picker that shows the present time. */
    public TimePicker() {
        super(self -> ((TimePicker) self).nativeGetTimePickerHandle());
    }

    @Override
    protected void takeStyle(Style style) {
        super.takeStyle(style);
        style.takeElement("top_line_element", top -> setDisplayedLinesElements(top, bottomLine));
        style.takeElement("bottom_line_element", bottom -> setDisplayedLinesElements(topLine, bottom));
    }

    /**
     * Returns the text of a row, by default with at least two digits. Null stands for the digits of
     * the value.
     */
    protected String formatNumber(int value) {
        return value < 10 ? "0" + value : null;
    }

    /** Sets the time. `hour` is from 0 to 23, also with AM and PM. A value that is no time is ignored. */
    public void setTime(int hour, int minute, int second) {
        nativeSetTimePickerHour(handle, hour);
        nativeSetTimePickerMinute(handle, minute);
        nativeSetTimePickerSecond(handle, second);
    }

    /**
     * Returns the chosen hour, from 0 to 23. While the column still turns to an hour, returns that one, as {@link
     * Picker#getValue} does.
     */
    public int getHour() {
        nativeCommitTargetValues(handle);
        return nativeGetTimePickerHour(handle);
    }

    /** {@return the chosen minute} */
    public int getMinute() {
        nativeCommitTargetValues(handle);
        return nativeGetTimePickerMinute(handle);
    }

    /** {@return the chosen second} */
    public int getSecond() {
        nativeCommitTargetValues(handle);
        return nativeGetTimePickerSecond(handle);
    }

    /** Sets whether the hours go from 0 to 23, as by default, or there is a column for AM and PM. */
    public void set24Hour(boolean on) {
        nativeSetTimePicker24Hour(handle, on);
    }

    /** Sets where AM and PM stand: START, END, LEFT or RIGHT. */
    public void setAmPmOrder(int order) {
        nativeSetTimePickerAmPmOrder(handle, order);
    }

    /** Sets whether there is a column for the seconds. By default there is. */
    public void showSecond(boolean shown) {
        nativeTimePickerShowSecond(handle, shown);
    }

    /** Sets a listener that is called when the time changes, by the user or by a call. Null removes the listener. */
    public void setTimeChangedListener(TimeChangedListener listener) {
        mTimeChangedListener = listener;
        nativeSetTimePickerOnTimeChangedCallback(handle, listener);
    }

    /**
     * Sets the height of the letters in pixels, of the other rows and of the chosen ones. By
     * default both are 25.
     */
    public void setTextSizes(int normal, int selected) {
        nativeSetTimePickerNormalTextSize(handle, normal);
        nativeSetTimePickerSelectedTextSize(handle, selected);
    }

    /**
     * Sets the colours of the texts: `selected` for the chosen rows, `operated` for the chosen row
     * in the column that was used last, and `normal` for all other rows.
     */
    public void setTextColors(int normal, int selected, int operated) {
        nativeSetTimePickerNormalTextColor(handle, normal);
        nativeSetTimePickerSelectedTextColor(handle, selected);
        nativeSetTimePickerOperatedTextColor(handle, operated);
    }

    /** Sets how many rows are shown, by default 5. */
    public void setSelectorItemNum(int count) {
        nativeSetTimePickerSelectorItemNum(handle, count);
    }

    /**
     * Sets whether the columns wrap around: the first value follows the last. By default they do not. A
     * column with fewer values than rows never does.
     */
    public void setWheelModeEnabled(boolean enabled) {
        nativeSetWheelModeEnabled(handle, enabled);
    }

    /**
     * Sets what is drawn behind the chosen rows, and behind the one in the column that was used last. Null
     * removes one.
     */
    public void setTextBackgrounds(Element selected, Element operated) {
        selectedBackground = copyIfStatesAreShared(selected);
        operatedBackground = copyIfStatesAreShared(operated);
        nativeSetSelectedTextBackground(handle, handleOf(selectedBackground));
        nativeSetOperatedTextBackground(handle, handleOf(operatedBackground));
    }

    /** Sets the lines above and below the chosen rows. Their bounds set how thick they are. Null removes a line. */
    public void setDisplayedLinesElements(Element top, Element bottom) {
        nativeSetTimePickerDisplayedLinesElements(handle, handleOf(top), handleOf(bottom));
        topLine = top;
        bottomLine = bottom;
    }

    /** Gives the focus to one of the columns. Returns false if none can have it. */
    @Override
    public boolean requestFocus() {
        return requestColumnFocus();
    }

    /** Has the picker call ON_PLAY_SOUND_LISTENER. */
    public void subscribePlaySound() {
        nativeSetOnPlaySoundCallback(handle);
    }

    /** Creates the native picker, which calls this object. */
    public native long nativeGetTimePickerHandle();

    /**
     * If a column is still turning to a value, makes it the present value, so that the getter returns it. Leaves a
     * column alone that a finger has flung: its end is not known yet.
     */
    public native void nativeCommitTargetValues(long handle);
    public native void nativeSetTimePickerHour(long handle, int hour);
    public native int nativeGetTimePickerHour(long handle);
    public native void nativeSetTimePickerMinute(long handle, int minute);
    public native int nativeGetTimePickerMinute(long handle);
    public native void nativeSetTimePickerSecond(long handle, int second);
    public native int nativeGetTimePickerSecond(long handle);
    public native void nativeSetTimePicker24Hour(long handle, boolean on);
    public native boolean nativeIsTimePicker24Hour(long handle);
    public native void nativeSetTimePickerAmPmOrder(long handle, int order);
    public native int nativeGetTimePickerAmPmOrder(long handle);
    public native void nativeSetTimePickerAmPmStrings(long handle, String am, String pm);
    public native void nativeSetTimePickerAmString(long handle, String am);
    public native void nativeSetTimePickerPmString(long handle, String pm);
    public native String[] nativeGetTimePickerAmPmStrings(long handle);

    public native void nativeSetTimePickerNormalTextSize(long handle, int size);
    public native int nativeGetTimePickerNormalTextSize(long handle);
    public native void nativeSetTimePickerSelectedTextSize(long handle, int size);
    public native int nativeGetTimePickerSelectedTextSize(long handle);
    public native void nativeSetTimePickerNormalTextColor(long handle, int color);
    public native int nativeGetTimePickerNormalTextColor(long handle);
    public native void nativeSetTimePickerSelectedTextColor(long handle, int color);
    public native int nativeGetTimePickerSelectedTextColor(long handle);
    public native void nativeSetTimePickerOperatedTextColor(long handle, int color);
    public native int nativeGetTimePickerOperatedTextColor(long handle);
    /** Sets the colour into which the rows fade at the top and the bottom. */
    public native void nativeSetTimePickerShaderColor(long handle, int color);
    public native int nativeGetTimePickerShaderColor(long handle);
    public native void nativeSetTimePickerNormalTextFont(long handle, long font);
    public native void nativeSetTimePickerSelectedTextFont(long handle, long font);
    public native void nativeSetSelectedTextBackground(long handle, long element);
    public native void nativeSetOperatedTextBackground(long handle, long element);
    /** Sets the margin of the chosen row, as a multiple of the other rows' margin. */
    public native void nativeSetTimePickerSelectedNormalTextMarginRatio(long handle, float ratio);
    public native float nativeGetTimePickerSelectedNormalTextMarginRatio(long handle);
    public native void nativeSetTimePickerSelectorItemNum(long handle, int count);
    public native int nativeGetTimePickerSelectorItemNum(long handle);
    public native void nativeSetTimePickerDisplayedLinesElements(long handle, long top, long bottom);
    public native boolean nativeSetWheelModeEnabled(long handle, boolean enabled);
    public native boolean nativeIsWheelModeEnabled(long handle);

    // `Enable` sets whether the user can turn a column, and `Show` whether there is that column.
    public native void nativeTimePickerEnableHour(long handle, boolean enabled);
    public native boolean nativeIsTimePickerHourEnabled(long handle);
    public native void nativeTimePickerShowHour(long handle, boolean shown);
    public native boolean nativeIsTimePickerHourShown(long handle);
    public native void nativeTimePickerEnableMinute(long handle, boolean enabled);
    public native boolean nativeIsTimePickerMinuteEnabled(long handle);
    public native void nativeTimePickerShowMinute(long handle, boolean shown);
    public native boolean nativeIsTimePickerMinuteShown(long handle);
    public native void nativeTimePickerEnableSecond(long handle, boolean enabled);
    public native boolean nativeIsTimePickerSecondEnabled(long handle);
    public native void nativeTimePickerShowSecond(long handle, boolean shown);
    public native boolean nativeIsTimePickerSecondShown(long handle);

    /** `range` has hour, minute and second of the first time that can be chosen, then those of the last. */
    public native void nativeSetTimePickerRange(long handle, int[] range);
    /** Writes the range to `range`, in the same order. */
    public native void nativeGetTimePickerRange(long handle, int[] range);
    public native void nativeSetTimePickerOnTimeChangedCallback(
            long handle, TimeChangedListener listener);
    public native void nativeSetOnPlaySoundCallback(long handle);
}
