import java.awt.image.BufferedImage;
import java.awt.image.DataBufferInt;
import java.io.File;
import java.io.IOException;
import java.util.ArrayList;
import java.util.List;
import java.util.function.ToDoubleFunction;
import java.util.stream.IntStream;
import javax.imageio.ImageIO;
import kivo.qor.bench.Goal;
import kivo.qor.bench.NewProcess;
import kivo.qor.components.ListComponent;
import kivo.qor.components.listcomponent.ListLinearLayoutManager;
import kivo.qor.utils.NativeLibraries;

/**
 * Compares the engine's frames of a settings screen with {@link SkiaAlone}, which draws the same pictures with Skia
 * only. The engine's time for a frame is the processor time of all threads, from the change of a component until the
 * pixels arrive.
 *
 * <p>Each round draws the whole screen with another background, scrolls by one row in several steps, and turns one
 * switch. Both draw each of these frames, one after the other. If the argument is a folder, the program writes the last
 * picture of each there.
 *
 * <p>Also measures the {@link FirstFrame} of new processes. The program fails if the pixels of the two differ, or if a
 * goal is missed.
 */
public final class ScreenBench {
    static final int WIDTH = 1080;
    static final int HEIGHT = 2340;

    private static final Goal FIRST_FRAME = new Goal("From the loaded libraries to the first frame, ms", 75);
    // The engine's time for a frame / that of Skia alone.
    private static final Goal WHOLE_SCREEN = new Goal("The whole screen again / Skia's whole screen", 1.15);
    private static final Goal SCROLL = new Goal("A scroll by 40 pixels / Skia's whole screen", 1.3);
    private static final Goal SWITCH = new Goal("One switch turned / Skia's row", 2);

    private static final int SCROLL_STEP = 40;
    private static final int[] BACKGROUNDS = {0xFFEDEBF7, 0xFFDFDBF9};

    private static final int FIRST_FRAME_PROCESSES = 11;
    private static final int WARM_UP_ROUNDS = 100;
    private static final int ROUNDS = 300;
    /**
     * Rounds that run in one task of the UI thread. The first of them compares the pixels. That empties the caches of
     * the processor, so the times of this round are dropped.
     */
    private static final int ROUNDS_PER_TASK = 25;

    /** Processor times for the same frames, in nanoseconds. */
    private record Cost(long engine, long skia) {
        Cost plus(Cost other) {
            return new Cost(engine + other.engine, skia + other.skia);
        }
    }

    private final BenchWindow window = new BenchWindow();
    private final BufferedImage enginePicture = newPicture();
    private final BufferedImage skiaPicture = newPicture();
    private final List<Cost> wholeScreens = new ArrayList<>();
    private final List<Cost> scrollSteps = new ArrayList<>();
    private final List<Cost> switchTurns = new ArrayList<>();
    private Settings settings;
    private ListComponent list;
    // What the screen shows now.
    private int backgroundColor;
    private int scrollOffset;
    /** Set during a round that compares the pixels of its frames, see ROUNDS_PER_TASK. */
    private boolean comparesPixels;
    private int maxDifferentPixels;

    private ScreenBench() {}

    public static void main(String[] arguments) throws IOException {
        NativeLibraries.load();
        System.load(System.getProperty("qor.kit"));  // has the natives of BenchWindow and SkiaAlone
        Goal.measure(List.of(FIRST_FRAME), ScreenBench::measureFirstFrame);
        ScreenBench bench = new ScreenBench();
        Goal.measure(List.of(WHOLE_SCREEN, SCROLL, SWITCH), bench::measure);
        if (arguments.length > 0) {
            ImageIO.write(bench.enginePicture, "png", new File(arguments[0], "engine.png"));
            ImageIO.write(bench.skiaPicture, "png", new File(arguments[0], "skia.png"));
        }
        System.exit(bench.report() ? 0 : 1);
    }

    /** Adds the shortest time of several processes: each has only one first frame. */
    private static void measureFirstFrame() {
        FIRST_FRAME.add(IntStream.range(0, FIRST_FRAME_PROCESSES)
                .mapToDouble(i -> NewProcess.measure(FirstFrame.class)).min().orElseThrow());
    }

    private void measure() {
        wholeScreens.clear();
        scrollSteps.clear();
        switchTurns.clear();
        window.onUiThread(this::open);
        for (int round = -WARM_UP_ROUNDS; round < ROUNDS; round += ROUNDS_PER_TASK) {
            int first = round;
            window.onUiThread(
                    () -> IntStream.range(first, first + ROUNDS_PER_TASK).forEach(this::playRound));
        }
        window.onUiThread(window::close);
        WHOLE_SCREEN.add(ratio(wholeScreens));
        SCROLL.add(ratio(scrollSteps));
        SWITCH.add(ratio(switchTurns));
    }

