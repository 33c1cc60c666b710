package kivo.qor.text;

import java.util.ArrayList;
import java.util.List;

/** Finds the addresses and telephone numbers in a text. */
public final class LinkRecognizer {
    // Categories, and bits of a mask.
    public static final int WEB_URL = 1;
    public static final int EMAIL_ADDRESS = 2;
    public static final int PHONE_NUMBER = 4;
    public static final int MAP_ADDRESS = 8;

    public record Link(int category, int start, int end, String target) {}

    private LinkRecognizer() {}

    public static List<Link> recognizeLinks(String text, int mask) {
        String[] found = nativeRecognizeLinks(text, mask);
        List<Link> links = new ArrayList<>();
        for (int i = 0; found != null && i < found.length; i += 4) {
            links.add(new Link(Integer.parseInt(found[i]), Integer.parseInt(found[i + 1]),
                    Integer.parseInt(found[i + 2]), found[i + 3]));
        }
        return links;
    }

    /** Category, start, end and target of each link, in the order of the text. Null for none. */
    public static native String[] nativeRecognizeLinks(String text, int mask);
}
