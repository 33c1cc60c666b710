package kivo.qor.testkit;

import java.util.List;
import java.util.stream.Collectors;

/** What the engine writes to standard output while something runs. */
public final class EngineLog {
    private static final String HEADER = "[ERROR][QOR](Output)(60)";

    static {
        System.load(System.getProperty("qor.testkit"));
    }

    private EngineLog() {}

    /** The messages of the ERROR lines, in order. */
    public static List<String> errorsOf(Runnable action) {
        String output;
        begin();
        try {
            action.run();
        } finally {
            output = end();
        }
        return output.lines()
                .filter(line -> line.startsWith(HEADER))
                .map(line -> line.substring(HEADER.length()))
                .collect(Collectors.toList());
    }

    private static native void begin();

    private static native String end();
}
