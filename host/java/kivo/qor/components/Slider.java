package kivo.qor.components;

import kivo.qor.components.element.Element;

/**
 * A slider that is tapped and dragged, with a step button at each end if it is given one. Arrow keys do
 * not move it: a key listener calls `setProgress`.
 */
public class Slider extends AbsSlider {
    public interface ValueChangedListener {
        void onProgressUpdated(Slider slider, int progress, boolean fromUser);

        default void onTouchStart(Slider slider) {}

        default void onTouchEnd(Slider slider) {}
    }

    public ValueChangedListener mValueChangedListener;
    public ClickedListener mIncreaseClickListener;
    public ClickedListener mDecreaseClickListener;

    // Kept alive here: the engine holds only their addresses.
    private Element mIncreaseElement;
    private Element mDecreaseElement;

    public Slider() {
        super(self -> nativeGetSliderHandle());
    }

    public void setValueChangedListener(ValueChangedListener listener) {
        mValueChangedListener = listener;
        nativeSetValueChangedListener(handle, listener);
    }

    /** Adds a button, as large as the element's bounds. Without a listener it raises the progress by a step. */
    public void setIncreaseButton(Element element, ClickedListener listener) {
        mIncreaseClickListener = listener;
        mIncreaseElement = withOwnStates(element);
        nativeSetIncreaseButton(handle, handleOf(mIncreaseElement), listener);
    }

    public void setDecreaseButton(Element element, ClickedListener listener) {
        mDecreaseClickListener = listener;
        mDecreaseElement = withOwnStates(element);
        nativeSetDecreaseButton(handle, handleOf(mDecreaseElement), listener);
    }

    public static native long nativeGetSliderHandle();

    public native void nativeSetValueChangedListener(long handle, ValueChangedListener listener);
    public native void nativeSetIncreaseButton(long handle, long element, ClickedListener listener);
    public native void nativeSetDecreaseButton(long handle, long element, ClickedListener listener);
}
