package kivo.multimodalinput.event;

/** An event of the mouse. It is an object of the host, which the engine passes to listeners unread. */
public interface MouseEvent extends MultimodalEvent {}
