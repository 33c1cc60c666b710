package kivo.qor.components;

import java.lang.ref.Reference;
import java.util.ArrayList;
import java.util.HashMap;
import java.util.List;
import java.util.Map;
import java.util.function.LongConsumer;
import java.util.function.ToLongFunction;
import kivo.eventhandler.EventHandler;
import kivo.multimodalinput.event.KeyEvent;
import kivo.multimodalinput.event.MouseEvent;
import kivo.multimodalinput.event.MultimodalEvent;
import kivo.multimodalinput.event.RotationEvent;
import kivo.multimodalinput.event.SpeechEvent;
import kivo.multimodalinput.event.TouchEvent;
import kivo.qor.components.element.Element;
import kivo.qor.components.element.ShadowElement;
import kivo.qor.render.Canvas;
import kivo.qor.styles.Style;
import kivo.qor.utils.CallbackHelper;
import kivo.qor.utils.Contour;
import kivo.qor.utils.NativeObject;
import kivo.qor.utils.Rect;

/**
 * A rectangle of the screen: measured and placed by its parent, drawn, and told of input. It belongs
 * to the UI thread. Lengths are pixels, colours ARGB. Handle 0 changes nothing, and returns 0, false
 * or null.
 *
 * <p>The window is in touch mode while the last input was a touch or the crown, not a key or the mouse.
 */
public class Component extends NativeObject {
    public static final int MATCH_PARENT = -1;
    public static final int MATCH_CONTENT = -2;

    public static final int VISIBLE = 0;
    /** Keeps its space. */
    public static final int INVISIBLE = 1;
    public static final int HIDDEN = 2;

    // Where the keys lead the focus.
    public static final int FOCUS_LEFT = 0;
    public static final int FOCUS_UP = 1;
    public static final int FOCUS_RIGHT = 2;
    public static final int FOCUS_DOWN = 3;
    public static final int FOCUS_NEXT = 4;
    public static final int FOCUS_PREVIOUS = 5;

    public static final int DRAG_BOTH_WAYS = 1;
    public static final int DRAG_HORIZONTAL = 2;
    public static final int DRAG_VERTICAL = 3;

    /** The handle, under the name by which the engine reads it. */
    protected final long mNativeComponentPtr;

    // The engine reads a listener from its field at every call, once its native has installed it.
    public EstimateSizeListener mEstimateSizeListener;
    public ParentVisibilityChangedListener mParentVisibilityChangedListener;
    public ComponentStateChangedListener mComponentStateChangedListener;
    public ClickedListener mClickedListener;
    public DoubleClickedListener mDoubleClickedListener;
    public InnerDragEventListener mInnerDragListener;
    public KeyEventListener mKeyEventListener;
    public UnconsumedKeyEventListener mUnconsumedKeyEventListener;
    public MouseEventListener mMouseEventListener;
    public HoverEventListener mHoverEventListener;
    public ForwardHoverListener mForwardHoverListener;
    public InnerMousePointerListener mInnerMousePointerListener;
    public RotationEventListener mRotationEventListener;
    public InnerTouchEventListener mInnerTouchListener;
    public InnerForwardTouchListener mInnerForwardTouchListener;
    public InnerComputeInternalInsetsListener mInnerComputeInternalInsetsListener;
    public CanAcceptScrollListener mCanAcceptScrollListener;
    public LayoutRefreshedListener mLayoutRefreshedListener;
    public ContourRefreshedListener mContourListener;
    public FocusChangedListener mFocusChangedListener;
    public AccessibilityFocusListener mAccessibilityFocusListener;
    public SpeechEventListener mSpeechEventListener;
    public LongClickedListener mLongClickedListener;
    public DrawTask mDrawTaskUnderContent;
    public DrawTask mDrawTaskOverContent;
    public ScaledListener mScaledListener;
    public DraggedListener mDraggedListener;
    public EditEventListener mEditEventListener;
    public ScrolledListener mScrolledListenerInternal;
    public BindStateChangedListener mBindStateChangedListener;
    public ComponentObserverManager mComponentObserverManager;
    public ComponentTreeObserver mComponentTreeObserver;

    // Kept alive here: the engine holds only their addresses.
    private Element mBackground;
    private Element mForeground;
    private Element mShadow;
    private Canvas mCanvas;
    private CornerMark mCornerMark;
    /** By property; null until a style is applied. */
    private Map<String, List<Element>> mStyleElements;
    /** The component's own copy. A style changes single properties of it. */
    ChildConfig<?> mLayoutConfig =
            new ComponentContainer.LayoutConfig(MATCH_CONTENT, MATCH_CONTENT);

    /** The component that has lost the focus because this task has disabled it, or 0. */
    private static long lostFocus;

    public Component() {
        this(self -> nativeGetComponentHandle());
    }

    /** For a subclass, with its creation native. */
    protected Component(ToLongFunction<NativeObject> create) {
        this(create, Component::release);
    }

    /** For a subclass whose cleaner has more to do. It ends with `release`. */
    protected Component(ToLongFunction<NativeObject> create, LongConsumer cleaner) {
        super(create, cleaner);
        mNativeComponentPtr = handle;
        CallbackHelper.add(handle, this);
        nativeObjectBind(handle);
    }

    /** Can be called from any thread. The engine's object is destroyed on the UI thread. */
    protected static void release(long handle) {
        ComponentCleaner.nativeComponentRelease(handle);
    }

    /** Sets the properties that its class knows. Later changes of the style have no effect. Null does nothing. */
    public void applyStyle(Style style) {
        if (style == null) {
            return;
        }
        if (mStyleElements == null) {
            mStyleElements = new HashMap<>();
        }
        // A listener may apply another style meanwhile. Either one's element may then be the one
        // that shows, so both stay until the property is next applied.
        mStyleElements.keySet().removeIf(style::has);
        style.giveTo(this);
        takeStyle(style);
        nativeApplyStyle(handle, style.getHandle());
        style.forEachElement((name, element) ->
                mStyleElements.computeIfAbsent(name, key -> new ArrayList<>()).add(element));
        Reference.reachabilityFence(style);
    }

