#pragma once

#include <any>
#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <nlohmann/json.hpp>
#include <string>
#include <vector>

#include "FieldReader.h"
#include "FieldWriter.h"
#include "Fingerprint.h"
#include "MessageJson.h"

// Names the fields of a state that are saved in the database. The first parameter is the name of the state there:
//
//   struct Academy {
//       std::map<int, msg::msgtech> techns;
//       SAVED_AS("Academy", techns);
//   };
//
// If you change the name or the type of a field, or the name of the state, add a Migration (Storage.h). Otherwise the
// saved value is lost, or even the whole state.
#define SAVED_AS(name, ...) \
    SAVED_NAME(name)        \
    FIELDS(__VA_ARGS__)
#define SAVED_NAME(name) \
    static std::string savedName() { return name; }

// Like SAVED_AS, for fields and entries that don't depend on each other, such as the items of a bag. If one of them
// can't be read, the others are still loaded.
#define SAVED_SEPARATELY(name, ...)                  \
    static constexpr bool kIsSavedSeparately = true; \
    SAVED_AS(name, __VA_ARGS__)

// The tables can have changed since a world was saved. A state that contains ids of table rows can have a function
// fitTables(), which removes or replaces those that the tables no longer have. It runs when the state is first used,
// also for new lords. So it can also add the rows that the state doesn't contain yet:
//
//   void fitTables() {
//       for (const auto& row : TerrTechnsConfig::rows()) techns[row.id].set_id(row.id);
//       techns = knownIds<TerrTechnsConfig>(techns);
//   }
//
// The database keeps the old state until the player changes something in it. When the tables have lost rows, the server
// copies the whole world at its start (Storage.h).

// Some states contain large parts that change independently, for example a list of wars. Each part can have its own row
// in the database, so that only changed parts are written. The state must have two functions for this. When its own
// fields have been read, eachPart() must already visit all parts; their values are read afterwards.
//
//   template <class Work>
//   void eachPart(Work work) { for (auto& [number, war] : m_all) work(number, *war); }
//   void dropPart(int64_t number) { m_all.erase(number); }  // for a part that can't be read or isn't isValid()
template <class State>
inline constexpr bool kHasParts = requires(State& state) { state.eachPart([](int64_t, auto&) {}); };

// Reads the fields of a SAVED_SEPARATELY state, and leaves out the entries that can't be read.
class SingleReader {
public:
    SingleReader(const nlohmann::json& saved, std::string what) : m_saved(saved), m_what(std::move(what)) {}
    template <class Value>
    void operator()(const char* name, Value& value) {
        const auto field = m_saved.find(name);
        if (field == m_saved.end()) return;
        if constexpr (requires(typename Value::mapped_type*) { value.clear(); }) {
            for (const auto& [key, entry] : field->items()) {
                Value one;
                if (read({{key, entry}}, one)) value.merge(one);
            }
        } else {
            read(*field, value);
        }
    }
    bool isValid() const { return m_isValid; }

private:
    template <class Value>
    bool read(const nlohmann::json& json, Value& value) {
        FieldReader reader(m_what);
        reader.read(json, value);
        m_isValid &= reader.isValid();
        return reader.isValid();
    }
    const nlohmann::json& m_saved;
    const std::string m_what;
    bool m_isValid = true;
};

// The data that features store for a lord or for the world. Each feature has its own struct. If a struct can't be read
// from the database, only this struct gets its default values.
class States {
public:
    // Returns what the database contains under a name, or null.
    using Saved = std::function<nlohmann::json(const std::string& name)>;
    States() = default;
    explicit States(Saved saved) : m_saved(std::move(saved)) {}

    template <class State>
    State& get() {
        constexpr bool kIsSaved = requires { State::savedName(); };
        static_assert(kIsSaved || !FieldReader::kHasFields<State>, "a state with FIELDS needs a name: use SAVED_AS");
        const size_t number = numberOf<State>();
        if (number >= m_all.size()) m_all.resize(number + 1);
        Place& place = m_all[number];
        m_isTouched = place.isTouched = true;
        if (place.value.has_value()) return std::any_cast<State&>(place.value);
        if constexpr (kIsSaved) {
            const std::string& name = Kept<State>::name;
            const nlohmann::json saved = savedAs(name);  // if this throws, the state isn't created
            State& state = place.value.emplace<State>();
            const std::string what = "the saved state " + name;
            if constexpr (requires { State::kIsSavedSeparately; }) {
                SingleReader reader(saved, what);
                state.eachField(reader);
                place.isUnread = !reader.isValid();
            } else if (!saved.is_null()) {
                FieldReader reader(what);
                reader.read(saved, state);
                if (!reader.isValid()) state = State();
                place.isUnread = !reader.isValid();
            }
            if constexpr (requires { state.fitTables(); }) state.fitTables();
            place.saved = Fingerprint::of(state);
            if constexpr (kHasParts<State>) place.parts = readParts(name, state);
            return state;
        } else {
            return place.value.emplace<State>();
        }
    }

