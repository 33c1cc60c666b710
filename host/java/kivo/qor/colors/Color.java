package kivo.qor.colors;

/** A colour of some model. */
public abstract class Color {
    /** From 0 to 255. */
    public final int mAlpha;

    protected Color(int alpha) {
        mAlpha = alpha;
    }

    public abstract ColorSpec getSpec();
}
