#pragma once

#include "app/boot/AppFacade.h"
#include "presentation/stages/StageManager.h"
#include "render/camera/CameraManager.h"
#include "resources/storage/GameConst.h"
#include "support/engine/TestScreen.h"
#include "support/game/Arena.h"
#include "support/game/UiTemplates.h"
#include "ui/hud/ControlPanel.h"
#include "ui/panels/PanelManager.h"

/// How far a thumb goes on this screen to push the stick as far as that on the usual one.
inline base::Vec2 ThumbWay(base::Vec2 way) {
    return way * (static_cast<float>(engine::Screen::Get().height) / UsualScreen.y);
}

/// A joystick that goes 100 pixels of the usual screen far, with the panels and the stage that it needs. After some
/// frames it can be shown, with PanelManager::ShowControl.
inline void AddJoystick(Arena& arena) {
    using engine::Node;
    UseTestScreen();
    AddUiTemplates();
    arena.tables.Add("UIRes",
                     "INT STRING INT INT INT\nSystemID Name ResId InsAmount PoolAmount\n11800 ControlPanel 3 1 1");
    Node* joystick = arena.assets.Template(3, "ControlPanel");
    joystick->Add<engine::RectTransform>();
    joystick->Add<ControlPanel>()->m_radius = 100;
    Node* panel = Node::Create("Panel", joystick);
    for (Node* part : {panel, Node::Create("Back", panel), Node::Create("Rocker", panel)})
        part->Add<engine::RectTransform>();
    AppFacade& facade = AppFacade::Instance();
    facade.AddManager<CameraManager>(ManagerConst::Camera);
    facade.AddManager<PanelManager>(ManagerConst::Panel);
    PanelManager::Current()->Init();
    Client::StageManager::Instance().ChangeStage(Client::STAGE_WORLD, true);
    PanelManager::Current()->OnInitialize();
}
