package kivo.qor.components;

import static kivo.qor.testkit.TestEngine.onUiThread;
import static org.junit.Assert.assertArrayEquals;
import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertFalse;
import static org.junit.Assert.assertNull;
import static org.junit.Assert.assertSame;
import static org.junit.Assert.assertThrows;
import static org.junit.Assert.assertTrue;

import java.lang.ref.Reference;
import java.lang.ref.WeakReference;
import java.lang.reflect.Method;
import java.lang.reflect.Modifier;
import java.util.ArrayList;
import java.util.Arrays;
import java.util.List;
import java.util.Map;
import java.util.concurrent.atomic.AtomicInteger;
import java.util.stream.Stream;
import kivo.qor.components.element.ShapeElement;
import kivo.qor.components.listcomponent.ListLinearLayoutManager;
import kivo.qor.render.Canvas;
import kivo.qor.testkit.EngineLog;
import kivo.qor.testkit.Events;
import kivo.qor.testkit.Pixels;
import kivo.qor.testkit.TestEngine;
import kivo.qor.testkit.ZeroHandles;
import kivo.qor.utils.CallbackHelper;
import kivo.qor.utils.Contour;
import kivo.qor.utils.Rect;
import kivo.qor.utils.SystemSettingsHelper;
import org.junit.Test;

public class ComponentTest {
    /** The bits in a measure spec for an exact size. */
    private static final int EXACTLY = 0x40000000;

    /** Adds a square child. */
    static void place(ComponentContainer parent, Component child, int x, int y, int size) {
        child.nativeSetPosition(child.getHandle(), x, y);
        child.setSize(size, size);
        parent.addComponent(child);
    }

    /** Adds a component of 10 pixels that can take the focus. */
    private static Component addFocusable(ComponentContainer parent, int y) {
        Component child = new Component();
        child.setTouchFocusable(true);
        place(parent, child, 0, y, 10);
        return child;
    }

    /** Returns a container that fills its scene of 100 x 100 pixels. */
    static ComponentContainer root() {
        ComponentContainer root = new ComponentContainer();
        // Width and height are MATCH_PARENT, which is -1, and the four margins are 0.
        ComponentContainer.LayoutConfig.nativeSetMarginLayoutConfig(
                root.getHandle(), new int[] {-1, -1, 0, 0, 0, 0}, /*relative=*/false);
        return root;
    }

    /** Returns the natives of all containers. */
    private static Stream<Method> natives() {
        return Stream.of(Component.class, ComponentContainer.class)
                .flatMap(type -> Stream.of(type.getDeclaredMethods()))
                .filter(method -> Modifier.isNative(method.getModifiers()));
    }

    /** Returns the native with the first of these names that there is, or null. */
    private static Method findNative(String... names) {
        return Stream.of(names)
                .flatMap(name -> natives().filter(method -> method.getName().equals(name)))
                .findFirst()
                .orElse(null);
    }

    /** Returns a value for the property of this name, of the same type as `before` but different. */
    private static Object otherValue(String name, Object before) {
        if (before instanceof Boolean on) {
            return !on;
        } else if (before instanceof Float) {
            return 12.5f;
        } else if (before instanceof String) {
            return "a \uD83D\uDE00";
        } else if (before instanceof float[]) {
            return new float[] {1, 2, 3, 4, 5, 6, 7, 8};
        }
        return name.endsWith("Color") ? 0x80112233 : 17;
    }