    /** Sets the properties that the engine leaves to the host object. A subclass adds its own. */
    protected void takeStyle(Style style) {
        style.takeInt("width", this::setWidth);
        style.takeInt("height", this::setHeight);
        takeLayoutConfig(style);
        style.takeElement("background_element", this::setBackground);
        style.takeElement("foreground_element", this::setForeground);
        if (style.has("translation_z") || style.has("altitude")) {
            ensureContourListener();
        }
        style.takeInt("padding", all -> setPadding(all, all, all, all));
        style.takeInt("left_padding", left -> setPadding(left, nativeGetPaddingTop(handle),
                nativeGetPaddingRight(handle), nativeGetPaddingBottom(handle)));
        style.takeInt("top_padding", top -> setPadding(nativeGetPaddingLeft(handle), top,
                nativeGetPaddingRight(handle), nativeGetPaddingBottom(handle)));
        style.takeInt("right_padding", right -> setPadding(nativeGetPaddingLeft(handle),
                nativeGetPaddingTop(handle), right, nativeGetPaddingBottom(handle)));
        style.takeInt("bottom_padding", bottom -> setPadding(nativeGetPaddingLeft(handle),
                nativeGetPaddingTop(handle), nativeGetPaddingRight(handle), bottom));
        style.takeInt("start_padding", start -> setPaddingRelative(start,
                nativeGetPaddingTop(handle), nativeGetPaddingEnd(handle),
                nativeGetPaddingBottom(handle)));
        style.takeInt("end_padding", end -> setPaddingRelative(nativeGetPaddingStart(handle),
                nativeGetPaddingTop(handle), end, nativeGetPaddingBottom(handle)));
    }

    void takeLayoutConfig(Style style) {
        ChildConfig<?> config = mLayoutConfig.withStyle(style, nativeIsRtl(handle));
        if (config != null) {
            setLayoutConfig(config);
        }
    }

    /**
     * Called by a container before it adds the component. `own` is a new config of the container's kind, or
     * null if it takes any kind. Always sets the engine's copy again, as the last container may have kept only
     * the size.
     */
    final void convertLayoutConfig(ChildConfig<?> own) {
        boolean fits = own == null || own.getClass() == mLayoutConfig.getClass();
        setLayoutConfig(fits ? mLayoutConfig : mLayoutConfig.convertTo(own));
    }

    /** Returns the element, or a copy of it if it shows states and is already used by another component. */
    final Element withOwnStates(Element element) {
        return element == null ? null : element.forComponent(this);
    }

    /** Null removes it. */
    public void setBackground(Element element) {
        mBackground = withOwnStates(element);  // first: the contour listener reads it
        nativeSetBackground(handle, handleOf(mBackground));
    }

    /** Null removes it. */
    public void setForeground(Element element) {
        mForeground = withOwnStates(element);
        nativeSetForeground(handle, handleOf(mForeground));
    }

    /** Null removes the mark. To replace a mark, remove it first: a second one is refused. */
    public void setCornerMark(CornerMark mark) {
        nativeSetCornerMark(handle, handleOf(mark));
        if (mark == null || mCornerMark == null) {
            mCornerMark = mark;
        }
    }

    /**
     * Pixels, MATCH_PARENT or MATCH_CONTENT. An item of a list needs a
     * {@link ListComponent.ListLayoutConfig} instead.
     */
    public void setSize(int width, int height) {
        setWidth(width);
        setHeight(height);
    }

    public void setWidth(int width) {
        mLayoutConfig.values[ChildConfig.WIDTH] = width;
        nativeSetWidth(handle, width);
    }

    public void setHeight(int height) {
        mLayoutConfig.values[ChildConfig.HEIGHT] = height;
        nativeSetHeight(handle, height);
    }

    /** 0 until the first layout, unless the size was set in pixels. */
    public int getWidth() {
        return nativeGetWidth(handle);
    }

    /** 0 until the first layout, unless the size was set in pixels. */
    public int getHeight() {
        return nativeGetHeight(handle);
    }

    /** The x in the parent, without the translation. */
    public int getLeft() {
        return nativeGetLeft(handle);
    }

    /** The y in the parent, without the translation. */
    public int getTop() {
        return nativeGetTop(handle);
    }

    /** Has no effect in a layout, which places its children itself. */
    public void setPosition(int x, int y) {
        nativeSetPosition(handle, x, y);
    }

    /** Called after each layout of the component, when `getWidth` and `getHeight` return its new size. */
    public void setLayoutRefreshedListener(LayoutRefreshedListener listener) {
        mLayoutRefreshedListener = listener;
        nativeSetOnLayoutRefreshListener(handle, listener);
    }

    public void setLayoutConfig(ChildConfig<?> config) {
        mLayoutConfig = config.clone();
        config.applyTo(handle);
        Reference.reachabilityFence(this);
    }

    public void setPadding(int left, int top, int right, int bottom) {
        nativeSetPadding(handle, left, top, right, bottom);
    }

    /** Start and end follow the layout direction. */
    public void setPaddingRelative(int start, int top, int end, int bottom) {
        nativeSetPaddingRelative(handle, start, top, end, bottom);
    }

    /** VISIBLE, INVISIBLE or HIDDEN. */
    public void setVisibility(int visibility) {
        nativeSetVisibility(handle, visibility);
    }

    public int getVisibility() {
        return nativeGetVisibility(handle);
    }

    /** The number, above 0, by which siblings' layout rules name this component. -1 removes it. */
    public void setId(int id) {
        nativeSetId(handle, id);
    }

    /** Also sets the direction of all children that have none of their own. */
    public void setRightToLeft(boolean rightToLeft) {
        nativeSetLayoutDirection(handle, rightToLeft ? 1 : 0);
    }

    /** Returns the direction in force, whether it is set here or in a parent. */
    public boolean isRightToLeft() {
        return nativeGetLayoutDirectionResolved(handle) == 1;
    }

    /** Returns x and y, as of the last frame. */
    public int[] getLocationOnScreen() {
        int[] location = new int[2];
        nativeGetLocationOnScreen(handle, location);
        return location;
    }

    /** Moves the drawing, not the layout. If an animator has moved the component, this moves it back. */
    public void setTranslation(float x, float y) {
        // The engine ignores a translation that the component has already.
        if (nativeGetContentPositionX(handle) != (int) (getLeft() + x)) {
            nativeSetTranslationX(handle, x + 1);
        }
        if (nativeGetContentPositionY(handle) != (int) (getTop() + y)) {
            nativeSetTranslationY(handle, y + 1);
        }
        nativeSetTranslationX(handle, x);
        nativeSetTranslationY(handle, y);
    }

    /** The higher of two siblings lies on top, and casts a shadow. */
    public void setTranslationZ(float z) {
        ensureContourListener();
        nativeSetTranslationZ(handle, z);
    }

    public float getTranslationX() {
        return nativeGetTranslationX(handle);
    }

    public float getTranslationY() {
        return nativeGetTranslationY(handle);
    }

    /** Two components with the same symbol are one shared element of a scene transition. */
    public void setTransitionSymbol(String symbol) {
        nativeSetTransitionSymbol(handle, symbol);
    }

    public void setRotation(float degrees) {
        nativeSetRotation(handle, degrees);
    }

    /**
     * Scales the drawing around the middle. The layout stays the same, and touches are still reported in
     * unscaled pixels.
     */
    public void setScale(float x, float y) {
        nativeSetScaleX(handle, x);
        nativeSetScaleY(handle, y);
    }

