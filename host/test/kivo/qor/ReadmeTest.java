package kivo.qor;

import static org.junit.Assert.assertEquals;

import java.io.IOException;
import java.nio.file.Files;
import java.nio.file.Path;
import org.junit.Test;

public final class ReadmeTest {
    @Test
    public void itsScreenIsTheOneThatThePreviewCompilesAndPlays() throws IOException {
        String source = Files.readString(Path.of("host/preview/kivo/qor/preview/Laps.java"));
        String readme = Files.readString(Path.of("README.md"));
        int start = readme.indexOf("```java\n") + "```java\n".length();
        assertEquals(source.substring(source.indexOf("/**")),
                readme.substring(start, readme.indexOf("```", start)));
    }
}
