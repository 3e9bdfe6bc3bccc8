#pragma once

#include "logic/support/TimeAPI.h"
#include "presentation/characters/CharacterTypes.h"

#include <algorithm>
#include <vector>

namespace Client {

/// An object of the server that waits for its character, or for its model.
struct CharacterDataBuffered {
    static constexpr int SHOW_TIME = 5;

    std::uint32_t UniqueID = 0xFFFFFFFF;
    int ModelID = -1;
    CCHAR_TYPE CharType = CCHAR_MONSTER;
    std::uint32_t TopMasterUniqueID = 0xFFFFFFFF;
    std::uint32_t EndShowTime = 0; // of the server

    /// The character waits for that many seconds, at most SHOW_TIME.
    void SetEndTime(int showTime) {
        EndShowTime = ClientLogic::TimeAPI::GetTime() + static_cast<std::uint32_t>(std::clamp(showTime, 0, SHOW_TIME));
    }
    bool IsAllowCreate() const { return ClientLogic::TimeAPI::GetTime() >= EndShowTime; }
};

/// Waiting objects, each once. The latest is served first.
class CharacterQueue {
public:
    using Records = std::vector<CharacterDataBuffered>;

    /// False for one that is there already.
    bool Add(const CharacterDataBuffered& record) {
        if (Contains(record.UniqueID)) return false;
        records_.push_back(record);
        return true;
    }
    bool Remove(std::uint32_t unique_id) {
        return std::erase_if(records_, [&](const auto& record) { return record.UniqueID == unique_id; }) != 0;
    }
    bool Contains(std::uint32_t unique_id) const {
        return std::ranges::find(records_, unique_id, &CharacterDataBuffered::UniqueID) != records_.end();
    }

    /// Offers copies from the latest to the earliest, until the call answers false. It may change the queue.
    template<class F>
    void Walk(F&& call) {
        for (std::size_t i = records_.size(); (i = std::min(i, records_.size())) > 0;)
            if (!call(CharacterDataBuffered(records_[--i]))) return;
    }

private:
    Records records_;
};

} // namespace Client
