/*
 * Tests how the shadow configuration is read from XML files, and how an element shares its
 * parameters with the host. The configuration is one object for the whole process, so the fixture
 * gives each test a temporary root folder and resets what was read before. Tests write files below
 * that folder and then call the static getters, which read lazily: the order of writing and
 * calling decides what is found.
 */
#include "qor/element/shadow_element.h"

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <string>
#include <tuple>
#include <utility>

#include "gtest/gtest.h"

namespace KIVO::QOR {
namespace {

using Table = ShadowElementUtils::Table;

constexpr char SWITCH_FILE[] = "/zqv_product/etc/xml/qor_config.xml";
constexpr char PRESET_FILE[] = "/zqv_product/etc/xml/shadow_effect_config.xml";

class ShadowConfiguration : public testing::Test {
protected:
    // mkdtemp replaces the X characters in root_ itself, so afterwards root_ names the real
    // folder.
    ShadowConfiguration() { ShadowElementUtils::SetRootFolder(mkdtemp(root_.data())); }
    ~ShadowConfiguration() override {
        ShadowElementUtils::SetRootFolder("");
        std::filesystem::remove_all(root_);
    }

    void Write(const std::string& path, const std::string& text) {
        // The paths begin with a slash, so they are appended as text. The path operator / would
        // drop root_ in front of an absolute path.
        std::filesystem::create_directories(std::filesystem::path(root_ + path).parent_path());
        std::ofstream(root_ + path) << text;
    }

    static std::string Params(const std::string& name, const std::string& content) {
        return "<Params name='" + name + "'>" + content + "</Params>";
    }
    static std::string Switch(const std::string& value) {
        return "<shadow_param name='debug_switch' value='" + value + "'/>";
    }
    /// Returns a file with two presets. The first is incomplete: it has no translationY.
    static std::string Presets(const std::string& size) {
        return "<zqv_shadow_effect_config>\n"
               "<shadow_effect_config size='no' mode='m' device='d' elevation='1' ambientAlpha='2'"
               " spotAlpha='3'/>\n"
               "<shadow_effect_config size='" +
               size +
               "' mode='dark' device='tv' elevation='4.50' ambientAlpha='x' spotAlpha=''"
               " translationY='-7'/>\n"
               "</zqv_shadow_effect_config>";
    }

    std::string root_ = testing::TempDir() + "shadowXXXXXX";
};

TEST_F(ShadowConfiguration, LastSwitchOfFirstShadowSectionCounts) {
    const std::string shadow = "qor_shadowelement_config";
    // The expected value is 1 for on, 0 for off, and -1 if there is no valid switch. Any text but
    // "1" means off.
    const std::pair<std::string, int> cases[] = {
        {Params(shadow, Switch("1")), 1},
        {Params(shadow, Switch("01")), 0},
        {Params(shadow, Switch("1") + Switch("0")), 0},
        {Params("other", Switch("0")) + Params(shadow, Switch("1")) + Params(shadow, Switch("0")),
         1},
        {Params(shadow, "<shadow_param name='debug_switch'/><shadow_param name='x' value='1'/>"),
         -1},
    };
    for (const auto& [content, expected] : cases) {
        ShadowElementUtils::SetRootFolder(root_);  // forgets the last case
        Write(SWITCH_FILE, "<Config>" + content + "</Config>");
        EXPECT_EQ(ShadowElement::GetShadowFeatureEnable(), expected) << content;
    }
}

TEST_F(ShadowConfiguration, SwitchIsReadUntilFirstSuccess) {
    const auto logOfFailure = [] {
        testing::internal::CaptureStdout();
        EXPECT_EQ(ShadowElement::GetShadowFeatureEnable(), -1);
        return testing::internal::GetCapturedStdout();
    };
    // The message brings one newline itself, and the logger adds the second.
    EXPECT_TRUE(logOfFailure().ends_with("invalid xml file:" + root_ + SWITCH_FILE + "\n\n"));
    Write(SWITCH_FILE, "<Other/>");
    EXPECT_TRUE(logOfFailure().ends_with("document of the wrong type, root node != Config\n\n"));

    // The first pass stores 1. After that the value is no longer -1, so the 0 in the rewritten
    // file is not seen.
    for (const char* value : {"1", "0"}) {  // the second value is not read any more
        Write(SWITCH_FILE,
              "<Config>" + Params("qor_shadowelement_config", Switch(value)) + "</Config>");
        EXPECT_EQ(ShadowElement::GetShadowFeatureEnable(), 1);
    }
}

TEST_F(ShadowConfiguration, OnlyCompletePresetsAreRead) {
    // An empty list is not kept as a result, so the next call looks for the files again.
    EXPECT_TRUE(ShadowElement::GetEffectInfoList().empty());
    Write(PRESET_FILE, Presets("s"));
    // Not read, since the first file is valid.
    Write(std::string("/system").append(PRESET_FILE), Presets("system"));
    // Values stay text, so "4.50" keeps its zero, and "x" and an empty value are accepted. Only a
    // missing attribute drops a preset, and then from both tables, which keeps their rows paired.
    EXPECT_EQ(ShadowElement::GetEffectInfoList(), (Table{{"4.50", "x", "", "-7"}}));
    EXPECT_EQ(ShadowElement::GetDeviceInfoList(), (Table{{"s", "dark", "tv"}}));
}

TEST_F(ShadowConfiguration, SystemFolderReplacesInvalidPresetFile) {
    // Well-formed XML, but its root has the wrong name, which counts as a failure just like a
    // missing file.
    Write(PRESET_FILE, "<Config/>");
    Write(std::string("/system").append(PRESET_FILE), Presets("system"));
    EXPECT_EQ(ShadowElement::GetDeviceInfoList(), (Table{{"system", "dark", "tv"}}));
}

TEST(ShadowElement, ReturnsParametersThatHostChanges) {
    auto* params = new ShadowElement::ShadowStyleParams();  // `shadow` deletes them
    ShadowElement shadow(params);
    shadow.SetShadowEffectParams(1, 2, 3, 4);
    // Overwrites only the first of the values 1, 2, 3, 4, through the host's pointer.
    params->elevation = 9;
    EXPECT_EQ(std::tuple(shadow.GetElevation(), shadow.GetAmbientAlpha(), shadow.GetSpotAlpha(),
                         shadow.GetTranslationY()),
              std::tuple(9, 2, 3, 4));
}

TEST(ShadowElement, ReturnsZeroWithoutParameters) {
    ShadowElement empty(nullptr);
    empty.SetShadowEffectParams(1, 2, 3, 4);
    EXPECT_EQ(empty.GetElevation(), 0);
}

}  // namespace
}  // namespace KIVO::QOR
