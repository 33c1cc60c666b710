package kivo.qor.components;

/**
 * How content resists when it is pulled beyond its end, for `setReboundEffectParams` of the lists, of ScrollView and of
 * PageSlider. Percentages are of the component's size. A new object holds the defaults.
 */
public final class ReboundEffectParams {
    /** How far the content can be pulled until `overscrollRate` slows it down. */
    public int overscrollPercent = 40;
    /** The factor by which the content moves more slowly from there on. */
    public float overscrollRate = 0.6f;
    /** How much of the content stays in view, however far it is pulled. */
    public int remainVisiblePercent = 20;
}