    public void setMinWidth(int width) {
        nativeSetMinWidth(handle, width);
    }

    public void setMinHeight(int height) {
        nativeSetMinHeight(handle, height);
    }

    /** From 0 to 1. Children fade one by one, so what a child covers shows through it. */
    public void setAlpha(float alpha) {
        nativeSetAlpha(handle, alpha);
    }

    /** The value of setAlpha, even while a transition shows the component paler. */
    public float getAlpha() {
        return nativeGetAlpha(handle);
    }

    /** Clips component and children to a rounded rectangle. Its shadow has that shape too. */
    public void setRoundedContour(float radius) {
        mContourListener = self -> {
            Contour contour = new Contour();
            Contour.nativeSetContourEncompassRect(contour.getHandle(),
                    0, 0, getWidth(), getHeight(), radius);
            Contour.nativeSetAlpha(contour.getHandle(), 255);
            nativeSetContour(handle, contour.getHandle());
            Reference.reachabilityFence(contour);
        };
        nativeSetOnContourRefreshedListener(handle, mContourListener);
        nativeSetClipToContourEnabled(handle, true);
    }

    /**
     * The shadow has the shape of the contour, or else of the background. It is cut off at the edge of a parent
     * that scrolls or has a rounded contour. `setTranslationZ` lifts the component further above its shadow.
     */
    public void setShadow(ShadowElement shadow, int color) {
        ensureContourListener();
        nativeSetShadowStyle(handle, shadow.getHandle());
        nativeSetShadowColor(handle, color);
        mShadow = shadow;
    }

    /** Without a contour listener, a shadow keeps the size that it was set for. */
    private void ensureContourListener() {
        if (mContourListener == null) {
            mContourListener = self -> nativeSetContourFromElement(handle, handleOf(mBackground));
            nativeSetOnContourRefreshedListener(handle, mContourListener);
        }
    }

    /** The task draws over the content, and again after each `invalidate`. */
    public void setDrawTask(DrawTask task) {
        if (mCanvas == null) {
            mCanvas = new Canvas();
        }
        mDrawTaskOverContent = task;
        nativeAddDrawTaskOverContent(handle, task, mCanvas.getHandle());
    }

    /**
     * A disabled component still takes touches and ignores them; they do not reach what lies below. It keeps
     * the focus, unless it is a text or a button. These get it back only when they are enabled again in the
     * same task, as in a form that refreshes itself.
     */
    public void setEnabled(boolean enabled) {
        long focused = nativeFindFocus(handle);
        nativeSetEnabled(handle, enabled);
        if (focused != 0 && !nativeIsFocused(focused)) {
            lostFocus = focused;
            EventHandler.current().postTask(() -> lostFocus = 0);
        } else if (lostFocus != 0 && nativeIsEnabled(lostFocus)) {
            giveBackFocus();
        }
    }

    public boolean isEnabled() {
        return nativeIsEnabled(handle);
    }

    /** Gives the focus back to `lostFocus`, unless another component has it by now or is about to get it. */
    private void giveBackFocus() {
        long root = lostFocus;
        for (long parent = root; parent != 0; parent = nativeGetParent(parent)) {
            root = parent;
        }
        long focused = nativeFindComingFocus(root);
        if (focused == 0 || focused == root) {  // the root takes a focus that is lost
            nativeRequestFocus(lostFocus);
        }
        lostFocus = 0;
    }

    public void setSelected(boolean selected) {
        nativeSetSelected(handle, selected);
    }

    public boolean isSelected() {
        return nativeIsSelected(handle);
    }

    /** Whether keys can give it the focus. */
    public void setFocusable(boolean focusable) {
        nativeSetFocusable(handle, focusable ? 8 : 0);
    }

    /**
     * Whether it can have the focus in touch mode too, as a text field does. The crown scrolls only a
     * component with the focus, so call this and `requestFocus` for it.
     */
    public void setTouchFocusable(boolean focusable) {
        nativeSetTouchFocusable(handle, focusable);
    }

    public boolean isFocused() {
        return nativeIsFocused(handle);
    }

    /**
     * Returns this component or the one in it that has the focus, or will get it with the next frame; null if
     * there is none. If a wheel of a picker has it, returns the picker.
     */
    public Component findFocus() {
        long focused = nativeFindComingFocus(handle);
        while (focused != 0 && CallbackHelper.find(focused) == null) {
            focused = nativeGetParent(focused);
        }
        return (Component) CallbackHelper.find(focused);
    }

    /**
     * Returns false in touch mode, unless setTouchFocusable(true). Before the first frame the request waits for
     * that frame; the latest request wins.
     */
    public boolean requestFocus() {
        return nativeRequestFocus(handle);
    }

    public void clearFocus() {
        nativeClearComingFocus(getHandle());
    }

    /** Moves the focus to a side, one of the FOCUS constants. Returns false when no component follows there. */
    public boolean moveFocus(int side) {
        return nativeFindRequestNextFocus(handle, side);
    }

    /**
     * The key of that side moves the focus from here to the component with this id, if that can take it.
     * Without this, an arrow goes to what is level with this component, or else to the nearest on that side,
     * which may be far up or down.
     */
    public void setNextFocus(int side, int id) {
        nativeSetUserNextFocus(handle, side, id);
    }

    /** Whether the focus is shown, by the focused state of background or foreground or else by a border. */
    public void setFocusedEffect(boolean enabled) {
        nativeSetFocusedEffect(handle, enabled);
    }

    /** Draws the component again with the next frame, and runs its draw task. */
    public void invalidate() {
        nativeInvalidate(handle);
    }

    /** No click follows once a second finger touches the component, or the finger has moved more than 8 dp in total. */
    public void setClickedListener(ClickedListener listener) {
        mClickedListener = listener;
        nativeSetOnClickCallback(handle, listener);
        releaseClicksIfNull(listener);
    }

    /** Delays single clicks by up to 300 ms. A double click is not reported as a click too. */
    public void setDoubleClickedListener(DoubleClickedListener listener) {
        mDoubleClickedListener = listener;
        nativeSetOnDoubleClickCallback(handle, listener);
        releaseClicksIfNull(listener);
    }

    /** No click follows a long click. */
    public void setLongClickedListener(LongClickedListener listener) {
        mLongClickedListener = listener;
        nativeSetOnLongClickCallback(handle, listener);
        releaseClicksIfNull(listener);
    }

    /**
     * Without a listener, the clicks go to what lies around. A component with the focus keeps them until the task
     * ends, since another listener may follow at once, as when a row is bound again.
     */
    private void releaseClicksIfNull(Object listener) {
        if (listener == null && nativeReleaseClicks(handle, false)) {
            EventHandler.current().postTask(() -> nativeReleaseClicks(handle, true));
        }
    }

