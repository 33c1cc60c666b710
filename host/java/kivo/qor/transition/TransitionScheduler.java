package kivo.qor.transition;

import kivo.qor.utils.CallbackHelper;
import kivo.qor.utils.NativeObject;

/**
 * Switches from one component tree to another. The transition begins after the next layout of the
 * new tree; a switch during a run finishes that run first. What takes part need not be held by
 * anybody, and the next switch of a root may be that of another scheduler.
 *
 * <p>Here a photo flies from a row of a list to the page that opens, and back. Both components that show
 * it have the same symbol and no id; only the two scenes have ids.
 *
 * <pre>
 * list.setId(1);
 * list.setSize(MATCH_PARENT, MATCH_PARENT);
 * stage.addComponent(list);
 * scheduler.setTransition(new TransitionZoomingMove(Transition.FROM_RIGHT));
 *
 * // Where the list binds a row, with its small image:
 * small.setTransitionSymbol("photo " + position);
 * row.setClickedListener(self -&gt; {
 *     Image large = new Image();
 *     large.setPixelMapHolder(photos.get(position));
 *     large.setScaleMode(Image.CENTER_CROP);
 *     large.setTransitionSymbol("photo " + position);
 *     DirectionalLayout page = new DirectionalLayout();
 *     page.setId(2);
 *     page.setSize(MATCH_PARENT, MATCH_PARENT);
 *     page.addComponent(large, new DirectionalLayout.LayoutConfig(MATCH_PARENT, 900));
 *     page.setClickedListener(
 *             back -&gt; scheduler.startTransition(new TransitionScene(stage, list)));
 *     scheduler.startTransition(new TransitionScene(stage, page));
 * });
 * </pre>
 *
 * In a page slider only the current page's photo has its symbol, and `onPageSelected` changes that: those
 * of the pages beside it would fly too.
 */
public class TransitionScheduler extends NativeObject {
    public interface ITransitionEndListener {
        /** Called at the end of a switch; with a group that plays TOGETHER, at the end of each of its members. */
        void onTransitionEnd();
    }

    public ITransitionEndListener mListener;

    private Transition mTransition; // kept alive: the engine holds only its address

    public TransitionScheduler() {
        super(nativeGetTransitionSchedulerHandle(), SchedulerCleaner::nativeSchedulerRelease);
        CallbackHelper.add(handle, this);
    }

    /** Used by the switches from now on. */
    public void setTransition(Transition transition) {
        nativeSetTransition(handle, handleOf(transition));
        mTransition = transition;
    }

    /**
     * The scene's layout takes the place of the first child of its root. If it is shown already, only the end is
     * reported.
     */
    public void startTransition(TransitionScene scene) {
        nativeStartTransition(handle, handleOf(scene));
        if (scene != null) {
            scene.keepAlive(this, mTransition);
        }
    }

    /** Sets the listener of the present transition: call `setTransition` first. Null removes it. */
    public void setTransitionEndListener(ITransitionEndListener listener) {
        mListener = listener;
        nativeSetTransitionEndListener(handle, listener);
    }

    public static native long nativeGetTransitionSchedulerHandle();
    public static native void nativeSetTransition(long handle, long transition);
    public static native void nativeStartTransition(long handle, long scene);
    /** Showing the new root, and asking for its layout, is up to the caller. */
    public static native void nativeStartNewRootTransition(long handle, long fromRoot, long toRoot);
    public native void nativeSetTransitionEndListener(long handle, ITransitionEndListener listener);

    static final class SchedulerCleaner {
        /** From any thread: the scheduler ends on the UI thread. */
        static native void nativeSchedulerRelease(long handle);
    }
}
