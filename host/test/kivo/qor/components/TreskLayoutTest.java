package kivo.qor.components;

import static kivo.qor.components.DirectionalLayout.HORIZONTAL;
import static kivo.qor.components.LayoutsTest.layOut;
import static kivo.qor.testkit.TestEngine.onUiThread;
import static org.junit.Assert.assertEquals;

import java.lang.reflect.Method;
import java.util.Map;
import java.util.TreeMap;
import java.util.function.Consumer;
import kivo.qor.components.TreskLayout.LayoutConfig;
import kivo.qor.testkit.Events;
import kivo.qor.testkit.ZeroHandles;
import org.junit.Test;

public class TreskLayoutTest {
    /** Returns the settings of the layout by the names of their getters, without `nativeGet`. */
    private static Map<String, Object> settingsOf(TreskLayout layout) throws Exception {
        Map<String, Object> settings = new TreeMap<>();
        for (Method getter : TreskLayout.class.getDeclaredMethods()) {
            if (getter.getName().startsWith("nativeGet") && getter.getParameterCount() == 1) {
                settings.put(getter.getName().substring("nativeGet".length()),
                        getter.invoke(layout, layout.getHandle()));
            }
        }
        return settings;
    }

    /** Returns left, top, right and bottom of each child in a row of 200 x 100 pixels. */
    private static String arrange(Consumer<TreskLayout> configure, LayoutConfig... children) {
        TreskLayout row = new TreskLayout(HORIZONTAL);
        configure.accept(row);
        for (LayoutConfig config : children) {
            row.addComponent(new Component(), config);
        }
        return layOut(row);
    }

    /** Returns the config of a child with this width and 10 pixels of height. */
    private static LayoutConfig tile(int width) {
        return new LayoutConfig(width, 10);
    }

    @Test
    public void eachSettingReadsBackWithoutChangingTheOthers() throws Exception {
        Map<String, Object> specialValues = Map.of("Orientation", HORIZONTAL, "FoldAlignment", -1);
        onUiThread(() -> {
            for (String name : settingsOf(new TreskLayout()).keySet()) {
                TreskLayout layout = new TreskLayout();
                // Until this margin is set, it depends on ExtendRevealEnabled.
                layout.nativeSetDefaultExtendMargin(layout.getHandle(), 5);
                Map<String, Object> expected = settingsOf(layout);
                boolean isSwitch = expected.get(name) instanceof Boolean;
                expected.put(name, specialValues.getOrDefault(name, isSwitch ? true : 17));

                String setter = "nativeSet" + name.replace("SpecifiedChild", "Specified");
                TreskLayout.class.getDeclaredMethod(setter, long.class, isSwitch ? boolean.class : int.class)
                        .invoke(layout, layout.getHandle(), expected.get(name));
                assertEquals(expected, settingsOf(layout));
            }
        });
    }

    /** Checks left, top, right and bottom of each child in a row of 200 x 100 pixels. */
    private static void assertArranged(String frames, Consumer<TreskLayout> configure, LayoutConfig... children)
            throws Exception {
        onUiThread(() -> assertEquals(frames, arrange(configure, children)));
    }

    @Test
    public void tileWithoutAModeKeepsItsMargins() throws Exception {
        // The tile begins 1 pixel from the right.
        assertArranged("[179, 2, 199, 12]", row -> row.setRightToLeft(true),
                tile(20).marginsRelative(/*start=*/1, /*top=*/2, /*end=*/3, /*bottom=*/4));
    }

    @Test
    public void weightedTilesShareTheWidth() throws Exception {
        // The first tile gets a quarter of the width, and the second the rest.
        assertArranged("[0, 0, 50, 10][50, 0, 200, 10]",
                row -> row.setWeightEnabled(true), tile(1).proportion(0.25f), tile(1));
    }

    @Test
    public void tileFoldsByItsReferenceSize() throws Exception {
        // The second tile counts as 60 pixels wide, and does not fit beside the first.
        assertArranged("[0, 0, 150, 10][0, 10, 20, 20]",
                row -> row.setFoldEnabled(true), tile(150), tile(20).referenceSize(60));
    }

    @Test
    public void tileWithGreaterHidePriorityIsHidden() throws Exception {
        // The tiles do not fit side by side.
        assertArranged("[0, 0, 0, 0][0, 0, 100, 10]",
                row -> row.setHideEnabled(true), tile(150).hidePriority(1), tile(100));
    }

