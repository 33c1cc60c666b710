package kivo.qor.components;

import java.time.Instant;
import java.time.LocalDate;
import java.time.Month;
import java.time.ZoneId;
import java.time.format.TextStyle;
import java.util.Locale;
import kivo.qor.components.element.Element;
import kivo.qor.styles.Style;
import kivo.qor.text.Font;

/**
 * Lets the user choose a date. At first it shows today. Months count from 1. The limits are 5 November 2007
 * and 31 December 2037 until you set others. A date beyond a limit becomes that limit. But in the year of the limit,
 * only the month changes if that is enough: if 10 June is the first day, 15 February becomes 15 June. The picker has a
 * column for each part, which turns as in a {@link Picker}, also by the Up and Down keys. Tab, Left and Right lead from
 * column to column.
 *
 * <p>The months have their short English names. To show those of the language of the machine, call
 * `setRowFormatters(null, null)`.
 */
public class DatePicker extends StackLayout {
    /** Day, month, year. */
    public static final int DMY = 0;
    /** Month, day, year. */
    public static final int MDY = 1;
    /** Year, month, day, as by default. */
    public static final int YMD = 2;
    /** Year, day, month. */
    public static final int YDM = 3;
    /** Day and month. */
    public static final int DM = 4;
    /** Month and day. */
    public static final int MD = 5;
    /** Year and month. */
    public static final int YM = 6;
    /** Month and year. */
    public static final int MY = 7;
    /** Only the year. */
    public static final int Y = 8;
    /** Only the month. */
    public static final int M = 9;
    /** Only the day. */
    public static final int D = 10;

    /** The listener of all pickers of this class on which `subscribePlaySound` was called. It can play a sound. */
    public static OnPlaySoundListener ON_PLAY_SOUND_LISTENER;

    ValueChangedListener mValueChangedListener;  // read by the engine at every call

    private Picker.Formatter monthFormatter;
    private Picker.Formatter numberFormatter;
    // Kept alive here: the engine holds only their addresses.
    private Element[] backgrounds;
    private Element[] lines;

    // The fonts of `setTextFont`, for rows that are added later.
    private Font normalFont;
    private Font selectedFont;

    /** Creates a picker that shows today. */
    public DatePicker() {
        super(self -> ((DatePicker) self).nativeGetDatePickerHandle());
    }

    @Override
    protected void takeStyle(Style style) {
        super.takeStyle(style);
        style.takeInt("selector_item_num", this::setSelectorItemNum);
    }

    /** Gives the focus to one of the columns. Returns false if none can have it. */
    @Override
    public boolean requestFocus() {
        return requestColumnFocus();
    }

    /**
     * Sets what makes the texts of the rows: `months` gets a month from 1 to 12, `numbers` a year or a day.
     * Null for `months` shows the short names in the language of the machine, and null for `numbers` the
     * digits.
     */
    public void setRowFormatters(Picker.Formatter months, Picker.Formatter numbers) {
        monthFormatter = months;
        numberFormatter = numbers;
        subscribeFormatters();
    }

    /** Lets `formatMonth` and `formatNumber` write the rows. `setRowFormatters` calls it. */
    public void subscribeFormatters() {
        nativeSubscribeFormatters(handle);
    }

    /** Returns the text of a year or a day. Null stands for the digits. */
    protected String formatNumber(int value) {
        return numberFormatter != null ? numberFormatter.format(value) : null;
    }

    /** Returns the text of a month, from 1 to 12. Null stands for the digits. */
    protected String formatMonth(int month) {
        return monthFormatter != null
                ? monthFormatter.format(month)
                : Month.of(month).getDisplayName(TextStyle.SHORT, Locale.getDefault());
    }

    /** Sets the first day that can be chosen. */
    public void setMinDate(int year, int month, int day) {
        nativeSetDatePickerMinDate(handle, secondsOf(year, month, day));
    }

    /** Sets the last day that can be chosen. */
    public void setMaxDate(int year, int month, int day) {
        nativeSetDatePickerMaxDate(handle, secondsOf(year, month, day));
    }

    /** {@return the first day that can be chosen} */
    public LocalDate getMinDate() {
        return dateOf(nativeGetDatePickerMinDate(handle));
    }

    /** {@return the last day that can be chosen} */
    public LocalDate getMaxDate() {
        return dateOf(nativeGetDatePickerMaxDate(handle));
    }

    /**
     * Returns noon of this day, in seconds since 1970. Midnight may not exist: in some time zones,
     * summer time begins then.
     */
    private static long secondsOf(int year, int month, int day) {
        return LocalDate.of(year, month, day).atTime(12, 0).atZone(ZoneId.systemDefault()).toEpochSecond();
    }

    private static LocalDate dateOf(long seconds) {
        return LocalDate.ofInstant(Instant.ofEpochSecond(seconds), ZoneId.systemDefault());
    }

    /** Sets the date. A day that does not exist becomes the last one of its month. */
    public void updateDate(int year, int month, int day) {
        nativeDatePickerUpdateDate(handle, year, month, day);
    }

