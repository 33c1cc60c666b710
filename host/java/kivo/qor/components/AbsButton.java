package kivo.qor.components;

import java.util.function.ToLongFunction;
import kivo.qor.components.element.Element;
import kivo.qor.utils.NativeObject;

/**
 * A button that is on or off. Enter and the space bar act like a tap. To hear of a change, use
 * `setCheckedStateChangedListener`, not the clicked listener: that one is called before the state changes.
 */
public abstract class AbsButton extends Button {
    /** The listener, which the engine reads from here. */
    CheckedStateChangedListener mListener;

    /** Kept alive here: the engine holds only its address. */
    private Element buttonElement;

    /** For a subclass: `create` calls the native that creates the engine's object, and returns its handle. */
    AbsButton(ToLongFunction<NativeObject> create) {
        super(create);
    }

    /** Switches the button on or off. A change calls the checked-state listener. */
    public void setChecked(boolean checked) {
        nativeSetChecked(handle, checked);
    }

    /** {@return whether the button is on; by default it is off} */
    public boolean isChecked() {
        return nativeIsChecked(handle);
    }

    /** Switches the button on if it is off, and off if it is on. */
    public void toggle() {
        nativeToggle(handle);
    }

    /**
     * Sets the look of the box, the indicator or the thumb, for example a StateElement with a CHECKED state.
     * A box or a thumb is as large as the element's bounds. Null removes it.
     *
     * <p>The box of a Checkbox or a RadioButton keeps half its width free to the edge and to the text. To choose
     * these distances yourself, set null here, pass the StateElement to `setAroundElementsRelative`, and call
     * `setAroundElementsPadding`.
     */
    public void setButtonElement(Element element) {
        buttonElement = copyIfStatesAreShared(element);
        nativeSetStateElement(handle, handleOf(buttonElement));
    }

    /** Sets one colour for both states. */
    @Override
    public void setTextColor(int color) {
        setTextColors(color, color);
    }

    /**
     * Sets the colour of the text while the button is on, and while it is off. By default both are black. A
     * disabled button has a gray text until you set another colour.
     */
    public void setTextColors(int on, int off) {
        nativeSetTextColorOn(handle, on);
        nativeSetTextColorOff(handle, off);
    }

    /** {@return the colour of the text while the button is on} */
    public int getTextColorOn() {
        return nativeGetTextColorOn(handle);
    }

    /** {@return the colour of the text while the button is off} */
    public int getTextColorOff() {
        return nativeGetTextColorOff(handle);
    }

    /**
     * Sets a listener that is called after each change of the state, by the user or by a call. Null removes the
     * listener.
     */
    public void setCheckedStateChangedListener(CheckedStateChangedListener listener) {
        mListener = listener;
        nativeSetCheckedListener(handle, listener);
    }

    /** See {@link #setCheckedStateChangedListener}. */
    public interface CheckedStateChangedListener {
        /** Called when the button was switched on or off. */
        void onCheckedChanged(AbsButton button, boolean checked);
    }

    // Natives. ------------------------------------------------------------------------------------

    native void nativeSetChecked(long handle, boolean checked);
    native boolean nativeIsChecked(long handle);
    native void nativeToggle(long handle);
    native void nativeSetStateElement(long handle, long element);
    native void nativeSetTextColorOn(long handle, int color);
    native int nativeGetTextColorOn(long handle);
    native void nativeSetTextColorOff(long handle, int color);
    native int nativeGetTextColorOff(long handle);
    native void nativeSetCheckedListener(long handle, CheckedStateChangedListener listener);
}
