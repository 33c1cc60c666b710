package kivo.qor.components;

import java.util.HashSet;
import java.util.List;
import java.util.Set;
import java.util.function.LongConsumer;
import java.util.function.ToLongFunction;
import kivo.qor.utils.CallbackHelper;
import kivo.qor.utils.NativeObject;

/**
 * A component that contains others, its children. A plain ComponentContainer puts them all into its upper
 * left corner, or where `setPosition` says; its subclasses, the layouts, place them. Later children are drawn
 * on top of earlier ones. What a child shows outside its container is cut off, for example while it is moved
 * by `setTranslation`; `setClipEnabled(false)` of the container changes that.
 */
public class ComponentContainer extends Component {
    // The engine reads each listener from its field at every call.
    ArrangeListener mArrangeListener;
    WindowBlurListener mWindowBlurListener;

    /** Kept alive here, in no order: the engine holds only their addresses. */
    private final Set<Component> children = new HashSet<>();
    private ComponentTransition transition;
    // What the last two calls of keepOldSceneAlive keep alive.
    private Object oldScene;
    private Object olderScene;

    /** Creates a container without children. */
    public ComponentContainer() {
        this(self -> nativeGetComponentContainerHandle());
    }

    /** For a subclass: `create` calls the native that creates the engine's object, and returns its handle. */
    protected ComponentContainer(ToLongFunction<NativeObject> create) {
        this(create, Component::release);
    }

    /** For a subclass with a releasing native of its own: `cleaner` calls that in place of `Component.release`. */
    protected ComponentContainer(ToLongFunction<NativeObject> create, LongConsumer cleaner) {
        super(create, handle -> {
            ComponentContainerCleaner.nativeCheckComponentRootBeforeRelease(handle);
            cleaner.accept(handle);
        });
    }

    /**
     * Sets whether the children are cut off at the edges of this container, as by default. With false, the containers
     * around it still cut off the children, but no longer its own background.
     */
    public void setClipEnabled(boolean enabled) {
        nativeSetClipEnabled(handle, enabled);
    }

    /** {@return what `setClipEnabled` sets} */
    public boolean isClipEnabled() {
        return nativeGetClipEnabled(handle);
    }

    /** Sets whether the children are cut off where the padding begins, as by default, or only at the edges. */
    public void setClipToPaddingEnabled(boolean enabled) {
        nativeSetClipToPaddingBoundsEnabled(handle, enabled);
    }

    /** {@return what `setClipToPaddingEnabled` sets} */
    public boolean isClipToPaddingEnabled() {
        return nativeIsClipToPaddingBoundsEnabled(handle);
    }

    /**
     * Sets whether Tab comes to the container itself before its children, as in a clickable row with buttons.
     * By default the container gets the focus only when none of its children can have it.
     */
    public void setFocusedBeforeChildren(boolean before) {
        nativeSetFocusOrder(handle, before ? 1 : 0);
    }

    /** {@return what `setFocusedBeforeChildren` sets} */
    public boolean isFocusedBeforeChildren() {
        return nativeGetFocusOrder(handle) == 1;
    }

    /**
     * Keeps the focus out of this container and all in it, as out of a page under a dialog. Block a page before its
     * dialog asks for the focus.
     *
     * <p>When the page is unblocked and the dialog has gone, the focus returns with the next frame: to the component
     * that had it or, in a list, to the one that now shows the same item. If a component in the page has asked for the
     * focus meanwhile, that one gets it. A component elsewhere that has asked still later keeps the focus.
     */
    public void setFocusBlocked(boolean blocked) {
        nativeSetFocusBlocked(handle, blocked);
    }

    /**
     * Adds the child on top of the others, with the size that it has: MATCH_CONTENT unless you have set one.
     * Throws IllegalArgumentException if the child is in another container: remove it there first.
     */
    public void addComponent(Component child) {
        addComponent(child, /*index=*/-1);
    }

    /**
     * Inserts the child before the one at `index`. In a column or a row, that is its place; in a stack, it
     * lies below that one. -1 adds it at the end. An index beyond the end prints an error, and the child is not
     * added.
     */
    public void addComponent(Component child, int index) {
        child.convertLayoutConfig(newLayoutConfig());
        nativeAddComponent(handle, child.getHandle(), index);
        if (nativeGetParent(child.getHandle()) != 0) {  // 0 if the engine has refused the index
            children.add(child);
        }
    }

    /**
     * Adds the child with a size, margins and what else the layout offers. Use the LayoutConfig class of this
     * container; of any other, only size and margins count. In a subclass of a layout, the name
     * `LayoutConfig` means that of this layout, even if you import another.
     */
    public void addComponent(Component child, ChildConfig<?> config) {
        child.mLayoutConfig = config.clone();
        addComponent(child);
    }

    /**
     * Returns a new config of the kind that this layout reads, or null if any kind will do. A child that has
     * another kind gets the new config, into which the caller copies size and margins.
     */
    ChildConfig<?> newLayoutConfig() {
        return null;
    }

    /**
     * Returns the child at this index, or null if there is none. The first child has the index 0, and lies
     * below the others.
     */
    public Component getComponentAt(int index) {
        return (Component) CallbackHelper.find(nativeGetComponentAt(handle, index));
    }

    /**
     * Returns the number of children. Controls such as a Picker also count parts that they have made for themselves;
     * for these, `getComponentAt` returns null.
     */
    public int getComponentCount() {
        int count = 0;
        while (nativeGetComponentAt(handle, count) != 0) {
            ++count;
        }
        return count;
    }

    /**
     * Makes this child the last one: it is drawn on top of the others, and a row or a column places it last. After
     * that, this container no longer animates its children by a `ComponentTransition`. Does nothing for a component that
     * is not a child.
     */
    public void bringToFront(Component child) {
        if (child.getParent() == this) {  // the engine would add any other component, which nothing keeps alive here
            nativeBringToFront(handle, child.getHandle());
        }
    }

