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
 * A rectangle on the screen. Its parent measures and places it; it draws itself and receives input. Create
 * and use it on the UI thread. Lengths are pixels, colours are ARGB numbers. A plain Component has no
 * content: with MATCH_CONTENT it takes all the space that its parent offers.
 *
 * <p>After a touch or a turn of the crown, the window is in touch mode: only components with
 * `setTouchFocusable(true)` can have the focus. A key ends touch mode. In the windows of `kivo.qor.desktop`
 * the mouse acts as a finger, so a mouse click also begins touch mode.
 *
 * <p>Methods whose names begin with `native`, and public fields whose names begin with `m`, are the engine's
 * interface; an application rarely needs them. With handle 0 these methods do nothing, and return 0, false or
 * null. Some listeners have no setter here: store such a listener in its field, and pass it to the native
 * that takes its type.
 */
public class Component extends NativeObject {
    /** A width or height: as large as the parent allows. */
    public static final int MATCH_PARENT = -1;
    /** A width or height: as large as the content needs. */
    public static final int MATCH_CONTENT = -2;

    /** The component is drawn, as by default. */
    public static final int VISIBLE = 0;
    /** The component is not drawn. Its space stays free. */
    public static final int INVISIBLE = 1;
    /** The component is not drawn, and takes no space in the layout. */
    public static final int HIDDEN = 2;

    /** For `moveFocus` and `setNextFocus`: to the left, as with the left arrow key. */
    public static final int FOCUS_LEFT = 0;
    /** For `moveFocus` and `setNextFocus`: up, as with the up arrow key. */
    public static final int FOCUS_UP = 1;
    /** For `moveFocus` and `setNextFocus`: to the right, as with the right arrow key. */
    public static final int FOCUS_RIGHT = 2;
    /** For `moveFocus` and `setNextFocus`: down, as with the down arrow key. */
    public static final int FOCUS_DOWN = 3;
    /** For `moveFocus` and `setNextFocus`: to the next component, as with Tab. */
    public static final int FOCUS_NEXT = 4;
    /** For `moveFocus` and `setNextFocus`: to the previous component, as with Shift and Tab. */
    public static final int FOCUS_PREVIOUS = 5;

    /** For `setDraggedListener`: drags in any direction. */
    public static final int DRAG_BOTH_WAYS = 1;
    /** For `setDraggedListener`: drags to the left and right. */
    public static final int DRAG_HORIZONTAL = 2;
    /** For `setDraggedListener`: drags up and down. */
    public static final int DRAG_VERTICAL = 3;

    // Modes of `nativeSetFocusable`.
    private static final int NEVER_FOCUSABLE = 0;
    private static final int ALWAYS_FOCUSABLE = 8;

    /** A mode of `nativeSetScrollBarMode`. */
    private static final int ARC_SCROLL_BAR = 2;

    /** The native handle, under the name by which the engine reads it. */
    protected final long mNativeComponentPtr;

    // The listeners. The engine reads each from its field at every call, under this name.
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
    private Element background;
    private Element foreground;
    private Element shadow;
    private Canvas canvas;
    private CornerMark cornerMark;
    /** The elements that styles have set, by the name of the property. Null until a style is applied. */
    private Map<String, List<Element>> styleElements;
    /** The component's own copy of its layout config, of which a style may change some values. */
    ChildConfig<?> mLayoutConfig =
            new ComponentContainer.LayoutConfig(MATCH_CONTENT, MATCH_CONTENT);

    /** Creates a component without content, to show an element or what a draw task draws. */
    public Component() {
        this(self -> nativeGetComponentHandle());
    }

    /** For a subclass: `create` calls the native that creates the engine's object, and returns its handle. */
    protected Component(ToLongFunction<NativeObject> create) {
        this(create, Component::release);
    }

    /**
     * For a subclass that has more to clean up: `cleaner` gets the handle, and finally releases the engine's object,
     * usually by `release`.
     */
    protected Component(ToLongFunction<NativeObject> create, LongConsumer cleaner) {
        super(create, cleaner);
        mNativeComponentPtr = handle;
        CallbackHelper.add(handle, this);
        nativeObjectBind(handle);
    }

    /**
     * Has the engine's object destroyed on the UI thread. Can be called from any thread. A cleaner calls it at its
     * end. An application can call it before the component is collected, and must not use the component afterwards.
     */
    protected static void release(long handle) {
        // For an application, `releaseNow` runs the cleaner, which calls this method again.
        boolean hasRunCleaner = CallbackHelper.find(handle) instanceof Component component && component.releaseNow();
        if (!hasRunCleaner) {
            ComponentCleaner.nativeComponentRelease(handle);
        }
    }

    /**
     * Sets the properties of the style that this class has, see doc/styles.md, and ignores the others. Later
     * changes of the style have no effect until you apply it again. Null does nothing.
     */
    public void applyStyle(Style style) {
        if (style == null) {
            return;
        }
        if (styleElements == null) {
            styleElements = new HashMap<>();
        }
        // Forget the elements that this style replaces. This comes first, because a listener that is called below may
        // apply another style, which adds elements of its own. The component then shows one of the two, so both stay
        // alive until a style sets the property again.
        styleElements.keySet().removeIf(style::has);
        style.copySharedElementsFor(this);  // an element shows the state of only one component
        takeStyle(style);
        nativeApplyStyle(handle, style.getHandle());
        style.forEachElement((name, element) ->
                styleElements.computeIfAbsent(name, key -> new ArrayList<>()).add(element));
        Reference.reachabilityFence(style);
    }

    /** Sets the properties that the engine leaves to the host object. A subclass overrides it to add its own. */
    protected void takeStyle(Style style) {
        style.takeInt("width", this::setWidth);
        style.takeInt("height", this::setHeight);
        takeLayoutConfig(style);
        style.takeElement("background_element", this::setBackground);
        style.takeElement("foreground_element", this::setForeground);
        if (style.has("translation_z") || style.has("altitude")) {
            ensureContourListener();  // the engine sets these two, and they cast a shadow
        }
        takePaddings(style);
    }