    public void setFocusChangedListener(FocusChangedListener listener) {
        mFocusChangedListener = listener;
        nativeSetOnFocusChangedCallback(handle, listener);
    }

    /**
     * Called for the keys that edit, such as Ctrl+C, while the component has the focus and is enabled. If it
     * returns false, a menu's item with the same keys acts.
     */
    public void setEditEventListener(EditEventListener listener) {
        mEditEventListener = listener == null ? null : new EditsWhileEnabled(this, listener);
        nativeSetOnEditCallback(handle, mEditEventListener);
    }

    /** Called for keys while the component has the focus and is enabled. Return true for a key that it has used. */
    public void setKeyEventListener(KeyEventListener listener) {
        mKeyEventListener = listener == null ? null
                : (self, event) -> isEnabled() && listener.onKeyEvent(self, event);
        nativeSetOnKeyCallback(handle, mKeyEventListener);
    }

    /**
     * Called for the keys that the component with the focus has not used, whichever that is, and also while
     * this one is hidden.
     */
    public void setUnconsumedKeyEventListener(UnconsumedKeyEventListener listener) {
        mUnconsumedKeyEventListener = listener;
        nativeSetOnUnconsumedKeyCallback(handle, listener);
    }

    /** Called for each turn of a crown while the component is enabled. Return true for one that it has used. */
    public void setRotationEventListener(RotationEventListener listener) {
        mRotationEventListener = listener == null ? null
                : (self, event) -> isEnabled() && listener.onRotationEvent(self, event);
        nativeSetOnRotationCallback(handle, mRotationEventListener);
    }

    /** How far a crown or a wheel scrolls: by default 1, for a Picker 0.6. With 2 it scrolls twice as far. */
    public void setRotationSensitivity(float sensitivity) {
        nativeSetRotationSensitivity(handle, sensitivity);
    }

    /**
     * Reports every move of the fingers. Return true for action 1 (first finger down), or the rest of the
     * touch is not reported. The touch ends with action 6 when the component is removed, or when a scrolling
     * parent takes the drag. To prevent the latter, also set a dragged listener, even an empty one, with the
     * mode of the direction in which that parent scrolls, or refuse in the parent's can-accept-scroll listener.
     */
    public void setTouchListener(InnerTouchEventListener listener) {
        mInnerTouchListener = listener;
        nativeSetOnTouchEventCallback(handle, listener);
    }

    /** Called for each touch before the children get it. Return false to keep it from them. */
    public void setForwardTouchListener(InnerForwardTouchListener listener) {
        mInnerForwardTouchListener = listener;
        nativeSetOnForwardTouchCallback(handle, listener);
    }

    /**
     * The mode is one of the DRAG constants. When several components could take a drag, the mode decides before
     * their order: first DRAG_VERTICAL, then DRAG_HORIZONTAL, then DRAG_BOTH_WAYS. So a vertical scroller takes
     * upward and downward drags from a component in it that has DRAG_BOTH_WAYS, but not from one with
     * DRAG_VERTICAL.
     */
    public void setDraggedListener(int mode, DraggedListener listener) {
        mDraggedListener = listener;
        nativeSetOnDragCallback(handle, mode, listener);
    }

    /**
     * Call it in a long-clicked listener. The finger then carries `shadow`, a component without a parent, by
     * the point where it has pressed this one, until it is lifted. Returns whether a drag-and-drop listener
     * returned true for the start; the drag goes on either way. A selected text needs none of this: a long
     * press on it carries it to a field.
     */
    public boolean startDragAndDrop(Component shadow) {
        return nativeStartDragAndDrop(handle, shadow.getHandle());
    }

    /**
     * Called when something is carried over the component or dropped on it. While the component is disabled, only
     * LEFT and ENDED are reported.
     */
    public void setDragAndDropListener(InnerDragEventListener listener) {
        mInnerDragListener = listener == null ? null
                : (self, action, x, y) -> (isEnabled() || action == InnerDragEventListener.LEFT
                        || action == InnerDragEventListener.ENDED) && listener.onDrag(self, action, x, y);
        nativeSetDragCallback(handle, mInnerDragListener);
    }

    /** For a component that scrolls: decides which drags it may take, also from the components in it. */
    public void setCanAcceptScrollListener(CanAcceptScrollListener listener) {
        mCanAcceptScrollListener = listener;
        nativeSetCanAcceptScrollListener(handle, listener);
    }

    /** Reports how far the content has been scrolled, and when scrolling begins and ends. */
    public void setScrolledListener(ScrolledListener listener) {
        mScrolledListenerInternal = listener;
        nativeEnableScrolledListener(handle, listener != null);
    }

    /**
     * Reports two fingers that pinch or turn, and also Ctrl with the wheel over the component, and Ctrl with =
     * or - while it has the focus. Once one finger drags or scrolls, a second one starts no pinch. If the touch
     * is cancelled, `onScaleEnd` is not called. A disabled component is not zoomed.
     */
    public void setScaledListener(ScaledListener listener) {
        mScaledListener = listener == null ? null : new ScalesWhileEnabled(listener);
        nativeSetOnScaleCallback(handle, mScaledListener);
    }

    // What the engine asks and tells a bound component. -------------------------------------------

    /** The direction of the locale. */
    protected boolean isLayoutRtlFromContext() {
        return false;
    }

    /** Directions: 0 left to right, 1 right to left. */
    protected void resolveLayoutConfigFromNative(int direction) {}

    protected void onRtlPropertiesChangedFromNative(int direction) {}

    // Listeners. ----------------------------------------------------------------------------------

    public interface EstimateSizeListener {
        boolean onEstimateSize(int widthSpec, int heightSpec);
    }

    public interface ParentVisibilityChangedListener {
        void onParentVisibilityChanged(Component component, int visibility);
    }

    public interface ComponentStateChangedListener {
        void onComponentStateChanged(Component component, int state);
    }

    public interface ClickedListener {
        void onClick(Component component);
    }

    public interface DoubleClickedListener {
        void onDoubleClick(Component component);
    }

    /**
     * Drag and drop. The point is on the screen. The actions are:
     *
     * <ul>
     * <li>STARTED, MOVED and ENDED: reported to all components;
     * <li>ENTERED and LEFT: when the finger comes over the component or its children, and leaves them;
     * <li>DROPPED: reported to the innermost component there, then to those around it until one returns true. A
     * text field also gets the text that is dropped on it, unless its own listener returns true.
     * </ul>
     */
    public interface InnerDragEventListener {
        int STARTED = 1;
        int MOVED = 2;
        int ENTERED = 3;
        int LEFT = 4;
        int ENDED = 5;
        int DROPPED = 6;

        boolean onDrag(Component component, int action, float x, float y);
    }

