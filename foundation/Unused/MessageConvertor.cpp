/*
 * Applies changes, addressed by a text path, to the JSON data of registered managers. Each
 * DataManager enters itself in a table by name; split() cuts the target text into that name and
 * the field names, and change() walks down the data and writes the value. common_data_multi() gets
 * the value directly, while common_typedata_multi() finds it in a message by the same path. After
 * a write the manager is told first, and an event follows if it returns false.
 */
#include "Unused/MessageConvertor.h"

#include <algorithm>
#include <cctype>
#include <map>
#include <nlohmann/json.hpp>

#include "EventDispatcher.h"
#include "LogError.h"
#include "Net/CommonDataChange.h"
#include "Setting.h"
#include "Util/FindIn.h"
#include "Util/Record.h"
#include "platform/Log.h"

using Json = nlohmann::json;

namespace {

std::map<std::string, DataManager*>& managers() {
    static std::map<std::string, DataManager*> all;
    return all;
}

struct Target {
    std::string manager;
    bool hasPath = false;
    DataManager::Path path;
    std::string pathText;
};

// Splits a target into the manager's name and the path. The name is the first word of letters and digits; with
// `needsPath`, the first one before a dot.
std::optional<Target> split(const std::string& subcmd, bool needsPath) {
    const auto isWord = [](unsigned char c) { return std::isalnum(c) != 0; };
    for (auto begin = std::ranges::find_if(subcmd, isWord); begin != subcmd.end();) {
        const auto end = std::find_if_not(begin, subcmd.end(), isWord);
        const bool hasDot = end != subcmd.end() && *end == '.';
        // With `needsPath`, "set hero.level" skips "set" and gives the manager "hero" and the path
        // "level".
        if (!hasDot && needsPath) {
            begin = std::find_if(end, subcmd.end(), isWord);
            continue;
        }
        Target target{.manager = {begin, end}, .pathText = {hasDot ? end + 1 : end, subcmd.end()}};
        target.hasPath = !target.pathText.empty() || needsPath;
        // `at` may equal the length, so even an empty text yields one empty name. A target with
        // hasPath therefore has at least one path element, which change() needs for path.back().
        for (size_t at = 0; target.hasPath && at <= target.pathText.size();) {
            const size_t dot = std::min(target.pathText.size(), target.pathText.find('.', at));
            target.path.push_back(target.pathText.substr(at, dot - at));
            at = dot + 1;
        }
        return target;
    }
    return std::nullopt;
}

void change(const Target& target, const std::string& subcmd, const char* warning, const Json& value) {
    DataManager* manager = getDataManager(target.manager);
    if (!manager) return;
    Json* record = manager->getData();
    if (!record) {  // The data hasn't been loaded yet. Only desktops report this, for developers.
        if (isDesktop()) logError(target.manager + "/" + target.pathText);
        return;
    }
    for (size_t i = 0; i + 1 < target.path.size(); ++i) {
        Json* inner = Record::find(*record, target.path[i]);
        // A null or false on the way counts as a missing record and is replaced by an empty one.
        if (!inner || inner->is_null() || *inner == false) {
            logLine(warning + subcmd + " " + target.path[i]);
            if (!Record::set(*record, target.path[i], Json::object())) return;
            inner = Record::find(*record, target.path[i]);
        }
        record = inner;
    }
    const std::string& last = target.path.back();
    const Json* old = Record::find(*record, last);
    // A copy, because the next step overwrites the value in the record.
    const Json oldValue = old ? *old : Json();
    if (!Record::set(*record, last, value)) return;
    if (!manager->callMsgOnDataUpdate(target.path, value, oldValue))
        EventDispatcher::instance().addMsg(Event<CommonDataChange>{"common_data_" + target.manager},
                                           {target.path, std::make_shared<const Json>(value)});
}

// Returns nothing and reports an error if the record can't be read.
std::optional<Json> analyzeUnionValue(const MessageConvertor::UnionValue& data) {
    if (data.table) {
        auto record = Record::read(*data.table);
        if (!record) logError("no data: " + *data.table);
        return record;
    }
    // With no member set this is a JSON null, which is still a value and gets written.
    return data.number ? Json(*data.number) : data.str ? Json(*data.str) : data.flag ? Json(*data.flag) : Json();
}

}  // namespace

DataManager::DataManager(std::string name) : m_name(std::move(name)) { managers()[m_name] = this; }
DataManager::~DataManager() {
    // A newer manager of the same name may have taken over the entry, which must then stay.
    if (getDataManager(m_name) == this) managers().erase(m_name);
}

DataManager* getDataManager(const std::string& name) { return findIn(managers(), name); }

void MessageConvertor::common_data_multi(const std::string& subcmd, const UnionValue& data) {
    const auto target = split(subcmd, true);
    if (!target) return;
    if (const auto value = analyzeUnionValue(data)) change(*target, subcmd, "Warining_CommonData.............", *value);
}

void MessageConvertor::common_typedata_multi(const std::string& subcmd, const Json& message) {
    logLine("*****************LOAD MODULE DATA : " + subcmd + "*********************");
    const auto target = split(subcmd, false);
    if (!target) return;
    const Json* value = Record::find(message, target->manager);
    if (!value) return logError(target->manager);
    if (!target->hasPath) {
        if (DataManager* manager = getDataManager(target->manager)) manager->loadData(*value);
        return;
    }
    // If a record on the way is missing, nothing changes; if only the last field is missing, null
    // is written. For "hero.cards.3", a message without `cards` is ignored, but an empty `cards`
    // sets field 3 to null.
    for (const std::string& key : target->path) {
        if (!value || !value->is_structured()) return;
        value = Record::find(*value, key);
    }
    change(*target, subcmd, "Warining_CommonTypeData.............", value ? *value : Json());
}
