package kivo.qor.bench;

import java.io.BufferedReader;
import java.io.IOException;
import java.io.UncheckedIOException;
import java.lang.management.ManagementFactory;
import java.util.ArrayList;
import java.util.List;

/** Measures in new processes what only the first time in a process shows, such as the time to the first frame. */
public final class NewProcess {
    private static final String RESULT = "Result: ";  // the engine's log has other lines

    private NewProcess() {}

    /** Runs the `main` method of the class in a new process. Returns what that passes to `finish`. */
    public static double measure(Class<?> main, String... arguments) {
        List<String> command = new ArrayList<>(List.of(System.getProperty("java.home") + "/bin/java"));
        command.addAll(ManagementFactory.getRuntimeMXBean().getInputArguments());  // the properties of this process
        command.addAll(List.of("-cp", System.getProperty("java.class.path"), main.getName()));
        command.addAll(List.of(arguments));
        try {
            Process process = new ProcessBuilder(command).redirectError(ProcessBuilder.Redirect.INHERIT).start();
            try (BufferedReader output = process.inputReader()) {
                String result = output.lines().filter(line -> line.startsWith(RESULT)).findFirst().orElseThrow();
                return Double.parseDouble(result.substring(RESULT.length()));
            }
        } catch (IOException failure) {
            throw new UncheckedIOException(failure);
        }
    }

    /** Ends this process, and hands `result` to the one that has called `measure`. */
    public static void finish(double result) {
        System.out.println(RESULT + result);
        System.exit(0);
    }
}
