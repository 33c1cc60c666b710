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
import kivo.qor.utils.Matrix;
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
    final long mNativeComponentPtr;

    // The listeners. The engine reads each from its field at every call, under this name.
    EstimateSizeListener mEstimateSizeListener;
    ParentVisibilityChangedListener mParentVisibilityChangedListener;
    ComponentStateChangedListener mComponentStateChangedListener;
    ClickedListener mClickedListener;
    DoubleClickedListener mDoubleClickedListener;
    InnerDragEventListener mInnerDragListener;
    KeyEventListener mKeyEventListener;
    UnconsumedKeyEventListener mUnconsumedKeyEventListener;
    MouseEventListener mMouseEventListener;
    HoverEventListener mHoverEventListener;
    ForwardHoverListener mForwardHoverListener;
    InnerMousePointerListener mInnerMousePointerListener;
    RotationEventListener mRotationEventListener;
    InnerTouchEventListener mInnerTouchListener;
    InnerForwardTouchListener mInnerForwardTouchListener;
    InnerComputeInternalInsetsListener mInnerComputeInternalInsetsListener;
    CanAcceptScrollListener mCanAcceptScrollListener;
    LayoutRefreshedListener mLayoutRefreshedListener;
    ContourRefreshedListener mContourListener;
    FocusChangedListener mFocusChangedListener;
    AccessibilityFocusListener mAccessibilityFocusListener;
    SpeechEventListener mSpeechEventListener;
    LongClickedListener mLongClickedListener;
    DrawTask mDrawTaskUnderContent;
    DrawTask mDrawTaskOverContent;
    ScaledListener mScaledListener;
    DraggedListener mDraggedListener;
    EditEventListener mEditEventListener;
    ScrolledListener mScrolledListenerInternal;
    BindStateChangedListener mBindStateChangedListener;
    ComponentObserverManager mComponentObserverManager;
    ComponentTreeObserver mComponentTreeObserver;

    // Kept alive here: the engine holds only their addresses.
    private Element background;
    private Element foreground;
    private ShadowElement shadow;
    private Canvas canvas;
    private Canvas canvasUnderContent;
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

    // Styles. -------------------------------------------------------------------------------------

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

    /**
     * Called by `applyStyle`, to read properties of the style. To read others too, override it, and call
     * `super.takeStyle` first.
     */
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

    // Tree. ---------------------------------------------------------------------------------------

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

    /** {@return what `setId` sets} */
    public int getId() {
        return nativeGetId(handle);
    }

    /** {@return whether the component has been laid out in a window, and has not left it} */
    public boolean isBoundToWindow() {
        return nativeIsBoundToWindow(handle);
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

    // Size and place. -----------------------------------------------------------------------------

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

    /** {@return what `setMinWidth` sets} */
    public int getMinWidth() {
        return nativeGetMinWidth(handle);
    }

    /** Sets the smallest height for MATCH_CONTENT, in pixels, paddings included. By default it is 0. */
    public void setMinHeight(int height) {
        nativeSetMinHeight(handle, height);
    }

    /** {@return what `setMinHeight` sets} */
    public int getMinHeight() {
        return nativeGetMinHeight(handle);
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

    /** {@return a copy of the layout config; to change it, pass it to `setLayoutConfig`} */
    public ChildConfig<?> getLayoutConfig() {
        return mLayoutConfig.clone();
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

    /** {@return the left, top, right and bottom padding in pixels, as set} */
    public int[] getPadding() {
        return new int[] {nativeGetPaddingLeft(handle), nativeGetPaddingTop(handle), nativeGetPaddingRight(handle),
            nativeGetPaddingBottom(handle)};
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
     * Returns the distance of the left edge from the parent's content, in pixels. The parent's padding and this
     * component's translation are not included. For an item of a ListComponent, it is the distance from the edge of
     * the list. An AdaptiveBoxLayout, a PageSlider and a SlideDrawer put each child into a box that they move: there it
     * is the distance from this box. `getLocationOnScreen` tells where the component is.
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

    /** {@return the distance from the top to the baseline of the text in pixels, or -1 if there is none} */
    public int getBaseline() {
        return nativeGetBaseLine(handle);
    }

    /**
     * Gives the component this place in its parent's content and this size, in pixels. Call it only where you place
     * children yourself: in `setArrangeListener` or in a {@link kivo.qor.components.flex.FlexContainer}.
     */
    public void arrange(int x, int y, int width, int height) {
        nativeArrange(handle, x, y, width, height);
    }

    /** Has the component measured and placed again with the next frame. Setters do this by themselves. */
    public void requestLayout() {
        nativeRequestLayout(handle);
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
     * Returns the part of the component that no container around it cuts off, in pixels of the screen, as the last
     * frame showed it. Its own rotation and scale do not count. Returns null if there is none, or if `isDisplayed`
     * returns false.
     */
    public Rect getVisibleRectOnScreen() {
        Rect visible = new Rect();
        boolean isVisible = nativeIsComponentDisplayed(handle)  // else the native returns the former place
                && nativeGetVisibleRectOnScreen(handle, visible, /*outOffset=*/new int[2]);
        return isVisible && visible.left < visible.right && visible.top < visible.bottom ? visible : null;
    }

    /**
     * Returns the matrix that leads from a point of this component to its place in the window, as the last frame
     * showed it. Its inverse tells where in a rotated or scaled component a finger is.
     */
    public Matrix getMatrixInWindow() {
        Matrix matrix = new Matrix();
        nativeGetMatrix(handle, matrix.getHandle());
        Reference.reachabilityFence(matrix);
        return matrix;
    }

    // Look. ---------------------------------------------------------------------------------------

    /**
     * Sets what is drawn behind the content, for example a ShapeElement. It fills the component, padding
     * included. With MATCH_CONTENT, the component is at least as large as a picture there. Null removes it.
     */
    public void setBackground(Element element) {
        background = copyIfStatesAreShared(element);  // before the native, since the contour listener reads it
        nativeSetBackground(handle, handleOf(background));
    }

    /** {@return the element behind the content, or null; a copy if another component has the one that was set} */
    public Element getBackground() {
        return background;
    }

    /** Sets what is drawn on top of the content and the children. It fills the component. Null removes it. */
    public void setForeground(Element element) {
        foreground = copyIfStatesAreShared(element);
        nativeSetForeground(handle, handleOf(foreground));
    }

    /** {@return the element on top of the content, see `getBackground`} */
    public Element getForeground() {
        return foreground;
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

    /** {@return the mark that `setCornerMark` has set, or null} */
    public CornerMark getCornerMark() {
        return cornerMark;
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
        setContourRefreshedListener(self -> {
            Contour contour = new Contour();
            contour.setRoundRect(new Rect(0, 0, getWidth(), getHeight()), radius);
            setContour(contour);
        });
        setClipToContourEnabled(true);
    }

    /**
     * Sets a listener that gives the component an outline with `setContour`. Its shadow has that shape. With
     * `setClipToContourEnabled(true)` the component and its children are clipped to it. For round corners, call
     * `setRoundedContour`, which sets a listener of its own. Null removes the listener: the outline then follows the
     * background.
     */
    public void setContourRefreshedListener(ContourRefreshedListener listener) {
        // Without any listener, clip and shadow would keep the size that they were set for.
        mContourListener = listener != null ? listener
                : self -> nativeSetContourFromElement(handle, handleOf(background));
        nativeSetOnContourRefreshedListener(handle, mContourListener);
    }

    /** Sets the outline, which is copied. Call it in a ContourRefreshedListener. */
    public void setContour(Contour contour) {
        nativeSetContour(handle, contour.getHandle());
        Reference.reachabilityFence(contour);
    }

    /**
     * Sets whether the component and its children are clipped to the outline. Off by default. Also call
     * `setContourRefreshedListener`, with a listener that sets the outline, or with null for that of the background.
     */
    public void setClipToContourEnabled(boolean enabled) {
        nativeSetClipToContourEnabled(handle, enabled);
    }

    /** {@return whether the component and its children are clipped to the outline} */
    public boolean isClipToContourEnabled() {
        return nativeIsClipToContourEnabled(handle);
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

    /** {@return the shadow that `setShadow` has set, or null} */
    public ShadowElement getShadow() {
        return shadow;
    }

    /** {@return the colour of the shadow} */
    public int getShadowColor() {
        return nativeGetShadowColor(handle);
    }

    /** Has the outline follow the background, unless a listener sets it already. */
    private void ensureContourListener() {
        if (mContourListener == null) {
            setContourRefreshedListener(null);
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

    /** Like `setDrawTask`, but draws between the background and the content. */
    public void setDrawTaskUnderContent(DrawTask task) {
        if (canvasUnderContent == null) {
            canvasUnderContent = new Canvas();
        }
        mDrawTaskUnderContent = task;
        nativeAddDrawTaskUnderContent(handle, task, canvasUnderContent.getHandle());
    }

    /** Draws the component again with the next frame, and runs its draw task. */
    public void invalidate() {
        nativeInvalidate(handle);
    }

    /**
     * Draws the component as it looks now, and all in it, into a canvas that has a texture. Shadows and what draw tasks
     * have drawn are left out. The matrix of the canvas does not count, and is replaced.
     */
    public void drawInto(Canvas canvas) {
        nativeDraw(handle, canvas.getHandle());
        Reference.reachabilityFence(canvas);
    }

    // Transformations. ----------------------------------------------------------------------------

    /**
     * Draws the component this many pixels further right and down than its layout has placed it. Its layout
     * and its siblings don't change. An offset that an animator has left behind is removed.
     */
    public void setTranslation(float x, float y) {
        // The engine removes an animator's offset only when the translation changes. So if the component is shown
        // elsewhere than its layout and the new translation say, another translation is set first.
        if (getShownLeft() != (int) (getLeft() + x)) {
            nativeSetTranslationX(handle, x + 1);
        }
        if (getShownTop() != (int) (getTop() + y)) {
            nativeSetTranslationY(handle, y + 1);
        }
        nativeSetTranslationX(handle, x);
        nativeSetTranslationY(handle, y);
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
     * Returns the distance of the left edge from the parent's content as the component is shown now, in pixels: with
     * its translation and with animations, which `getLeft` leaves out.
     */
    public float getShownLeft() {
        return nativeGetContentPositionX(handle);
    }

    /** Returns the distance of the top edge from the parent's content as the component is shown now, in pixels. */
    public float getShownTop() {
        return nativeGetContentPositionY(handle);
    }

    /**
     * Sets how far the component stands out towards the user, in pixels. By default it is 0. The sibling with
     * the greater value is drawn on top, and casts a shadow.
     */
    public void setTranslationZ(float z) {
        ensureContourListener();
        nativeSetTranslationZ(handle, z);
    }

    /** {@return what `setTranslationZ` sets} */
    public float getTranslationZ() {
        return nativeGetTranslationZ(handle);
    }

    /** Turns the drawing clockwise around the middle, or the pivot, in degrees. The layout stays the same. */
    public void setRotation(float degrees) {
        nativeSetRotation(handle, degrees);
    }

    /** {@return what `setRotation` sets} */
    public float getRotation() {
        return nativeGetRotation(handle);
    }

    /**
     * Enlarges the drawing around the middle by these factors; 1 is the normal size. The layout stays the
     * same, and touches are still reported in unscaled pixels.
     */
    public void setScale(float x, float y) {
        nativeSetScaleX(handle, x);
        nativeSetScaleY(handle, y);
    }

    /** {@return the first factor of `setScale`} */
    public float getScaleX() {
        return nativeGetScaleX(handle);
    }

    /** {@return the second factor of `setScale`} */
    public float getScaleY() {
        return nativeGetScaleY(handle);
    }

    /**
     * Sets the point around which `setRotation` turns and `setScale` enlarges, in pixels from the upper left corner. By
     * default it is the middle.
     */
    public void setPivot(float x, float y) {
        nativeSetPivotX(handle, x);
        nativeSetPivotY(handle, y);
    }

    /** {@return the x of the point that `setPivot` sets} */
    public float getPivotX() {
        return nativeGetPivotX(handle);
    }

    /** {@return the y of the point that `setPivot` sets} */
    public float getPivotY() {
        return nativeGetPivotY(handle);
    }

    /**
     * Names a part that two pages have in common, such as a photo. During a page transition, a part moves to
     * the part of the other page with the same name. See {@link kivo.qor.transition.TransitionScheduler}.
     * Null removes the name.
     */
    public void setTransitionSymbol(String symbol) {
        nativeSetTransitionSymbol(handle, symbol);
    }

    // States. -------------------------------------------------------------------------------------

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
     * Returns whether the component is in a window, and it and all containers around it are VISIBLE and have a size. It
     * may still be out of view: see `getVisibleRectOnScreen`.
     */
    public boolean isDisplayed() {
        return nativeIsComponentDisplayed(handle);
    }

    /**
     * Sets a listener that is called when the visibility of the parent changes, but not for containers further up.
     * Null removes the listener.
     */
    public void setParentVisibilityChangedListener(ParentVisibilityChangedListener listener) {
        mParentVisibilityChangedListener = listener;
        nativeSetOnParentVisibilityChangedCallback(handle, listener);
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

    /** Sets whether the component looks pressed. A finger does that by itself. */
    public void setPressed(boolean pressed) {
        nativeSetPressed(handle, pressed);
    }

    /** {@return whether a finger or a key presses the component} */
    public boolean isPressed() {
        return nativeIsPressed(handle);
    }

    /**
     * Sets a listener that is called when the component gets another state, such as pressed or disabled. Null removes
     * the listener.
     */
    public void setComponentStateChangedListener(ComponentStateChangedListener listener) {
        mComponentStateChangedListener = listener;
        nativeSetOnComponentStateChangedListener(handle, listener);
    }

    // Focus. --------------------------------------------------------------------------------------

    /**
     * Sets whether Tab and the arrow keys can give this component the focus. By default they can while the
     * component is clickable.
     */
    public void setFocusable(boolean focusable) {
        nativeSetFocusable(handle, focusable ? ALWAYS_FOCUSABLE : NEVER_FOCUSABLE);
    }

    /** {@return whether keys can give this component the focus while it is enabled and visible} */
    public boolean isFocusable() {
        return nativeIsFocusable(handle);
    }

    /**
     * Sets whether the component can have the focus in touch mode too, as a text field does. True also makes
     * it focusable by keys. The crown scrolls only the component with the focus: call this and then
     * `requestFocus` on what it is to scroll.
     *
     * <p>With true, a tap on a clickable component gives it the focus. So if you call this for the rows of a list, the
     * arrow keys go on from the row that was tapped last.
     */
    public void setTouchFocusable(boolean focusable) {
        nativeSetTouchFocusable(handle, focusable);
    }

    /** {@return what `setTouchFocusable` sets} */
    public boolean isTouchFocusable() {
        return nativeIsTouchFocusable(handle);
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

    /** {@return the id that `setNextFocus` has set for this side, or -1} */
    public int getNextFocus(int side) {
        return nativeGetUserNextFocus(handle, side);
    }

    /**
     * Sets whether the component looks different while it has the focus. If its background or foreground has
     * a FOCUSED state, that shows; otherwise a border appears. On by default, except for a TextField.
     */
    public void setFocusedEffect(boolean enabled) {
        nativeSetFocusedEffect(handle, enabled);
    }

    /** {@return what `setFocusedEffect` sets} */
    public boolean isFocusedEffect() {
        return nativeHasFocusedEffect(handle);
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
     * Sets a listener that is called when a screen reader comes to the component or leaves it. On the desktop none is
     * served. Null removes the listener.
     */
    public void setAccessibilityFocusListener(AccessibilityFocusListener listener) {
        mAccessibilityFocusListener = listener;
        nativeSetBarrierfreeFocusCallback(handle, listener);
    }

    // Clicks. -------------------------------------------------------------------------------------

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

    /** Calls the listener for clicks, as if the user had clicked the component. */
    public void performClick() {
        nativePerformClick(handle);
    }

    /**
     * Sets whether the component takes clicks, also without a listener. It is then pressed by a finger, can get the
     * focus, and keeps clicks from the container around it. A listener for clicks turns this on; false turns it off
     * again.
     */
    public void setClickable(boolean clickable) {
        nativeSetClickable(handle, clickable);
    }

    /** {@return whether the component takes clicks} */
    public boolean isClickable() {
        return nativeIsClickable(handle);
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

    // Touches and drags. --------------------------------------------------------------------------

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
     * With true, no container around this component can take over the present touch, for example to scroll. Call it in
     * a touch listener. False allows it again.
     */
    public void keepTouch(boolean keep) {
        nativeRequestForceForwardTouchEvent(handle, keep);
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
     * Sets by how many degrees a drag with DRAG_HORIZONTAL or DRAG_VERTICAL may deviate from that direction. By default
     * 26.57. It counts for the next `setDraggedListener`, so call it before that.
     */
    public void setDragAcceptAngle(float degrees) {
        nativeSetDragAcceptAngle(handle, degrees);
    }

    /** {@return what `setDragAcceptAngle` sets} */
    public float getDragAcceptAngle() {
        return nativeGetDragAcceptAngle(handle);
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

    // Keys, crown and mouse. ----------------------------------------------------------------------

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
     * Sets a listener that is called for the keys that edit, such as Ctrl+C, while the component has the focus and is
     * enabled. If the listener returns false, a menu item with the same keys acts. Null removes the listener.
     */
    public void setEditEventListener(EditEventListener listener) {
        mEditEventListener = listener == null ? null : new EditsWhileEnabled(this, listener);
        nativeSetOnEditCallback(handle, mEditEventListener);
    }

    /** For a window with shortcuts of its own: returns whether there is a listener for the keys that edit. */
    public boolean hasEditEventListener() {
        return mEditEventListener != null;
    }

    /**
     * For a window that loses the focus: ends a press by a key, on this component or in it, so that no click follows
     * when the key is released.
     */
    public void cancelKeyPress() {
        nativeSetPressed(nativeFindFocus(handle), /*pressed=*/false);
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
     * far as with 1. The default is 1, but 0.6 for a picker and a ListContainer, and 1.4 for a PageSlider.
     */
    public void setRotationSensitivity(float sensitivity) {
        nativeSetRotationSensitivity(handle, sensitivity);
    }

    /** {@return what `setRotationSensitivity` sets} */
    public float getRotationSensitivity() {
        return nativeGetRotationSensitivity(handle);
    }

    /**
     * Sets a listener for events of the mouse, see {@link MouseEventListener}. In the windows of `kivo.qor.desktop`
     * only those of its wheel come here. Null removes the listener.
     */
    public void setMouseEventListener(MouseEventListener listener) {
        mMouseEventListener = listener;
        nativeSetOnMouseCallback(handle, listener);
    }

    /**
     * Sets a listener that is called when the mouse pointer comes over the component, moves there, or leaves it. In the
     * windows of `kivo.qor.desktop` no such events arrive. Null removes the listener.
     */
    public void setHoverEventListener(HoverEventListener listener) {
        mHoverEventListener = listener;
        nativeSetOnHoverCallback(handle, listener);
    }

    /**
     * Sets a listener that is called for the same events before the children get them, and can keep the events from
     * them. Null removes the listener.
     */
    public void setForwardHoverListener(ForwardHoverListener listener) {
        mForwardHoverListener = listener;
        nativeSetOnForwardHoverCallback(handle, listener);
    }

    /**
     * Sets a listener that chooses the look of the mouse pointer over the component. In the windows of
     * `kivo.qor.desktop` it always looks the same. Null removes the listener.
     */
    public void setMousePointerListener(InnerMousePointerListener listener) {
        mInnerMousePointerListener = listener;
        nativeSetOnUpdatePointerStyleCallback(handle, listener);
    }

    // Scrolling. ----------------------------------------------------------------------------------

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

    // Scroll bars. --------------------------------------------------------------------------------

    // Scroll bars show only on a component that scrolls.

    /** Sets whether a scroll bar shows at the bottom. By default there is none. */
    public void setAxisXScrollBarEnabled(boolean enabled) {
        nativeSetAxisXScrollBarEnabled(handle, enabled);
    }

    /** {@return what `setAxisXScrollBarEnabled` sets} */
    public boolean isAxisXScrollBarEnabled() {
        return nativeIsAxisXScrollBarEnabled(handle);
    }

    /**
     * Sets whether a scroll bar shows on the right, or on the left if the layout direction is right to left. By
     * default there is none.
     */
    public void setAxisYScrollBarEnabled(boolean enabled) {
        nativeSetAxisYScrollBarEnabled(handle, enabled);
    }

    /** {@return what `setAxisYScrollBarEnabled` sets} */
    public boolean isAxisYScrollBarEnabled() {
        return nativeIsAxisYScrollBarEnabled(handle);
    }

    /**
     * Sets whether the scroll bars show only during a scroll, and fade out after it. By default they do, except in a
     * ListComponent, whose scroll bars always show.
     */
    public void setScrollbarFadingEnabled(boolean enabled) {
        nativeSetScrollbarFadingEnabled(handle, enabled);
    }

    /** {@return what `setScrollbarFadingEnabled` sets} */
    public boolean isScrollbarFadingEnabled() {
        return nativeIsScrollbarFadingOn(handle);
    }

    /** Sets how long the scroll bars stay after a scroll before they fade out, in ms. By default 500. */
    public void setScrollbarFadingDelay(int milliseconds) {
        nativeSetScrollbarFadingDelay(handle, milliseconds);
    }

    /** {@return what `setScrollbarFadingDelay` sets} */
    public int getScrollbarFadingDelay() {
        return nativeGetScrollbarFadingDelay(handle);
    }

    /** Sets how long the scroll bars take to fade out, in ms. By default 300. */
    public void setScrollbarFadingDuration(int milliseconds) {
        nativeSetScrollbarFadingDuration(handle, milliseconds);
    }

    /** {@return what `setScrollbarFadingDuration` sets} */
    public int getScrollbarFadingDuration() {
        return nativeGetScrollbarFadingDuration(handle);
    }

    /** Sets the colour of the thumb, which shows what part of the content is in view. By default it is white. */
    public void setScrollbarColor(int color) {
        nativeSetScrollbarColor(handle, color);
    }

    /** {@return what `setScrollbarColor` sets} */
    public int getScrollbarColor() {
        return nativeGetScrollbarColor(handle);
    }

    /** Sets the colour of the track, in which the thumb moves. By default it is light gray. */
    public void setScrollbarBackgroundColor(int color) {
        nativeSetScrollbarBackgroundColor(handle, color);
    }

    /** {@return what `setScrollbarBackgroundColor` sets} */
    public int getScrollbarBackgroundColor() {
        return nativeGetScrollbarBackgroundColor(handle);
    }

    /** Sets how thick the scroll bars are, in pixels. By default 10. */
    public void setScrollbarThickness(int thickness) {
        nativeSetScrollbarThickness(handle, thickness);
    }

    /** {@return what `setScrollbarThickness` sets} */
    public int getScrollbarThickness() {
        return nativeGetScrollbarThickness(handle);
    }

    /** Sets the radius of the thumb's corners, in pixels. By default it is 0. */
    public void setScrollbarRadius(float radius) {
        nativeSetScrollbarRoundRect(handle, radius > 0);
        nativeSetScrollbarRadius(handle, radius);
    }

    /** {@return what `setScrollbarRadius` sets} */
    public float getScrollbarRadius() {
        return nativeGetScrollbarRoundRect(handle) ? nativeGetScrollbarRadius(handle) : 0;
    }

    /** Sets whether the scroll bars lie over the content, as by default, or on a strip of their own beside it. */
    public void setScrollbarOverlapEnabled(boolean enabled) {
        nativeSetScrollbarOverlapEnabled(handle, enabled);
    }

    /** {@return what `setScrollbarOverlapEnabled` sets} */
    public boolean isScrollbarOverlapEnabled() {
        return nativeIsScrollbarOverlapEnabled(handle);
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

    // Fade edges. ---------------------------------------------------------------------------------

    /**
     * Sets whether the content of a component that scrolls fades out at the edges where there is more of it. Off by
     * default. Nothing shows until you also call `setFadeEffectWidth` and `setFadeEffectColor`.
     */
    public void setFadeEffectEnabled(boolean enabled) {
        nativeSetBoundaryFadeEffectEnable(handle, enabled);
    }

    /** {@return what `setFadeEffectEnabled` sets} */
    public boolean isFadeEffectEnabled() {
        return nativeGetBoundaryFadeEffectEnable(handle);
    }

    /** Sets over how many pixels the content fades out. By default 0. */
    public void setFadeEffectWidth(int width) {
        nativeSetFadeEffectBoundaryWidth(handle, width);
    }

    /** {@return what `setFadeEffectWidth` sets} */
    public int getFadeEffectWidth() {
        return nativeGetFadeEffectBoundaryWidth(handle);
    }

    /** Sets the colour into which the content fades: that of what lies behind it. By default it is transparent. */
    public void setFadeEffectColor(int color) {
        nativeSetFadeEffectColor(handle, color);
    }

    /** {@return what `setFadeEffectColor` sets} */
    public int getFadeEffectColor() {
        return nativeGetFadeEffectColor(handle);
    }

    // Called by the engine. -----------------------------------------------------------------------

    /** Called by the engine for the direction of the locale. Return true for right to left. */
    protected boolean isLayoutRtlFromContext() {
        return false;
    }

    /** Called when the layout direction is known: 0 for left to right, 1 for right to left. */
    protected void resolveLayoutConfigFromNative(int direction) {}

    /**
     * Like `resolveLayoutConfigFromNative`, which an application overrides. Called only after
     * `nativeSubscribeRtlPropertiesChangedCallback`.
     */
    void onRtlPropertiesChangedFromNative(int direction) {}

    // Listeners. ----------------------------------------------------------------------------------

    /**
     * Decides the size of a component in place of the engine, see `nativeRegisterEstimateSize`. An application sets a
     * size, or measures children in a {@link kivo.qor.components.flex.FlexContainer}.
     */
    interface EstimateSizeListener {
        /**
         * Called with the limits for the content, as the engine's measure specs. Return true if you have set
         * the size with `nativeSetEstimatedSize`.
         */
        boolean onEstimateSize(int widthSpec, int heightSpec);
    }

    /** See {@link #setParentVisibilityChangedListener}. */
    public interface ParentVisibilityChangedListener {
        /** Called when the parent's visibility has changed: VISIBLE, INVISIBLE or HIDDEN. */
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
     * See {@link #setMouseEventListener}. In the windows of `kivo.qor.desktop` the mouse acts as a finger, and only its
     * wheel comes here. {@link #setDraggedListener} reports both.
     */
    public interface MouseEventListener {
        /** Called for each event of the mouse on this component. Return true if you have used it. */
        boolean onMouseEvent(Component component, MouseEvent event);
    }

    /** See {@link #setHoverEventListener}. */
    public interface HoverEventListener {
        /**
         * Called when the mouse pointer comes over the component, moves there, or leaves it. Return true if
         * you have used the event.
         */
        boolean onHoverEvent(Component component, MultimodalEvent event);
    }

    /** See {@link #setForwardHoverListener}. */
    public interface ForwardHoverListener {
        /** Called before the children of a container get a hover event. Return false to keep it from them. */
        boolean onForwardHover(Component component, MultimodalEvent event);
    }

    /** See {@link #setMousePointerListener}. */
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
         * `TouchEvent.DOWN`. The place of a finger in the component is its place in `event.getFingers()` minus
         * `getLocationOnScreen()`, unless the component or a parent is rotated or scaled: see `getMatrixInWindow`.
         * `visibleLeft` and `visibleTop` are the upper left corner of what is visible of the component, in pixels of
         * the screen. `pointerMask` has a bit for the id of each finger that belongs to the component, and is 0 if all
         * do.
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

    /** See `nativeSetComputeInternalInsetsListener`. The engine only passes the insets on. */
    interface InnerComputeInternalInsetsListener {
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

    /** See {@link #setContourRefreshedListener}. */
    public interface ContourRefreshedListener {
        /** Called when size, padding or background have changed. Call `setContour` here. */
        void onContourRefreshed(Component component);
    }

    /** See {@link #setFocusChangedListener}. */
    public interface FocusChangedListener {
        /** Called with true when the component has got the focus, and with false when it has lost it. */
        void onFocusChange(Component component, boolean focused);
    }

    /** See {@link #setAccessibilityFocusListener}. */
    public interface AccessibilityFocusListener {
        /** Called when a screen reader comes to the component or leaves it. */
        void onAccessibilityFocus(Component component, int accessibilityId, boolean focused);
    }

    /** See `nativeSetOnVoiceEventCallback`. On the desktop no voice events arrive. */
    interface SpeechEventListener {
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
        /** Called after the component's first layout in a window, also when it has come back. */
        void onComponentBoundToWindow(Component component);
        /** Called when the component has left its window. */
        void onComponentUnboundFromWindow(Component component);
    }

    /** Called for changes of some properties, see `nativeSetObserverManager`. */
    interface ComponentObserverManager {
        /** Called with the name of the property, and numbers that describe the change. */
        void onChange(String property, int[] values);
    }

    /**
     * The space that the content takes from its window, as three rectangles and a number. The engine only
     * passes it on.
     */
    record InternalInsetsInfo(Rect first, Rect second, Rect third, int kind) {}

    // Natives. ------------------------------------------------------------------------------------

    native void nativeRegisterEstimateSize(long handle, EstimateSizeListener listener);
    native void nativeSetOnParentVisibilityChangedCallback(long handle,
            ParentVisibilityChangedListener listener);
    native void nativeSetOnComponentStateChangedListener(long handle, ComponentStateChangedListener listener);
    native void nativeSetOnClickCallback(long handle, ClickedListener listener);
    native void nativeSetOnDoubleClickCallback(long handle, DoubleClickedListener listener);
    native void nativeSetDragCallback(long handle, InnerDragEventListener listener);
    native void nativeSetOnKeyCallback(long handle, KeyEventListener listener);
    native void nativeSetOnUnconsumedKeyCallback(long handle, UnconsumedKeyEventListener listener);
    native void nativeSetOnMouseCallback(long handle, MouseEventListener listener);
    native void nativeSetOnHoverCallback(long handle, HoverEventListener listener);
    native void nativeSetOnForwardHoverCallback(long handle, ForwardHoverListener listener);
    native void nativeSetOnUpdatePointerStyleCallback(long handle, InnerMousePointerListener listener);
    native void nativeSetOnRotationCallback(long handle, RotationEventListener listener);
    native void nativeSetOnTouchEventCallback(long handle, InnerTouchEventListener listener);
    native void nativeSetOnForwardTouchCallback(long handle, InnerForwardTouchListener listener);
    native void nativeSetComputeInternalInsetsListener(long handle,
            InnerComputeInternalInsetsListener listener);
    native void nativeSetCanAcceptScrollListener(long handle, CanAcceptScrollListener listener);
    native void nativeSetOnLayoutRefreshListener(long handle, LayoutRefreshedListener listener);
    native void nativeSetOnContourRefreshedListener(long handle, ContourRefreshedListener listener);
    native void nativeSetOnFocusChangedCallback(long handle, FocusChangedListener listener);
    native void nativeSetBarrierfreeFocusCallback(long handle, AccessibilityFocusListener listener);
    native void nativeSetOnVoiceEventCallback(long handle, SpeechEventListener listener);
    native void nativeSetOnLongClickCallback(long handle, LongClickedListener listener);
    native void nativeAddDrawTaskUnderContent(long handle, DrawTask task, long canvas);
    native void nativeAddDrawTaskOverContent(long handle, DrawTask task, long canvas);
    native void nativeSetOnScaleCallback(long handle, ScaledListener listener);
    native void nativeSetOnDragCallback(long handle, int mode, DraggedListener listener);
    native void nativeSetOnEditCallback(long handle, EditEventListener listener);
    native void nativeEnableScrolledListener(long handle, boolean enable);
    native void nativeAddBindStateChangeCallback(long handle);
    native void nativeRemoveBindStateChangeCallback(long handle, int position);
    native void nativeSubscribeRtlPropertiesChangedCallback(long handle);
    native void nativeUnsubscribeRtlPropertiesChangedCallback(long handle);
    static native long nativeGetComponentHandle();
    native void nativeSetId(long handle, int id);
    native int nativeGetId(long handle);
    native void nativeSetName(long handle, String name);
    native String nativeGetName(long handle);
    native void nativeSetContentDescription(long handle, String text);
    native String nativeGetContentDescription(long handle);
    native void nativeSetTransitionSymbol(long handle, String symbol);
    native void nativeObjectBind(long handle);
    native void nativeApplyStyle(long handle, long style);
    native void nativeSetObserverManager(long handle);
    native void nativeOnSaveState(long handle, long state);
    native void nativeOnRestoreState(long handle, long state);
    native void nativeSetWidth(long handle, int width);
    native int nativeGetWidth(long handle);
    native void nativeSetHeight(long handle, int height);
    native int nativeGetHeight(long handle);
    native void nativeSetMinWidth(long handle, int width);
    native int nativeGetMinWidth(long handle);
    native void nativeSetMinHeight(long handle, int height);
    native int nativeGetMinHeight(long handle);
    native void nativeSetLeft(long handle, int left);
    native int nativeGetLeft(long handle);
    native void nativeSetTop(long handle, int top);
    native int nativeGetTop(long handle);
    native void nativeSetRight(long handle, int right);
    native int nativeGetRight(long handle);
    native void nativeSetBottom(long handle, int bottom);
    native int nativeGetBottom(long handle);
    native void nativeSetPositionX(long handle, int x);
    native void nativeSetPositionY(long handle, int y);
    native boolean nativeIsBoundToWindow(long handle);
    native void nativeSetComponentSize(long handle, int width, int height);
    native int[] nativeGetComponentSize(long handle);
    native void nativeSetComponentPosition(long handle, int left, int top, int right, int bottom);
    native void nativeSetHorizontalPosition(long handle, int left, int right);
    native void nativeSetVerticalPosition(long handle, int top, int bottom);
    native int[] nativeGetComponentPosition(long handle);
    native int[] nativeGetHorizontalPosition(long handle);
    native int[] nativeGetVerticalPosition(long handle);
    native void nativeSetPosition(long handle, int x, int y);
    /** Despite its name, moves the component itself, and neither its content nor the place that its layout has set. */
    native void nativeSetContentPosition(long handle, float x, float y);
    native void nativeSetContentPositionX(long handle, float x);
    native void nativeSetContentPositionY(long handle, float y);
    native float nativeGetContentPositionX(long handle);
    native float nativeGetContentPositionY(long handle);
    native void nativeEstimateSize(long handle, int widthSpec, int heightSpec);
    native void nativeSetEstimatedSize(long handle, int width, int height);
    native int nativeGetEstimatedWidth(long handle);
    native int nativeGetEstimatedHeight(long handle);
    native void nativeRequestLayout(long handle);
    native void nativeInvalidate(long handle);
    native int nativeGetBaseLine(long handle);
    native void nativeArrange(long handle, int x, int y, int width, int height);
    native void nativeUpdateInternalInsets(long handle, int[] insets);
    native void nativeSetPadding(long handle, int left, int top, int right, int bottom);
    native void nativeSetPaddingRelative(long handle, int start, int top, int end, int bottom);
    native int nativeGetPaddingLeft(long handle);
    native int nativeGetPaddingStart(long handle);
    native int nativeGetPaddingTop(long handle);
    native int nativeGetPaddingRight(long handle);
    native int nativeGetPaddingEnd(long handle);
    native int nativeGetPaddingBottom(long handle);
    native void nativeSetLayoutDirection(long handle, int direction);
    native int nativeGetLayoutDirection(long handle);
    native int nativeGetLayoutDirectionResolved(long handle);
    native boolean nativeIsRtl(long handle);
    native boolean nativeIsIdentityMatrix(long handle);
    native void nativeGetMatrix(long handle, long matrix);
    native void nativeGetLocationOnScreen(long handle, int[] out);
    native boolean nativeGetLocalVisibleRect(long handle, Rect out);
    native boolean nativeGetWindowVisibleRect(long handle, Rect out);
    native boolean nativeGetVisibleRectOnScreen(long handle, Rect out, int[] outOffset);
    native void nativeSetRotation(long handle, float degrees);
    native float nativeGetRotation(long handle);
    native void nativeSetPivotX(long handle, float x);
    native float nativeGetPivotX(long handle);
    native void nativeSetPivotY(long handle, float y);
    native float nativeGetPivotY(long handle);
    native void nativeSetScaleX(long handle, float scale);
    native float nativeGetScaleX(long handle);
    native void nativeSetScaleY(long handle, float scale);
    native float nativeGetScaleY(long handle);
    native void nativeSetTranslationX(long handle, float x);
    native float nativeGetTranslationX(long handle);
    native void nativeSetTranslationY(long handle, float y);
    native float nativeGetTranslationY(long handle);
    native void nativeSetTranslationZ(long handle, float z);
    native float nativeGetTranslationZ(long handle);
    native void nativeSetAltitude(long handle, float altitude);
    native float nativeGetAltitude(long handle);
    native void nativeSetAlpha(long handle, float alpha);
    native float nativeGetAlpha(long handle);
    native boolean nativeHasOverlaps(long handle);
    native void nativeSetBackground(long handle, long element);
    native void nativeSetForeground(long handle, long element);
    /** Despite its name, only stores a number for the host. */
    native void nativeSetForegroundGravity(long handle, int gravity);
    native int nativeGetForegroundGravity(long handle);
    native void nativeSetContentEnable(long handle, boolean enabled);
    native boolean nativeGetContentEnable(long handle);
    native void nativeDraw(long handle, long canvas);
    native void nativeSetContour(long handle, long contour);
    native void nativeSetContourFromElement(long handle, long element);
    /** Despite its name, sets only the alpha of the contour: 1 to 4 make it opaque, 0 makes it transparent. */
    native void nativeSetDefaultContour(long handle, int type);
    native void nativeRefreshContour(long handle);
    native void nativeSetClipToContourEnabled(long handle, boolean enabled);
    native boolean nativeIsClipToContourEnabled(long handle);
    native void nativeSetClipEnabled(long handle, boolean enabled);
    native boolean nativeGetClipEnabled(long handle);
    native void nativeSetCornerRadius(long handle, float radius);
    native float nativeGetCornerRadius(long handle);
    native void nativeSetShadowColor(long handle, int color);
    native int nativeGetShadowColor(long handle);
    native void nativeSetShadowStyle(long handle, long element);
    native void nativeSetCornerRadii(long handle, float[] radii);
    native float[] nativeGetCornerRadii(long handle);
    native void nativeSetShadowEffectParams(long handle, float[] params);
    native void nativeSetFadeEffectBoundaryWidth(long handle, int width);
    native int nativeGetFadeEffectBoundaryWidth(long handle);
    native void nativeSetFadeEffectColor(long handle, int color);
    native int nativeGetFadeEffectColor(long handle);
    native void nativeSetBoundaryFadeEffectEnable(long handle, boolean enabled);
    native boolean nativeGetBoundaryFadeEffectEnable(long handle);
    native void nativeSetCornerMark(long handle, long mark);
    native void nativeEnableCornerMark(long handle, boolean enabled);
    native float nativeGetBoundaryFadeEffectRate(long handle, int side);
    native void nativeSetVisibility(long handle, int visibility);
    native int nativeGetVisibility(long handle);
    native boolean nativeIsComponentDisplayed(long handle);
    native void nativeSetEnabled(long handle, boolean enabled);
    native void nativeSetEnabledKeepingFocus(long handle, boolean enabled);
    native boolean nativeIsEnabled(long handle);
    native void nativeSetSelected(long handle, boolean selected);
    native boolean nativeIsSelected(long handle);
    native void nativeSetPressed(long handle, boolean pressed);
    native boolean nativeIsPressed(long handle);
    native void nativeSetClickable(long handle, boolean clickable);
    native boolean nativeIsClickable(long handle);
    native void nativeSetLongClickable(long handle, boolean clickable);
    native boolean nativeReleaseClicks(long handle, boolean evenIfFocused);
    native boolean nativeIsLongClickOn(long handle);
    native boolean nativePerformClick(long handle);
    native boolean nativeExecuteLongClick(long handle);
    native boolean nativeExecuteDoubleClick(long handle);
    native boolean nativePerformScale(long handle);
    native boolean nativePerformNewDrag(long handle);
    /**
     * Despite its name, sets a number: if several components under a finger recognize this gesture, the one with the
     * highest number gets it. The gestures are 0 tap, 1 long press, 2 drag in any direction, 3 horizontal drag, 4
     * vertical drag, 5 pinch and 6 double tap.
     */
    native void nativeSetGesturePriorityCallback(long handle, int gesture, int priority);
    native int nativeGetGesturePriorityCallback(long handle, int gesture);
    native void nativeSetDragAcceptAngle(long handle, float degrees);
    native float nativeGetDragAcceptAngle(long handle);
    native void nativeRequestForceForwardTouchEvent(long handle, boolean force);
    native void nativeSetSoundEnable(long handle, boolean enabled);
    native boolean nativeIsSoundEnable(long handle);
    native void nativePlaySound(long handle, int sound);
    native void nativeSetVibrationEffectEnabled(long handle, boolean enabled);
    native boolean nativeIsVibrationEffectEnabled(long handle);
    native void nativeSetRotationSensitivity(long handle, float sensitivity);
    native float nativeGetRotationSensitivity(long handle);
    native boolean nativeStartDragAndDrop(long handle, long shadow);
    native void nativeSetFocusable(long handle, int mode);
    native int nativeGetFocusable(long handle);
    native boolean nativeIsFocusable(long handle);
    native void nativeSetTouchFocusable(long handle, boolean focusable);
    native boolean nativeIsTouchFocusable(long handle);
    native boolean nativeIsFocused(long handle);
    native boolean nativeHasFocus(long handle);
    native boolean nativeRequestFocus(long handle);
    native void nativeClearFocus(long handle);
    native void nativeClearComingFocus(long handle);
    native long nativeFindFocus(long handle);
    native long nativeFindComingFocus(long handle);
    native long nativeGetParent(long handle);
    native long nativeFindNextFocus(long handle, int side);
    native boolean nativeFindRequestNextFocus(long handle, int side);
    native void nativeSetUserNextFocus(long handle, int side, int id);
    native int nativeGetUserNextFocus(long handle, int side);
    native void nativeSetFocusedEffect(long handle, boolean enabled);
    native boolean nativeHasFocusedEffect(long handle);
    native void nativeSetFocusBorderEnable(long handle, boolean enabled);
    native boolean nativeGetFocusBorderEnable(long handle);
    native void nativeSetFocusBorderWidth(long handle, int width);
    native int nativeGetFocusBorderWidth(long handle);
    native void nativeSetFocusBorderPadding(long handle, int padding);
    native int nativeGetFocusBorderPadding(long handle);
    native void nativeShowFocusBorder(long handle);
    native void nativeHideFocusBorder(long handle);
    native void nativeSetFocusBorderRadii(long handle, float[] radii);
    native float[] nativeGetFocusBorderRadii(long handle);
    native void nativeScrollTo(long handle, int x, int y);
    native void nativeScrollBy(long handle, int dx, int dy);
    native int nativeGetScrollX(long handle);
    native int nativeGetScrollY(long handle);
    native int nativeGetScrollState(long handle);
    native boolean nativeCanScroll(long handle, int direction);
    native void nativeSetAxisXScrollBarEnabled(long handle, boolean enabled);
    native boolean nativeIsAxisXScrollBarEnabled(long handle);
    native void nativeSetAxisYScrollBarEnabled(long handle, boolean enabled);
    native boolean nativeIsAxisYScrollBarEnabled(long handle);
    native void nativeSetScrollbarFadingEnabled(long handle, boolean enabled);
    native boolean nativeIsScrollbarFadingOn(long handle);
    native void nativeSetScrollbarFadingDelay(long handle, int milliseconds);
    native int nativeGetScrollbarFadingDelay(long handle);
    native void nativeSetScrollbarFadingDuration(long handle, int milliseconds);
    native int nativeGetScrollbarFadingDuration(long handle);
    native void nativeSetScrollbarColor(long handle, int color);
    native int nativeGetScrollbarColor(long handle);
    native void nativeSetScrollbarBackgroundColor(long handle, int color);
    native int nativeGetScrollbarBackgroundColor(long handle);
    native void nativeSetScrollbarThickness(long handle, int thickness);
    native int nativeGetScrollbarThickness(long handle);
    native void nativeSetScrollbarOverlapEnabled(long handle, boolean enabled);
    native boolean nativeIsScrollbarOverlapEnabled(long handle);
    native void nativeSetScrollbarRoundRect(long handle, boolean round);
    native boolean nativeGetScrollbarRoundRect(long handle);
    native void nativeSetScrollbarRadius(long handle, float radius);
    native float nativeGetScrollbarRadius(long handle);
    native void nativeSetScrollbarStartAngle(long handle, float degrees);
    native float nativeGetScrollbarStartAngle(long handle);
    native void nativeSetScrollbarSweepAngle(long handle, float degrees);
    native float nativeGetScrollbarSweepAngle(long handle);
    native void nativeSetCentralScrollMode(long handle, boolean central);
    native boolean nativeGetCentralScrollMode(long handle);
    native void nativeSetMode(long handle, int mode);
    native int nativeGetMode(long handle);
    native int nativeGetModeResolved(long handle);
    native void nativeSetScrollBarMode(long handle, int mode);
    native int nativeGetScrollBarMode(long handle);
    native void nativeSetCenterZoomFactor(long handle, float x, float y);
    native float[] nativeGetCenterZoomFactor(long handle);
    native void nativeSubscribeVoiceEvent(long handle);
    native void nativeUnsubscribeVoiceEvents(long handle);
    native void nativeCreateVoiceEvent(long handle, String speech, int scene, boolean flag);
    native void nativeSetSynonyms(long handle, String[] synonyms);
    native void nativeSetBadgeInfo(long handle, String[] keys, String[] values);
    native void nativeCreateGestureEvent(long handle, int kind, int value, boolean flag);
    native void nativeSubscribeGestureEvent(long handle);
    native void nativeUnsubscribeGestureEvents(long handle);
    native void nativeSetAccessibility(long handle, int mode);
    native int nativeGetAccessibility(long handle);
    native void nativeSetBarrierfreeDescription(long handle, String text);
    native String nativeGetBarrierfreeDescription(long handle);
    native void nativeAnnounceAccessibility(long handle, String text);
    native void nativeNotifyAccessibility(long handle, int type);

    static final class ComponentCleaner {
        static native void nativeComponentRelease(long handle);
    }
}
