package kivo.qor.components;

import static kivo.qor.components.DependentLayout.Rule.ALIGN_PARENT_END;
import static kivo.qor.components.DependentLayout.Rule.BELOW;
import static kivo.qor.testkit.TestEngine.onUiThread;
import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertFalse;
import static org.junit.Assert.assertNotEquals;
import static org.junit.Assert.assertTrue;

import java.lang.ref.Reference;
import java.lang.reflect.Method;
import java.util.Arrays;
import java.util.List;
import java.util.Map;
import java.util.concurrent.CompletableFuture;
import kivo.qor.components.TableLayout.CellAlignment;
import kivo.qor.components.TableLayout.Spec;
import kivo.qor.components.flex.WrappingRow;
import kivo.qor.testkit.Events;
import kivo.qor.testkit.ZeroHandles;
import kivo.qor.utils.NativeObject;
import org.junit.Test;

public class LayoutsTest {
    private static Component add(ComponentContainer layout, ChildConfig<?> config) {
        Component child = new Component();
        layout.addComponent(child, config);
        return child;
    }

    /**
     * Gives the layout 200 x 100 pixels in a new scene. Returns left, top, right and bottom of each child, in
     * pixels of its parent.
     */
    static String layOut(ComponentContainer layout) {
        ComponentContainer root = ComponentTest.root();
        layout.setSize(200, 100);
        root.addComponent(layout);
        Events.traverse(root.getHandle());
        StringBuilder frames = new StringBuilder();
        for (int i = 0; layout.getComponentAt(i) != null; ++i) {
            Component child = layout.getComponentAt(i);
            frames.append(Arrays.toString(child.nativeGetComponentPosition(child.getHandle())));
        }
        root.removeComponent(layout);
        return frames.toString();
    }

    @Test
    public void rowFollowsTheLayoutConfigsOfItsChildren() throws Exception {
        onUiThread(() -> {
            DirectionalLayout row = new DirectionalLayout(DirectionalLayout.HORIZONTAL);
            row.setAlignment(Alignment.BOTTOM);
            add(row, new DirectionalLayout.LayoutConfig(20, 10)
                    .margins(/*left=*/1, /*top=*/2, /*right=*/3, /*bottom=*/4));
            add(row, new DirectionalLayout.LayoutConfig(0, 10).weight(1).align(Alignment.TOP));
            // The first child stands 4 pixels above the bottom. The second takes the width that is
            // left.
            assertEquals("[1, 86, 21, 96][24, 0, 200, 10]", layOut(row));
        });
    }

    @Test
    public void stackFollowsTheLayoutConfigsOfItsChildren() throws Exception {
        onUiThread(() -> {
            StackLayout stack = new StackLayout();
            stack.setRightToLeft(true);
            add(stack, new StackLayout.LayoutConfig(20, 10)
                    .marginsRelative(/*start=*/1, /*top=*/2, /*end=*/3, /*bottom=*/4));
            add(stack, new StackLayout.LayoutConfig(20, 10).align(Alignment.CENTER));
            // From right to left, the start is the right edge.
            assertEquals("[179, 2, 199, 12][90, 45, 110, 55]", layOut(stack));
        });
    }

    @Test
    public void dependentLayoutFollowsTheRulesOfItsChildren() throws Exception {
        onUiThread(() -> {
            DependentLayout dependent = new DependentLayout();
            add(dependent, new DependentLayout.LayoutConfig(20, 10)).setId(7);
            add(dependent,
                    new DependentLayout.LayoutConfig(20, 10).rule(BELOW, 7).rule(ALIGN_PARENT_END));
            assertEquals("[0, 0, 20, 10][180, 10, 200, 20]", layOut(dependent));
        });
    }

    @Test
    public void tableFollowsTheLayoutConfigsOfItsChildren() throws Exception {
        onUiThread(() -> {
            TableLayout table = new TableLayout();
            table.setColumnCount(2);
            add(table, new TableLayout.LayoutConfig(20, 10).column(Spec.span(1).weight(1)));
            add(table, new TableLayout.LayoutConfig(20, 10)
                    .column(Spec.span(1).at(1))
                    .row(Spec.span(2).at(1).align(CellAlignment.TRAILING)));
            // The weight gives the first column the width that is left. The last row gets the
            // height that is left, and the second child stands at its bottom.
            assertEquals("[0, 0, 180, 10][180, 90, 200, 100]", layOut(table));
        });
    }

    @Test
    public void adaptiveBoxesFollowTheirRule() throws Exception {
        onUiThread(() -> {
            AdaptiveBoxLayout boxes = new AdaptiveBoxLayout();
            boxes.addAdaptiveRule(/*minWidth=*/100, /*maxWidth=*/-1, /*columns=*/4);
            add(boxes, new AdaptiveBoxLayout.LayoutConfig(20, 10));
            add(boxes, new AdaptiveBoxLayout.LayoutConfig(20, 10).align(Alignment.RIGHT));
            // The rule holds from 100 pixels on: its -1 is read as unsigned. It makes four columns
            // of 50 pixels. Each child has a box of its own, from which its position counts.
            assertEquals("[15, 0, 35, 10][30, 0, 50, 10]", layOut(boxes));

            // Without the rule, there is one column of 200 pixels.
            boxes.nativeRemoveAdaptiveRule(boxes.getHandle(), 100, -1, 4);
            boxes.nativeRequestLayout(boxes.getHandle());
            assertEquals("[90, 0, 110, 10][180, 0, 200, 10]", layOut(boxes));
        });
    }

