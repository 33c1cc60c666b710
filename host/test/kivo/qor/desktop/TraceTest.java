package kivo.qor.desktop;

import static org.junit.Assert.assertTrue;

import java.io.File;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.List;
import java.util.concurrent.TimeUnit;
import java.util.stream.Collectors;
import kivo.qor.components.Text;
import org.junit.Rule;
import org.junit.Test;
import org.junit.rules.TemporaryFolder;

/** Reads the trace that the engine writes if the variable QOR_TRACE names a file. */
public class TraceTest {
    @Rule
    public final TemporaryFolder folder = new TemporaryFolder();

    @Test
    public void traceNamesTheComponentThatIsDrawn() throws Exception {
        File trace = new File(folder.getRoot(), "frames.json");
        ProcessBuilder builder = new ProcessBuilder(
                Path.of(System.getProperty("java.home"), "bin", "java").toString(),
                "-Dqor.libraries=" + System.getProperty("qor.libraries"),
                "-cp", System.getProperty("java.class.path"), TraceTest.class.getName());
        builder.environment().put("QOR_TRACE", trace.getPath());
        assertTrue(builder.inheritIO().start().waitFor(1, TimeUnit.MINUTES));

        // An event is a line such as {"ph":"B","name":"UIText 42","pid":1,"tid":7,"ts":12.345}, of the thread 7.
        List<String> events = Files.readAllLines(trace.toPath());
        String frame = "WindowSceneManager::Process";
        String renderThread = events.stream().filter(event -> event.contains(frame)).findFirst().orElseThrow()
                .replaceAll(".*(\"tid\":\\d+).*", "$1");
        String drawing = events.stream().filter(event -> event.contains(renderThread))
                .map(event -> event.replaceAll(".*\"name\":\"([^\"]*)\".*", "$1")).collect(Collectors.joining(", "));
        assertTrue(drawing, drawing.contains(frame + ", UIText 42"));
    }

    /** The program that the test runs. */
    public static void main(String[] arguments) {
        Hand hand = new Hand(300, 300, /*scale=*/1);
        hand.screen.show(() -> {
            Text text = new Text();
            text.setId(42);
            text.setText("Traced");
            return text;
        });
        hand.rest();
        System.exit(0);
    }
}
