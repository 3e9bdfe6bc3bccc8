#include "logic/protocol/social/TeamMessages.h"
#include "logic/support/SafeID.h"
#include "sample/servers/RealmState.h"

namespace sample {

namespace {

constexpr std::uint8_t Types = 2, MostMembers = 5;

PDTeamNoticeSC Notice(const TeamData& team, std::uint64_t guid, PDTeamNoticeSC::Notice what) {
    PDTeamNoticeSC notice;
    notice.TeamType = team.TeamType;
    notice.CharGUID = guid;
    notice.Result = what;
    return notice;
}

} // namespace

MemberInfo Realm::Describe(std::uint64_t guid) const {
    MemberInfo person;
    if (const auto found = players_.find(guid); found != players_.end()) {
        const Player& player = *found->second;
        if (player.objId != 0) {
            person.SceneID = player.scene;
            person.ObjID = player.objId;
        }
        person.CharName = player.character.Name;
        person.CharRole = player.character.Role;
        person.CharSex = player.character.Sex;
    } else {
        const auto wanderer = std::ranges::find(creatures_, guid, &Creature::objId);
        if (wanderer == creatures_.end() || wanderer->kind != Kind::Wanderer) return person;
        if (wanderer->isHere) {
            person.SceneID = SafeID<std::uint16_t, std::uint32_t>(Meadow, 1).GetFinalValue();
            person.ObjID = wanderer->objId;
        }
        person.CharName.SetString(WandererName);
        person.CharRole = 0;
        person.CharSex = 1;
    }
    person.MemberID = guid;
    person.CharLevel = 1;
    person.RealInfo.HP = person.RealInfo.MaxHP = PlayerHP;
    return person;
}

TeamData* Realm::TeamOf(std::uint64_t guid, std::uint8_t type) {
    const auto found = std::ranges::find_if(
        teams_, [&](const TeamData& team) { return team.TeamType == type && team.FindMemberInfo(guid); });
    return found == teams_.end() ? nullptr : &*found;
}

template<class M>
void Realm::TellTeam(const TeamData& team, const M& message) {
    for (const MemberInfo& member : team.MemberList)
        if (const auto player = players_.find(member.MemberID); player != players_.end())
            Tell(*player->second, message);
}

void Realm::MarkTeams(std::uint64_t guid, PDPlayerModelInfo& looks) {
    std::uint64_t* const ids[Types] = {&looks.TeamID, &looks.GroupID};
    for (std::uint8_t type = 0; type < Types; ++type) {
        const TeamData* team = TeamOf(guid, type);
        *ids[type] = team ? team->TeamID : ValueHelper::INVALID_ID<std::uint64_t>();
        looks.TeamFlag.Set(type, team && team->IsLeader(guid));
    }
}

void Realm::ShowTeams(std::uint64_t guid) {
    const MemberInfo person = Describe(guid);
    if (person.IsOffline()) return;
    constexpr int IdBit = 0, TeamBits[] = {15, 16, 17};
    PDPlayerModelInfo looks;
    looks.UpdateFlag.Set(IdBit, true);
    for (const int bit : TeamBits) looks.UpdateFlag.Set(bit, true);
    looks.ObjID = person.ObjID;
    MarkTeams(guid, looks);
    Tell(static_cast<Map>(person.GetMapID()), looks);
}

void Realm::HandleTeam(Player& player, const Packet& packet) {
    const std::uint64_t self = player.character.CharGUID;
    switch (packet.PacketID) {
    case MessageId<PDTeamInvite>: {
        const auto& wish = packet.As<PDTeamInvite>();
        const auto team = std::ranges::find(teams_, wish.TeamID, &TeamData::TeamID);
        if (wish.TeamID == INVALID_ID) return Propose({self, wish.TarGUID, wish.TeamID, wish.TeamType, wish.TeamKey});
        if (team == teams_.end() || !team->FindMemberInfo(self))
            return Refuse(player, "invites into a team that isn't its own");
        return Propose({self, wish.TarGUID, wish.TeamID, team->TeamType, team->TeamKey});
    }
    case MessageId<PDTeamJoin>: {
        const auto team = std::ranges::find(teams_, packet.As<PDTeamJoin>().TeamID, &TeamData::TeamID);
        if (team == teams_.end()) return Refuse(player, "applies to a team that there isn't");
        return Propose({self, team->GetLeaderGUID(), team->TeamID, team->TeamType, team->TeamKey, true});
    }
    case MessageId<PDTeamInviteReturn>: {
        const auto& answer = packet.As<PDTeamInviteReturn>();
        return Answer(player, answer.Result == 1, [&](const Proposal& asked) {
            return !asked.isApplication && asked.team == answer.TeamID &&
                   (answer.TeamID != INVALID_ID || (asked.from == answer.CharGUID && asked.type == answer.TeamType));
        });
    }
    case MessageId<PDTeamJoinReturn>: {
        const auto& answer = packet.As<PDTeamJoinReturn>();
        return Answer(player, answer.Result == 1, [&](const Proposal& asked) {
            return asked.isApplication && asked.team == answer.TeamID && asked.from == answer.SrcGUID;
        });
    }
    case MessageId<PDTeamKick>: {
        const auto& wish = packet.As<PDTeamKick>();
        const TeamData* team = TeamOf(self, wish.TeamType);
        if (!team || !team->IsLeader(self) || TeamOf(wish.CharGUID, wish.TeamType) != team)
            return Refuse(player, "sends away whom it doesn't lead");
        return LeaveTeam(wish.CharGUID, wish.TeamType);
    }
    case MessageId<PDTeamLeave>:
        return LeaveTeam(self, packet.As<PDTeamLeave>().TeamType);
    default:
        return; // there are no guilds or shops
    }
}

void Realm::Propose(Proposal proposal) {
    if (proposal.type >= Types || proposal.to == proposal.from || !Describe(proposal.to).IsValid()) return;
    std::erase_if(proposals_, [&](const Proposal& other) {
        return other.from == proposal.from && other.to == proposal.to && other.type == proposal.type;
    });
    const auto introduce = [&, from = Describe(proposal.from)](auto& info) {
        info.SrcGUID = proposal.from;
        info.SrcName = from.CharName;
        info.SrcRole = from.CharRole;
        info.SrcSex = from.CharSex;
        info.SrcLevel = from.CharLevel;
        info.TeamID = proposal.team;
    };
    const auto player = players_.find(proposal.to);
    if (player == players_.end()) {
        proposal.answer = Now() + 1000 + static_cast<int>(chance_() % 2000);
    } else if (proposal.isApplication) {
        PDTeamJoinSC application;
        introduce(application.Info);
        Tell(*player->second, application);
    } else {
        PDTeamInviteSC invitation;
        introduce(invitation.InviteInfo);
        invitation.InviteInfo.TeamType = proposal.type;
        invitation.InviteInfo.TeamKey = proposal.key;
        Tell(*player->second, invitation);
    }
    proposals_.push_back(proposal);
}

void Realm::Answer(Player& player, bool isWelcome, const std::function<bool(const Proposal&)>& isMeant) {
    const auto found = std::ranges::find_if(proposals_, [&](const Proposal& proposal) {
        return proposal.to == player.character.CharGUID && isMeant(proposal);
    });
    if (found == proposals_.end()) return Refuse(player, "answers what nobody has asked");
    const Proposal proposal = *found;
    proposals_.erase(found);
    if (isWelcome) Accept(proposal);
}

void Realm::AnswerWithoutClient() {
    const auto isDue = [](const Proposal& proposal) { return proposal.answer != 0 && proposal.answer <= Now(); };
    for (auto due = proposals_.begin(); (due = std::ranges::find_if(proposals_, isDue)) != proposals_.end();) {
        const Proposal proposal = *due;
        proposals_.erase(due);
        Accept(proposal);
    }
}

void Realm::Accept(const Proposal& proposal) {
    const auto& [host, guest] =
        proposal.isApplication ? std::pair(proposal.to, proposal.from) : std::pair(proposal.from, proposal.to);
    TeamData* team = TeamOf(host, proposal.type);
    if (TeamOf(guest, proposal.type) || (team ? team->GetValidNum() == MostMembers : proposal.team != INVALID_ID))
        return; // he has found another team meanwhile, or this one is full or has ended
    if (!team) {
        team = &teams_.emplace_back();
        team->TeamID = ++lastTeam_;
        team->TeamType = proposal.type;
        team->TeamKey = proposal.key;
        team->LeaderPos = 0;
        team->MaxMemberNum = MostMembers;
        team->MemberList.Add(Describe(host));
        PDTeamInfoSC founded;
        founded.Team = *team;
        TellTeam(*team, founded);
        ShowTeams(host);
    }
    PDTeamAddMemberSC addition;
    addition.TeamType = team->TeamType;
    addition.Index = 0;
    while (team->MemberList[addition.Index].IsValid()) ++addition.Index;
    addition.Member = Describe(guest);
    TellTeam(*team, addition);
    team->MemberList.Update(addition.Index, addition.Member);
    if (const auto player = players_.find(guest); player != players_.end()) SendTeams(*player->second);
    TellTeam(*team, Notice(*team, guest, PDTeamNoticeSC::Entered));
    ShowTeams(guest);
}

void Realm::LeaveTeam(std::uint64_t guid, std::uint8_t type) {
    TeamData* team = TeamOf(guid, type);
    if (!team) return;
    const bool wasLeader = team->IsLeader(guid);
    TellTeam(*team, Notice(*team, guid, PDTeamNoticeSC::Left));
    team->DelMember(guid);
    ShowTeams(guid);
    const std::uint64_t next = std::ranges::find_if(team->MemberList, &MemberInfo::IsValid)->MemberID;
    if (team->GetValidNum() == 1) {
        TellTeam(*team, Notice(*team, next, PDTeamNoticeSC::Dismissed));
        teams_.erase(teams_.begin() + (team - teams_.data()));
    } else if (wasLeader) {
        team->LeaderPos = team->FindMemberPos(next);
        TellTeam(*team, Notice(*team, next, PDTeamNoticeSC::NewLeader));
    }
    ShowTeams(next);
}

void Realm::TellTeams(std::uint64_t guid) {
    for (TeamData& team : teams_) {
        MemberInfo* member = team.FindMemberInfo(guid);
        if (!member) continue;
        *member = Describe(guid);
        PDTeamMemberFreshSceneID place;
        place.CharGUID = guid;
        place.SceneID = member->SceneID;
        place.ObjID = member->ObjID;
        TellTeam(team, place);
    }
}

void Realm::SendTeams(Player& player) {
    for (const TeamData& team : teams_) {
        if (!team.FindMemberInfo(player.character.CharGUID)) continue;
        PDTeamInfoSC info;
        info.Team = team;
        Tell(player, info);
    }
}

void Realm::Socialize(const Creature& wanderer) {
    constexpr std::uint8_t Type = 0;
    if (TeamOf(wanderer.objId, Type)) {
        if (chance_() % 8 == 0) LeaveTeam(wanderer.objId, Type);
        return;
    }
    for (const auto& [guid, player] : players_)
        if (player->objId != 0 && player->map == Meadow && !TeamOf(guid, Type) && chance_() % 30 == 0)
            return Propose({wanderer.objId, guid, INVALID_ID, Type, {TEAM_KEY::Free, 0}});
}

} // namespace sample