    @Test
    public void rowAlignsTextsByBaselineUnlessSwitchedOff() throws Exception {
        onUiThread(() -> {
            DirectionalLayout row = new DirectionalLayout();
            row.setOrientation(DirectionalLayout.HORIZONTAL);
            row.setAlignment(Alignment.TOP);
            for (int size : new int[] {10, 40}) {
                Text text = new Text();
                text.setText("x");
                text.setTextSize(size);
                row.addComponent(text);
            }
            layOut(row);
            assertNotEquals("moved down to the baseline", 0, row.getComponentAt(0).getTop());

            row.setBaselined(false);
            layOut(row);
            assertEquals(0, row.getComponentAt(0).getTop());
        });
    }

    @Test
    public void positionLayoutMovesChildrenOnlyWithManager() throws Exception {
        onUiThread(() -> {
            PositionLayout layout = new PositionLayout();
            for (int i = 0; i < 3; ++i) {
                ComponentTest.place(layout, new Component(), 30 * i, 5, 10);
            }
            assertEquals("[0, 5, 10, 15][30, 5, 40, 15][60, 5, 70, 15]", layOut(layout));

            DirectionalLayoutManager row = new DirectionalLayoutManager();
            row.nativeSetOrientation(row.getHandle(), DirectionalLayout.HORIZONTAL);
            layout.nativeSetLayoutManager(layout.getHandle(), row.getHandle());
            assertEquals("[0, 0, 10, 10][10, 0, 20, 10][20, 0, 30, 10]", layOut(layout));
            Reference.reachabilityFence(row);

            TableLayoutManager table = new TableLayoutManager();
            table.nativeSetColumnCount(table.getHandle(), 2);
            layout.nativeSetLayoutManager(layout.getHandle(), table.getHandle());
            assertEquals("[0, 0, 10, 10][10, 0, 20, 10][0, 10, 10, 20]", layOut(layout));
            assertEquals(2, table.nativeGetRowCount(table.getHandle()));
            Reference.reachabilityFence(table);
        });
    }

    @Test
    public void releasedLayoutManagerLastsUntilUiTaskEnds() throws Exception {
        ComponentContainer[] layout = new ComponentContainer[1];
        onUiThread(() -> {
            layout[0] = new PositionLayout();
            long manager = DirectionalLayoutManager.nativeGetHandle();
            layout[0].nativeSetLayoutManager(layout[0].getHandle(), manager);
            // The layout manager stores this setting. Without a manager, the getter returns false.
            layout[0].nativeSetAutoLayout(layout[0].getHandle(), true, /*columnType=*/0);

            // Release the manager on another thread, as the cleaner of NativeObject does.
            CompletableFuture.runAsync(() -> LayoutManager.LayoutManagerCleaner.nativeRelease(manager))
                    .join();
            assertTrue(layout[0].nativeGetAutoLayout(layout[0].getHandle()));
        });
        onUiThread(() -> assertFalse(layout[0].nativeGetAutoLayout(layout[0].getHandle())));
    }

    /** Returns another value of the same type. */
    private static Object otherValue(Object before) {
        return before instanceof Boolean on ? !on : before instanceof Float ? (Object) 2.5f : (Object) 17;
    }

    /** Returns the native that sets this property, or null. */
    private static Method findSetter(Class<?> type, String name) {
        return Arrays.stream(type.getDeclaredMethods())
                .filter(method -> method.getName().equals("nativeSet" + name))
                .findFirst()
                .orElse(null);
    }

    @Test
    public void everySettingReadsBack() throws Exception {
        // These settings accept only some numbers, and so not the 17 of `otherValue`.
        Map<String, Object> values = Map.of("Alignment", Alignment.END | Alignment.BOTTOM,
                "Orientation", 0, "TableLayoutOrientation", 1);
        onUiThread(() -> {
            for (NativeObject object : List.of(new DirectionalLayout(), new DependentLayout(),
                    new StackLayout(), new TableLayout(), new TableLayoutManager(),
                    new ColumnSystem())) {
                for (Method getter : object.getClass().getDeclaredMethods()) {
                    String name = getter.getName().replaceFirst("^native(Get|Is)", "");
                    Method setter = findSetter(object.getClass(), name);
                    if (setter == null) {
                        continue;
                    }
                    Object before = getter.invoke(object, object.getHandle());
                    Object value = values.getOrDefault(name, otherValue(before));
                    setter.invoke(object, object.getHandle(), value);
                    assertEquals(name, value, getter.invoke(object, object.getHandle()));
                }
            }
        });
    }

