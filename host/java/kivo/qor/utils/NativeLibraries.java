package kivo.qor.utils;

import java.nio.file.Path;

/**
 * Loads the engine from the folder that the system property "qor.libraries" names. A program does
 * this before it uses any other host class.
 */
public final class NativeLibraries {
    private NativeLibraries() {}

    /** All of it. */
    public static void load() {
        load("qor_ide");
        load("qor.z");
    }

    /** What the graphics classes need, for a program that only draws and has no UI thread. */
    public static void loadGraphics() {
        load("qorcoreui_ide");
    }

    private static void load(String name) {
        String folder = System.getProperty("qor.libraries");
        if (folder == null) {
            throw new UnsatisfiedLinkError("The system property qor.libraries names no folder");
        }
        System.load(Path.of(folder).toAbsolutePath().resolve("lib" + name + ".so").toString());
    }
}
