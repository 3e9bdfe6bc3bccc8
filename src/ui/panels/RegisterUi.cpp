/*
 * Enters the UI classes in the class registry with their names and bases, then gives scripts
 * access to BaseUI and PanelManager. RegisterUiScripts runs RegisterUi first, so the native
 * classes are known before their script side is built. A Lua function passed for a new panel goes
 * through WithNode, which turns it into the callback that GetCreatePanel takes. The manager calls
 * the callback with a panel, and the script gets that panel's node.
 */
#include "common/Register.h"
#include "engine/canvas/ScrollRect.h"
#include "engine/canvas/Widgets.h"
#include "script/binding/State.h"
#include "ui/Register.h"
#include "ui/hud/ControlPanel.h"
#include "ui/hud/HitNum.h"
#include "ui/hud/RoleHeadPanel.h"
#include "ui/panels/LoadingPanel.h"
#include "ui/panels/PanelKeyValue.h"
#include "ui/panels/PanelManager.h"
#include "ui/panels/UWin.h"
#include "ui/panels/WaitingPanel.h"
#include "ui/widgets/UIAndroidInput.h"

// The foundation is registered before the UI adds its own classes. Within the list a class stands
// after its base, as BaseUI does before the panels and UWin before UAlert; a new class should keep
// to that order.
void RegisterUi() {
    using Classes = base::ClassRegistry;
    Common::RegisterFoundation();
    Classes::Register<PanelManager>("PanelManager").Base<Com::Base::BaseKemoBehaviour>();
    // The pool interface is stated once, on BaseUI, and the panels derived from it do not repeat
    // it.
    Classes::Register<BaseUI>("BaseUI").Base<Com::Base::BaseKemoBehaviour>().Interface<Common::IPoolObject>();
    Classes::Register<LoadingPanel>("LoadingPanel").Base<BaseUI>();
    Classes::Register<WaitingPanel>("WaitingPanel").Base<BaseUI>();
    Classes::Register<UPanelTitle>("UPanelTitle").Base<BaseUI>();
    Classes::Register<UWin>("UWin").Base<BaseUI>();
    // Reaches BaseUI through UWin, so it is two steps away from it rather than one.
    Classes::Register<UAlert>("UAlert").Base<UWin>();
    Classes::Register<ControlPanel>("ControlPanel").Base<BaseUI>();
    Classes::Register<HitNum>("HitNum").Base<BaseUI>();
    Classes::Register<RoleHeadPanel>("RoleHeadPanel").Base<BaseUI>();
    // Derives straight from the engine's component and is no BaseUI, so the script functions bound
    // to BaseUI below are not meant for it.
    Classes::Register<UIAndroidInput>("UIAndroidInput").Base<engine::Component>();
}

// The function is taken by value and copied into the callback, so the callback does not depend on
// the arguments of the script call that supplied it.
static PanelManager::OnPanel WithNode(script::LuaFunction func) {
    return [func](BaseUI* ui) { func.Call(ui->GetNode()); };
}

