package kivo.qor.components.listcomponent;

import static kivo.qor.testkit.TestEngine.onUiThread;
import static org.junit.Assert.assertTrue;

import java.util.ArrayList;
import java.util.Collections;
import java.util.Comparator;
import java.util.List;
import java.util.stream.Collectors;
import java.util.stream.IntStream;
import kivo.qor.components.Component;
import kivo.qor.components.ComponentContainer;
import kivo.qor.components.ListComponent;
import kivo.qor.components.ListComponent.ListLayoutConfig;
import kivo.qor.testkit.EngineLog;
import kivo.qor.testkit.TestEngine;
import kivo.qor.testkit.TestOutput;
import kivo.qor.window.wmc.QOREngineAdapter;
import org.junit.After;
import org.junit.Before;

/** A list of 100 x 100 in a window, for rows of 25, and a clock that goes with the frames. */
public abstract class RowsFixture {
    static final int SIZE = 100;
    static final int ROW = 25;
    static final int FINGER_DOWN = 1;
    static final int FINGER_UP = 2;
    static final int FINGER_MOVE = 3;

    private static long now = 1_000_000_000;

    /** Recorded by the list and by what a test adds to it. */
    final List<String> events = Collections.synchronizedList(new ArrayList<>());
    ComponentContainer root;
    ListComponent list;
    long handle;

    private QOREngineAdapter engine;
    private long window;

    /** Its id is the number that it shows. */
    static final class Row extends ComponentContainer {
        final Component inner = new Component();
        int number = -1;

        Row(int height) {
            addComponent(inner);
            setLayoutConfig(new ListLayoutConfig(MATCH_PARENT, height));
        }
    }

    static class Numbers extends Provider<ComponentOwner> {
        final List<Integer> data;
        int height = ROW;
        int made;

        Numbers(int first, int count) {
            data = IntStream.range(first, first + count).boxed().collect(Collectors.toList());
        }

        @Override
        public int getItemNumber() {
            return data.size();
        }

        @Override
        public long getComponentId(int position) {
            return (1L << 40) + data.get(position);
        }

        @Override
        protected ComponentOwner onCreateComponentOwner(ListComponent list, int viewType) {
            ++made;
            return new ComponentOwner(new Row(height));
        }

        @Override
        protected void onBindComponentOwner(ComponentOwner owner, int position) {
            ((Row) owner.getComponent()).number = data.get(position);
        }
    }

    ListComponent makeList() {
        return new ListComponent();
    }

    static ListComponent column(ListComponent list, Provider<?> provider) {
        list.setSize(SIZE, SIZE);
        list.setListLayoutManager(new ListLinearLayoutManager());
        list.setProvider(provider);
        return list;
    }

    @Before
    public void showAnEmptyList() throws Exception {
        onUiThread(() -> {
            EngineLog.setQuiet(true);
            TestEngine.setClock(now);
            list = column(makeList(), null);
            handle = list.getHandle();
            root = new ComponentContainer();
            root.setSize(SIZE, SIZE);
            root.addComponent(list);
            engine = new QOREngineAdapter();
            window = engine.nativeCreate();
            engine.nativeCreateOutputMultiplatformBuffer(
                    window, TestOutput.pixelFunction(), SIZE, SIZE, SIZE, SIZE);
            engine.nativeSetContentLayout(window, root);
            engine.nativeLoad(window, null, SIZE, SIZE);
        });
        settle();
    }

    @After
    public void closeTheWindow() throws Exception {
        onUiThread(() -> engine.nativeDestroy(window));
    }

    void touch(int action, float x, float y) throws Exception {
        onUiThread(() -> engine.nativeDispatchTouchEvent(
                window, 0, new int[] {0, action, 0}, new float[] {x, y, 0}));
    }

    /** False when none was asked for. */
    static boolean frame() throws Exception {
        now += 16_000_000;
        TestEngine.setClock(now);
        return TestEngine.tick();
    }

    static void settle() throws Exception {
        for (int frames = 0; frame(); ++frames) {
            assertTrue("frames end", frames < 2_000);
        }
    }

    /** The numbers of the list's children, once the task has had its effect. */
    String shownAfter(TestEngine.Task task) throws Exception {
        onUiThread(task);
        settle();
        String[] shown = {null};
        onUiThread(() -> shown[0] = shown(list));
        return shown[0];
    }

    /** From the top down. */
    static String shown(ListComponent list) {
        return IntStream.range(0, list.getChildCount())
                .mapToObj(index -> (Row) list.getComponentAt(index))
                .sorted(Comparator.comparingInt(RowsFixture::top))
                .map(row -> Integer.toString(row.number))
                .collect(Collectors.joining(" "));
    }

    static int top(Component item) {
        return item.nativeGetTop(item.getHandle());
    }

    static int number(ComponentOwner owner) {
        return ((Row) owner.getComponent()).number;
    }

    Row row(int position) {
        return (Row) list.findComponentOwnerForProviderPosition(position).getComponent();
    }

    /** Returns the events since the last call. */
    List<String> takeEvents() {
        synchronized (events) {  // a timer may add to them at any moment
            List<String> all = List.copyOf(events);
            events.clear();
            return all;
        }
    }

    static void collectGarbage() throws Exception {
        TestEngine.collectGarbage();
    }
}
