package kivo.qor.components.element;

/** The four numbers that shape a component's shadow. It draws nothing itself. */
public class ShadowElement extends Element {
    public ShadowElement(float elevation, float ambientAlpha, float spotAlpha, float translationY) {
        super(create(elevation, ambientAlpha, spotAlpha, translationY));
    }

    private static long create(float elevation, float ambient, float spot, float translationY) {
        long params = nativeCreatShadowEffect();
        nativeSetShadowEffectParams(params, elevation, ambient, spot, translationY);
        return nativeCreateShadowElement(params);
    }

    /** Parameters that are all 0. They end with the element that they are given to. */
    public static native long nativeCreatShadowEffect();
    public static native void nativeSetShadowEffectParams(
            long params, float elevation, float ambientAlpha, float spotAlpha, float translationY);
    public static native long nativeCreateShadowElement(long params);
    /** The device's switch: 1 on, 0 off, -1 unknown. */
    public static native int nativeGetShadowFeatureEnable();
    /**
     * As much of the device's presets as the arrays hold: size, mode and device of each, and its
     * four parameters.
     */
    public static native void nativeGetShadowEffectConfig(String[] devices, String[] effects);
}