// Registers the native classes itself, so one call sets up both sides.
void RegisterUiScripts(script::State& state) {
    using engine::Node;
    using script::LuaFunction;
    RegisterUi();
    // Goes into Lua's global table; the layer arguments below arrive as plain ints, which scripts
    // can take from this enum.
    state.GetModule("_G").Enum<UI_LAYER>("UI_LAYER");

    // The names in quotes are what scripts write, so changing one, even the spelling of panleType,
    // breaks the scripts that use it. GetObjComponent takes the component type as text. PlayTween
    // needs Over because the method name alone does not say which overload is meant, and the form
    // without arguments is the one bound.
    state.GetClass<BaseUI>("BaseUI")
        .Variable("id", &BaseUI::id)
        .Variable("panleType", &BaseUI::panleType)
        .Variable("panelName", &BaseUI::panelName)
        .Variable("isRender", &BaseUI::isRender)
        .Function("GetObjComponent", [](BaseUI& ui, const std::string& key,
                                        std::string_view type) { return ui.GetObjComponent(key, type); })
        .Function("GetGameObject", &BaseUI::GetGameObject)
        .Function("GetButton", &BaseUI::GetButton)
        .Function("GetToggle", &BaseUI::GetToggle)
        .Function("GetText", &BaseUI::GetText)
        .Function("GetInputField", &BaseUI::GetInputField)
        .Function("GetImage", &BaseUI::GetImage)
        .Function("GetDropdown", &BaseUI::GetDropdown)
        .Function("GetSlider", &BaseUI::GetSlider)
        .Function("GetScrollRect", &BaseUI::GetScrollRect)
        .Function("GetRectTransform", &BaseUI::GetRectTransform)
        .Function("AddGameObject", &BaseUI::AddGameObject)
        .Function("SetRender", &BaseUI::SetRender)
        .Function("PlayTween", script::Over<void()>(&BaseUI::PlayTween))
        .Function("DestroyUI", &BaseUI::DestroyUI);

    // A panel is named by its name or its number. The layer, the position's reset and the parent may be left out.
    state.GetClass<PanelManager>("PanelManager")
        .Function(
            "CreatePanel",
            [](PanelManager& panels, PanelKey key, int layer, LuaFunction func, std::optional<bool> reset,
               std::optional<Node*> parent) {
                // The int is cast to UI_LAYER without a range check, so a script has to pass a
                // value of the enum. An omitted reset means true and an omitted parent means null.
                // The number that GetCreatePanel returns is not passed on.
                panels.GetCreatePanel(key, static_cast<UI_LAYER>(layer), WithNode(func), false, reset.value_or(true),
                                      parent.value_or(nullptr));
            },
            [](PanelManager& panels, PanelKey key, LuaFunction func, std::optional<bool> reset,
               std::optional<Node*> parent) {
                // Without a layer the panel goes to MIDDLE; the defaults for reset and parent are
                // those of the longer form.
                panels.GetCreatePanel(key, UI_LAYER::MIDDLE, WithNode(func), false, reset.value_or(true),
                                      parent.value_or(nullptr));
            })
        .Function(
            "ClonePanel",
            [](PanelManager& panels, PanelKey key, int layer, LuaFunction func, std::optional<bool> reset,
               std::optional<Node*> parent) {
                // The true after the callback asks for a copy, and its number is returned to the
                // script, which CreatePanel does not do.
                return panels.GetCreatePanel(key, static_cast<UI_LAYER>(layer), WithNode(func), true,
                                             reset.value_or(true), parent.value_or(nullptr));
            },
            [](PanelManager& panels, PanelKey key, LuaFunction func, std::optional<bool> reset,
               std::optional<Node*> parent) {
                // A copy without a layer is sent with INVALID instead of MIDDLE, so
                // ClonePanel(key, func) and CreatePanel(key, func) differ in the layer too.
                return panels.GetCreatePanel(key, UI_LAYER::INVALID, WithNode(func), true, reset.value_or(true),
                                             parent.value_or(nullptr));
            })
        .Function("GetPanel", &PanelManager::GetPanel)
        .Function("IsCreated", [](PanelManager& panels, PanelKey key) { return panels.IsCreated(key); })
        .Function("IsActive", &PanelManager::IsActive)
        .Function("IsHide", &PanelManager::IsHide)
        .Function("ActivePanel", [](PanelManager& panels, PanelKey key,
                                    std::optional<bool> active) { panels.ActivePanel(key, active.value_or(true)); })
        .Function("HidePanel", &PanelManager::HidePanel)
        .Function("ClosePanel", script::Over<void(const PanelKey&)>(&PanelManager::ClosePanel),
                  script::Over<void(const PanelKey&, int)>(&PanelManager::ClosePanel))
        .Function("CloseAllPanel", &PanelManager::CloseAllPanel)
        .Function("SetAllPanelActive", &PanelManager::SetAllPanelActive)
        .Function("ShowWaiting", &PanelManager::ShowWaiting)
        .Function("ShowLoading", &PanelManager::ShowLoading)
        .Function("CloseLoading",
                  [](PanelManager& panels, std::optional<float> delay) { panels.CloseLoading(delay.value_or(1)); })
        .Function("GetLayer",
                  [](PanelManager& panels, int layer) { return panels.GetLayer(static_cast<UI_LAYER>(layer)); });
}
