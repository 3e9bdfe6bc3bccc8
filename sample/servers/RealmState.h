#pragma once

#include "base/Clock.h"
#include "logic/protocol/items/ItemMessages.h"
#include "logic/protocol/player/ObjectMessages.h"
#include "logic/records/player/CharModel.h"
#include "logic/records/player/PlayerSetting.h"
#include "logic/records/quests/QuestRecords.h"
#include "logic/records/social/TeamRecords.h"
#include "sample/servers/Realm.h"

// What the source files of the realm share.

namespace sample {

using namespace ClientLogic;

inline std::int64_t Now() { return base::Clock::SteadyMilliseconds(); }

/// Its row of the table "CharacterModel"; -1 for the model of a player's job.
constexpr std::int32_t ModelOf(Kind kind) {
    return kind == Kind::Hare ? 2 : kind == Kind::Boar ? 3 : kind == Kind::Elder ? 10 : -1;
}

constexpr const char* WandererName = "Mira";
constexpr int PlayerHP = 1000, BoarHP = 100;
constexpr float RunSpeed = 5, RideSpeed = 8; // metres a second

/// Somebody's way at a steady speed; it may be a single point.
struct Realm::Walk {
    std::vector<POS> points;
    float speed = 0;
    std::int64_t start = Now();

    POS Position() const { return PositionAfter(speed * static_cast<float>(Now() - start) / 1000); }
    /// Whether the walker can be there, give or take the leeway; its client may have been slow.
    bool CanBeAt(const POS& place, float leeway) const;
    const POS& Goal() const { return points.back(); }
    /// Goes on at that speed from where the walker is now.
    void SetSpeed(float now);
    /// Whether the walker has arrived. A single point leads nowhere, so nobody arrives there.
    bool HasEnded() const { return points.size() > 1 && Position().DistIsNear(Goal(), 0.01f); }

private:
    POS PositionAfter(float metres) const;
};

struct Realm::Player {
    CharModel character;
    Line line; // none while away

    Map map = Meadow;
    Walk walk;
    std::uint32_t scene = 0; // that it was told to enter
    std::uint32_t objId = 0; // there; 0 outside
    bool hasBelongings = false;
    int door = 0; // that it is passing
    std::int64_t doorTime = 0;

    bool rides = false;
    int hp = PlayerHP;
    std::map<std::uint32_t, std::int64_t> readyAt; // by skill
    DPlayerQuestBox quests;
    PDGetBagResult bag;
    PDGetEquipBoxResult worn;
    DPlayerSetting setting;

    float Speed() const { return rides && map != Quarry ? RideSpeed : RunSpeed; }
};

struct Realm::Creature {
    std::uint32_t objId;
    Kind kind;
    POS home;
    Walk walk{{home}};
    bool isHere = true;
    int hp = BoarHP;
    std::uint64_t foe = 0; // the player that it fights
    std::int64_t next = 0; // when it does something new
};

/// Asks the guest into the host's team: the one that the host is in when the answer comes, or a new one.
struct Realm::Proposal {
    std::uint64_t host, guest;
    std::uint64_t team;      // invalid when there was none yet
    std::int64_t answer = 0; // when somebody without a client says yes; else the guest's client answers
};

/// An object that is whole and stands or walks.
void FillBase(PDLogicObjBaseInfo& info, std::uint32_t objId, int hp, int maxHP, float speed, const POS& goal);

template<class M>
void Realm::Tell(Player& player, const M& message) {
    if (!player.line) return;
    Request<M> copy;
    copy->CopyFrom(message);
    player.line(std::move(copy));
}

template<class M>
void Realm::Tell(Map map, const M& message, const Player* except) {
    if (IsLocal(map)) return; // everybody has one of their own
    for (const auto& [guid, player] : players_)
        if (player->objId != 0 && player->map == map && player.get() != except) Tell(*player, message);
}

} // namespace sample
