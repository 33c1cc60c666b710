package kivo.qor.search;

import java.io.BufferedInputStream;
import java.io.BufferedOutputStream;
import java.io.EOFException;
import java.io.IOException;
import java.io.ObjectInputStream;
import java.io.ObjectOutputStream;
import java.io.Serializable;
import java.io.UncheckedIOException;
import java.net.InetAddress;
import java.net.ServerSocket;
import java.net.Socket;
import java.nio.file.Path;
import java.util.ArrayList;
import java.util.List;

/**
 * Plays cases on another build. A process can load only one engine, so this one starts a second process, sends it
 * each case, and reads what is seen there. The second process ends with the first.
 */
final class OtherBuild implements CasePlayer {
    /** The size of the buffers of a stream, in bytes. Longer messages are sent in pieces. */
    private static final int BUFFER_SIZE = 1 << 20;

    /** The two results of `play`: what is seen in the end, and a line for each deed. */
    private record Answer(Snapshot seen, ArrayList<String> recipe) implements Serializable {}

    private final ObjectOutputStream questions;
    private final ObjectInputStream answers;

    /** Takes the folder of the build. Its host classes are used too. */
    OtherBuild(Path build) throws IOException {
        String searchClasses = System.getProperty("java.class.path").split(":")[0];
        try (ServerSocket server = new ServerSocket(
                /*port=*/0, /*backlog=*/1, InetAddress.getLoopbackAddress())) {  // 0: any free port
            new ProcessBuilder(Path.of(System.getProperty("java.home"), "bin", "java").toString(),
                    "-XX:+UseSerialGC", "-XX:TieredStopAtLevel=1", "-Djava.awt.headless=true",
                    "-cp", searchClasses + ":" + build.resolve("host/classes"),
                    OtherBuild.class.getName(), "" + server.getLocalPort())
                    .redirectOutput(ProcessBuilder.Redirect.DISCARD)  // the engine's log
                    .redirectError(ProcessBuilder.Redirect.INHERIT).start();
            Socket socket = server.accept();
            questions = outputOf(socket);
            answers = inputOf(socket);
        }
    }

    private static ObjectOutputStream outputOf(Socket socket) throws IOException {
        socket.setTcpNoDelay(true);  // or a message waits 40 ms for the one before it to be acknowledged
        ObjectOutputStream output = new ObjectOutputStream(
                new BufferedOutputStream(socket.getOutputStream(), BUFFER_SIZE));
        output.flush();  // its header, for which the other end waits
        return output;
    }

    private static ObjectInputStream inputOf(Socket socket) throws IOException {
        return new ObjectInputStream(new BufferedInputStream(socket.getInputStream(), BUFFER_SIZE));
    }

    @Override
    public Snapshot play(Case played, List<String> recipe) {
        try {
            questions.reset();  // or the stream would keep all cases in memory
            questions.writeObject(played);
            questions.flush();
            Answer answer = (Answer) answers.readObject();
            recipe.addAll(answer.recipe);
            return answer.seen;
        } catch (IOException failure) {
            throw new UncheckedIOException("The other build has ended", failure);
        } catch (ClassNotFoundException impossible) {
            throw new AssertionError(impossible);
        }
    }

    /** The second process: answers until the first one ends. */
    public static void main(String[] arguments) throws IOException, ClassNotFoundException {
        Socket socket = new Socket(InetAddress.getLoopbackAddress(), Integer.parseInt(arguments[0]));
        ObjectOutputStream answers = outputOf(socket);
        ObjectInputStream questions = inputOf(socket);
        Player player = new Player();
        try {
            while (true) {
                ArrayList<String> recipe = new ArrayList<>();
                Snapshot seen = player.play((Case) questions.readObject(), recipe);
                answers.reset();
                answers.writeObject(new Answer(seen, recipe));
                answers.flush();
            }
        } catch (EOFException ended) {
            System.exit(0);
        }
    }
}
