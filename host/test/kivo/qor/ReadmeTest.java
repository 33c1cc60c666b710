package kivo.qor;

import static java.nio.charset.StandardCharsets.UTF_8;
import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertNotEquals;
import static org.junit.Assert.assertTrue;

import java.awt.image.BufferedImage;
import java.io.File;
import java.io.IOException;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.ArrayList;
import java.util.Arrays;
import java.util.List;
import java.util.Set;
import java.util.TreeSet;
import java.util.concurrent.TimeUnit;
import java.util.regex.Matcher;
import java.util.regex.Pattern;
import java.util.stream.Collectors;
import java.util.stream.IntStream;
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

    /** Runs a program of a single file as a reader would, without a display. It leaves its files in `folder`. */
    private void run(String program) throws Exception {
        String classes = Path.of(
                kivo.qor.desktop.Desktop.class.getProtectionDomain().getCodeSource().getLocation().toURI())
                .toString();
        Matcher name = Pattern.compile("public class (\\w+)").matcher(program);
        assertTrue(program, name.find());
        String file = name.group(1) + ".java";
        Files.writeString(folder.getRoot().toPath().resolve(file), program);
        Process java = new ProcessBuilder(
                System.getProperty("java.home") + "/bin/java", "-Djava.awt.headless=true", "-cp", classes, file)
                .directory(folder.getRoot())
                .inheritIO()
                .start();
        assertTrue(java.waitFor(2, TimeUnit.MINUTES));
        assertEquals(0, java.exitValue());
    }

    /** Returns which part of a picture in `folder` has this colour, from 0 to 1. */
    private double partOf(String picture, int color) throws IOException {
        BufferedImage image = ImageIO.read(new File(folder.getRoot(), picture));
        int[] pixels = image.getRGB(0, 0, image.getWidth(), image.getHeight(), null, 0, image.getWidth());
        return (double) Arrays.stream(pixels).filter(pixel -> pixel == color).count() / pixels.length;
    }

    private static void assertBetween(double least, double most, double actual) {
        assertTrue(actual + " is not between " + least + " and " + most, least < actual && actual < most);
    }

    @Test
    public void applicationInReadmeShowsItsText() throws Exception {
        run(programsIn("README.md").get(0));
        assertBetween(0.0004, 0.1, partOf("Hello.png", BLACK));  // the letters
    }

    @Test
    public void drawingInGuideShowsFlower() throws Exception {
        run(programsIn("doc/guide.md").get(0));
        assertBetween(0.005, 0.02, partOf("Flower.png", BLACK));  // the outline of a petal
        BufferedImage picture = ImageIO.read(new File(folder.getRoot(), "Flower.png"));
        int sky = picture.getRGB(10, 540);
        int petal = picture.getRGB(100, 540);
        int overlap = picture.getRGB(500, 540);
        assertNotEquals(sky, petal);
        assertEquals(petal, overlap);
    }

    @Test
    public void documentInGuideHasAllRows() throws Exception {
        run(programsIn("doc/guide.md").get(1));
        Process reader = new ProcessBuilder("pdftotext", "Report.pdf", "-").directory(folder.getRoot()).start();
        String[] pages = new String(reader.getInputStream().readAllBytes(), UTF_8).split("\f");
        assertEquals(3, pages.length);
        assertEquals(IntStream.rangeClosed(1, 100).mapToObj(row -> "Row " + row).toList(),
                Arrays.stream(pages).flatMap(String::lines).filter(line -> !line.isEmpty()).toList());
    }

    @Test
    public void bubbleInGuideFitsItsText() throws Exception {
        run(programsIn("doc/guide.md").get(2));
        assertBetween(0.01, 0.1, partOf("Bubble.png", BLACK));  // the letters
        assertBetween(0.3, 0.6, partOf("Bubble.png", 0xFFFFE9A8));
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
