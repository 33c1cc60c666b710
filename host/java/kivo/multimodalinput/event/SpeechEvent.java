package kivo.multimodalinput.event;

/** Spoken words that a service has recognized. The desktop has no such service, so this event never arrives. */
public final class SpeechEvent implements MultimodalEvent {
    /** When the words were spoken, by the service's clock. */
    public long time;
    /** The service's number for the way in which the words were matched. */
    public int action;
    /** Further details of `action`. */
    public String actionProperty;
    /** The service's number for the situation in which the words were spoken. */
    public int scene;
    /** The service's number for its mode. */
    public int mode;
}
