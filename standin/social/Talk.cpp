/*
 * Gives words to lords whom nobody plays, taken from talk.json. A counter for each occasion, kept
 * in the world's state, moves on to the next line, and placeholders such as {name} are filled in
 * afterwards. Answers and world talk go straight back to the caller, while a comrade's remark
 * waits in a queue until a world rule finds its time has come and sends it to his legion.
 */
#include "social/Talk.h"

#include <algorithm>
#include <fstream>
#include <nlohmann/json.hpp>

#include "Chat/ChatTypes.h"
#include "legion/Legions.h"
#include "social/Chat.h"

namespace {

constexpr size_t kComputers = 11;  // who are met in matches alone

// Parsed at the first call and kept while the program runs, so a changed file needs a restart.
const nlohmann::json& rows() {
    static const auto all = nlohmann::json::parse(std::ifstream(STANDIN_DATA "/talk.json"));
    return all;
}

std::string fill(std::string text, const std::map<std::string, std::string>& places) {
    for (const auto& [place, value] : places) {
        // The search goes on behind the inserted value, so a value that contains its own
        // placeholder can't loop forever.
        for (size_t at = text.find(place); at != std::string::npos; at = text.find(place, at + value.size()))
            text.replace(at, place.size(), value);
    }
    return text;
}

std::string legionNameOf(const Lord& lord) {
    const LegionState* legion = legionOf(lord.id);
    return legion ? legion->name : "";
}

// What has been said, so that it comes again last.
struct Said {
    std::map<std::string, int> times;  // by occasion
    KEPT("Said", times);
};
std::string nextOf(const std::string& occasion, const nlohmann::json& lines) {
    // The counter is raised after use, so three lines come as 0, 1, 2, 0. The list must not be
    // empty, since its size is the divisor.
    const auto turn = static_cast<size_t>(World::instance().states.get<Said>().times[occasion]++);
    return lines.at(turn % lines.size());
}

// Who speaks takes a moment to type.
struct Words {
    int64_t time = 0, legion = 0, speaker = 0;
    std::string text;
};
const WorldRule typing([] {
    auto& all = World::instance().states.get<std::vector<Words>>();
    // Sending and erasing are one pass, so an entry goes out once. If its legion is gone by then,
    // the words are dropped unsaid.
    std::erase_if(all, [](const Words& words) {
        if (words.time > now()) return false;
        const auto legion = allLegions().find(words.legion);
        if (legion != allLegions().end()) tellLegion(legion->second, words.text, *findLord(words.speaker));
        return true;
    });
});

}  // namespace

std::string wordsFor(const std::string& occasion, const std::string& name, const std::string& town) {
    return fill(nextOf(occasion, rows()["comrades"].at(occasion)), {{"{name}", name}, {"{town}", town}});
}

std::string answerTo(const std::string& question, const Lord& asked) {
    for (const auto& row : rows()["answers"]) {
        const auto isIn = [&](const auto& word) {
            return question.find(word.template get<std::string>()) != std::string::npos;
        };
        // The first row with a word that occurs in the question wins, so the order of rows
        // matters.
        if (std::ranges::none_of(row["asked"], isIn)) continue;
        return fill(nextOf(row["asked"][0], row["lines"]),
                    {{"{level}", std::to_string(asked.level)}, {"{legion}", legionNameOf(asked)}});
    }
    return {};
}

const Lord* listenerOf(Peer& peer, bool isInLegion) {
    std::vector<const Lord*> there;
    if (const LegionState* legion = isInLegion ? legionOf(peer) : nullptr) {
        for (const LegionMember* member : comradesAt(*legion, now())) there.push_back(findLord(member->lord.id));
    } else if (!isInLegion) {
        for (const Lord& lord : lords()) {
            if (lord.id > static_cast<int64_t>(kComputers) && isOnline(lord.id)) there.push_back(&lord);
        }
    }
    // The day's number picks, so the choice holds all day while the same lords are there: on day
    // 20003 with five present it is index 3.
    return there.empty() ? nullptr : there[static_cast<size_t>(now() / kDaySeconds) % there.size()];
}

void letComradeSay(const LegionState& legion, const std::string& occasion, const std::string& name, int64_t time) {
    constexpr int64_t kTyping = 4, kOld = 60;
    if (!hasPlayer(legion) || time + kOld < now()) return;
    std::vector<const LegionMember*> there = comradesAt(legion, now());
    std::erase_if(there, [&](const LegionMember* member) { return member->lord.name == name; });
    if (there.empty()) return;
    // Fetched after the checks, so that no line is used up when nobody can speak.
    const std::string words = wordsFor(occasion, name);
    const Lord& speaker = there[std::hash<std::string>()(words) % there.size()]->lord;
    World::instance().states.get<std::vector<Words>>().push_back({time + kTyping, legion.id, speaker.id, words});
}

void addWorldTalk(msg::msgs10801& history) {
    constexpr int64_t kHour = 3600, kHours = 2, kApart = 7;
    const auto& lines = rows()["world"];
    // Speakers and lines follow from the hour alone, so repeated calls within it pick the same
    // ones. The other lord is the next hour's speaker, since hour * 7 + 7 equals (hour + 1) * 7.
    for (int64_t hour = now() / kHour - kHours + 1; hour <= now() / kHour; ++hour) {
        const auto lordOfHour = [&](int64_t turn) -> const Lord& {
            return lords()[kComputers + static_cast<size_t>(hour * kApart + turn) % (lords().size() - kComputers)];
        };
        const Lord &speaker = lordOfHour(0), &other = lordOfHour(kApart);
        msg::msgchat& chat = *history.add_chat_list();
        chat.set_channel(static_cast<int>(ChatChannelType::kWorld));
        chat.set_type(static_cast<int>(ChatType::kText));
        describe(speaker, *chat.mutable_from_role());
        chat.set_content(fill(lines.at(static_cast<size_t>(hour * kApart) % lines.size()),
                              {{"{name}", other.name}, {"{legion}", legionNameOf(other)}}));
    }
}
