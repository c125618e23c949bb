/*
 * Looks up the texts for players in one map merged from the JSON files in the texts folder. Both
 * find() overloads return null for an unknown key, while text() falls back to the key itself, so
 * format() in the header has a pattern either way.
 */
#include "Serialize.h"

#include <map>
#include <nlohmann/json.hpp>
#include <set>

#include "platform/Files.h"
#include "platform/Log.h"

namespace {

using Texts = std::map<std::string, std::string, std::less<>>;

const Texts& texts() {
    static FromFiles<Texts> all([] {
        Texts merged;
        for (const std::string& file : Files::list("texts")) {
            const auto content = nlohmann::json::parse(Files::read(file).value_or(""), nullptr, false);
            if (!content.is_object()) {
                // An unreadable file ends here too: it is parsed as "", which gives a discarded
                // value instead of an exception. The other files still count.
                reportError(file + " is no object of texts");
                continue;
            }
            // emplace() keeps the first entry, so for a duplicate key the file listed earlier
            // wins.
            for (const auto& [key, value] : content.items()) {
                if (!value.is_string())
                    reportError(file + ": \"" + key + "\" is no text");
                else if (!merged.emplace(key, value.get<std::string>()).second)
                    reportError(file + ": \"" + key + "\" stands in another file too");
            }
        }
        return merged;
    });
    return *all;
}

void logOnce(const std::string& line) {
    static std::set<std::string> logged;
    if (logged.insert(line).second) logLine(line);
}

}  // namespace

const std::string* Serialize::find(std::string_view key) {
    const auto found = texts().find(key);
    return found == texts().end() ? nullptr : &found->second;
}

const std::string* Serialize::find(int code) { return find(std::to_string(code)); }

const std::string& Serialize::text(std::string_view key) {
    if (const std::string* found = find(key)) return *found;
    logOnce("no text for " + std::string(key));
    // The caller gets a reference, so the key needs a lasting copy; set elements stay in place
    // when others are added.
    static std::set<std::string, std::less<>> missing;
    return *missing.emplace(key).first;
}

std::string Serialize::reportUnfit(std::string_view key, std::string_view reason) {
    logOnce("text " + std::string(key) + " does not fit its values: " + std::string(reason));
    return text(key);
}
