// Resources that scripts wait for, one of them behind the waiting panel.
#include "api/ui/UIFacades.h"
#include "base/Log.h"
#include "logic/config/LogicClientConfig.h"
#include "resources/bundles/AssetsLoadManager.h"
#include "script/binding/Module.h"
#include "ui/panels/PanelManager.h"

namespace LuaInterfaces {
namespace {

using namespace Com::Res;
using Function = std::optional<script::LuaFunction>;

void Call(const Function& func) {
    // The call runs inside Guard under a label that says whose function it was; a missing function
    // is allowed and does nothing.
    if (func) base::Guard("script that waits for a resource", [&] { func->Call(); });
}

// Keeps the script functions that wait for resources. Both kinds of wait get their answer through
// OnResourcePrepare, where the number given at the start tells them apart: 0 is the single panel
// slot, higher numbers are entries of waiting_.
class ScriptLoads final : public Common::Singleton<ScriptLoads, base::ResetStage::Scripts>,
                          public base::Tracked,
                          public IResourceRequestEvent {
public:
    base::Life Life() const override { return Tracked::Life(); }

    int StartRes(int res_id, const Function& lua_func) {
        const int number = ++lastNumber_;
        // The entry must exist before the load starts, because the answer can arrive inside
        // StartLoadRes and looks for it.
        waiting_.emplace(number, Load{lua_func});
        int loaderID = 0;
        AssetsLoadManager::Instance().StartLoadRes(loaderID, res_id, number, {}, this);
        // If the entry is gone, the answer already came during the call. It could not stop the
        // loader then, as the entry still held loader 0, so that is done here.
        if (const auto load = waiting_.find(number); load != waiting_.end())
            load->second.loaderID = loaderID;
        else
            AssetsLoadManager::Instance().StopLoad(loaderID); // it was there already
        return loaderID;
    }

    void StopRes(int load_id) {
        AssetsLoadManager::Instance().StopLoad(load_id);
        // Loader 0 marks entries whose StartLoadRes has not returned yet; without the test,
        // StopRes(0) would drop their functions.
        if (load_id != 0) std::erase_if(waiting_, [&](const auto& load) { return load.second.loaderID == load_id; });
    }

    /// -1 when it is refused, 0 when the panel was there. The function of a panel that still loads is called at once.
    int WaitPanel(int ui_res, const Function& lua_func) {
        if (m_IsLoading || ui_res == -1 || !lua_func) return -1;
        const ClientLogic::RowPtr row = ClientLogic::Config().GetRow("UIRes", ui_res);
        // No row gives -1 and is refused below, while a row without a ResId gives 0 and goes on.
        const int resID = row ? row->GetInt("ResId", 0) : -1;
        if (resID == -1) return -1;

        // The earlier function is called further down and may itself ask for a panel; the flag
        // refuses that nested request with -1 while this one is half set up.
        m_IsLoading = true;
        PanelManager::ShowWaitingIfAny(false);
        AssetsLoadManager::Instance().StopLoad(std::exchange(m_LoaderID, 0));
        // The slot is emptied before the call, so the earlier function cannot be called a second
        // time.
        Call(std::exchange(m_LoaderFunc, {}));
        if (row->GetBool("IsWait", false)) PanelManager::ShowWaitingIfAny(true);
        // The function has to be stored before the load starts, since a panel that is already
        // there answers within StartLoadRes and takes it from this field.
        m_LoaderFunc = lua_func;
        AssetsLoadManager::Instance().StartLoadRes(m_LoaderID, resID, ForThePanel, {}, this);
        m_IsLoading = false;
        return m_LoaderID;
    }

    void OnWaitPanelLoaded() {
        // All state is reset and the waiting panel hidden before the function runs, so the
        // function may start the next WaitPanel without being refused or having its loader stopped
        // afterwards.
        AssetsLoadManager::Instance().StopLoad(std::exchange(m_LoaderID, 0));
        m_IsLoading = false;
        PanelManager::ShowWaitingIfAny(false);
        Call(std::exchange(m_LoaderFunc, {}));
    }

private:
    static constexpr int ForThePanel = 0;
    struct Load {
        Function func;
        int loaderID = 0;
    };

    void OnResourcePrepare(BaseAssetsLoader* /*loader*/, int type, int /*resID*/,
                           const base::Variant& /*par*/) override {
        if (type == ForThePanel) return OnWaitPanelLoaded();
        // Taking the entry out first means that the function runs once and may start or stop other
        // loads meanwhile. A number that StopRes already removed finds nothing and is ignored.
        const auto load = waiting_.extract(type);
        if (!load) return;
        AssetsLoadManager::Instance().StopLoad(load.mapped().loaderID); // few scripts give their loader back
        Call(load.mapped().func);
    }

    std::unordered_map<int, Load> waiting_; // by the number that their answer carries
    // Raised before use, so the first load gets 1 and does not collide with ForThePanel.
    int lastNumber_ = ForThePanel;
    Function m_LoaderFunc;
    int m_LoaderID = 0;
    bool m_IsLoading = false; // inside WaitPanel
};

} // namespace

void RegisterUILoading(script::Module& facade) {
    facade
        .Function("StartRes",
                  [](int res_id, const Function& func) { return ScriptLoads::Instance().StartRes(res_id, func); })
        .Function("StopRes", [](int load_id) { ScriptLoads::Instance().StopRes(load_id); })
        .Function("WaitPanel",
                  [](int ui_res, const Function& func) { return ScriptLoads::Instance().WaitPanel(ui_res, func); })
        .Function("OnWaitPanelLoaded", [](int /*resID*/, const std::optional<base::Variant>& /*par*/) {
            ScriptLoads::Instance().OnWaitPanelLoaded();
        });
}

} // namespace LuaInterfaces
