package kivo.qor.testkit;

import java.io.IOException;
import java.nio.file.DirectoryStream;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.Set;
import java.util.TreeSet;
import java.util.regex.Pattern;
import java.util.stream.Collectors;

/** Reads the sources of the tables by which the engine applies a style. */
public final class StyleTables {
    private StyleTables() {}

    /** Returns the names of all properties. */
    public static Set<String> names() throws IOException {
        return firstArgumentsOf("Row<[^>]*>|Rule");
    }

    /** Returns the names of the properties that the engine leaves to the host object of a component. */
    public static Set<String> namesLeftToHost() throws IOException {
        return firstArgumentsOf("OnlyWithoutHost\\(\\s*Row<[^>]*>|Rule");
    }

    /** Returns the first arguments of the calls that match `function`. */
    private static Set<String> firstArgumentsOf(String function) throws IOException {
        StringBuilder tables = new StringBuilder();
        try (DirectoryStream<Path> sources = Files.newDirectoryStream(Path.of("qor/style"), "*_styles.cpp")) {
            for (Path source : sources) {
                tables.append(Files.readString(source));
            }
        }
        return Pattern.compile("(?:" + function + ")\\(\\s*\"(\\w+)\"").matcher(tables).results()
                .map(found -> found.group(1)).collect(Collectors.toCollection(TreeSet::new));
    }
}
