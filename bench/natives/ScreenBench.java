import java.awt.image.BufferedImage;
import java.awt.image.DataBufferInt;
import java.io.File;
import java.io.IOException;
import java.util.ArrayList;
import java.util.List;
import java.util.function.ToDoubleFunction;
import java.util.stream.IntStream;
import javax.imageio.ImageIO;
import kivo.qor.components.ListComponent;
import kivo.qor.components.listcomponent.ListLinearLayoutManager;
import kivo.qor.utils.NativeLibraries;

/**
 * What frames of a settings screen cost: the processor time of all threads from the change to the
 * pixel function, against Skia alone. The two take turns frame by frame, and it fails unless they
 * give the same pixels. With a folder as its argument it leaves the last picture of each there.
 */
public final class ScreenBench {
    private static final int WIDTH = 1080;
    private static final int HEIGHT = 2340;
    private static final int STEP = 40;
    private static final int[] BACKGROUNDS = {0xFFEDEBF7, 0xFFDFDBF9};

    private static final int WARM_UP_ROUNDS = 100;
    private static final int ROUNDS = 300;
    /** The first of them compares the pixels. That empties the caches, so it does not count. */
    private static final int ROUNDS_PER_TASK = 25;

    /** In nanoseconds. */
    private record Cost(long engine, long skia) {
        Cost plus(Cost other) {
            return new Cost(engine + other.engine, skia + other.skia);
        }
    }

    private final BenchWindow window = new BenchWindow();
    private final BufferedImage enginePicture = newPicture();
    private final BufferedImage skiaPicture = newPicture();
    private final List<Cost> wholeScreens = new ArrayList<>();
    private final List<Cost> steps = new ArrayList<>();
    private final List<Cost> switches = new ArrayList<>();
    private Settings settings;
    private ListComponent list;
    private int background;
    private int scrolled;
    private boolean comparing;
    private int maxDifferentPixels;

    private ScreenBench() {}

    public static void main(String[] arguments) throws IOException {
        NativeLibraries.load();
        System.load(System.getProperty("qor.kit"));
        ScreenBench bench = new ScreenBench();
        bench.measure();
        if (arguments.length > 0) {
            ImageIO.write(bench.enginePicture, "png", new File(arguments[0], "engine.png"));
            ImageIO.write(bench.skiaPicture, "png", new File(arguments[0], "skia.png"));
        }
        System.exit(bench.report() ? 0 : 1);
    }

    private void measure() {
        window.onUiThread(this::open);
        for (int round = -WARM_UP_ROUNDS; round < ROUNDS; round += ROUNDS_PER_TASK) {
            int first = round;
            window.onUiThread(
                    () -> IntStream.range(first, first + ROUNDS_PER_TASK).forEach(this::playRound));
        }
        window.onUiThread(window::close);
    }

    private void open() {
        SkiaAlone.open(WIDTH, HEIGHT);
        settings = new Settings();
        list = new ListComponent();
        list.setListLayoutManager(new ListLinearLayoutManager());
        list.setProvider(settings);
        window.open(list, WIDTH, HEIGHT);
        window.tick();
        BenchWindow.awaitPixels();
    }

    private void playRound(int round) {
        comparing = round % ROUNDS_PER_TASK == 0;

        background = BACKGROUNDS[round & 1];
        Cost whole = measureFrame(() -> window.setBackgroundColor(background), 0, HEIGHT);

        // As many steps as bring one new row.
        int count = Settings.ROW_HEIGHT / STEP;
        Cost sum = new Cost(0, 0);
        for (int i = 0; i < count; ++i) {
            scrolled += STEP;
            sum = sum.plus(measureFrame(() -> list.scrollBy(0, STEP), 0, HEIGHT));
        }

        int position = (scrolled + HEIGHT / 2) / Settings.ROW_HEIGHT;
        Settings.Row row = rowAt(position);
        int top = topOf(position);
        Cost turn = measureFrame(() -> settings.flipSwitch(row, position), top, top + Settings.ROW_HEIGHT);

        if (round >= 0 && !comparing) {
            wholeScreens.add(whole);
            steps.add(new Cost(sum.engine / count, sum.skia / count));
            switches.add(turn);
        }
    }

    /** The engine shows the change; then Skia draws the screen from `top` to `bottom`. */
    private Cost measureFrame(Runnable change, int top, int bottom) {
        long start = BenchWindow.processorTime();
        change.run();
        window.tick();
        long arrival = BenchWindow.awaitPixels();
        if (arrival == 0) {
            throw new IllegalStateException("a change has brought no pixels");
        }
        long engine = arrival - start;

        SkiaAlone.begin(top, bottom, background);
        int first = (scrolled + top) / Settings.ROW_HEIGHT;
        Settings.Row sample = rowAt(first + 1);
        for (int position = first; topOf(position) < bottom; ++position) {
            settings.addRowToSkia(position, topOf(position), WIDTH, sample);
        }
        start = BenchWindow.processorTime();
        SkiaAlone.draw();
        long skia = BenchWindow.processorTime() - start;

        if (comparing) {
            comparePixels();
        }
        return new Cost(engine, skia);
    }

    private int topOf(int position) {
        return position * Settings.ROW_HEIGHT - scrolled;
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

    /** False when the pixels have differed. */
    private boolean report() {
        if (maxDifferentPixels > 0) {
            System.out.printf("The two have drawn up to %d pixels differently%n", maxDifferentPixels);
            return false;
        }
        System.out.println("The two have drawn the same pixels");
        report("The whole screen again / Skia", wholeScreens, 1.15);
        report("A step of 40 pixels / Skia's whole screen", steps, 1.3);
        report("One switch turned / Skia's row", switches, 2);
        return true;
    }

    /** The ratio is taken round by round, since the machine's speed changes. */
    private static void report(String name, List<Cost> costs, double goal) {
        System.out.printf("%-42s %5.0f / %5.0f us: %.2f (at most %.2f)%n", name,
                median(costs, Cost::engine) / 1_000, median(costs, Cost::skia) / 1_000,
                median(costs, cost -> 1.0 * cost.engine / cost.skia), goal);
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