    public interface KeyEventListener {
        boolean onKeyEvent(Component component, KeyEvent event);
    }

    public interface UnconsumedKeyEventListener {
        boolean onUnconsumedKeyEvent(Component component, KeyEvent event);
    }

    public interface MouseEventListener {
        boolean onMouseEvent(Component component, MouseEvent event);
    }

    public interface HoverEventListener {
        boolean onHoverEvent(Component component, MultimodalEvent event);
    }

    public interface ForwardHoverListener {
        boolean onForwardHover(Component component, MultimodalEvent event);
    }

    public interface InnerMousePointerListener {
        int onUpdatePointerStyle(Component component, MouseEvent event);
    }

    public interface RotationEventListener {
        boolean onRotationEvent(Component component, RotationEvent event);
    }

    /**
     * The action is 1 for the first finger down, 2 for the last one up, 3 for a move, 4 and 5 for a
     * further finger down and up, 6 when the touch ends without a result. `clipX` and `clipY` are the
     * corner of what is visible of the component, on the screen. The mask has a bit for the id of
     * each finger that is the component's own, and is 0 when all are.
     */
    public interface InnerTouchEventListener {
        boolean onTouchEvent(
                Component component, TouchEvent event, int clipX, int clipY, int action,
                int pointerMask);
    }

    public interface InnerForwardTouchListener {
        boolean onForwardTouch(
                Component component, TouchEvent event, int clipX, int clipY, int action,
                int pointerMask);
    }

    public interface InnerComputeInternalInsetsListener {
        void onComputeInternalInsets(InternalInsetsInfo info);
    }

    public interface CanAcceptScrollListener {
        /**
         * Return whether the component may take the drag. `direction` is where the finger moves: 1 up, 2 down,
         * 3 left, 4 right. `accepts` is what the component decides without a listener.
         */
        boolean canAcceptScroll(Component component, int direction, boolean accepts);
    }

    public interface LayoutRefreshedListener {
        void onRefreshed(Component component);
    }

    public interface ContourRefreshedListener {
        void onContourRefreshed(Component component);
    }

    public interface FocusChangedListener {
        void onFocusChange(Component component, boolean focused);
    }

    public interface AccessibilityFocusListener {
        void onAccessibilityFocus(Component component, int id, boolean focused);
    }

    public interface SpeechEventListener {
        boolean onSpeechEvent(Component component, SpeechEvent event);
    }

    public interface LongClickedListener {
        void onLongClicked(Component component);
    }

    public interface DrawTask {
        void onDraw(Component component, Canvas canvas);
    }

    public interface ScaledListener {
        void onScaleStart(Component component, ScaleInfo info);
        void onScaleUpdate(Component component, ScaleInfo info);
        void onScaleEnd(Component component, ScaleInfo info);
    }

    /** Turning the crown or the wheel is reported as a drag too, but without `onDragDown`. */
    public interface DraggedListener {
        default void onDragDown(Component component, DragInfo info) {}
        default void onDragStart(Component component, DragInfo info) {}
        default void onDragUpdate(Component component, DragInfo info) {}
        default void onDragEnd(Component component, DragInfo info) {}
        default void onDragCancel(Component component, DragInfo info) {}
        default boolean onDragPreAccept(Component component, int direction) {
            return true;
        }
    }

    /** Each method returns whether it has used the key. */
    public interface EditEventListener {
        default boolean onCopy() {
            return false;
        }

        default boolean onPaste() {
            return false;
        }

        default boolean onCut() {
            return false;
        }

        default boolean onUndo() {
            return false;
        }

        default boolean onSelectAll() {
            return false;
        }

        /** Backspace. */
        default boolean onDelete() {
            return false;
        }

        default boolean onForwardDelete() {
            return false;
        }
    }

    private static final class ScalesWhileEnabled implements ScaledListener {
        private final ScaledListener listener;
        private boolean isScaling;

        ScalesWhileEnabled(ScaledListener listener) {
            this.listener = listener;
        }

        @Override
        public void onScaleStart(Component self, ScaleInfo info) {
            isScaling = self.isEnabled();
            if (isScaling) {
                listener.onScaleStart(self, info);
            }
        }

        @Override
        public void onScaleUpdate(Component self, ScaleInfo info) {
            if (isScaling && self.isEnabled()) {
                listener.onScaleUpdate(self, info);
            }
        }

        @Override
        public void onScaleEnd(Component self, ScaleInfo info) {
            if (isScaling) {
                isScaling = false;
                listener.onScaleEnd(self, info);
            }
        }
    }

    private record EditsWhileEnabled(Component self, EditEventListener listener)
            implements EditEventListener {
        @Override
        public boolean onCopy() {
            return self.isEnabled() && listener.onCopy();
        }

        @Override
        public boolean onPaste() {
            return self.isEnabled() && listener.onPaste();
        }

        @Override
        public boolean onCut() {
            return self.isEnabled() && listener.onCut();
        }

        @Override
        public boolean onUndo() {
            return self.isEnabled() && listener.onUndo();
        }

        @Override
        public boolean onSelectAll() {
            return self.isEnabled() && listener.onSelectAll();
        }

        @Override
        public boolean onDelete() {
            return self.isEnabled() && listener.onDelete();
        }

        @Override
        public boolean onForwardDelete() {
            return self.isEnabled() && listener.onForwardDelete();
        }
    }

    public interface ScrolledListener {
        void onContentScrolled(Component component, int x, int y, int oldX, int oldY);

        /** 0 at rest, 1 while a finger drags, 2 while the content glides on. */
        default void scrolledStageUpdate(Component component, int state) {}
    }

    public interface BindStateChangedListener {
        void onComponentBoundToWindow(Component component);
        void onComponentUnboundFromWindow(Component component);
    }

    public interface ComponentObserverManager {
        void onChange(String property, int[] values);
    }

    /** What the content tells its window about the room that it takes. */
    public record InternalInsetsInfo(Rect first, Rect second, Rect third, int kind) {}

