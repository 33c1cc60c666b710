package kivo.qor.text.richstyles;

import static org.junit.Assert.*;

import java.lang.reflect.Method;
import java.util.ArrayList;
import java.util.List;
import kivo.multimodalinput.event.MouseEvent;
import kivo.multimodalinput.event.TouchEvent;
import kivo.qor.components.Component;
import kivo.qor.components.element.ShapeElement;
import kivo.qor.components.events.TouchEventProxy;
import kivo.qor.testkit.EngineLog;
import kivo.qor.testkit.Events;
import kivo.qor.testkit.TestEngine;
import kivo.qor.text.Font;
import kivo.qor.text.RichText;
import kivo.qor.text.TextFixture;
import org.junit.Test;

public class RichStyleTest extends TextFixture {
    // Capabilities: the bits of the engine's RichStyle::Capability.
    private static final int PAINT = 0x1;
    private static final int SIZE = 0x2;
    private static final int DECORATION = 0x4;
    private static final int CLICK = 0x8;
    private static final int REPLACEMENT = 0x10;
    private static final int REPLACE_DRAW = 0x20;
    private static final int CUSTOM_DRAW = 0x40;
    private static final int TOUCH = 0x800;
    private static final int PARAGRAPH = 0x10000;
    private static final int INDENTS = 0x20000;
    private static final int LINE_HEIGHT = 0x40000;
    private static final int ALIGNMENT = 0x80000;
    private static final int TAB_STOPS = 0x100000;
    private static final int LINE_BACKGROUND = 0x200000;
    private static final int EVERY_STYLE = 0x40000000;

    /** A native without its prefix, what it returns for a style, and what it returns for handle 0. */
    private record Getter(String name, Object value, Object valueOfZero) {}

    /** Checks the type and the capabilities of a style, and what its getters return and log. */
    private static void check(RichStyle style, int type, int capabilities, Getter... getters) throws Exception {
        long h = handleOf(style);
        assertEquals(type, RichStyle.nativeGetRichStyleTypeId(h));
        assertEquals(EVERY_STYLE | capabilities, RichStyle.nativeGetCapability(h));
        for (Getter getter : getters) {
            Method method = findNative(style.getClass(), "native" + getter.name);
            assertArrayEquals(getter.name, new Object[] {getter.value, getter.valueOfZero},
                    new Object[] {call(method, h), call(method, 0)});
            String symbol = method.getDeclaringClass().getName().replace('.', '_') + "_" + method.getName();
            assertEquals(List.of("RichText Java_" + symbol + " Error Vale: [0] "),
                    EngineLog.errorsOf(() -> call(method, 0)));
        }
    }

    /** Returns a native of a class or of its super class. */
    private static Method findNative(Class<?> type, String name) {
        for (Method method : type.getDeclaredMethods()) {
            if (method.getName().equals(name)) {
                return method;
            }
        }
        return findNative(type.getSuperclass(), name);
    }

    /** Calls a static getter. */
    private static Object call(Method getter, long handle) {
        try {
            return getter.invoke(null, handle);
        } catch (ReflectiveOperationException failure) {
            throw new AssertionError(failure);
        }
    }

