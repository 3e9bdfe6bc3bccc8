/*
 * Binds the panel manager to Lua, together with the UI_LAYER enum and the scripts' view of the
 * waiting and loading panels. RegisterPanelManagerScripts obtains one class module and hands it
 * through four helpers in turn, so they all add names to the same class. The opening calls that
 * take a Lua function meet in Open, which wraps it as a panel callback. Trailing arguments that a
 * script may omit arrive as optionals, and their defaults are filled in here, before PanelManager
 * is called.
 */
#include "resources/bundles/ResourceManager.h"
#include "resources/bundles/ResourceRequestManager.h"
#include "resources/tables/GameTable.h"
#include "ui/Register.h"
#include "ui/ScriptValues.h"
#include "ui/hud/ControlPanel.h"
#include "ui/panels/LoadingPanel.h"
#include "ui/panels/PanelManager.h"
#include "ui/panels/UIEmptyObjectCreator.h"
#include "ui/panels/WaitingPanel.h"
#include "update/UpdatePanel.h"

using namespace Com::Res;
using engine::Node;
using script::LuaFunction;
using script::Over;

namespace {

// The reset of the position and the parent may be left out, and so may the layer.
using Reset = std::optional<bool>;
using Parent = std::optional<AnyNode>;

// Common end of the create and clone forms, which differ only in the layer, the clone flag and
// whether the number is handed back. An omitted reset counts as true while an explicit false is
// kept, and an omitted parent becomes an empty AnyNode.
int Open(PanelManager& panels, const PanelKey& key, UI_LAYER layer, const LuaFunction& func, bool clone, Reset reset,
         Parent parent) {
    // The Lua function is captured by value, so the callback still holds it if it runs after Open
    // has returned. The script receives the panel's node, not the BaseUI object.
    return panels.GetCreatePanel(
        key, layer, [func](BaseUI* ui) { func.Call(ui->GetNode()); }, clone, reset.value_or(true),
        parent.value_or(AnyNode()));
}
// Drops the number that Open returns, so a script that creates a panel this way gets nothing back.
void CreatePanel(PanelManager& panels, PanelKey key, UI_LAYER layer, LuaFunction func, Reset reset, Parent parent) {
    Open(panels, key, layer, func, false, reset, parent);
}
// Chosen when the script passes no layer: CreatePanel(key, func) ends up as Open(key, MIDDLE,
// func, false, ...).
void CreateInMiddle(PanelManager& panels, PanelKey key, LuaFunction func, Reset reset, Parent parent) {
    Open(panels, key, UI_LAYER::MIDDLE, func, false, reset, parent);
}
// Passes true for the clone flag and, unlike CreatePanel, returns the number from GetCreatePanel
// to the script.
int ClonePanel(PanelManager& panels, PanelKey key, UI_LAYER layer, LuaFunction func, Reset reset, Parent parent) {
    return Open(panels, key, layer, func, true, reset, parent);
}
// A clone without a layer is sent with INVALID, not with MIDDLE as in CreateInMiddle. The two
// short forms are therefore not interchangeable, even apart from the clone flag.
int CloneInMiddle(PanelManager& panels, PanelKey key, LuaFunction func, Reset reset, Parent parent) {
    return Open(panels, key, UI_LAYER::INVALID, func, true, reset, parent);
}

// Returns the request number, which the script hands back later through RecycleRes.
int GetRes(PanelManager&, int res_id, const LuaFunction& func) {
    // For the ids -1 and 0 no request is made and func is not called. The answer -1 is the value
    // that ReturnRequest ignores, so a script can give it back without checking it first.
    if (res_id == -1 || res_id == 0) return -1;
    // Only the loaded object reaches Lua; the id and the extra value that come with it are
    // dropped.
    return ResourceRequestManager::Instance().GetRequest(
        res_id, OnGetResource([func](int, engine::Object* res, const base::Variant&) { func.Call(res); }));
}

// One body serves both request managers, chosen by the template argument. The number must go back
// to the manager that issued it, so a number from GetRes belongs to RecycleRes and not to
// RecycleSprit.
template<class Requests>
void ReturnRequest(PanelManager&, int requestID) {
    if (requestID != -1) Requests::Instance().ReturnRequest(requestID);
}

// The layer is a template argument, so every instantiation is a plain function of the manager
// alone, the shape that Variable is given for a getter. The root is looked up when the getter
// runs, not at registration.
template<UI_LAYER Layer>
Node* RootOf(PanelManager& panels) {
    return panels.GetLayer(Layer);
}

// Several functions given under one name are alternative forms of it, and the script's arguments
// decide which one runs. Over picks one C++ overload where the method name alone would be
// ambiguous.
void RegisterOpening(script::Module& manager) {
    // With a layer, CreatePanel(key, layer, func) reaches CreatePanel; without one,
    // CreatePanel(key, func) reaches CreateInMiddle. CreateUIPanel has only the first form.
    // GetInputInstanceID answers 0 for an empty node, and ActivePanel without a flag activates.
    manager.Function("CreatePanel", &CreatePanel, &CreateInMiddle)
        .Function("CreateUIPanel", &CreatePanel)
        .Function("ClonePanel", &ClonePanel, &CloneInMiddle)
        .Function("GetCreatePanel", &Open,
                  Over<int(const PanelKey&, PanelManager::OnPanel, bool)>(&PanelManager::GetCreatePanel))
        .Function("CloneDefaultPanel", Over<int(int, PanelManager::OnPanel)>(&PanelManager::CloneDefaultPanel))
        .Function("GetCreateDefaultUI", &PanelManager::GetCreateDefaultUI)
        .Function("CloneHealNum", &PanelManager::CloneHealNum)
        .Function("CloneHurtNum", &PanelManager::CloneHurtNum)
        .Function("SetUICloneNum", &PanelManager::SetUICloneNum)
        .Function("SetDynamicUICloneRate", &PanelManager::SetDynamicUICloneRate)
        .Function("SetCloneRate", &PanelManager::SetCloneRate)
        // Scripts ask for copies ahead of time, but these are only made when they are needed.
        .Function("Prewarm", [](PanelManager&, PanelKey, int) {})
        .Function("PrewarmAll", [](PanelManager&) {})

        .Function("GetPanel", &PanelManager::GetPanel)
        .Function(
            "IsCreated", [](PanelManager& panels, PanelKey key) { return panels.IsCreated(key); },
            [](PanelManager& panels, PanelKey key, int id) { return panels.IsCreated(key, id); })
        .Function("IsActive", [](PanelManager& panels, PanelKey key) { return panels.IsActive(key); })
        .Function("IsHide", &PanelManager::IsHide)
        .Function("IsCloneActive", &PanelManager::IsCloneActive)
        .Function("SetCloneActive", &PanelManager::SetCloneActive)
        .Function("IsShowBreakPanel", &PanelManager::IsShowBreakPanel)
        .Function("GetInputInstanceID", [](PanelManager&, AnyNode node) { return node ? node->InstanceId() : 0; })
        .Function("GetUINameByName", &PanelManager::GetUINameByName)
        .Function("GetResIdByName", [](PanelManager&, PanelKey key) { return PanelManager::GetResIdByName(key); })
        .Function("GetResIdByType", [](PanelManager&, int id) { return PanelManager::GetResIdByType(id); })
        .Function("GetResNameByID", [](PanelManager&, int id) { return PanelManager::GetResNameByID(id); })
        .Function("ActivePanel", [](PanelManager& panels, PanelKey key,
                                    std::optional<bool> active) { panels.ActivePanel(key, active.value_or(true)); })
        .Function("HidePanel", &PanelManager::HidePanel)
        .Function("StopOpenMainUI", &PanelManager::StopOpenMainUI)
        .Function("SendActiveUI", &PanelManager::SendActiveUI)

        .Function("GetLayer", &PanelManager::GetLayer)
        .Variable("FirstParent", &PanelManager::FirstParent)
        .Variable("LoadingParent", &RootOf<UI_LAYER::LOADING>)
        .Variable("StoryParent", &RootOf<UI_LAYER::STORY>)
        .Variable("TopParent", &RootOf<UI_LAYER::TOP>)
        .Variable("MiddleParent", &RootOf<UI_LAYER::MIDDLE>)
        .Variable("BottomParent", &RootOf<UI_LAYER::BOTTOM>)
        .Variable("WordParent", &RootOf<UI_LAYER::WORD>)
        .Variable("DialogParent", &RootOf<UI_LAYER::DIALOG>);
}

// Binds the calls that put panels away, from recycling a single one to clearing the pool.
void RegisterClosing(script::Module& manager) {
    // Both names get the same three forms, so ClosePanel recycles just as RecyclePanel does. The
    // panel can be given as a node, as a key, or as a key with a number.
    for (const char* name : {"ClosePanel", "RecyclePanel"})
        manager.Function(
            name, [](PanelManager& panels, AnyNode node) { panels.RecyclePanel(node.node); },
            Over<void(const PanelKey&)>(&PanelManager::RecyclePanel),
            Over<void(const PanelKey&, int)>(&PanelManager::RecyclePanel));
    manager.Function("CloseDefaultPanel", &PanelManager::CloseDefaultPanel)
        .Function("DestroyUI", &PanelManager::DestroyUI)
        .Function("DestroyUIGameObject", &PanelManager::DestroyUIGameObject)
        .Function("DestroyPanel", &PanelManager::DestroyUIGameObject,
                  [](PanelManager& panels, PanelKey key, std::optional<bool> check) {
                      // An omitted check means false, unlike the omitted reset and active flags,
                      // which mean true.
                      panels.DestroyPanel(key, check.value_or(false));
                  })
        .Function("CloseAllPanel", &PanelManager::CloseAllPanel)
        .Function("ClearPool", &PanelManager::ClearPool)
        .Function("SetAllPanelActive", &PanelManager::SetAllPanelActive);
}

// These calls mostly serve other objects: the empty object creator, the resource managers and the
// tables. Lambdas take the manager first because scripts call them on it, even where it is not
// used.
void RegisterServices(script::Module& manager) {
    // An empty object can be held by number or by node, and DestroyEmpty accepts either.
    manager.Function("CreatEmpty", [](PanelManager& panels) { return panels.EmptyCreator().Creat(); })
        .Function("CreatEmptyReturnInt", [](PanelManager& panels) { return panels.EmptyCreator().CreatReturnInt(); })
        .Function("GetRectTrans", [](PanelManager& panels, int id) { return panels.EmptyCreator().GetRectTrans(id); })
        .Function(
            "DestroyEmpty", [](PanelManager& panels, int id) { panels.EmptyCreator().Destroy(id); },
            [](PanelManager& panels, AnyNode node) { panels.EmptyCreator().Destroy(node.node); })
        .Function("GetRes", &GetRes)
        .Function("RecycleRes", &ReturnRequest<ResourceRequestManager>)
        .Function("RecycleSprit", &ReturnRequest<SpritRequestManager>)
        .Function("FindRefrenceResID",
                  [](PanelManager&, int res_id) { return ResourceManager::Instance().FindRefrenceResID(res_id); })
        .Function(
            "DeserializeTable", [](PanelManager&, int type) { GameTable::Instance().DeserializeTable(type); },
            [](PanelManager&, std::string_view name) { GameTable::Instance().DeserializeTable(name); })
        .Function("DeserializeOldConfid",
                  [](PanelManager&, const std::string& name) { GameTable::Instance().DeserializeOldConfid(name); });
}

// Needs the state besides the module, because the waiting and loading panels have script classes
// of their own.
void RegisterOwnPanels(script::State& state, script::Module& manager) {
    // CloseLoading without a delay passes 1 to the manager; an explicit 0 is kept.
    manager.Variable("Waiting", &PanelManager::Waiting)
        .Variable("Loading", &PanelManager::Loading)
        .Variable("UpdateTips", &PanelManager::UpdateTips)
        .Variable("Control", &PanelManager::Control)
        .Function("ShowWaiting", &PanelManager::ShowWaiting)
        .Function("IsShowWait", &PanelManager::IsShowWait)
        .Function("ShowLoading", &PanelManager::ShowLoading)
        .Function("CloseLoading",
                  [](PanelManager& panels, std::optional<float> delay) { panels.CloseLoading(delay.value_or(1)); })
        .Function("MatchScreen", &PanelManager::MatchScreen)
        .Function("ShowControl", &PanelManager::ShowControl)
        .Function("ShowJoystick", &PanelManager::ShowJoystick)
        .Function("InterruptTouch", &PanelManager::InterruptTouch);
    state.GetClass<WaitingPanel>("WaitingPanel")
        .Function("Show", &WaitingPanel::Show)
        .Function("Hide", &WaitingPanel::Hide);
    // Value has a getter and a setter, so an assignment in a script runs through SetValue instead
    // of writing a field.
    state.GetClass<LoadingPanel>("LoadingPanel")
        .Variable("Value", &LoadingPanel::Value, &LoadingPanel::SetValue)
        .Function("ShowTips", &LoadingPanel::ShowTips)
        .Function("UpdateProgress", &LoadingPanel::UpdateProgress)
        .Function("ChangeBackGround", &LoadingPanel::ChangeBackGround)
        .Function("IsShow", &LoadingPanel::IsShow);
}

} // namespace

void RegisterPanelManagerScripts(script::State& state) {
    // _G is Lua's global table, so scripts can write UI_LAYER without a module in front.
    state.GetModule("_G").Enum<UI_LAYER>("UI_LAYER");
    auto manager = state.GetClass<PanelManager>("PanelManager");
    RegisterOpening(manager);
    RegisterClosing(manager);
    RegisterServices(manager);
    RegisterOwnPanels(state, manager);
}
