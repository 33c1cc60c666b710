package kivo.qor.components;

/**
 * The time of day, which changes once a second while the clock is in a window. Times are seconds
 * since the epoch; patterns look like "HH:mm:ss".
 */
public class Clock extends Text {
    public interface OnTimeChangedListener {
        /** The clock has set its text, and may be given another. */
        void onTimeChanged(Clock clock, long seconds);
    }

    public OnTimeChangedListener mOnTimeChangedListener;

    public Clock() {
        super(self -> nativeGetHandle());
    }

    public void setFormat12Hour(String pattern) {
        nativeSetFormat12Hour(handle, pattern);
    }

    public void setFormat24Hour(String pattern) {
        nativeSetFormat24Hour(handle, pattern);
    }

    public void set24HourModeEnabled(boolean enabled) {
        nativeSet24HourModeEnabled(handle, enabled);
    }

    /** The clock runs on from there, also outside a window. */
    public void setTime(long seconds) {
        nativeSetTime(handle, seconds);
    }

    public long getTime() {
        return nativeGetTime(handle);
    }

    /** Sets an offset, such as "+0530", that is added to the machine's own time zone from the next second on. */
    public void setTimeZone(String zone) {
        nativeSetTimeZone(handle, zone);
    }

    public void setOnTimeChangedListener(OnTimeChangedListener listener) {
        mOnTimeChangedListener = listener;
        nativeSetOnTimeChangedListener(handle, listener);
    }

    public static native long nativeGetHandle();

    public native void nativeSetFormat12Hour(long handle, String pattern);
    public native String nativeGetFormat12Hour(long handle);
    public native void nativeSetFormat24Hour(long handle, String pattern);
    public native String nativeGetFormat24Hour(long handle);
    public native void nativeSetSystemTimeFormat12Hour(long handle, String pattern);
    public native void nativeSetSystemTimeFormat24Hour(long handle, String pattern);
    public native String nativeGetCurrentTimeFormat(long handle);
    public native void nativeSetTimeZone(long handle, String zone);
    public native String nativeGetTimeZone(long handle);
    public native void nativeSetTime(long handle, long seconds);
    public native long nativeGetTime(long handle);
    public native void nativeSet24HourModeEnabled(long handle, boolean enabled);
    public native boolean nativeIs24HourModeEnabled(long handle);
    public native void nativeSetTimeFormat(long handle, int format);
    public native int nativeGetTimeFormat(long handle);
    public native void nativeSetOnTimeChangedListener(long handle, OnTimeChangedListener listener);
}
