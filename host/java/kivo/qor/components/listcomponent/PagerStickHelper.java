package kivo.qor.components.listcomponent;

/** Rests an item at the centre. A fling moves by one item. */
public class PagerStickHelper extends StickHelper {
    public PagerStickHelper() {
        super(nativeGetHandle());
    }

    public static native long nativeGetHandle();
}
