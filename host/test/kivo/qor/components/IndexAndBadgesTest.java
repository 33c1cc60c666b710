package kivo.qor.components;

import static kivo.qor.components.ComponentTest.place;
import static kivo.qor.components.ComponentTest.root;
import static kivo.qor.components.ProgressBarsTest.assertReadBack;
import static kivo.qor.components.ProgressBarsTest.call;
import static kivo.qor.testkit.TestEngine.onUiThread;
import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertTrue;

import java.lang.ref.Reference;
import java.util.ArrayList;
import java.util.List;
import kivo.qor.components.element.ShapeElement;
import kivo.qor.render.Paint;
import kivo.qor.testkit.Events;
import kivo.qor.testkit.ZeroHandles;
import kivo.qor.text.Font;
import org.junit.Test;

/** Tests IndexBar, EventBadge and CornerMark. */
public class IndexAndBadgesTest {
    private static final String[] STRINGS = {"A", null, "\ud83d\ude00", "D", "E", "F"};

    @Test
    public void indexBarPropertiesReadBack() throws Exception {
        onUiThread(() -> {
            IndexBar bar = indexBar();
            assertReadBack(bar, "IndexRadius", 12.5f, "MaxCount", 36, "MinCount", 2,
                    "SelectedCount", 2, "SelectedString", STRINGS[2]);
            call(bar, "SetMinCountAndMaxCount", 3, 33);
            assertEquals(3, call(bar, "GetMinCount"));
            assertEquals(33, call(bar, "GetMaxCount"));
        });
    }

    @Test
    public void badgePropertiesReadBack() throws Exception {
        onUiThread(() -> {
            EventBadge badge = new EventBadge();
            badge.setBackground(new ShapeElement());  // has the ElementColor
            assertReadBack(badge, "Count", 7, "MaxCount", 5, "Mode", 1, "ElementColor", 0x80112233,
                    "CountColor", 0xFF445566, "CountSize", 17, "LeftRightPadding", 4);
        });
    }

    @Test
    public void cornerMarkPropertiesReadBack() throws Exception {
        onUiThread(() -> {
            CornerMark mark = new CornerMark();
            mark.setText("n\u00e9w", 0xFF112233, 9);
            mark.setSize(30, 20);
            long handle = mark.getHandle();
            assertEquals(List.of("n\u00e9w", 9, 30, 20), List.of(mark.nativeGetText(handle),
                    mark.nativeGetTextSize(handle), mark.nativeGetWidth(handle),
                    mark.nativeGetHeight(handle)));
        });
    }

    private static IndexBar indexBar() {
        IndexBar bar = new IndexBar();
        bar.setIndexStrings(STRINGS, new Paint());
        return bar;
    }

    @Test
    public void indexBarIgnoresNullsAndAnEmptySelection() throws Exception {
        onUiThread(() -> {
            IndexBar bar = indexBar();
            bar.select(3);

            bar.setIndexStrings(null, new Paint());
            bar.setIndexStrings(STRINGS, null);
            bar.setPaints(null, null, null);
            bar.nativeLanguageSwitch(bar.getHandle(), null);
            call(bar, "SetSelectedString", "");
            assertEquals("D", call(bar, "GetSelectedString"));
        });
    }

    @Test
    public void indexBarReadsNullAsEmptyText() throws Exception {
        onUiThread(() -> {
            IndexBar bar = indexBar();
            bar.select(1);
            assertEquals("", call(bar, "GetSelectedString"));
        });
    }

    @Test
    public void languageSwitchReplacesTextsAndOpensIndexBar() throws Exception {
        onUiThread(() -> {
            IndexBar bar = indexBar();
            bar.select(1);
            bar.nativeLanguageSwitch(bar.getHandle(), new String[] {"x", "y"});
            assertEquals(IndexBar.OPENING, bar.getStatus());
            assertReadBack(bar, "SelectedString", "y");
        });
    }

