/*
 * Holds the messages of the starting client as pairs of a configuration key and a Chinese default
 * text. The pairs are compile-time constants that point to string literals, so they need no set-up
 * and can be used at any time. The lookup waits until Get is called and goes through ServerConfig,
 * and no result is kept here. A caller that wants a changed configuration to show must therefore
 * call Get again.
 */
#pragma once

#include "resources/storage/ServerConfig.h"

/// A text that the game configuration may replace: what the loading and the update panel say while the client starts.
struct ConfigText {
    // The configuration is searched for exactly this spelling, so correcting a key such as
    // "CANCLE" would cut it off from existing entries.
    const char* key;
    // Passed along as the default of the lookup. Both pointers must outlive the constant, as
    // literals do.
    const char* fallback;
    std::string Get() const { return ServerConfig::GetGameConfig(key, fallback); }
};

namespace ConfigTexts {

inline constexpr ConfigText GAME_CONFIG_TIPS{"GAME_CONFIG_TIPS", "正在加载配置"};
inline constexpr ConfigText GAME_MANAGER_LOAD_TIPS{"GAME_MANAGER_LOAD_TIPS", "游戏启动中"};
inline constexpr ConfigText GAME_MANAGER_NOTREACH_TIPS{"GAME_MANAGER_NOTREACH_TIPS",
                                                       "无法连接到服务器，请检查您的网络连接。"};
inline constexpr ConfigText REACH_AREANETWORK_TIPS{"REACH_AREANETWORK_TIPS", "正在检查更新"};
// Differs from the text above by its note that the check uses no mobile data.
inline constexpr ConfigText REACH_DATANETWORK_TIPS{"REACH_DATANETWORK_TIPS", "正在检查更新(不消耗流量)"};
inline constexpr ConfigText CHECK_UPDATE_TIPS{"CHECK_UPDATE_TIPS", "正在检测补丁包"};
inline constexpr ConfigText COPY_ERROR_TIP{"COPY_ERROR_TIP", "游戏初始化失败，可能设备磁盘不足，请检查后尝试重启游戏"};
inline constexpr ConfigText PREPARE_FIRST_PACK{"PREPARE_FIRST_PACK", "正在准备首包资源"};
inline constexpr ConfigText COPY_RES_TIPS{"COPY_RES_TIPS", "正在准备资源"};
inline constexpr ConfigText UNZIP_RES_TIPS{"UNZIP_RES_TIPS", "正在解压资源，请稍候"};
inline constexpr ConfigText CHECK_NESSARY_RESOURCE{"CHECK_NESSARY_RESOURCE", "正在校验必要资源，请稍候..."};
inline constexpr ConfigText CHECK_UPDATE_TIPS_OBB{"CHECK_UPDATE_TIPS_OBB", "正在下载必要资源"};
// Same default as CHECK_UPDATE_TIPS_OBB, but under its own key, so the configuration can replace
// either one alone.
inline constexpr ConfigText CHECKING_RESOURCE{"CHECKING_RESOURCE", "正在下载必要资源"};
inline constexpr ConfigText CHECKING_TAIL_RESOURCE{"CHECKING_TAIL_RESOURCE", "正在下载尾包资源"};
inline constexpr ConfigText CHECK_RESOURCE{"CHECK_RESOURCE", "正在校验资源，请稍候"};
inline constexpr ConfigText GAME_UPDATE_TIPS{"GAME_UPDATE_TIPS", "正在更新补丁包"};
inline constexpr ConfigText DOWNLOAD_FAILD{"DOWNLOAD_FAILD", "下载失败，请检查您的网络"};
inline constexpr ConfigText RESTART_GAME{"RESTART_GAME", "正在校验资源，完成后将会重启游戏，请稍等"};
inline constexpr ConfigText TAIL_COMPLETE_LOADING{"TAIL_COMPLETE_LOADING", "资源下载完成，加载中，请稍后..."};
inline constexpr ConfigText UPDATE_TITLE{"UPDATE_TITLE", "版本更新"};
inline constexpr ConfigText TIPS_INFO{"TIPS_INFO", "提示信息"};
inline constexpr ConfigText SURE{"SURE", "确定"};
inline constexpr ConfigText CANCLE{"CANCLE", "取消"};
inline constexpr ConfigText NOW_VERSION{"NOW_VERSION", "当前版本"};
inline constexpr ConfigText NEWEST_VERSION{"NEWEST_VERSION", "最新版本"};
inline constexpr ConfigText HAVE_NEW_VERSION{"HAVE_NEW_VERSION", "发现新版本，请立即更新！"};
inline constexpr ConfigText WAIT_DOWNLOAD_TAIL_RESOURCE{"WAIT_DOWNLOAD_TAIL_RESOURCE",
                                                        "正在准备下载尾包资源，请耐心等待..."};
// Worded as a question, so it needs a way to answer yes or no.
inline constexpr ConfigText NEED_UPDATE_TAIL{"NEED_UPDATE_TAIL", "当前客户端缺失资源较多，是否启动更新"};
inline constexpr ConfigText TITLE{"TITLE", "提示"};
inline constexpr ConfigText WWW_DOWNLOAD_FAILD{"WWW_DOWNLOAD_FAILD",
                                               "当前网络较差，与服务器沟通失败，建议更换网络环境后尝试启动"};
// The adjacent literals join into one text without a break, so a split may fall within a word.
inline constexpr ConfigText DOWNLOAD_FAILD_NETWORK_DOWN{"DOWNLOAD_FAILD_NETWORK_DOWN",
                                                        "资源包升级失败了，可能因为您的网络状况不佳，请检查网络设置后重"
                                                        "启游戏尝试(建议您在Wifi环境下尝试，以免重复操作带来的"
                                                        "流量消耗)。"};

} // namespace ConfigTexts
