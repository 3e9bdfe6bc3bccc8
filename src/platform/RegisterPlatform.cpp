#include "platform/PelwinSdk.h"
#include "platform/Register.h"
#include "platform/VoiceMessageSdk.h"
#include "script/binding/State.h"

void RegisterPlatformScripts(script::State& state) {
    base::ClassRegistry::Register<PelwinSdk>("PelwinSdk");
    base::ClassRegistry::Register<VoiceMessageSdk>("VoiceMessageSdk").Base<Com::Base::BaseKemoBehaviour>();
    state.GetClass<PelwinSdk>("PelwinSdk")
        .Function("Init", &PelwinSdk::Init)
        .Function("Login", &PelwinSdk::Login)
        .Function("ReLogin", &PelwinSdk::ReLogin)
        .Function("DoHotfixCheck", &PelwinSdk::DoHotfixCheck)
        .Function("Pay", &PelwinSdk::Pay)
        .Function("GetSmsCode", &PelwinSdk::GetSmsCode)
        .Function("VeritySmsCode", &PelwinSdk::VeritySmsCode)
        .Function("SetCharGUID", &PelwinSdk::SetCharGUID)
        .Function("SetServerID", &PelwinSdk::SetServerID)
        .Function("SetSdkUID", &PelwinSdk::SetSdkUID)
        .Function("InitTessuServiceInfo", &PelwinSdk::InitTessuServiceInfo)
        .Function("InitUserTrack", &PelwinSdk::InitUserTrack)
        .Function("QuestTrackBegin", &PelwinSdk::QuestTrackBegin)
        .Function("QuestTrackEnd", &PelwinSdk::QuestTrackEnd)
        .Function("QuestTrackFail", &PelwinSdk::QuestTrackFail)
        .Function("ReStartGame", &PelwinSdk::ReStartGame)
        .Function("GetSdkUID", &PelwinSdk::GetSdkUID)
        .Function("GetCurrentChanelID", &PelwinSdk::GetCurrentChanelID)
        .Function("GetDeviceUniqueID", &PelwinSdk::GetDeviceUniqueID)
        .Function("GetGetNetInfo", &PelwinSdk::GetGetNetInfo)
        .Function("GetGameID", &PelwinSdk::GetGameID)
        .Function("GetGameChannel", &PelwinSdk::GetGameChannel)
        .Function("CallSDKFunc", &PelwinSdk::CallSDKFunc)
        .Function("CallBoolFunc", &PelwinSdk::CallBoolFunc)
        .Function("CallIntFunc", &PelwinSdk::CallIntFunc)
        .Function("CallFloatFunc", &PelwinSdk::CallFloatFunc)
        .Function("CallStringFunc", &PelwinSdk::CallStringFunc)
        .Function("IsLoginSuccess", &PelwinSdk::IsLoginSuccess)
        .Function("SetIsLoginSuccess", &PelwinSdk::SetIsLoginSuccess)
        .Function("SetUUID", &PelwinSdk::SetUUID)
        .Function("RegisterCallbackFunc", &PelwinSdk::RegisterCallbackFunc)
        .Function("CallGameFunc", &PelwinSdk::CallGameFunc)
        .Function("GetDebugServer", &PelwinSdk::GetDebugServer)
        .Function("SetDebugServer", &PelwinSdk::SetDebugServer)
        .Function("GetDebug", &PelwinSdk::GetDebug)
        .Function("SetDebug", &PelwinSdk::SetDebug)
        .Function("IsSplitPackage", &PelwinSdk::IsSplitPackage)
        .Function("IsDownloadFinished", &PelwinSdk::IsDownloadFinished)
        .Function("GetTotalSize", &PelwinSdk::GetTotalSize)
        .Function("GetCurrentDlSize", &PelwinSdk::GetCurrentDlSize);
    state.GetModule("PelwinSdk")
        .Variable(
            "IsReviewServer", [] { return PelwinSdk::Instance().GetDebugServer(); },
            [](bool isReview) { PelwinSdk::Instance().SetDebugServer(isReview); });
}
