// Lets Java tests read the tables by which the engine applies a style.
#include <jni.h>

#include <string>
#include <vector>

#include "qor/editing/ui_text_field.h"
#include "qor/style/ui_style_properties.h"
#include "qor/widget/badge/ui_event_badge.h"
#include "qor/widget/button/ui_checkbox.h"
#include "qor/widget/button/ui_radio_button.h"
#include "qor/widget/button/ui_switch.h"
#include "qor/widget/pager/ui_page_slider_indicator.h"
#include "qor/widget/picker/ui_picker.h"
#include "qor/widget/picker/ui_time_picker.h"

using namespace KIVO::QOR;

namespace {

template <typename... Components>
std::vector<std::string> GetPropertyNames() {
    std::vector<std::string> names;
    const auto add = [&names](const auto& table) {
        for (const auto& row : table) {
            names.push_back(row.first);
        }
    };
    (add(UIStyles::UIStyleProperties<Components>::attrMethodMap_), ...);
    return names;
}

}  // namespace

/// Returns the names of the style properties of all classes that leave some of them to their host
/// objects.
extern "C" JNIEXPORT jobjectArray JNICALL
Java_kivo_qor_components_StyledComponentsTest_propertyNames(JNIEnv* env, jclass) {
    const std::vector<std::string> names =
        GetPropertyNames<UIComponent, UIText, UITextField, UICheckbox, UIRadioButton, UISwitch,
                         UIPicker, UITimePicker, UIEventBadge, UIPageSliderIndicator>();
    jobjectArray array = env->NewObjectArray(static_cast<jsize>(names.size()),
                                             env->FindClass("java/lang/String"), nullptr);
    for (size_t i = 0; i < names.size(); ++i) {
        jstring name = env->NewStringUTF(names[i].c_str());
        env->SetObjectArrayElement(array, static_cast<jsize>(i), name);
        env->DeleteLocalRef(name);
    }
    return array;
}
