import kivo.media.image.PixelMap;
import kivo.qor.render.Canvas;
import kivo.qor.render.Paint;
import kivo.qor.render.Texture;
import kivo.qor.text.RichText;
import kivo.qor.text.TextLayout;
import kivo.qor.text.richstyles.ForegroundColorRichStyle;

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
        float top = TextLayout.nativeGetLineTop(layout.getHandle(), firstLine);
        float bottom = TextLayout.nativeGetLineBottom(layout.getHandle(), firstLine + SHOWN_LINES - 1);
        Canvas canvas = new Canvas(new Texture(new PixelMap(WIDTH, (int) (bottom - top))));
        canvas.translate(0, -top);
        return findMinTime(() -> layout.draw(canvas));
    }

    private static double timeStyling(int count) {
        long[] styles = new long[count];
        for (int i = 0; i < count; ++i) {
            styles[i] = ForegroundColorRichStyle.nativeCreateForegroundColorRichStyle(i);
        }
        long text = RichText.nativeCreateRichTextWithPlainText("a".repeat(count));
        // Each run sets 10,000 styles, whatever the count. Otherwise other programs would interrupt the runs with few
        // styles less often, and the ratio would come out too high.
        int repeats = 10_000 / count;
        return findMinTime(() -> {
            for (int repeat = 0; repeat < repeats; ++repeat) {
                RichText.nativeDeleteRichStyles(text);
                for (int i = 0; i < count; ++i) {
                    RichText.nativeSetRichStyle(text, styles[i], i, i + 1, /*flags=*/0);
                }
                RichText.nativeGetRangedRichStylesByCapability(text, 0, count, RichText.ANY_STYLE);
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
