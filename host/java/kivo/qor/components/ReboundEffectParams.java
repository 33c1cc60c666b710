package kivo.qor.components;

/** How content resists being pulled beyond its end. Percentages are of the view's size. */
public final class ReboundEffectParams {
    /** Content that is pulled further than this moves by `overscrollRate` of the finger's movement. */
    public int overscrollPercent;
    public float overscrollRate;
    /** At least this much of the content stays in view. */
    public int remainVisiblePercent;
}
