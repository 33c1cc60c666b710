package kivo.qor.components;

import static kivo.qor.components.ComponentTest.place;
import static kivo.qor.components.ComponentTest.root;
import static kivo.qor.testkit.TestEngine.onUiThread;
import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertFalse;
import static org.junit.Assert.assertNull;
import static org.junit.Assert.assertTrue;

import java.io.ByteArrayOutputStream;
import java.io.PrintStream;
import java.lang.reflect.Field;
import java.lang.reflect.Proxy;
import java.util.ArrayList;
import java.util.Arrays;
import java.util.List;
import java.util.function.IntSupplier;
import java.util.stream.Collectors;
import java.util.stream.Stream;
import kivo.multimodalinput.event.BodyLanguageEvent;
import kivo.multimodalinput.event.MouseEvent;
import kivo.multimodalinput.event.SpeechEvent;
import kivo.multimodalinput.event.TouchEvent;
import kivo.qor.testkit.Events;
import kivo.qor.testkit.TestEngine;
import kivo.qor.utils.CallbackHelper;
import kivo.qor.utils.Point;
import org.junit.Test;

public class ListenersTest {
    private record HostEvent() implements TouchEvent, MouseEvent {}

    private final List<String> events = new ArrayList<>();
    private ComponentContainer root;
    /** The component with the listeners. It appears as `c` in the recorded calls. */
    private ComponentContainer component;
    private long handle;
    private boolean listenerResult = true;

    private void makeScene() {
        root = root();
        component = new ComponentContainer();
        handle = component.getHandle();
        place(root, component, 0, 0, 50);
        Events.traverse(root.getHandle());
    }

    /** Returns a short text for an argument of a listener, such as the values of a record without their names. */
    private String textOf(Object value) {
        if (value instanceof Point point) {
            return Arrays.toString(point.position);
        } else if (value instanceof int[] values) {
            return Arrays.toString(values);
        } else if (value instanceof SpeechEvent e) {
            return List.of(e.time, e.action, e.actionProperty, e.scene, e.mode).toString();
        }
        return value == component ? "c" : String.valueOf(value).replaceAll("\\w+=", "");
    }

    /**
     * Sets the component's field to a listener that records its calls, and returns that listener. Its methods
     * return `listenerResult`, or 42 if their type is int.
     */
    private Object setRecordingListener(String fieldName) throws Exception {
        Field field = fieldOf(fieldName);
        Object listener = Proxy.newProxyInstance(getClass().getClassLoader(),
                new Class<?>[] {field.getType()}, (proxy, method, arguments) -> {
                    Stream<Object> all = arguments == null ? Stream.empty() : Stream.of(arguments);
                    events.add(all.map(this::textOf)
                            .collect(Collectors.joining(" ", method.getName() + "(", ")")));
                    return method.getReturnType() == int.class ? (Object) 42 : (Object) listenerResult;
                });
        field.set(component, listener);
        return listener;
    }

    /** Calls the native that tells the engine of the listener in this field, or removes it for null. */
    private void install(String nativeName, String field, Object listener) throws Exception {
        Field listenerField = fieldOf(field);
        listenerField.getDeclaringClass().getDeclaredMethod(nativeName, long.class, listenerField.getType())
                .invoke(component, handle, listener);
    }

    /** Returns the field of a component, or else that of a container. */
    private static Field fieldOf(String name) throws Exception {
        boolean isOfComponents = Stream.of(Component.class.getDeclaredFields())
                .anyMatch(field -> field.getName().equals(name));
        return (isOfComponents ? Component.class : ComponentContainer.class).getDeclaredField(name);
    }

    /** Checks the calls since the last check. */
    private void assertEvents(String... calls) {
        assertEquals(List.of(calls), events);
        events.clear();
    }

    /** Sends the component an event of a kind in events.cpp, and returns its result. */
    private int fire(String kind) {
        return Events.fire(handle, kind, new HostEvent(), /*onNativeThread=*/false);
    }

