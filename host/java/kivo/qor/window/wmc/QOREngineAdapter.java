package kivo.qor.window.wmc;

import kivo.multimodalinput.event.KeyEvent;
import kivo.multimodalinput.event.RotationEvent;
import kivo.qor.components.ComponentContainer;

/**
 * The engine's windows, for a tool that shows user interfaces in windows of its own. An application uses
 * {@link kivo.qor.desktop.Desktop} instead.
 *
 * <p>On the UI thread, call in this order: `nativeCreate`, `nativeCreateOutputMultiplatformBuffer`,
 * `nativeSetContentLayout` and `nativeLoad`; then pass input on, and in the end call `nativeDestroy`. Use the UI
 * thread for all methods, unless their comment says otherwise. `window` is what `nativeCreate` has returned; with
 * 0, the methods do nothing and return false.
 */
public class QOREngineAdapter {
    /** Makes a window and returns it. In this window, one vp has 3 pixels. */
    public native long nativeCreate();
    /** Closes the window. Any thread may call. No frame reaches the output afterwards; the content stays usable. */
    public native void nativeDestroy(long window);

    /**
     * Sets the C function that receives the pixels of the window, in place of the one before. Any thread may call.
     *
     * <pre>
     * void receive(const uint8_t* pixels, int surfaceWidth, int surfaceHeight,
     *              int changedX, int changedY, int changedWidth, int changedHeight)
     * </pre>
     *
     * <p>The engine calls the function on its render thread, whenever the picture has changed. Copy what you need: the
     * memory may be gone after the call. The last four values are the rectangle that has changed. A pixel has four
     * bytes: blue, green, red and alpha, with the colours multiplied by alpha. The picture is scaled from `width` x
     * `height` to `bufferWidth` x `bufferHeight` pixels. `surfaceWidth`, the length of a row in `pixels`, is the
     * greater one of `width` and `bufferWidth`; `surfaceHeight` likewise. All windows share the scale that was set
     * last.
     *
     * <p>The function must not call a method of this class, for example to set another output. Some methods wait for
     * the render thread: it would wait for itself, and no further frame would come.
     *
     * @param pixelFunction the address of the function; 0 changes nothing
     */
    public native void nativeCreateOutputMultiplatformBuffer(long window, long pixelFunction,
            int width, int height, int bufferWidth, int bufferHeight);

    /**
     * Sets what the window shows. Any thread may call. The content must have no parent, and the window does not
     * keep it alive: keep a reference to it. With the size MATCH_PARENT it fills the window. After the first
     * `nativeLoad` it is shown at once.
     */
    public native void nativeSetContentLayout(long window, ComponentContainer content);
    /**
     * Lays a container out for this size in pixels, and shows it at once in place of the content. It becomes the
     * content only with `nativeSetContentLayout`: a `nativeLoad` before that shows the old content again.
     */
    public native void nativePreSetContentLayout(
            long window, ComponentContainer container, int width, int height);
    /**
     * Sets the size of the window in pixels and draws it. Call it again for another size. Returns false if there is
     * no content; the first call waits up to 5 seconds for that. `surface` is ignored.
     */
    public native boolean nativeLoad(long window, Object surface, int width, int height);
    /** Draws a frame now, on the calling thread. Returns false only for window 0. */
    public native boolean nativeDraw(long window);

    /** Sets the kind of the window. Only 5 has an effect: an accessibility service does not see the window. */
    public native void nativeSaveFlag(long window, int flag);
    /** Makes the background transparent if `transparent` is above 0, and opaque if not. Opaque by default. */
    public native void nativeSetTransparent(long window, int transparent);
    /** Sets the colour behind the content. Each part is from 0 to 255. White by default. */
    public native void nativeSetBackgroundColor(long window, int red, int green, int blue);
    /**
     * Sets the ARGB colour and the width in pixels of the border around the component with the focus, which shows
     * while keys are used. Call it before `nativeSetContentLayout`. By default there is no border.
     */
    public native void nativeSetDefaultFocusBorderParams(long window, int color, int width);

    // Input. `event` is a global JNI reference to the host's event object, or 0. Keep it until the call returns.

    /**
     * Reports a change of the fingers. Returns whether a component has used it.
     *
     * @param info the index of the finger that has changed; the action: 1 first finger down, 2 last finger up, 3
     *     move, 4 and 5 further finger down and up, 6 cancel; and the phase, which can be 0
     * @param pointers x, y and id of each finger, up to ten, in pixels of the window. A finger whose id is not from 0
     *     to 9 is ignored
     */
    public native boolean nativeDispatchTouchEvent(
            long window, long event, int[] info, float[] pointers);
    /**
     * Reports a key. Returns whether a component has used it.
     *
     * @param info the action: 0 down, 1 up; the code of the key; the kind of device: 1 for a keyboard; the number
     *     of the device; 1 for each of Shift, Ctrl, Alt and Meta that is down, or else 0; the character that the
     *     key types, or 0
     * @param times in milliseconds: how long the key has been down, 0 for the first event and more while it is held;
     *     and when the event happened
     * @param deviceIds a single element: the name of the device
     */
    public native boolean nativeDispatchKeyboardEvent(
            long window, long event, int[] info, long[] times, String[] deviceIds);
    /** Reports a key without modifiers, which types nothing. Returns whether a component has used it. */
    public native boolean nativeDispatchKeyEvent(long window, KeyEvent event);
    /** Reports a turn of the crown. Returns whether a component has used it. */
    public native boolean nativeDispatchRotationEvent(long window, RotationEvent event);
    /**
     * Reports the mouse wheel at this place of the window. The steps move the content to the right and down, as a
     * finger would: negative ones show what lies further right and down. With Ctrl, each step down zooms in by 5
     * percent. Returns whether a component has used it.
     */
    public native boolean nativeDispatchWheelEvent(
            long window, float x, float y, float stepsRight, float stepsDown);
}
