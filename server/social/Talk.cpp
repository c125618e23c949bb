/*
 * Finds words and speakers for computer-controlled lords, with texts from talk.json. Public lines
 * go through letSay into a saved queue, from which the rule `typing` publishes them with say when
 * their time comes. Their texts are picked by saved counters, so that they take turns.
 * addWorldTalk instead computes a player's login history from the clock and stores nothing, so
 * logins within the same hour get much the same talk.
 */
#include "social/Talk.h"

#include <algorithm>
#include <fstream>
#include <nlohmann/json.hpp>

#include "Util/Record.h"
#include "account/Servers.h"
#include "battle/Fight.h"
#include "campaigns/Rooms.h"
#include "contests/MatchTeam.h"
#include "legion/Legions.h"
#include "shared/campaigns/TeamCampaignConfig.h"
#include "shared/social/ChatTypes.h"
#include "shared/war/WarCalendar.h"
#include "social/Chat.h"

namespace {

// The file is parsed once, at the first call, so later changes to it need a restart. parse throws
// if the file is missing.
const nlohmann::json& rows() {
    static const auto all = nlohmann::json::parse(std::ifstream("server/data/talk.json"));
    return all;
}

std::string fill(std::string text, const std::map<std::string, std::string>& places) {
    for (const auto& [place, value] : places) {
        // The search goes on behind the inserted value. Otherwise a value that contains its own
        // placeholder, such as a lord named "{name}", would be replaced without end.
        for (size_t at = text.find(place); at != std::string::npos; at = text.find(place, at + value.size()))
            text.replace(at, place.size(), value);
    }
    return text;
}

std::string legionNameOf(const Lord& lord) {
    const LegionState* legion = legionOf(lord.id);
    return legion ? legion->name : "";
}

// Returns the lords who can write in the channel. In the server's channel (本服), these are the lords of the player's
// server.
std::vector<const Lord*> speakersIn(Peer& peer, ChatChannelType channel) {
    std::vector<const Lord*> all;
    for (const Lord& lord : lords()) {
        if (channel != ChatChannelType::kServer || serverOf(peer, lord.id) == peer.role().serverId)
            all.push_back(&lord);
    }
    return all;
}

// How many lines were already used for each occasion. The lines are used in turn.
struct Said {
    std::map<std::string, int> times;  // by occasion
    SAVED_AS("Said", times);
};
std::string nextOf(const std::string& occasion, const nlohmann::json& lines) {
    const auto turn = static_cast<size_t>(World::instance().states.get<Said>().times[occasion]++);
    return lines.at(turn % lines.size());
}

struct Typed {
    std::vector<Words> all;
    SAVED_AS("Typed", all);
};
std::vector<Words>& typed() { return World::instance().states.get<Typed>().all; }
// Lines wait in the order in which they were added, not by time, so the earliest time must be
// searched for.
const WorldRule typing(
    [](int64_t) { return typed().empty() ? kNever : std::ranges::min(typed(), {}, &Words::time).time; },
    [] {
        // say must not lead to letSay, because adding to the vector would invalidate the iterators
        // of erase_if.
        std::erase_if(typed(), [](const Words& words) {
            if (words.time > now()) return false;
            say(words);
            return true;
        });
    });

}  // namespace

void letSay(Words words) { typed().push_back(std::move(words)); }

std::string wordsFor(const std::string& occasion, const std::string& name, const std::string& town) {
    return fill(nextOf(occasion, rows()["comrades"].at(occasion)), {{"{name}", name}, {"{town}", town}});
}

// The first row with a word that occurs in the question wins, so the order of the rows matters.
// The row's first word names its counter. Without a match, the answer is empty.
std::string answerTo(const std::string& question, const Lord& asked) {
    for (const auto& row : rows()["answers"]) {
        const auto isIn = [&](const auto& word) {
            return question.find(word.template get<std::string>()) != std::string::npos;
        };
        if (std::ranges::none_of(row["asked"], isIn)) continue;
        return fill(nextOf(row["asked"][0], row["lines"]),
                    {{"{level}", std::to_string(asked.level)}, {"{legion}", legionNameOf(asked)}});
    }
    return {};
}

const Lord* listenerOf(Peer& peer, ChatChannelType channel) {
    std::vector<const Lord*> there;
    if (channel != ChatChannelType::kFamily) {
        there = speakersIn(peer, channel);
        std::erase_if(there, [](const Lord* lord) { return !isOnline(lord->id); });
    } else if (const LegionState* legion = legionOf(peer)) {
        for (const LegionMember* member : computerMembersAt(*legion, now()))
            there.push_back(&*findComputerLord(member->lord.id));
    }
    // The day picks the lord, so the same one answers all day while the list stays the same. On
    // day 20000 with 7 lords, 20000 % 7 = 1 gives the second.
    return there.empty() ? nullptr : there[static_cast<size_t>(now() / kDaySeconds) % there.size()];
}

void postAsMember(const LegionState& legion, const std::string& occasion, const std::string& name, int64_t time) {
    constexpr int64_t kTyping = 4;
    if (!hasPlayer(legion)) return;
    std::vector<const LegionMember*> there = computerMembersAt(legion, now());
    std::erase_if(there, [&](const LegionMember* member) { return member->lord.name == name; });
    if (there.empty()) return;
    // Only after the checks above, because each call of wordsFor uses up a turn.
    const std::string words = wordsFor(occasion, name);
    const Lord& speaker = there[std::hash<std::string>()(words) % there.size()]->lord;
    letSay({time + kTyping, legion.id, speaker.id, words});
}

