package kivo.qor.components;

import static kivo.qor.components.LayoutsTest.layOut;
import static kivo.qor.components.flex.MeasureRequest.AT_MOST;
import static kivo.qor.components.flex.MeasureRequest.EXACTLY;
import static kivo.qor.components.flex.MeasureRequest.UNSPECIFIED;
import static kivo.qor.testkit.TestEngine.onUiThread;
import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertNull;
import static org.junit.Assert.assertThrows;
import static org.junit.Assert.assertTrue;

import java.lang.ref.Reference;
import java.lang.ref.WeakReference;
import java.util.ArrayList;
import java.util.List;
import java.util.concurrent.CompletableFuture;
import java.util.function.Consumer;
import kivo.qor.components.flex.FlexContainer;
import kivo.qor.components.flex.FlexItem;
import kivo.qor.components.flex.LayoutRequest;
import kivo.qor.components.flex.MeasureRequest;
import kivo.qor.components.flex.MeasureResult;
import kivo.qor.components.flex.WrappingRow;
import kivo.qor.components.flex.core.LayoutRequestImpl;
import kivo.qor.testkit.Events;
import org.junit.Test;

public class FlexLayoutTest {
    private record Size(int getMeasuredWidth, int getMeasuredHeight) implements MeasureResult {}

    /** Measures 250 x 500 and records its calls. Throws in the call whose name is in `failing`. */
    private static final class Recorder implements FlexContainer {
        final List<String> calls = new ArrayList<>();
        String failing = "";
        Consumer<String> onCall = call -> {};
        List<Integer> specs;
        LayoutRequest request;

        private void recordCall(String call) {
            calls.add(call);
            onCall.accept(call);
            if (call.equals(failing)) {
                throw new IllegalStateException("as told");
            }
        }

        @Override
        public void clearFlexItems() {
            calls.clear();
            recordCall("clear");
        }

        @Override
        public void addFlexItem(FlexItem item) {
            recordCall("add " + item.component().getWidth());
        }

        @Override
        public MeasureResult measure(MeasureRequest width, MeasureRequest height) {
            specs = List.of(width.spec(), height.spec());
            recordCall("measure");
            return new Size(250, 500);
        }

        @Override
        public void layout(LayoutRequest request) {
            this.request = request;
            recordCall("layout");
        }
    }

    /** Returns a layout with square children of these sizes. */
    private static FlexLayout flex(FlexContainer container, int... sizes) {
        FlexLayout layout = new FlexLayout(container);
        for (int size : sizes) {
            ComponentTest.place(layout, new Component(), 0, 0, size);
        }
        return layout;
    }

    /** Measures the layout anew, and returns its size. */
    private static Size measure(FlexLayout layout, int widthSpec, int heightSpec) {
        long h = layout.getHandle();
        layout.nativeRequestLayout(h);
        layout.nativeEstimateSize(h, widthSpec, heightSpec);
        return new Size(layout.nativeGetEstimatedWidth(h), layout.nativeGetEstimatedHeight(h));
    }

    @Test
    public void specsLimitTheSizeThatAFlexContainerAsksFor() throws Exception {
        onUiThread(() -> {
            Recorder container = new Recorder();
            FlexLayout layout = flex(container, 1, 2);

            // The container asks for 250 x 500. AT_MOST alone allows 0 pixels.
            assertEquals(new Size(250, 500), measure(layout, UNSPECIFIED, UNSPECIFIED));
            assertEquals(new Size(250, 0), measure(layout, AT_MOST | 300, AT_MOST));
            assertEquals(new Size(300, 400), measure(layout, EXACTLY | 300, AT_MOST | 400));
            assertEquals(List.of(EXACTLY | 300, AT_MOST | 400), container.specs);
        });
    }

    @Test
    public void flexContainerGetsItemsAndContentRect() throws Exception {
        onUiThread(() -> {
            Recorder container = new Recorder();
            FlexLayout layout = flex(container, 1, 2);
            layout.setPadding(1, 2, 3, 4);
            layout.setRightToLeft(true);
            layOut(layout);
            assertEquals(List.of("clear", "add 1", "add 2", "measure", "layout"), container.calls);
            // `layOut` gives the layout 200 x 100 pixels, and the padding takes 4 and 6 of them.
            // The direction 1 stands for right to left.
            assertEquals(new LayoutRequestImpl(0, 0, 196, 94, /*direction=*/1), container.request);
        });
    }

