package kivo.multimodalinput.event;

/** The host's own object, which the engine hands to listeners unread. */
public interface MouseEvent extends MultimodalEvent {}
