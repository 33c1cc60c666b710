package kivo.qor.components;

import java.time.LocalDate;
import java.time.Month;
import java.time.ZoneId;
import java.time.format.TextStyle;
import java.util.Locale;
import kivo.qor.components.element.Element;

/**
 * Wheels for year, month and day, each of which turns as a Picker. Months count from 1. Until it is given
 * other limits, it goes from 5 November 2007 to the end of 2037. A date beyond a limit becomes that day.
 * Months have English names until `setRowFormatters` brings others.
 */
public class DatePicker extends StackLayout {
    // The wheels that show, in their order.
    public static final int DMY = 0;
    public static final int MDY = 1;
    public static final int YMD = 2;
    public static final int YDM = 3;
    public static final int DM = 4;
    public static final int MD = 5;
    public static final int YM = 6;
    public static final int MY = 7;
    public static final int Y = 8;
    public static final int M = 9;
    public static final int D = 10;

    public interface ValueChangedListener {
        void onValueChanged(DatePicker picker, int year, int month, int day);
    }

    public interface OnPlaySoundListener {
        void onPlaySound(DatePicker picker);
    }

    /** Hears each step of every picker that has called `nativeSetOnPlaySoundCallback`. */
    public static OnPlaySoundListener ON_PLAY_SOUND_LISTENER;

    public ValueChangedListener mValueChangedListener;

    private Picker.Formatter monthFormatter;
    private Picker.Formatter numberFormatter;
    // Kept alive here: the engine holds only their addresses.
    private Element[] backgrounds;
    private Element[] lines;

    public DatePicker() {
        super(self -> ((DatePicker) self).nativeGetDatePickerHandle());
    }

    /** Gives the focus to one of its wheels. */
    @Override
    public boolean requestFocus() {
        return requestWheelFocus();
    }

    /**
     * Sets what the rows say: `months` gets a month from 1 to 12, `numbers` a year or a day. Null for `months`
     * shows their names in the locale, and null for `numbers` the digits.
     */
    public void setRowFormatters(Picker.Formatter months, Picker.Formatter numbers) {
        monthFormatter = months;
        numberFormatter = numbers;
        subscribeFormatters();
    }

    /** Lets `formatMonth` and `formatNumber` write the rows. */
    public void subscribeFormatters() {
        nativeSubscribeFormatters(handle);
    }

    /** Returns the text of a year or a day; null for its digits. */
    protected String formatNumber(int value) {
        return numberFormatter != null ? numberFormatter.format(value) : null;
    }

    /** Returns the text of a month, from 1 to 12; null for its digits. */
    protected String formatMonth(int month) {
        return monthFormatter != null
                ? monthFormatter.format(month)
                : Month.of(month).getDisplayName(TextStyle.SHORT, Locale.getDefault());
    }

    /** The first day that can be chosen. */
    public void setMinDate(int year, int month, int day) {
        nativeSetDatePickerMinDate(handle, secondsOf(year, month, day));
    }

    /** The last day that can be chosen. */
    public void setMaxDate(int year, int month, int day) {
        nativeSetDatePickerMaxDate(handle, secondsOf(year, month, day));
    }

    /** Returns noon, which every time zone has on each day. */
    private static long secondsOf(int year, int month, int day) {
        return LocalDate.of(year, month, day).atTime(12, 0).atZone(ZoneId.systemDefault()).toEpochSecond();
    }

    public void updateDate(int year, int month, int day) {
        nativeDatePickerUpdateDate(handle, year, month, day);
    }

    /** As {@link Picker#getValue}, returns what the user has chosen, even while a wheel still turns there. */
    public int getYear() {
        nativeTakeComingValues(handle);
        return nativeGetDatePickerYear(handle);
    }

    public int getMonth() {
        nativeTakeComingValues(handle);
        return nativeGetDatePickerMonth(handle);
    }

    public int getDayOfMonth() {
        nativeTakeComingValues(handle);
        return nativeGetDatePickerDayOfMonth(handle);
    }

    public void setDateOrder(int order) {
        nativeSetDatePickerDateOrder(handle, order);
    }

    /** Null removes it. */
    public void setValueChangedListener(ValueChangedListener listener) {
        mValueChangedListener = listener;
        nativeSetDatePickerDateChangedListener(handle, listener);
    }

    public void setTextSizes(int normal, int selected) {
        nativeSetDatePickerNormalTextSize(handle, normal);
        nativeSetDatePickerSelectedTextSize(handle, selected);
    }