    @Test
    public void flexItemsFollowAllChangesOfTheChildren() throws Exception {
        onUiThread(() -> {
            Recorder container = new Recorder();
            FlexLayout layout = flex(container, 1, 2, 3, 4, 5, 6);
            long h = layout.getHandle();
            Component first = layout.getComponentAt(0);

            // The comments tell which children are left, by their sizes. The first call only moves a child.
            layout.nativeAddComponent(h, first.getHandle(), /*index=*/4);  // 2 3 4 1 5 6
            layout.nativeRemoveComponents(h, /*start=*/0, /*count=*/2);  // 4 1 5 6
            layout.nativeBringToFront(h, layout.getComponentAt(0).getHandle());  // 1 5 6 4
            layout.removeComponent(layout.getComponentAt(2));  // 1 5 4
            assertThrows(IllegalArgumentException.class,  // `first` is still in the layout
                    () -> new ComponentContainer().addComponent(first));
            layout.addComponent(layout);  // has no effect

            measure(layout, UNSPECIFIED, UNSPECIFIED);
            assertEquals(List.of("clear", "add 1", "add 5", "add 4", "measure"), container.calls);

            layout.nativeRemoveAllComponents(h);
            assertNull(layout.getComponentAt(0));
            measure(layout, UNSPECIFIED, UNSPECIFIED);
            assertEquals(List.of("clear", "measure"), container.calls);
        });
    }

    @Test
    public void flexContainerCanBeReplaced() throws Exception {
        onUiThread(() -> {
            FlexLayout layout = flex(new Recorder(), 80, 90, 40);
            layOut(layout);

            WrappingRow row = new WrappingRow(/*gap=*/5);
            layout.nativeSetFlexContainer(layout.getHandle(), layout, row);

            // Between children and between lines are 5 pixels: 80 + 5 + 90 and 90 + 5 + 40.
            assertEquals(new Size(175, 135), measure(layout, AT_MOST | 200, UNSPECIFIED));
            assertEquals("[0, 0, 80, 80][85, 0, 175, 90][0, 95, 40, 135]", layOut(layout));
            Reference.reachabilityFence(row);  // the layout does not keep it alive
        });
    }

    @Test
    public void wrappingRowUsesNewLayoutConfigs() throws Exception {
        onUiThread(() -> {
            FlexLayout layout = flex(new WrappingRow(/*gap=*/5), 80, 90);
            ComponentContainer root = ComponentTest.root();
            ComponentTest.place(root, layout, 0, 0, 100);
            Events.traverse(root.getHandle());
            Component first = layout.getComponentAt(0);
            Component second = layout.getComponentAt(1);

            first.setLayoutConfig(new ComponentContainer.LayoutConfig(20, 30));
            second.setLayoutConfig(
                    new ComponentContainer.LayoutConfig(Component.MATCH_PARENT, 40));
            Events.traverse(root.getHandle());

            // The second child takes a line of its own, 5 pixels below the first.
            assertEquals(List.of(20, 30), List.of(first.getWidth(), first.getHeight()));
            assertEquals(List.of(35, 100), List.of(second.getTop(), second.getWidth()));
        });
    }

    @Test
    public void exceptionBeforeMeasuringKeepsTheSize() throws Exception {
        onUiThread(() -> {
            Recorder container = new Recorder();
            FlexLayout layout = flex(container, 1, 2);
            Size before = measure(layout, UNSPECIFIED, UNSPECIFIED);
            for (String call : List.of("clear", "add 1")) {
                container.failing = call;
                assertEquals(call, before, measure(layout, UNSPECIFIED, EXACTLY | 7));
                assertEquals("no call follows", call, container.calls.get(container.calls.size() - 1));
            }
        });
    }

    @Test
    public void exceptionInMeasureLeavesOnlyExactSizes() throws Exception {
        onUiThread(() -> {
            Recorder container = new Recorder();
            FlexLayout layout = flex(container, 1, 2);
            measure(layout, UNSPECIFIED, UNSPECIFIED);
            container.failing = "measure";
            assertEquals(new Size(0, 7), measure(layout, UNSPECIFIED, EXACTLY | 7));
            assertEquals("no call follows", "measure", container.calls.get(container.calls.size() - 1));
        });
    }

