package kivo.qor.utils;

import java.net.URISyntaxException;
import java.nio.file.Path;

/**
 * Loads the engine from the folder that the system property "qor.libraries" names, or else from that of
 * the build which these classes come from.
 */
public final class NativeLibraries {
    private NativeLibraries() {}

    /** All of it. */
    public static void load() {
        load("qor_ide");
        load("qor.z");
    }

    /** All of it, unless a program has already loaded what it needs. */
    static void loadOnce() {
        try {
            NativeHeap.countBytes();
        } catch (UnsatisfiedLinkError notLoaded) {
            load();
        }
    }

    /** What the graphics classes need, for a program that only draws and has no UI thread. */
    public static void loadGraphics() {
        load("qorcoreui_ide");
    }

    /** A library of that folder, by its short name. */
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
                    .getLocation().toURI());  // build/host/classes
            return classes.resolveSibling("../lib").normalize();
        } catch (URISyntaxException impossible) {
            throw new AssertionError(impossible);
        }
    }
}
