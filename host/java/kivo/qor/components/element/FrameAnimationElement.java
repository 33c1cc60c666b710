package kivo.qor.components.element;

/** Shows several elements one after the other, like a flip book. By default it begins again after the last one. */
public class FrameAnimationElement extends ElementContainer {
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
        mChildren.add(frame);
        nativeAddFrame(handle, handleOf(frame), duration);
    }

    /** With true, the animation plays once and stays on its last frame. False by default. */
    public void setOneShot(boolean oneShot) {
        FrameAnimationSharedProps.nativeSetOneShot(mProps.getHandle(), oneShot);
    }

    /** Plays the animation from the first frame. Does nothing while it plays. */
    public void start() {
        nativeStart(handle);
    }

    /** Stops the animation. The present frame stays. */
    public void stop() {
        nativeStop(handle);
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

    /** Creates the native element. */
    public static native long nativeGetFrameAnimationElementHandle();
    /** Implements {@link #start}. */
    public static native void nativeStart(long handle);
    /** Implements {@link #stop}. */
    public static native void nativeStop(long handle);
    /**
     * {@return whether the animation was started and not stopped; also true on the last frame of a one-shot animation}
     */
    public static native boolean nativeIsRunning(long handle);
    /** Implements {@link #addFrame}. */
    public static native void nativeAddFrame(long handle, long frame, int duration);
    /** {@return how long the frame with this index is shown, in milliseconds} */
    public static native int nativeGetFrameDuration(long handle, int index);
    /**
     * Sets whether a repeating animation frees the pixels of each frame after it was shown. This saves memory with
     * frames that are made from a stream. It has no effect until `nativeSetPreDecodeFrames` is called. Off by default.
     */
    public static native void nativeSetDisposeMode(long handle, boolean dispose);
    /** {@return what {@link #nativeSetDisposeMode} sets} */
    public static native boolean nativeGetDisposeMode(long handle);
    /**
     * Sets how many frames are decoded ahead, from 1 to 30. Returns false for any other number. It has no effect
     * unless `nativeSetDisposeMode` is on.
     */
    public static native boolean nativeSetPreDecodeFrames(long handle, int count);
    /** {@return how many frames are decoded ahead, or -1 if none were set} */
    public static native int nativeGetPreDecodeFrames(long handle);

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

        /**
         * Gives the element a copy of the properties `props`, without their frames. If `props` is
         * 0, the element gets default properties. Returns the handle of the new properties. `copy`
         * has no effect.
         */
        public static native long nativeGetElementPropsHandle(
                long element, long props, boolean copy);
        /** Implements `FrameAnimationElement.setOneShot`. */
        public static native void nativeSetOneShot(long props, boolean oneShot);
    }
}
