package kivo.qor.components;

/**
 * How content resists when it is pulled beyond its end. Percentages are of the component's size. A new object holds
 * zeros and not the defaults. `nativeGetReboundEffectParams` of a component fills it with the present values.
 */
public final class ReboundEffectParams {
    /** How far the content follows the finger, by default 40 percent. From there on it moves more slowly. */
    public int overscrollPercent;
    /** How much of the finger's movement counts from there on, by default 0.6. */
    public float overscrollRate;
    /** How much of the content stays in view, by default 20 percent. */
    public int remainVisiblePercent;
}