    @Test
    public void listenersGetTheirEventsAndDecideTheResults() throws Exception {
        // `result` is what the component returns for the event: in most cases, what the listener has returned.
        record Case(String setter, String field, String event, int result, String call) {}
        // The events with all their values are made in events.cpp. A touch comes with the left and the top of what is
        // visible, both 0, then the action 3, which is a move, and the pointer mask 5.
        String key = "KeyEventImpl[1, 2054, 70, 1, keys, 9, 1234]";
        Case[] cases = {
            new Case("OnKeyCallback", "mKeyEventListener", "key", 1, "onKeyEvent(c " + key + ")"),
            new Case("OnUnconsumedKeyCallback", "mUnconsumedKeyEventListener", "unconsumed key", 1,
                    "onUnconsumedKeyEvent(c " + key + ")"),
            new Case("OnRotationCallback", "mRotationEventListener", "rotation", 1,
                    "onRotationEvent(c RotationEventImpl[1.5, 5, crown, 8, 4321])"),
            new Case("OnTouchEventCallback", "mInnerTouchListener", "touch", 1,
                    "onTouchEvent(c HostEvent[] 0 0 3 5)"),
            new Case("OnTouchEventCallback", "mInnerTouchListener", "mouse touch", 1,
                    "onTouchEvent(c TouchEventProxy[HostEvent[]] 0 0 3 5)"),
            new Case("OnForwardTouchCallback", "mInnerForwardTouchListener", "forward touch", 1,
                    "onForwardTouch(c HostEvent[] 0 0 3 5)"),
            new Case("OnMouseCallback", "mMouseEventListener", "mouse", 1, "onMouseEvent(c HostEvent[])"),
            new Case("OnHoverCallback", "mHoverEventListener", "hover", 1, "onHoverEvent(c HostEvent[])"),
            new Case("OnForwardHoverCallback", "mForwardHoverListener", "hover", 0,
                    "onForwardHover(c HostEvent[])"),
            new Case("OnUpdatePointerStyleCallback", "mInnerMousePointerListener", "pointer style", 42,
                    "onUpdatePointerStyle(c HostEvent[])"),
            new Case("DragCallback", "mInnerDragListener", "drop", 1, "onDrag(c 6 1.5 2.5)"),
            new Case("CanAcceptScrollListener", "mCanAcceptScrollListener", "can scroll", 1,
                    "canAcceptScroll(c 3 false)"),
            new Case("OnVoiceEventCallback", "mSpeechEventListener", "speech", 1,
                    "onSpeechEvent(c [77, 1, property, 2, 3])"),
            new Case("BarrierfreeFocusCallback", "mAccessibilityFocusListener", "accessibility", 1,
                    "onAccessibilityFocus(c # true)"),
            new Case("OnEditCallback", "mEditEventListener", "edit", 1,
                    "onCopy()onPaste()onCut()onUndo()onSelectAll()onDelete()onForwardDelete()"),
            new Case("ComputeInternalInsetsListener", "mInnerComputeInternalInsetsListener", "insets", 0,
                    "onComputeInternalInsets(InternalInsetsInfo[Rect(10, 20, 40, 60), "
                            + "Rect(1, 1, 2, 2), Rect(0, 0, 0, 0), 7])"),
        };
        onUiThread(() -> {
            for (Case each : cases) {
                makeScene();
                component.nativeSetTouchFocusable(handle, true);
                component.nativeRequestFocus(handle);
                install("nativeSet" + each.setter, each.field, setRecordingListener(each.field));
                assertEquals(each.event, each.result, fire(each.event));
                // The accessibility listener also gets the component's id, which is not known beforehand.
                String calls = events.stream().distinct().collect(Collectors.joining());
                assertEquals(each.call, calls.replaceAll("Focus\\(c \\d+", "Focus(c #"));
                events.clear();

                install("nativeSet" + each.setter, each.field, /*listener=*/null);
                fire(each.event);
                assertEvents();
            }
        });
    }

