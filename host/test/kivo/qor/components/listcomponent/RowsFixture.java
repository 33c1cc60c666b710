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

/**
 * Shows a list of 100 x 100 pixels in a window. Each test gives it a provider; the rows of Numbers are 25 pixels high.
 * The engine's clock stands still, except that each frame advances it by 16 ms.
 */
public abstract class RowsFixture {
    /** Width and height of the list. */
    static final int SIZE = 100;
    /** The height of a row. */
    static final int ROW = 25;

    // Actions for `touch`.
    static final int FINGER_DOWN = 1;
    static final int FINGER_UP = 2;
    static final int FINGER_MOVE = 3;

    /** The time of the engine's clock, in nanoseconds. */
    private static long now = 1_000_000_000;

    /** What the callbacks of a test have recorded. Read it with `takeEvents`. */
    final List<String> events = Collections.synchronizedList(new ArrayList<>());
    ComponentContainer root;
    ListComponent list;
    /** The handle of the list. */
    long handle;

    private QOREngineAdapter engine;
    private long window;

    /** A row of the list. It shows a number of its provider; -1 until the provider has filled it. */
    static final class Row extends ComponentContainer {
        final Component inner = new Component();
        int number = -1;

        Row(int height) {
            addComponent(inner);
            setLayoutConfig(new ListLayoutConfig(MATCH_PARENT, height));
        }
    }

    /** Provides a row for each number in `data`. */
    static class Numbers extends Provider<ComponentOwner> {
        final List<Integer> data;
        /** The height of the rows that will be made. */
        int height = ROW;
        /** How many rows have been made. */
        int made;

        /** Provides `count` numbers, from `first` on. */
        Numbers(int first, int count) {
            data = IntStream.range(first, first + count).boxed().collect(Collectors.toList());
        }

        @Override
        public int getItemNumber() {
            return data.size();
        }

        @Override
        public long getComponentId(int position) {
            return (1L << 40) + data.get(position);  // does not fit into an int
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

    /** Makes the list of the fixture. A test can override this to use a subclass. */
    ListComponent makeList() {
        return new ListComponent();
    }

    /** Turns the list into a column of rows from this provider, and returns it. */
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
            list = column(makeList(), /*provider=*/null);
            handle = list.getHandle();
            root = new ComponentContainer();
            root.setSize(SIZE, SIZE);
            root.addComponent(list);
            engine = new QOREngineAdapter();
            window = engine.nativeCreate();
            engine.nativeCreateOutputMultiplatformBuffer(
                    window, TestOutput.pixelFunction(), SIZE, SIZE, SIZE, SIZE);
            engine.nativeSetContentLayout(window, root);
            engine.nativeLoad(window, /*surface=*/null, SIZE, SIZE);
        });
        settle();
    }

    @After
    public void closeTheWindow() throws Exception {
        onUiThread(() -> engine.nativeDestroy(window));
    }

    /** Sends a touch with one of the actions above, at a point of the window. */
    void touch(int action, float x, float y) throws Exception {
        int[] info = {0, action, 0};  // the finger that has changed, the action and the phase
        float[] pointers = {x, y, 0};  // the position and the id of the only finger
        onUiThread(() -> engine.nativeDispatchTouchEvent(window, /*event=*/0, info, pointers));
    }

    /** Runs the next frame. Returns false if the engine has not asked for one. */
    static boolean frame() throws Exception {
        now += 16_000_000;
        TestEngine.setClock(now);
        return TestEngine.tick();
    }

    /** Runs frames until the engine asks for no more. */
    static void settle() throws Exception {
        for (int frames = 0; frame(); ++frames) {
            assertTrue("frames end", frames < 2_000);
        }
    }

    /** Runs the task and all frames that follow. */
    static void settleAfter(TestEngine.Task task) throws Exception {
        onUiThread(task);
        settle();
    }

    /** Like settleAfter. Returns the numbers that the list shows then, as `shown` does. */
    String shownAfter(TestEngine.Task task) throws Exception {
        settleAfter(task);
        String[] shown = {null};
        onUiThread(() -> shown[0] = shown(list));
        return shown[0];
    }

    /** Returns the numbers of the rows in the list from the top down, such as "0 1 2 3". */
    static String shown(ListComponent list) {
        return IntStream.range(0, list.getChildCount())
                .mapToObj(index -> (Row) list.getComponentAt(index))
                .sorted(Comparator.comparingInt(RowsFixture::top))
                .map(row -> Integer.toString(row.number))
                .collect(Collectors.joining(" "));
    }

    /** Returns the top of an item, in pixels from the top of the list. */
    static int top(Component item) {
        return item.getTop();
    }

    /** Returns the number that the row of this owner shows. */
    static int number(ComponentOwner owner) {
        return ((Row) owner.getComponent()).number;
    }

    /** Returns the row at this position of the provider. It has to be in view. */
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
