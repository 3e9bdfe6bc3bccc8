/*
 * Sets up the UI camera and the game camera with their canvases, and lets touches decide when the
 * device may save power. UICamera::Init finds or makes the nodes, notes the screen size and
 * connects the touch handlers. Update then feeds the touch reader every time it runs, and the end
 * of a touch restores full quality and starts an idle timer. When that timer runs out, Doze lowers
 * the detail and the frame rate.
 */
#include "ui/panels/UICamera.h"

#include "app/boot/AppFacade.h"
#include "common/framework/Man.h"
#include "common/gestures/TouchAndMouseInput.h"
#include "common/time/Timer.h"
#include "engine/assets/Bundle.h"
#include "engine/core/Instantiate.h"
#include "engine/core/Time.h"
#include "engine/device/Device.h"
#include "engine/device/Input.h"
#include "engine/render/Lighting.h"
#include "guide/WizardManager.h"
#include "logic/support/Debug.h"
#include "platform/DeviceSettings.h"
#include "platform/SystemSetting.h"
#include "presentation/objects/LodManager.h"
#include "presentation/stages/JobsManager.h"
#include "presentation/stages/StageManager.h"
#include "presentation/stages/StageWorld.h"
#include "render/camera/CameraManager.h"
#include "resources/storage/AssetsPath.h"
#include "script/host/UIEventManager.h"
#include "ui/widgets/UAutoMask.h"
#include "world/story/StoryManager.h"

#include <cmath>

using ClientLogic::Debug;
using namespace engine;

namespace {

/// The player's choice of the frame rate that asks for the full one at all times.
constexpr int AlwaysFullRate = 2;

// Does nothing during a story or while a finger is down, and does not start the timer again. The
// next AutoDelaySleep does that.
void Doze(Utils::Timer&) {
    if (StoryManager::IsTelling() || !Input::Get().Touches().empty()) return;
    if (Quality::Get().lodBias > 0.5f) Engine::LodManager::Instance().SetMediumLodBias();
    SystemSetting& settings = SystemSetting::Instance();
    // A player who chose the full rate keeps it, though the level of detail has already been
    // lowered above.
    if (settings.MaxFrameRate() != AlwaysFullRate) settings.SetFrameRate(DeviceSettings::Instance().GetFrameRate());
}

} // namespace

// typeid(*this) gives the actual class, so the log names the derived camera.
void BaseCamera::Init() { Debug::Log(base::ClassRegistry::NameOf(typeid(*this)), " Init!"); }
void BaseCamera::OnDestroy() const { Debug::Log(base::ClassRegistry::NameOf(typeid(*this)), " Destroy!"); }

// Tells how much taller than 16:9 the screen is, and gives 1 for wider ones. For 1024x768 the
// ratio 0.75 exceeds 0.5625, so the result is 1280 / 1024 * 768 / 720, about 1.33.
float BaseCamera::GetFOVScale() {
    const auto width = static_cast<float>(Screen::Get().width), height = static_cast<float>(Screen::Get().height);
    return height / width > 0.5625f ? 1280 / width * height / 720 : 1;
}

// Reuses an existing node before loading one. If Main exists, only its children are searched. A
// failed load gives null, which callers must check.
Node* BaseCamera::FindOrMake(const char* name, const char* path) {
    Node* main = Node::Find("Main");
    if (Node* node = main ? main->FindChild(name) : Node::Find(name)) return node;
    const Node* original = BuiltIn::Load<Node>(path);
    if (!original) {
        Debug::LogErrorFormat("load {0} error!", path);
        return nullptr;
    }
    Node* node = Instantiate(*original, main);
    // Later calls search by this name, so without it they would make another copy.
    node->SetName(name);
    return node;
}

UICamera::UICamera() : uiTouch(std::make_unique<TouchAndMouseInput>()) {}
// Defined here, where TouchAndMouseInput is complete, as unique_ptr needs to delete it.
UICamera::~UICamera() = default;

// Null as long as there is no camera manager or it holds no UI camera.
UICamera* UICamera::Current() {
    const CameraManager* cameras = AppFacade::Instance().CameraMgr();
    return cameras ? cameras->uiCamera.get() : nullptr;
}

Vec2 UICamera::PlaceOnCanvas(Vec3 place) {
    const CameraManager* cameras = AppFacade::Instance().CameraMgr();
    return cameras ? cameras->WorldToUIPoint(place, cameras->uiCamera->camera.Get()) : Vec2();
}

void UICamera::Init() {
    BaseCamera::Init();
    InitCamera();
    InitReslution();
    uiTouch->ignorUI = false;
    // Kept until the touch ends, when OnTouch passes this frame number to TapScreen.
    uiTouch->OnStart = [this](Vec2) { landed_ = engine::Time::FrameCount(); };
    uiTouch->OnEnd = {this, &UICamera::OnTouch};
    uiTouch->OnHold = {this, &UICamera::OnHold};
}

void UICamera::Update() {
    uiTouch->UpdateInput();
    // Somebody who steers touches nothing anew for minutes, and the reader may have followed another finger.
    if (Input::Get().Touches().empty()) return;
    ResetPowerSavingMode();
    if (isFade) SystemSetting::Instance().StartPowerSavingMode(false);
}