    @Test
    public void hostActionsCallListenersToo() throws Exception {
        record Case(String setter, String field, Runnable action, String beginningOfCall) {}
        Case[] cases = {
            new Case("OnClickCallback", "mClickedListener", () -> component.nativePerformClick(handle), "onClick(c)"),
            new Case("OnDoubleClickCallback", "mDoubleClickedListener",
                    () -> component.nativeExecuteDoubleClick(handle), "onDoubleClick(c)"),
            new Case("OnLongClickCallback", "mLongClickedListener",
                    () -> component.nativeExecuteLongClick(handle), "onLongClicked(c)"),
            new Case("OnScaleCallback", "mScaledListener", () -> component.nativePerformScale(handle),
                    "onScaleStart(c ScaleInfo"),
            new Case("OnComponentStateChangedListener", "mComponentStateChangedListener",
                    () -> component.nativeSetSelected(handle, true), "onComponentStateChanged(c "),
            new Case("OnParentVisibilityChangedCallback", "mParentVisibilityChangedListener",
                    () -> root.nativeSetVisibility(root.getHandle(), Component.INVISIBLE),
                    "onParentVisibilityChanged(c 1)"),
            new Case("OnContourRefreshedListener", "mContourListener",
                    () -> component.nativeRefreshContour(handle), "onContourRefreshed(c)"),
            new Case("OnFocusChangedCallback", "mFocusChangedListener", () -> {
                component.nativeSetTouchFocusable(handle, true);
                component.nativeRequestFocus(handle);
            }, "onFocusChange(c true)"),
            new Case("OnLayoutRefreshListener", "mLayoutRefreshedListener", () -> {
                component.nativeSetWidth(handle, 9);
                Events.traverse(root.getHandle());
            }, "onRefreshed(c)"),
        };
        onUiThread(() -> {
            for (Case each : cases) {
                makeScene();
                install("nativeSet" + each.setter, each.field, setRecordingListener(each.field));
                events.clear();
                each.action.run();
                assertTrue(each.beginningOfCall + " in " + events,
                        events.stream().anyMatch(call -> call.startsWith(each.beginningOfCall)));
            }
        });
    }

    @Test
    public void performNewDragCallsTheDragListener() throws Exception {
        onUiThread(() -> {
            makeScene();
            component.nativeSetOnDragCallback(
                    handle, Component.DRAG_BOTH_WAYS,
                    (Component.DraggedListener) setRecordingListener("mDraggedListener"));
            events.clear();
            assertTrue(component.nativePerformNewDrag(handle));
            assertTrue(events.toString(), events.stream().anyMatch(s -> s.startsWith("onDragStart(c ")));
        });
    }

    @Test
    public void windowBlurListenerIsCalledUntilRemoved() throws Exception {
        onUiThread(() -> {
            makeScene();
            component.nativeOnWindowBlurListener(
                    handle, (ComponentContainer.WindowBlurListener) setRecordingListener("mWindowBlurListener"));

            fire("window blur");
            assertEvents("onWindowBlur()");

            component.nativeOnWindowBlurListener(handle, /*listener=*/null);
            fire("window blur");
            assertEvents();
        });
    }

    @Test
    public void scrollAndPropertyListenersGetTheNewValues() throws Exception {
        onUiThread(() -> {
            makeScene();
            setRecordingListener("mScrolledListenerInternal");
            setRecordingListener("mComponentObserverManager");
            component.nativeEnableScrolledListener(handle, true);
            component.nativeSetObserverManager(handle);

            component.nativeScrollTo(handle, 3, 4);
            fire("scroll state");  // 2, the content settles
            fire("property");  // named "size", with the values 3 and 4
            assertEvents("onContentScrolled(c 3 4 0 0)", "scrolledStageUpdate(c 2)",
                    "onChange(size [3, 4])");

            component.nativeEnableScrolledListener(handle, false);
            component.nativeScrollTo(handle, 0, 0);
            assertEvents();
        });
    }

    /**
     * Sends an event. Returns the methods of the drag listener that it calls, each without the prefix `onDrag`. In
     * `PreAccept(c 4)`, the 4 is the direction of the stroke: to the right.
     */
    private String dragCallsOf(String kind) {
        events.clear();
        fire(kind);
        return events.stream().map(call -> call.replaceAll("onDrag|\\(c DragInfo.*", "")).distinct()
                .collect(Collectors.joining(" "));
    }

    /** Gives the component a drag listener, and the root a click listener, which competes for the finger. */
    private void makeDraggableScene() throws Exception {
        makeScene();
        root.setClickedListener(source -> {});
        component.setDraggedListener(
                Component.DRAG_HORIZONTAL, (Component.DraggedListener) setRecordingListener("mDraggedListener"));
    }

    @Test
    public void dragListenerFollowsEachStep() throws Exception {
        onUiThread(() -> {
            makeDraggableScene();
            assertEquals("Down PreAccept(c 4) Start Update End", dragCallsOf("long stroke"));
            assertEquals("Down Cancel", dragCallsOf("short stroke"));  // too short for a drag
        });
    }