    private void takePaddings(Style style) {
        style.takeInt("padding", this::setPadding);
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

    /**
     * Changes the layout config by the margins, the alignment, the weight and the rules of the
     * style.
     */
    void takeLayoutConfig(Style style) {
        ChildConfig<?> config = mLayoutConfig.withStyle(style, nativeIsRtl(handle));
        if (config != null) {
            setLayoutConfig(config);
        }
    }

    /**
     * Converts the layout config to the kind that a container reads, before the container adds the
     * component. `newConfig` is a new config of that kind, or null if any kind will do. Sets the
     * engine's copy in either case, since the last container may have kept only the size there.
     */
    final void convertLayoutConfig(ChildConfig<?> newConfig) {
        boolean fits = newConfig == null || newConfig.getClass() == mLayoutConfig.getClass();
        setLayoutConfig(fits ? mLayoutConfig : mLayoutConfig.convertTo(newConfig));
    }

    /**
     * Returns the element, or a copy if the element shows states and another component uses it
     * already. So each component shows its own states.
     */
    final Element copyIfStatesAreShared(Element element) {
        return element == null ? null : element.forComponent(this);
    }

    /**
     * Sets what is drawn behind the content, for example a ShapeElement. It fills the component, padding
     * included. With MATCH_CONTENT, the component is at least as large as a picture there. Null removes it.
     */
    public void setBackground(Element element) {
        background = copyIfStatesAreShared(element);  // before the native, since the contour listener reads it
        nativeSetBackground(handle, handleOf(background));
    }

    /** Sets what is drawn on top of the content and the children. It fills the component. Null removes it. */
    public void setForeground(Element element) {
        foreground = copyIfStatesAreShared(element);
        nativeSetForeground(handle, handleOf(foreground));
    }

    /**
     * Shows a mark in the upper left corner, or in the upper right one if the layout direction is right to
     * left. To replace a mark, remove it first with null: a second one is refused.
     */
    public void setCornerMark(CornerMark mark) {
        nativeSetCornerMark(handle, handleOf(mark));
        if (mark == null || cornerMark == null) {  // else the engine has refused the mark
            cornerMark = mark;
        }
    }

    /**
     * Sets width and height: pixels, MATCH_PARENT or MATCH_CONTENT, which is the default. A ListComponent ignores the
     * size of its items when it is set like this: call `setLayoutConfig` with a {@link
     * ListComponent.ListLayoutConfig}.
     */
    public void setSize(int width, int height) {
        setWidth(width);
        setHeight(height);
    }

    /** Sets the width: pixels, MATCH_PARENT or MATCH_CONTENT. */
    public void setWidth(int width) {
        mLayoutConfig.values[ChildConfig.WIDTH] = width;
        nativeSetWidth(handle, width);
    }

    /** Sets the height: pixels, MATCH_PARENT or MATCH_CONTENT. */
    public void setHeight(int height) {
        mLayoutConfig.values[ChildConfig.HEIGHT] = height;
        nativeSetHeight(handle, height);
    }

    /** Returns the width in pixels. Until the first layout it is 0, unless the size was set in pixels. */
    public int getWidth() {
        return nativeGetWidth(handle);
    }

    /** Returns the height in pixels. Until the first layout it is 0, unless the size was set in pixels. */
    public int getHeight() {
        return nativeGetHeight(handle);
    }

    /**
     * Returns the distance of the left edge from the parent's content, in pixels. The parent's padding and this
     * component's translation are not included. For an item of a ListComponent, it is the distance from the edge of
     * the list.
     */
    public int getLeft() {
        return nativeGetLeft(handle);
    }

    /**
     * Returns the distance of the top edge from the parent's content, in pixels, as `getLeft` does for the
     * left edge.
     */
    public int getTop() {
        return nativeGetTop(handle);
    }

    /**
     * Moves the component to this place in its parent's content, in pixels. This is for a parent that is a
     * PositionLayout or a plain ComponentContainer. Other layouts place their children themselves.
     */
    public void setPosition(int x, int y) {
        nativeSetPosition(handle, x, y);
    }

    /** Returns the width that the component has measured for itself, in pixels. Its parent may give it another one. */
    public int getEstimatedWidth() {
        return nativeGetEstimatedWidth(handle);
    }

    /** Returns the height that the component has measured for itself, in pixels. Its parent may give it another one. */
    public int getEstimatedHeight() {
        return nativeGetEstimatedHeight(handle);
    }

    /**
     * Gives the component this place in its parent's content and this size, in pixels. Call it only where you place
     * children yourself: in `setArrangeListener` or in a {@link kivo.qor.components.flex.FlexContainer}.
     */
    public void arrange(int x, int y, int width, int height) {
        nativeArrange(handle, x, y, width, height);
    }

    /**
     * Sets a listener that is called after each layout of the component, when `getWidth` and `getHeight` return its
     * new size. Null removes the listener.
     *
     * <p>Change components there only if the size differs from that of the last call. Many setters lead to another
     * layout even if they change nothing, and the listener would be called without end.
     */
    public void setLayoutRefreshedListener(LayoutRefreshedListener listener) {
        mLayoutRefreshedListener = listener;
        nativeSetOnLayoutRefreshListener(handle, listener);
    }

    /** Sets a listener that is called when the component has come into a window or left it. Null removes it. */
    public void setBindStateChangedListener(BindStateChangedListener listener) {
        mBindStateChangedListener = listener;
        nativeRemoveBindStateChangeCallback(handle, 0);  // or the listener would be called twice each time
        if (listener != null) {
            nativeAddBindStateChangeCallback(handle);
        }
    }

    /** Sets a listener for events in the tree of the component. Null removes the listener. */
    public void setComponentTreeObserver(ComponentTreeObserver observer) {
        if (mComponentTreeObserver == null) {
            ComponentTreeObserver.nativeGetComponentTreeObserverHandle(this, handle);
        }
        // Never null again, or the next call would subscribe a second time. A plain observer ignores all events.
        mComponentTreeObserver = observer == null ? new ComponentTreeObserver() : observer;
    }

    /** Sets a listener that is called when the visibility of the parent is set. Null removes the listener. */
    public void setParentVisibilityChangedListener(ParentVisibilityChangedListener listener) {
        mParentVisibilityChangedListener = listener;
        nativeSetOnParentVisibilityChangedCallback(handle, listener);
    }

    /**
     * Sets a listener that is called when the component gets another state, such as pressed or disabled. Null removes
     * the listener.
     */
    public void setComponentStateChangedListener(ComponentStateChangedListener listener) {
        mComponentStateChangedListener = listener;
        nativeSetOnComponentStateChangedListener(handle, listener);
    }

    /**
     * Sets how the parent is to place this component: its size and margins, and more for some layouts. Use
     * the LayoutConfig class of the parent. The component takes a copy, so later changes of `config` have no
     * effect. Null is not allowed.
     */
    public void setLayoutConfig(ChildConfig<?> config) {
        mLayoutConfig = config.clone();
        config.applyTo(handle);
        Reference.reachabilityFence(this);  // `applyTo` has only the handle
    }

    /**
     * Sets the free space between the edges and the content, in pixels. By default it is 0. The background is
     * drawn there too.
     */
    public void setPadding(int left, int top, int right, int bottom) {
        nativeSetPadding(handle, left, top, right, bottom);
    }

    /** Sets the same padding, in pixels, on all four sides. */
    public void setPadding(int allSides) {
        setPadding(allSides, allSides, allSides, allSides);
    }

    /**
     * Like `setPadding`. Start and end follow the layout direction: from left to right, the start is on the
     * left.
     */
    public void setPaddingRelative(int start, int top, int end, int bottom) {
        nativeSetPaddingRelative(handle, start, top, end, bottom);
    }

    /**
     * Sets whether the component is drawn and takes space: VISIBLE, INVISIBLE or HIDDEN. The children of a
     * container are drawn only while it is VISIBLE.
     *
     * <p>A component loses the focus when it or its container is no longer VISIBLE. It gets the focus back when it is
     * shown again, unless another component has taken it: see {@link #setFocusChangedListener}.
     */
    public void setVisibility(int visibility) {
        nativeSetVisibility(handle, visibility);
    }

    /** {@return VISIBLE, INVISIBLE or HIDDEN, as set; parents may hide the component nevertheless} */
    public int getVisibility() {
        return nativeGetVisibility(handle);
    }

    /**
     * Returns the container that this component is in, or null. Containers that the engine makes for itself, as in a
     * SlideDrawer, are skipped.
     */
    public ComponentContainer getParent() {
        long parent = nativeGetParent(handle);
        while (parent != 0) {
            if (CallbackHelper.find(parent) instanceof ComponentContainer container) {
                return container;
            }
            parent = nativeGetParent(parent);
        }
        return null;
    }

    /**
     * Sets the number by which the rules of a DependentLayout, `setNextFocus` and transitions refer to this
     * component. Use a number above 0. By default it is -1, which means none.
     */
    public void setId(int id) {
        nativeSetId(handle, id);
    }

    /**
     * Sets the layout direction, by default that of the parent. The children follow it, unless they have a
     * direction of their own.
     */
    public void setRightToLeft(boolean rightToLeft) {
        nativeSetLayoutDirection(handle, rightToLeft ? 1 : 0);
    }

    /** Returns the direction in force, whether it is set here or in a parent. */
    public boolean isRightToLeft() {
        return nativeGetLayoutDirectionResolved(handle) == 1;
    }

    /**
     * Returns the x and y of the upper left corner in pixels of the screen, as the last frame showed it. For a rotated
     * component, that is the corner of the upright rectangle around it, not its own corner.
     */
    public int[] getLocationOnScreen() {
        int[] location = new int[2];
        nativeGetLocationOnScreen(handle, location);
        return location;
    }

    /**
     * Draws the component this many pixels further right and down than its layout has placed it. Its layout
     * and its siblings don't change. An offset that an animator has left behind is removed.
     */
    public void setTranslation(float x, float y) {
        // The engine removes an animator's offset only when the translation changes. So if the component is shown
        // elsewhere than its layout and the new translation say, another translation is set first.
        if (nativeGetContentPositionX(handle) != (int) (getLeft() + x)) {
            nativeSetTranslationX(handle, x + 1);
        }
        if (nativeGetContentPositionY(handle) != (int) (getTop() + y)) {
            nativeSetTranslationY(handle, y + 1);
        }
        nativeSetTranslationX(handle, x);
        nativeSetTranslationY(handle, y);
    }

    /**
     * Sets how far the component stands out towards the user, in pixels. By default it is 0. The sibling with
     * the greater value is drawn on top, and casts a shadow.
     */
    public void setTranslationZ(float z) {
        ensureContourListener();
        nativeSetTranslationZ(handle, z);
    }

    /**
     * Returns the x that was given to `setTranslation` last. Moves by an `AnimatorProperty` are not included. To catch
     * a component while it moves, animate it with an `AnimatorValue` that calls `setTranslation`.
     */
    public float getTranslationX() {
        return nativeGetTranslationX(handle);
    }

    /** Returns the y that was given to `setTranslation` last, see `getTranslationX`. */
    public float getTranslationY() {
        return nativeGetTranslationY(handle);
    }

    /**
     * Names a part that two pages have in common, such as a photo. During a page transition, a part moves to
     * the part of the other page with the same name. See {@link kivo.qor.transition.TransitionScheduler}.
     * Null removes the name.
     */
    public void setTransitionSymbol(String symbol) {
        nativeSetTransitionSymbol(handle, symbol);
    }

    /** Turns the drawing clockwise around the middle, in degrees. The layout stays the same. */
    public void setRotation(float degrees) {
        nativeSetRotation(handle, degrees);
    }

    /**
     * Enlarges the drawing around the middle by these factors; 1 is the normal size. The layout stays the
     * same, and touches are still reported in unscaled pixels.
     */
    public void setScale(float x, float y) {
        nativeSetScaleX(handle, x);
        nativeSetScaleY(handle, y);
    }

    /**
     * Sets the smallest width for MATCH_CONTENT, in pixels, paddings included. By default it is 0.
     *
     * <p>There is no such method for a largest width. For a text with MATCH_CONTENT, call `setMaxTextWidth`. To let
     * another component fill its parent up to a limit, set its width after each layout of the parent. If the parent has
     * paddings, subtract them:
     *
     * <pre>
     * parent.setLayoutRefreshedListener(self -&gt; form.setWidth(Math.min(self.getWidth(), 1500)));
     * </pre>
     */
    public void setMinWidth(int width) {
        nativeSetMinWidth(handle, width);
    }

    /** Sets the smallest height for MATCH_CONTENT, in pixels, paddings included. By default it is 0. */
    public void setMinHeight(int height) {
        nativeSetMinHeight(handle, height);
    }

    /**
     * Sets the opacity, from 0, which is invisible, to 1. The children of a container fade one by one, so
     * what a child covers shows through it.
     */
    public void setAlpha(float alpha) {
        nativeSetAlpha(handle, alpha);
    }

    /** Returns the value of `setAlpha`, even while a transition shows the component paler. */
    public float getAlpha() {
        return nativeGetAlpha(handle);
    }

    /**
     * Clips the component and its children to a rectangle with round corners of this radius, in pixels. Its
     * shadow has that shape too.
     */
    public void setRoundedContour(float radius) {
        mContourListener = self -> {
            Contour contour = new Contour();
            contour.setRoundRect(new Rect(0, 0, getWidth(), getHeight()), radius);
            nativeSetContour(handle, contour.getHandle());
            Reference.reachabilityFence(contour);
        };
        nativeSetOnContourRefreshedListener(handle, mContourListener);
        nativeSetClipToContourEnabled(handle, true);
    }

    /**
     * Sets the shadow and its colour. It has the shape of the rounded contour, or else of the background. It
     * is cut off at the edge of a parent that scrolls or has a rounded contour. `setTranslationZ` lifts the
     * component further above its shadow.
     */
    public void setShadow(ShadowElement shadow, int color) {
        ensureContourListener();
        nativeSetShadowStyle(handle, shadow.getHandle());
        nativeSetShadowColor(handle, color);
        this.shadow = shadow;
    }

    /** Sets a contour listener if there is none. Without one, a shadow would keep the size that it was set for. */
    private void ensureContourListener() {
        if (mContourListener == null) {
            mContourListener = self -> nativeSetContourFromElement(handle, handleOf(background));
            nativeSetOnContourRefreshedListener(handle, mContourListener);
        }
    }

    /**
     * Sets a task that draws on top of the content. It is called before the first frame, after each
     * `invalidate` and for each new size. Coordinates are pixels from the upper left corner of the component,
     * padding included. Null removes the task.
     *
     * <p>A component that is HIDDEN at first, or is in a HIDDEN parent, can be drawn with the size 0: return at once if
     * `getWidth()` is 0.
     */
    public void setDrawTask(DrawTask task) {
        if (canvas == null) {
            canvas = new Canvas();
        }
        mDrawTaskOverContent = task;
        nativeAddDrawTaskOverContent(handle, task, canvas.getHandle());
    }

    /**
     * Enables or disables the component. A container does the same with everything in it: `setEnabled(true)`
     * also enables children that you had disabled one by one. A disabled component does not react to touches,
     * but still keeps them from what lies below it.
     *
     * <p>A disabled text is gray, unless you have set its colour. Everything else looks as before: to show the
     * state, call `setAlpha`, or use a `StateElement` with a DISABLED state.
     *
     * <p>A text or a button that is disabled loses the focus with the next frame. It gets the focus back when it
     * is enabled again, unless another component has taken it: see {@link #setFocusChangedListener}. Other components
     * keep the focus.
     */
    public void setEnabled(boolean enabled) {
        nativeSetEnabledKeepingFocus(handle, enabled);
    }

    /** {@return whether the component reacts to input, as by default; see `setEnabled`} */
    public boolean isEnabled() {
        return nativeIsEnabled(handle);
    }

    /** Sets whether the component counts as selected. An element or a colour with a SELECTED state shows it. */
    public void setSelected(boolean selected) {
        nativeSetSelected(handle, selected);
    }

    /** {@return whether the component counts as selected; by default it does not} */
    public boolean isSelected() {
        return nativeIsSelected(handle);
    }

    /**
     * Sets whether Tab and the arrow keys can give this component the focus. By default they can while the
     * component is clickable.
     */
    public void setFocusable(boolean focusable) {
        nativeSetFocusable(handle, focusable ? ALWAYS_FOCUSABLE : NEVER_FOCUSABLE);
    }

    /**
     * Sets whether the component can have the focus in touch mode too, as a text field does. True also makes
     * it focusable by keys. The crown scrolls only the component with the focus: call this and then
     * `requestFocus` on what it is to scroll.
     *
     * <p>With true, a tap gives the component the focus. So if you call this for the rows of a list, the arrow keys go
     * on from the row that was tapped last.
     */
    public void setTouchFocusable(boolean focusable) {
        nativeSetTouchFocusable(handle, focusable);
    }

    /** {@return whether this component itself, and not one inside it, has the focus now} */
    public boolean isFocused() {
        return nativeIsFocused(handle);
    }

    /**
     * Looks in this component and everything in it for the one that has the focus, or gets it with the next frame.
     * Returns null if there is none. For a picker, it returns the picker and not one of its parts.
     */
    public Component findFocus() {
        long focused = nativeFindComingFocus(handle);
        while (focused != 0 && CallbackHelper.find(focused) == null) {
            focused = nativeGetParent(focused);
        }
        return (Component) CallbackHelper.find(focused);
    }

    /**
     * Asks for the focus. Returns false if the component cannot take it: because it is disabled, hidden or
     * not focusable, or because the window is in touch mode and `setTouchFocusable(true)` was not called. A
     * component that has not been shown yet gets the focus with its first frame. If several such components
     * ask, the last one gets it.
     */
    public boolean requestFocus() {
        return nativeRequestFocus(handle);
    }

    /**
     * Takes the focus away from this component and everything in it, and cancels requests that are still
     * waiting.
     */
    public void clearFocus() {
        nativeClearComingFocus(handle);
    }

    /**
     * Moves the focus from here to a side, one of the FOCUS constants, as the key of that side does. Returns
     * false if no component takes it there.
     */
    public boolean moveFocus(int side) {
        return nativeFindRequestNextFocus(handle, side);
    }

    /**
     * Chooses the component that gets the focus when the user presses the key for `side` here. `side` is one
     * of the FOCUS constants, `id` is that of the component, or -1 to remove the choice. By default, an arrow
     * key goes to a component level with this one, or else to the nearest one on that side, which may be far
     * up or down.
     */
    public void setNextFocus(int side, int id) {
        nativeSetUserNextFocus(handle, side, id);
    }

    /**
     * Sets whether the component looks different while it has the focus. If its background or foreground has
     * a FOCUSED state, that shows; otherwise a border appears. On by default, except for a TextField.
     */
    public void setFocusedEffect(boolean enabled) {
        nativeSetFocusedEffect(handle, enabled);
    }

    /** Draws the component again with the next frame, and runs its draw task. */
    public void invalidate() {
        nativeInvalidate(handle);
    }

    /**
     * Sets the listener for clicks: by a tap, or by Enter or the space bar while the component has the focus. It is
     * no click if the finger moves by more than 8 vp, which are 24 pixels at the default density, or if a second
     * finger touches the component. Null removes the listener; clicks then go to the container around this component.
     */
    public void setClickedListener(ClickedListener listener) {
        mClickedListener = listener;
        nativeSetOnClickCallback(handle, listener);
        releaseClicksIfNull(listener);
    }

    /**
     * Sets a listener that is called when the component is tapped twice within 300 ms. A double click is not reported
     * as a click too, so single clicks are reported up to 300 ms later. Null removes the listener.
     */
    public void setDoubleClickedListener(DoubleClickedListener listener) {
        mDoubleClickedListener = listener;
        nativeSetOnDoubleClickCallback(handle, listener);
        releaseClicksIfNull(listener);
    }

    /**
     * Sets a listener that is called when a finger has rested on the component for half a second. No click follows.
     * Null removes the listener.
     */
    public void setLongClickedListener(LongClickedListener listener) {
        mLongClickedListener = listener;
        nativeSetOnLongClickCallback(handle, listener);
        releaseClicksIfNull(listener);
    }

    /** If `listener` is null, lets the clicks that were for it go to the container around this component. */
    private void releaseClicksIfNull(Object listener) {
        if (listener != null) {
            return;
        }
        boolean isFocused = nativeReleaseClicks(handle, /*evenIfFocused=*/false);
        if (isFocused) {
            // Without clicks, the component can lose the focus. So this waits until the present task has ended:
            // another listener may follow at once, as when a list fills an item again.
            EventHandler.current().postTask(() -> nativeReleaseClicks(handle, /*evenIfFocused=*/true));
        }
    }

    /**
     * Sets a listener that is called when the component gets the focus or loses it. Null removes the listener.
     *
     * <p>A component that loses the focus because it is disabled or hidden, or because a dialog opens, gets it back
     * afterwards. The listener is then called again, although the user has done nothing. So a listener that empties a
     * text field, selects its text or loads data does that again when you enable the form or show the page. To prevent
     * this, call `clearFocus` of the form or the page first: then the focus does not come back.
     *
     * <p>If the listener itself opens a dialog, or disables or hides the component, the focus does not come back.
     */
    public void setFocusChangedListener(FocusChangedListener listener) {
        mFocusChangedListener = listener;
        nativeSetOnFocusChangedCallback(handle, listener);
    }

    /**
     * Sets a listener that is called for the keys that edit, such as Ctrl+C, while the component has the focus and is
     * enabled. If the listener returns false, a menu item with the same keys acts. Null removes the listener.
     */
    public void setEditEventListener(EditEventListener listener) {
        mEditEventListener = listener == null ? null : new EditsWhileEnabled(this, listener);
        nativeSetOnEditCallback(handle, mEditEventListener);
    }

    /**
     * Sets a listener that is called while the component has the focus and is enabled: when a key goes down, again
     * and again while it is held, and when it goes up. `event.isKeyDown()` tells which. Return true if you have used
     * the key: nothing else gets it then. Null removes the listener.
     */
    public void setKeyEventListener(KeyEventListener listener) {
        mKeyEventListener = listener == null ? null
                : (self, event) -> isEnabled() && listener.onKeyEvent(self, event);
        nativeSetOnKeyCallback(handle, mKeyEventListener);
    }

    /**
     * Sets a listener that is called for each key that the component with the focus has not used. This component
     * needs no focus for that, and may be hidden. Return true if you have used the key. Null removes the listener.
     *
     * <p>The listener is called when a key goes down, again and again while it is held, and when it goes up. To act
     * once for each press, check that `event.getKeyDownDuration()` is 0. Of the letters that are typed into a text
     * field, only the releases come here.
     */
    public void setUnconsumedKeyEventListener(UnconsumedKeyEventListener listener) {
        mUnconsumedKeyEventListener = listener;
        nativeSetOnUnconsumedKeyCallback(handle, listener);
    }

    /**
     * Sets a listener that is called for each turn of the crown while this component is enabled, and has the focus or
     * contains the component with the focus. Return true if you have used the turn. Null removes the listener.
     */
    public void setRotationEventListener(RotationEventListener listener) {
        mRotationEventListener = listener == null ? null
                : (self, event) -> isEnabled() && listener.onRotationEvent(self, event);
        nativeSetOnRotationCallback(handle, mRotationEventListener);
    }

    /**
     * Sets how far a turn of the crown or the mouse wheel scrolls, as a factor: with 2 it scrolls twice as
     * far as with 1. The default is 1, and 0.6 for a picker and a ListContainer.
     */
    public void setRotationSensitivity(float sensitivity) {
        nativeSetRotationSensitivity(handle, sensitivity);
    }

    /**
     * Sets a listener that is called for each change of the fingers on this component; {@link TouchEvent} lists the
     * actions. Return true for `TouchEvent.DOWN`, or you get nothing more of this touch. Null removes the listener.
     *
     * <p>A scrolling parent may take over the touch; then you get `TouchEvent.CANCEL`. To prevent this, also call
     * `setDraggedListener` with the direction in which the parent scrolls. An empty listener is enough. Or
     * refuse in the parent's `setCanAcceptScrollListener`.
     */
    public void setTouchListener(InnerTouchEventListener listener) {
        mInnerTouchListener = listener;
        nativeSetOnTouchEventCallback(handle, listener);
    }

    /**
     * Sets a listener that is called for each touch before the children get it. Return true to let them have it,
     * false to keep it from them. Null removes the listener.
     */
    public void setForwardTouchListener(InnerForwardTouchListener listener) {
        mInnerForwardTouchListener = listener;
        nativeSetOnForwardTouchCallback(handle, listener);
    }

    /**
     * Sets a listener that is called when a finger drags the component in the direction of `mode`, one of the DRAG
     * constants. Null removes the listener.
     *
     * <p>If a scrolling parent could take the same drag, DRAG_VERTICAL comes first, then DRAG_HORIZONTAL,
     * then DRAG_BOTH_WAYS; with equal modes, the inner component wins. Example: a component in a vertical
     * ScrollView gets upward drags only with DRAG_VERTICAL.
     */
    public void setDraggedListener(int mode, DraggedListener listener) {
        mDraggedListener = listener;
        nativeSetOnDragCallback(handle, mode, listener);
    }

    /**
     * Begins drag and drop. Call it in a long-clicked listener. `shadow`, a component without a parent,
     * follows the finger until it is lifted. Returns true if any drag-and-drop listener has accepted the
     * start; the drag goes on in either case. For selected text this is built in.
     *
     * <p>A second finger can start another drag, which ends the first one. During this call, the listeners then get
     * ENDED for the first drag, and after that STARTED for the new one. So store what is dragged at STARTED or after
     * this call, not before it.
     */
    public boolean startDragAndDrop(Component shadow) {
        return nativeStartDragAndDrop(handle, shadow.getHandle());
    }

    /**
     * Sets a listener that is called when something is dragged over the component or dropped on it, see {@link
     * InnerDragEventListener}. That can also be words that the user drags out of a text. While the component is
     * disabled, only LEFT and ENDED are reported. Null removes the listener.
     */
    public void setDragAndDropListener(InnerDragEventListener listener) {
        mInnerDragListener = listener == null ? null
                : (self, action, x, y) -> (isEnabled() || action == InnerDragEventListener.LEFT
                        || action == InnerDragEventListener.ENDED) && listener.onDrag(self, action, x, y);
        nativeSetDragCallback(handle, mInnerDragListener);
    }

    /**
     * For a component that scrolls: sets a listener that decides which drags scroll it, also among those that begin
     * on a component in it. Null removes the listener.
     */
    public void setCanAcceptScrollListener(CanAcceptScrollListener listener) {
        mCanAcceptScrollListener = listener;
        nativeSetCanAcceptScrollListener(handle, listener);
    }

    /**
     * For a list: returns whether the content can scroll when a finger moves in this direction: 1 up, 2 down, 3 left,
     * 4 right. Any other component returns false. For a scroll view, compare `getScrollX` or `getScrollY` with the size
     * of its content.
     */
    public boolean canScroll(int direction) {
        return nativeCanScroll(handle, direction);
    }

    /**
     * Sets a listener that is called when this component's content scrolls, with the new and the old scroll position
     * in pixels, and when scrolling begins and ends. Null removes the listener.
     */
    public void setScrolledListener(ScrolledListener listener) {
        mScrolledListenerInternal = listener;
        nativeEnableScrolledListener(handle, listener != null);
    }

    /**
     * Sets a listener that is called when two fingers pinch or turn, and also for Ctrl with the mouse wheel over the
     * component, and for Ctrl with = or - while the component has the focus. If one finger drags or scrolls already,
     * a second one starts no pinch. If the touch is cancelled, `onScaleEnd` is not called. Nothing is reported while
     * the component is disabled. Null removes the listener.
     */
    public void setScaledListener(ScaledListener listener) {
        mScaledListener = listener == null ? null : new ScalesWhileEnabled(listener);
        nativeSetOnScaleCallback(handle, mScaledListener);
    }

    // Scroll bars. --------------------------------------------------------------------------------

    // Scroll bars show only on a component that scrolls.

    /** Sets whether a scroll bar shows at the bottom. By default there is none. */
    public void setAxisXScrollBarEnabled(boolean enabled) {
        nativeSetAxisXScrollBarEnabled(handle, enabled);
    }

    /**
     * Sets whether a scroll bar shows on the right, or on the left if the layout direction is right to left. By
     * default there is none.
     */
    public void setAxisYScrollBarEnabled(boolean enabled) {
        nativeSetAxisYScrollBarEnabled(handle, enabled);
    }

    /**
     * Sets whether the scroll bars show only during a scroll, and fade out after it. By default they do, except in a
     * ListComponent, whose scroll bars always show.
     */
    public void setScrollbarFadingEnabled(boolean enabled) {
        nativeSetScrollbarFadingEnabled(handle, enabled);
    }

    /** Sets how long the scroll bars stay after a scroll before they fade out, in ms. By default 500. */
    public void setScrollbarFadingDelay(int milliseconds) {
        nativeSetScrollbarFadingDelay(handle, milliseconds);
    }

    /** Sets how long the scroll bars take to fade out, in ms. By default 300. */
    public void setScrollbarFadingDuration(int milliseconds) {
        nativeSetScrollbarFadingDuration(handle, milliseconds);
    }

    /** Sets the colour of the thumb, which shows what part of the content is in view. By default it is white. */
    public void setScrollbarColor(int color) {
        nativeSetScrollbarColor(handle, color);
    }

    /** Sets the colour of the track, in which the thumb moves. By default it is light gray. */
    public void setScrollbarBackgroundColor(int color) {
        nativeSetScrollbarBackgroundColor(handle, color);
    }

    /** Sets how thick the scroll bars are, in pixels. By default 10. */
    public void setScrollbarThickness(int thickness) {
        nativeSetScrollbarThickness(handle, thickness);
    }

    /** Sets the radius of the thumb's corners, in pixels. By default it is 0. */
    public void setScrollbarRadius(float radius) {
        nativeSetScrollbarRoundRect(handle, radius > 0);
        nativeSetScrollbarRadius(handle, radius);
    }

    /** Sets whether the scroll bars lie over the content, as by default, or on a strip of their own beside it. */
    public void setScrollbarOverlapEnabled(boolean enabled) {
        nativeSetScrollbarOverlapEnabled(handle, enabled);
    }

    /**
     * Shows the scroll bar as an arc, for a round screen. Angles are degrees, clockwise from the right: -55 and 110
     * for a bar on the right edge. Of two scroll bars only one shows.
     */
    public void setScrollbarArc(float startAngle, float sweepAngle) {
        nativeSetScrollBarMode(handle, ARC_SCROLL_BAR);
        nativeSetScrollbarStartAngle(handle, startAngle);
        nativeSetScrollbarSweepAngle(handle, sweepAngle);
    }

    // Called by the engine. -----------------------------------------------------------------------

    /** Called by the engine for the direction of the locale. Return true for right to left. */
    protected boolean isLayoutRtlFromContext() {
        return false;
    }

    /** Called when the layout direction is known: 0 for left to right, 1 for right to left. */
    protected void resolveLayoutConfigFromNative(int direction) {}

    /** Called when the layout direction has changed: 0 for left to right, 1 for right to left. */
    protected void onRtlPropertiesChangedFromNative(int direction) {}

    // Listeners. ----------------------------------------------------------------------------------

    /**
     * Decides the size of a component in place of the engine. Only tools use it, with `nativeRegisterEstimateSize`. An
     * application sets a size, or measures children in a {@link kivo.qor.components.flex.FlexContainer}.
     */
    public interface EstimateSizeListener {
        /**
         * Called with the limits for the content, as the engine's measure specs. Return true if you have set
         * the size with `nativeSetEstimatedSize`.
         */
        boolean onEstimateSize(int widthSpec, int heightSpec);
    }

    /** See {@link #setParentVisibilityChangedListener}. */
    public interface ParentVisibilityChangedListener {
        /** Called when the parent's visibility has been set: VISIBLE, INVISIBLE or HIDDEN. */
        void onParentVisibilityChanged(Component component, int visibility);
    }

    /** See {@link #setComponentStateChangedListener}. */
    public interface ComponentStateChangedListener {
        /**
         * Called with the new state, in which the constants of {@link
         * kivo.qor.components.element.StateElement} are bits.
         */
        void onComponentStateChanged(Component component, int state);
    }

    /** See {@link #setClickedListener}. */
    public interface ClickedListener {
        /** Called when the component was clicked. */
        void onClick(Component component);
    }

    /** See {@link #setDoubleClickedListener}. */
    public interface DoubleClickedListener {
        /** Called when the component was tapped twice. */
        void onDoubleClick(Component component);
    }

    /** Drag and drop, see {@link #setDragAndDropListener}. */
    public interface InnerDragEventListener {
        /** A drag has begun. Reported to all components. */
        int STARTED = 1;
        /** The finger has moved. Reported to all components. */
        int MOVED = 2;
        /** The finger has come over the component or its children. */
        int ENTERED = 3;
        /** The finger has left the component and its children. */
        int LEFT = 4;
        /** The drag is over, with or without a drop. Reported to all components. */
        int ENDED = 5;
        /**
         * Something was dropped. Reported to the innermost component there, then to those around it until one
         * returns true. A text field also gets the text that is dropped on it, unless its own listener
         * returns true.
         */
        int DROPPED = 6;

        /**
         * Called with one of the actions above, and the place of the finger in pixels of the screen. Return
         * true if you have used it.
         */
        boolean onDrag(Component component, int action, float x, float y);
    }

    /** See {@link #setKeyEventListener}. */
    public interface KeyEventListener {
        /** Called for a key. Return true if you have used it. */
        boolean onKeyEvent(Component component, KeyEvent event);
    }

    /** See {@link #setUnconsumedKeyEventListener}. */
    public interface UnconsumedKeyEventListener {
        /** Called for a key. Return true if you have used it. */
        boolean onUnconsumedKeyEvent(Component component, KeyEvent event);
    }

    /**
     * Only tools use it, with `nativeSetOnMouseCallback`. In the windows of `kivo.qor.desktop` the mouse acts as a
     * finger, and only its wheel comes here. {@link #setDraggedListener} reports both.
     */
    public interface MouseEventListener {
        /** Called for each event of the mouse on this component. Return true if you have used it. */
        boolean onMouseEvent(Component component, MouseEvent event);
    }

    /** See `nativeSetOnHoverCallback`. On the desktop no hover events arrive. */
    public interface HoverEventListener {
        /**
         * Called when the mouse pointer comes over the component, moves there, or leaves it. Return true if
         * you have used the event.
         */
        boolean onHoverEvent(Component component, MultimodalEvent event);
    }

    /** See `nativeSetOnForwardHoverCallback`. On the desktop no hover events arrive. */
    public interface ForwardHoverListener {
        /** Called before the children of a container get a hover event. Return false to keep it from them. */
        boolean onForwardHover(Component component, MultimodalEvent event);
    }

    /** See `nativeSetOnUpdatePointerStyleCallback`. On the desktop the mouse pointer always looks the same. */
    public interface InnerMousePointerListener {
        /** Return the number of the look that the mouse pointer has over the component; 1 is the default look. */
        int onUpdatePointerStyle(Component component, MouseEvent event);
    }

    /** See {@link #setRotationEventListener}. */
    public interface RotationEventListener {
        /** Called for a turn of the crown. Return true if you have used it. */
        boolean onRotationEvent(Component component, RotationEvent event);
    }

    /** See {@link #setTouchListener}. */
    public interface InnerTouchEventListener {
        /**
         * Called for a change of the fingers. `action` is one of the constants of {@link TouchEvent}, such as
         * `TouchEvent.DOWN`. The place of a finger in the component is its place in
         * `event.getFingers()` minus `getLocationOnScreen()`, unless the component or a parent is rotated or
         * scaled. `visibleLeft` and `visibleTop` are the upper left corner of what is visible of the component,
         * in pixels of the screen. `pointerMask` has a bit for the id of each finger that belongs to the
         * component, and is 0 if all do.
         */
        boolean onTouchEvent(
                Component component, TouchEvent event, int visibleLeft, int visibleTop, int action,
                int pointerMask);
    }

    /** See {@link #setForwardTouchListener}. */
    public interface InnerForwardTouchListener {
        /**
         * Called with the same values as {@link InnerTouchEventListener#onTouchEvent}. Return false to keep
         * the event from the children.
         */
        boolean onForwardTouch(
                Component component, TouchEvent event, int visibleLeft, int visibleTop, int action,
                int pointerMask);
    }

    /** Only tools use it, with `nativeSetComputeInternalInsetsListener`. */
    public interface InnerComputeInternalInsetsListener {
        /** Called after a layout. Set the insets with `nativeUpdateInternalInsets`. */
        void onComputeInternalInsets(InternalInsetsInfo info);
    }

    /** See {@link #setCanAcceptScrollListener}. */
    public interface CanAcceptScrollListener {
        /**
         * Return whether the component may take the drag. `direction` is where the finger moves: 1 up, 2
         * down, 3 left, 4 right. `accepts` is what the component decides without a listener.
         */
        boolean canAcceptScroll(Component component, int direction, boolean accepts);
    }

    /** See {@link #setLayoutRefreshedListener}. */
    public interface LayoutRefreshedListener {
        /** Called after a layout of the component. */
        void onRefreshed(Component component);
    }

    /**
     * Only tools use it, with `nativeSetOnContourRefreshedListener`. An application calls {@link #setRoundedContour} or
     * {@link #setShadow}, which set one of their own.
     */
    public interface ContourRefreshedListener {
        /** Called when size, padding or background have changed. Set the contour with `nativeSetContour` here. */
        void onContourRefreshed(Component component);
    }

    /** See {@link #setFocusChangedListener}. */
    public interface FocusChangedListener {
        /** Called with true when the component has got the focus, and with false when it has lost it. */
        void onFocusChange(Component component, boolean focused);
    }

    /** See `nativeSetBarrierfreeFocusCallback`. On the desktop no screen reader is served. */
    public interface AccessibilityFocusListener {
        /** Called when a screen reader comes to the component or leaves it. */
        void onAccessibilityFocus(Component component, int accessibilityId, boolean focused);
    }

    /** See `nativeSetOnVoiceEventCallback`. On the desktop no voice events arrive. */
    public interface SpeechEventListener {
        /** Called for a voice command to this component. Return true if you have used it. */
        boolean onSpeechEvent(Component component, SpeechEvent event);
    }

    /** See {@link #setLongClickedListener}. */
    public interface LongClickedListener {
        /** Called while the finger is still on the component. */
        void onLongClicked(Component component);
    }

    /** See {@link #setDrawTask}. */
    public interface DrawTask {
        /** Draw into `canvas`. What was drawn before is gone. */
        void onDraw(Component component, Canvas canvas);
    }

    /** A pinch, see {@link #setScaledListener} and {@link ScaleInfo}. */
    public interface ScaledListener {
        /** Called when a pinch begins. */
        void onScaleStart(Component component, ScaleInfo info);
        /** Called when the fingers have moved. */
        void onScaleUpdate(Component component, ScaleInfo info);
        /** Called when a finger is lifted. */
        void onScaleEnd(Component component, ScaleInfo info);
    }

    /**
     * A drag, see {@link #setDraggedListener} and {@link DragInfo}. Turning the crown or the mouse wheel is
     * reported as a drag too, but without `onDragDown`.
     */
    public interface DraggedListener {
        /** Called when a finger goes down on the component, before it is known whether it drags. */
        default void onDragDown(Component component, DragInfo info) {}
        /** Called when the finger has moved far enough. */
        default void onDragStart(Component component, DragInfo info) {}
        /** Called for each further move. */
        default void onDragUpdate(Component component, DragInfo info) {}
        /** Called when the drag ends: the finger was lifted, or `info.wasCancelled()` is true. */
        default void onDragEnd(Component component, DragInfo info) {}
        /** Called in place of `onDragStart` if there is no drag, for example because another component takes it. */
        default void onDragCancel(Component component, DragInfo info) {}
        /** Return false to refuse a drag in this direction: 1 up, 2 down, 3 left, 4 right. */
        default boolean onDragPreAccept(Component component, int direction) {
            return true;
        }
    }

    /** The keys that edit, see {@link #setEditEventListener}. Each method returns whether it has used the key. */
    public interface EditEventListener {
        /** Called for Ctrl+C. */
        default boolean onCopy() {
            return false;
        }

        /** Called for Ctrl+V. */
        default boolean onPaste() {
            return false;
        }

        /** Called for Ctrl+X. */
        default boolean onCut() {
            return false;
        }

        /** Called for Ctrl+Z. */
        default boolean onUndo() {
            return false;
        }

        /** Called for Ctrl+A. */
        default boolean onSelectAll() {
            return false;
        }

        /** Called for Backspace. */
        default boolean onDelete() {
            return false;
        }

        /** Called for Delete. */
        default boolean onForwardDelete() {
            return false;
        }
    }

    /**
     * Passes a pinch on to `listener` if the component is enabled when it begins. Leaves out moves
     * while the component is disabled, but not the end.
     */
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

    /** Passes the keys that edit on to `listener` while the component is enabled. */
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

    /** See {@link #setScrolledListener}. */
    public interface ScrolledListener {
        /**
         * Called when the content has scrolled, with the new and the old scroll position in pixels. Those of a list
         * with free space at its start begin below 0, see {@link ListContainer#setContentOffset}.
         */
        void onContentScrolled(Component component, int x, int y, int oldX, int oldY);

        /**
         * Called when scrolling begins or ends: `state` is 0 at rest, 1 while a finger drags, 2 while the
         * content glides on.
         */
        default void scrolledStageUpdate(Component component, int state) {}
    }

    /** See {@link #setBindStateChangedListener}. */
    public interface BindStateChangedListener {
        /** Called when the component has been laid out in a window for the first time. */
        void onComponentBoundToWindow(Component component);
        /** Called when the component has left its window. */
        void onComponentUnboundFromWindow(Component component);
    }

    /** Called for changes of some properties. Only tools use it, with `nativeSetObserverManager`. */
    public interface ComponentObserverManager {
        /** Called with the name of the property, and numbers that describe the change. */
        void onChange(String property, int[] values);
    }

    /**
     * The space that the content takes from its window, as three rectangles and a number. The engine only
     * passes it on.
     */
    public record InternalInsetsInfo(Rect first, Rect second, Rect third, int kind) {}

    // The natives that take a listener don't keep it: a listener begins the calls, and null ends
    // them. At every call, the engine reads the listener from its field above. So set the field
    // too.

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
    /** Sets the task that draws below the content. It draws into this canvas: keep that alive. */
    public native void nativeAddDrawTaskUnderContent(long handle, DrawTask task, long canvas);
    /** Sets the task that draws on top of the content. It draws into this canvas: keep that alive. */
    public native void nativeAddDrawTaskOverContent(long handle, DrawTask task, long canvas);
    public native void nativeSetOnScaleCallback(long handle, ScaledListener listener);
    /** The mode is one of the DRAG constants, or 0 for none. */
    public native void nativeSetOnDragCallback(long handle, int mode, DraggedListener listener);
    public native void nativeSetOnEditCallback(long handle, EditEventListener listener);
    public native void nativeEnableScrolledListener(long handle, boolean enable);
    /** Makes the engine call `mBindStateChangedListener`. If called twice, the listener gets each event twice. */
    public native void nativeAddBindStateChangeCallback(long handle);
    /** Undoes one call of `nativeAddBindStateChangeCallback`: `position` is its index among those not undone yet. */
    public native void nativeRemoveBindStateChangeCallback(long handle, int position);
    /** Makes the engine call `onRtlPropertiesChangedFromNative`. */
    public native void nativeSubscribeRtlPropertiesChangedCallback(long handle);
    public native void nativeUnsubscribeRtlPropertiesChangedCallback(long handle);

    // Identity, host binding, style and saved state. ----------------------------------------------

    /** Creates the native component. */
    public static native long nativeGetComponentHandle();
    public native void nativeSetId(long handle, int id);
    public native int nativeGetId(long handle);
    public native void nativeSetName(long handle, String name);
    public native String nativeGetName(long handle);
    public native void nativeSetContentDescription(long handle, String text);
    public native String nativeGetContentDescription(long handle);
    public native void nativeSetTransitionSymbol(long handle, String symbol);
    /**
     * From this call on, `nativeApplyStyle` leaves out the properties that this host object sets itself in
     * `takeStyle`, such as the layout configuration, elements and fonts.
     */
    public native void nativeObjectBind(long handle);
    public native void nativeApplyStyle(long handle, long style);
    /** Makes the engine call the listener in `mComponentObserverManager`. */
    public native void nativeSetObserverManager(long handle);
    // `state` is the handle of a ComponentSaveState.
    public native void nativeOnSaveState(long handle, long state);
    public native void nativeOnRestoreState(long handle, long state);

    // Size, frame and position. -------------------------------------------------------------------

    /** Sets the width: pixels, MATCH_PARENT or MATCH_CONTENT. */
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
    /** Returns left, top, right and bottom. */
    public native int[] nativeGetComponentPosition(long handle);
    /** Returns left and right. */
    public native int[] nativeGetHorizontalPosition(long handle);
    /** Returns top and bottom. */
    public native int[] nativeGetVerticalPosition(long handle);
    public native void nativeSetPosition(long handle, int x, int y);

    // Despite its name, the content position is where the component itself is shown in its parent,
    // with translation and animation. Its setters change neither the place that the layout has set
    // nor the translation. Fractions of a pixel are cut off.
    public native void nativeSetContentPosition(long handle, float x, float y);
    public native void nativeSetContentPositionX(long handle, float x);
    public native void nativeSetContentPositionY(long handle, float y);
    public native float nativeGetContentPositionX(long handle);
    public native float nativeGetContentPositionY(long handle);

    // Measuring and layout. -----------------------------------------------------------------------

    // The names of these natives say "estimate" for measuring, and "arrange" for laying out.

    public native void nativeEstimateSize(long handle, int widthSpec, int heightSpec);
    public native void nativeSetEstimatedSize(long handle, int width, int height);
    public native int nativeGetEstimatedWidth(long handle);
    public native int nativeGetEstimatedHeight(long handle);
    public native void nativeRequestLayout(long handle);
    public native void nativeInvalidate(long handle);
    public native int nativeGetBaseLine(long handle);
    public native void nativeArrange(long handle, int x, int y, int width, int height);
    /** Sets the insets: the number, and then three rectangles as left, top, right, bottom. */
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
    /** Sets the direction: 0 left to right, 1 right to left, 2 that of the parent, 3 that of the locale. */
    public native void nativeSetLayoutDirection(long handle, int direction);
    public native int nativeGetLayoutDirection(long handle);
    public native int nativeGetLayoutDirectionResolved(long handle);
    public native boolean nativeIsRtl(long handle);

    // Place on the screen. ------------------------------------------------------------------------

    // These natives return values as of the last frame.

    public native boolean nativeIsIdentityMatrix(long handle);
    public native void nativeGetMatrix(long handle, long matrix);
    public native void nativeGetLocationOnScreen(long handle, int[] out);
    // The natives for visible rectangles write the rectangle even if they return false.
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

    // Background, foreground and content. ---------------------------------------------------------

    // Keep the elements alive: the engine holds only their addresses.

    public native void nativeSetBackground(long handle, long element);
    public native void nativeSetForeground(long handle, long element);
    /** Despite its name, only stores a number for the host. */
    public native void nativeSetForegroundGravity(long handle, int gravity);
    public native int nativeGetForegroundGravity(long handle);
    /** Sets whether the content is drawn. */
    public native void nativeSetContentEnable(long handle, boolean enabled);
    public native boolean nativeGetContentEnable(long handle);
    /**
     * Draws the component, and all in it, into a canvas that has a texture. Leaves out shadows and what draw tasks
     * have drawn, and replaces the matrix of the canvas.
     */
    public native void nativeDraw(long handle, long canvas);

    // Contour, clip and shadow. -------------------------------------------------------------------

    /** Copies the contour. Call it in a ContourRefreshedListener. */
    public native void nativeSetContour(long handle, long contour);
    /** Like `nativeSetContour`, with the contour of the element. */
    public native void nativeSetContourFromElement(long handle, long element);
    /** Despite its name, sets only the alpha of the contour: 1 to 4 make it opaque, 0 makes it transparent. */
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
    /** Sets the x and y radius of each corner. An array without eight values changes nothing. */
    public native void nativeSetCornerRadii(long handle, float[] radii);
    public native float[] nativeGetCornerRadii(long handle);
    /** `params` has the elevation, the two alphas of the shadow (ambient and spot), and its offset downwards. */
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
    /** Returns how much of a side fades out, from 0 to 1: 0 is left, 1 top, 2 right, 3 bottom. */
    public native float nativeGetBoundaryFadeEffectRate(long handle, int side);

    // State. --------------------------------------------------------------------------------------

    /** Sets the visibility: VISIBLE, INVISIBLE or HIDDEN. */
    public native void nativeSetVisibility(long handle, int visibility);
    public native int nativeGetVisibility(long handle);
    public native boolean nativeIsComponentDisplayed(long handle);
    public native void nativeSetEnabled(long handle, boolean enabled);
    /** Like `nativeSetEnabled`, but a text that is disabled keeps the focus until the next frame or key. */
    public native void nativeSetEnabledKeepingFocus(long handle, boolean enabled);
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
     * Call it when a click listener was removed: the component no longer takes the clicks that were only for it.
     * During a press, that waits for the end of the press. If the component has the focus, the call changes nothing
     * and returns true, unless `evenIfFocused` is set.
     */
    public native boolean nativeReleaseClicks(long handle, boolean evenIfFocused);
    public native boolean nativeIsLongClickOn(long handle);
    // The next five natives call the callback of a gesture, as if the user had made it. For a long click, a pinch and a
    // drag they return false if there is no callback.
    public native boolean nativePerformClick(long handle);
    public native boolean nativeExecuteLongClick(long handle);
    public native boolean nativeExecuteDoubleClick(long handle);
    public native boolean nativePerformScale(long handle);
    public native boolean nativePerformNewDrag(long handle);
    /**
     * Despite its name, sets a number: if several components under a finger recognize this gesture, the one with the
     * highest number gets it. The gestures are 0 tap, 1 long press, 2 drag in any direction, 3 horizontal drag, 4
     * vertical drag, 5 pinch and 6 double tap.
     */
    public native void nativeSetGesturePriorityCallback(long handle, int gesture, int priority);
    public native int nativeGetGesturePriorityCallback(long handle, int gesture);
    /** Sets by how many degrees a horizontal or vertical drag may deviate from its axis. */
    public native void nativeSetDragAcceptAngle(long handle, float degrees);
    public native float nativeGetDragAcceptAngle(long handle);
    /** With true, no container around this component can take the present touch over. False allows it again. */
    public native void nativeRequestForceForwardTouchEvent(long handle, boolean force);
    public native void nativeSetSoundEnable(long handle, boolean enabled);
    public native boolean nativeIsSoundEnable(long handle);
    public native void nativePlaySound(long handle, int sound);
    public native void nativeSetVibrationEffectEnabled(long handle, boolean enabled);
    public native boolean nativeIsVibrationEffectEnabled(long handle);
    public native void nativeSetRotationSensitivity(long handle, float sensitivity);
    public native float nativeGetRotationSensitivity(long handle);
    /**
     * Begins drag and drop, see `startDragAndDrop`. The component may leave its container meanwhile: the
     * engine keeps it and the shadow alive until the drag ends. A window has one drag at a time: another one
     * that starts ends it.
     */
    public native boolean nativeStartDragAndDrop(long handle, long shadow);

    // Focus and its border. -----------------------------------------------------------------------

    /** Sets when the component can have the focus: 0 never, 4 while it is clickable, 8 always. */
    public native void nativeSetFocusable(long handle, int mode);
    public native int nativeGetFocusable(long handle);
    public native boolean nativeIsFocusable(long handle);
    public native void nativeSetTouchFocusable(long handle, boolean focusable);
    public native boolean nativeIsTouchFocusable(long handle);
    public native boolean nativeIsFocused(long handle);
    public native boolean nativeHasFocus(long handle);
    public native boolean nativeRequestFocus(long handle);
    public native void nativeClearFocus(long handle);
    /** Like `nativeClearFocus`, and also cancels a request that waits for the next frame. */
    public native void nativeClearComingFocus(long handle);
    public native long nativeFindFocus(long handle);
    /** Returns the component that has the focus or will get it with the next frame. */
    public native long nativeFindComingFocus(long handle);
    public native long nativeGetParent(long handle);
    /** Returns the component on a side: 0 left, 1 up, 2 right, 3 down, 4 next, 5 previous, 6 in, 7 out. */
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
    /** Sets the x and y radius of each corner. An array without eight values changes nothing. */
    public native void nativeSetFocusBorderRadii(long handle, float[] radii);
    public native float[] nativeGetFocusBorderRadii(long handle);

    // Scrolling and scroll bars. ------------------------------------------------------------------

    public native void nativeScrollTo(long handle, int x, int y);
    public native void nativeScrollBy(long handle, int dx, int dy);
    public native int nativeGetScrollX(long handle);
    public native int nativeGetScrollY(long handle);
    public native int nativeGetScrollState(long handle);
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
    /** For a ListContainer: sets whether scrolling ends with an item in the middle. */
    public native void nativeSetCentralScrollMode(long handle, boolean central);
    public native boolean nativeGetCentralScrollMode(long handle);
    /** Sets the shape of the screen: 0 that of the parent, 1 rectangular, 2 oval. */
    public native void nativeSetMode(long handle, int mode);
    public native int nativeGetMode(long handle);
    public native int nativeGetModeResolved(long handle);
    /** Sets the shape of the scroll bars: 0 follows the screen, 1 is straight, 2 is an arc. */
    public native void nativeSetScrollBarMode(long handle, int mode);
    public native int nativeGetScrollBarMode(long handle);
    /** For a ListContainer: an item that does not reach its middle is shown smaller by these factors. */
    public native void nativeSetCenterZoomFactor(long handle, float x, float y);
    public native float[] nativeGetCenterZoomFactor(long handle);

    // Voice and gesture events. -------------------------------------------------------------------

    public native void nativeSubscribeVoiceEvent(long handle);
    public native void nativeUnsubscribeVoiceEvents(long handle);
    /** Sets the words for `nativeSubscribeVoiceEvent`. `scene` and `flag` are passed on to the platform as they are. */
    public native void nativeCreateVoiceEvent(long handle, String speech, int scene, boolean flag);
    public native void nativeSetSynonyms(long handle, String[] synonyms);
    public native void nativeSetBadgeInfo(long handle, String[] keys, String[] values);
    /** Creates a gesture event. Only the low 16 bits of `value` count. */
    public native void nativeCreateGestureEvent(long handle, int kind, int value, boolean flag);
    public native void nativeSubscribeGestureEvent(long handle);
    public native void nativeUnsubscribeGestureEvents(long handle);

    // Accessibility. ------------------------------------------------------------------------------

    /** Sets whether a screen reader sees the component: 1 hides it and all in it, 0 and 2 don't. */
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
