package kivo.qor.window.wmc;

import static kivo.qor.testkit.TestEngine.onUiThread;
import static kivo.qor.testkit.TestEngine.tick;
import static kivo.qor.testkit.TestOutput.takeFrame;
import static org.junit.Assert.assertArrayEquals;
import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertFalse;
import static org.junit.Assert.assertNull;
import static org.junit.Assert.assertSame;
import static org.junit.Assert.assertTrue;

import java.lang.ref.Reference;
import java.lang.reflect.Proxy;
import java.util.ArrayList;
import java.util.List;
import kivo.qor.components.Component;
import kivo.qor.components.ComponentContainer;
import kivo.qor.components.element.ShapeElement;
import kivo.qor.components.events.KeyEventImpl;
import kivo.qor.components.events.RotationEventImpl;
import kivo.qor.testkit.EngineLog;
import kivo.qor.testkit.TestOutput;
import org.junit.After;
import org.junit.Before;
import org.junit.Test;

/** Tests a white window of 100 x 80 pixels with a red box of 30 x 40 pixels at (10, 20). */
public class QOREngineAdapterTest {
    private static final int WHITE = 0xFFFFFFFF;
    private static final int BLUE = 0xFF0000FF;
    private static final int[] NO_FRAME = {};
    /** The index of the finger that has changed, the action, and the phase of the touch. */
    private static final int[] DOWN = {0, 1, 0};
    private static final int[] CANCEL = {0, 6, 0};
    /** The position of one finger, and its id. */
    private static final float[] ON_THE_BOX = {15, 25, 0};

    private final QOREngineAdapter engine = new QOREngineAdapter();
    private final List<Object> events = new ArrayList<>();
    private long window;
    private ComponentContainer content;
    private Component box;
    private ShapeElement background;  // of the box

    @Before
    public void open() throws Exception {
        onUiThread(() -> {
            window = engine.nativeCreate();
            engine.nativeCreateOutputMultiplatformBuffer(window, TestOutput.pixelFunction(), 100, 80,
                    /*bufferWidth=*/100, /*bufferHeight=*/80);
            content = new ComponentContainer();
            content.setSize(Component.MATCH_PARENT, Component.MATCH_PARENT);
            background = new ShapeElement(0xFFFF0000);
            box = new Component();
            box.setBackground(background);
            box.setPosition(10, 20);
            box.setSize(30, 40);
            content.addComponent(box);
            engine.nativeSetContentLayout(window, content);
            assertTrue(engine.nativeLoad(window, /*surface=*/null, 100, 80));
        });
        tick();
        assertArrayEquals(new int[] {0, 0, 100, 80, WHITE}, takeFrame());
    }

    @After
    public void close() {
        engine.nativeDestroy(window);
    }

    /** Makes a change and a frame, and returns what `takeFrame` returns: x, y, width, height and the corner's pixel. */
    private static int[] frameAfter(Runnable change) throws Exception {
        onUiThread(change::run);
        tick();
        return takeFrame();
    }

    @Test
    public void changeRequestsOnlyASingleFrame() throws Exception {
        assertFalse(tick());  // no frame was requested
        assertArrayEquals(new int[] {10, 20, 30, 40, BLUE}, frameAfter(() -> background.setColors(BLUE)));
        assertFalse(tick());
    }

    /** doc/tool.md quotes the lines that open the second window. */
    @Test
    public void secondWindowHasItsOwnFrames() throws Exception {
        long pixels = TestOutput.pixelFunction();
        long[] opened = {0};
        ComponentContainer[] held = {null};
        assertArrayEquals(new int[] {0, 0, 400, 300, BLUE}, frameAfter(() -> {
            ComponentContainer content = new ComponentContainer();
            held[0] = content;
            content.setSize(Component.MATCH_PARENT, Component.MATCH_PARENT);
            content.setBackground(new ShapeElement(BLUE));
            long second = engine.nativeCreate();
            engine.nativeCreateOutputMultiplatformBuffer(second, pixels, 400, 300, 400, 300);
            engine.nativeSetContentLayout(second, content);
            engine.nativeLoad(second, null, 400, 300);
            opened[0] = second;
        }));
        assertArrayEquals(new int[] {10, 20, 30, 40, BLUE}, frameAfter(() -> background.setColors(BLUE)));
        engine.nativeDestroy(opened[0]);
        Reference.reachabilityFence(held);  // a window does not keep its content alive
    }

    @Test
    public void drawNeedsNoTick() throws Exception {
        onUiThread(() -> {
            background.setColors(BLUE);
            assertTrue(engine.nativeDraw(window));
        });
        assertEquals(BLUE, takeFrame()[4]);
    }

    @Test
    public void backgroundUsesLowBytesAndCanBeTransparent() throws Exception {
        // Only the low byte of each number counts: 0x301 is 1, and -1 is 0xFF.
        assertEquals(0xFF0102FF,
                frameAfter(() -> engine.nativeSetBackgroundColor(window, 0x301, 2, -1))[4]);
        // Any number above 0 makes the window transparent.
        assertEquals(0, frameAfter(() -> engine.nativeSetTransparent(window, 2))[4]);
        assertEquals(0xFF0102FF, frameAfter(() -> engine.nativeSetTransparent(window, -1))[4]);
    }