    /** Tests each native that sets one value, if there is a getter for it. */
    @Test
    public void everyPropertyReadsBack() throws Exception {
        // The getters with other names, and values for the properties that do not take just any.
        Map<String, String> getters = Map.of("LongClickable", "IsLongClickOn",
                "ScrollbarFadingEnabled", "IsScrollbarFadingOn", "FocusedEffect", "HasFocusedEffect");
        Map<String, Object> values = Map.of("Focusable", 8, "Alpha", 0.25f, "Mode", 2,
                "ScrollBarMode", 2, "Visibility", 1, "FocusOrder", 1, "LayoutDirection", 1,
                "ContentPositionX", 7f, "ContentPositionY", 7f);
        onUiThread(() -> {
            int tried = 0;
            for (Method setter : natives().toList()) {
                String name = setter.getName().replaceFirst("^nativeSet", "");
                Method getter =
                        findNative("nativeGet" + name, "nativeIs" + name, "native" + getters.get(name));
                if (getter == null || setter.getParameterCount() != 2) {
                    continue;
                }
                ComponentContainer c = new ComponentContainer();
                if (name.matches("Scrollbar(RoundRect|Radius|.*Angle)")) {
                    // These need a scroll bar: an arc (2) for the angles, and a straight one (1)
                    // for the others.
                    c.nativeSetScrollBarMode(c.getHandle(), name.endsWith("Angle") ? 2 : 1);
                    c.nativeSetAxisYScrollBarEnabled(c.getHandle(), true);
                    c.nativeSetScrollbarRoundRect(c.getHandle(), name.endsWith("Radius"));
                }

                Object before = getter.invoke(c, c.getHandle());
                Object value = values.getOrDefault(name, otherValue(name, before));

                setter.invoke(c, c.getHandle(), value);
                assertArrayEquals(
                        name, new Object[] {value}, new Object[] {getter.invoke(c, c.getHandle())});
                tried++;
            }
            assertTrue(tried > 0);
        });
    }

    /** A component of an application, which can release it early. */
    private static final class Chart extends ComponentContainer {
        /** Counts in `releases` how often its cleaner runs. */
        Chart(AtomicInteger releases) {
            super(self -> nativeGetComponentContainerHandle(), chart -> {
                releases.incrementAndGet();
                release(chart);
            });
        }

        void dispose() {
            release(handle);
        }
    }

    @Test
    public void disposedOrCollectedComponentIsReleasedOnce() throws Exception {
        AtomicInteger releases = new AtomicInteger();
        onUiThread(() -> {
            Chart chart = new Chart(releases);
            chart.dispose();
            chart.dispose();
            assertEquals(1, releases.get());

            new Chart(releases);  // is garbage at once
        });
        for (int i = 0; i < 100 && releases.get() < 2; ++i) {
            TestEngine.collectGarbage();
        }
        assertEquals(2, releases.get());
    }

    @Test
    public void secondDisposalSparesNewComponentAtTheSameAddress() throws Exception {
        AtomicInteger releases = new AtomicInteger();
        onUiThread(() -> {
            Chart old = new Chart(new AtomicInteger());
            long address = old.getHandle();
            old.dispose();
            Chart next = new Chart(releases);
            CallbackHelper.add(address, next);  // as if the engine had made it at the address that is now free
            old.dispose();
            assertEquals(0, releases.get());
            Reference.reachabilityFence(next);
        });
    }

    @Test
    public void edgesReadBackInOrder() throws Exception {
        onUiThread(() -> {
            Component c = new Component();
            long h = c.getHandle();
            c.nativeSetComponentPosition(h, /*left=*/1, /*top=*/2, /*right=*/30, /*bottom=*/40);

            c.nativeSetHorizontalPosition(h, /*left=*/5, /*right=*/15);
            assertArrayEquals(new int[] {5, 2, 15, 40}, c.nativeGetComponentPosition(h));

            c.nativeSetVerticalPosition(h, /*top=*/7, /*bottom=*/9);
            assertArrayEquals(new int[] {5, 15}, c.nativeGetHorizontalPosition(h));
            assertArrayEquals(new int[] {7, 9}, c.nativeGetVerticalPosition(h));
        });
    }

    @Test
    public void contentPositionLosesFractionsAndNan() throws Exception {
        onUiThread(() -> {
            Component c = new Component();
            long h = c.getHandle();

            c.nativeSetContentPosition(h, 2.9f, -2.9f);
            c.nativeSetContentPositionX(h, Float.NaN);

            assertEquals("NaN counts as 0", 0, c.nativeGetContentPositionX(h), 0);
            assertEquals(-2, c.nativeGetContentPositionY(h), 0);
        });
    }