    // Returns the current values of all saved states that have been used, by name.
    std::map<std::string, nlohmann::json> write() const;

    struct Change {
        std::string name, json;  // `json` is "null" if the part was removed
        bool replacesUnread;     // the database contains a value of this name that couldn't be read
    };
    // Returns the states that have changed since the last confirmSaved().
    std::vector<Change> changes();
    void confirmSaved();
    // Makes changes() return all states that have been used, whether or not they have changed.
    void saveAgain();
    // Called when data outside the states may have changed, for example Role::info.
    void touch() { m_isTouched = true; }
    bool isTouched() const { return m_isTouched || !m_saved; }
    bool isNew() const { return !m_saved; }  // never loaded or saved: older rows of the same owner must be deleted

    // Loads the states of all features, for tests.
    void getAll();

private:
    struct PlaceOfPart {
        size_t saved = 0, now = 0;  // fingerprints; 0 if the part doesn't exist; `now` is set by changes()
        bool isUnread = false;
    };
    struct Place {
        std::any value;
        bool isTouched = false, isUnread = false;
        size_t saved = 0, now = 0;  // fingerprints
        std::map<int64_t, PlaceOfPart> parts;
    };
    struct Part {
        int64_t number;
        size_t fingerprint;
        std::function<nlohmann::json()> write;
    };
    struct Kind {
        void (*get)(States&);
        nlohmann::json (*write)(const std::any&);
        size_t (*fingerprint)(const std::any&);
        std::vector<Part> (*parts)(const std::any&);
        size_t number;
    };
    nlohmann::json savedAs(const std::string& name) const { return m_saved ? m_saved(name) : nlohmann::json(); }
    static std::string nameOf(const std::string& state, int64_t part) { return state + " " + std::to_string(part); }
    template <class State>
    std::map<int64_t, PlaceOfPart> readParts(const std::string& name, State& state) {
        std::map<int64_t, PlaceOfPart> places;
        state.eachPart([&](int64_t number, auto& part) {
            FieldReader reader("the saved state " + nameOf(name, number));
            const nlohmann::json saved = savedAs(nameOf(name, number));
            if (!saved.is_null()) reader.read(saved, part);
            bool isValid = !saved.is_null() && reader.isValid();
            if constexpr (requires { part.isValid(); }) isValid = isValid && part.isValid();
            places[number] = {.saved = Fingerprint::of(part), .isUnread = !isValid};
        });
        for (const auto& [number, place] : places) {
            if (place.isUnread) state.dropPart(number);
        }
        return places;
    }
    template <class State>
    static std::vector<Part> partsOf(const std::any& value) {
        std::vector<Part> parts;
        if constexpr (kHasParts<State>) {
            auto& state = const_cast<State&>(std::any_cast<const State&>(value));  // NOLINT: which is only read
            state.eachPart([&parts](int64_t number, auto& part) {
                parts.push_back({number, Fingerprint::of(part), [&part] {
                                     const PackedMessages packed;
                                     return writeFields(part);
                                 }});
            });
        }
        return parts;
    }
    // Each type of state has a fixed index in m_all. This makes get() fast, which rules call very often.
    static size_t nextNumber();
    template <class State>
    static size_t numberOf() {
        static const size_t number = nextNumber();
        return number;
    }
    // The name of a saved state. It is registered at the start of the program, and two states with the same name are an
    // error.
    template <class State>
    struct Kept {
        static const std::string name;
    };
    static std::string add(const std::string& name, Kind kind);
    static std::map<std::string, Kind>& kinds();

    std::deque<Place> m_all;  // a deque, because references to its elements must stay valid when it grows
    Saved m_saved;
    bool m_isTouched = false;
};

template <class State>
const std::string States::Kept<State>::name = States::add(
    State::savedName(), {[](States& states) { states.get<State>(); },
                         [](const std::any& state) { return writeFields(std::any_cast<const State&>(state)); },
                         [](const std::any& state) { return Fingerprint::of(std::any_cast<const State&>(state)); },
                         partsOf<State>, numberOf<State>()});

// A state that is reset at the start of each period, for example each day.
template <class State>
struct Renewed {
    int64_t period = 0;
    State kept;

    State& in(int64_t current) {
        if (period != current) {
            period = current;
            kept = State();
        }
        return kept;
    }
    template <class Visitor>
        requires requires(State& state, Visitor& visitor) { state.eachField(visitor); }
    void eachField(Visitor& visitor) {
        visitor("period", period);
        visitor("kept", kept);
    }
};
template <class State>
struct Daily : Renewed<State> {
    static std::string savedName()
        requires requires { State::savedName(); }
    {
        return "Daily<" + State::savedName() + ">";
    }
};
template <class State>
struct Weekly : Renewed<State> {
    static std::string savedName()
        requires requires { State::savedName(); }
    {
        return "Weekly<" + State::savedName() + ">";
    }
};