    /**
     * Returns the chosen year. After a tap or a key this is already the new one, while the column still turns to
     * it, as for {@link Picker#getValue}.
     */
    public int getYear() {
        nativeCommitTargetValues(handle);
        return nativeGetDatePickerYear(handle);
    }

    /** {@return the chosen month, from 1 to 12} */
    public int getMonth() {
        nativeCommitTargetValues(handle);
        return nativeGetDatePickerMonth(handle);
    }

    /** {@return the chosen day of the month, from 1 on} */
    public int getDayOfMonth() {
        nativeCommitTargetValues(handle);
        return nativeGetDatePickerDayOfMonth(handle);
    }

    /** Chooses which parts are shown, and in which order: DMY is day, month, year. By default YMD. */
    public void setDateOrder(int order) {
        nativeSetDatePickerDateOrder(handle, order);
    }

    /** {@return which parts are shown, and in which order} */
    public int getDateOrder() {
        return nativeGetDatePickerDateOrder(handle);
    }

    /**
     * Sets whether the year is fixed: the user cannot turn its column. By default it is not. Ignored if the date order
     * has no year. A fixed part still changes if the limits leave no other date.
     */
    public void setYearFixed(boolean fixed) {
        nativeSetDatePickerYearFixed(handle, fixed);
    }

    /** {@return whether the user cannot turn the column of the year} */
    public boolean isYearFixed() {
        return nativeGetDatePickerYearFixed(handle);
    }

    /** Sets whether the month is fixed, as `setYearFixed` does for the year. */
    public void setMonthFixed(boolean fixed) {
        nativeSetDatePickerMonthFixed(handle, fixed);
    }

    /** {@return whether the user cannot turn the column of the month} */
    public boolean isMonthFixed() {
        return nativeGetDatePickerMonthFixed(handle);
    }

    /** Sets whether the day is fixed, as `setYearFixed` does for the year. */
    public void setDayFixed(boolean fixed) {
        nativeSetDatePickerDayFixed(handle, fixed);
    }

    /** {@return whether the user cannot turn the column of the day} */
    public boolean isDayFixed() {
        return nativeGetDatePickerDayFixed(handle);
    }

    /** Sets a listener that is called when the date changes, by the user or by a call. Null removes the listener. */
    public void setValueChangedListener(ValueChangedListener listener) {
        mValueChangedListener = listener;
        nativeSetDatePickerDateChangedListener(handle, listener);
    }

    /**
     * Sets the height of the letters in pixels: `selected` for the chosen rows, `normal` for the others. By
     * default both are 25.
     */
    public void setTextSizes(int normal, int selected) {
        nativeSetDatePickerNormalTextSize(handle, normal);
        nativeSetDatePickerSelectedTextSize(handle, selected);
    }

    /** {@return the height of the letters in the rows that are not chosen, in pixels} */
    public int getNormalTextSize() {
        return nativeGetDatePickerNormalTextSize(handle);
    }

    /** {@return the height of the letters in the chosen rows, in pixels} */
    public int getSelectedTextSize() {
        return nativeGetDatePickerSelectedTextSize(handle);
    }

    /**
     * Sets the colours of the texts: `selected` for the chosen rows, `operated` for the chosen row
     * in the column that was used last, and `normal` for all other rows.
     */
    public void setTextColors(int normal, int selected, int operated) {
        nativeSetDatePickerNormalTextColor(handle, normal);
        nativeSetDatePickerSelectedTextColor(handle, selected);
        nativeSetDatePickerOperatedTextColor(handle, operated);
    }

    /** {@return the colour of the rows that are not chosen} */
    public int getNormalTextColor() {
        return nativeGetDatePickerNormalTextColor(handle);
    }

    /** {@return the colour of the chosen rows} */
    public int getSelectedTextColor() {
        return nativeGetDatePickerSelectedTextColor(handle);
    }

    /** {@return the colour of the chosen row in the column that was used last} */
    public int getOperatedTextColor() {
        return nativeGetDatePickerOperatedTextColor(handle);
    }

    /** Sets the font of the other rows and of the chosen ones. Null leaves a font as it is. */
    public void setTextFont(Font normal, Font selected) {
        normalFont = normal != null ? normal : normalFont;
        selectedFont = selected != null ? selected : selectedFont;
        nativeSetDatePickerNormalTextFont(handle, handleOf(normal));
        nativeSetDatePickerSelectedTextFont(handle, handleOf(selected));
    }

    /** Sets the colour into which the rows fade at the top and the bottom. By default they do not fade. */
    public void setShaderColor(int color) {
        nativeSetDatePickerShaderColor(handle, color);
    }

    /** {@return the colour into which the rows fade} */
    public int getShaderColor() {
        return nativeGetDatePickerShaderColor(handle);
    }

    /**
     * Sets the space above and below the chosen rows, as a multiple of the space around the other rows. By default it
     * is 1.
     */
    public void setSelectedNormalTextMarginRatio(float ratio) {
        nativeSetDatePickerSelectedNormalTextMarginRatio(handle, ratio);
    }

