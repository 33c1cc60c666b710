package kivo.qor.testkit;

import static org.junit.Assert.assertEquals;

import java.util.List;
import java.util.stream.Collectors;

/** Reads what the engine logs to standard output while an action runs. */
public final class EngineLog {
    static {
        System.load(System.getProperty("qor.testkit"));
    }

    private EngineLog() {}

    /** Returns the messages that are logged at level ERROR while the action runs, in order. */
    public static List<String> errorsOf(Runnable action) {
        return linesOf("ERROR", action);
    }

    public static List<String> infosOf(Runnable action) {
        return linesOf("INFO", action);
    }

    /** Checks that exactly these errors are logged while the action runs. */
    public static void assertLogs(Runnable action, String... errors) {
        assertEquals(List.of(errors), errorsOf(action));
    }

    /** Sets whether the engine logs only warnings and errors. For tests that would log millions of lines. */
    public static native void setQuiet(boolean quiet);

    private static List<String> linesOf(String level, Runnable action) {
        // After the level and the tag, each message has the same two fields, (Output)(60).
        String header = "[" + level + "][QOR](Output)(60)";
        String output;
        begin();
        try {
            action.run();
        } finally {
            output = end();
        }
        return output.lines()
                .filter(line -> line.startsWith(header))
                .map(line -> line.substring(header.length()))
                .collect(Collectors.toList());
    }

    /** Redirects standard output until `end`. */
    private static native void begin();

    /** Ends the redirection, and returns what was written meanwhile. */
    private static native String end();
}
