package kivo.qor.testkit;

import java.util.List;
import java.util.stream.Collectors;

/** What the engine writes to standard output while something runs. */
public final class EngineLog {
    static {
        System.load(System.getProperty("qor.testkit"));
    }

    private EngineLog() {}

    /** The messages of the ERROR lines, in order. */
    public static List<String> errorsOf(Runnable action) {
        return linesOf("ERROR", action);
    }

    public static List<String> infosOf(Runnable action) {
        return linesOf("INFO", action);
    }

    /** Drops the lines below WARN, for a test that would write millions. */
    public static native void setQuiet(boolean quiet);

    private static List<String> linesOf(String level, Runnable action) {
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

    private static native void begin();

    private static native String end();
}