    @Test
    public void endOfDragTellsWhetherTheTouchWasCancelled() throws Exception {
        onUiThread(() -> {
            makeDraggableScene();
            for (String stroke : new String[] {"long stroke", "lost stroke"}) {
                boolean isCancelled = stroke.equals("lost stroke");
                assertEquals("Down PreAccept(c 4) Start Update End", dragCallsOf(stroke));
                // The last value of the DragInfo tells it.
                String end = events.get(events.size() - 1);
                assertEquals(end, isCancelled, end.endsWith(", true])"));
            }
        });
    }

    @Test
    public void dragListenerCanRefuseTheDrag() throws Exception {
        onUiThread(() -> {
            makeDraggableScene();
            listenerResult = false;
            assertEquals("Down PreAccept(c 4) Cancel", dragCallsOf("long stroke"));
        });
    }

    @Test
    public void touchIsCancelledWhenItsComponentIsRemoved() throws Exception {
        onUiThread(() -> {
            makeScene();
            component.setTouchListener((Component.InnerTouchEventListener) setRecordingListener("mInnerTouchListener"));
            fire("press");
            events.clear();

            root.removeComponent(component);
            Events.traverse(root.getHandle());
            assertEvents("onTouchEvent(c TouchEventProxy[null] 0 0 6 0)");  // the action 6 is a cancel
        });
    }

    /** Has the listeners that the next test calls. */
    private static final class Host {
        static IntSupplier shared = () -> 8;
        IntSupplier own = () -> 7;
        Object ofAnotherType = own;
    }

    @Test
    public void missingHostMemberGivesDefaultResult() throws Exception {
        record Call(String what, long handle, Host host, String field, boolean isStatic, String method) {}
        onUiThread(() -> {
            Host host = new Host();
            long h = 1;  // serves as the handle of `host`
            CallbackHelper.add(h, host);
            assertEquals(7, Events.callListener(h, host, "own", /*isStatic=*/false, "getAsInt"));
            assertEquals(8, Events.callListener(h, host, "shared", /*isStatic=*/true, "getAsInt"));

            for (Call each : List.of(
                    new Call("no such field", h, host, "missing", /*isStatic=*/false, "getAsInt"),
                    new Call("not static", h, host, "own", /*isStatic=*/true, "getAsInt"),
                    new Call("declared as Object", h, host, "ofAnotherType", /*isStatic=*/false, "getAsInt"),
                    new Call("no such method", h, host, "own", /*isStatic=*/false, "missing"),
                    new Call("no host object", h, /*host=*/null, "own", /*isStatic=*/false, "getAsInt"),
                    new Call("no such handle", h + 1, host, "own", /*isStatic=*/false, "getAsInt"))) {
                assertEquals(each.what, -1,
                        Events.callListener(each.handle, each.host, each.field, each.isStatic, each.method));
            }
        });
    }

    // The samples with their numbers are made in events.cpp. A Point has no equals, so points are compared as text.

    @Test
    public void dragInfoKeepsAllFields() throws Exception {
        onUiThread(() -> {
            DragInfo drag = (DragInfo) Events.sample(Events.DRAG_INFO);
            assertEquals(new DragInfo(drag.downPoint(), drag.startPoint(), drag.updatePoint(), 7, 8, 3.5, -2), drag);
            assertEquals("[1.0, 2.0][3.0, 4.0][5.0, 6.0]",
                    textOf(drag.downPoint()) + textOf(drag.startPoint()) + textOf(drag.updatePoint()));
        });
    }

    @Test
    public void scaleInfoKeepsAllFields() throws Exception {
        onUiThread(() -> {
            ScaleInfo scale = (ScaleInfo) Events.sample(Events.SCALE_INFO);
            assertEquals(new ScaleInfo(scale.firstPoint(), scale.secondPoint(), 5, 6, 7, 8, 9, 10, 11, 12), scale);
            assertEquals("[1.0, 2.0][3.0, 4.0]", textOf(scale.firstPoint()) + textOf(scale.secondPoint()));
        });
    }

    @Test
    public void bodyLanguageEventKeepsAllFields() throws Exception {
        onUiThread(() -> {
            BodyLanguageEvent seen = (BodyLanguageEvent) Events.sample(Events.COMPUTER_VISION);
            assertEquals("77 5 [0.5, 1.5]",
                    seen.time() + " " + seen.gesture() + " " + Arrays.toString(seen.values()));
            assertEquals(4, ((BodyLanguageEvent) Events.sample(Events.SENSOR)).gesture());
            int unknownType = 4;
            assertNull(Events.sample(unknownType));
        });
    }

