package kivo.qor.utils;

import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertThrows;
import static org.junit.Assert.assertTrue;

import java.io.File;
import java.lang.reflect.InvocationTargetException;
import java.net.URL;
import java.net.URLClassLoader;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.stream.Stream;
import org.junit.Before;
import org.junit.Rule;
import org.junit.Test;
import org.junit.rules.TemporaryFolder;

/**
 * Loads the host classes a second time in one process, as a plugin with its own class loader would. The engine works
 * only with the first ones.
 */
public class NativeLibrariesTest {
    @Rule public final TemporaryFolder copies = new TemporaryFolder();

    private ClassLoader secondLoader;

    @Before
    public void loadClassesAgain() throws Exception {
        NativeLibraries.load();
        URL[] path = Stream.of(System.getProperty("java.class.path").split(File.pathSeparator))
                .map(NativeLibrariesTest::urlOf).toArray(URL[]::new);
        secondLoader = new URLClassLoader(path, ClassLoader.getPlatformClassLoader());
    }

    private static URL urlOf(String path) {
        try {
            return new File(path).toURI().toURL();
        } catch (Exception impossible) {
            throw new AssertionError(impossible);
        }
    }

    /** Calls a static method of a class that the second loader has loaded, and returns what it throws. */
    private Throwable failureOf(String type, String method, String argument) {
        return assertThrows(InvocationTargetException.class, () -> secondLoader.loadClass(type)
                .getMethod(method, String.class).invoke(null, argument)).getCause();
    }

    /**
     * The virtual machine does not load a library for two class loaders, but it would load a copy. So the engine itself
     * refuses that.
     */
    @Test
    public void copiedLibrariesAreRefused() throws Exception {
        String folder = System.getProperty("qor.libraries");
        Files.copy(Path.of(folder, "libqor_ide.so"), copies.getRoot().toPath().resolve("libqor_ide.so"));
        System.setProperty("qor.libraries", copies.getRoot().getPath());
        try {
            Throwable failure = failureOf("kivo.qor.utils.NativeLibraries", "load", "qor_ide");
            assertEquals(UnsatisfiedLinkError.class, failure.getClass());
            assertTrue(failure.getMessage(), failure.getMessage().contains("another class loader"));
        } finally {
            System.setProperty("qor.libraries", folder);
        }
    }

    /** The second classes have no natives, because the libraries belong to the first ones. */
    @Test(timeout = 30_000)
    public void startThreadWithoutLibrariesFailsAndDoesNotWait() {
        // A CompletionException, since the call has failed on the new thread.
        Throwable failure = failureOf("kivo.eventhandler.EventRunner", "startThread", "UI");
        assertEquals(UnsatisfiedLinkError.class, failure.getCause().getClass());
    }
}
