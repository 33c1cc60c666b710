package kivo.qor.components;

/**
 * A stopwatch. It shows the time since its base, or with `setCountDown(true)` the time left until it.
 * Its base is the moment at which it was made, and `start()` does not change that. To begin again, call
 * `setBase(new TickTimer().getBase())`. Unlike `System.currentTimeMillis()`, this follows the clock that a
 * {@link kivo.qor.desktop.Hand} sets in a test.
 */
public class TickTimer extends Text {
    // The engine reads each of these from its field at every call.
    TickListener mTickListener;
    Localization mLocalization;

    /** Creates a timer that is stopped. Its base is now. */
    public TickTimer() {
        super(self -> nativeGetTickTimerHandle());
    }

    /** Sets the moment from which, or until which, the timer counts, in milliseconds since 1970. */
    public void setBase(long milliseconds) {
        nativeTickTimerSetBase(handle, milliseconds);
    }

    /** {@return the moment from which, or until which, the timer counts, in milliseconds since 1970} */
    public long getBase() {
        return nativeTickTimerGetBase(handle);
    }

    /**
     * Sets the pattern of the text, in the form of strftime: `%H:%M:%S` has hours, minutes and seconds. An
     * empty one brings the default `%M:%S` back. A new pattern replaces the text at once.
     */
    public void setFormat(String pattern) {
        nativeTickTimerSetFormat(handle, pattern);
    }

    /** {@return the pattern of the text} */
    public String getFormat() {
        return nativeTickTimerGetFormat(handle);
    }

    /** Sets whether the timer shows the time left until its base. By default it shows the time since then. */
    public void setCountDown(boolean countDown) {
        nativeTickTimerSetCountDown(handle, countDown);
    }

    /** {@return whether the timer shows the time left until its base} */
    public boolean isCountDown() {
        return nativeTickTimerIsCountDown(handle);
    }

    /**
     * Lets the timer run, from its base and not from 0. With a listener, it asks for frames until you call `stop`, even
     * if it is removed from the page.
     */
    public void start() {
        nativeTickTimerStart(handle);
    }

    /** Stops the timer. The text stays. */
    public void stop() {
        nativeTickTimerStop(handle);
    }

    /** Sets a listener that is called with each frame while the timer runs. Null removes the listener. */
    public void setTickListener(TickListener listener) {
        mTickListener = listener;
        nativeTickTimerSetTickCallback(handle, listener);
    }

    /** Sets an object that writes the text in place of the timer. Null lets the timer write it again. */
    public void setLocalization(Localization localization) {
        mLocalization = localization;
        nativeSetSimpleDateFormat(handle, localization);
    }

    /** See {@link #setTickListener}. */
    public interface TickListener {
        /** Called with each frame while the timer runs. */
        void onTickTimerUpdate(TickTimer timer);
    }

    /** See {@link #setLocalization}. */
    public interface Localization {
        /**
         * Set the text of the timer here. `milliseconds` is negative where the timer's own text would begin
         * with a minus.
         */
        void simpleDateFormat(long milliseconds);
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetTickTimerHandle();
    native void nativeTickTimerSetBase(long handle, long milliseconds);
    native long nativeTickTimerGetBase(long handle);
    native void nativeTickTimerSetFormat(long handle, String pattern);
    native String nativeTickTimerGetFormat(long handle);
    native void nativeTickTimerSetCountDown(long handle, boolean countDown);
    native boolean nativeTickTimerIsCountDown(long handle);
    native void nativeTickTimerStart(long handle);
    native void nativeTickTimerStop(long handle);
    native void nativeTickTimerSetTickCallback(long handle, TickListener listener);
    native void nativeSetSimpleDateFormat(long handle, Localization localization);
}
