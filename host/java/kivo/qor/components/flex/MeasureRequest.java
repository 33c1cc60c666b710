package kivo.qor.components.flex;

/** What the content is offered along one axis. */
public interface MeasureRequest {
    int UNSPECIFIED = 0;
    int EXACTLY = 0x40000000;
    int AT_MOST = 0x80000000;

    /** One of the three modes, joined with the pixels. */
    int spec();

    /** The most that there is room for. */
    default int limit() {
        int mode = spec() & (EXACTLY | AT_MOST);
        return mode == UNSPECIFIED ? Integer.MAX_VALUE : spec() & ~mode;
    }
}