    @Test
    public void equalizedTilesHaveEqualGaps() throws Exception {
        // The free 120 pixels become three gaps.
        assertArranged("[40, 0, 80, 10][120, 0, 160, 10]", row -> row.setEqualizeEnabled(true), tile(40), tile(40));
    }

    @Test
    public void extendedRowRevealsPartOfTheNextTile() throws Exception {
        // Gaps of 10 pixels instead of 5 leave 20 of the third tile in view.
        assertArranged("[0, 0, 80, 10][90, 0, 170, 10][180, 0, 260, 10]",
                row -> row.extendWithReveal(/*margin=*/5, /*reveal=*/20), tile(80), tile(80), tile(80));
    }

    @Test
    public void horizontalStretchChangesOnlyTheWidth() throws Exception {
        onUiThread(() -> {
            ComponentContainer root = ComponentTest.root();
            TreskLayout layout = new TreskLayout();
            layout.nativeSetHorizontalStretchEnabled(layout.getHandle(), true);
            ComponentTest.place(root, layout, /*x=*/0, /*y=*/0, /*size=*/20);
            Events.traverse(root.getHandle());
            Events.traverse(root.getHandle());  // the stretch takes effect one frame later
            assertEquals(root.getWidth() + " x 20", layout.getWidth() + " x " + layout.getHeight());
        });
    }

    @Test
    public void scaledTileFollowsItsRatiosAndLimits() throws Exception {
        // The tile keeps its shape of 2 : 1, and becomes as large as the ratios and limits of both axes allow.
        Map<LayoutConfig, String> cases = Map.of(
                tile(20).scale(0.2f, 1), "[0, 0, 40, 20]",
                tile(20).scale(1, 0.3f), "[0, 0, 60, 30]",
                tile(20).scale(1, 1).scaleWidthWithin(0, 80), "[0, 0, 80, 40]",
                tile(20).scale(0, 0).scaleWidthWithin(100, 500), "[0, 0, 100, 50]",
                tile(20).scale(1, 1).scaleHeightWithin(0, 60), "[0, 0, 120, 60]",
                tile(20).scale(0, 0).scaleHeightWithin(70, 500), "[0, 0, 140, 70]",
                tile(20).scale(1, 1).scaleWidthWithin(180, 160), "[0, 0, 160, 80]");  // the minimum is refused
        onUiThread(() -> cases.forEach((config, frame) ->
                assertEquals(frame, arrange(row -> row.setScaleEnabled(true), config))));
    }

    /** Without a scale of its own, the tile fills the row, whose smallest size is larger here than 200 x 100. */
    @Test
    public void scaledTileFillsSmallestSizeOfTheRow() throws Exception {
        onUiThread(() -> {
            assertEquals("[0, 0, 300, 150]", arrange(row -> {
                row.setScaleEnabled(true);
                row.nativeSetHorizontalFilteredMin(row.getHandle(), 300);
            }, tile(20)));
            assertEquals("[0, 0, 240, 120]", arrange(row -> {
                row.setScaleEnabled(true);
                row.nativeSetVerticalFilteredMin(row.getHandle(), 120);
            }, tile(20)));
        });
    }

    @Test
    public void nullOrShortArrayKeepsTheLayoutConfig() throws Exception {
        onUiThread(() -> {
            TreskLayout row = new TreskLayout(HORIZONTAL);
            Component child = new Component();
            row.addComponent(child, tile(20));
            long handle = child.getHandle();
            // A config needs 12 ints and 3 floats. These would set the size 0 x 0.
            int[] values = new int[12];
            float[] ratios = new float[3];
            boolean relative = false;
            LayoutConfig.nativeSetTreskLayoutConfig(handle, null, relative, ratios);
            LayoutConfig.nativeSetTreskLayoutConfig(handle, new int[11], relative, ratios);
            LayoutConfig.nativeSetTreskLayoutConfig(handle, values, relative, null);
            LayoutConfig.nativeSetTreskLayoutConfig(handle, values, relative, new float[2]);
            LayoutConfig.nativeSetTreskLayoutConfig(0, values, relative, ratios);
            assertEquals("[0, 0, 20, 10]", layOut(row));
        });
    }

    @Test
    public void handleZeroChangesNothing() throws Exception {
        onUiThread(() -> ZeroHandles.of(TreskLayout.class)
                .on(new TreskLayout(HORIZONTAL))
                .assertAllAreSilent());
    }
}