    @Test
    public void gravityAndZoomFactorsReadBack() throws Exception {
        onUiThread(() -> {
            Component c = new Component();
            long h = c.getHandle();

            c.nativeSetForegroundGravity(h, -1);
            c.nativeSetCenterZoomFactor(h, 1.5f, 2.5f);

            assertEquals(-1, c.nativeGetForegroundGravity(h));
            assertArrayEquals(new float[] {1.5f, 2.5f}, c.nativeGetCenterZoomFactor(h), 0);
        });
    }

    @Test
    public void unknownSideHasNoNextFocus() throws Exception {
        onUiThread(() -> {
            Component c = new Component();
            assertEquals(-1, c.nativeGetUserNextFocus(c.getHandle(), /*side=*/99));
        });
    }

    @Test
    public void repeatedTranslationMovesTheComponentBack() throws Exception {
        onUiThread(() -> {
            Component c = new Component();
            long h = c.getHandle();
            c.setPosition(10, 20);
            // The second round sets the same translation again.
            for (int round = 0; round < 2; ++round) {
                c.setTranslation(30, 50);
                assertEquals(40, c.nativeGetContentPositionX(h), 0);
                assertEquals(70, c.nativeGetContentPositionY(h), 0);
                c.nativeSetContentPosition(h, 10, 20);  // as an animator does
            }
        });
    }

    /** A page, and a dialog with two components over a part of it. Both have been laid out. */
    private static final class PageWithDialog {
        final ComponentContainer root = root();
        final ComponentContainer dialog = new ComponentContainer();
        final Component yes = addFocusable(dialog, 0);
        final Component no = addFocusable(dialog, 10);

        PageWithDialog(ComponentContainer page) {
            place(root, page, 0, 0, 100);
            place(root, dialog, 20, 20, 60);
            Events.traverse(root.getHandle());
        }

        void assertFocusStaysInDialog() {
            assertTrue(yes.requestFocus());
            yes.moveFocus(Component.FOCUS_NEXT);
            assertTrue(no.isFocused());
            no.moveFocus(Component.FOCUS_NEXT);
            assertTrue("the focus stays in the dialog", yes.isFocused());
        }
    }

    @Test
    public void dialogOverAListOrDrawerKeepsTheFocus() throws Exception {
        onUiThread(() -> {
            ListComponent list = new ListComponent();
            list.setListLayoutManager(new ListLinearLayoutManager());
            // The page below the dialog can have the focus itself, not only a component in it.
            for (ComponentContainer page : List.of(list, new SlideDrawer())) {
                page.setTouchFocusable(true);
                page.setFocusedBeforeChildren(true);
                PageWithDialog screen = new PageWithDialog(page);
                assertTrue(page.requestFocus());

                page.setFocusBlocked(true);
                assertTrue(page.requestFocus());  // pending while the page is blocked
                assertFalse(page.isFocused());
                screen.assertFocusStaysInDialog();

                page.setFocusBlocked(false);
                screen.no.moveFocus(Component.FOCUS_NEXT);  // from the last component to the first
                assertTrue(page.isFocused());
                assertEquals("before its children", 1, page.nativeGetFocusOrder(page.getHandle()));
                screen.root.removeAllComponents();
            }
        });
    }

    @Test
    public void dialogKeepsTheFocusWhileItsPageIsBlocked() throws Exception {
        onUiThread(() -> {
            ComponentContainer page = new ComponentContainer();
            Component onPage = addFocusable(page, 0);
            addFocusable(page, 10);
            PageWithDialog screen = new PageWithDialog(page);
            assertTrue(onPage.requestFocus());

            page.setFocusBlocked(true);
            assertFalse(onPage.isFocused());
            screen.assertFocusStaysInDialog();

            page.setFocusBlocked(false);
            screen.no.moveFocus(Component.FOCUS_NEXT);
            assertTrue(onPage.isFocused());
            screen.root.removeAllComponents();
        });
    }