    @Test
    public void listenerFieldIsReadAtEachCall() throws Exception {
        onUiThread(() -> {
            makeScene();
            // The engine calls the listener in the field, and not the one that the native gets.
            component.nativeSetOnUpdatePointerStyleCallback(handle, (source, event) -> 1);
            component.mInnerMousePointerListener = (source, event) -> 7;
            assertEquals(7, fire("pointer style"));
        });
    }

    @Test
    public void missingOrThrowingPointerStyleListenerGivesMinusOne() throws Exception {
        onUiThread(() -> {
            makeScene();
            component.nativeSetOnUpdatePointerStyleCallback(handle, (source, event) -> 1);
            component.mInnerMousePointerListener = null;
            assertEquals(-1, fire("pointer style"));

            component.mInnerMousePointerListener = (source, event) -> {
                throw new IllegalArgumentException("on purpose");
            };
            assertEquals(-1, fire("pointer style"));
        });
    }

    @Test
    public void listenerMayRemoveItself() throws Exception {
        onUiThread(() -> {
            makeScene();
            component.nativeSetOnUpdatePointerStyleCallback(handle, (source, event) -> 1);
            component.mInnerMousePointerListener = (source, event) -> {
                component.nativeSetOnUpdatePointerStyleCallback(handle, null);
                return 8;
            };
            assertEquals(8, fire("pointer style"));
        });
    }

    @Test
    public void unknownThreadIsAttachedDuringItsCall() throws Exception {
        onUiThread(() -> {
            makeScene();
            Thread[] caller = {null};
            component.mUnconsumedKeyEventListener = (source, event) -> {
                caller[0] = Thread.currentThread();
                return true;
            };
            component.nativeSetOnUnconsumedKeyCallback(handle, component.mUnconsumedKeyEventListener);

            assertEquals(1, Events.fire(
                    handle, "unconsumed key", /*hostEvent=*/null, /*onNativeThread=*/true));
            assertFalse(caller[0].isAlive());  // the engine has detached the thread again
        });
    }

    @Test
    public void bindStateCallbacksAreRemovedByPosition() throws Exception {
        onUiThread(() -> {
            makeScene();
            setRecordingListener("mBindStateChangedListener");
            component.nativeAddBindStateChangeCallback(handle);
            component.nativeAddBindStateChangeCallback(handle);
            component.nativeRemoveBindStateChangeCallback(handle, 1);
            component.nativeRemoveBindStateChangeCallback(handle, 1);  // only position 0 is left

            root.removeComponent(component);
            root.addComponent(component);
            Events.traverse(root.getHandle());
            assertEvents("onComponentUnboundFromWindow(c)", "onComponentBoundToWindow(c)");
        });
    }

    @Test
    public void secondBindStateListenerReplacesTheFirst() throws Exception {
        onUiThread(() -> {
            makeScene();
            setRecordingListener("mBindStateChangedListener");
            Component.BindStateChangedListener second = component.mBindStateChangedListener;
            component.setBindStateChangedListener(second);
            component.setBindStateChangedListener(second);
            root.removeComponent(component);
            assertEvents("onComponentUnboundFromWindow(c)");

            component.setBindStateChangedListener(null);
            root.addComponent(component);
            Events.traverse(root.getHandle());
            assertEvents();
        });
    }

    @Test
    public void componentTakesDirectionFromHostLocale() throws Exception {
        onUiThread(() -> {
            makeScene();
            Component arabic = new Component() {
                @Override
                protected boolean isLayoutRtlFromContext() {
                    return true;
                }

                @Override
                protected void onRtlPropertiesChangedFromNative(int direction) {
                    events.add("direction " + direction);
                }
            };
            arabic.nativeSubscribeRtlPropertiesChangedCallback(arabic.getHandle());
            arabic.nativeRequestLayout(arabic.getHandle());  // has the engine read the locale again

            arabic.nativeSetLayoutDirection(arabic.getHandle(), 3);  // that of the locale

            assertTrue(arabic.nativeIsRtl(arabic.getHandle()));
            assertEquals("direction 1", events.get(events.size() - 1));  // right to left
        });
    }

