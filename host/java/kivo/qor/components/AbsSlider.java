package kivo.qor.components;

import java.util.function.ToLongFunction;
import kivo.qor.components.element.Element;
import kivo.qor.utils.NativeObject;

/** A progress bar that follows the finger, with a thumb at the end of the progress. */
public abstract class AbsSlider extends ProgressBar {
    public interface Formatter {
        /** Null stands for the digits of the progress. */
        String format(int progress);
    }

    public Formatter mFormatter;

    private Element mThumbElement;  // kept alive: the engine holds only its address

    protected AbsSlider(ToLongFunction<NativeObject> create) {
        super(create);
    }

    /** The thumb is as large as the element's bounds, or 60 by 60 without any. Null removes the thumb. */
    public void setThumbElement(Element element) {
        mThumbElement = withOwnStates(element);
        nativeSetThumbElement(handle, handleOf(mThumbElement));
    }

    /** Makes the text on the thumb, which is black and 25 pixels high. Null removes it. */
    public void setFormatter(Formatter formatter) {
        mFormatter = formatter;
        nativeSetTextFormatter(handle, formatter);
    }

    public native void nativeSetThumbElement(long handle, long element);
    public native void nativeSetTextFormatter(long handle, Formatter formatter);
}
