#include "qor/element/shadow_element_utils.h"

#include <libxml/parser.h>

#include <initializer_list>
#include <memory>
#include <optional>
#include <string_view>
#include <utility>

#include "base/logger.h"

namespace KIVO::QOR {

namespace {

constexpr char QOR_CONFIG_PATH[] = "/zqv_product/etc/xml/";
constexpr char SYSTEM_FOLDER[] = "/system";
constexpr char QOR_CONFIG_FILE[] = "qor_config.xml";
constexpr char QOR_EFFECT_CONFIG_FILE[] = "shadow_effect_config.xml";

constexpr char LABEL_CONFIG[] = "Config";
constexpr char LABEL_PARAMS[] = "Params";
constexpr char LABEL_SHADOW_PARAM[] = "shadow_param";
constexpr char LABEL_EFFECT_CONFIG[] = "zqv_shadow_effect_config";
constexpr char LABEL_EFFECT_PARAMS[] = "shadow_effect_config";
constexpr char ATTR_NAME[] = "name";
constexpr char ATTR_VALUE[] = "value";
constexpr char SHADOW_PARAMS_NAME[] = "qor_shadowelement_config";
constexpr char SWITCH_NAME[] = "debug_switch";
constexpr char SWITCH_ON[] = "1";

/// What the two configuration files of the device say about shadows: a switch, and a list of
/// presets.
struct Configuration {
    /// The folder in which the paths of the files begin. Empty except in tests.
    std::string rootFolder;
    /// The switch: 1 is on, 0 is off.
    int shadowParamsEnable = ShadowElementUtils::SWITCH_UNKNOWN;
    // The presets. Each has a row in both tables: the devices that it is for, and the shadow.
    ShadowElementUtils::Table deviceInfoList;
    ShadowElementUtils::Table effectInfoList;
};

Configuration& GetConfiguration() {
    static Configuration* const configuration = new Configuration();
    return *configuration;
}

// XML. --------------------------------------------------------------------------------------------

using Document = std::unique_ptr<xmlDoc, decltype([](xmlDoc* doc) { xmlFreeDoc(doc); })>;

/// Returns null, and logs an error, if the file is missing or not valid XML.
Document ReadDocument(const std::string& path) {
    Document document(xmlReadFile(path.c_str(), nullptr,
                                  XML_PARSE_NONET | XML_PARSE_NOERROR | XML_PARSE_NOWARNING));
    if (document == nullptr) {
        LogError("invalid xml file:%s\n", path.c_str());
    }
    return document;
}

bool IsNamed(const xmlNode* node, std::string_view name) {
    return node != nullptr && node->type == XML_ELEMENT_NODE &&
           name == reinterpret_cast<const char*>(node->name);
}

std::vector<const xmlNode*> GetChildren(const xmlNode* parent, std::string_view name) {
    std::vector<const xmlNode*> children;
    for (const xmlNode* child = parent->children; child != nullptr; child = child->next) {
        if (IsNamed(child, name)) {
            children.push_back(child);
        }
    }
    return children;
}

std::optional<std::string> GetAttribute(const xmlNode* node, const char* name) {
    xmlChar* value = xmlGetProp(node, reinterpret_cast<const xmlChar*>(name));
    if (value == nullptr) {
        return std::nullopt;
    }
    std::string text(reinterpret_cast<const char*>(value));
    xmlFree(value);
    return text;
}

/// Returns the values of these attributes, or an empty vector if one of them is missing.
std::vector<std::string> GetAttributes(const xmlNode* node,
                                       std::initializer_list<const char*> names) {
    std::vector<std::string> values;
    for (const char* name : names) {
        std::optional<std::string> value = GetAttribute(node, name);
        if (!value.has_value()) {
            return {};
        }
        values.push_back(std::move(*value));
    }
    return values;
}

// The switch. -------------------------------------------------------------------------------------

/// Reads the switch of one section. If there are several, the last one counts.
void ParseConfigurationItem(const xmlNode* params, Configuration& configuration) {
    for (const xmlNode* param : GetChildren(params, LABEL_SHADOW_PARAM)) {
        const std::optional<std::string> value = GetAttribute(param, ATTR_VALUE);
        if (value.has_value() && GetAttribute(param, ATTR_NAME) == SWITCH_NAME) {
            configuration.shadowParamsEnable = value == SWITCH_ON ? 1 : 0;
            LogDebug("shadowParamsEnable_ is %d", configuration.shadowParamsEnable);
        }
    }
}

/// Reads the switch from the first section for shadows, if there is one.
void ParseQorXmlConfigFile(Configuration& configuration) {
    const Document document =
        ReadDocument(configuration.rootFolder + QOR_CONFIG_PATH + QOR_CONFIG_FILE);
    if (document == nullptr) {
        return;
    }
    const xmlNode* root = xmlDocGetRootElement(document.get());
    if (root == nullptr) {
        LogError("ParseQorXmlConfigFile node is null\n");
        return;
    }
    if (!IsNamed(root, LABEL_CONFIG)) {
        LogError("document of the wrong type, root node != Config\n");
        return;
    }
    for (const xmlNode* params : GetChildren(root, LABEL_PARAMS)) {
        if (GetAttribute(params, ATTR_NAME) == SHADOW_PARAMS_NAME) {
            ParseConfigurationItem(params, configuration);
            return;
        }
    }
}

// The presets. ------------------------------------------------------------------------------------

/// Reads the complete presets. Returns false if the file is missing or not a preset file.
bool ParseShadowEffectConfigXml(const std::string& folder, Configuration& configuration) {
    const Document document = ReadDocument(folder + QOR_CONFIG_PATH + QOR_EFFECT_CONFIG_FILE);
    const xmlNode* root = document != nullptr ? xmlDocGetRootElement(document.get()) : nullptr;
    if (!IsNamed(root, LABEL_EFFECT_CONFIG)) {
        return false;
    }
    for (const xmlNode* preset : GetChildren(root, LABEL_EFFECT_PARAMS)) {
        auto device = GetAttributes(preset, {"size", "mode", "device"});
        auto effect =
            GetAttributes(preset, {"elevation", "ambientAlpha", "spotAlpha", "translationY"});
        if (!device.empty() && !effect.empty()) {
            configuration.deviceInfoList.push_back(std::move(device));
            configuration.effectInfoList.push_back(std::move(effect));
        }
    }
    return true;
}

/// Reads the presets if there are none yet. The file in the system folder is only used if the other
/// one is missing or not a preset file.
const Configuration& GetConfigurationWithPresets() {
    Configuration& configuration = GetConfiguration();
    if (configuration.deviceInfoList.empty() &&
        !ParseShadowEffectConfigXml(configuration.rootFolder, configuration)) {
        ParseShadowEffectConfigXml(configuration.rootFolder + SYSTEM_FOLDER, configuration);
    }
    return configuration;
}

}  // namespace

int ShadowElementUtils::GetShadowFeatureEnable() {
    Configuration& configuration = GetConfiguration();
    if (configuration.shadowParamsEnable == SWITCH_UNKNOWN) {
        ParseQorXmlConfigFile(configuration);
    }
    return configuration.shadowParamsEnable;
}

const ShadowElementUtils::Table& ShadowElementUtils::GetDeviceInfoList() {
    return GetConfigurationWithPresets().deviceInfoList;
}

const ShadowElementUtils::Table& ShadowElementUtils::GetEffectInfoList() {
    return GetConfigurationWithPresets().effectInfoList;
}

void ShadowElementUtils::SetRootFolder(const std::string& folder) {
    GetConfiguration() = Configuration();
    GetConfiguration().rootFolder = folder;
}

}  // namespace KIVO::QOR
