package kivo.multimodalinput.event;

/** An event of the mouse. It has no values of its own. */
public interface MouseEvent extends MultimodalEvent {}
