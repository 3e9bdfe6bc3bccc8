#pragma once

class GameManager;
class PanelManager;
class ResManager;

/// The managers as scripts reach them; null before the application has made them.
struct LuaHelper {
    static PanelManager* GetPanelManager();
    static ResManager* GetResManager();
    static GameManager* GetGameManager();
};
