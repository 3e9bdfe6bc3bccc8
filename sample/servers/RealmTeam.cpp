/*
 * Forms, changes and ends teams of players and of wanderers, who have no client. Requests come in
 * through HandleTeam; proposals wait in proposals_ until the guest's client answers or, where
 * nobody has a client to ask, until AnswerWithoutClient finds them due, and both ways lead to
 * Accept. Membership lives in teams_, and clients hear of each change through TellTeam, SendTeam
 * and ShowTeam. A pointer from TeamOf lasts only until a team is added to teams_ or erased from
 * it.
 */
#include "logic/protocol/social/TeamMessages.h"
#include "logic/support/SafeID.h"
#include "sample/servers/RealmState.h"

namespace sample {

namespace {

// The one type of team that is handled here; requests for another are refused or ignored.
constexpr std::uint8_t Type = 0, MostMembers = 5;
constexpr int Moment = 2000;                // milliseconds in which players without a client say yes
const TEAM_KEY Anything(TEAM_KEY::Free, 0); // what teams are formed for

// The guid is the member that the news is about, not the one who hears it.
PDTeamNoticeSC Notice(std::uint64_t guid, PDTeamNoticeSC::Notice what) {
    PDTeamNoticeSC notice;
    notice.TeamType = Type;
    notice.CharGUID = guid;
    notice.Result = what;
    return notice;
}

} // namespace

// Looks among the players first, then among the wanderers, whose objId serves as their guid.
// Anybody else yields a record without a MemberID, which Propose takes as nobody.
MemberInfo Realm::Describe(std::uint64_t guid) const {
    MemberInfo person;
    if (const auto found = players_.find(guid); found != players_.end()) {
        const Player& player = *found->second;
        // Somebody outside a scene keeps his name but gets no place, and ShowTeam then passes him
        // over.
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
    // Set only after the early return above, so that an unknown guid doesn't look like a member.
    person.MemberID = guid;
    person.CharLevel = 1;
    person.RealInfo.HP = person.RealInfo.MaxHP = PlayerHP;
    return person;
}

// Null for somebody without a team. The first match is enough, as Accept takes no guest who
// already has one.
TeamData* Realm::TeamOf(std::uint64_t guid) {
    const auto found = std::ranges::find_if(teams_, [=](const TeamData& team) { return team.FindMemberInfo(guid); });
    return found == teams_.end() ? nullptr : &*found;
}

template<class M>
void Realm::TellTeam(const TeamData& team, const M& message) {
    // Wanderers aren't in players_ and are skipped; players who are away are skipped by Tell.
    for (const MemberInfo& member : team.MemberList)
        if (const auto player = players_.find(member.MemberID); player != players_.end())
            Tell(*player->second, message);
}

void Realm::MarkTeam(std::uint64_t guid, PDPlayerModelInfo& looks) {
    const TeamData* team = TeamOf(guid);
    // Without a team the invalid id is written, so the mark of a former team goes away.
    looks.TeamID = team ? team->TeamID : ValueHelper::INVALID_ID<std::uint64_t>();
    looks.TeamFlag.Set(Type, team && team->IsLeader(guid));
}

void Realm::ShowTeam(std::uint64_t guid) {
    const MemberInfo person = Describe(guid);
    // Somebody who is offline has no map on which his looks could be told.
    if (person.IsOffline()) return;
    constexpr int IdBit = 0, TeamBit = 15, LeaderBit = 17;
    PDPlayerModelInfo looks;
    for (const int bit : {IdBit, TeamBit, LeaderBit}) looks.UpdateFlag.Set(bit, true);
    looks.ObjID = person.ObjID;
    MarkTeam(guid, looks);
    Tell(static_cast<Map>(person.GetMapID()), looks);
}

// Sends the whole team to one player, which a newcomer needs; the others get by with the single
// addition.
void Realm::SendTeam(std::uint64_t guid) {
    const auto player = players_.find(guid);
    const TeamData* team = TeamOf(guid);
    if (player == players_.end() || !team) return;
    PDTeamInfoSC info;
    info.Team = *team;
    Tell(*player->second, info);
}

void Realm::HandleTeam(Player& player, const Packet& packet) {
    const std::uint64_t self = player.character.CharGUID;
    const TeamData* team = TeamOf(self);
    switch (packet.PacketID) {
    case MessageId<PDTeamInvite>: {
        const auto& wish = packet.As<PDTeamInvite>();
        // With no team named, only the type has to fit; otherwise it has to be the inviter's own
        // team. Any member may invite, not just the leader.
        if (wish.TeamID == INVALID_ID ? wish.TeamType != Type : !team || team->TeamID != wish.TeamID)
            return Refuse(player, "invites into a team that isn't its own");
        return Propose({self, wish.TarGUID, wish.TeamID});
    }
    case MessageId<PDTeamInviteReturn>: {
        const auto& answer = packet.As<PDTeamInviteReturn>();
        // A set answer time marks a proposal that no client may answer, so an applicant can't
        // accept his own application. When no team existed yet, the invalid id fits several
        // invitations, and the host tells them apart.
        const auto found = std::ranges::find_if(proposals_, [&](const Proposal& asked) {
            return asked.guest == self && asked.answer == 0 && asked.team == answer.TeamID &&
                   (asked.team != INVALID_ID || asked.host == answer.CharGUID);
        });
        if (found == proposals_.end()) return Refuse(player, "answers what nobody has asked");
        // Copied, because erasing ends what found refers to. A refusal just drops the proposal.
        const Proposal proposal = *found;
        proposals_.erase(found);
        return answer.Result == 1 ? Accept(proposal) : void();
    }
    case MessageId<PDTeamJoin>: {
        const auto wished = std::ranges::find(teams_, packet.As<PDTeamJoin>().TeamID, &TeamData::TeamID);
        if (wished == teams_.end()) return Refuse(player, "applies to a team that there isn't");
        const std::uint64_t leader = wished->GetLeaderGUID();
        // An application is stored with the roles turned round: the leader is the host and the
        // applicant the guest. A leader without a client agrees after two seconds.
        if (!players_.contains(leader)) proposals_.push_back({leader, self, wished->TeamID, Now() + Moment});
        return;
    }
    case MessageId<PDTeamKick>: {
        const auto& wish = packet.As<PDTeamKick>();
        // Both pointers lead into teams_, so comparing them tells whether the two share a team.
        if (wish.TeamType != Type || !team || !team->IsLeader(self) || TeamOf(wish.CharGUID) != team)
            return Refuse(player, "sends away whom it doesn't lead");
        return LeaveTeam(wish.CharGUID);
    }
    case MessageId<PDTeamLeave>:
        return packet.As<PDTeamLeave>().TeamType == Type ? LeaveTeam(self) : void();
    }
}

void Realm::Propose(Proposal proposal) {
    if (proposal.guest == proposal.host || !Describe(proposal.guest).IsValid()) return;
    // A newer proposal replaces the older one of the same pair, so one answer can't match two.
    std::erase_if(proposals_,
                  [&](const Proposal& other) { return other.host == proposal.host && other.guest == proposal.guest; });
    // Describe has vouched for the guest, so whoever isn't a player is a wanderer and gets a time
    // instead of a message.
    if (const auto player = players_.find(proposal.guest); player == players_.end()) {
        proposal.answer = Now() + Moment;
    } else {
        const MemberInfo host = Describe(proposal.host);
        PDTeamInviteSC invitation;
        PDInviteInfo& info = invitation.InviteInfo;
        info.SrcGUID = proposal.host;
        info.SrcName = host.CharName;
        info.SrcRole = host.CharRole;
        info.SrcSex = host.CharSex;
        info.SrcLevel = host.CharLevel;
        info.TeamID = proposal.team;
        info.TeamType = Type;
        info.TeamKey = Anything;
        Tell(*player->second, invitation);
    }
    proposals_.push_back(proposal);
}

void Realm::AnswerWithoutClient() {
    const auto isDue = [](const Proposal& proposal) { return proposal.answer != 0 && proposal.answer <= Now(); };
    // Searches from the start each time, since erasing makes the iterator useless. The copy keeps
    // the proposal alive for Accept.
    for (auto due = proposals_.begin(); (due = std::ranges::find_if(proposals_, isDue)) != proposals_.end();) {
        const Proposal proposal = *due;
        proposals_.erase(due);
        Accept(proposal);
    }
}

void Realm::Accept(const Proposal& proposal) {
    const auto& [host, guest, id, answer] = proposal;
    TeamData* team = TeamOf(host);
    // A team named in the proposal must still be the host's. If none was named but the host has
    // one by now, the guest joins that one.
    if (TeamOf(guest) || (team ? team->GetValidNum() == MostMembers : id != INVALID_ID))
        return; // he has found another team meanwhile, or this one is full or has ended
    if (!team) {
        team = &teams_.emplace_back();
        team->TeamID = ++lastTeam_;
        team->TeamType = Type;
        team->TeamKey = Anything;
        // The host is added first and so stands at position 0.
        team->LeaderPos = 0;
        team->MaxMemberNum = MostMembers;
        team->MemberList.Add(Describe(host));
        SendTeam(host);
        ShowTeam(host);
    }
    PDTeamAddMemberSC addition;
    addition.TeamType = Type;
    // Takes the first gap: with members at 0, 1 and 3 the newcomer gets 2. There is one, as a full
    // team was turned away above.
    addition.Index = 0;
    while (team->MemberList[addition.Index].IsValid()) ++addition.Index;
    addition.Member = Describe(guest);
    // Told before the guest is in the list, so only the others get the addition; he gets the whole
    // team right after.
    TellTeam(*team, addition);
    team->MemberList.Update(addition.Index, addition.Member);
    SendTeam(guest);
    TellTeam(*team, Notice(guest, PDTeamNoticeSC::Entered));
    ShowTeam(guest);
}

void Realm::LeaveTeam(std::uint64_t guid) {
    TeamData* team = TeamOf(guid);
    if (!team) return;
    const bool wasLeader = team->IsLeader(guid);
    // Told before the removal, so that the leaver hears it too.
    TellTeam(*team, Notice(guid, PDTeamNoticeSC::Left));
    team->DelMember(guid);
    ShowTeam(guid);
    // Somebody is left to find, because Accept makes teams of two and a team that shrinks to one
    // ends below.
    const std::uint64_t next = std::ranges::find_if(team->MemberList, &MemberInfo::IsValid)->MemberID;
    if (team->GetValidNum() == 1) {
        TellTeam(*team, Notice(next, PDTeamNoticeSC::Dismissed));
        // From here team is no longer valid; next is a copy, and ShowTeam looks the team up again.
        teams_.erase(teams_.begin() + (team - teams_.data()));
    } else if (wasLeader) {
        team->LeaderPos = team->FindMemberPos(next);
        TellTeam(*team, Notice(next, PDTeamNoticeSC::NewLeader));
    }
    ShowTeam(next);
}

// Renews the member's whole record, so the team's own list changes along with what is told. For
// somebody outside, the place sent is the empty one from Describe.
void Realm::TellWhereabouts(std::uint64_t guid) {
    TeamData* team = TeamOf(guid);
    if (!team) return;
    MemberInfo& member = *team->FindMemberInfo(guid);
    member = Describe(guid);
    PDTeamMemberFreshSceneID place;
    place.CharGUID = guid;
    place.SceneID = member.SceneID;
    place.ObjID = member.ObjID;
    TellTeam(*team, place);
}

void Realm::Socialize(const Creature& wanderer) {
    const TeamData* team = TeamOf(wanderer.objId);
    // One call in eight makes a wanderer with a team leave it.
    if (team && chance_() % 8 == 0) return LeaveTeam(wanderer.objId);
    // Each free player on the meadow has a chance of one in thirty, drawn in turn, and the first
    // hit ends the search, so a call invites one player at most.
    for (const auto& [guid, player] : players_)
        if (player->objId != 0 && player->map == Meadow && !TeamOf(guid) && chance_() % 30 == 0)
            return Propose({wanderer.objId, guid, team ? team->TeamID : ValueHelper::INVALID_ID<std::uint64_t>()});
}

} // namespace sample
