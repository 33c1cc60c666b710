package kivo.qor.preview;

import java.nio.file.Path;

/** The preview's own native library, whose pixel function keeps the engine's last picture. */
final class Output {
    static {
        Path library = Path.of(System.getProperty("qor.libraries"), "libqor_preview.so");
        System.load(library.toAbsolutePath().toString());
    }

    private Output() {}

    /** Once. Answers the pixel function for a buffer of this size, and quietens the engine's log. */
    static native long open(int width, int height);

    /** Waits for a frame that came after the last call. */
    static native void awaitChange();

    /** Whether a frame has come after the last call of this or of `awaitChange`. */
    static native boolean hasChanged();

    /** The whole picture, as premultiplied ARGB. */
    static native void read(int[] pixels);

    /** Of the whole picture. */
    static native int hash();

    /** Makes the picture transparent. */
    static native void wipe();

    /** Waits until the frames that were begun have arrived. */
    static native void finishDrawing();

    /** The engine's clocks stand at this time from now on, that of the day too. */
    static native void setClock(long nanoseconds);

    /** Milliseconds since 1970. */
    static native long getTimeOfDay();

    /** The engine calls the static methods of this class from now on, and not CallbackHelper's. */
    static native void setCallbackHelper(Class<?> helper);
}
