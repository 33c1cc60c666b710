import java.lang.ref.Reference;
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

    /** The two take turns, and the fastest turn of each counts. */
    private void measureFling() {
        long few = Long.MAX_VALUE;
        long many = Long.MAX_VALUE;
        for (int round = 0; round < 60; ++round) {
            few = Math.min(few, fling(1_000));
            many = Math.min(many, fling(100_000));
        }
        System.out.printf("A frame of a fling in 100,000 rows / in 1,000: %.2f (at most 1.2)%n",
                1.0 * many / few);
    }

    private long fling(int count) {
        Rows rows = new Rows(count);
        window.onUiThread(() -> {
            list.setProvider(rows);
            list.scrollToPosition(count / 2);
        });
        frame();
        window.onUiThread(() -> list.fling(0, 4_000));
        long nanoseconds = 0;
        for (int i = 0; i < FLING_FRAMES; ++i) {
            nanoseconds += frame();
        }
        if (rows.last < count / 2 + 40) {
            throw new IllegalStateException("the fling has only come to row " + rows.last);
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
            frame();
            window.onUiThread(() -> list.scrollBy(0, ROW));
        }
        System.out.printf("Owners for %,d rows: %d (at most 30)%n", rows.last + 1, rows.made);
    }

    /** The time that it takes of the UI thread. */
    private long frame() {
        long[] nanoseconds = {0};
        window.onUiThread(() -> nanoseconds[0] = time(window::tick));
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
