package kivo.qor.search;

import static java.nio.file.StandardCopyOption.REPLACE_EXISTING;

import java.io.IOException;
import java.io.UncheckedIOException;
import java.net.SocketTimeoutException;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.List;

/** Has cases played by a `Misuser` in another process. After a case that ends or blocks that, it starts a new one. */
final class Guard implements CasePlayer {
    /** How the line begins that names the function of the engine in which the virtual machine has crashed. */
    private static final String PLACE = "# C  ";

    /** Null before the first case, and after one that has ended the process. */
    private OtherProcess process;

    @Override
    public Snapshot play(Case played, List<String> recipe) {
        try {
            if (process == null) {
                process = new OtherProcess(System.getProperty("java.class.path"), Misuser.class);
            }
            return process.play(played, recipe);
        } catch (UncheckedIOException noAnswer) {
            boolean hangs = noAnswer.getCause() instanceof SocketTimeoutException;
            Path crash = Path.of("hs_err_pid" + process.end() + ".log");
            process = null;
            Snapshot seen = new Snapshot();
            seen.faults.add(hangs ? "The process hangs" : "The process ends" + placeIn(crash));
            return seen;
        } catch (IOException failure) {
            throw new UncheckedIOException(failure);
        }
    }

    /** Returns where the process has crashed, or an empty text. Keeps only the latest log, as crash.log. */
    private static String placeIn(Path crash) {
        if (!Files.exists(crash)) {
            return "";
        }
        try {
            Path log = Files.move(crash, Path.of("crash.log"), REPLACE_EXISTING);
            return Files.readAllLines(log).stream().filter(line -> line.startsWith(PLACE)).findFirst()
                    .map(line -> " in " + line.substring(PLACE.length()).replaceAll("\\+0x\\w+", "")).orElse("");
        } catch (IOException failure) {
            throw new UncheckedIOException(failure);
        }
    }
}
