#pragma once

#include "base/SharedValue.h"

#include <string>

/// What the client is and how it runs.
struct GameConst {
    // From GameConfig::Init on these three are the application's.
    static inline base::SharedValue<std::string> CompanyName{"Ostrelund网络"};
    static inline base::SharedValue<std::string> ProductName{"Korvastel"};
    static inline base::SharedValue<std::string> BundleIdentifier{"com.zelmor.client"};
    static constexpr const char* BundleName = "marrowtide";
    static constexpr int BundleVersionCode = 1;
    static constexpr bool UpdateMode = false;
    static constexpr int GameFrameRate = 30;
    static constexpr int LowerFrameRate = 20;
    static constexpr int DefaultWidth = 1280, DefaultHeight = 720;
    static constexpr int frameCount = 2;
};

/// The names under which the facade knows the managers.
struct ManagerConst {
    static constexpr const char* Lua = "LuaManager";
    static constexpr const char* Panel = "PanelManager";
    static constexpr const char* Camera = "CameraManager";
    static constexpr const char* Network = "NetworkManager";
    static constexpr const char* Resource = "ResourceManager";
    static constexpr const char* Cache = "ResCacgeManager";
    static constexpr const char* UIEvent = "UIEventManager";
    static constexpr const char* Game = "GameManager";
    // Nobody has these yet.
    static constexpr const char* Manager = "Manager";
    static constexpr const char* Scene = "SceneManager";
    static constexpr const char* Audio = "AudioManager";
    static constexpr const char* Timer = "TimerManager";
    static constexpr const char* Thread = "ThreadManager";
};

/// The names of the messages that the facade carries. Only the first one is sent.
struct NotificationConst {
    static constexpr const char* START_UP = "StartUp";
    static constexpr const char* DISPATCH_MESSAGE = "DispatchMessage";
    static constexpr const char* UPDATE_MESSAGE = "UpdateMessage";
    static constexpr const char* UPDATE_EXTRACT = "UpdateExtract";
    static constexpr const char* UPDATE_DOWNLOAD = "UpdateDownload";
    static constexpr const char* UPDATE_PROGRESS = "UpdateProgress";
    static constexpr const char* LOGIN_SHOW_SERVER = "LoginShowServer";
    static constexpr const char* LOGIN_SERVER = "LoginServer";
    static constexpr const char* LOGIN_SUCCESS = "LoginSuccess";
    static constexpr const char* LOGIN_FAILED = "LoginFailed";
    static constexpr const char* LOGIN_CREATE = "LoginCreate";
};