    // TestOutput calls functions of the library by name. The following three tests also check that it exports them.

    @Test
    public void windowOffsetMovesTheComponentsOnTheScreen() throws Exception {
        onUiThread(() -> {
            TestOutput.setWindowOffset(window, 100, 200);
            // The box is at (10, 20) in the window.
            assertArrayEquals(new int[] {110, 220}, box.getLocationOnScreen());
        });
    }

    @Test
    public void windowKeepsItsFirstAbility() throws Exception {
        onUiThread(() -> {
            Object first = new Object();
            assertSame(first, TestOutput.saveAbility(window, first));
            assertSame(first, TestOutput.saveAbility(window, new Object()));
        });
    }

    @Test
    public void windowHasNoFramesAfterRenderingWasOff() throws Exception {
        TestOutput.setRendering(window, false);  // deletes the output
        TestOutput.setRendering(window, true);
        assertArrayEquals(NO_FRAME, frameAfter(() -> background.setColors(BLUE)));
    }

    @Test
    public void nullContentAndOutputChangeNothing() throws Exception {
        assertArrayEquals(NO_FRAME, frameAfter(() -> {
            engine.nativeSetContentLayout(window, null);
            engine.nativePreSetContentLayout(window, null, 1, 1);
            engine.nativeCreateOutputMultiplatformBuffer(window, 0, 1, 1, 1, 1);
        }));
        assertArrayEquals(new int[] {10, 20, 30, 40, BLUE}, frameAfter(() -> background.setColors(BLUE)));
    }

    @Test
    public void windowZeroIsIgnored() throws Exception {
        assertArrayEquals(NO_FRAME, frameAfter(() -> {
            engine.nativeSetContentLayout(0, content);
            engine.nativePreSetContentLayout(0, content, 1, 1);
            engine.nativeCreateOutputMultiplatformBuffer(0, TestOutput.pixelFunction(), 2, 2, 1, 1);
            engine.nativeSaveFlag(0, 5);
            engine.nativeSetTransparent(0, 1);
            engine.nativeSetBackgroundColor(0, 1, 2, 3);
            engine.nativeDestroy(0);
            TestOutput.setRendering(0, true);
            TestOutput.setRendering(0, false);
            TestOutput.setWindowOffset(0, 1, 2);
            assertNull(TestOutput.saveAbility(0, this));
            assertFalse(engine.nativeLoad(0, null, 1, 1)
                    || engine.nativeDraw(0)
                    || engine.nativeDispatchTouchEvent(0, 0, DOWN, ON_THE_BOX)
                    || engine.nativeDispatchKeyEvent(0, null)
                    || engine.nativeDispatchKeyboardEvent(0, 0, null, null, null)
                    || engine.nativeDispatchRotationEvent(0, null)
                    || engine.nativeDispatchWheelEvent(0, 15, 25, 0, 1));
        }));
        assertArrayEquals(new int[] {10, 20, 30, 40, BLUE}, frameAfter(() -> background.setColors(BLUE)));
    }

    private void recordTouches() {
        box.setTouchListener((self, event, x, y, width, height) -> events.add(event));
    }

    @Test
    public void touchesWithFaultyArraysAreIgnored() throws Exception {
        onUiThread(() -> {
            recordTouches();
            // No array, too few numbers, no action, and unknown actions.
            for (int[] info : new int[][] {null, {0, 1}, {0, 0, 0}, {0, 9, 7}, {0, -1, 0}}) {
                assertFalse(engine.nativeDispatchTouchEvent(window, 0, info, ON_THE_BOX));
            }
            // No array, too few numbers, and a finger outside the box.
            for (float[] pointers : new float[][] {null, {15, 25}, {25, 15, 0}}) {
                assertFalse(engine.nativeDispatchTouchEvent(window, 0, DOWN, pointers));
                engine.nativeDispatchTouchEvent(window, 0, CANCEL, pointers);
            }
            assertEquals(List.of(), events);
        });
    }

    @Test
    public void touchWithTooManyFingersReachesTheComponent() throws Exception {
        onUiThread(() -> {
            recordTouches();
            // The position and the id of each finger. The engine ignores the fraction of an id, and the last finger.
            float[] eleven = new float[3 * 11];
            for (int i = 0; i < 11; ++i) {
                System.arraycopy(new float[] {15, 25, i + 0.9f}, 0, eleven, 3 * i, 3);
            }
            assertTrue(engine.nativeDispatchTouchEvent(window, /*event=*/0, DOWN, eleven));
            assertNull(events.get(0));  // the listener gets the host's event, which is missing here
            engine.nativeDispatchTouchEvent(window, /*event=*/0, CANCEL, eleven);
        });
    }

    private void focusTheBox() {
        box.setFocusable(true);
        assertTrue(box.requestFocus());
    }