    // Each installs what is in the listener's field, or removes it for null.
    public native void nativeRegisterEstimateSize(long handle, EstimateSizeListener listener);
    public native void nativeSetOnParentVisibilityChangedCallback(
            long handle, ParentVisibilityChangedListener listener);
    public native void nativeSetOnComponentStateChangedListener(
            long handle, ComponentStateChangedListener listener);
    public native void nativeSetOnClickCallback(long handle, ClickedListener listener);
    public native void nativeSetOnDoubleClickCallback(long handle, DoubleClickedListener listener);
    public native void nativeSetDragCallback(long handle, InnerDragEventListener listener);
    public native void nativeSetOnKeyCallback(long handle, KeyEventListener listener);
    public native void nativeSetOnUnconsumedKeyCallback(
            long handle, UnconsumedKeyEventListener listener);
    public native void nativeSetOnMouseCallback(long handle, MouseEventListener listener);
    public native void nativeSetOnHoverCallback(long handle, HoverEventListener listener);
    public native void nativeSetOnForwardHoverCallback(long handle, ForwardHoverListener listener);
    public native void nativeSetOnUpdatePointerStyleCallback(
            long handle, InnerMousePointerListener listener);
    public native void nativeSetOnRotationCallback(long handle, RotationEventListener listener);
    public native void nativeSetOnTouchEventCallback(long handle, InnerTouchEventListener listener);
    public native void nativeSetOnForwardTouchCallback(
            long handle, InnerForwardTouchListener listener);
    public native void nativeSetComputeInternalInsetsListener(
            long handle, InnerComputeInternalInsetsListener listener);
    public native void nativeSetCanAcceptScrollListener(
            long handle, CanAcceptScrollListener listener);
    public native void nativeSetOnLayoutRefreshListener(
            long handle, LayoutRefreshedListener listener);
    public native void nativeSetOnContourRefreshedListener(
            long handle, ContourRefreshedListener listener);
    public native void nativeSetOnFocusChangedCallback(long handle, FocusChangedListener listener);
    public native void nativeSetBarrierfreeFocusCallback(
            long handle, AccessibilityFocusListener listener);
    public native void nativeSetOnVoiceEventCallback(long handle, SpeechEventListener listener);
    public native void nativeSetOnLongClickCallback(long handle, LongClickedListener listener);
    /** A task records into the canvas. Keep that alive. */
    public native void nativeAddDrawTaskUnderContent(long handle, DrawTask task, long canvas);
    public native void nativeAddDrawTaskOverContent(long handle, DrawTask task, long canvas);
    public native void nativeSetOnScaleCallback(long handle, ScaledListener listener);
    /** The mode is one of the DRAG constants, or 0 for none. */
    public native void nativeSetOnDragCallback(long handle, int mode, DraggedListener listener);
    public native void nativeSetOnEditCallback(long handle, EditEventListener listener);
    public native void nativeEnableScrolledListener(long handle, boolean enable);
    /** Each call adds a pair of callbacks; the position is that among the pairs that are left. */
    public native void nativeAddBindStateChangeCallback(long handle);
    public native void nativeRemoveBindStateChangeCallback(long handle, int position);
    public native void nativeSubscribeRtlPropertiesChangedCallback(long handle);
    public native void nativeUnsubscribeRtlPropertiesChangedCallback(long handle);

    // Identity, host binding, style and saved state. ----------------------------------------------

    public static native long nativeGetComponentHandle();
    public native void nativeSetId(long handle, int id);
    public native int nativeGetId(long handle);
    public native void nativeSetName(long handle, String name);
    public native String nativeGetName(long handle);
    public native void nativeSetContentDescription(long handle, String text);
    public native String nativeGetContentDescription(long handle);
    public native void nativeSetTransitionSymbol(long handle, String symbol);
    /** From now on this object, not a style, sets the layout configuration, elements and fonts. */
    public native void nativeObjectBind(long handle);
    public native void nativeApplyStyle(long handle, long style);
    public native void nativeSetObserverManager(long handle);
    // `state` is the handle of a ComponentSaveState.
    public native void nativeOnSaveState(long handle, long state);
    public native void nativeOnRestoreState(long handle, long state);

    // Size, frame and position. -------------------------------------------------------------------

    /** Pixels, MATCH_PARENT or MATCH_CONTENT. */
    public native void nativeSetWidth(long handle, int width);
    public native int nativeGetWidth(long handle);
    public native void nativeSetHeight(long handle, int height);
    public native int nativeGetHeight(long handle);
    public native void nativeSetMinWidth(long handle, int width);
    public native int nativeGetMinWidth(long handle);
    public native void nativeSetMinHeight(long handle, int height);
    public native int nativeGetMinHeight(long handle);
    public native void nativeSetLeft(long handle, int left);
    public native int nativeGetLeft(long handle);
    public native void nativeSetTop(long handle, int top);
    public native int nativeGetTop(long handle);
    public native void nativeSetRight(long handle, int right);
    public native int nativeGetRight(long handle);
    public native void nativeSetBottom(long handle, int bottom);
    public native int nativeGetBottom(long handle);
    public native void nativeSetPositionX(long handle, int x);
    public native void nativeSetPositionY(long handle, int y);
    public native boolean nativeIsBoundToWindow(long handle);
    public native void nativeSetComponentSize(long handle, int width, int height);
    public native int[] nativeGetComponentSize(long handle);
    public native void nativeSetComponentPosition(
            long handle, int left, int top, int right, int bottom);
    public native void nativeSetHorizontalPosition(long handle, int left, int right);
    public native void nativeSetVerticalPosition(long handle, int top, int bottom);
    // The next three natives return what their setters take.
    public native int[] nativeGetComponentPosition(long handle);
    public native int[] nativeGetHorizontalPosition(long handle);
    public native int[] nativeGetVerticalPosition(long handle);
    public native void nativeSetPosition(long handle, int x, int y);
    /** Moves what is shown and not the frame. Fractions are cut off. */
    public native void nativeSetContentPosition(long handle, float x, float y);
    public native void nativeSetContentPositionX(long handle, float x);
    public native void nativeSetContentPositionY(long handle, float y);
    public native float nativeGetContentPositionX(long handle);
    public native float nativeGetContentPositionY(long handle);

    // Measuring and layout, which the host calls estimating and arranging. ------------------------

    public native void nativeEstimateSize(long handle, int widthSpec, int heightSpec);
    public native void nativeSetEstimatedSize(long handle, int width, int height);
    public native int nativeGetEstimatedWidth(long handle);
    public native int nativeGetEstimatedHeight(long handle);
    public native void nativeRequestLayout(long handle);
    public native void nativeInvalidate(long handle);
    public native int nativeGetBaseLine(long handle);
    public native void nativeArrange(long handle, int x, int y, int width, int height);
    /** The kind, then three rectangles as left, top, right, bottom. */
    public native void nativeUpdateInternalInsets(long handle, int[] insets);

    // Padding and layout direction. ---------------------------------------------------------------

    public native void nativeSetPadding(long handle, int left, int top, int right, int bottom);
    public native void nativeSetPaddingRelative(
            long handle, int start, int top, int end, int bottom);
    public native int nativeGetPaddingLeft(long handle);
    public native int nativeGetPaddingStart(long handle);
    public native int nativeGetPaddingTop(long handle);
    public native int nativeGetPaddingRight(long handle);
    public native int nativeGetPaddingEnd(long handle);
    public native int nativeGetPaddingBottom(long handle);
    /** 0 left to right, 1 right to left, 2 as the parent, 3 as the locale. */
    public native void nativeSetLayoutDirection(long handle, int direction);
    public native int nativeGetLayoutDirection(long handle);
    public native int nativeGetLayoutDirectionResolved(long handle);
    public native boolean nativeIsRtl(long handle);