    @Test
    public void applicationCanReturnTheFocusAfterADialog() throws Exception {
        onUiThread(() -> {
            ComponentContainer page = new ComponentContainer();
            Component onPage = addFocusable(page, 0);
            PageWithDialog screen = new PageWithDialog(page);
            assertTrue(onPage.requestFocus());
            Component before = screen.root.findFocus();
            page.setFocusBlocked(true);
            assertTrue(screen.yes.requestFocus());

            page.setFocusBlocked(false);
            screen.root.removeComponent(screen.dialog);
            page.clearFocus();  // only the application's request can return the focus now
            assertTrue(before.requestFocus());

            assertSame(onPage, page.findFocus());
            screen.root.removeAllComponents();
        });
    }

    @Test
    public void removeAllComponentsLeavesNone() throws Exception {
        onUiThread(() -> {
            ComponentContainer box = new ComponentContainer();
            box.addComponent(new Component());
            box.addComponent(new Component());
            box.removeAllComponents();
            assertNull(box.getComponentAt(0));
        });
    }

    @Test
    public void dialogHoldsBackAPendingRequestForTheFocus() throws Exception {
        onUiThread(() -> {
            ComponentContainer root = root();
            ComponentContainer page = new ComponentContainer();
            place(root, page, 0, 0, 100);
            Component button = addFocusable(page, 0);
            Events.traverse(root.getHandle());
            assertTrue(button.requestFocus());
            Component field = addFocusable(page, 50);
            assertTrue(field.requestFocus());  // pending, as the field has not been laid out yet
            Component before = root.findFocus();  // the field, because of its request

            page.setFocusBlocked(true);
            Events.traverse(root.getHandle());
            assertNull(root.findFocus());

            page.setFocusBlocked(false);
            assertTrue(before.requestFocus());
            assertTrue(field.isFocused());
            root.removeAllComponents();
        });
    }

    /** Adds a component that asks for the focus. The request is pending until the next layout. */
    private static Component addWithPendingRequest(ComponentContainer root) {
        Events.traverse(root.getHandle());
        Component child = addFocusable(root, 0);
        assertTrue(child.requestFocus());
        return child;
    }

    @Test
    public void onlyFindFocusKnowsAPendingRequest() throws Exception {
        onUiThread(() -> {
            ComponentContainer root = root();
            Component child = addWithPendingRequest(root);

            assertSame(child, root.findFocus());
            assertEquals("the native", 0, root.nativeFindFocus(root.getHandle()));
            root.removeAllComponents();
        });
    }

    @Test
    public void nativeClearFocusKeepsAPendingRequest() throws Exception {
        onUiThread(() -> {
            ComponentContainer root = root();
            Component child = addWithPendingRequest(root);

            root.nativeClearFocus(root.getHandle());

            Events.traverse(root.getHandle());
            assertTrue(child.isFocused());
            root.removeAllComponents();
        });
    }

    @Test
    public void clearFocusCancelsAPendingRequest() throws Exception {
        onUiThread(() -> {
            ComponentContainer root = root();
            Component child = addWithPendingRequest(root);

            root.clearFocus();

            Events.traverse(root.getHandle());
            assertFalse(child.isFocused());
            root.removeAllComponents();
        });
    }

    /** Adds a form with these fields, lays it out, and returns it. */
    private static ComponentContainer addForm(ComponentContainer root, Component... fields) {
        ComponentContainer form = new ComponentContainer();
        place(root, form, 0, 0, 100);
        for (Component field : fields) {
            field.setTouchFocusable(true);
            place(form, field, 0, 0, 10);
        }
        Events.traverse(root.getHandle());
        return form;
    }

    @Test
    public void disablingAndEnablingAFormKeepsTheFocus() throws Exception {
        onUiThread(() -> {
            Component[] fields = {new TextField(), new Checkbox(), new Component()};
            ComponentContainer root = root();
            ComponentContainer form = addForm(root, fields);
            for (Component field : fields) {
                // An application disables the field, or the form around it, and enables it again.
                for (Component disabled : new Component[] {field, form}) {
                    assertTrue(field.requestFocus());
                    disabled.setEnabled(false);
                    disabled.setEnabled(true);
                    assertTrue(field.isFocused());
                }
            }
            root.removeAllComponents();
        });
    }