// SetScreenReslution takes its shares from this size, so repeated scaling does not add up. It must
// run before the resolution is first changed.
void UICamera::InitReslution() {
    DefaultWidth = Screen::Get().width;
    DefaultHeight = Screen::Get().height;
}

void UICamera::InitCamera() {
    Node* node = FindOrMake("Canvas", AssetsPath::CAMERA_CANVAS);
    if (!node) return;
    node->SetPosition({10000, 10000, 10000});
    CanvasTrans = node;
    canvas = node->Get<Canvas>();
    CameraTrans = node->FindChild("UICamera");
    camera = CameraTrans ? CameraTrans->Get<engine::Camera>() : nullptr;
    // Clears depth only, so the picture already drawn stays visible behind the UI.
    if (camera) camera->clear = CameraClear::Depth;
    if (const Node* mask = node->FindChild("AutoMask")) uAutoMask = mask->Get<UAutoMask>();
}

// Needs both canvas and camera. On a 16:9 screen with canvas scale 1 and orthographic size 5, the
// field scale is 1 - 0.2 = 0.8 and the result 2 * 5 / 10 / 0.8 = 1.25. The 0.2 comes off for
// canvas scales from 0 to 2.
float UICamera::GetScaleFactor() const {
    float fieldScale = GetFOVScale();
    if (std::abs(canvas->ScaleFactor() - 1) <= 1) fieldScale -= 0.2f;
    return 2 * camera->orthographicSize / 10 / fieldScale;
}

// The same aspect twice in a row changes nothing, whatever force says. From 1920x1080, an aspect
// of 0.5 gives 1344x756, since the share stops at 0.7; with force it gives 960x540.
void UICamera::SetScreenReslution(float aspect, bool force) {
    if (aspect == mAspect) return;
    mAspect = aspect;
    const float share = std::clamp(aspect, force ? 0.5f : 0.7f, 1.0f);
    const auto width = static_cast<int>(std::lrint(share * static_cast<float>(DefaultWidth)));
    const auto height = static_cast<int>(std::lrint(share * static_cast<float>(DefaultHeight)));
    Debug::LogFormat("aspectWidth:{0},aspectHeight:{1}", width, height);
    Screen::Get().SetResolution(width, height, true);
}

void UICamera::ResetReslution() {
    // Matches the restored full size, so a following request for 1 is skipped.
    mAspect = 1;
    Screen::Get().SetResolution(DefaultWidth, DefaultHeight, true);
}

void UICamera::FadeAutoMask(bool fade) {
    // Kept even without a mask, because Update reads it.
    isFade = fade;
    if (uAutoMask) uAutoMask->SetFadeColor(fade);
}

void UICamera::MatchScreen(bool isMatch) {
    if (uAutoMask) uAutoMask->MatchScreen(isMatch);
}

// A cancelled touch also restarts the idle time, but only a finished one counts as a tap.
void UICamera::OnTouch(Vec2 position) {
    AutoDelaySleep();
    const bool isTap = uiTouch->CurrentTouchPhase() == engine::TouchPhase::Ended; // else the device took it away
    if (!isTap || !Man::Wizard()) return;
    Man::Wizard()->TapScreen(landed_);
    Com::Manager::UIEventManager::Raise(Com::Define::UI_EVENT_TYPE::UI_EVENT_CLICK, position.x, position.y);
}

void UICamera::AutoDelaySleep() {
    constexpr float IdleSeconds = 6;
    if (!Man::Story()) return;
    // Drops the earlier timer, so touches ending at 0 and 4 seconds lead to dozing at 10, not 6.
    // It precedes the story check so that no timer is left running during a story.
    CleanupTimer();
    if (StoryManager::IsTelling()) return;
    Engine::LodManager::Instance().SetCurrentLodBias();
    if (SystemSetting::Instance().MaxFrameRate() != AlwaysFullRate) SystemSetting::Instance().RecoverFrameRate();
    _autoRrameDelay = Utils::DelayTimer::Create(IdleSeconds, &Doze);
}

void UICamera::CleanupTimer() {
    if (_autoRrameDelay) _autoRrameDelay->Cleanup();
}

void UICamera::ResetPowerSavingMode() {
    Client::StageWorld* world = Client::StageManager::Instance().GetStageWorld();
    Client::JobsBase* job = world ? world->GetJobsManager().GetJob(Client::JOBS_BATTERY) : nullptr;
    // The cast gives null for a missing job as well as for another type, so without a world
    // nothing happens.
    if (auto* battery = dynamic_cast<Client::JobsBattery*>(job)) battery->Reset();
}

namespace Com::Cameras {

void GameCamera::Init() {
    BaseCamera::Init();
    CameraTrans = FindOrMake("Camera", AssetsPath::MAIN_CAMERA);
    if (CameraTrans) {
        CameraTrans->SetTag("MainCamera");
        camera = CameraTrans->Get<engine::Camera>();
        // Comes after camera is set, since Reset does nothing without one.
        Reset();
    }
    CanvasTrans = FindOrMake("3DCanvas", AssetsPath::CAMERA_3DCANVAS);
    canvas = CanvasTrans ? CanvasTrans->Get<Canvas>() : nullptr;
    // Ties the 3D canvas to the camera found above, so the camera has to be fetched first.
    if (canvas) canvas->worldCamera = camera;
}

void GameCamera::Reset() {
    if (camera) camera->clear = CameraClear::Skybox;
}

} // namespace Com::Cameras
