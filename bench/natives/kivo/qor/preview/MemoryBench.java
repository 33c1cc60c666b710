package kivo.qor.preview;

import static kivo.qor.components.Component.MATCH_PARENT;
import static kivo.qor.preview.Kit.*;

import java.io.IOException;
import java.io.UncheckedIOException;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.List;
import java.util.function.Supplier;
import kivo.qor.bench.Goal;
import kivo.qor.bench.NewProcess;
import kivo.qor.components.BaseItemProvider;
import kivo.qor.components.Component;
import kivo.qor.components.ComponentContainer;
import kivo.qor.components.DirectionalLayout;
import kivo.qor.components.DirectionalLayout.LayoutConfig;
import kivo.qor.components.ListContainer;
import kivo.qor.components.PageSlider;
import kivo.qor.components.PageSliderProvider;
import kivo.qor.components.Text;
import kivo.qor.components.element.VectorElement;
import kivo.qor.desktop.Screen;

/**
 * Measures how much memory the process takes while a page shows ever new pictures: by how much the resident memory has
 * grown at most, read after each frame. Also measures how much of the heaps a text takes. Fails if a goal is missed.
 *
 * <p>Each measurement has a process of its own, because a process keeps much of the memory that it has had before.
 */
final class MemoryBench extends HandScript {
    private static final Goal WALL = new Goal("80 flings over a wall of vectors, MB", 400);
    private static final Goal PAGER = new Goal("400 pages with a vector as large as the screen, MB", 400);
    private static final Goal TEXT = new Goal("A text on the screen, KB", 10);

    private static final Path MEMORY_FILE = Path.of("/proc/self/statm");
    private static final int RESIDENT_FIELD = 1;  // index of the resident pages in that file
    private static final long PAGE_BYTES = 4096;

    private long peakBytes;

    private MemoryBench() {
        super(/*scale=*/1);
    }

    public static void main(String[] arguments) {
        if (arguments.length == 0) {
            measureInNewProcess(WALL, "wall");
            measureInNewProcess(PAGER, "pager");
            measureInNewProcess(TEXT, "text");
            System.exit(Goal.report(List.of(WALL, PAGER, TEXT)) ? 0 : 1);
        }
        MemoryBench bench = new MemoryBench();
        NewProcess.finish(switch (arguments[0]) {
            case "wall" -> bench.measurePeak(Wall::new);
            case "pager" -> bench.measurePeak(Pager::new);
            case "text" -> bench.measureText();
            default -> throw new IllegalArgumentException(arguments[0]);
        });
    }

    private static void measureInNewProcess(Goal goal, String name) {
        Goal.measure(List.of(goal), () -> goal.add(NewProcess.measure(MemoryBench.class, name)));
    }

    /** Returns by how much the resident memory grows at most during the script of the page, in MB. */
    private double measurePeak(Supplier<Page> pageFactory) {
        System.gc();
        long before = readResidentBytes();
        peakBytes = before;
        pages.show(pageFactory).play(this);
        return (peakBytes - before) / 1e6;
    }

    /** Returns how much a text takes of the native heap and of the virtual machine's, in KB. */
    private double measureText() {
        System.load(System.getProperty("qor.kit"));  // has the native `nativeBytesInUse`
        Column column = new Column();
        pages.show(() -> column).play(this);  // the first texts also load fonts and classes
        long before = countBytesInUse();
        column.play(this);
        return (countBytesInUse() - before) / 1e3 / Column.TEXTS;
    }

    private static long countBytesInUse() {
        System.gc();
        Runtime machine = Runtime.getRuntime();
        return nativeBytesInUse() + machine.totalMemory() - machine.freeMemory();
    }

    /** Returns how many bytes of the native heap are in use. */
    private static native long nativeBytesInUse();

    private static long readResidentBytes() {
        try {
            return Long.parseLong(Files.readString(MEMORY_FILE).split(" ")[RESIDENT_FIELD]) * PAGE_BYTES;
        } catch (IOException failure) {
            throw new UncheckedIOException(failure);
        }
    }

    @Override
    public boolean frame(int milliseconds) {
        boolean wasRequested = super.frame(milliseconds);
        peakBytes = Math.max(peakBytes, readResidentBytes());
        return wasRequested;
    }

    /** A column of texts, most of them below the screen. Its script adds as many texts again. */
    private static final class Column implements Page {
        private static final int TEXTS = 10_000;

        private static int lastNumber;  // a text of its own for each: the engine caches words

        private final DirectionalLayout column = new DirectionalLayout(DirectionalLayout.VERTICAL);

        @Override
        public ComponentContainer build() {
            return column;
        }

        @Override
        public void play(Script script) {
            script.runOnUiThread(() -> {
                for (int i = 0; i < TEXTS; ++i) {
                    Text text = new Text();
                    text.setText("Text number " + ++lastNumber);
                    column.addComponent(text);
                }
            });
            script.rest();
        }
    }

    /** A page slider whose pages each show one large picture. The script shows them all. */
    private static final class Pager implements Page {
        private static final int PAGES = 400;
        private static final int SWITCH_MS = 80;

        private final PageSlider slider = new PageSlider();

        @Override
        public ComponentContainer build() {
            slider.setProvider(new PageSliderProvider() {
                @Override
                public int getCount() {
                    return PAGES;
                }

                @Override
                public Component createPage(int position) {
                    VectorElement picture = new VectorElement(24, 24, Screen.WIDTH, Screen.HEIGHT);
                    picture.addPath(STAR, VIOLET, INK, /*strokeWidth=*/1);
                    return showing(picture);
                }
            });
            return slider;
        }

        @Override
        public void play(Script script) {
            for (int i = 1; i < PAGES; ++i) {
                int position = i;
                script.runOnUiThread(() -> slider.setCurrentPage(position, /*smooth=*/true));
                script.tick(2 * SWITCH_MS);
            }
            script.expect("the last page is shown", () -> slider.getCurrentPage() == PAGES - 1);
        }
    }

    /** A list with three pictures in each row. The script scrolls it with flings. */
    private static final class Wall implements Page {
        private static final int ROWS = 1_000_000;
        private static final int COLUMNS = 3;
        private static final int FLINGS = 80;
        private static final int FLING_MS = 1000;

        private final ListContainer list = new ListContainer();

        private static final class Row extends DirectionalLayout {
            private final Photo[] photos = new Photo[COLUMNS];

            Row(int height) {
                super(HORIZONTAL);
                setLayoutConfig(new LayoutConfig(MATCH_PARENT, height));
                for (int i = 0; i < COLUMNS; ++i) {
                    photos[i] = new Photo(/*radius=*/0, /*sunSize=*/10);
                    addComponent(photos[i], new LayoutConfig(0, MATCH_PARENT).weight(1));
                }
            }
        }

        @Override
        public ComponentContainer build() {
            list.setItemProvider(new BaseItemProvider() {
                @Override
                public int getCount() {
                    return ROWS;
                }

                @Override
                public Component getComponent(int position, Component recycled, ListContainer parent) {
                    Row row = recycled instanceof Row reused ? reused : new Row(Screen.WIDTH / COLUMNS);
                    for (int i = 0; i < COLUMNS; ++i) {
                        row.photos[i].show(position * COLUMNS + i);
                    }
                    return row;
                }
            });
            return list;
        }

        @Override
        public void play(Script script) {
            for (int i = 0; i < FLINGS; ++i) {
                script.fling(script.pixelAt(180, 600), script.pixelAt(180, 200));
                script.tick(FLING_MS);
            }
            script.expect("the wall has moved", () -> list.getFirstVisiblePosition() > FLINGS);
        }
    }
}
