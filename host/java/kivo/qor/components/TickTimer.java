package kivo.qor.components;

/** The time since a base, or the time left until it. It runs from start to stop, in a window or not. */
public class TickTimer extends Text {
    public interface TickListener {
        /** With each frame. */
        void onTickTimerUpdate(TickTimer timer);
    }

    public interface Localization {
        /**
         * Set the timer's text here: the engine does not do so while there is a Localization. `milliseconds` is
         * negative where the timer's own text would begin with a minus.
         */
        void simpleDateFormat(long milliseconds);
    }

    public TickListener mTickListener;
    public Localization mLocalization;

    /** Stopped, with now as its base. */
    public TickTimer() {
        super(self -> nativeGetTickTimerHandle());
    }

    /** Milliseconds since the epoch. */
    public void setBase(long milliseconds) {
        nativeTickTimerSetBase(handle, milliseconds);
    }

    public long getBase() {
        return nativeTickTimerGetBase(handle);
    }

    /** A pattern of strftime; an empty one brings back "%M:%S". */
    public void setFormat(String pattern) {
        nativeTickTimerSetFormat(handle, pattern);
    }

    public void setCountDown(boolean countDown) {
        nativeTickTimerSetCountDown(handle, countDown);
    }

    public void start() {
        nativeTickTimerStart(handle);
    }

    public void stop() {
        nativeTickTimerStop(handle);
    }

    public void setTickListener(TickListener listener) {
        mTickListener = listener;
        nativeTickTimerSetTickCallback(handle, listener);
    }

    public void setLocalization(Localization localization) {
        mLocalization = localization;
        nativeSetSimpleDateFormat(handle, localization);
    }

    public static native long nativeGetTickTimerHandle();

    public native void nativeTickTimerSetBase(long handle, long milliseconds);
    public native long nativeTickTimerGetBase(long handle);
    public native void nativeTickTimerSetFormat(long handle, String pattern);
    public native String nativeTickTimerGetFormat(long handle);
    public native void nativeTickTimerSetCountDown(long handle, boolean countDown);
    public native boolean nativeTickTimerIsCountDown(long handle);
    public native void nativeTickTimerStart(long handle);
    public native void nativeTickTimerStop(long handle);
    public native void nativeTickTimerSetTickCallback(long handle, TickListener listener);
    public native void nativeSetSimpleDateFormat(long handle, Localization localization);
}
