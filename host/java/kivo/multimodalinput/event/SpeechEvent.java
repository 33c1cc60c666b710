package kivo.multimodalinput.event;

/** Spoken words. The engine fills the fields. */
public final class SpeechEvent implements MultimodalEvent {
    public long time;
    public int action;
    public String actionProperty;
    public int scene;
    public int mode;
}