    @Test
    public void enabledFieldDoesNotTakeTheFocusFromAnother() throws Exception {
        onUiThread(() -> {
            Component[] fields = {new TextField(), new Checkbox(), new Component()};
            ComponentContainer root = root();
            ComponentContainer form = addForm(root, fields);
            for (Component field : fields) {
                Component other = fields[field == fields[0] ? 1 : 0];
                for (Component disabled : new Component[] {field, form}) {
                    assertTrue(field.requestFocus());
                    disabled.setEnabled(false);
                    other.setEnabled(true);
                    assertTrue(other.requestFocus());
                    disabled.setEnabled(true);
                    assertTrue(other.isFocused());
                }
            }
            root.removeAllComponents();
        });
    }

    @Test
    public void layoutRefreshedListenerIsCalledForEachNewSize() throws Exception {
        onUiThread(() -> {
            ComponentContainer root = root();
            Component child = new Component();
            List<Integer> widths = new ArrayList<>();
            child.setLayoutRefreshedListener(self -> widths.add(self.getWidth()));
            place(root, child, 0, 0, 10);
            Events.traverse(root.getHandle());
            child.setWidth(Component.MATCH_PARENT);
            Events.traverse(root.getHandle());
            Events.traverse(root.getHandle());  // changes nothing

            assertEquals(List.of(10, 100), widths);
        });
    }

    @Test
    public void componentWithoutASceneHasNoVisibleRect() throws Exception {
        onUiThread(() -> {
            Component c = new Component();
            Rect rect = new Rect(1, 1, 1, 1);
            assertFalse(c.nativeGetWindowVisibleRect(c.getHandle(), rect));
            assertEquals("Rect(0, 0, 0, 0)", rect.toString());
        });
    }

    @Test
    public void onlyADisplayedComponentHasAVisibleRect() throws Exception {
        onUiThread(() -> {
            ComponentContainer root = root();
            ComponentContainer parent = new ComponentContainer();
            Component c = new Component();
            place(parent, c, 10, 20, 30);
            assertNull("outside a window", c.getVisibleRectOnScreen());
            place(root, parent, 0, 0, 100);
            Events.traverse(root.getHandle());
            assertEquals("Rect(10, 20, 40, 50)", c.getVisibleRectOnScreen().toString());

            parent.setVisibility(Component.HIDDEN);
            Events.traverse(root.getHandle());
            assertNull("in a hidden container", c.getVisibleRectOnScreen());
        });
    }

    @Test
    public void visibleRectsAreClippedToTheScene() throws Exception {
        onUiThread(() -> {
            ComponentContainer root = root();
            Component c = new Component();
            long h = c.getHandle();
            Rect rect = new Rect(1, 1, 1, 1);
            place(root, c, 90, 20, 30);  // the scene ends at 100
            Events.traverse(root.getHandle());
            int[] point = {0, 0, 9};  // the 9 has to stay
            assertTrue(c.nativeGetVisibleRectOnScreen(h, rect, point));
            assertEquals("Rect(90, 20, 100, 50) [90, 20, 9]", rect + " " + Arrays.toString(point));
            assertTrue(c.nativeGetLocalVisibleRect(h, rect));
            assertEquals("Rect(0, 0, 10, 30)", rect.toString());
            assertTrue(c.nativeGetVisibleRectOnScreen(h, null, new int[1]));  // neither result is required
        });
    }

    /** A clip that stayed at an old size would cut off a part of the component. */
    @Test
    public void clipFollowsTheBackgroundWithoutAContourListener() throws Exception {
        onUiThread(() -> {
            ComponentContainer root = root();
            ComponentContainer card = new ComponentContainer();
            ShapeElement background = new ShapeElement(0xFFFF0000);
            background.setCornerRadius(20);
            card.setBackground(background);
            Component photo = new Component();
            photo.setBackground(new ShapeElement(0xFF0000FF));
            place(card, photo, 0, 0, 100);
            card.setRoundedContour(5);
            place(root, card, 0, 0, 50);
            Events.traverse(root.getHandle());

            card.setContourRefreshedListener(null);
            card.setSize(100, 100);
            Events.traverse(root.getHandle());
            Pixels pixels = new Pixels(100, 100);
            card.drawInto(pixels.canvas);

            assertEquals("beyond the former size", 0xFF0000FF, pixels.at(90, 50));
            assertEquals("outside the round corner of the background", 0, pixels.at(3, 3));
        });
    }

