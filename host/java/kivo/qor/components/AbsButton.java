package kivo.qor.components;

import java.util.function.ToLongFunction;
import kivo.qor.components.element.Element;
import kivo.qor.utils.NativeObject;

/**
 * A button that is checked or not. Its element and the colour of its text show which. A tap calls the clicked
 * listener first, when `isChecked` still returns the old state.
 */
public abstract class AbsButton extends Button {
    public CheckedStateChangedListener mListener;

    /** Kept alive here: the engine holds only its address. */
    private Element mButtonElement;

    protected AbsButton(ToLongFunction<NativeObject> create) {
        super(create);
    }

    public void setChecked(boolean checked) {
        nativeSetChecked(handle, checked);
    }

    public boolean isChecked() {
        return nativeIsChecked(handle);
    }

    /** The box, the indicator or the thumb. Null leaves none. */
    public void setButtonElement(Element element) {
        mButtonElement = withOwnStates(element);
        nativeSetStateElement(handle, handleOf(mButtonElement));
    }

    /** For both states. */
    @Override
    public void setTextColor(int color) {
        setTextColors(color, color);
    }

    /** The text's colour while the button is checked, and while it is not. */
    public void setTextColors(int on, int off) {
        nativeSetTextColorOn(handle, on);
        nativeSetTextColorOff(handle, off);
    }

    public void setCheckedStateChangedListener(CheckedStateChangedListener listener) {
        mListener = listener;
        nativeSetCheckedListener(handle, listener);
    }

    public interface CheckedStateChangedListener {
        /** After each change, whether by a tap or by a call. */
        void onCheckedChanged(AbsButton button, boolean checked);
    }

    public native void nativeSetChecked(long handle, boolean checked);
    public native boolean nativeIsChecked(long handle);
    public native void nativeToggle(long handle);
    public native void nativeSetStateElement(long handle, long element);
    public native void nativeSetTextColorOn(long handle, int color);
    public native int nativeGetTextColorOn(long handle);
    public native void nativeSetTextColorOff(long handle, int color);
    public native int nativeGetTextColorOff(long handle);
    public native void nativeSetCheckedListener(long handle, CheckedStateChangedListener listener);
}
