/*
 * Puts the client together before it starts: each part registers itself, then the logic gets its
 * device, and the start-up is left to run after the first scene has loaded. LogicDevice stands
 * between the logic, which knows only an abstract device, and the engine, which answers its
 * questions and posts its forms.
 */
#include "app/Register.h"
#include "app/boot/MainClient.h"
#include "app/boot/Register.h"
#include "app/foundation/Register.h"
#include "app/util/Register.h"
#include "engine/Device.h"
#include "engine/Register.h"
#include "engine/Scenes.h"
#include "engine/Web.h"
#include "logic/Register.h"
#include "logic/net/Device.h"
#include "resources/Register.h"
#include "script/Register.h"
#include "ui/Register.h"
#include "update/Register.h"
#include "world/config/Register.h"
#include "world/framework/Register.h"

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

} // namespace

void RegisterClient() {
    engine::RegisterEngine();
    ClientLogic::RegisterLogic();
    Common::RegisterFoundation();
    RegisterUtil();
    RegisterWorldConfig();
    RegisterResources();
    RegisterWorldFramework();
    RegisterScriptHost();
    RegisterUi();
    RegisterUpdate();
    RegisterBoot();

    // Making the object here fetches the engine's device on the thread that registers the client,
    // before the logic can ask for it.
    ClientLogic::Device::Set(std::make_shared<LogicDevice>());
    engine::Scenes::AfterFirstLoad(AppStartUp::StartUp);
}
