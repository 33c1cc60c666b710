package kivo.qor.components.listcomponent;

/**
 * What a ListAdornment learns about the layout of a list. Use it only during the call. The engine sets the fields by
 * their names, so these stay, even the misspelt ones.
 */
public final class ListState {
    /** The next layout has not begun. */
    public static final int STEP_START = 1;
    /** The items are about to be laid out. */
    public static final int STEP_LAYOUT = 2;
    /** The item animations are about to begin. */
    public static final int STEP_ANIMATIONS = 4;

    /** The step that comes next: one of the STEP constants. */
    public int layoutStateStep;
    /** Set while the items are laid out as before a change of the data, to find out where animations begin. */
    public boolean isInPreLayout;
    /** Set while the items are laid out only to find the size of the list. */
    public boolean isInListMeasuringState;

    /** The number of items that the provider has. */
    public int listItemCount;
    /** The number of items in the last complete layout. */
    public int previousLaidLayoutItemCount;
    /** How many items that were out of view have been removed since the last layout. */
    public int deletedNotLaidItemCountSincePreviousLayout;
    /** Set if items in the layout have got other positions. */
    public boolean isDateSetStructureModified;

    /** Set if this layout animates the items. */
    public boolean isOperaSimpleAnimations;
    /** Set if this layout also finds out where items come from and where they go. */
    public boolean willOperaPredictiveAnimations;
    /** Set if changed items are animated with two components. */
    public boolean trackOldChangeOwner;

    /** The position to which the list is scrolling smoothly, or -1. */
    public int targetScrollPosition;
    /** How many pixels the list still has to scroll sideways until it comes to rest. */
    public int surplusScrollHorizontal;
    /** How many pixels the list still has to scroll up or down until it comes to rest. */
    public int surplusScrollVertical;

    /** The position of the item that had the focus before the layout, or -1. */
    public int focusedListItemPosition;
    /** The id of the item that had the focus before the layout, or -1. */
    public long focusedListItemId;
    /** The id of the component in that item that had the focus, or -1. */
    public int focusedSubChildViewId;
}
