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

    /** Shows the page with this index, from 0 on. Does nothing if there is none. */
    public void setCurrentIndex(int index) {
        nativeSetCurrentIndex(handle, index);
    }

    /** {@return the index of the page that is shown} */
    public int getCurrentIndex() {
        return nativeGetCurrentIndex(handle);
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

    /** {@return the time of `startFlipping` in milliseconds} */
    public int getFlipPeriod() {
        return nativeGetFlipPeriod(handle);
    }

    /** Stops what `startFlipping` has started. */
    public void stopFlipping() {
        nativeStopFlipping(handle);
    }

    /** {@return whether the flipper turns the pages by itself} */
    public boolean isFlipping() {
        return nativeIsFlipping(handle);
    }

    /** Turns to the next page. */
    public void showNext() {
        nativeShowNext(handle);
    }

    /** Turns to the page before. Before the first one comes the last. */
    public void showPrevious() {
        nativeShowPrevious(handle);
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetHandle();
    native void nativeSetCurrentIndex(long handle, int index);
    native int nativeGetCurrentIndex(long handle);
    native void nativeSetIncomingAnimation(long handle, long animator);
    native void nativeSetOutgoingAnimation(long handle, long animator);
    native void nativeSetFlipPeriod(long handle, int milliseconds);
    native int nativeGetFlipPeriod(long handle);
    native void nativeStartFlipping(long handle);
    native void nativeStopFlipping(long handle);
    native boolean nativeIsFlipping(long handle);
    native void nativeShowNext(long handle);
    native void nativeShowPrevious(long handle);
}
