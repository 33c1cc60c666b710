package kivo.qor.search;

/** What a row shows, and a user changes: the application's own data. */
final class Item {
    final int id;
    /** That stands in the row by itself; null for a plain row. */
    final Part part;
    /** Whether it was the first one. */
    boolean leads;
    String text;
    boolean on;
    boolean enabled = true;
    boolean shown = true;
    /** Whether its control asks for the focus as soon as it shows the item. */
    boolean asks;
    int value;

    Item(int id, Part part) {
        this.id = id;
        this.part = part;
        text = "text " + id;
        on = id % 3 == 0;
        value = id * 7 % 40;
    }
}