    /** `operated` is the colour of the selected row in the wheel that is being used. */
    public void setTextColors(int normal, int selected, int operated) {
        nativeSetDatePickerNormalTextColor(handle, normal);
        nativeSetDatePickerSelectedTextColor(handle, selected);
        nativeSetDatePickerOperatedTextColor(handle, operated);
    }

    public void setSelectorItemNum(int count) {
        nativeSetDatePickerSelectorItemNum(handle, count);
    }

    public void setWheelModeEnabled(boolean enabled) {
        nativeSetWheelModeEnabled(handle, enabled);
    }

    /** Null removes one. */
    public void setTextBackgrounds(Element selected, Element operated) {
        backgrounds = new Element[] {withOwnStates(selected), withOwnStates(operated)};
        nativeSetSelectedTextBackground(handle, handleOf(backgrounds[0]));
        nativeSetOperatedTextBackground(handle, handleOf(backgrounds[1]));
    }

    /** Null removes one. */
    public void setDisplayedLinesElements(Element top, Element bottom) {
        nativeSetDatePickerDisplayedLinesElements(handle, handleOf(top), handleOf(bottom));
        lines = new Element[] {top, bottom};
    }

    public native long nativeGetDatePickerHandle();

    public native void nativeTakeComingValues(long handle);
    public native int nativeGetDatePickerYear(long handle);
    public native int nativeGetDatePickerMonth(long handle);
    public native int nativeGetDatePickerDayOfMonth(long handle);
    public native void nativeDatePickerUpdateDate(long handle, int year, int month, int day);
    public native void nativeSetDatePickerMinDate(long handle, long seconds);
    public native long nativeGetDatePickerMinDate(long handle);
    public native void nativeSetDatePickerMaxDate(long handle, long seconds);
    public native long nativeGetDatePickerMaxDate(long handle);
    public native void nativeSetDatePickerDateOrder(long handle, int order);
    public native int nativeGetDatePickerDateOrder(long handle);

    public native void nativeSetDatePickerTextSize(long handle, int size);
    public native int nativeGetDatePickerTextSize(long handle);
    public native void nativeSetDatePickerNormalTextSize(long handle, int size);
    public native int nativeGetDatePickerNormalTextSize(long handle);
    public native void nativeSetDatePickerSelectedTextSize(long handle, int size);
    public native int nativeGetDatePickerSelectedTextSize(long handle);
    public native void nativeSetDatePickerNormalTextColor(long handle, int color);
    public native int nativeGetDatePickerNormalTextColor(long handle);
    public native void nativeSetDatePickerSelectedTextColor(long handle, int color);
    public native int nativeGetDatePickerSelectedTextColor(long handle);
    public native void nativeSetDatePickerOperatedTextColor(long handle, int color);
    public native int nativeGetDatePickerOperatedTextColor(long handle);
    public native void nativeSetDatePickerShaderColor(long handle, int color);
    public native int nativeGetDatePickerShaderColor(long handle);
    public native void nativeSetDatePickerNormalTextFont(long handle, long font);
    public native void nativeSetDatePickerSelectedTextFont(long handle, long font);
    public native void nativeSetSelectedTextBackground(long handle, long element);
    public native void nativeSetOperatedTextBackground(long handle, long element);
    public native void nativeSetDatePickerSelectedNormalTextMarginRatio(long handle, float ratio);
    public native float nativeGetDatePickerSelectedNormalTextMarginRatio(long handle);
    public native void nativeSetDatePickerSelectorItemNum(long handle, int count);
    public native int nativeGetDatePickerSelectorItemNum(long handle);
    public native void nativeSetDatePickerDisplayedLinesElements(long handle, long top, long bottom);
    public native boolean nativeSetWheelModeEnabled(long handle, boolean enabled);
    public native boolean nativeIsWheelModeEnabled(long handle);

    public native void nativeSetDatePickerYearFixed(long handle, boolean fixed);
    public native boolean nativeGetDatePickerYearFixed(long handle);
    public native void nativeSetDatePickerMonthFixed(long handle, boolean fixed);
    public native boolean nativeGetDatePickerMonthFixed(long handle);
    public native void nativeSetDatePickerDayFixed(long handle, boolean fixed);
    public native boolean nativeGetDatePickerDayFixed(long handle);

    public native void nativeSubscribeFormatters(long handle);
    public native void nativeSetDatePickerDateChangedListener(
            long handle, ValueChangedListener listener);
    public native void nativeSetOnPlaySoundCallback(long handle);
}
