#include "ui/panels/UICamera.h"

#include "app/boot/AppFacade.h"
#include "engine/assets/Bundle.h"
#include "engine/core/Instantiate.h"
#include "engine/device/Device.h"
#include "logic/support/Debug.h"
#include "render/camera/CameraManager.h"
#include "resources/storage/AssetsPath.h"

#include <cmath>

using ClientLogic::Debug;
using namespace engine;

float BaseCamera::GetFOVScale() {
    const auto width = static_cast<float>(Screen::Get().width), height = static_cast<float>(Screen::Get().height);
    return height / width > 0.5625f ? 1280 / width * height / 720 : 1;
}

Node* BaseCamera::FindOrMake(const char* name, const char* path) {
    Node* main = Node::Find("Main");
    if (Node* node = main ? main->FindChild(name) : Node::Find(name)) return node;
    const Node* original = BuiltIn::Load<Node>(path);
    if (!original) {
        Debug::LogErrorFormat("load {0} error!", path);
        return nullptr;
    }
    Node* node = Instantiate(*original, main);
    node->SetName(name);
    return node;
}

UICamera* UICamera::Current() {
    const CameraManager* cameras = AppFacade::Instance().CameraMgr();
    return cameras ? cameras->uiCamera.get() : nullptr;
}

void UICamera::Init() {
    DefaultWidth = Screen::Get().width;
    DefaultHeight = Screen::Get().height;
    Node* node = FindOrMake("Canvas", AssetsPath::CAMERA_CANVAS);
    if (!node) return;
    node->SetPosition({10000, 10000, 10000});
    CanvasTrans = node;
    canvas = node->Get<Canvas>();
    CameraTrans = node->FindChild("UICamera");
    camera = CameraTrans ? CameraTrans->Get<engine::Camera>() : nullptr;
    if (camera) camera->clear = CameraClear::Depth;
}

float UICamera::GetScaleFactor() const {
    float fieldScale = GetFOVScale();
    if (std::abs(canvas->ScaleFactor() - 1) <= 1) fieldScale -= 0.2f;
    return 2 * camera->orthographicSize / 10 / fieldScale;
}

void UICamera::SetScreenReslution(float aspect, bool force) {
    if (aspect == mAspect) return;
    mAspect = aspect;
    const float share = std::clamp(aspect, force ? 0.5f : 0.7f, 1.0f);
    const auto width = static_cast<int>(std::lrint(share * static_cast<float>(DefaultWidth)));
    const auto height = static_cast<int>(std::lrint(share * static_cast<float>(DefaultHeight)));
    Debug::LogFormat("aspectWidth:{0},aspectHeight:{1}", width, height);
    Screen::Get().SetResolution(width, height, true);
}

void UICamera::ResetReslution() { Screen::Get().SetResolution(DefaultWidth, DefaultHeight, true); }

namespace Com::Cameras {

void GameCamera::Init() {
    CameraTrans = FindOrMake("Camera", AssetsPath::MAIN_CAMERA);
    if (CameraTrans) {
        CameraTrans->SetTag("MainCamera");
        camera = CameraTrans->Get<engine::Camera>();
        Reset();
    }
    CanvasTrans = FindOrMake("3DCanvas", AssetsPath::CAMERA_3DCANVAS);
    canvas = CanvasTrans ? CanvasTrans->Get<Canvas>() : nullptr;
    if (canvas) canvas->worldCamera = camera;
}

void GameCamera::Reset() {
    if (camera) camera->clear = CameraClear::Skybox;
}

} // namespace Com::Cameras
