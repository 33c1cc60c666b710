package kivo.multimodalinput.event;

/** Spoken words that were recognized. The desktop has no service for them, so none arrives. */
public final class SpeechEvent implements MultimodalEvent {
    /** When they were spoken, by the service's clock. */
    public long time;
    /** How the words were matched. */
    public int action;
    /** Further details of the action. */
    public String actionProperty;
    /** The service's number for the situation in which they were spoken. */
    public int scene;
    /** The service's number for its mode. */
    public int mode;
}
