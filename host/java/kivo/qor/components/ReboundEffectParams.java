package kivo.qor.components;

/** How content resists being pulled beyond its end. Percentages are of the view's size. */
public final class ReboundEffectParams {
    /** From here on the rate slows the content. */
    public int overscrollPercent;
    public float overscrollRate;
    /** So much of the content stays in view. */
    public int remainVisiblePercent;
}
