package kivo.qor.components;

import kivo.qor.components.element.Element;

/**
 * Lets the user choose a value by tapping or dragging. By default it is a thin line with a white thumb, cyan up
 * to the thumb. Arrow keys do not change the value: to use them, set a key listener that calls `setProgress`.
 */
public class Slider extends AbsSlider {
    // The engine reads each listener from its field at every call.
    ValueChangedListener mValueChangedListener;
    ClickedListener mIncreaseClickListener;
    ClickedListener mDecreaseClickListener;

    // Kept alive here: the engine holds only their addresses.
    private Element increaseElement;
    private Element decreaseElement;

    /** Creates a slider with the progress 0. */
    public Slider() {
        super(self -> nativeGetSliderHandle());
    }

    /**
     * Sets a listener that is called when the progress changes, and when a touch begins and ends. Null removes the
     * listener.
     */
    public void setValueChangedListener(ValueChangedListener listener) {
        mValueChangedListener = listener;
        nativeSetValueChangedListener(handle, listener);
    }

    /**
     * Adds a button at the upper end of the slider, as large as the element's bounds. With null as the
     * listener, it raises the progress by one step. A listener replaces this, and has to change the progress
     * itself. A null element removes the button.
     */
    public void setIncreaseButton(Element element, ClickedListener listener) {
        mIncreaseClickListener = listener;
        increaseElement = copyIfStatesAreShared(element);
        nativeSetIncreaseButton(handle, handleOf(increaseElement), listener);
    }

    /**
     * Adds a button at the lower end of the slider, as large as the element's bounds. With null as the
     * listener, it lowers the progress by one step. A listener replaces this, and has to change the progress
     * itself. A null element removes the button.
     */
    public void setDecreaseButton(Element element, ClickedListener listener) {
        mDecreaseClickListener = listener;
        decreaseElement = copyIfStatesAreShared(element);
        nativeSetDecreaseButton(handle, handleOf(decreaseElement), listener);
    }

    /** See {@link #setValueChangedListener}. */
    public interface ValueChangedListener {
        /**
         * Called when the user or a call of `setProgress` changes the progress. While a finger moves, it may be
         * called several times with the same value. `fromUser` is true for the user.
         */
        void onProgressUpdated(Slider slider, int progress, boolean fromUser);

        /** Called when a finger goes down on the slider. */
        default void onTouchStart(Slider slider) {}

        /** Called when the finger is lifted, or the touch was cancelled. */
        default void onTouchEnd(Slider slider) {}
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetSliderHandle();
    native void nativeSetValueChangedListener(long handle, ValueChangedListener listener);
    native void nativeSetIncreaseButton(long handle, long element, ClickedListener listener);
    native void nativeSetDecreaseButton(long handle, long element, ClickedListener listener);
}
