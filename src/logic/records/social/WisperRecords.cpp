/*
 * Looks up pieces and wispers by id and compiles the Record operations for their types.
 */
#include "logic/records/social/WisperRecords.h"

#include "logic/records/RecordKey.h"
#include "logic/wire/RecordOperations.h"

namespace ClientLogic {

const WisperPiece& PlayerDBWisper::FindPiece(uint16_t piece_id) const {
    // The key names the field to compare, PieceID, along with the wanted value.
    return PieceList.FindItem(KeyOf(&WisperPiece::PieceID, piece_id));
}

const WisperInfo& PlayerDBWisper::FindWisper(uint16_t wisper_id) const {
    return WisperList.FindItem(KeyOf(&WisperInfo::WisperID, wisper_id));
}

template class Record<WisperPiece>;
template class Record<WisperInfo>;
template class Record<PlayerDBWisper>;

} // namespace ClientLogic
