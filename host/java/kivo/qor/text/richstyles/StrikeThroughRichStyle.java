package kivo.qor.text.richstyles;

/** A line through its characters. */
public final class StrikeThroughRichStyle extends RichStyle {
    public StrikeThroughRichStyle() {
        super(nativeCreateStrikeThroughRichStyle());
    }

    public static native long nativeCreateStrikeThroughRichStyle();
}