    private void open() {
        SkiaAlone.open(WIDTH, HEIGHT);
        scrollOffset = 0;
        settings = new Settings();
        list = new ListComponent();
        list.setListLayoutManager(new ListLinearLayoutManager());
        list.setProvider(settings);
        window.open(list, WIDTH, HEIGHT);
        window.tick();
        BenchWindow.awaitPixels();
    }

    /** Rounds below 0 are for the warm-up: their times are dropped. */
    private void playRound(int round) {
        comparesPixels = round % ROUNDS_PER_TASK == 0;

        backgroundColor = BACKGROUNDS[round & 1];
        Cost screenCost = measureFrame(() -> window.setBackgroundColor(backgroundColor), 0, HEIGHT);

        // Scrolls by one row.
        int count = Settings.ROW_HEIGHT / SCROLL_STEP;
        Cost scrollCost = new Cost(0, 0);
        for (int i = 0; i < count; ++i) {
            scrollOffset += SCROLL_STEP;
            scrollCost = scrollCost.plus(measureFrame(() -> list.scrollBy(0, SCROLL_STEP), 0, HEIGHT));
        }

        // Turns the switch of the row in the middle of the screen.
        int position = (scrollOffset + HEIGHT / 2) / Settings.ROW_HEIGHT;
        Settings.Row row = rowAt(position);
        int top = topOf(position);
        Cost switchCost = measureFrame(() -> settings.flipSwitch(row, position), top, top + Settings.ROW_HEIGHT);

        if (round >= 0 && !comparesPixels) {
            wholeScreens.add(screenCost);
            scrollSteps.add(new Cost(scrollCost.engine / count, scrollCost.skia / count));
            switchTurns.add(switchCost);
        }
    }

    /** Measures how the engine shows the change, and how Skia draws the rows of pixels from `top` to `bottom`. */
    private Cost measureFrame(Runnable change, int top, int bottom) {
        long engine = measureEngine(change);
        long skia = measureSkia(top, bottom);
        if (comparesPixels) {
            comparePixels();
        }
        return new Cost(engine, skia);
    }

    private long measureEngine(Runnable change) {
        long start = BenchWindow.processorTime();
        change.run();
        window.tick();
        long arrival = BenchWindow.awaitPixels();
        if (arrival == 0) {
            throw new IllegalStateException("a change has brought no pixels");
        }
        return arrival - start;
    }

    private long measureSkia(int top, int bottom) {
        SkiaAlone.begin(top, bottom, backgroundColor);
        int first = (scrollOffset + top) / Settings.ROW_HEIGHT;
        // Skia takes the heights of the texts from a row of the engine. They are the same in all rows, and this row is
        // always in view.
        Settings.Row rowInView = rowAt(first + 1);
        for (int position = first; topOf(position) < bottom; ++position) {
            settings.addRowToSkia(position, topOf(position), WIDTH, rowInView);
        }
        long start = BenchWindow.processorTime();
        SkiaAlone.draw();
        return BenchWindow.processorTime() - start;
    }

    private int topOf(int position) {
        return position * Settings.ROW_HEIGHT - scrollOffset;
    }

    private Settings.Row rowAt(int position) {
        return (Settings.Row) list.findComponentOwnerForProviderPosition(position);
    }

    private void comparePixels() {
        int[] engine = pixelsOf(enginePicture);
        int[] skia = pixelsOf(skiaPicture);
        BenchWindow.readPixels(engine);
        SkiaAlone.readPixels(skia);
        int different = 0;
        for (int i = 0; i < engine.length; ++i) {
            different += engine[i] != skia[i] ? 1 : 0;
        }
        maxDifferentPixels = Math.max(maxDifferentPixels, different);
    }

    /** Prints the results. Returns false if the pixels of a compared frame were different, or a goal is missed. */
    private boolean report() {
        if (maxDifferentPixels > 0) {
            System.out.printf("The two have drawn up to %d pixels differently%n", maxDifferentPixels);
            return false;
        }
        System.out.printf("Skia has drawn the same pixels, the whole screen in %.0f us and a row in %.0f us.%n",
                median(wholeScreens, Cost::skia) / 1_000, median(switchTurns, Cost::skia) / 1_000);
        return Goal.report(List.of(WHOLE_SCREEN, SCROLL, SWITCH, FIRST_FRAME));
    }

    /** Returns the median of the ratios of all rounds. The machine's speed changes, but hardly within a round. */
    private static double ratio(List<Cost> costs) {
        return median(costs, cost -> 1.0 * cost.engine / cost.skia);
    }

    private static double median(List<Cost> costs, ToDoubleFunction<Cost> value) {
        return costs.stream().mapToDouble(value).sorted().toArray()[costs.size() / 2];
    }

    private static BufferedImage newPicture() {
        return new BufferedImage(WIDTH, HEIGHT, BufferedImage.TYPE_INT_ARGB_PRE);
    }

    private static int[] pixelsOf(BufferedImage picture) {
        return ((DataBufferInt) picture.getRaster().getDataBuffer()).getData();
    }
}