    /** Makes a scene whose tree observer records its calls. */
    private void makeObservedScene() {
        makeScene();
        ComponentTreeObserver observer = new ComponentTreeObserver() {
            @Override
            protected void dispatchOnWindowFocusChanged(boolean focused) {
                events.add("window focus " + focused);
            }

            @Override
            protected void dispatchOnWindowAttached() {
                events.add("attached");
            }

            @Override
            protected void dispatchOnWindowDetached() {
                events.add("detached");
            }

            @Override
            protected void dispatchOnScrollChanged() {
                events.add("scrolled");
            }

            @Override
            protected void dispatchOnGlobalLayout() {
                events.add("layout");
            }

            @Override
            protected void dispatchOnGlobalFocusChanged(Component before, Component now) {
                events.add("focus from " + textOf(before) + " to " + textOf(now));
            }
        };
        for (Component observed : List.of(root, component)) {
            observed.setComponentTreeObserver(observer);
        }
    }

    @Test
    public void treeObserverReportsLayoutFocusAndScrolling() throws Exception {
        onUiThread(() -> {
            makeObservedScene();
            component.nativeSetWidth(handle, 9);
            Events.traverse(root.getHandle());
            assertEvents("layout");

            component.nativeSetTouchFocusable(handle, true);
            component.nativeRequestFocus(handle);
            assertEvents("focus from null to c");

            component.nativeScrollTo(handle, 3, 4);
            assertEvents("scrolled");
        });
    }

    @Test
    public void treeObserverReportsChangesOfTheWindow() throws Exception {
        onUiThread(() -> {
            makeObservedScene();
            fire("window focus");
            assertEvents("window focus true");

            root.removeComponent(component);
            assertEvents("detached");

            root.addComponent(component);
            Events.traverse(root.getHandle());
            assertTrue(events.toString(), events.contains("attached"));
        });
    }

    @Test
    public void secondTreeObserverReplacesTheFirst() throws Exception {
        onUiThread(() -> {
            makeObservedScene();
            component.setComponentTreeObserver(null);
            root.removeComponent(component);
            assertEvents();

            root.addComponent(component);
            component.setComponentTreeObserver(new ComponentTreeObserver() {
                @Override
                protected void dispatchOnWindowDetached() {
                    events.add("detached from second");
                }
            });
            root.removeComponent(component);
            assertEvents("detached from second");
        });
    }

    @Test
    public void endlessCallsBetweenListenersEndWithOneError() throws Exception {
        String error = overflowOnUiThread(() -> {
            Component first = new Component();
            Component second = new Component();
            first.setClickedListener(self -> clickTwice(second));
            second.setClickedListener(self -> clickTwice(first));
            first.nativePerformClick(first.getHandle());

            Component next = new Component();
            next.setClickedListener(self -> events.add("the next click"));
            next.nativePerformClick(next.getHandle());
        });
        assertEvents("the next click");
        assertTrue(error, error.contains("ListenersTest.clickTwice"));
    }

    @Test
    public void overflowOfTaskThatCallsListenersIsPrintedWithItsStack() throws Exception {
        // The stack may first be full in a call to a listener, and then the error can't be printed there. So the engine
        // prints it at the end of the outermost call, even if the task has caught an error by then.
        String error = overflowOnUiThread(() -> {
            Component clicked = new Component();
            clicked.setClickedListener(self -> {});
            try {
                clickOnEachLevel(clicked);
            } catch (StackOverflowError caught) {
                events.add("caught");
            }
        });
        assertEvents("caught");
        assertTrue(error, error.contains("ListenersTest.clickOnEachLevel"));
    }

    /** Runs a task in which the stack overflows. Returns what is printed for the error, which must be only one. */
    private static String overflowOnUiThread(TestEngine.Task task) throws Exception {
        PrintStream standard = System.err;
        ByteArrayOutputStream errors = new ByteArrayOutputStream();
        System.setErr(new PrintStream(errors));
        try {
            onUiThread(task);
            onUiThread(() -> {});  // the error is printed when the first task has ended
        } finally {
            System.setErr(standard);
        }
        String[] parts = errors.toString().split("java.lang.StackOverflowError");
        assertEquals("one error in " + errors, 2, parts.length);
        return parts[1];
    }

    /**
     * Clicks twice, so that the number of calls doubles with each level. If the engine still called listeners after an
     * overflow, the clicks would go on almost for ever.
     */
    private static void clickTwice(Component component) {
        component.nativePerformClick(component.getHandle());
        component.nativePerformClick(component.getHandle());
    }

    private static void clickOnEachLevel(Component component) {
        component.nativePerformClick(component.getHandle());
        clickOnEachLevel(component);
    }
}
