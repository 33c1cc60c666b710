package kivo.qor.window.wmc;

import kivo.multimodalinput.event.KeyEvent;
import kivo.multimodalinput.event.RotationEvent;
import kivo.qor.components.ComponentContainer;

/**
 * The engine's windows. A host creates one, gives it an output and a content, loads it with its size
 * and destroys it in the end, on the UI thread. Window 0 changes nothing, and returns false.
 */
public class QOREngineAdapter {
    /** With the density 3. */
    public native long nativeCreate();
    /** From any thread. No frame reaches the output after it. */
    public native void nativeDestroy(long window);

    /**
     * From any thread. The window's pixels are scaled to the buffer's size, and go to the C function
     * {@code void(const uint8_t* pixels, int surfaceWidth, int surfaceHeight, int x, int y, int
     * width, int height)} on the render thread, with the rectangle that changed.
     */
    public native void nativeCreateOutputMultiplatformBuffer(long window, long pixelFunction,
            int width, int height, int bufferWidth, int bufferHeight);

    /** Can be called from any thread. Keep the content alive. */
    public native void nativeSetContentLayout(long window, ComponentContainer content);
    /** Lays a container out ahead of time. It does not become the content. */
    public native void nativePreSetContentLayout(
            long window, ComponentContainer container, int width, int height);
    /** False without content, for which the first load waits 5 seconds. The surface is not read. */
    public native boolean nativeLoad(long window, Object surface, int width, int height);
    /** Draws a frame on the calling thread. */
    public native boolean nativeDraw(long window);

    /** 5 keeps the window from the accessibility service. */
    public native void nativeSaveFlag(long window, int flag);
    /** Transparent above 0. */
    public native void nativeSetTransparent(long window, int transparent);
    public native void nativeSetBackgroundColor(long window, int red, int green, int blue);
    /**
     * ARGB, and pixels: of the border that marks the component with the focus while keys are used. It
     * counts for the next content. Without it there is no border.
     */
    public native void nativeSetDefaultFocusBorderParams(long window, int color, int width);

    // Input. True means consumed. `event` is a global reference to the host's event object, kept
    // until the event is handled, or 0.

    /**
     * Info: the index of the pointer that changed, the type (1 down, 2 up, 3 move, 4 and 5 down and
     * up of a further pointer, 6 cancel), the phase. Pointers: x, y and id of up to ten.
     */
    public native boolean nativeDispatchTouchEvent(
            long window, long event, int[] info, float[] pointers);
    /**
     * Info: the action (0 down, 1 up), key code, source device (1 a keyboard), input device, Shift,
     * Ctrl, Alt, Meta, the typed character. Times: how long the key is down, when it happened.
     */
    public native boolean nativeDispatchKeyboardEvent(
            long window, long event, int[] info, long[] times, String[] deviceIds);
    public native boolean nativeDispatchKeyEvent(long window, KeyEvent event);
    public native boolean nativeDispatchRotationEvent(long window, RotationEvent event);
    /**
     * The mouse's wheel over a place of the window. The steps move the content to the right and down,
     * as a finger there would. With Ctrl, each step down zooms in by 5 percent.
     */
    public native boolean nativeDispatchWheelEvent(
            long window, float x, float y, float stepsRight, float stepsDown);
}