    // On the screen, as of the last frame. --------------------------------------------------------

    public native boolean nativeIsIdentityMatrix(long handle);
    public native void nativeGetMatrix(long handle, long matrix);
    public native void nativeGetLocationOnScreen(long handle, int[] out);
    // The next three natives write their rectangle also when they return false.
    public native boolean nativeGetLocalVisibleRect(long handle, Rect out);
    public native boolean nativeGetWindowVisibleRect(long handle, Rect out);
    public native boolean nativeGetVisibleRectOnScreen(long handle, Rect out, int[] outOffset);

    // Transforms and alpha. -----------------------------------------------------------------------

    public native void nativeSetRotation(long handle, float degrees);
    public native float nativeGetRotation(long handle);
    public native void nativeSetPivotX(long handle, float x);
    public native float nativeGetPivotX(long handle);
    public native void nativeSetPivotY(long handle, float y);
    public native float nativeGetPivotY(long handle);
    public native void nativeSetScaleX(long handle, float scale);
    public native float nativeGetScaleX(long handle);
    public native void nativeSetScaleY(long handle, float scale);
    public native float nativeGetScaleY(long handle);
    public native void nativeSetTranslationX(long handle, float x);
    public native float nativeGetTranslationX(long handle);
    public native void nativeSetTranslationY(long handle, float y);
    public native float nativeGetTranslationY(long handle);
    public native void nativeSetTranslationZ(long handle, float z);
    public native float nativeGetTranslationZ(long handle);
    public native void nativeSetAltitude(long handle, float altitude);
    public native float nativeGetAltitude(long handle);
    public native void nativeSetAlpha(long handle, float alpha);
    public native float nativeGetAlpha(long handle);
    public native boolean nativeHasOverlaps(long handle);

    // Background, foreground and content. Keep the elements alive. --------------------------------

    public native void nativeSetBackground(long handle, long element);
    public native void nativeSetForeground(long handle, long element);
    public native void nativeSetForegroundGravity(long handle, int gravity);
    public native int nativeGetForegroundGravity(long handle);
    public native void nativeSetContentEnable(long handle, boolean enabled);
    public native boolean nativeGetContentEnable(long handle);
    /**
     * Draws the component, and all in it, into a canvas that has a texture. Leaves out shadows and what draw tasks
     * have drawn, and replaces the matrix of the canvas.
     */
    public native void nativeDraw(long handle, long canvas);

    // Contour, clip and shadow. -------------------------------------------------------------------

    // The next three natives are for a ContourRefreshedListener. The contour is copied.
    public native void nativeSetContour(long handle, long contour);
    public native void nativeSetContourFromElement(long handle, long element);
    public native void nativeSetDefaultContour(long handle, int type);
    public native void nativeRefreshContour(long handle);
    public native void nativeSetClipToContourEnabled(long handle, boolean enabled);
    public native boolean nativeIsClipToContourEnabled(long handle);
    public native void nativeSetClipEnabled(long handle, boolean enabled);
    public native boolean nativeGetClipEnabled(long handle);
    public native void nativeSetCornerRadius(long handle, float radius);
    public native float nativeGetCornerRadius(long handle);
    public native void nativeSetShadowColor(long handle, int color);
    public native int nativeGetShadowColor(long handle);
    public native void nativeSetShadowStyle(long handle, long element);
    /** Eight values; any other number changes nothing. */
    public native void nativeSetCornerRadii(long handle, float[] radii);
    public native float[] nativeGetCornerRadii(long handle);
    /** Elevation, ambient alpha, spot alpha, offset downwards. */
    public native void nativeSetShadowEffectParams(long handle, float[] params);

    // Fade edges and the corner mark. -------------------------------------------------------------

    public native void nativeSetFadeEffectBoundaryWidth(long handle, int width);
    public native int nativeGetFadeEffectBoundaryWidth(long handle);
    public native void nativeSetFadeEffectColor(long handle, int color);
    public native int nativeGetFadeEffectColor(long handle);
    public native void nativeSetBoundaryFadeEffectEnable(long handle, boolean enabled);
    public native boolean nativeGetBoundaryFadeEffectEnable(long handle);
    public native void nativeSetCornerMark(long handle, long mark);
    public native void nativeEnableCornerMark(long handle, boolean enabled);
    /** Sides: 0 left, 1 top, 2 right, 3 bottom. */
    public native float nativeGetBoundaryFadeEffectRate(long handle, int side);

    // State. --------------------------------------------------------------------------------------

    /** VISIBLE, INVISIBLE or HIDDEN. */
    public native void nativeSetVisibility(long handle, int visibility);
    public native int nativeGetVisibility(long handle);
    public native boolean nativeIsComponentDisplayed(long handle);
    public native void nativeSetEnabled(long handle, boolean enabled);
    public native boolean nativeIsEnabled(long handle);
    public native void nativeSetSelected(long handle, boolean selected);
    public native boolean nativeIsSelected(long handle);
    public native void nativeSetPressed(long handle, boolean pressed);
    public native boolean nativeIsPressed(long handle);

    // Clicks, gestures, sound and vibration. ------------------------------------------------------

    public native void nativeSetClickable(long handle, boolean clickable);
    public native boolean nativeIsClickable(long handle);
    public native void nativeSetLongClickable(long handle, boolean clickable);
    /**
     * Stops taking the kinds of clicks whose listener has been removed; during a press, once that is over. Unless
     * `mayEndThem`, a component with the focus keeps taking them, and the call returns true.
     */
    public native boolean nativeReleaseClicks(long handle, boolean mayEndThem);
    public native boolean nativeIsLongClickOn(long handle);
    public native boolean nativePerformClick(long handle);
    public native boolean nativeExecuteLongClick(long handle);
    public native boolean nativeExecuteDoubleClick(long handle);
    public native boolean nativePerformScale(long handle);
    public native boolean nativePerformNewDrag(long handle);
    public native void nativeSetGesturePriorityCallback(long handle, int gesture, int priority);
    public native int nativeGetGesturePriorityCallback(long handle, int gesture);
    public native void nativeSetDragAcceptAngle(long handle, float degrees);
    public native float nativeGetDragAcceptAngle(long handle);
    public native void nativeRequestForceForwardTouchEvent(long handle, boolean force);
    public native void nativeSetSoundEnable(long handle, boolean enabled);
    public native boolean nativeIsSoundEnable(long handle);
    public native void nativePlaySound(long handle, int sound);
    public native void nativeSetVibrationEffectEnabled(long handle, boolean enabled);
    public native boolean nativeIsVibrationEffectEnabled(long handle);
    public native void nativeSetRotationSensitivity(long handle, float sensitivity);
    public native float nativeGetRotationSensitivity(long handle);
    /**
     * The component may leave its container meanwhile. It and the shadow are held until the drag ends. A
     * window has one drag at a time: another one that starts ends it.
     */
    public native boolean nativeStartDragAndDrop(long handle, long shadow);

