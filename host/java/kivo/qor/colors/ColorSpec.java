package kivo.qor.colors;

/** The models of colours. The engine reads their ordinals. */
public enum ColorSpec {
    /** An unknown model. */
    UNKNOWN,
    /** Red, green and blue. */
    RGB,
    /** Cyan, magenta, yellow and black. */
    CMYK,
    /** Hue, saturation and value. */
    HSV,
    /** Hue, saturation and lightness. */
    HSL,
    /** A model of your own. */
    USER_DEFINED
}
