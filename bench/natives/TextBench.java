import java.util.Arrays;
import kivo.media.image.PixelMap;
import kivo.qor.render.Canvas;
import kivo.qor.render.Paint;
import kivo.qor.render.Texture;
import kivo.qor.text.RichText;
import kivo.qor.text.TextLayout;
import kivo.qor.text.richstyles.ForegroundColorRichStyle;
import kivo.qor.text.richstyles.RichStyle;

/**
 * Measures whether drawing a few lines of a layout takes longer if it has many others, and how the time for styling a
 * rich text grows with the number of styles.
 */
final class TextBench {
    private static final int ROUNDS = 40;
    private static final int SHOWN_LINES = 20;
    private static final int LINES = 2_000;
    private static final int WIDTH = 600;

    private TextBench() {}

    static TextLayout createLayout(int lines) {
        Paint paint = new Paint();
        paint.setMultipleLine(true);
        String text = "The quick brown fox jumps over the lazy dog\n".repeat(lines).trim();
        TextLayout layout = new TextLayout(text, paint, WIDTH);
        layout.doLayout();
        return layout;
    }

    static void measure() {
        TextLayout shortLayout = createLayout(SHOWN_LINES);
        TextLayout longLayout = createLayout(LINES);
        for (int first : new int[] {0, LINES / 2, LINES - SHOWN_LINES}) {
            System.out.printf("Drawing %d of %d lines from line %d on / those alone: %.2f (at most 3)%n",
                    SHOWN_LINES, LINES, first, timeDrawing(longLayout, first) / timeDrawing(shortLayout, 0));
        }
        timeStyling(10_000); // lets the virtual machine compile the code
        System.out.printf("Setting and listing 10,000 styles / 1,000: %.1f (at most 15)%n",
                timeStyling(10_000) / timeStyling(1_000));
    }

    private static double timeDrawing(TextLayout layout, int firstLine) {
        float top = layout.getLineBounds(firstLine).top;
        float bottom = layout.getLineBounds(firstLine + SHOWN_LINES - 1).bottom;
        Canvas canvas = new Canvas(new Texture(new PixelMap(WIDTH, (int) (bottom - top))));
        canvas.translate(0, -top);
        return findMinTime(() -> layout.draw(canvas));
    }

    private static double timeStyling(int count) {
        RichStyle[] styles = new RichStyle[count];
        Arrays.setAll(styles, ForegroundColorRichStyle::new);
        RichText text = new RichText("a".repeat(count));
        // Each run sets 10,000 styles, whatever the count. Otherwise other programs would interrupt the runs with few
        // styles less often, and the ratio would come out too high.
        int repeats = 10_000 / count;
        return findMinTime(() -> {
            for (int repeat = 0; repeat < repeats; ++repeat) {
                text.clearRichStyles();
                for (int i = 0; i < count; ++i) {
                    text.setRichStyle(styles[i], i, i + 1);
                }
                text.getRichStyles();
            }
        }) / repeats;
    }

    private static double findMinTime(Runnable work) {
        long best = Long.MAX_VALUE;
        for (int round = 0; round < ROUNDS; ++round) {
            long start = System.nanoTime();
            work.run();
            best = Math.min(best, System.nanoTime() - start);
        }
        return best;
    }
}