void addWorldTalk(Peer& peer, msg::msgs10801& history) {
    // A turn grows by 7 each hour and by 1 more each day, so by 24 * 7 + 1 = 169 from one day to
    // the next.
    constexpr int64_t kHour = 3600, kHours = 2, kApart = 7;
    const auto& lines = rows()["world"];
    // On the next day, the same hour gets other lines.
    const auto turnOf = [](int64_t hour) { return static_cast<size_t>(hour * kApart + hour / 24); };
    const auto add = [&history](const Lord& speaker, ChatChannelType channel, ChatType type, const std::string& words) {
        msg::msgchat& chat = *history.add_chat_list();
        chat.set_channel(static_cast<int>(channel));
        chat.set_type(static_cast<int>(type));
        describe(speaker, *chat.mutable_from_role());
        chat.set_content(words);
    };
    const auto chat = [&](ChatChannelType channel, int64_t hour, size_t turn) {
        const std::vector<const Lord*> speakers = speakersIn(peer, channel);
        const auto lordOf = [&](int64_t place) -> const Lord& {
            return *speakers[static_cast<size_t>(hour * kApart + place) % speakers.size()];
        };
        const Lord& other = lordOf(kApart);
        add(lordOf(static_cast<int64_t>(channel)), channel, ChatType::kText,
            fill(lines.at(turn % lines.size()), {{"{name}", other.name}, {"{legion}", legionNameOf(other)}}));
    };
    const int64_t thisHour = now() / kHour;
    // In hour 1000, this adds the lines of hours 999 and 1000. An hour later, the line of hour
    // 1000 comes first, so the talk seems to move on.
    for (int64_t hour = thisHour - kHours + 1; hour <= thisHour; ++hour)
        chat(ChatChannelType::kWorld, hour, turnOf(hour));
    // Half the list away from this hour's world line, so that the two channels show different
    // texts.
    chat(ChatChannelType::kServer, thisHour, turnOf(thisHour) + lines.size() / 2);
    // 0 on Monday to 6 on Sunday, so the notices need seven entries.
    const int64_t weekday = (now() - WarCalendar::getMondayZeroTime(now())) / kDaySeconds;
    add({}, ChatChannelType::kSystem, ChatType::kText, rows()["notices"].at(static_cast<size_t>(weekday)));

    // Adds an invitation from a computer-controlled lord for whom `fits` returns true. Which of these lords sends it
    // depends on the hour.
    const auto call = [&](ChatType type, const std::function<nlohmann::json(const Lord&)>& recordOf,
                          const std::function<bool(const Lord&)>& fits) {
        std::vector<const Lord*> all;
        for (const Lord& lord : lords()) {
            if (fits(lord)) all.push_back(&lord);
        }
        if (all.empty()) return;
        // The type shifts the turn, so that the invitations of one hour don't all come from the
        // same lord.
        const Lord& lord = *all[turnOf(thisHour + static_cast<int64_t>(type)) % all.size()];
        add(lord, type == ChatType::kApplyTower ? ChatChannelType::kFamily : ChatChannelType::kWorld, type,
            Record::tostring(recordOf(lord)));
    };
    const LegionState* own = legionOf(peer);
    const Lord self = ::lordOf(peer);
    call(
        ChatType::kApplyGroup,
        [](const Lord& lord) -> nlohmann::json {
            // legionOf can't return null here, because `call` asks for a record only after the
            // condition below has accepted the lord.
            const LegionState& legion = *legionOf(lord.id);
            return {{"roleName", lord.name},
                    {"level", lord.level},
                    {"icon", lord.icon},
                    {"rank", lord.tier},
                    {"groupId", std::to_string(legion.id)},
                    {"groupName", legion.name}};
        },
        [&self](const Lord& lord) {
            const LegionState* legion = legionOf(lord.id);
            return legion && checkJoin(*legion, self) == 0;
        });
    call(ChatType::kApplyMatch, callForMatch,
         [type = matchTypeOf(self.level)](const Lord& lord) { return matchTypeOf(lord.level) == type; });
    call(
        ChatType::kApplyTeamWarfare, [](const Lord& lord) { return callOf(lord, TeamType::kWarTeam); },
        [](const Lord& lord) { return lord.level >= TeamCampaignConfig::find(1)->open_level; });
    call(
        ChatType::kApplyTower, [](const Lord& lord) { return callOf(lord, TeamType::kTowerTeam); },
        [own](const Lord& lord) { return own && legionOf(lord.id) == own; });
    // The computer-controlled lord who attacked last shares his report.
    const auto& reports = fightReports();
    const auto fought = std::find_if(reports.rbegin(), reports.rend(), [](const auto& report) {
        return findComputerLord(report.second.attack().id()) != nullptr;
    });
    // The content is only the report's number as text, not the report.
    if (fought != reports.rend())
        add(*findComputerLord(fought->second.attack().id()), ChatChannelType::kWorld, ChatType::kShareReport,
            std::to_string(fought->first));
}
