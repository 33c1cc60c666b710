package kivo.qor.components.element;

/** Shows several elements one after the other, like a flip book. By default it begins again after the last one. */
public class FrameAnimationElement extends ElementContainer {
    /** The greatest number of frames that the engine decodes ahead. */
    private static final int MAX_DECODED_AHEAD = 30;

    /** Creates an animation without frames. It stands still until `start` is called. */
    public FrameAnimationElement() {
        this(nativeGetFrameAnimationElementHandle());
    }

    FrameAnimationElement(long handle) {
        super(handle);
        mProps = new FrameAnimationSharedProps(this, /*source=*/null);
    }

    /** Adds an element that is shown for `duration` milliseconds. */
    public void addFrame(Element frame, int duration) {
        checkPart(frame);
        mChildren.add(frame);
        nativeAddFrame(handle, handleOf(frame), duration);
        keepAlive();
    }

    /** {@return how long the frame with this index is shown, in milliseconds} */
    public int getFrameDuration(int index) {
        return kept(nativeGetFrameDuration(handle, index));
    }

    /** With true, the animation plays once and stays on its last frame. False by default. */
    public void setOneShot(boolean oneShot) {
        FrameAnimationSharedProps.nativeSetOneShot(mProps.getHandle(), oneShot);
        keepAlive();
    }

    /**
     * Saves memory in a repeating animation whose frames are made from streams: this many frames, at most 30, are
     * decoded ahead, and each one is freed after it was shown. With 0, the default, all stay in memory.
     */
    public void setFramesDecodedAhead(int count) {
        nativeSetDisposeMode(handle, count > 0);
        nativeSetPreDecodeFrames(handle, Math.min(count, MAX_DECODED_AHEAD));
        keepAlive();
    }

    /** Plays the animation from the first frame. Does nothing while it plays. */
    public void start() {
        nativeStart(handle);
        keepAlive();
    }

    /** Stops the animation. The present frame stays. */
    public void stop() {
        nativeStop(handle);
        keepAlive();
    }

    /** Stops the animation until `resume` is called, which goes on with the present frame. */
    public void pause() {
        nativeSetVisible(handle, /*visible=*/false, /*restart=*/false);
        keepAlive();
    }

    /** Goes on after `pause`. */
    public void resume() {
        nativeSetVisible(handle, /*visible=*/true, /*restart=*/false);
        keepAlive();
    }

    /**
     * Returns whether the animation was started, and neither stopped nor paused. Also true on the last frame of a
     * one-shot animation.
     */
    public boolean isRunning() {
        return kept(nativeIsRunning(handle));
    }

    /** Returns a copy with the same frames and properties, which stands still. */
    final Element copyStopped() {
        FrameAnimationElement copy = newOfSameClass();
        copy.mProps = new FrameAnimationSharedProps(copy, (FrameAnimationSharedProps) mProps);
        copy.addChildrenOf(this);
        return copy;
    }

    /**
     * Returns a new animation of the same class, without frames. A subclass overrides this method, and also copies the
     * settings that only the subclass has.
     */
    FrameAnimationElement newOfSameClass() {
        return new FrameAnimationElement();
    }

    /** The properties of a FrameAnimationElement, with its frames. */
    public static final class FrameAnimationSharedProps extends ElementContainerSharedProps {
        /**
         * Gives the element new properties, with the settings of `source` but without its frames.
         * If `source` is null, they have the defaults.
         */
        public FrameAnimationSharedProps(
                FrameAnimationElement element, FrameAnimationSharedProps source) {
            super(nativeGetElementPropsHandle(
                    element.handle, handleOf(source), /*copy=*/true), element);
        }

        static native long nativeGetElementPropsHandle(long element, long props, boolean copy);
        static native void nativeSetOneShot(long props, boolean oneShot);
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetFrameAnimationElementHandle();
    static native void nativeStart(long handle);
    static native void nativeStop(long handle);
    static native boolean nativeIsRunning(long handle);
    static native void nativeAddFrame(long handle, long frame, int duration);
    static native int nativeGetFrameDuration(long handle, int index);
    static native void nativeSetDisposeMode(long handle, boolean dispose);
    static native boolean nativeGetDisposeMode(long handle);
    static native boolean nativeSetPreDecodeFrames(long handle, int count);
    static native int nativeGetPreDecodeFrames(long handle);
}
