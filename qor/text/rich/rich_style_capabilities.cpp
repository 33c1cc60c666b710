/*
 * Finds the interface of a capability in a style at run time. The interfaces do not derive from
 * RichStyle, so each function casts sideways between two bases of the style's class, which takes a
 * dynamic_cast and the full definition of RichStyle. The result points into the style and must not
 * outlive it. The casts go by the class and not by the capability mask, so SetCapability has no
 * effect on them.
 */
#include "qor/text/rich/rich_style_capabilities.h"

#include "qor/text/rich/rich_style.h"

namespace KIVO::QOR::RichStyleUtils {

UpdatePaintCapability* CastToUpdatePaint(RichStyle* style) {
    return dynamic_cast<UpdatePaintCapability*>(style);
}

AlignmentCapability* CastToAlignment(RichStyle* style) {
    return dynamic_cast<AlignmentCapability*>(style);
}

UpdateLineHeightCapability* CastToUpdateLineHeight(RichStyle* style) {
    return dynamic_cast<UpdateLineHeightCapability*>(style);
}

IndentsCapability* CastToIndents(RichStyle* style) {
    return dynamic_cast<IndentsCapability*>(style);
}

CustomDrawCapability* CastToCustomDraw(RichStyle* style) {
    return dynamic_cast<CustomDrawCapability*>(style);
}

ReplaceMentCapability* CastToReplaceMent(RichStyle* style) {
    return dynamic_cast<ReplaceMentCapability*>(style);
}

ReplaceDrawCapability* CastToReplaceDraw(RichStyle* style) {
    return dynamic_cast<ReplaceDrawCapability*>(style);
}

CustomDrawLineBGCapability* CastToCustomDrawLineBG(RichStyle* style) {
    return dynamic_cast<CustomDrawLineBGCapability*>(style);
}

TabStopCapability* CastToTabStop(RichStyle* style) {
    return dynamic_cast<TabStopCapability*>(style);
}

OnClickCapability* CastToOnClick(RichStyle* style) {
    return dynamic_cast<OnClickCapability*>(style);
}

OnTouchCapability* CastToOnTouch(RichStyle* style) {
    return dynamic_cast<OnTouchCapability*>(style);
}

}  // namespace KIVO::QOR::RichStyleUtils
