#pragma once

#include "logic/records/player/Positions.h"

namespace ClientLogic {

/// One character of the account, as the list before entering the world shows it.
class CharModel : public Record<CharModel> {
public:
    uint64_t CharGUID = INVALID_ID;
    CustomArrayByte<56> Name;
    SCENE_KEY SceneKey;
    uint8_t Sex = 1;
    uint8_t Role = 0;
    uint8_t Branch = 0;
    uint16_t Level = 1;
    uint32_t LastLogoutTime = 0;

    CharModel() { SceneKey.CleanUp(); }
    bool IsValid() const { return CharGUID != INVALID_ID; }

    template<class V>
    void Fields(V& v) {
        v("CharGUID", CharGUID);
        v("Name", Name);
        v("SceneKey", SceneKey);
        v("Sex", Sex);
        v("Role", Role);
        v("Branch", Branch);
        v("Level", Level);
        v("LastLogoutTime", LastLogoutTime);
    }
};

/// The account's characters: the first ValidNum of twelve. A count beyond that is kept as it came, and counts as
/// twelve.
class CharModelList {
public:
    static constexpr int32_t MaxChars = 12;
    CArrayEx<CharModel, MaxChars> Chars;
    uint8_t ValidNum = 0;

    void CleanUp();
    void CopyFrom(const CharModelList& input);
    uint32_t GetPacketSize() const;
    void Read(PacketStream& stream);
    void Write(PacketStream& stream) const;

    bool IsValid() const { return ValidNum != 0; }
    std::span<CharModel> Used() { return {Chars.begin(), Chars.begin() + UsedNum()}; }
    std::span<const CharModel> Used() const { return {Chars.begin(), Chars.begin() + UsedNum()}; }
    /// A full list takes no more.
    void Add(const CharModel& data);
    bool Remove(uint64_t guid);
    /// 255 when there is none.
    uint8_t GetCharIndex(uint64_t guid) const;
    /// Counts around: 13 is the character at 1.
    CharModel& GetCharByIndex(uint8_t char_idx) { return Chars[char_idx % MaxChars]; }
    CharModel* GetCharByRole(uint8_t role);
    bool HasGuid(uint64_t guid) const { return guid != INVALID_ID && GetCharIndex(guid) != INVALID_ID; }

private:
    int32_t UsedNum() const { return std::min<int32_t>(ValidNum, MaxChars); }
};

} // namespace ClientLogic
