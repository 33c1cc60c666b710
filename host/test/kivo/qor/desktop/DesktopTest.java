package kivo.qor.desktop;

import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertTrue;

import java.io.File;
import java.nio.file.Path;
import java.util.concurrent.TimeUnit;
import javax.imageio.ImageIO;
import kivo.qor.components.Component;
import kivo.qor.components.element.ShapeElement;
import org.junit.Rule;
import org.junit.Test;
import org.junit.rules.TemporaryFolder;

public class DesktopTest {
    private static final int RED = 0xFFFF0000;

    @Rule
    public final TemporaryFolder folder = new TemporaryFolder();

    @Test
    public void pictureShowsAPageWhoseFirstFrameIsSlow() throws Exception {
        Process program = new ProcessBuilder(
                Path.of(System.getProperty("java.home"), "bin", "java").toString(), "-Djava.awt.headless=true",
                "-Dqor.libraries=" + System.getProperty("qor.libraries"),
                "-cp", System.getProperty("java.class.path"), DesktopTest.class.getName())
                .directory(folder.getRoot()).inheritIO().start();
        assertTrue(program.waitFor(1, TimeUnit.MINUTES));
        assertEquals(RED, ImageIO.read(new File(folder.getRoot(), "Slow.png")).getRGB(50, 50));
    }

    /** The program that the test runs. Its page becomes red after a second in its first frame. */
    public static void main(String[] arguments) {
        Desktop.show("Slow", 100, 100, () -> {
            Component page = new Component();
            page.setLayoutRefreshedListener(self -> {
                self.setLayoutRefreshedListener(null);
                sleep(1000);
                self.setBackground(new ShapeElement(RED));
            });
            return page;
        });
    }

    private static void sleep(int milliseconds) {
        try {
            Thread.sleep(milliseconds);
        } catch (InterruptedException interruption) {
            throw new AssertionError(interruption);
        }
    }
}
