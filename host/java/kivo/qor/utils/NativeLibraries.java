package kivo.qor.utils;

import java.net.URISyntaxException;
import java.nio.file.Files;
import java.nio.file.Path;

/**
 * Loads the engine's libraries. The first component that you make does so by itself. The libraries are in the folder
 * that the system property `qor.libraries` names, or else beside `qor.jar`.
 */
public final class NativeLibraries {
    private NativeLibraries() {}

    /** Loads the whole engine. */
    public static void load() {
        load("qor_ide");
        load("qor.z");
    }

    /**
     * Loads the whole engine for an application, whose users read the log. The engine prints only the mistakes of the
     * application then, and writes no other log.
     */
    public static void loadForApplication() {
        load("qorcoreui_ide");  // has the native, and logs nothing when it is loaded
        nativeLogOnlyMistakes();
        load();
    }

    private static native void nativeLogOnlyMistakes();

    /**
     * Loads the engine for an application if nothing of it is loaded, so not after `loadGraphics`. A second thread waits
     * until all libraries are there.
     */
    public static synchronized void loadOnce() {
        try {
            NativeHeap.countBytes();  // any native: the call fails if nothing is loaded
        } catch (UnsatisfiedLinkError notLoaded) {
            loadForApplication();
        }
    }

    /**
     * Loads only what the classes of `kivo.qor.render` need, which saves time in a program that only draws. Without this
     * call, the first of them loads the whole engine. After it, call `loadForApplication` before you make a component or
     * a text layout.
     */
    public static void loadGraphics() {
        load("qorcoreui_ide");
    }

    /** Loads one library from the folder of the engine's libraries. The name is without `lib` and `.so`. */
    public static void load(String name) {
        System.load(folder().resolve("lib" + name + ".so").toString());
    }

    private static Path folder() {
        String named = System.getProperty("qor.libraries");
        if (named != null) {
            return Path.of(named).toAbsolutePath();
        }
        try {
            Path classes = Path.of(NativeLibraries.class.getProtectionDomain().getCodeSource()
                    .getLocation().toURI());
            // In the folder of a build, the classes are in host/classes and the libraries in lib.
            return classes.resolveSibling(Files.isDirectory(classes) ? "../lib" : "").normalize();
        } catch (URISyntaxException impossible) {
            throw new AssertionError(impossible);
        }
    }
}
