package kivo.qor.preview;

import java.util.ArrayList;
import java.util.List;
import java.util.Map;
import kivo.qor.desktop.Screen;

/**
 * Measures the frames of the preview's pages: the processor time of all threads, from the vsync until the host has the
 * pixels. Prints it as a multiple of the time for copying the screen's pixels, so that machines can be compared.
 *
 * <p>The arguments are names of pages. Without arguments, it measures all pages.
 */
final class PagesBench extends HandScript {
    private static final int COPIES = 41;
    private static final int REPAINTS = 25;
    private static final int SETTLE_MS = 400;

    // Goals for the median frame of a page, as multiples of the time for copying the screen's pixels.
    private static final Map<String, Integer> MAX_IN_SCRIPT =
            Map.of("lists", 12, "widgets", 12, "layouts", 12);
    private static final Map<String, Integer> MAX_FOR_REPAINT =
            Map.of("styles", 12, "canvas", 40, "example", 8);

    private final int[] source = new int[Screen.WIDTH * Screen.HEIGHT];
    private final int[] copy = new int[source.length];
    /** Processor times in nanoseconds. Each frame that changes pixels adds its own: see `frame`. */
    private final List<Long> costs = new ArrayList<>();

    private PagesBench() {
        super(/*scale=*/1);
    }

    public static void main(String[] arguments) {
        PagesBench bench = new PagesBench();
        System.load(System.getProperty("qor.kit"));  // has the native `processorTime`
        List<String> table = new ArrayList<>();  // printed at the end, since the engine logs in between
        table.add(row("", "a frame of its script", "the whole page again"));
        for (String name : arguments.length > 0 ? List.of(arguments) : Pages.names()) {
            table.add(bench.measure(name));
        }
        table.forEach(System.out::println);
        System.exit(0);
    }

    private static String row(String page, String script, String repaint) {
        return String.format("%-16s%-24s%s", page, script, repaint);
    }

    private String measure(String name) {
        show(name).play(this);  // lets the virtual machine compile the code
        Page page = show(name);
        tick(SETTLE_MS);
        double copyCost = measureCopy();

        costs.clear();
        for (int i = 0; i < REPAINTS; ++i) {
            ask(() -> {
                screen.invalidate();
                return frame(FRAME_MS);
            });
        }
        String repaint = describe(median(costs) / copyCost, MAX_FOR_REPAINT.get(name));

        costs.clear();
        page.play(this);
        // The script of the canvas page changes nothing.
        String script = costs.isEmpty() ? "-" : describe(median(costs) / copyCost, MAX_IN_SCRIPT.get(name));
        return row(name, script, repaint);
    }

    /** Returns the processor time for copying the screen's pixels, in nanoseconds. */
    private double measureCopy() {
        List<Long> times = new ArrayList<>();
        for (int i = 0; i < COPIES; ++i) {
            long start = processorTime();
            System.arraycopy(source, 0, copy, 0, source.length);
            times.add(processorTime() - start);
        }
        return median(times);
    }

    private static double median(List<Long> times) {
        return times.stream().sorted().skip(times.size() / 2).findFirst().orElseThrow();
    }

    /** `copies` is a cost as a multiple of that for copying the pixels. `goal` may be null. */
    private static String describe(double copies, Integer goal) {
        return String.format(goal != null ? "%5.1f (at most %d)" : "%5.1f", copies, goal);
    }

    @Override
    public boolean frame(int milliseconds) {
        long start = processorTime();
        boolean wasRequested = super.frame(milliseconds);
        screen.finishDrawing();
        long cost = processorTime() - start;
        if (screen.hasNewFrame()) {
            costs.add(cost);
        }
        return wasRequested;
    }

    /** Returns the processor time of all threads so far, in nanoseconds. */
    private static native long processorTime();
}