    // Focus and its border. -----------------------------------------------------------------------

    /** 0 never, 4 while it is clickable, 8 always. */
    public native void nativeSetFocusable(long handle, int mode);
    public native int nativeGetFocusable(long handle);
    public native boolean nativeIsFocusable(long handle);
    public native void nativeSetTouchFocusable(long handle, boolean focusable);
    public native boolean nativeIsTouchFocusable(long handle);
    public native boolean nativeIsFocused(long handle);
    public native boolean nativeHasFocus(long handle);
    public native boolean nativeRequestFocus(long handle);
    public native void nativeClearFocus(long handle);
    /** Also cancels the request of a component in this one that would get the focus with the next frame. */
    public native void nativeClearComingFocus(long handle);
    public native long nativeFindFocus(long handle);
    /** Returns the component that has the focus or will get it with the next frame. */
    public native long nativeFindComingFocus(long handle);
    public native long nativeGetParent(long handle);
    /** Sides: 0 left, 1 up, 2 right, 3 down, 4 next, 5 previous, 6 in, 7 out. */
    public native long nativeFindNextFocus(long handle, int side);
    public native boolean nativeFindRequestNextFocus(long handle, int side);
    public native void nativeSetUserNextFocus(long handle, int side, int id);
    public native int nativeGetUserNextFocus(long handle, int side);
    public native void nativeSetFocusedEffect(long handle, boolean enabled);
    public native boolean nativeHasFocusedEffect(long handle);
    public native void nativeSetFocusBorderEnable(long handle, boolean enabled);
    public native boolean nativeGetFocusBorderEnable(long handle);
    public native void nativeSetFocusBorderWidth(long handle, int width);
    public native int nativeGetFocusBorderWidth(long handle);
    public native void nativeSetFocusBorderPadding(long handle, int padding);
    public native int nativeGetFocusBorderPadding(long handle);
    public native void nativeShowFocusBorder(long handle);
    public native void nativeHideFocusBorder(long handle);
    /** Eight values; any other number changes nothing. */
    public native void nativeSetFocusBorderRadii(long handle, float[] radii);
    public native float[] nativeGetFocusBorderRadii(long handle);

    // Scrolling and scroll bars. ------------------------------------------------------------------

    public native void nativeScrollTo(long handle, int x, int y);
    public native void nativeScrollBy(long handle, int dx, int dy);
    public native int nativeGetScrollX(long handle);
    public native int nativeGetScrollY(long handle);
    public native int nativeGetScrollState(long handle);
    /** Directions: 1 up, 2 down, 3 left, 4 right. */
    public native boolean nativeCanScroll(long handle, int direction);
    public native void nativeSetAxisXScrollBarEnabled(long handle, boolean enabled);
    public native boolean nativeIsAxisXScrollBarEnabled(long handle);
    public native void nativeSetAxisYScrollBarEnabled(long handle, boolean enabled);
    public native boolean nativeIsAxisYScrollBarEnabled(long handle);
    public native void nativeSetScrollbarFadingEnabled(long handle, boolean enabled);
    public native boolean nativeIsScrollbarFadingOn(long handle);
    public native void nativeSetScrollbarFadingDelay(long handle, int milliseconds);
    public native int nativeGetScrollbarFadingDelay(long handle);
    public native void nativeSetScrollbarFadingDuration(long handle, int milliseconds);
    public native int nativeGetScrollbarFadingDuration(long handle);
    public native void nativeSetScrollbarColor(long handle, int color);
    public native int nativeGetScrollbarColor(long handle);
    public native void nativeSetScrollbarBackgroundColor(long handle, int color);
    public native int nativeGetScrollbarBackgroundColor(long handle);
    public native void nativeSetScrollbarThickness(long handle, int thickness);
    public native int nativeGetScrollbarThickness(long handle);
    public native void nativeSetScrollbarOverlapEnabled(long handle, boolean enabled);
    public native boolean nativeIsScrollbarOverlapEnabled(long handle);
    public native void nativeSetScrollbarRoundRect(long handle, boolean round);
    public native boolean nativeGetScrollbarRoundRect(long handle);
    public native void nativeSetScrollbarRadius(long handle, float radius);
    public native float nativeGetScrollbarRadius(long handle);
    public native void nativeSetScrollbarStartAngle(long handle, float degrees);
    public native float nativeGetScrollbarStartAngle(long handle);
    public native void nativeSetScrollbarSweepAngle(long handle, float degrees);
    public native float nativeGetScrollbarSweepAngle(long handle);
    public native void nativeSetCentralScrollMode(long handle, boolean central);
    public native boolean nativeGetCentralScrollMode(long handle);
    /** The shape of the screen: 0 as the parent, 1 rectangular, 2 oval. */
    public native void nativeSetMode(long handle, int mode);
    public native int nativeGetMode(long handle);
    public native int nativeGetModeResolved(long handle);
    /** 0 by the mode, 1 straight, 2 rounded. */
    public native void nativeSetScrollBarMode(long handle, int mode);
    public native int nativeGetScrollBarMode(long handle);
    public native void nativeSetCenterZoomFactor(long handle, float x, float y);
    public native float[] nativeGetCenterZoomFactor(long handle);

    // Voice and gesture events. -------------------------------------------------------------------

    public native void nativeSubscribeVoiceEvent(long handle);
    public native void nativeUnsubscribeVoiceEvents(long handle);
    public native void nativeCreateVoiceEvent(long handle, String speech, int scene, boolean flag);
    public native void nativeSetSynonyms(long handle, String[] synonyms);
    public native void nativeSetBadgeInfo(long handle, String[] keys, String[] values);
    /** Only the low 16 bits of `value` count. */
    public native void nativeCreateGestureEvent(long handle, int kind, int value, boolean flag);
    public native void nativeSubscribeGestureEvent(long handle);
    public native void nativeUnsubscribeGestureEvents(long handle);

    // Accessibility. ------------------------------------------------------------------------------

    public native void nativeSetAccessibility(long handle, int mode);
    public native int nativeGetAccessibility(long handle);
    public native void nativeSetBarrierfreeDescription(long handle, String text);
    public native String nativeGetBarrierfreeDescription(long handle);
    public native void nativeAnnounceAccessibility(long handle, String text);
    public native void nativeNotifyAccessibility(long handle, int type);

    static final class ComponentCleaner {
        static native void nativeComponentRelease(long handle);
    }
}
