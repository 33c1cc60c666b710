package kivo.qor.components;

import java.time.LocalTime;
import kivo.qor.components.element.Element;
import kivo.qor.styles.Style;
import kivo.qor.text.Font;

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

    /** The listener of all pickers of this class on which `subscribePlaySound` was called. It can play a sound. */
    public static OnPlaySoundListener ON_PLAY_SOUND_LISTENER;

    TimeChangedListener mTimeChangedListener;  // read by the engine at every call

    // Kept alive here: the engine holds only their addresses.
    private Element selectedBackground;
    private Element operatedBackground;
    private Element topLine;
    private Element bottomLine;

    // The fonts of `setTextFont`, for rows that are added later.
    private Font normalFont;
    private Font selectedFont;

    /** Creates a picker that shows the present time. */
    public TimePicker() {
        super(self -> ((TimePicker) self).nativeGetTimePickerHandle());
    }

    @Override
    protected void takeStyle(Style style) {
        super.takeStyle(style);
        style.takeInt("selector_item_num", this::setSelectorItemNum);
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

    /** Sets the first and the last time that can be chosen. It is ignored if `last` is before `first`. */
    public void setRange(LocalTime first, LocalTime last) {
        int[] range = {first.getHour(), first.getMinute(), first.getSecond(),
                last.getHour(), last.getMinute(), last.getSecond()};
        nativeSetTimePickerRange(handle, range);
    }

    /** {@return the first time that can be chosen} */
    public LocalTime getMinTime() {
        int[] range = getRange();
        return LocalTime.of(range[0], range[1], range[2]);
    }

    /** {@return the last time that can be chosen} */
    public LocalTime getMaxTime() {
        int[] range = getRange();
        return LocalTime.of(range[3], range[4], range[5]);
    }

    /** Returns hour, minute and second of the first time that can be chosen, and then of the last. */
    private int[] getRange() {
        int[] range = new int[6];
        nativeGetTimePickerRange(handle, range);
        return range;
    }

    /** Sets whether the hours go from 0 to 23, as by default, or there is a column for AM and PM. */
    public void set24Hour(boolean on) {
        nativeSetTimePicker24Hour(handle, on);
    }

    /** {@return whether the hours go from 0 to 23} */
    public boolean is24Hour() {
        return nativeIsTimePicker24Hour(handle);
    }

    /** Sets the texts for AM and PM. */
    public void setAmPmStrings(String am, String pm) {
        nativeSetTimePickerAmPmStrings(handle, am, pm);
    }

    /** {@return the text for AM} */
    public String getAmString() {
        return nativeGetTimePickerAmPmStrings(handle)[0];
    }

    /** {@return the text for PM} */
    public String getPmString() {
        return nativeGetTimePickerAmPmStrings(handle)[1];
    }

    /** Sets where AM and PM stand: START, END, LEFT or RIGHT. */
    public void setAmPmOrder(int order) {
        nativeSetTimePickerAmPmOrder(handle, order);
    }

    /** {@return where AM and PM stand} */
    public int getAmPmOrder() {
        return nativeGetTimePickerAmPmOrder(handle);
    }

    /** Sets whether there is a column for the hours. By default there is. */
    public void showHour(boolean shown) {
        nativeTimePickerShowHour(handle, shown);
    }

    /** {@return whether there is a column for the hours; false until the first layout} */
    public boolean isHourShown() {
        return nativeIsTimePickerHourShown(handle);
    }

    /** Sets whether there is a column for the minutes. By default there is. */
    public void showMinute(boolean shown) {
        nativeTimePickerShowMinute(handle, shown);
    }

    /** {@return whether there is a column for the minutes; false until the first layout} */
    public boolean isMinuteShown() {
        return nativeIsTimePickerMinuteShown(handle);
    }

    /** Sets whether there is a column for the seconds. By default there is. */
    public void showSecond(boolean shown) {
        nativeTimePickerShowSecond(handle, shown);
    }

    /** {@return whether there is a column for the seconds; false until the first layout} */
    public boolean isSecondShown() {
        return nativeIsTimePickerSecondShown(handle);
    }

    /**
     * Sets whether the hours are fixed: the user cannot turn their column. By default they are not. With a column for AM
     * and PM, that one still changes the hour.
     */
    public void setHourFixed(boolean fixed) {
        nativeTimePickerEnableHour(handle, !fixed);
    }

    /** {@return whether the user cannot turn the column of the hours} */
    public boolean isHourFixed() {
        return !nativeIsTimePickerHourEnabled(handle);
    }

    /** Sets whether the minutes are fixed, as `setHourFixed` does for the hours. */
    public void setMinuteFixed(boolean fixed) {
        nativeTimePickerEnableMinute(handle, !fixed);
    }

    /** {@return whether the user cannot turn the column of the minutes} */
    public boolean isMinuteFixed() {
        return !nativeIsTimePickerMinuteEnabled(handle);
    }

    /** Sets whether the seconds are fixed, as `setHourFixed` does for the hours. */
    public void setSecondFixed(boolean fixed) {
        nativeTimePickerEnableSecond(handle, !fixed);
    }

    /** {@return whether the user cannot turn the column of the seconds} */
    public boolean isSecondFixed() {
        return !nativeIsTimePickerSecondEnabled(handle);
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

    /** {@return the height of the letters in the rows that are not chosen, in pixels} */
    public int getNormalTextSize() {
        return nativeGetTimePickerNormalTextSize(handle);
    }

    /** {@return the height of the letters in the chosen rows, in pixels} */
    public int getSelectedTextSize() {
        return nativeGetTimePickerSelectedTextSize(handle);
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

    /** {@return the colour of the rows that are not chosen} */
    public int getNormalTextColor() {
        return nativeGetTimePickerNormalTextColor(handle);
    }

    /** {@return the colour of the chosen rows} */
    public int getSelectedTextColor() {
        return nativeGetTimePickerSelectedTextColor(handle);
    }

    /** {@return the colour of the chosen row in the column that was used last} */
    public int getOperatedTextColor() {
        return nativeGetTimePickerOperatedTextColor(handle);
    }

    /** Sets the font of the other rows and of the chosen ones. Null leaves a font as it is. */
    public void setTextFont(Font normal, Font selected) {
        normalFont = normal != null ? normal : normalFont;
        selectedFont = selected != null ? selected : selectedFont;
        nativeSetTimePickerNormalTextFont(handle, handleOf(normal));
        nativeSetTimePickerSelectedTextFont(handle, handleOf(selected));
    }

    /** Sets the colour into which the rows fade at the top and the bottom. By default they do not fade. */
    public void setShaderColor(int color) {
        nativeSetTimePickerShaderColor(handle, color);
    }

    /** {@return the colour into which the rows fade} */
    public int getShaderColor() {
        return nativeGetTimePickerShaderColor(handle);
    }

    /**
     * Sets the space above and below the chosen rows, as a multiple of the space around the other rows. By default it
     * is 1.
     */
    public void setSelectedNormalTextMarginRatio(float ratio) {
        nativeSetTimePickerSelectedNormalTextMarginRatio(handle, ratio);
    }

    /** {@return what `setSelectedNormalTextMarginRatio` sets} */
    public float getSelectedNormalTextMarginRatio() {
        return nativeGetTimePickerSelectedNormalTextMarginRatio(handle);
    }

    /** Sets how many rows are shown, by default 5. */
    public void setSelectorItemNum(int count) {
        nativeSetTimePickerSelectorItemNum(handle, count);
        setTextFont(normalFont, selectedFont);  // new rows do not have these fonts yet
    }

    /** {@return how many rows are shown} */
    public int getSelectorItemNum() {
        return nativeGetTimePickerSelectorItemNum(handle);
    }

    /**
     * Sets whether the columns wrap around: the first value follows the last. By default they do not. A
     * column with fewer values than rows never does.
     */
    public void setWheelModeEnabled(boolean enabled) {
        nativeSetWheelModeEnabled(handle, enabled);
    }

    /** {@return what `setWheelModeEnabled` sets} */
    public boolean isWheelModeEnabled() {
        return nativeIsWheelModeEnabled(handle);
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

    /**
     * Sets the lines above and below the chosen rows. Their bounds set how thick and how long they are. Null removes a
     * line.
     */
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

    // Natives. ------------------------------------------------------------------------------------

    native long nativeGetTimePickerHandle();
    native void nativeCommitTargetValues(long handle);
    native void nativeSetTimePickerHour(long handle, int hour);
    native int nativeGetTimePickerHour(long handle);
    native void nativeSetTimePickerMinute(long handle, int minute);
    native int nativeGetTimePickerMinute(long handle);
    native void nativeSetTimePickerSecond(long handle, int second);
    native int nativeGetTimePickerSecond(long handle);
    native void nativeSetTimePicker24Hour(long handle, boolean on);
    native boolean nativeIsTimePicker24Hour(long handle);
    native void nativeSetTimePickerAmPmOrder(long handle, int order);
    native int nativeGetTimePickerAmPmOrder(long handle);
    native void nativeSetTimePickerAmPmStrings(long handle, String am, String pm);
    native void nativeSetTimePickerAmString(long handle, String am);
    native void nativeSetTimePickerPmString(long handle, String pm);
    native String[] nativeGetTimePickerAmPmStrings(long handle);
    native void nativeSetTimePickerNormalTextSize(long handle, int size);
    native int nativeGetTimePickerNormalTextSize(long handle);
    native void nativeSetTimePickerSelectedTextSize(long handle, int size);
    native int nativeGetTimePickerSelectedTextSize(long handle);
    native void nativeSetTimePickerNormalTextColor(long handle, int color);
    native int nativeGetTimePickerNormalTextColor(long handle);
    native void nativeSetTimePickerSelectedTextColor(long handle, int color);
    native int nativeGetTimePickerSelectedTextColor(long handle);
    native void nativeSetTimePickerOperatedTextColor(long handle, int color);
    native int nativeGetTimePickerOperatedTextColor(long handle);
    native void nativeSetTimePickerShaderColor(long handle, int color);
    native int nativeGetTimePickerShaderColor(long handle);
    native void nativeSetTimePickerNormalTextFont(long handle, long font);
    native void nativeSetTimePickerSelectedTextFont(long handle, long font);
    native void nativeSetSelectedTextBackground(long handle, long element);
    native void nativeSetOperatedTextBackground(long handle, long element);
    native void nativeSetTimePickerSelectedNormalTextMarginRatio(long handle, float ratio);
    native float nativeGetTimePickerSelectedNormalTextMarginRatio(long handle);
    native void nativeSetTimePickerSelectorItemNum(long handle, int count);
    native int nativeGetTimePickerSelectorItemNum(long handle);
    native void nativeSetTimePickerDisplayedLinesElements(long handle, long top, long bottom);
    native boolean nativeSetWheelModeEnabled(long handle, boolean enabled);
    native boolean nativeIsWheelModeEnabled(long handle);
    native void nativeTimePickerEnableHour(long handle, boolean enabled);
    native boolean nativeIsTimePickerHourEnabled(long handle);
    native void nativeTimePickerShowHour(long handle, boolean shown);
    native boolean nativeIsTimePickerHourShown(long handle);
    native void nativeTimePickerEnableMinute(long handle, boolean enabled);
    native boolean nativeIsTimePickerMinuteEnabled(long handle);
    native void nativeTimePickerShowMinute(long handle, boolean shown);
    native boolean nativeIsTimePickerMinuteShown(long handle);
    native void nativeTimePickerEnableSecond(long handle, boolean enabled);
    native boolean nativeIsTimePickerSecondEnabled(long handle);
    native void nativeTimePickerShowSecond(long handle, boolean shown);
    native boolean nativeIsTimePickerSecondShown(long handle);
    native void nativeSetTimePickerRange(long handle, int[] range);
    native void nativeGetTimePickerRange(long handle, int[] range);
    native void nativeSetTimePickerOnTimeChangedCallback(long handle, TimeChangedListener listener);
    native void nativeSetOnPlaySoundCallback(long handle);
}
