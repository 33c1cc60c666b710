#include "qor/element/crop_element.h"

namespace KIVO::QOR {

void CropElement::CropElementSharedProps::CopyFrom(const CropElementSharedProps& from) {
    SetAutoMirror(from.GetAutoMirror());
    orientation = from.orientation;
    alignment = from.alignment;
    initialRank = from.initialRank;
}

CropElement::CropElementSharedProps* CropElement::SetSharedProps(CropElementSharedProps* props,
                                                                 bool copy) {
    if (!props_.ReplaceProps(props, copy)) {
        return props;  // they are in use already
    }
    CropElementSharedProps* inUse = props_.Get();
    SetRank(inUse->initialRank);
    Invalidate();
    return inUse;
}

bool CropElement::SetInitialRank(int rank) {
    if (rank == props_->initialRank || !SetRank(rank)) {
        return false;
    }
    props_->initialRank = rank;
    return true;
}

bool CropElement::OnRankChange(int rank) {
    Element::OnRankChange(rank);
    Invalidate();  // SetRank has done so already, but hosts may rely on the second call
    return true;
}

}  // namespace KIVO::QOR