    private void recordKeys() {
        focusTheBox();
        box.setKeyEventListener((self, event) -> events.add(event));
    }

    @Test
    public void keyObjectKeepsAllFields() throws Exception {
        onUiThread(() -> {
            recordKeys();
            KeyEventImpl event = new KeyEventImpl(/*action=*/0, /*key=*/2018, /*downDuration=*/1L << 40, /*source=*/1,
                    /*deviceName=*/"k\uD83D\uDE00", /*device=*/4, /*time=*/5);
            assertTrue(engine.nativeDispatchKeyEvent(window, event));
            assertEquals(List.of(event), events);
        });
    }

    @Test
    public void missingKeyObjectArrivesAsReleaseOfAnUnknownKey() throws Exception {
        onUiThread(() -> {
            recordKeys();
            assertTrue(engine.nativeDispatchKeyEvent(window, null));
            assertEquals(List.of(new KeyEventImpl(/*action=*/1, -1, -1, -1, "", -1, -1)), events);
        });
    }

    @Test
    public void keyArraysKeepAllFieldsIfTheyAreLongEnough() throws Exception {
        onUiThread(() -> {
            recordKeys();
            int[] info = {/*action=*/1, /*key=*/2018, /*source=*/2, /*device=*/3, /*shift=*/0, /*ctrl=*/0, /*alt=*/0,
                    /*meta=*/0, /*character=*/'b'};
            long[] times = {/*downDuration=*/6, /*time=*/1L << 41};
            String[] deviceNames = {"board"};
            assertTrue(engine.nativeDispatchKeyboardEvent(window, /*event=*/0, info, times, deviceNames));
            KeyEventImpl fromArrays = new KeyEventImpl(/*action=*/1, /*key=*/2018, /*downDuration=*/6, /*source=*/2,
                    /*deviceName=*/"board", /*device=*/3, /*time=*/1L << 41);
            assertEquals(List.of(fromArrays), events);

            // Arrays that are too short, or missing.
            assertFalse(engine.nativeDispatchKeyboardEvent(window, 0, new int[8], times, deviceNames)
                    || engine.nativeDispatchKeyboardEvent(window, 0, info, new long[1], deviceNames)
                    || engine.nativeDispatchKeyboardEvent(window, 0, info, times, new String[0])
                    || engine.nativeDispatchKeyboardEvent(window, 0, info, times, null));
            assertEquals(List.of(fromArrays), events);
        });
    }

    /**
     * Sends the release of the key C, and returns whether it was used. A modifier key is down with any number but 0.
     */
    private boolean releaseKeyC(int shift, int ctrl, int alt) {
        int[] info = {/*action=*/1, /*key=*/2019, /*source=*/1, /*device=*/0, shift, ctrl, alt, /*meta=*/0,
                /*character=*/0};
        return engine.nativeDispatchKeyboardEvent(window, /*event=*/0, info, new long[2], new String[1]);
    }

    @Test
    public void ctrlWithCCopiesOnlyWithoutShiftAndAlt() throws Exception {
        onUiThread(() -> {
            focusTheBox();
            box.setEditEventListener((Component.EditEventListener) Proxy
                    .newProxyInstance(getClass().getClassLoader(),
                            new Class<?>[] {Component.EditEventListener.class},
                            (proxy, method, arguments) -> events.add(method.getName())));
            assertFalse(releaseKeyC(/*shift=*/0, /*ctrl=*/0, /*alt=*/0));
            assertFalse(releaseKeyC(/*shift=*/1, /*ctrl=*/1, /*alt=*/0));
            assertFalse(releaseKeyC(/*shift=*/0, /*ctrl=*/1, /*alt=*/5));
            assertTrue(releaseKeyC(/*shift=*/0, /*ctrl=*/7, /*alt=*/0));
            assertEquals(List.of("onCopy"), events);
        });
    }

    @Test
    public void rotationsKeepAllFieldsAndNullIsRefused() throws Exception {
        onUiThread(() -> {
            focusTheBox();
            box.setRotationEventListener((self, event) -> events.add(event));
            RotationEventImpl turn = new RotationEventImpl(-1.5f, 5, "crown", 2, 3);
            assertTrue(engine.nativeDispatchRotationEvent(window, turn));
            assertEquals(List.of(turn), events);
            assertEquals(List.of("NativeDispatchRotationEvent: jEvent is nullptr"), EngineLog.errorsOf(
                    () -> assertFalse(engine.nativeDispatchRotationEvent(window, null))));
        });
    }

    /** The model has no effect on the desktop. The natives only have to accept it, and window 0. */
    @Test
    public void multimodalModelCanBeMadeSetAndDestroyed() {
        QORWindow host = new QORWindow();
        long model = host.nativeInitMultimodal();
        assertTrue(model != 0 && host.nativeSetWindowtoken(null));
        host.nativeSetMultiModel(window, model);
        host.nativeSetMultiModel(0, model);
        host.nativeDestroyMultiModel(model);
        host.nativeDestroyMultiModel(0);
    }
}