    /**
     * Gives the focus to the first column of a date or time picker that takes it. Returns false if none does. The
     * columns have no host objects.
     */
    final boolean requestColumnFocus() {
        long row = nativeGetComponentAt(handle, /*index=*/0);  // the layout that holds the columns
        for (int i = 0; nativeGetComponentAt(row, i) != 0; ++i) {
            if (nativeRequestFocus(nativeGetComponentAt(row, i))) {
                return true;
            }
        }
        return false;
    }

    /**
     * Removes the child. If it has the focus, the focus is lost: to keep it in this container, call
     * `moveFocus` on the child first.
     */
    public void removeComponent(Component child) {
        nativeRemoveComponent(handle, child.getHandle());
        children.remove(child);
    }

    /** Removes all children. */
    public void removeAllComponents() {
        List.copyOf(children).forEach(this::removeComponent);
        if (oldScene != null) {
            nativeRemoveAllComponents(handle);  // also removes an old scene that a transition still shows
        }
    }

    /**
     * Called by a {@link kivo.qor.transition.TransitionScene} when the engine has replaced the children by those of
     * another scene. Keeps the old children alive, which the transition still shows, and the participants: the
     * transition and its scheduler. The next transition may begin in the same frame and show the old children too, so
     * only the call after next drops them.
     */
    public void keepOldSceneAlive(Object... participants) {
        olderScene = oldScene;
        oldScene = new Object[] {participants, children.toArray()};
        children.clear();
        int index = 0;
        for (Component child = getComponentAt(0); child != null; child = getComponentAt(++index)) {
            children.add(child);
        }
    }

    /**
     * Sets a listener that places the children in place of the layout. The layout still measures them before. Null
     * removes the listener.
     */
    public void setArrangeListener(ArrangeListener listener) {
        mArrangeListener = listener;
        nativeRegisterArrange(handle, listener);
    }

    /**
     * Sets whether two fingers can use two children at the same time. By default all fingers go to the child
     * that the first one has touched. Set it on every container between the two children and the root.
     */
    public void setTouchSplit(boolean split) {
        nativeSetTouchEventSplitable(handle, split);
    }

    /** {@return what `setTouchSplit` sets} */
    public boolean isTouchSplit() {
        return nativeIsTouchEventSplitable(handle);
    }

    /** Animates children that are added, removed or moved. By default there is no animation. Null removes it. */
    public void setComponentTransition(ComponentTransition transition) {
        nativeSetComponentTransition(handle, handleOf(transition));
        this.transition = transition;
    }

    /** {@return what `setComponentTransition` sets} */
    public ComponentTransition getComponentTransition() {
        return transition;
    }

    /** See {@link #setArrangeListener}. */
    public interface ArrangeListener {
        /**
         * Called at each layout with the place of the content: 0, 0 and its size in pixels. Return true if
         * you have placed the children with their method `arrange`.
         */
        boolean onArrange(int x, int y, int width, int height);
    }

    /** See `nativeOnWindowBlurListener`. */
    interface WindowBlurListener {
        /**
         * Called for each frame, on the render thread, while the UI thread waits. Here the host can update a blur
         * effect of its own: the engine has none.
         */
        void onWindowBlur();
    }

    /** The size and the margins of a child. Every container accepts it. */
    public static final class LayoutConfig extends ChildConfig<LayoutConfig> {
        /** Width and height are pixels, MATCH_PARENT or MATCH_CONTENT. */
        public LayoutConfig(int width, int height) {
            super(width, height);
        }

        @Override
        void applyTo(long component) {
            nativeSetMarginLayoutConfig(component, values, relative);
        }

        /**
         * `values` has width, height, and the margins left, top, right, bottom; or if `relative`, start, top,
         * end, bottom.
         */
        static native void nativeSetMarginLayoutConfig(long component, int[] values, boolean relative);
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetComponentContainerHandle();
    static native int nativeGetChildMeasureSpec(int parentSpec, int padding, int childSize);
    native void nativeAddComponent(long handle, long child, int index);
    native void nativeRemoveComponent(long handle, long child);
    native void nativeRemoveComponents(long handle, int start, int count);
    native void nativeRemoveAllComponents(long handle);
    native void nativeBringToFront(long handle, long child);
    native long nativeGetComponentAt(long handle, int index);
    native void nativeSetLayoutManager(long handle, long manager);
    native void nativeSetComponentTransition(long handle, long transition);
    native boolean nativeGetAutoLayout(long handle);
    native void nativeSetFocusOrder(long handle, int order);
    native int nativeGetFocusOrder(long handle);
    native void nativeSetFocusBlocked(long handle, boolean blocked);
    native void nativeSetClipToChildBoundsEnabled(long handle, boolean enabled);
    native boolean nativeIsClipToChildBoundsEnabled(long handle);
    native void nativeSetClipToPaddingBoundsEnabled(long handle, boolean enabled);
    native boolean nativeIsClipToPaddingBoundsEnabled(long handle);
    native void nativeSetTouchEventSplitable(long handle, boolean enabled);
    native boolean nativeIsTouchEventSplitable(long handle);
    native void nativeSetAutoLayout(long handle, boolean enabled, int columnType);
    native void nativeRegisterArrange(long handle, ArrangeListener listener);
    native void nativeOnWindowBlurListener(long handle, WindowBlurListener listener);

    static final class ComponentContainerCleaner {
        /**
         * Despite its name, takes the container out of its scene if it is the root, and else does
         * nothing.
         */
        static native void nativeCheckComponentRootBeforeRelease(long handle);
    }
}
