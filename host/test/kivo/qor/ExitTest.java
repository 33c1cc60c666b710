package kivo.qor;

import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertTrue;

import java.awt.image.BufferedImage;
import java.io.ByteArrayOutputStream;
import java.nio.file.Path;
import java.util.concurrent.TimeUnit;
import javax.imageio.ImageIO;
import kivo.qor.testkit.TestEngine;
import org.junit.Test;

/** Ends a virtual machine while the engine's UI, render, timer and decoding threads are at work. */
public class ExitTest {
    @Test
    public void virtualMachineEndsWhenMainReturns() throws Exception {
        assertEquals(0, exitCodeOfProgram("return"));
    }

    @Test
    public void virtualMachineEndsWhenMainExits() throws Exception {
        assertEquals(7, exitCodeOfProgram("exit"));
    }

    private static int exitCodeOfProgram(String ending) throws Exception {
        ProcessBuilder builder =
                new ProcessBuilder(
                        Path.of(System.getProperty("java.home"), "bin", "java").toString(),
                        "-Xcheck:jni",
                        "-XX:+ErrorFileToStderr",
                        "-Dqor.libraries=" + System.getProperty("qor.libraries"),
                        "-Dqor.testkit=" + System.getProperty("qor.testkit"),
                        "-cp",
                        System.getProperty("java.class.path"),
                        ExitTest.class.getName(),
                        ending);
        // Overwrites freed memory, so that its use does not go unnoticed.
        builder.environment()
                .put("GLIBC_TUNABLES", "glibc.malloc.perturb=165:glibc.malloc.tcache_count=0");
        Process program = builder.inheritIO().start();
        try {
            assertTrue("the program does not end", program.waitFor(50, TimeUnit.SECONDS));
            return program.exitValue();
        } finally {
            program.destroyForcibly();
        }
    }

    /** The program that the tests run. It returns, or exits with 7 if the argument is `exit`. */
    public static void main(String[] arguments) throws Exception {
        ByteArrayOutputStream picture = new ByteArrayOutputStream();
        ImageIO.write(new BufferedImage(32, 32, BufferedImage.TYPE_INT_RGB), "png", picture);
        TestEngine.onUiThread(() -> startThreads(picture.toByteArray()));
        awaitWork();
        if (arguments[0].equals("exit")) {
            System.exit(7);
        }
    }

    /** Starts the engine's threads with endless work, such as decoding the picture. */
    private static native void startThreads(byte[] picture);

    /** Waits until the threads have drawn frames and decoded pictures. */
    private static native void awaitWork();
}