    @Test
    public void drawTasksGetTheirComponentAndCanvas() throws Exception {
        onUiThread(() -> {
            ComponentContainer root = root();
            Component child = new Component();
            Canvas under = new Canvas();
            Canvas over = new Canvas();
            List<Object> given = new ArrayList<>();
            child.mDrawTaskUnderContent = (component, canvas) -> given.add(canvas);
            child.mDrawTaskOverContent = (component, canvas) -> given.addAll(List.of(component, canvas));
            long h = child.getHandle();
            child.nativeAddDrawTaskUnderContent(h, child.mDrawTaskUnderContent, under.getHandle());
            child.nativeAddDrawTaskOverContent(h, child.mDrawTaskOverContent, over.getHandle());
            place(root, child, 10, 10, 10);
            Events.traverse(root.getHandle());
            assertEquals(List.of(under, child, over), given);
        });
    }

    @Test
    public void childrenAreInsertedAtTheirIndex() throws Exception {
        onUiThread(() -> {
            ComponentContainer box = new ComponentContainer();
            Component[] children = {new Component(), new Component(), new Component()};
            box.addComponent(children[2]);
            box.addComponent(children[0], 0);
            box.addComponent(children[1], 1);
            for (int i = 0; i < children.length; i++) {
                assertSame(children[i], box.getComponentAt(i));
            }
        });
    }

    @Test
    public void onlyAChildCanBeBroughtToFront() throws Exception {
        onUiThread(() -> {
            ComponentContainer box = new ComponentContainer();
            Component lower = new Component();
            box.addComponent(lower);
            box.addComponent(new Component());

            box.bringToFront(new Component());
            assertEquals(2, box.getComponentCount());
            box.bringToFront(lower);
            assertSame(lower, box.getComponentAt(1));
        });
    }

    @Test
    public void containerKeepsNoReferenceToARefusedChild() throws Exception {
        ComponentContainer box = new ComponentContainer();
        List<WeakReference<Component>> children = new ArrayList<>();
        onUiThread(() -> {
            Component added = new Component();
            Component refused = new Component();
            children.add(new WeakReference<>(added));
            children.add(new WeakReference<>(refused));
            assertEquals(List.of(), EngineLog.errorsOf(() -> box.addComponent(added, 0)));
            assertEquals(List.of("Wrong index."), EngineLog.errorsOf(() -> box.addComponent(refused, 2)));
        });
        TestEngine.collectGarbage();
        assertSame(children.get(0).get(), box.getComponentAt(0));
        assertNull(children.get(1).get());
    }

    @Test
    public void hostCanMeasureAndArrangeChildren() throws Exception {
        onUiThread(() -> {
            ComponentContainer root = root();
            ComponentContainer box = new ComponentContainer();
            root.addComponent(box);
            Events.traverse(root.getHandle());
            long h = box.getHandle();
            Component child = new Component();
            box.addComponent(child);
            // The listener gets measure specs, with the mode in the high bits and the size in the
            // low ones.
            box.mEstimateSizeListener = (width, height) -> {
                box.nativeSetEstimatedSize(h, (width & 0xFFFF) / 2, 7);
                return true;
            };
            box.setArrangeListener((x, y, width, height) -> {
                child.arrange(width - 3, 1, 3, height);
                return true;
            });
            box.nativeRegisterEstimateSize(h, box.mEstimateSizeListener);

            box.nativeRequestLayout(h);
            box.nativeEstimateSize(h, EXACTLY | 80, EXACTLY | 60);
            box.nativeArrange(h, 0, 0, box.nativeGetEstimatedWidth(h), box.nativeGetEstimatedHeight(h));
            // The box is 80 / 2 wide and 7 high. The child is 3 wide at its right edge, and 1 further down.
            assertArrayEquals(
                    new int[] {37, 1, 40, 8}, child.nativeGetComponentPosition(child.getHandle()));
        });
    }

