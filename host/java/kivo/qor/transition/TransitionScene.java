package kivo.qor.transition;

import kivo.qor.components.ComponentContainer;
import kivo.qor.utils.NativeObject;

/**
 * A page for `startTransition`: `layout` is the page, `root` the container in which it appears. The page is as large as
 * its content: call `setSize(MATCH_PARENT, MATCH_PARENT)` to fill the root.
 */
public class TransitionScene extends NativeObject {
    // Kept alive here: the engine holds only their addresses.
    private final ComponentContainer root;
    private final ComponentContainer layout;

    /** Creates a scene that shows `layout` in `root`. */
    public TransitionScene(ComponentContainer root, ComponentContainer layout) {
        super(nativeGetTransitionSceneHandle(handleOf(root), handleOf(layout)),
                SceneCleaner::nativeSceneRelease);
        this.root = root;
        this.layout = layout;
    }

    /**
     * Call this after the switch. Has the root keep the old page alive, which the transition still shows, and
     * `participants`.
     */
    void keepOldSceneAlive(Object... participants) {
        if (root != null) {
            root.keepOldSceneAlive(participants);
        }
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetTransitionSceneHandle(long root, long layout);

    static final class SceneCleaner {
        static native void nativeSceneRelease(long handle);
    }
}
