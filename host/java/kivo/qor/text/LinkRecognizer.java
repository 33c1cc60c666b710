package kivo.qor.text;

import java.util.ArrayList;
import java.util.List;
import kivo.qor.utils.NativeLibraries;

/** Finds the web addresses, e-mail addresses, telephone numbers and postal addresses in a text. */
public final class LinkRecognizer {
    static {
        NativeLibraries.loadOnce();
    }

    /** A web address. The constants can be joined with `|`. */
    public static final int WEB_URL = 1;
    /** An e-mail address. */
    public static final int EMAIL_ADDRESS = 2;
    /** A telephone number. */
    public static final int PHONE_NUMBER = 4;
    /** A postal address. */
    public static final int MAP_ADDRESS = 8;

    /**
     * A link that was found: its category, its characters from `start` up to, but without, `end`, and its address, for
     * example with `mailto:` before it.
     */
    public record Link(int category, int start, int end, String target) {}

    private LinkRecognizer() {}

    /** Returns the links of the categories in `mask`, in the order of the text. */
    public static List<Link> recognizeLinks(String text, int mask) {
        String[] found = nativeRecognizeLinks(text, mask);
        List<Link> links = new ArrayList<>();
        for (int i = 0; found != null && i < found.length; i += 4) {  // four strings for each link
            links.add(new Link(Integer.parseInt(found[i]), Integer.parseInt(found[i + 1]),
                    Integer.parseInt(found[i + 2]), found[i + 3]));
        }
        return links;
    }

    // Natives. ------------------------------------------------------------------------------------

    static native String[] nativeRecognizeLinks(String text, int mask);
}
