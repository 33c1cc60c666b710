package kivo.qor.components;

import java.util.function.ToLongFunction;
import kivo.qor.components.element.Element;
import kivo.qor.utils.NativeObject;

/** A progress bar that the user can tap and drag, with a thumb at the end of the progress. */
public abstract class AbsSlider extends ProgressBar {
    Formatter mFormatter;  // read by the engine at every call

    private Element thumbElement;  // kept alive: the engine holds only its address

    /** For a subclass: `create` calls the native that creates the engine's object, and returns its handle. */
    protected AbsSlider(ToLongFunction<NativeObject> create) {
        super(create);
    }

    /**
     * Sets the look of the thumb. It is as large as the element's bounds, or 60 by 60 pixels if these are not
     * set. Null removes the thumb.
     */
    public void setThumbElement(Element element) {
        thumbElement = copyIfStatesAreShared(element);
        nativeSetThumbElement(handle, handleOf(thumbElement));
    }

    /** Sets what makes the text on the thumb, which is black and 25 pixels high. Null removes the text. */
    public void setFormatter(Formatter formatter) {
        mFormatter = formatter;
        nativeSetTextFormatter(handle, formatter);
    }

    /** See {@link #setFormatter}. */
    public interface Formatter {
        /** Returns the text on the thumb for this progress. Null stands for the digits. */
        String format(int progress);
    }

    // Natives. ------------------------------------------------------------------------------------

    native void nativeSetThumbElement(long handle, long element);
    native void nativeSetTextFormatter(long handle, Formatter formatter);
}
