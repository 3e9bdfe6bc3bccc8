/*
 * Enters the client's panels and widgets in the class registry under text names and opens them to
 * scripts. Each entry ties a C++ type to its name and, where given, to a base, an interface or an
 * operation that can be called by name. RegisterUi brings in the engine and foundation classes
 * before its own two groups, because many bases named here come from there. RegisterUiScripts runs
 * all of that first and then lets four script registrations work on the one state it was given.
 */
#include "common/Register.h"
#include "engine/Register.h"
#include "ui/Register.h"
#include "ui/hud/ControlPanel.h"
#include "ui/hud/HitNum.h"
#include "ui/hud/RoleHeadPanel.h"
#include "ui/panels/BaseLuaBehaviour.h"
#include "ui/panels/LoadingPanel.h"
#include "ui/panels/PanelManager.h"
#include "ui/panels/UWin.h"
#include "ui/panels/WaitingPanel.h"
#include "ui/text/InlineText.h"
#include "ui/widgets/EventTriggerListener.h"
#include "ui/widgets/GridAndLoop.h"
#include "ui/widgets/MeshEffects.h"
#include "ui/widgets/RendererMasks.h"
#include "ui/widgets/ScrollWidgets.h"
#include "ui/widgets/SmallWidgets.h"
#include "ui/widgets/TweenMultiPosition.h"
#include "ui/widgets/UAutoMask.h"
#include "ui/widgets/UIAndroidInput.h"

namespace {

using Classes = base::ClassRegistry;
using engine::Component;

// A base that belongs to this group is entered before the classes that name it: BaseUI before
// View, View before BaseLuaBehaviour, UWin before UPanel and UAlert. Keep that order when adding a
// panel.
void RegisterPanels() {
    Classes::Register<PanelManager>("PanelManager").Base<Com::Base::BaseKemoBehaviour>();
    Classes::Register<UIEffectObject>("UIEffectObject");
    // The text is the key in the registry, with dots where C++ has namespaces. It is written by
    // hand, so renaming the type does not change it.
    Classes::Register<Com::Core::UI::UISpritLoader>("Com.Core.UI.UISpritLoader");
    Classes::Register<Com::Core::UI::UIRecoverData>("Com.Core.UI.UIRecoverData");
    Classes::Register<BaseUI>("BaseUI").Base<Com::Base::BaseKemoBehaviour>().Interface<Common::IPoolObject>();
    Classes::Register<View>("View").Base<BaseUI>();
    Classes::Register<BaseLuaBehaviour>("BaseLuaBehaviour").Base<View>();
    Classes::Register<LoadingPanel>("LoadingPanel").Base<BaseUI>();
    Classes::Register<WaitingPanel>("WaitingPanel").Base<BaseUI>();
    Classes::Register<TipsPanel>("TipsPanel").Base<BaseUI>();
    Classes::Register<UPanelTitle>("UPanelTitle").Base<BaseUI>();
    Classes::Register<UWin>("UWin").Base<BaseUI>();
    Classes::Register<UPanel>("UPanel").Base<UWin>();
    Classes::Register<UAlert>("UAlert").Base<UWin>();
    Classes::Register<ControlPanel>("ControlPanel").Base<BaseUI>();
    Classes::Register<HitNum>("HitNum").Base<BaseUI>();
    // The operation is bound by its text, so a rename of the method must leave the string
    // "OnQuestClick" as it is for whoever calls it by name.
    Classes::Register<RoleHeadPanel>("RoleHeadPanel")
        .Base<BaseUI>()
        .Operation("OnQuestClick", &RoleHeadPanel::OnQuestClick);
}

// The bases of these widgets are engine types such as Component, Toggle and Mask, none of which is
// entered here; RegisterUi sees to them beforehand.
void RegisterWidgets() {
    Classes::Register<ClickEventTrigger>("ClickEventTrigger").Base<Component>();
    Classes::Register<UToggle>("UToggle").Base<engine::Toggle>();
    Classes::Register<UToggleGroup>("UToggleGroup").Base<engine::ToggleGroup>();
    Classes::Register<Client::ButtonRule>("Client.ButtonRule").Base<Component>();
    Classes::Register<UIModelContrl>("UIModelContrl").Base<Component>();
    Classes::Register<UIAndroidInput>("UIAndroidInput").Base<Component>();
    Classes::Register<UIFixSize>("UIFixSize").Base<Component>();
    Classes::Register<UIEventFunc>("UIEventFunc")
        .Base<Component>()
        .Operation("SetActiveReverse", &UIEventFunc::SetActiveReverse);
    Classes::Register<TweenMultiPosition>("TweenMultiPosition").Base<engine::UITweener>();

    Classes::Register<UAutoMask>("UAutoMask").Base<engine::MaskableGraphic>();
    Classes::Register<UMask>("UMask").Base<engine::Mask>();
    Classes::Register<UEffectMask>("UEffectMask").Base<engine::Mask>();
    Classes::Register<URectMask>("URectMask").Base<Component>();
    Classes::Register<UIPanelMaterialCache>("UIPanelMaterialCache").Base<Component>();

    Classes::Register<UIPageScroll>("UIPageScroll").Base<Component>();
    Classes::Register<UIVelocityScroll>("UIVelocityScroll").Base<Component>();
    Classes::Register<UISiblingScroll>("UISiblingScroll").Base<Component>();
    Classes::Register<UIArrawScroll>("UIArrawScroll").Base<Component>();
    Classes::Register<GridAndLoop>("GridAndLoop").Base<Component>();

    Classes::Register<InlineManager>("InlineManager").Base<Component>();
    Classes::Register<InlineText>("InlineText").Base<engine::Text>();
    Classes::Register<Com::Core::UI::UText>("Com.Core.UI.UText").Base<engine::Text>();
    Classes::Register<TextSpacing>("TextSpacing").Base<Component>();
    Classes::Register<QV::Gradient>("QV.Gradient").Base<Component>();
}

} // namespace

void RegisterUi() {
    engine::RegisterEngine();
    Common::RegisterFoundation();
    RegisterPanels();
    RegisterWidgets();
}

// Runs the class registration itself, so a caller need not have done so; this relies on RegisterUi
// bearing repetition.
void RegisterUiScripts(script::State& state) {
    RegisterUi();
    RegisterBaseUIScripts(state);
    RegisterPanelManagerScripts(state);
    RegisterUICharacterScripts(state);
    RegisterWidgetScripts(state);
}
