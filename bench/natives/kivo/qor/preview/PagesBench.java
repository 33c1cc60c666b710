package kivo.qor.preview;

import java.util.ArrayList;
import java.util.Collection;
import java.util.List;
import java.util.Map;
import kivo.qor.bench.Goal;
import kivo.qor.desktop.Screen;

/**
 * Measures the frames of the preview's pages: the processor time of all threads, from the vsync until the host has the
 * pixels. The median is a multiple of the time for copying the screen's pixels, so that machines can be compared.
 *
 * <p>The arguments are names of pages. Without arguments, it measures all pages. It fails if a goal is missed.
 */
final class PagesBench extends HandScript {
    private static final int COPIES = 41;
    /** A median of fewer frames would be chance. */
    private static final int MIN_FRAMES = 25;
    private static final int SETTLE_MS = 400;

    // Goals for the median frame of a page, as multiples of the time for copying the screen's pixels.
    private static final Map<String, Double> MAX_IN_SCRIPT =
            Map.of("lists", 12., "widgets", 12., "layouts", 12., "styles", 12.);
    private static final Map<String, Double> MAX_FOR_REPAINT =
            Map.of("styles", 12., "widgets", 20., "canvas", 40., "example", 8.);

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
        Collection<String> names = arguments.length > 0 ? List.of(arguments) : Pages.names();
        List<Goal> goals = new ArrayList<>();
        for (String name : names) {
            Goal script = new Goal(name + ", a frame of its script", MAX_IN_SCRIPT.getOrDefault(name, Goal.NONE));
            Goal repaint = new Goal(name + ", the whole page again", MAX_FOR_REPAINT.getOrDefault(name, Goal.NONE));
            Goal.measure(List.of(script, repaint), () -> bench.measure(name, script, repaint));
            goals.addAll(List.of(script, repaint));
        }
        System.out.printf(
                "The unit is the time for copying the screen's pixels, %.2f ms.%n", bench.measureCopy() / 1e6);
        System.exit(Goal.report(goals) ? 0 : 1);
    }

    private void measure(String name, Goal script, Goal repaint) {
        show(name).play(this);  // lets the virtual machine compile the code
        showAtRest(name);
        double copyCost = measureCopy();

        costs.clear();
        for (int i = 0; i < MIN_FRAMES; ++i) {
            ask(() -> {
                screen.invalidate();
                return frame(FRAME_MS);
            });
        }
        repaint.add(median(costs) / copyCost);

        List<Long> inScript = new ArrayList<>();
        do {  // some scripts have only one frame or two
            Page page = showAtRest(name);
            costs.clear();
            page.play(this);
            inScript.addAll(costs);
        } while (!costs.isEmpty() && inScript.size() < MIN_FRAMES);
        if (!inScript.isEmpty()) {  // the script of the canvas page changes nothing
            script.add(median(inScript) / copyCost);
        }
    }

    private Page showAtRest(String name) {
        Page page = show(name);
        tick(SETTLE_MS);
        return page;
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
