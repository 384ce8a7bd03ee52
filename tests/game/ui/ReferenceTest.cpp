#include <filesystem>
#include <map>
#include <set>

#include "engine/core/Fields.h"
#include "engine/files/Resources.h"
#include "engine/templates/TreeBuilder.h"
#include "tests/game/ui/UiTesting.h"

namespace {
bool IsSet(const FieldInfo& field, const Component& component) {
    const void* value = field.In(&component);
    return field.type->kind == TypeKind::Node ? bool(*static_cast<const Ref<Node>*>(value))
                                              : field.type->getComponent(value) != nullptr;
}

/// Parts of a scene refer to their neighbours, so a scene is created as a whole.
std::vector<Ref<Node>> Make(const std::filesystem::path& file) {
    std::string name = file.lexically_relative("build/package").replace_extension().string();
    if (file.extension() == Resources::k_template) return {FindTemplate(name)->Prototype()};
    if (file.extension() != Resources::k_scene) return {};
    TreeBuilder builder(
        name, [](std::string_view each) { return Resources::LoadJson(each, Resources::k_template); });
    std::vector<Json> nodes;
    for (const Json& node : Resources::LoadJson(name, Resources::k_scene).Items())
        nodes.push_back(builder.Flatten(node));
    return builder.Build(nodes, nullptr);
}
}  // namespace

/// If no template has a part of a screen, the code would wait for it forever.
TEST_F(GameScreen, EveryReferenceThatCodeNeedsIsSetInSomeTemplate) {
    std::map<std::string, bool> isAnywhere;  // by class and field
    auto look = [&](Node& node) {
        for (const Component* component : node.Components())
            for (const FieldInfo& field : component->GetType().fields().All())
                if (field.type->kind == TypeKind::Node || field.type->kind == TypeKind::Component)
                    isAnywhere[std::string(component->GetType().name) + "." + field.name] |=
                        IsSet(field, *component);
    };
    for (const auto& file : std::filesystem::recursive_directory_iterator("build/package"))
        for (const Ref<Node>& top : Make(file.path())) {
            ASSERT_TRUE(top) << file.path();
            top->ForEachInTree(true, look);
        }
    const std::set<std::string> k_withoutIt{
        // These work without it.
        "Component_AutoSaveData.Mask",
        "Component_AutoSaveData.container",
        "Component_BaseAnimTween.m_owner",
        "Component_FogArea.InfoIcon",
        "Component_KeyIndicator.particleSystem",
        "Component_LevelMergeRequiresOverlap.Off",
        "Component_NGUI_BuildMenu.StarsNote",
        "Component_NGUI_DrawnObjectIcon.m_drawInFrontOf",
        "Component_NGUI_ModalConfirmPurchase.Button_Blue",
        "Component_NGUI_ModalConfirmPurchase.Button_Orange",
        "Component_NGUI_ModalConfirmPurchase.ScrollView",
        "Component_NGUI_ModalDialog2ButtonPlain.Button_Blue",
        "Component_NGUI_ModalDialog2ButtonPlain.Button_Orange",
        "Component_NGUI_ModalDialog2ButtonPlain.ScrollView",
        "Component_NGUI_ModalDialog_ThreeButton_Obj.Button_Blue",
        "Component_NGUI_ModalDialog_ThreeButton_Obj.Button_Orange",
        "Component_NGUI_ModalDialog_ThreeButton_Obj.ScrollView",
        "ForbiddenHarvest_Component.StatusGO",
        "Localization_TextObjectToggler.richText",
        "MapLocationView.Challenge",
        "Modal_TimedBonus.Discount",
        "Modal_TimedBonus.DiscountBadge",
        "PlusDragonPowerInfo.PremiumCoseLabel",
        "PlusDragonPowerInfo.ResourceCostLabel",
        "PlusDragonPowerInfo.ScoreCostLabel",
        "TabletSupport.mobileSprite",
        "TabletSupport.padSprite",
        "UIFeatureSteamPunk.Count",
        "UiButton.moved",
        "UiPressScale.target",
    };
    for (const auto& [name, isSet] : isAnywhere)
        if (!isSet) EXPECT_TRUE(k_withoutIt.contains(name)) << name << " is never set";
}
