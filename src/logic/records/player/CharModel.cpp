/*
 * Keeps the account's characters packed at the front of a fixed array. ValidNum says how many
 * places are in use, and the loops go through UsedNum or Used, which stop at twelve. On the wire
 * the count comes first, then the used characters.
 */
#include "logic/records/player/CharModel.h"

#include "logic/wire/RecordOperations.h"

namespace ClientLogic {

template class Record<CharModel>;

void CharModelList::CleanUp() {
    Chars.CleanUp();
    ValidNum = 0;
}

void CharModelList::CopyFrom(const CharModelList& input) {
    // The count goes first because UsedNum reads it; places beyond it keep their old contents.
    ValidNum = input.ValidNum;
    for (int32_t i = 0; i < UsedNum(); ++i) Chars[i].CopyFrom(input.Chars[i]);
}

uint32_t CharModelList::GetPacketSize() const {
    // One byte for ValidNum.
    uint32_t size = 1;
    for (const CharModel& character : Used()) size += character.GetPacketSize();
    return size;
}

void CharModelList::Read(PacketStream& stream) {
    stream.Read(ValidNum);
    for (CharModel& character : Used()) character.Read(stream);
}

void CharModelList::Write(PacketStream& stream) const {
    stream.Write<uint8_t>(ValidNum);
    for (const CharModel& character : Used()) character.Write(stream);
}

void CharModelList::Add(const CharModel& data) {
    if (ValidNum < MaxChars) Chars[ValidNum++].CopyFrom(data);
}

bool CharModelList::Remove(uint64_t guid) {
    const std::span<CharModel> used = Used();
    const uint8_t index = GetCharIndex(guid);
    if (index == INVALID_ID) return false;
    // Closes the gap in order: removing index 1 of 4 moves 2 to 1 and 3 to 2, then place 3 is
    // cleared.
    for (std::size_t i = index; i + 1 < used.size(); ++i) used[i].CopyFrom(used[i + 1]);
    used.back().CleanUp();
    ValidNum = static_cast<uint8_t>(used.size() - 1);
    return true;
}

uint8_t CharModelList::GetCharIndex(uint64_t guid) const {
    for (int32_t i = 0; i < UsedNum(); ++i)
        if (Chars[i].CharGUID == guid) return static_cast<uint8_t>(i);
    return INVALID_ID;
}

CharModel* CharModelList::GetCharByRole(uint8_t role) {
    for (CharModel& character : Used())
        if (character.IsValid() && character.Role == role) return &character;
    return nullptr;
}

} // namespace ClientLogic
