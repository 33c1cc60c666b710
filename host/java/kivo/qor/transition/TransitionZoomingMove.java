package kivo.qor.transition;

/**
 * Slides the pages, and lets a component that both pages have grow or shrink to its new size while it flies there. Give
 * it the same transition symbol on both pages.
 *
 * <p>What is in the component is stretched with it. Give a text in it a symbol of its own, and the size MATCH_CONTENT
 * on both pages: it then keeps its shape.
 */
public class TransitionZoomingMove extends Transition {
    /** Creates a transition in which the new page comes from this side: one of the FROM constants. */
    public TransitionZoomingMove(int slideType) {
        super(nativeGetTransitionHandle(slideType));
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetTransitionHandle(int slideType);
    static native void nativeSetTransitionDuration(long handle, float duration);
    static native void nativeSetTransitionDurationLong(long handle, long duration);
}
