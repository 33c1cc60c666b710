package kivo.qor.components;

import kivo.qor.components.element.Element;
import kivo.qor.styles.Style;

/** Wheels for hour, minute and second, and for AM or PM. Hours go from 0 to 23 in either mode. */
public class TimePicker extends StackLayout {
    // Where AM or PM stands.
    public static final int START = 0;
    public static final int END = 1;
    public static final int LEFT = 2;
    public static final int RIGHT = 3;

    public interface TimeChangedListener {
        void onTimeChanged(TimePicker picker, int hour, int minute, int second);
    }

    public interface OnPlaySoundListener {
        void onPlaySound(TimePicker picker);
    }

    /** Hears each step of every picker that has called `nativeSetOnPlaySoundCallback`. */
    public static OnPlaySoundListener ON_PLAY_SOUND_LISTENER;

    public TimeChangedListener mTimeChangedListener;

    // Kept alive here: the engine holds only their addresses.
    private Element[] backgrounds;
    private Element[] lines = new Element[2];

    public TimePicker() {
        super(self -> ((TimePicker) self).nativeGetTimePickerHandle());
    }

    @Override
    protected void takeStyle(Style style) {
        super.takeStyle(style);
        style.takeElement("top_line_element", top -> setDisplayedLinesElements(top, lines[1]));
        style.takeElement(
                "bottom_line_element", bottom -> setDisplayedLinesElements(lines[0], bottom));
    }

    /** Null gives the digits. */
    protected String formatNumber(int value) {
        return value < 10 ? "0" + value : null;
    }

    public void setTime(int hour, int minute, int second) {
        nativeSetTimePickerHour(handle, hour);
        nativeSetTimePickerMinute(handle, minute);
        nativeSetTimePickerSecond(handle, second);
    }

    /** As {@link Picker#getValue}, returns what the user has chosen, even while a wheel still turns there. */
    public int getHour() {
        nativeTakeComingValues(handle);
        return nativeGetTimePickerHour(handle);
    }

    public int getMinute() {
        nativeTakeComingValues(handle);
        return nativeGetTimePickerMinute(handle);
    }

    public int getSecond() {
        nativeTakeComingValues(handle);
        return nativeGetTimePickerSecond(handle);
    }

    public void set24Hour(boolean on) {
        nativeSetTimePicker24Hour(handle, on);
    }

    public void setAmPmOrder(int order) {
        nativeSetTimePickerAmPmOrder(handle, order);
    }

    public void showSecond(boolean shown) {
        nativeTimePickerShowSecond(handle, shown);
    }

    /** Null removes it. */
    public void setTimeChangedListener(TimeChangedListener listener) {
        mTimeChangedListener = listener;
        nativeSetTimePickerOnTimeChangedCallback(handle, listener);
    }

    public void setTextSizes(int normal, int selected) {
        nativeSetTimePickerNormalTextSize(handle, normal);
        nativeSetTimePickerSelectedTextSize(handle, selected);
    }

    /** `operated` is the colour of the selected row in the wheel that is being used. */
    public void setTextColors(int normal, int selected, int operated) {
        nativeSetTimePickerNormalTextColor(handle, normal);
        nativeSetTimePickerSelectedTextColor(handle, selected);
        nativeSetTimePickerOperatedTextColor(handle, operated);
    }

    public void setSelectorItemNum(int count) {
        nativeSetTimePickerSelectorItemNum(handle, count);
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
        nativeSetTimePickerDisplayedLinesElements(handle, handleOf(top), handleOf(bottom));
        lines = new Element[] {top, bottom};
    }

    /** One of its wheels takes it. */
    @Override
    public boolean requestFocus() {
        return requestWheelFocus();
    }

    public native long nativeGetTimePickerHandle();

    public native void nativeTakeComingValues(long handle);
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
    public native void nativeSetTimePickerShaderColor(long handle, int color);
    public native int nativeGetTimePickerShaderColor(long handle);
    public native void nativeSetTimePickerNormalTextFont(long handle, long font);
    public native void nativeSetTimePickerSelectedTextFont(long handle, long font);
    public native void nativeSetSelectedTextBackground(long handle, long element);
    public native void nativeSetOperatedTextBackground(long handle, long element);
    public native void nativeSetTimePickerSelectedNormalTextMarginRatio(long handle, float ratio);
    public native float nativeGetTimePickerSelectedNormalTextMarginRatio(long handle);
    public native void nativeSetTimePickerSelectorItemNum(long handle, int count);
    public native int nativeGetTimePickerSelectorItemNum(long handle);
    public native void nativeSetTimePickerDisplayedLinesElements(long handle, long top, long bottom);
    public native boolean nativeSetWheelModeEnabled(long handle, boolean enabled);
    public native boolean nativeIsWheelModeEnabled(long handle);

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

    /** Hour, minute and second of the start, then those of the end. */
    public native void nativeSetTimePickerRange(long handle, int[] range);
    public native void nativeGetTimePickerRange(long handle, int[] range);
    public native void nativeSetTimePickerOnTimeChangedCallback(
            long handle, TimeChangedListener listener);
    public native void nativeSetOnPlaySoundCallback(long handle);
}