    /** The types are the numbers of the engine's RichStyle::TypeID. */
    @Test
    public void eachStyleHasItsTypeCapabilitiesAndValues() throws Exception {
        TestEngine.onUiThread(() -> {
            check(new BackgroundColorRichStyle(RED), 1, PAINT | DECORATION,
                    new Getter("GetBackgroundColor", RED, -1), new Getter("GetRichStyleTypeId", 1, -1),
                    new Getter("GetCapability", EVERY_STYLE | PAINT | DECORATION, -1));
            check(new FontRichStyle(Font.getSerif()), 2, PAINT | SIZE);
            check(new FontSizeRichStyle(1.5f), 3, PAINT | SIZE,
                    new Getter("GetRatio", 1.5f, 0f), new Getter("GetSize", 0, -1));
            // Of a size type and of an alignment, only the low byte counts.
            check(new FontSizeRichStyle(12, 0x102), 3, PAINT | SIZE, new Getter("GetSize", 12, -1),
                    new Getter("GetTextSizeType", 2, 0));
            check(new ForegroundColorRichStyle(RED), 4, PAINT | SIZE, new Getter("GetForegroundColor", RED, 0));
            check(new ImageRichStyle(new ShapeElement()), 5, SIZE | REPLACEMENT | REPLACE_DRAW,
                    new Getter("GetImageAlign", 3, -1));
            check(new ImageRichStyle(new ShapeElement(), 0x101), 5, SIZE | REPLACEMENT | REPLACE_DRAW,
                    new Getter("GetImageAlign", 1, -1));
            check(new HorizontalScaleRichStyle(2), 6, PAINT | SIZE, new Getter("GetRatio", 2f, -1f));
            check(new StrikeThroughRichStyle(), 7, PAINT | DECORATION);
            check(new SubscriptRichStyle(), 8, PAINT | SIZE);
            check(new SuperscriptRichStyle(), 9, PAINT | SIZE);
            check(new UnderlineRichStyle(), 10, PAINT | DECORATION, new Getter("UnderlineColor", 0, -1));
            check(new UnderlineRichStyle(RED), 10, PAINT | DECORATION, new Getter("UnderlineColor", RED, -1));
            UrlRichStyle url = new UrlRichStyle("a.org");
            url.setColor(BLUE);
            check(url, 11, PAINT | SIZE | DECORATION | CLICK, new Getter("Color", BLUE, -1));
            check(new ClickRichStyle(), 14, PAINT | SIZE | DECORATION | CLICK);
            check(new AlignmentRichStyle(8), 51, PARAGRAPH | ALIGNMENT, new Getter("GetTextAlign", 8, -1));
            check(new IndentRichStyle(4, 5), 52, PARAGRAPH | INDENTS, new Getter("GetIndents", ints(4, 5), null));
            check(new LineHeightRichStyle(true, 9), 53, PARAGRAPH | LINE_HEIGHT, new Getter("GetScale", true, false),
                    new Getter("GetLineHeight", 9f, -1f));
            check(new LineBackgroundRichStyle(RED), 54, PARAGRAPH | LINE_BACKGROUND,
                    new Getter("GetLineBackgroundColor", RED, -1));
            check(new TabStopsRichStyle(7), 56, PARAGRAPH | TAB_STOPS, new Getter("GetDefaultTabStop", 7, -1),
                    new Getter("GetTabStops", ints(), null));
            check(new TabStopsRichStyle(ints(4, 5), 1), 56, PARAGRAPH | TAB_STOPS,
                    new Getter("GetDefaultTabStop", 1, -1), new Getter("GetTabStops", ints(4, 5), null));
            check(new BulletRichStyle(ints(4, 5), 1), 57, CUSTOM_DRAW | PARAGRAPH | INDENTS,
                    new Getter("GetColor", 0, 0), new Getter("GetRadius", 1, -1));
            check(new BulletRichStyle(ints(4, 5), RED, 1), 57, CUSTOM_DRAW | PARAGRAPH | INDENTS,
                    new Getter("GetColor", RED, 0), new Getter("GetRadius", 1, -1),
                    new Getter("GetIndents", ints(4, 5), null));
            // The mask 0x40 stands for the line height, which is the second float.
            check(new TextFormRichStyle(null, new float[] {1, 30}, ints(0x40), null),
                    97, PAINT | SIZE | DECORATION | LINE_HEIGHT);
            check(new TextFormRichStyle(null, new float[] {1}, ints(0x40), null), 97, PAINT | SIZE | DECORATION);
            check(new TextFormRichStyle(null, new float[] {1, 30}, null, null), 97, PAINT | SIZE | DECORATION);
            check(new TouchRichStyle(), 98, TOUCH);
        });
    }

    @Test
    public void indentCountIsLimitedToTheArray() {
        long h = handleOf(new IndentRichStyle(1));
        IndentRichStyle.nativeSetIndents(h, ints(5, 6, 7), /*count=*/2);
        assertArrayEquals(ints(5, 6), IndentRichStyle.nativeGetIndents(h));
        IndentRichStyle.nativeSetIndents(h, ints(5, 6, 7), /*count=*/9);
        assertArrayEquals(ints(5, 6, 7), IndentRichStyle.nativeGetIndents(h));
        IndentRichStyle.nativeSetIndents(h, ints(5, 6, 7), /*count=*/-1);
        assertArrayEquals(ints(), IndentRichStyle.nativeGetIndents(h));
    }

    @Test
    public void styleNeedsItsFontOrElement() {
        // Each call logs one error.
        assertEquals(4, EngineLog.errorsOf(() -> {
            assertEquals(0, new FontRichStyle(null).getHandle());
            assertEquals(-1, ImageRichStyle.nativeCreateImageRichStyle(/*element=*/0));
            assertEquals(-1, ImageRichStyle.nativeCreateAlignmentImageRichStyle(
                    /*element=*/0, ImageRichStyle.ALIGN_CENTER));
            assertEquals(0, new ImageRichStyle(null).getHandle());
        }).size());
    }

