import kivo.qor.bench.NewProcess;
import kivo.qor.components.Text;
import kivo.qor.utils.NativeLibraries;

/** Measures how long a new process takes from the loaded libraries until the pixels of a screen with a text arrive. */
final class FirstFrame {
    private FirstFrame() {}

    public static void main(String[] arguments) {
        NativeLibraries.load();
        System.load(System.getProperty("qor.kit"));  // has the natives of BenchWindow
        long start = System.nanoTime();
        BenchWindow window = new BenchWindow();
        window.onUiThread(() -> {
            Text text = new Text();
            text.setText("The first frame");
            window.open(text, ScreenBench.WIDTH, ScreenBench.HEIGHT);
            if (BenchWindow.awaitPixels() == 0) {
                throw new IllegalStateException("the window has opened without pixels");
            }
        });
        NewProcess.finish((System.nanoTime() - start) / 1e6);
    }
}
