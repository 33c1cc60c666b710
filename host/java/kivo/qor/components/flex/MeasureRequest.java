package kivo.qor.components.flex;

/** The width, or the height, that the parent offers to the content. */
public interface MeasureRequest {
    /** The content may have any length. */
    int UNSPECIFIED = 0;
    /** The content has to have exactly this length. */
    int EXACTLY = 0x40000000;
    /** The content may have up to this length. */
    int AT_MOST = 0x80000000;

    /** {@return one of the three modes, joined with the length in pixels} */
    int spec();

    /** {@return the greatest length in pixels, or `Integer.MAX_VALUE` if there is no limit} */
    default int limit() {
        int mode = spec() & (EXACTLY | AT_MOST);
        return mode == UNSPECIFIED ? Integer.MAX_VALUE : spec() & ~mode;
    }
}