    @Test
    public void latestClickedListenerIsCalled() throws Exception {
        TestEngine.onUiThread(() -> {
            Component component = new Component();
            long c = handleOf(component);
            List<Object> events = new ArrayList<>();
            ClickRichStyle click = new ClickRichStyle();
            long h = handleOf(click);
            click.setClickedListener(ignored -> fail());
            click.setClickedListener(events::add);  // replaces the first listener
            Events.fireAtStyle(h, c, /*hostEvent=*/null, /*fromMouse=*/false);
            assertEquals(List.of(component), events);

            click.setClickedListener(null);
            Events.fireAtStyle(h, c, /*hostEvent=*/null, /*fromMouse=*/false);
            assertEquals(List.of(component), events);
        });
    }

    @Test
    public void clickedUrlCallsItsListener() throws Exception {
        TestEngine.onUiThread(() -> {
            Component component = new Component();
            List<Object> events = new ArrayList<>();
            UrlRichStyle url = new UrlRichStyle("a.org");
            url.setClickedListener(events::add);
            Events.fireAtStyle(handleOf(url), handleOf(component), /*hostEvent=*/null, /*fromMouse=*/false);
            assertEquals(List.of(component), events);
        });
    }

    @Test
    public void touchListenerIsReadFromItsField() throws Exception {
        TestEngine.onUiThread(() -> {
            long c = handleOf(new Component());
            List<Object> events = new ArrayList<>();
            TouchRichStyle touch = new TouchRichStyle();
            long h = handleOf(touch);
            TouchEvent finger = new TouchEvent() {};
            MouseEvent mouse = new MouseEvent() {};
            touch.mTouchListener = (touched, event) -> {
                events.add(event);
                return event == finger;  // uses only the touch of the finger
            };
            touch.nativeSetTouchCallback(h, touch.mTouchListener);

            assertTrue(Events.fireAtStyle(h, c, finger, /*fromMouse=*/false));
            assertFalse(Events.fireAtStyle(h, c, mouse, /*fromMouse=*/true));
            touch.mTouchListener = null;
            assertFalse(Events.fireAtStyle(h, c, finger, /*fromMouse=*/false));
            // The engine turns a mouse event into a touch.
            assertEquals(List.of(finger, new TouchEventProxy(mouse)), events);
        });
    }

    @Test
    public void touchListenerCanBeRemoved() throws Exception {
        TestEngine.onUiThread(() -> {
            long c = handleOf(new Component());
            TouchRichStyle touch = new TouchRichStyle();
            TouchEvent finger = new TouchEvent() {};
            touch.setTouchListener((touched, event) -> true);
            assertTrue(Events.fireAtStyle(handleOf(touch), c, finger, /*fromMouse=*/false));
            assertEquals(List.of(), EngineLog.errorsOf(() -> touch.setTouchListener(null)));
            assertFalse(Events.fireAtStyle(handleOf(touch), c, finger, /*fromMouse=*/false));
        });
    }

    @Test
    public void touchListenerStaysWhenNullIsSet() throws Exception {
        TestEngine.onUiThread(() -> {
            long c = handleOf(new Component());
            TouchRichStyle touch = new TouchRichStyle();
            long h = handleOf(touch);
            touch.mTouchListener = (touched, event) -> true;
            touch.nativeSetTouchCallback(h, touch.mTouchListener);
            String name = "Java_kivo_qor_text_richstyles_TouchRichStyle_nativeSetTouchCallback";
            assertEquals(List.of("RichText " + name + " Error listener is nullptr: [" + h + "] ",
                    "touchRichStyle " + name + " Error Vale: [0] "), EngineLog.errorsOf(() -> {
                touch.nativeSetTouchCallback(h, null);
                touch.nativeSetTouchCallback(0, null);
            }));
            assertTrue(Events.fireAtStyle(h, c, new TouchEvent() {}, /*fromMouse=*/false));
        });
    }

    @Test
    public void releasedStyleLastsUntilTheUiTaskEnds() throws Exception {
        RichText text = new RichText("abcd");
        long style = SubscriptRichStyle.nativeCreateSubscriptRichStyle();
        setStyle(text, style, 1, 2);
        // The first section ends at the start of the style, and at the end of the text once the style is gone.
        TestEngine.onUiThread(() -> {
            Thread cleaner = new Thread(() -> RichStyle.RichStyleCleaner.nativeRichStyleRelease(style));
            cleaner.start();
            cleaner.join();
            assertEquals(1, text.getSectionEnds()[0]);
        });
        TestEngine.onUiThread(() -> assertEquals(4, text.getSectionEnds()[0]));
    }
}