    @Test
    public void layoutRequestOffTheUiThreadThrows() throws Exception {
        ComponentContainer[] root = {null};
        onUiThread(() -> {
            root[0] = root();
            Events.traverse(root[0].getHandle());
        });
        assertThrows(
                IllegalStateException.class, () -> root[0].nativeRequestLayout(root[0].getHandle()));
    }

    @Test
    public void shortArraysChangeNothing() throws Exception {
        onUiThread(() -> {
            Component c = new Component();
            long h = c.getHandle();
            c.nativeSetWidth(h, 9);

            // Each array has one number less than the native reads.
            ComponentContainer.LayoutConfig.nativeSetMarginLayoutConfig(
                    h, new int[5], /*relative=*/false);
            c.nativeSetShadowEffectParams(h, new float[] {5, 1, 1});
            c.nativeUpdateInternalInsets(h, new int[12]);
            c.nativeSetCornerRadii(h, new float[] {1, 2, 3, 4, 5, 6, 7});

            assertEquals(9, c.nativeGetWidth(h));
            assertEquals(0, c.nativeGetAltitude(h), 0);
            assertArrayEquals(new float[8], c.nativeGetCornerRadii(h), 0);
        });
    }

    @Test
    public void unknownSideHasNoBoundaryFade() throws Exception {
        onUiThread(() -> {
            Component c = new Component();
            assertEquals(0, c.nativeGetBoundaryFadeEffectRate(c.getHandle(), /*side=*/4), 0);
        });
    }

    @Test
    public void nullArraysAreIgnored() throws Exception {
        onUiThread(() -> {
            Component c = new Component();
            long h = c.getHandle();
            c.nativeGetLocationOnScreen(h, /*out=*/null);
            assertEquals(
                    List.of("UIComponent jni SetCornerRadii: Set corner radii failed",
                            "UIComponent jni SetFocusAnimationRadii: Set corner radii failed"),
                    EngineLog.errorsOf(() -> {
                        c.nativeSetCornerRadii(h, null);
                        c.nativeSetFocusBorderRadii(h, null);
                    }));
        });
    }

    @Test
    public void handleZeroIsIgnoredAsReceiver() throws Exception {
        onUiThread(() -> {
            ComponentContainer box = new ComponentContainer();
            ZeroHandles.of(Component.class).on(box).assertAllAreSilent();
            ZeroHandles.of(ComponentContainer.class).on(box).assertAllAreSilent();
            ZeroHandles.of(Contour.class).assertAllAreSilent();
            ZeroHandles.of(VelocityDetector.class).assertAllAreSilent();
            ZeroHandles.of(ComponentSaveState.class).assertAllAreSilent();
            // Despite its name, this native returns no handle, but always 1.
            ZeroHandles.of(ComponentTreeObserver.class)
                    .expectResult(1L, "nativeGetComponentTreeObserverHandle")
                    .assertAllAreSilent();
        });
    }

    @Test
    public void handleZeroIsIgnoredAsArgument() throws Exception {
        onUiThread(() -> {
            ComponentContainer box = new ComponentContainer();
            // Calls each native that takes a second handle.
            int tried = 0;
            for (Method method : natives().toList()) {
                if (Arrays.equals(method.getParameterTypes(), new Class<?>[] {long.class, long.class})) {
                    method.invoke(box, box.getHandle(), 0L);
                    tried++;
                }
            }
            assertTrue(tried > 0);
        });
    }

    @Test
    public void desktopHasFixedSystemSettings() throws Exception {
        onUiThread(() -> {
            assertTrue(SystemSettingsHelper.isTouchBoundWithGesture());
            assertEquals("the desktop", 3, Platform.nativeGetPlatformType());
        });
    }

    @Test
    public void saveStateWithoutAParcelLogsAnError() throws Exception {
        onUiThread(() -> {
            ComponentSaveState state = new ComponentSaveState();
            assertEquals(List.of("Failed to get native Parcel"), EngineLog.errorsOf(
                    () -> ComponentSaveState.nativeUnMarshalling(state.getHandle(), new Object())));
        });
    }
}
