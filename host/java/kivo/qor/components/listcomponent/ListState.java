package kivo.qor.components.listcomponent;

/** The layout pass of a list, as an adornment sees it. Valid during the call that brings it. */
public final class ListState {
    public static final int STEP_START = 1;
    public static final int STEP_LAYOUT = 2;
    public static final int STEP_ANIMATIONS = 4;

    /** The step that comes next. */
    public int layoutStateStep;
    /** The items are laid out as they were before the updates, to see where animations begin. */
    public boolean isInPreLayout;
    public boolean isInListMeasuringState;

    public int listItemCount;
    public int previousLaidLayoutItemCount;
    public int deletedNotLaidItemCountSincePreviousLayout;
    /** Items that are laid out have got other positions. */
    public boolean isDateSetStructureModified;

    public boolean isOperaSimpleAnimations;
    public boolean willOperaPredictiveAnimations;
    public boolean trackOldChangeOwner;

    /** Where a smooth scroll is heading; -1 without one. */
    public int targetScrollPosition;
    /** How far a list that settles has still to go. */
    public int surplusScrollHorizontal;
    public int surplusScrollVertical;

    /** Who had the focus before the pass; -1 for what is not known. */
    public int focusedListItemPosition;
    public long focusedListItemId;
    public int focusedSubChildViewId;
}
