/*
 * Joins the parts of the client before the first scene. RegisterClient enters the classes of each
 * part in the registry, then hands over two adapters: LogicDevice answers the logic from the
 * engine's device, and ClientResourceHost answers the resources from the managers above them. So
 * neither the logic nor the resources need to know those classes. Last come two functions that are
 * passed on here, not called.
 */
#include "api/Register.h"
#include "app/boot/AppFacade.h"
#include "app/boot/GameManager.h"
#include "app/boot/MainClient.h"
#include "app/boot/Register.h"
#include "client/Register.h"
#include "common/Register.h"
#include "common/framework/Man.h"
#include "engine/Register.h"
#include "engine/assets/Scenes.h"
#include "engine/device/Device.h"
#include "engine/device/Web.h"
#include "guide/Register.h"
#include "logic/Register.h"
#include "logic/support/Device.h"
#include "media/Register.h"
#include "platform/PelwinSdk.h"
#include "presentation/scene/Register.h"
#include "resources/Register.h"
#include "resources/storage/ResourceHost.h"
#include "resources/storage/StoredValues.h"
#include "resources/tables/Register.h"
#include "script/host/LuaManager.h"
#include "script/host/Register.h"
#include "ui/Register.h"
#include "ui/panels/PanelManager.h"
#include "update/Register.h"
#include "update/ResUpdateManager.h"
#include "update/UpdatePanel.h"
#include "world/Register.h"
#include "world/scene/ScenesManager.h"

namespace {

/// The device as the logic sees it.
class LogicDevice final : public ClientLogic::Device {
    std::string DeviceName() const override { return device_.name; }
    std::string DeviceModel() const override { return device_.model; }
    std::string OperatingSystem() const override { return device_.operatingSystem; }
    std::string GraphicsDeviceName() const override { return device_.graphicsName; }
    void PostForm(const std::string& url, const Form& fields) override { engine::Web::PostForm(url, fields); }

    // Taken at start: the first to ask may be a worker thread that logs.
    const engine::Device& device_ = engine::Device::Get();
};

/// The client as the resources see it.
class ClientResourceHost final : public ResourceHost {
    // Without an answer from the SDK the text is empty.
    std::string DeviceUniqueID() const override { return PelwinSdk::Instance().GetDeviceUniqueID().value_or(""); }
    std::string NetInfo() const override { return PelwinSdk::Instance().GetGetNetInfo().value_or(""); }
    // 0 stands for no map: it is the answer without a scene manager, and for negative IDs, so -1
    // becomes 0.
    int CurrentMapID() const override { return Man::Scene() ? std::max(Man::Scene()->mapInfo.ID, 0) : 0; }
    bool IsTailPackComplete() const override {
        // Either the manager's flag or the stored value is enough. A value that was never stored
        // counts as 0, not complete.
        return ResUpdateManager::Instance().TailDownLoadComplete ||
               StoredValues::GetInt("DownloadTailPackComplete", 0, true) != 0;
    }
    void ReportMessage(const std::string& mainMessage, const std::string& error) override {
        // Without a game manager the message is dropped.
        if (GameManager* game = AppFacade::Instance().GameMgr()) game->ReportMessage(mainMessage, error);
    }
    bool OfferTailPack() override {
        UpdatePanel* update = PanelManager::UpdateTipsIfAny();
        // The panel is asked last: with no panel, or with the pack complete, nothing is offered
        // and the answer is false.
        return update && !IsTailPackComplete() && update->OfferTailPack();
    }
};

} // namespace

void RegisterClient() {
    // Comes first because classes registered further down name engine::Component as their base.
    engine::RegisterEngine();
    ClientLogic::RegisterLogic();
    Common::RegisterFoundation();
    RegisterUtil();
    RegisterWorldConfig();
    RegisterResources();
    RegisterMedia();
    RegisterWorldFramework();
    RegisterScene();
    RegisterScriptHost();
    RegisterUi();
    RegisterGuide();
    RegisterUpdate();
    RegisterBoot();

    ClientLogic::Device::Set(std::make_shared<LogicDevice>());
    // The host takes over ownership of the adapter.
    ResourceHost::Set(std::make_unique<ClientResourceHost>());
    LuaManager::SetApi(RegisterScripts);
    // Has to be set before the first scene is loaded, or the start of the client would miss it;
    // StartProgram keeps that order.
    engine::Scenes::AfterFirstLoad(AppStartUp::StartUp);
}
