/*
 * Makes BaseUI, BaseLuaBehaviour and UIRecoverData known to the script state, with the functions
 * and fields that scripts may use. Static helpers of BaseUI go through a wrapper that accepts the
 * panel they are called on and drops it. Where the script's arguments differ from the C++ ones,
 * small lambdas adapt them. The clone functions return nothing to the script but hand the copy to
 * a script function.
 */
#include "engine/canvas/ScrollRect.h"
#include "engine/canvas/Tween.h"
#include "engine/playback/Animator.h"
#include "engine/render/Renderer.h"
#include "ui/Register.h"
#include "ui/ScriptValues.h"
#include "ui/panels/BaseLuaBehaviour.h"
#include "ui/text/InlineText.h"
#include "ui/widgets/GridAndLoop.h"
#include "ui/widgets/MeshEffects.h"
#include "ui/widgets/RendererMasks.h"
#include "ui/widgets/ScrollWidgets.h"
#include "ui/widgets/SmallWidgets.h"
#include "ui/widgets/TweenMultiPosition.h"

using engine::Node;
using script::LuaFunction;
using script::Over;

namespace {

/// Scripts call the helpers of a panel on the panel, and give them nodes or components.
template<auto Helper>
struct OnPanel;
// The parameter types are deduced from the helper's own signature. Only helpers that return void
// match; one with a result finds no definition and fails to compile, so it needs a lambda of its
// own, as CreateEffect has.
template<class... A, void (*Helper)(A...)>
struct OnPanel<Helper> {
    // Only Node* parameters are exchanged. A helper taking (Node*, bool) gets a Call taking
    // (BaseUI&, AnyNode, bool), and the AnyNode turns back into a Node* when it is passed on.
    static void Call(BaseUI&, std::conditional_t<std::is_same_v<A, Node*>, AnyNode, A>... arguments) {
        Helper(arguments...);
    }
};

// The script function gets the component of the same class W on the copy, not the node. When no
// copy was made it isn't called at all, so scripts can't count on an answer.
template<class W>
void CloneWidget(BaseLuaBehaviour&, W* source, AnyNode parent, const std::string& name, const std::string& label,
                 const LuaFunction& func) {
    if (Node* copy = BaseLuaBehaviour::CloneWidget(source, parent, name, label)) func.Call(copy->Get<W>());
}

// Here the function receives the node itself, and again nothing happens without a copy.
void CloneGameObject(BaseLuaBehaviour&, AnyNode source, const LuaFunction& func) {
    if (Node* copy = BaseLuaBehaviour::CloneGameObject(source)) func.Call(copy);
}

} // namespace

