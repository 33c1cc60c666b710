package kivo.qor.utils;

import java.nio.file.Path;

/** Loads the engine. A program does this before it uses any other host class. */
public final class NativeLibraries {
    private NativeLibraries() {}

    /** Loads the libraries from the folder that the system property "qor.libraries" names. */
    public static void load() {
        String folder = System.getProperty("qor.libraries");
        if (folder == null) {
            throw new UnsatisfiedLinkError("The system property qor.libraries names no folder");
        }
        for (String name : new String[] {"qor_ide", "qor.z"}) {
            System.load(Path.of(folder).toAbsolutePath().resolve("lib" + name + ".so").toString());
        }
    }
}
