package kivo.qor;

import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertTrue;

import java.awt.image.BufferedImage;
import java.io.File;
import java.io.IOException;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.ArrayList;
import java.util.List;
import java.util.Set;
import java.util.TreeSet;
import java.util.concurrent.TimeUnit;
import java.util.regex.Pattern;
import java.util.stream.Collectors;
import javax.imageio.ImageIO;
import kivo.qor.testkit.StyleTables;
import org.junit.Rule;
import org.junit.Test;
import org.junit.rules.TemporaryFolder;

/** Checks that the programs in the documentation and the list of style properties are up to date. */
public final class ReadmeTest {
    private static final int BLACK = 0xFF000000;

    @Rule
    public final TemporaryFolder folder = new TemporaryFolder();

    /** Returns the Java programs in this page. */
    private static List<String> programsIn(String page) throws IOException {
        List<String> programs = new ArrayList<>();
        String begin = "```java\n";
        String text = Files.readString(Path.of(page));
        for (int at = text.indexOf(begin); at >= 0; at = text.indexOf(begin, at + 1)) {
            int start = at + begin.length();
            programs.add(text.substring(start, text.indexOf("```", start)));
        }
        return programs;
    }

    @Test
    public void applicationInReadmeShowsItsText() throws Exception {
        String classes = Path.of(
                kivo.qor.desktop.Desktop.class.getProtectionDomain().getCodeSource().getLocation().toURI())
                .toString();
        Files.writeString(folder.getRoot().toPath().resolve("Hello.java"), programsIn("README.md").get(0));
        Process java = new ProcessBuilder(
                System.getProperty("java.home") + "/bin/java", "-Djava.awt.headless=true", "-cp", classes,
                "Hello.java")
                .directory(folder.getRoot())
                .inheritIO()
                .start();
        assertTrue(java.waitFor(2, TimeUnit.MINUTES));
        assertEquals(0, java.exitValue());

        // The program has written a picture of its window.
        BufferedImage picture = ImageIO.read(new File(folder.getRoot(), "Hello.png"));
        int[] pixels = picture.getRGB(0, 0, picture.getWidth(), picture.getHeight(), null, 0, picture.getWidth());
        int blackPixels = 0;
        for (int pixel : pixels) {
            blackPixels += pixel == BLACK ? 1 : 0;
        }
        // The letters are black, and cover little of the picture.
        assertTrue(blackPixels + " black pixels", blackPixels > 1000 && blackPixels < pixels.length / 10);
    }

    @Test
    public void screenInReadmeIsThatOfThePreview() throws IOException {
        // The preview compiles and plays this class.
        String source = Files.readString(Path.of("host/preview/kivo/qor/preview/Laps.java"));
        assertEquals(source.substring(source.indexOf("/**")), programsIn("README.md").get(1));
    }

    @Test
    public void secondWindowOfAToolIsThatOfATest() throws IOException {
        String test = Files.readString(Path.of("host/test/kivo/qor/window/wmc/QOREngineAdapterTest.java"));
        programsIn("doc/tool.md").get(0).lines().forEach(line -> assertTrue(line, test.contains(line)));
    }

    @Test
    public void documentedStylePropertiesAreThoseOfTheEngine() throws IOException {
        // In the list, a property stands between backquotes, before a comma or the end of the line.
        Set<String> documented = Pattern.compile("`([a-z]\\w+)`(?=,|\n)")
                .matcher(Files.readString(Path.of("doc/styles.md"))).results()
                .map(found -> found.group(1)).collect(Collectors.toCollection(TreeSet::new));
        assertEquals(StyleTables.names(), documented);
    }
}