    @Test
    public void indexBarReportsPressWithNextFrame() throws Exception {
        onUiThread(() -> {
            List<Integer> events = new ArrayList<>();
            Paint ring = new Paint();
            ring.setStroke(20);
            IndexBar bar = indexBar();
            bar.setPaints(ring, new Paint(), new Paint());
            bar.setOnSelectedListener(events::add);
            ComponentContainer root = root();
            place(root, bar, -65, -35, 80);  // puts the third text at (5, 5), where the finger presses
            Events.traverse(root.getHandle());

            Events.fire(bar.getHandle(), "press", /*hostEvent=*/null, /*onNativeThread=*/false);
            Events.traverse(root.getHandle());
            assertEquals(List.of(2), events);  // the index of the third text
            Reference.reachabilityFence(root);
        });
    }

    @Test
    public void indexBarWorksWithoutAListener() throws Exception {
        onUiThread(() -> {
            IndexBar bar = indexBar();
            bar.setOnSelectedListener(selected -> {});
            ComponentContainer root = root();
            place(root, bar, 0, 0, 80);
            Events.traverse(root.getHandle());

            bar.setOnSelectedListener(null);
            bar.select(0);
            Events.traverse(root.getHandle());
            assertEquals(0, call(bar, "GetSelectedCount"));
            Reference.reachabilityFence(root);
        });
    }

    @Test
    public void badgeWidthFollowsTheFont() throws Exception {
        onUiThread(() -> {
            EventBadge badge = new EventBadge();
            ComponentContainer root = root();
            root.addComponent(badge);
            badge.setSize(Component.MATCH_CONTENT, Component.MATCH_CONTENT);
            badge.setCountStyle(0xFF000000, 20);
            badge.setMode(EventBadge.MODE_COUNT);
            call(badge, "SetMaxCountFormat", "iii");  // narrow letters, which a monospaced font widens
            Events.traverse(root.getHandle());
            assertEquals(20, badge.getWidth());  // with a single digit as wide as high

            badge.setCount(100);  // above the maximum of 99: the badge shows "iii+"
            Events.traverse(root.getHandle());
            int widthInDefaultFont = badge.getWidth();

            Font font = Font.getMonospace();
            call(badge, "SetCountFont", font.getHandle());
            Events.traverse(root.getHandle());
            assertTrue(widthInDefaultFont > 20 && badge.getWidth() > widthInDefaultFont);
            Reference.reachabilityFence(font);
            Reference.reachabilityFence(root);
        });
    }

    @Test
    public void releasedCornerMarkLastsUntilUiTaskEnds() throws Exception {
        Component[] marked = new Component[1];
        onUiThread(() -> {
            CornerMark caller = new CornerMark();  // only calls the natives, which are not static
            long mark = CornerMark.nativeGetCornerMarkHandle();
            caller.nativeSetText(mark, "still there");
            marked[0] = new Component();
            marked[0].nativeSetCornerMark(marked[0].getHandle(), mark);

            Thread cleaner =
                    new Thread(() -> CornerMark.CornerMarkCleaner.nativeCornerMarkRelease(mark));
            cleaner.start();
            cleaner.join();
            assertEquals("still there", caller.nativeGetText(mark));
        });
        onUiThread(() -> marked[0].setSize(10, 10));  // the component outlives its mark
    }

    @Test
    public void handleZeroChangesNothing() throws Exception {
        onUiThread(() -> {
            ZeroHandles.of(IndexBar.class).on(new IndexBar())
                    .expectResult(-1, "nativeGetSelectedCount")
                    .assertAllAreSilent();
            ZeroHandles.of(EventBadge.class).on(new EventBadge()).assertAllAreSilent();
            ZeroHandles.of(CornerMark.class).on(new CornerMark()).assertAllAreSilent();
            CornerMark.CornerMarkCleaner.nativeCornerMarkRelease(0);
        });
    }
}
