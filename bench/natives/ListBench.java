import java.lang.management.ManagementFactory;
import java.lang.management.ThreadMXBean;
import java.lang.ref.Reference;
import java.util.Arrays;
import kivo.qor.components.Component;
import kivo.qor.components.ListComponent;
import kivo.qor.components.listcomponent.ComponentOwner;
import kivo.qor.components.listcomponent.ListLinearLayoutManager;
import kivo.qor.components.listcomponent.Provider;

/** What the rows of a Java provider cost, in a window whose frames are driven by hand. */
final class ListBench {
    private static final int WIDTH = 100;
    private static final int ROW = 20;
    private static final int HEIGHT = 20 * ROW;
    private static final int BINDS = 500;
    private static final int FLING_FRAMES = 20;
    /** A fling that soon follows another gains speed, and would reach the end of the short list. */
    private static final int RESTING_FRAMES = 100;
    private static final ThreadMXBean THREADS = ManagementFactory.getThreadMXBean();

    private static final class Rows extends Provider<ComponentOwner> {
        final int count;
        int made;
        int last;

        Rows(int count) {
            this.count = count;
        }

        @Override
        public int getItemNumber() {
            return count;
        }

        @Override
        protected ComponentOwner onCreateComponentOwner(ListComponent list, int viewType) {
            ++made;
            Component row = new Component();
            row.setLayoutConfig(new ListComponent.ListLayoutConfig(Component.MATCH_PARENT, ROW));
            return new ComponentOwner(row);
        }

        @Override
        protected void onBindComponentOwner(ComponentOwner owner, int position) {
            last = position;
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
        long proxy = Long.MAX_VALUE;
        long bare = Long.MAX_VALUE;
        for (int round = 0; round < 1_000; ++round) {
            proxy = Math.min(proxy, time(() -> bind(rows.getHandle(), owner.getHandle(), BINDS)));
            bare = Math.min(bare, time(() -> bindBare(rows.getHandle(), owner.getHandle(), BINDS)));
        }
        Reference.reachabilityFence(rows);
        Reference.reachabilityFence(owner);
        System.out.printf("%nA bind / the host calls in it: %.2f (at most 1.5)%n", 1.0 * proxy / bare);
    }

    /** The two take turns, and the median of the rounds counts. */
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
        if (rows.last < count / 2 + 40 || rows.last == count - 1) {
            throw new IllegalStateException("the fling has come to row " + rows.last);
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
            window.onUiThread(() -> list.scrollBy(0, ROW));
        }
        System.out.printf("Owners for %,d rows: %d (at most 30)%n", rows.last + 1, rows.made);
    }

    /** The processor time of the UI thread: its wait for the render thread is up to the machine. */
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

    private static native void bind(long provider, long owner, int times);

    private static native void bindBare(long provider, long owner, int times);
}
