package kivo.qor.transition;

import kivo.qor.components.ComponentContainer;
import kivo.qor.utils.NativeObject;

/**
 * A layout, and the root that shows it after a switch to the scene. The layout is as large as its
 * content, unless its size is set to MATCH_PARENT.
 */
public class TransitionScene extends NativeObject {
    // Kept alive here: the engine holds only their addresses.
    private final ComponentContainer mRoot;
    private final ComponentContainer mLayout;

    public TransitionScene(ComponentContainer root, ComponentContainer layout) {
        super(nativeGetTransitionSceneHandle(handleOf(root), handleOf(layout)),
                SceneCleaner::nativeSceneRelease);
        mRoot = root;
        mLayout = layout;
    }

    /** Has the root keep alive what takes part in the switch, so that the application need not. */
    void keepAlive(Object... participants) {
        if (mRoot != null) {
            mRoot.followSwitch(participants);
        }
    }

    /** 0 unless both are given. */
    public static native long nativeGetTransitionSceneHandle(long root, long layout);

    static final class SceneCleaner {
        static native void nativeSceneRelease(long handle);
    }
}
