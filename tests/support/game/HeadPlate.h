#pragma once

#include "engine/canvas/CanvasText.h"
#include "support/game/TestAssets.h"
#include "ui/hud/RoleHeadPanel.h"

/// Builds the plate over a head.
struct HeadPlate {
    static inline const std::string Titles = "Name/NameGroup/NameText/", NameRow = Titles + "Name/";

    /// Makes the nodes of a path that aren't there yet.
    static engine::Node* Part(engine::Node* node, const std::string& path) {
        for (const std::string& name : base::Split(path, "/")) {
            engine::Node* child = node->FindChild(name);
            node = child ? child : engine::RectTransform::Of(*engine::Node::Create(name, node)).GetNode();
        }
        return node;
    }
    /// With all that the tests and the game ask of one.
    static RoleHeadPanel* Fill(engine::Node* plate) {
        engine::RectTransform::Of(*plate);
        for (const std::string& label : {NameRow + "RoleName", NameRow + "HonorName", Titles + "LowTitle",
                                         Titles + "GuildName", Titles + "SpouseTitle"})
            Part(plate, label)->Add<engine::Text>();
        for (const char* part : {"HpBack/Hp", "Name/SeniorTitle/SeniorTitleImg", "Name/Fatigue"}) Part(plate, part);
        for (const char* mark : {"1", "2", "3", "4"}) Part(plate, NameRow + "Team/CaptainIcon0" + mark);
        return plate->Add<RoleHeadPanel>();
    }
};
