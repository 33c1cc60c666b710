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
 * Plays cases in a second process: on another build, as a process can load only one engine, or with calls that may end
 * the process. This one sends it each case, and reads what is seen there. The second process ends with the first.
 */
final class OtherProcess implements CasePlayer {
    /** The size of the buffers of a stream, in bytes. Longer messages are sent in pieces. */
    private static final int BUFFER_SIZE = 1 << 20;
    /** How long a deed and its pause may take. */
    private static final int LONGEST_DEED_MS = 60_000;

    /** The two results of `play`: what is seen in the end, and a line for each deed. */
    private record Answer(Snapshot seen, ArrayList<String> recipe) implements Serializable {}

    private final Process process;
    private final ObjectOutputStream questions;
    private final ObjectInputStream answers;

    /** Takes the class path, whose host classes lead to the engine, and the class that plays the cases. */
    OtherProcess(String classPath, Class<? extends CasePlayer> player) throws IOException {
        try (ServerSocket server = new ServerSocket(
                /*port=*/0, /*backlog=*/1, InetAddress.getLoopbackAddress())) {  // 0: any free port
            process = new ProcessBuilder(Path.of(System.getProperty("java.home"), "bin", "java").toString(),
                    "-XX:+UseSerialGC", "-XX:TieredStopAtLevel=1", "-Djava.awt.headless=true", "-cp", classPath,
                    OtherProcess.class.getName(), "" + server.getLocalPort(), player.getName())
                    .redirectOutput(ProcessBuilder.Redirect.DISCARD)  // the engine's log
                    .redirectError(ProcessBuilder.Redirect.INHERIT).start();
            Socket socket = server.accept();
            socket.setSoTimeout(LONGEST_DEED_MS);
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

    /** Throws an UncheckedIOException if the process ends or hangs. `recipe` then has the deeds until there. */
    @Override
    public Snapshot play(Case played, List<String> recipe) {
        try {
            send(questions, played);
            Object answer = answers.readObject();
            for (; answer instanceof String line; answer = answers.readObject()) {
                recipe.add(line);
            }
            recipe.clear();
            recipe.addAll(((Answer) answer).recipe);
            return ((Answer) answer).seen;
        } catch (IOException failure) {
            throw new UncheckedIOException("The other process has ended, or hangs", failure);
        } catch (ClassNotFoundException impossible) {
            throw new AssertionError(impossible);
        }
    }

    private static void send(ObjectOutputStream stream, Object message) throws IOException {
        stream.reset();  // or the stream would keep all messages in memory
        stream.writeObject(message);
        stream.flush();
    }

    /** Ends the process if it has not ended yet, and returns its id. */
    long end() {
        process.destroyForcibly().onExit().join();
        return process.pid();
    }

    /** A recipe that sends each line as soon as it is added: the next deed may end the process. */
    private static final class SentRecipe extends ArrayList<String> {
        private static final long serialVersionUID = 1;
        private final transient ObjectOutputStream answers;

        SentRecipe(ObjectOutputStream answers) {
            this.answers = answers;
        }

        @Override
        public boolean add(String line) {
            try {
                send(answers, line);
            } catch (IOException ended) {
                throw new UncheckedIOException(ended);
            }
            return super.add(line);
        }
    }

    /** The second process: answers until the first one ends. */
    public static void main(String[] arguments) throws IOException, ReflectiveOperationException {
        Socket socket = new Socket(InetAddress.getLoopbackAddress(), Integer.parseInt(arguments[0]));
        ObjectOutputStream answers = outputOf(socket);
        ObjectInputStream questions = inputOf(socket);
        CasePlayer player = (CasePlayer) Class.forName(arguments[1]).getDeclaredConstructor().newInstance();
        try {
            while (true) {
                List<String> recipe = new SentRecipe(answers);
                Snapshot seen = player.play((Case) questions.readObject(), recipe);
                send(answers, new Answer(seen, new ArrayList<>(recipe)));
            }
        } catch (EOFException ended) {
            System.exit(0);
        }
    }
}
