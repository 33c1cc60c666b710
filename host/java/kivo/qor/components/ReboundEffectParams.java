package kivo.qor.components;

/**
 * How content resists when it is pulled beyond its end. Percentages are of the component's size. A new object holds
 * zeros and not the defaults. `nativeGetReboundEffectParams` of a component fills it with the present values.
 */
public final class ReboundEffectParams {
    /** How far the content can be pulled until `overscrollRate` slows it down, by default 40 percent. */
    public int overscrollPercent;
    /** The factor by which the content moves more slowly from there on, by default 0.6. */
    public float overscrollRate;
    /** How much of the content stays in view, however far it is pulled, by default 20 percent. */
    public int remainVisiblePercent;
}
