package kivo.qor.components;

import kivo.qor.animation.AnimatorProperty;

/**
 * Shows one of its children at a time. `showNext` turns to the next, `startFlipping` does so again and again.
 * After the last one comes the first.
 */
public class PageFlipper extends StackLayout {
    // Kept alive here: the engine holds only their addresses.
    private AnimatorProperty incoming;
    private AnimatorProperty outgoing;

    /** Creates a flipper without pages. */
    public PageFlipper() {
        super(self -> nativeGetHandle());
    }

    /**
     * Sets the animators of the page that comes and of the page that goes. Null means none. They change the
     * page relative to its own alpha, scale, rotation and place. When it comes again, it looks as before.
     */
    public void setAnimations(AnimatorProperty incoming, AnimatorProperty outgoing) {
        nativeSetIncomingAnimation(handle, handleOf(incoming));
        nativeSetOutgoingAnimation(handle, handleOf(outgoing));
        this.incoming = incoming;
        this.outgoing = outgoing;
    }

    /** Turns to the next page whenever this time has passed, in milliseconds. */
    public void startFlipping(int periodMs) {
        nativeSetFlipPeriod(handle, periodMs);
        nativeStartFlipping(handle);
    }

    /** Stops what `startFlipping` has started. */
    public void stopFlipping() {
        nativeStopFlipping(handle);
    }

    /** Turns to the next page. */
    public void showNext() {
        nativeShowNext(handle);
    }

    /** Creates the native flipper. */
    public static native long nativeGetHandle();

    public native void nativeSetCurrentIndex(long handle, int index);
    public native int nativeGetCurrentIndex(long handle);
    public native void nativeSetIncomingAnimation(long handle, long animator);
    public native void nativeSetOutgoingAnimation(long handle, long animator);
    public native void nativeSetFlipPeriod(long handle, int milliseconds);
    public native int nativeGetFlipPeriod(long handle);
    public native void nativeStartFlipping(long handle);
    public native void nativeStopFlipping(long handle);
    public native boolean nativeIsFlipping(long handle);
    public native void nativeShowNext(long handle);
    public native void nativeShowPrevious(long handle);
}
