package kivo.qor.transition;

import kivo.qor.utils.CallbackHelper;
import kivo.qor.utils.NativeObject;

/**
 * Switches from one page, a tree of components, to another. The transition begins after the next layout of the new
 * page. A transition that still plays when you call `startTransition` jumps to its end first. You need not keep
 * references to the scheduler, the transition and the scene, and can use another scheduler for the next switch.
 *
 * <p>Here a photo flies from a row of a list to the page that opens, and back. Both components that show it have the
 * same symbol. They have no ids: an id would let the photos of the other rows move separately from the list. `stage` is
 * the container that shows one page at a time.
 *
 * <pre>
 * list.setId(1);
 * list.setSize(MATCH_PARENT, MATCH_PARENT);
 * stage.addComponent(list);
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
 *     page.setClickedListener(back -&gt; {
 *         scheduler.setTransition(new TransitionZoomingMove(Transition.FROM_LEFT));
 *         scheduler.startTransition(new TransitionScene(stage, list));
 *     });
 *     scheduler.setTransition(new TransitionZoomingMove(Transition.FROM_RIGHT));
 *     scheduler.startTransition(new TransitionScene(stage, page));
 * });
 * </pre>
 *
 * <p>The focus is lost with the old page. Right after `startTransition`, call `requestFocus` on a component of the
 * new one; on the way back, on the row that opened the page:
 * `list.findComponentOwnerForProviderPosition(position).getComponent().requestFocus()`.
 *
 * <p>In a page slider, give only the photo of the current page its symbol, and update the symbols in
 * `onPageSelected`: otherwise the photos of the pages beside it would fly too.
 */
public class TransitionScheduler extends NativeObject {
    /** The listener, which the engine reads from here. */
    private ITransitionEndListener mListener;

    private Transition transition; // kept alive: the engine holds only its address

    /** Creates a scheduler without a transition. */
    public TransitionScheduler() {
        super(nativeGetTransitionSchedulerHandle(), SchedulerCleaner::nativeSchedulerRelease);
        CallbackHelper.add(handle, this);
    }

    /** Sets how the next pages appear. With null they appear at once. */
    public void setTransition(Transition transition) {
        nativeSetTransition(handle, handleOf(transition));
        this.transition = transition;
        keepAlive();
    }

    /**
     * Replaces the first child of the scene's root by the scene's page, with the transition that was set. If that page
     * is shown already, only the end is reported. Without a transition, the page changes at once.
     */
    public void startTransition(TransitionScene scene) {
        nativeStartTransition(handle, handleOf(scene));
        if (scene != null) {
            scene.keepOldSceneAlive(this, transition);
        }
        keepAlive();
    }

    /**
     * Sets a listener for the end. It belongs to the present transition: call `setTransition` first. Null removes it.
     */
    public void setTransitionEndListener(ITransitionEndListener listener) {
        mListener = listener;
        nativeSetTransitionEndListener(handle, listener);
    }

    /** A listener for the end of a transition. */
    public interface ITransitionEndListener {
        /**
         * Called when the new page has arrived. With a group that plays TOGETHER, it is called for each of its
         * transitions.
         */
        void onTransitionEnd();
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetTransitionSchedulerHandle();
    static native void nativeSetTransition(long handle, long transition);
    static native void nativeStartTransition(long handle, long scene);
    static native void nativeStartNewRootTransition(long handle, long fromRoot, long toRoot);
    native void nativeSetTransitionEndListener(long handle, ITransitionEndListener listener);

    static final class SchedulerCleaner {
        /** Can be called on any thread. The scheduler is destroyed on the UI thread. */
        static native void nativeSchedulerRelease(long handle);
    }
}
