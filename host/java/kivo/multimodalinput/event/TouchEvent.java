package kivo.multimodalinput.event;

/** The host's own object, which the engine hands to listeners unread. */
public interface TouchEvent extends MultimodalEvent {
    /** Of the actions that a listener is given, the two that end a touch. */
    int UP = 2;
    int CANCEL = 6;
}
