package kivo.qor.components;

/**
 * Shows the time of day, and changes once a second while it is in a window. The letters of its patterns are
 * `yyyy`, `MM`, `dd`, `HH` or `hh`, `mm`, `ss`, and `a` for AM or PM. Times are seconds since 1970.
 */
public class Clock extends Text {
    OnTimeChangedListener mOnTimeChangedListener;  // read by the engine at every call

    /** Creates a clock in 24-hour mode. */
    public Clock() {
        super(self -> nativeGetHandle());
    }

    /** Sets the pattern for the 12-hour mode, by default `hh:mm:ss a`. `set24HourModeEnabled` chooses the mode. */
    public void setFormat12Hour(String pattern) {
        nativeSetFormat12Hour(handle, pattern);
    }

    /** {@return the pattern for the 12-hour mode} */
    public String getFormat12Hour() {
        return nativeGetFormat12Hour(handle);
    }

    /** Sets the pattern for the 24-hour mode, by default `HH:mm:ss`. `set24HourModeEnabled` chooses the mode. */
    public void setFormat24Hour(String pattern) {
        nativeSetFormat24Hour(handle, pattern);
    }

    /** {@return the pattern for the 24-hour mode} */
    public String getFormat24Hour() {
        return nativeGetFormat24Hour(handle);
    }

    /** Sets whether the clock uses the pattern of the 24-hour mode, as by default, or that of the 12-hour mode. */
    public void set24HourModeEnabled(boolean enabled) {
        nativeSet24HourModeEnabled(handle, enabled);
    }

    /** {@return whether the clock uses the pattern of the 24-hour mode} */
    public boolean is24HourModeEnabled() {
        return nativeIs24HourModeEnabled(handle);
    }

    /**
     * Sets the time in seconds since 1970. `setTimeZone` moves it. The clock runs on from there, also outside a window.
     */
    public void setTime(long seconds) {
        nativeSetTime(handle, seconds);
    }

    /** {@return the time that the clock shows, in seconds since 1970} */
    public long getTime() {
        return nativeGetTime(handle);
    }

    /**
     * Moves the clock by hours and minutes from the machine's own time zone: `+0530` shows five and a half
     * hours more, from the next second on. This is not an offset from GMT. A name, such as `CET`, means no
     * offset.
     */
    public void setTimeZone(String zone) {
        nativeSetTimeZone(handle, zone);
    }

    /** {@return by how much `setTimeZone` has moved the clock, such as `+0530`; `GMT` if it has not} */
    public String getTimeZone() {
        return nativeGetTimeZone(handle);
    }

    /**
     * Sets a listener that is called once a second, and when a pattern or the mode has changed. Null removes the
     * listener.
     */
    public void setOnTimeChangedListener(OnTimeChangedListener listener) {
        mOnTimeChangedListener = listener;
        nativeSetOnTimeChangedListener(handle, listener);
    }

    /** See {@link #setOnTimeChangedListener}. */
    public interface OnTimeChangedListener {
        /** Called when the clock has set its text. The listener may set another text. */
        void onTimeChanged(Clock clock, long seconds);
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetHandle();
    native void nativeSetFormat12Hour(long handle, String pattern);
    native String nativeGetFormat12Hour(long handle);
    native void nativeSetFormat24Hour(long handle, String pattern);
    native String nativeGetFormat24Hour(long handle);
    native void nativeSetSystemTimeFormat12Hour(long handle, String pattern);
    native void nativeSetSystemTimeFormat24Hour(long handle, String pattern);
    native String nativeGetCurrentTimeFormat(long handle);
    native void nativeSetTimeZone(long handle, String zone);
    native String nativeGetTimeZone(long handle);
    native void nativeSetTime(long handle, long seconds);
    native long nativeGetTime(long handle);
    native void nativeSet24HourModeEnabled(long handle, boolean enabled);
    native boolean nativeIs24HourModeEnabled(long handle);
    /** Despite its name, only stores a number for the host. The text does not depend on it. */
    native void nativeSetTimeFormat(long handle, int format);
    native int nativeGetTimeFormat(long handle);
    native void nativeSetOnTimeChangedListener(long handle, OnTimeChangedListener listener);
}