    /** {@return what `setSelectedNormalTextMarginRatio` sets} */
    public float getSelectedNormalTextMarginRatio() {
        return nativeGetDatePickerSelectedNormalTextMarginRatio(handle);
    }

    /** Sets how many rows are shown, by default 5. */
    public void setSelectorItemNum(int count) {
        nativeSetDatePickerSelectorItemNum(handle, count);
        setTextFont(normalFont, selectedFont);  // new rows do not have these fonts yet
    }

    /** {@return how many rows are shown} */
    public int getSelectorItemNum() {
        return nativeGetDatePickerSelectorItemNum(handle);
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
        backgrounds = new Element[] {copyIfStatesAreShared(selected), copyIfStatesAreShared(operated)};
        nativeSetSelectedTextBackground(handle, handleOf(backgrounds[0]));
        nativeSetOperatedTextBackground(handle, handleOf(backgrounds[1]));
    }

    /**
     * Sets the lines above and below the chosen rows. Their bounds set how thick and how long they are. Null removes a
     * line.
     */
    public void setDisplayedLinesElements(Element top, Element bottom) {
        nativeSetDatePickerDisplayedLinesElements(handle, handleOf(top), handleOf(bottom));
        lines = new Element[] {top, bottom};
    }

    /** Has the picker call ON_PLAY_SOUND_LISTENER. */
    public void subscribePlaySound() {
        nativeSetOnPlaySoundCallback(handle);
    }

    /** See {@link #setValueChangedListener}. */
    public interface ValueChangedListener {
        /**
         * Called after each change, by the user or by a call. One change may be reported several times, for
         * example when the day follows a shorter month.
         */
        void onValueChanged(DatePicker picker, int year, int month, int day);
    }

    /** See {@link #ON_PLAY_SOUND_LISTENER}. */
    public interface OnPlaySoundListener {
        /** Called for each step that a column turns. */
        void onPlaySound(DatePicker picker);
    }

    // Natives. ------------------------------------------------------------------------------------

    native long nativeGetDatePickerHandle();
    native void nativeCommitTargetValues(long handle);
    native int nativeGetDatePickerYear(long handle);
    native int nativeGetDatePickerMonth(long handle);
    native int nativeGetDatePickerDayOfMonth(long handle);
    native void nativeDatePickerUpdateDate(long handle, int year, int month, int day);
    native void nativeSetDatePickerMinDate(long handle, long seconds);
    native long nativeGetDatePickerMinDate(long handle);
    native void nativeSetDatePickerMaxDate(long handle, long seconds);
    native long nativeGetDatePickerMaxDate(long handle);
    native void nativeSetDatePickerDateOrder(long handle, int order);
    native int nativeGetDatePickerDateOrder(long handle);
    native void nativeSetDatePickerTextSize(long handle, int size);
    native int nativeGetDatePickerTextSize(long handle);
    native void nativeSetDatePickerNormalTextSize(long handle, int size);
    native int nativeGetDatePickerNormalTextSize(long handle);
    native void nativeSetDatePickerSelectedTextSize(long handle, int size);
    native int nativeGetDatePickerSelectedTextSize(long handle);
    native void nativeSetDatePickerNormalTextColor(long handle, int color);
    native int nativeGetDatePickerNormalTextColor(long handle);
    native void nativeSetDatePickerSelectedTextColor(long handle, int color);
    native int nativeGetDatePickerSelectedTextColor(long handle);
    native void nativeSetDatePickerOperatedTextColor(long handle, int color);
    native int nativeGetDatePickerOperatedTextColor(long handle);
    native void nativeSetDatePickerShaderColor(long handle, int color);
    native int nativeGetDatePickerShaderColor(long handle);
    native void nativeSetDatePickerNormalTextFont(long handle, long font);
    native void nativeSetDatePickerSelectedTextFont(long handle, long font);
    native void nativeSetSelectedTextBackground(long handle, long element);
    native void nativeSetOperatedTextBackground(long handle, long element);
    native void nativeSetDatePickerSelectedNormalTextMarginRatio(long handle, float ratio);
    native float nativeGetDatePickerSelectedNormalTextMarginRatio(long handle);
    native void nativeSetDatePickerSelectorItemNum(long handle, int count);
    native int nativeGetDatePickerSelectorItemNum(long handle);
    native void nativeSetDatePickerDisplayedLinesElements(long handle, long top, long bottom);
    native boolean nativeSetWheelModeEnabled(long handle, boolean enabled);
    native boolean nativeIsWheelModeEnabled(long handle);
    native void nativeSetDatePickerYearFixed(long handle, boolean fixed);
    native boolean nativeGetDatePickerYearFixed(long handle);
    native void nativeSetDatePickerMonthFixed(long handle, boolean fixed);
    native boolean nativeGetDatePickerMonthFixed(long handle);
    native void nativeSetDatePickerDayFixed(long handle, boolean fixed);
    native boolean nativeGetDatePickerDayFixed(long handle);
    native void nativeSubscribeFormatters(long handle);
    native void nativeSetDatePickerDateChangedListener(long handle, ValueChangedListener listener);
    native void nativeSetOnPlaySoundCallback(long handle);
}