    @Test
    public void exceptionInLayoutIsCaught() throws Exception {
        onUiThread(() -> {
            Recorder container = new Recorder();
            container.failing = "layout";
            layOut(flex(container, 1, 2));
            assertTrue(container.calls.contains("layout"));
        });
    }

    @Test
    public void flexContainerIsUnusedAfterALayoutManagerIsSet() throws Exception {
        onUiThread(() -> {
            Recorder container = new Recorder();
            FlexLayout layout = flex(container, 1, 2);
            DirectionalLayoutManager column = new DirectionalLayoutManager();
            container.onCall = call -> {
                if (call.equals("add 1")) {
                    layout.nativeSetLayoutManager(layout.getHandle(), column.getHandle());
                }
            };

            measure(layout, UNSPECIFIED, UNSPECIFIED);  // the manager comes during this pass
            layout.nativeSetFlexContainer(layout.getHandle(), layout, container);  // has no effect now

            // The column is as wide as the larger child, and as high as both.
            assertEquals(new Size(2, 3), measure(layout, UNSPECIFIED, UNSPECIFIED));
            assertEquals(List.of("clear", "add 1"), container.calls);
        });
    }

    @Test
    public void childWithoutHostObjectEndsTheMeasuring() throws Exception {
        onUiThread(() -> {
            Recorder container = new Recorder();
            FlexLayout layout = flex(container, 1);
            long unknown = Component.nativeGetComponentHandle();
            layout.nativeAddComponent(layout.getHandle(), unknown, /*index=*/-1);

            measure(layout, UNSPECIFIED, UNSPECIFIED);

            assertEquals(List.of("clear", "add 1"), container.calls);
            Component.release(unknown);
        });
    }

    @Test
    public void collectedFlexContainerGivesNoSize() throws Exception {
        onUiThread(() -> {
            FlexLayout layout = flex(new Recorder(), 1);
            Recorder collected = new Recorder();
            layout.nativeSetFlexContainer(layout.getHandle(), layout, collected);
            WeakReference<Recorder> link = new WeakReference<>(collected);
            collected = null;
            while (link.get() != null) {
                System.gc();
            }
            assertEquals("only the exact height", new Size(0, 7), measure(layout, UNSPECIFIED, EXACTLY | 7));
            layOut(layout);  // does not crash
        });
    }

    @Test
    public void hostObjectOfAnotherTypeGivesNoSize() throws Exception {
        onUiThread(() -> {
            FlexLayout layout = flex(new Recorder(), 1);
            layout.nativeSetFlexContainer(layout.getHandle(), layout, "no container");
            assertEquals("only the exact height", new Size(0, 8), measure(layout, UNSPECIFIED, EXACTLY | 8));
            layOut(layout);  // does not crash
        });
    }

    /** The virtual machine's checks warn of local references that pile up. */
    @Test
    public void manyItemsLeaveNoLocalReferences() throws Exception {
        onUiThread(() -> {
            Recorder container = new Recorder();
            measure(flex(container, new int[200]), UNSPECIFIED, UNSPECIFIED);
            assertEquals(202, container.calls.size());  // `clear`, 200 items and `measure`
        });
    }

    /**
     * A release on another thread takes effect only in a later task of the UI thread. Until then, the child still ends
     * its parent's measuring.
     */
    @Test
    public void releaseOnAnotherThreadWaitsForTheUiThread() throws Exception {
        Recorder container = new Recorder();
        FlexLayout[] parent = new FlexLayout[1];
        onUiThread(() -> {
            // The child has no host object, so the measuring of its parent ends there.
            parent[0] = flex(container);
            long child = FlexLayout.nativeGetHandle();
            // Links the child to two host objects, which its destructor has to release.
            parent[0].nativeSetFlexContainer(child, parent[0], container);
            parent[0].nativeAddComponent(parent[0].getHandle(), child, /*index=*/-1);

            CompletableFuture.runAsync(
                    () -> FlexLayout.FlexLayoutCleaner.nativeFlexLayoutRelease(child)).join();

            measure(parent[0], UNSPECIFIED, UNSPECIFIED);
            assertEquals(List.of("clear"), container.calls);
        });
        onUiThread(() -> {  // now the child has been released
            measure(parent[0], UNSPECIFIED, UNSPECIFIED);
            assertEquals(List.of("clear", "measure"), container.calls);
        });
    }
}
