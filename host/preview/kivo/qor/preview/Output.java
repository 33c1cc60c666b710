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

    /** The whole picture, as premultiplied ARGB. */
    static native void read(int[] pixels);

    /** Makes the picture transparent. */
    static native void wipe();

    /** Waits until the frames that were begun have arrived. */
    static native void finishDrawing();

    /** The engine's clock stands at this time from now on. */
    static native void setClock(long nanoseconds);

    /** The engine calls the static methods of this class from now on, and not CallbackHelper's. */
    static native void setCallbackHelper(Class<?> helper);
}
