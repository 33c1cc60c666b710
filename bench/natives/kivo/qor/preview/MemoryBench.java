package kivo.qor.preview;

import static kivo.qor.components.Component.MATCH_PARENT;
import static kivo.qor.preview.Kit.*;

import java.io.IOException;
import java.io.UncheckedIOException;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.function.Supplier;
import kivo.qor.components.BaseItemProvider;
import kivo.qor.components.Component;
import kivo.qor.components.ComponentContainer;
import kivo.qor.components.DirectionalLayout;
import kivo.qor.components.DirectionalLayout.LayoutConfig;
import kivo.qor.components.ListContainer;
import kivo.qor.components.PageSlider;
import kivo.qor.components.PageSliderProvider;
import kivo.qor.components.element.VectorElement;
import kivo.qor.desktop.Screen;

/**
 * Measures how much memory the process takes while a page shows ever new pictures. Prints by how much the resident
 * memory has grown at most, read after each frame. The goal is 400 MB for each of the two pages.
 */
final class MemoryBench extends HandScript {
    private static final Path MEMORY_FILE = Path.of("/proc/self/statm");
    private static final int RESIDENT_FIELD = 1;  // index of the resident pages in that file
    private static final long PAGE_BYTES = 4096;

    private long peakBytes;

    private MemoryBench() {
        super(/*scale=*/1);
    }

    public static void main(String[] arguments) {
        MemoryBench bench = new MemoryBench();
        bench.measure("80 flings over a wall of vectors", Wall::new);
        bench.measure("400 pages with a vector as large as the screen", Pager::new);
        System.exit(0);
    }

    private void measure(String title, Supplier<Page> pageFactory) {
        System.gc();
        long before = readResidentBytes();
        peakBytes = before;
        pages.show(pageFactory).play(this);
        System.out.printf("%-50s%5d MB%n", title, (peakBytes - before) / 1_000_000);
    }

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

    /** A page slider whose pages each show one large picture. The script shows them all. */
    private static final class Pager implements Page {
        private static final int PAGES = 400;
        private static final int SWITCH_MS = 80;

        private final PageSlider slider = new PageSlider();

        @Override
        public ComponentContainer build() {
            slider.nativeSetPageSwitchTime(slider.getHandle(), SWITCH_MS);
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
