import java.lang.management.ManagementFactory;
import java.lang.management.ThreadMXBean;
import java.lang.ref.Reference;
import java.util.Arrays;
import kivo.qor.components.Component;
import kivo.qor.components.ListComponent;
import kivo.qor.components.listcomponent.ComponentOwner;
import kivo.qor.components.listcomponent.ListLinearLayoutManager;
import kivo.qor.components.listcomponent.Provider;

/**
 * Measures what the rows of a Java provider cost: the time to bind a row, the time of a frame during a fling, and the
 * number of owners that a list creates.
 */
final class ListBench {
    private static final int WIDTH = 100;
    private static final int ROW_HEIGHT = 20;
    private static final int VISIBLE_ROWS = 20;
    private static final int HEIGHT = VISIBLE_ROWS * ROW_HEIGHT;
    private static final int BINDS = 500;
    private static final int FLING_FRAMES = 20;
    /** Frames before each fling. A fling soon after another is faster, and would reach the end of the short list. */
    private static final int RESTING_FRAMES = 100;
    private static final ThreadMXBean THREADS = ManagementFactory.getThreadMXBean();

    private static final class Rows extends Provider<ComponentOwner> {
        final int count;
        int createdOwners;
        int lastBound;  // position of the row that was bound last

        Rows(int count) {
            this.count = count;
        }

        @Override
        public int getItemNumber() {
            return count;
        }

        @Override
        protected ComponentOwner onCreateComponentOwner(ListComponent list, int viewType) {
            ++createdOwners;
            Component row = new Component();
            row.setLayoutConfig(new ListComponent.ListLayoutConfig(Component.MATCH_PARENT, ROW_HEIGHT));
            return new ComponentOwner(row);
        }

        @Override
        protected void onBindComponentOwner(ComponentOwner owner, int position) {
            lastBound = position;
        }
    }

    private final BenchWindow window = new BenchWindow();
    private ListComponent list;

    private ListBench() {}

    static void measure() {
        ListBench bench = new ListBench();
        bench.window.onUiThread(bench::openWindow);
        bench.window.onUiThread(ListBench::measureBind);
        bench.measureFling();
        bench.countOwners();
        bench.window.onUiThread(bench.window::close);
    }

    private void openWindow() {
        list = new ListComponent();
        list.setListLayoutManager(new ListLinearLayoutManager());
        window.open(list, WIDTH, HEIGHT);
    }

    private static void measureBind() {
        Rows rows = new Rows(BINDS);
        ComponentOwner owner = new ComponentOwner(new Component());
        long engineTime = Long.MAX_VALUE;
        long plainJniTime = Long.MAX_VALUE;
        for (int round = 0; round < 1_000; ++round) {
            engineTime = Math.min(
                    engineTime, time(() -> bind(rows.getHandle(), owner.getHandle(), BINDS)));
            plainJniTime = Math.min(
                    plainJniTime, time(() -> bindWithPlainJni(rows.getHandle(), owner.getHandle(), BINDS)));
        }
        Reference.reachabilityFence(rows);
        Reference.reachabilityFence(owner);
        System.out.printf("%nA bind / the host calls in it: %.2f (at most 1.5)%n", 1.0 * engineTime / plainJniTime);
    }

    /** Measures a long and a short list in turn, since the machine's speed changes, and prints the median ratio. */
    private void measureFling() {
        double[] ratios = new double[60];
        Arrays.setAll(ratios, round -> 1.0 * timeFling(100_000) / timeFling(1_000));
        Arrays.sort(ratios);
        System.out.printf("A frame of a fling in 100,000 rows / in 1,000: %.2f (at most 1.2)%n",
                ratios[ratios.length / 2]);
    }

    private long timeFling(int count) {
        Rows rows = new Rows(count);
        window.onUiThread(() -> {
            list.setProvider(rows);
            list.scrollToPosition(count / 2);
        });
        for (int i = 0; i < RESTING_FRAMES; ++i) {
            measureFrame();
        }
        window.onUiThread(() -> list.fling(0, 4_000));
        long nanoseconds = 0;
        for (int i = 0; i < FLING_FRAMES; ++i) {
            nanoseconds += measureFrame();
        }
        // The times are comparable only if the fling has moved the list, and has not ended early at its last row.
        if (rows.lastBound < count / 2 + 2 * VISIBLE_ROWS || rows.lastBound == count - 1) {
            throw new IllegalStateException("the fling has come to row " + rows.lastBound);
        }
        return nanoseconds;
    }

    private void countOwners() {
        Rows rows = new Rows(10_000);
        window.onUiThread(() -> {
            list.setProvider(rows);
            list.scrollToPosition(0);
        });
        for (int i = 0; i < rows.count; ++i) {
            measureFrame();
            window.onUiThread(() -> list.scrollBy(0, ROW_HEIGHT));
        }
        System.out.printf("Owners for %,d rows: %d (at most 30)%n", rows.lastBound + 1, rows.createdOwners);
    }

    /**
     * Draws a frame, and returns the processor time that it has taken on the UI thread. That leaves out the wait for
     * the render thread, which depends on the machine.
     */
    private long measureFrame() {
        long[] nanoseconds = {0};
        window.onUiThread(() -> {
            long start = THREADS.getCurrentThreadCpuTime();
            window.tick();
            nanoseconds[0] = THREADS.getCurrentThreadCpuTime() - start;
        });
        return nanoseconds[0];
    }

    private static long time(Runnable work) {
        long start = System.nanoTime();
        work.run();
        return System.nanoTime() - start;
    }

    /** Has the engine bind the owner `times` times. */
    private static native void bind(long provider, long owner, int times);

    /** Makes the same calls to the host as `bind`, but directly with JNI. */
    private static native void bindWithPlainJni(long provider, long owner, int times);
}