    @Test
    public void columnsGuttersAndMarginsFillTheWindow() throws Exception {
        onUiThread(() -> {
            ColumnSystem grid = new ColumnSystem();
            long h = grid.getHandle();
            assertEquals("before the first update", 0, grid.nativeGetSuggestedWidth(h));

            grid.updateConfiguration(/*width=*/1400, /*height=*/900, /*density=*/2);
            assertEquals(8, grid.getTotalColumnCount());  // for 1400 / 2 = 700 vp
            // The width of 8 columns includes the gutters between them.
            assertEquals(1400, grid.getColumnWidth(8) + 2 * grid.getMargin(), 1);
            assertEquals(grid.getGutter(), grid.getColumnWidth(2) - 2 * grid.getColumnWidth(1), 0.01);
        });
    }

    @Test
    public void columnTypeAppliesFromTheNextUpdate() throws Exception {
        onUiThread(() -> {
            ColumnSystem grid = new ColumnSystem();
            long h = grid.getHandle();
            int suggestedWidth = grid.nativeUpdateConfiguration(
                    h, /*width=*/1400, /*height=*/900, /*density=*/2);

            grid.nativeSetColumnType(h, 1);
            // A window without a width is no update.
            assertEquals(suggestedWidth, grid.nativeUpdateConfiguration(h, 0, 900, 2));
            assertNotEquals(suggestedWidth, grid.nativeUpdateConfiguration(h, 1400, 900, 2));

            grid.nativeSetColumnType(h, -5);  // unknown, and treated as the default
            assertEquals(suggestedWidth, grid.nativeUpdateConfiguration(h, 1400, 900, 2));
            assertEquals(-5, grid.nativeGetColumnType(h));
        });
    }

    private interface Setter {
        void callOn(long child);
    }

    /** Calls setters that get an array which is null or too short, and checks that the child keeps its size. */
    private static void assertIgnored(Setter... setters) throws Exception {
        onUiThread(() -> {
            StackLayout stack = new StackLayout();
            Component child = add(stack, new StackLayout.LayoutConfig(20, 10));
            for (Setter setter : setters) {
                setter.callOn(child.getHandle());
            }
            assertEquals("[0, 0, 20, 10]", layOut(stack));
        });
    }

    @Test
    public void rowStackAndAdaptiveBoxConfigsNeedSevenNumbers() throws Exception {
        for (int[] bad : new int[][] {null, new int[6]}) {
            assertIgnored(
                    child -> DirectionalLayout.LayoutConfig.nativeSetLayoutConfig(
                            child, bad, /*relative=*/false, /*weight=*/0),
                    child -> StackLayout.LayoutConfig.nativeSetStackLayoutConfig(child, bad, /*relative=*/false),
                    child -> AdaptiveBoxLayout.LayoutConfig.nativeSetAdaptiveBoxLayoutConfig(
                            child, bad, /*relative=*/false));
        }
    }

    @Test
    public void dependentLayoutConfigNeedsAllRulesAndSixNumbers() throws Exception {
        int[] rules = new int[DependentLayout.Rule.values().length];
        int[] numbers = new int[6];
        assertIgnored(
                child -> DependentLayout.LayoutConfig.nativeSetConfig(
                        child, new int[rules.length - 1], numbers, /*relative=*/false),
                child -> DependentLayout.LayoutConfig.nativeSetConfig(
                        child, rules, new int[5], /*relative=*/false));
    }

    @Test
    public void tableConfigNeedsAllItsNumbers() throws Exception {
        int[] sizes = new int[6];
        int[] cell = new int[4];
        float[] weights = new float[2];
        assertIgnored(
                child -> TableLayout.LayoutConfig.nativeSetTableLayoutConfig(
                        child, null, /*relative=*/false, cell, cell, weights),
                child -> TableLayout.LayoutConfig.nativeSetTableLayoutConfig(
                        child, sizes, /*relative=*/false, null, cell, weights),
                child -> TableLayout.LayoutConfig.nativeSetTableLayoutConfig(
                        child, sizes, /*relative=*/false, cell, new int[3], weights),
                child -> TableLayout.LayoutConfig.nativeSetTableLayoutConfig(
                        child, sizes, /*relative=*/false, cell, cell, new float[1]));
    }

    @Test
    public void handleZeroChangesNothing() throws Exception {
        onUiThread(() -> {
            // With handle 0, each native has to return 0, false or null, and to log no error.
            for (Object object : List.of(new DirectionalLayout(), new DependentLayout(),
                    new StackLayout(), new TableLayout(), new AdaptiveBoxLayout(),
                    new FlexLayout(new WrappingRow(/*gap=*/0)), new TableLayoutManager(),
                    new ColumnSystem())) {
                ZeroHandles.of(object.getClass()).on(object).assertAllAreSilent();
            }
            ZeroHandles.of(LayoutManager.class).on(new TableLayoutManager()).assertAllAreSilent();
        });
    }
}
