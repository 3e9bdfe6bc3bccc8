#pragma once

#include "logic/records/player/CharModel.h"

namespace ClientLogic {

// From the connection to the arrival in a scene: registration, login, the account's characters, logout. In all replies
// 0 is success and any other Result an error code.

/// 503: the connection's id, and the challenge that the login answers.
class PDClientRegisterResult : public Message<PDClientRegisterResult> {
public:
    uint64_t ClientID = 0xFFFFFFFF; // only the low half
    int32_t Result = 0;
    int32_t RandValid = std::numeric_limits<int32_t>::max();

    template<class V>
    void Fields(V& v) {
        v("ClientID", ClientID);
        v("Result", Result);
        v("RandValid", RandValid);
    }
};

/// 504
class PDAccountLogin : public Message<PDAccountLogin> {
public:
    CustomArrayByte<61> Account;
    CustomArrayByte<32> EncPwd; // in its protected form
    uint32_t Version = 0;
    CustomArrayByte<33> ClientVersion;
    uint32_t PacketCRC = 0; // over the sizes of all messages
    int32_t RandValid = 0;  // the answer to the challenge
    uint16_t PlatfromID = 0;
    uint16_t DeviceType = 0;
    int32_t ServerID = 0;
    FixedString<uint8_t, 65> DeviceUniqueID;

    template<class V>
    void Fields(V& v) {
        v("Account", Account);
        v("EncPwd", EncPwd);
        v("Version", Version);
        v("ClientVersion", ClientVersion);
        v("PacketCRC", PacketCRC);
        v("RandValid", RandValid, Kept());
        v("PlatfromID", PlatfromID);
        v("DeviceType", DeviceType);
        v("ServerID", ServerID);
        v("DeviceUniqueID", DeviceUniqueID, Kept());
    }
};

/// 505: logs in again with the token of the last login.
class PDAccountReLogin : public Message<PDAccountReLogin> {
public:
    CustomArrayByte<61> Account;
    uint32_t Token = INVALID_ID;
    uint32_t PacketCRC = INVALID_ID;
    int32_t RandValid = 0;
    uint16_t PlatfromID = 0;
    uint16_t DeviceType = 0;

    template<class V>
    void Fields(V& v) {
        v("Account", Account);
        v("Token", Token);
        v("PacketCRC", PacketCRC);
        v("RandValid", RandValid);
        v("PlatfromID", PlatfromID);
        v("DeviceType", DeviceType);
    }
};

/// 506: answers both.
class PDAccountLoginResult : public Message<PDAccountLoginResult> {
public:
    CustomArrayByte<61> Account;
    int32_t Result = INVALID_ID;
    uint32_t NowServerTime = INVALID_ID;
    int32_t UTCOffset = INVALID_ID;
    CustomArrayByte<16> EncToken; // enciphered

    template<class V>
    void Fields(V& v) {
        v("Account", Account);
        v("Result", Result);
        v("NowServerTime", NowServerTime);
        v("UTCOffset", UTCOffset);
        v("EncToken", EncToken);
    }
};

/// 508
class PDGetCharListResult : public Message<PDGetCharListResult> {
public:
    CharModelList Data;

    template<class V>
    void Fields(V& v) {
        v("Data", Data);
    }
};

/// 509
class PDCreateChar : public Message<PDCreateChar> {
public:
    CustomArrayByte<56> CharName;
    uint8_t Role = 0;
    uint8_t Sex = 1;
    uint8_t Branch = 0;

    template<class V>
    void Fields(V& v) {
        v("CharName", CharName);
        v("Role", Role);
        v("Sex", Sex);
        v("Branch", Branch);
    }
};

/// 510
class PDCreateCharResult : public Message<PDCreateCharResult> {
public:
    int32_t Result = 1;
    CharModel NewChar;

    template<class V>
    void Fields(V& v) {
        v("Result", Result);
        v("NewChar", NewChar);
    }
};

/// 513 enters the world with a character, 511 deletes it.
class PDCharLogin : public Message<PDCharLogin> {
public:
    uint64_t CharGUID = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("CharGUID", CharGUID);
    }
};

/// 512
class PDDeleteCharResult : public Message<PDDeleteCharResult> {
public:
    int32_t Result = 1;
    uint64_t CharGUID = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("Result", Result);
        v("CharGUID", CharGUID);
    }
};

/// 514
class PDCharLoginResult : public Message<PDCharLoginResult> {
public:
    int32_t Result = 1;

    template<class V>
    void Fields(V& v) {
        v("Result", Result);
    }
};

/// 518
class PDCharLogout : public Message<PDCharLogout> {
public:
    uint64_t CharGUID = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("CharGUID", CharGUID);
    }
};

/// 520: moves the main player into a scene. The client prepares it, confirms, and is told when the entry is complete.
class PDEnterSceneNotify : public Message<PDEnterSceneNotify> {
public:
    SCENE_KEY SceneKey;
    uint32_t SceneID = INVALID_ID;
    SCENE_POS ScenePos;
    uint32_t SceneThreadBlockIdx = INVALID_ID;
    int32_t TransmissionID = INVALID_ID;

    PDEnterSceneNotify() { SceneKey.CleanUp(); }

    template<class V>
    void Fields(V& v) {
        v("SceneKey", SceneKey);
        v("SceneID", SceneID);
        v("ScenePos", ScenePos);
        v("SceneThreadBlockIdx", SceneThreadBlockIdx);
        v("TransmissionID", TransmissionID);
    }
};

/// 521
class PDEnterSceneConfirm : public Message<PDEnterSceneConfirm> {
public:
    uint32_t SceneID = 0;

    template<class V>
    void Fields(V& v) {
        v("SceneID", SceneID, base::ResetTo(INVALID_ID));
    }
};

} // namespace ClientLogic
