#pragma once

#include "logic/config/ConfigFwd.h"

#include <string>
#include <vector>

/// The column "Type" of the table "Scene".
enum SceneType : int { SCENE_NORMAL = 0, SCENE_COPY = 1 };

/// Its column "SubType".
enum EnumMapType : int {
    EnumMapType_None = 0,
    EnumMapType_Town = 1,
    EnumMapType_Story_Normal = 2,
    EnumMapType_Story_Elite = 3,
    EnumMapType_Story_Little = 4,
    EnumMapType_PVP_3v3Top = 5,
    EnumMapType_PVP_3v3 = 6,
    EnumMapType_PVP_1v1 = 7,
    EnumMapType_Login_Scene = 8,
    EnumMapType_Role_Select = 9,
    EnumMapType_Default_New_Recruit = 10,
    EnumMapType_Camp_Scene = 11
};

/// What the table "Scene" says of a map.
struct MapInfo {
    static MapInfo FromRow(const ClientLogic::Common::ConfigBase::RowData& row);

    int ID = -1;
    int BgSound = 0;          // of MusicPlayConfig
    bool IsServerMap = false; // the server simulates it
    EnumMapType MapType = EnumMapType_None;
    std::string Name;
    std::string ScenePath; // its file is named after the id of its bundle
    std::vector<int> ReliveType;
    float Pos_x = 0, Pos_y = 0, Pos_z = 0, Rot_y = 0; // where the player starts, on maps of the client
    float MapRotY = 0;
    int MapLevel = 0, FightingForce = 0, ShowUIType = 0, ControllerId = 0, RuneCardNum = 0;
    // Bloom, fog and depth of field.
    float Threshold = 0, Intensity = 0, Blursize = 0;
    int Bluriterations = 0;
    float FogHeight = 0, HeightDensity = 0, StartDistance = 0, FocalDistance = 0, FocalSize = 0, Aperture = 0;

    bool IsNormalBattle() const { return MapType >= EnumMapType_Story_Normal && MapType <= EnumMapType_Story_Little; }
    bool IsPVPBattle() const { return MapType >= EnumMapType_PVP_3v3Top && MapType <= EnumMapType_PVP_1v1; }
    bool IsBattle() const { return IsNormalBattle() || IsPVPBattle() || MapType == EnumMapType_Camp_Scene; }
};