// The strings are the names that scripts look up, so a spelling such as "panleType" or "Spwan"
// can't be changed here without changing the scripts too. Several callables after one name are its
// overloads, told apart by their arguments.
void RegisterBaseUIScripts(script::State& state) {
    state.GetClass<Com::Core::UI::UIRecoverData>()
        .Function("Save", &Com::Core::UI::UIRecoverData::Save)
        .Function("Recover", &Com::Core::UI::UIRecoverData::Recover)
        .Function("RecoverImage", &Com::Core::UI::UIRecoverData::RecoverImage);

    // Kept in a variable, because the macro below adds one statement for each getter to it.
    auto panel = state.GetClass<BaseUI>("BaseUI");
// Each getter in the list is bound under its own C++ name, so a new entry there reaches the
// scripts without a change here.
#define BIND_GETTER(Name, Class) panel.Function(#Name, &BaseUI::Name);
    BASE_UI_GETTERS(BIND_GETTER)
#undef BIND_GETTER
    panel.Variable("id", &BaseUI::id)
        .Variable("panleType", &BaseUI::panleType)
        .Variable("panelName", &BaseUI::panelName)
        .Variable("isRender", &BaseUI::isRender)
        .Variable("isLastRender", &BaseUI::isLastRender)
        .Variable("effectInstanceIdList", &BaseUI::effectInstanceIdList)
        .Variable("tweeners", &BaseUI::tweeners)
        .Variable("uiPlayTweens", &BaseUI::uiPlayTweens)
        .Variable("tweenerFinded", &BaseUI::tweenerFinded)
        .Variable("Trans", &BaseUI::Trans)

        .Function("GetObjComponent",
                  [](BaseUI& ui, std::string_view key, std::string_view type) -> engine::Object* {
                      // "Transform" is answered by GetTransform, before the general lookup by type
                      // name. The declared return type gives both branches a common one.
                      if (type == "Transform") return ui.GetTransform(key);
                      return ui.GetObjComponent(key, type);
                  })
        .Function("GetRectTransform", &BaseUI::GetRectTransform, [](BaseUI&, AnyNode node) { return node.Rect(); })
        .Function("GetTransform", &BaseUI::GetTransform)
        .Function("GetGameObject", &BaseUI::GetGameObject)
        .Function("GetGameObjectInternal", &BaseUI::GetGameObjectInternal)
        .Function("CleanupCache", &BaseUI::CleanupCache)
        .Function("AddGameObject", [](BaseUI& ui, std::string_view key, AnyNode node) { ui.AddGameObject(key, node); })
        .Function("GetWizardObject", &BaseUI::GetWizardObject)
        .Function("GetWizardGameObject", &BaseUI::GetWizardObject)

        .Function("SetActive", &OnPanel<&BaseUI::SetActive>::Call)
        .Function("AddChild", &OnPanel<&BaseUI::AddChild>::Call)
        .Function("RemoveChild", &OnPanel<&BaseUI::RemoveChild>::Call)
        .Function("RemoveAllChild", &OnPanel<&BaseUI::RemoveAllChild>::Call)
        .Function("SetParent", &OnPanel<&BaseUI::SetParent>::Call)
        .Function("SetPosition", &OnPanel<&BaseUI::SetPosition>::Call)
        .Function("SetPosition3D", &OnPanel<&BaseUI::SetPosition3D>::Call)
        .Function("SetRotation", &OnPanel<&BaseUI::SetRotation>::Call)
        .Function("SetSizeDelta", &OnPanel<&BaseUI::SetSizeDelta>::Call)
        .Function("SetOffsetMin", &OnPanel<&BaseUI::SetOffsetMin>::Call)
        .Function("SetOffsetMax", &OnPanel<&BaseUI::SetOffsetMax>::Call)

        .Function("FindTweener", &BaseUI::FindTweener)
        .Function("PlayTween", Over<void()>(&BaseUI::PlayTween),
                  [](BaseUI&, AnyNode node, int group, bool isSwitch) { BaseUI::PlayTween(node, group, isSwitch); })
        .Function("PlayTweenBayKey", &BaseUI::PlayTweenBayKey)
        .Function("UIPlayTween", &OnPanel<&BaseUI::UIPlayTween>::Call)

        .Function("AddStaticEffect", &BaseUI::AddStaticEffect)
        .Function(
            "CreateStaticEffect", [](BaseUI& ui) { ui.CreateStaticEffect(); }, &BaseUI::CreateStaticEffect)
        .Function("CreateEffect", [](BaseUI&, const UIEffectObject& binding,
                                     const BaseUI::OnEffect& func) { return BaseUI::CreateEffect(binding, func); })
        .Function("DeleteStaticEffect", &BaseUI::DeleteStaticEffect)
        .Function("ClearEffectObjectInfo", &BaseUI::ClearEffectObjectInfo)
        .Function("AddLoadData", &BaseUI::AddLoadData)
        .Function("RecoverSprit", &BaseUI::RecoverSprit)

        .Function("Spwan", &BaseUI::Spwan)
        .Function("Recycle", &BaseUI::Recycle)
        .Function("Release", &BaseUI::Release)
        .Function("SetRender", &BaseUI::SetRender)
        .Function("DestroyUI", &BaseUI::DestroyUI)
        // Scripts call these two, and there is nothing to do for them.
        .Function("DelNoneObj", [](BaseUI&) {})
        .Function("DelSameObj", [](BaseUI&) {});

    // CloneGameObject takes either a node or a key; the key is resolved on the panel first and
    // then goes the same way. CloneWidget is instantiated for each widget class, so another class
    // needs its own line and script name.
    state.GetClass<BaseLuaBehaviour>("BaseLuaBehaviour")
        .Function("CloneGameObject", &CloneGameObject,
                  [](BaseLuaBehaviour& ui, std::string_view key, const LuaFunction& func) {
                      CloneGameObject(ui, {ui.GetGameObject(key)}, func);
                  })
        .Function("CloneButton", &CloneWidget<engine::Button>)
        .Function("CloneToggle", &CloneWidget<engine::Toggle>)
        .Function("CloneUToggle", &CloneWidget<UToggle>)
        .Function("AddDisableCall", &BaseLuaBehaviour::AddDisableCall);
}
