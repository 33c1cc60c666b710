package kivo.qor.colors;

/** The base of colours in different models. Most methods take ARGB numbers instead. */
public abstract class Color {
    /** The alpha, from 0, invisible, to 255. */
    public final int mAlpha;

    /** Creates a colour with this alpha, from 0 to 255. */
    protected Color(int alpha) {
        mAlpha = alpha;
    }

    /** {@return the model of the colour} */
    public abstract ColorSpec getSpec();
}
