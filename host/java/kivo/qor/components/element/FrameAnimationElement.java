package kivo.qor.components.element;

/** A flip book: shows its frames one after the other, each for its own time. */
public class FrameAnimationElement extends ElementContainer {
    public FrameAnimationElement() {
        this(nativeGetFrameAnimationElementHandle());
    }

    FrameAnimationElement(long handle) {
        super(handle);
        mProps = new FrameAnimationSharedProps(this, null);
    }

    /** `duration` in milliseconds. */
    public void addFrame(Element frame, int duration) {
        mChildren.add(frame);
        nativeAddFrame(handle, handleOf(frame), duration);
    }

    /** Whether it stays on its last frame. */
    public void setOneShot(boolean oneShot) {
        FrameAnimationSharedProps.nativeSetOneShot(mProps.getHandle(), oneShot);
    }

    public void start() {
        nativeStart(handle);
    }

    public void stop() {
        nativeStop(handle);
    }

    /** Returns a copy with the same frames and settings. */
    final Element copyStopped() {
        FrameAnimationElement copy = newOfSameClass();
        new FrameAnimationSharedProps(copy, (FrameAnimationSharedProps) mProps);
        copy.addChildrenOf(this);
        return copy;
    }

    /** A subclass also copies the settings that only it has. */
    FrameAnimationElement newOfSameClass() {
        return new FrameAnimationElement();
    }

    public static native long nativeGetFrameAnimationElementHandle();
    /** Implements {@link #start}. */
    public static native void nativeStart(long handle);
    /** Implements {@link #stop}. */
    public static native void nativeStop(long handle);
    public static native boolean nativeIsRunning(long handle);
    /** Implements {@link #addFrame}. */
    public static native void nativeAddFrame(long handle, long frame, int duration);
    public static native int nativeGetFrameDuration(long handle, int index);
    /** With frames to decode ahead, a repeating animation lets go of those that it leaves. */
    public static native void nativeSetDisposeMode(long handle, boolean dispose);
    /** {@return what {@link #nativeSetDisposeMode} sets} */
    public static native boolean nativeGetDisposeMode(long handle);
    /** False for a count outside 1 to 30. It is -1 at first. */
    public static native boolean nativeSetPreDecodeFrames(long handle, int count);
    /** {@return what {@link #nativeSetPreDecodeFrames} sets} */
    public static native int nativeGetPreDecodeFrames(long handle);

    public static final class FrameAnimationSharedProps extends ElementContainerSharedProps {
        /** With the settings of `source`, which may be null, and without children. */
        public FrameAnimationSharedProps(
                FrameAnimationElement element, FrameAnimationSharedProps source) {
            super(nativeGetElementPropsHandle(element.handle, handleOf(source), true), element);
        }

        public static native long nativeGetElementPropsHandle(
                long element, long props, boolean copy);
        /** Implements {@link #setOneShot}. */
        public static native void nativeSetOneShot(long props, boolean oneShot);
    }
}
