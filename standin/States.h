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

// The fields of a state that is there again when the server has been started anew, under a name that it never loses:
//
//   struct Academy {
//       std::map<int, msg::msgtech> techns;
//       SAVED_AS("Academy", techns);
//   };
//
// What is saved under another name, or in another form, changes by a Migration (Storage.h).
#define SAVED_AS(name, ...) \
    SAVED_NAME(name)        \
    FIELDS(__VA_ARGS__)
#define SAVED_NAME(name) \
    static std::string savedName() { return name; }

// The same for things that don't depend on each other, such as the items of a bag: what can't be read is left out
// alone.
#define SAVED_SEPARATELY(name, ...)                  \
    static constexpr bool kIsSavedSeparately = true; \
    SAVED_AS(name, __VA_ARGS__)

// What is large and changes by itself, such as a war among the wars, has a row of its own. Its state names those parts,
// and has them, if only as they begin, once its own fields have been read:
//
//   template <class Work>
//   void eachPart(Work work) { for (auto& [number, war] : m_all) work(number, *war); }
//   void dropPart(int64_t number) { m_all.erase(number); }  // which can't be read, or says that it isn't isValid()
template <class State>
inline constexpr bool kHasParts = requires(State& state) { state.eachPart([](int64_t, auto&) {}); };

// Reads such things one by one.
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

// What features keep of a lord or of the world, each in a struct of its own. What can't be read begins anew, alone.
class States {
public:
    // Gives what was saved under a name, or null.
    using Saved = std::function<nlohmann::json(const std::string& name)>;
    States() = default;
    explicit States(Saved saved) : m_saved(std::move(saved)) {}

    template <class State>
    State& get() {
        constexpr bool kIsSaved = requires { State::savedName(); };
        static_assert(kIsSaved || !FieldReader::kHasFields<State>, "a state with fields is SAVED_AS under a name");
        const size_t number = numberOf<State>();
        if (number >= m_all.size()) m_all.resize(number + 1);
        Place& place = m_all[number];
        m_isTouched = place.isTouched = true;
        if (place.value.has_value()) return std::any_cast<State&>(place.value);
        if constexpr (kIsSaved) {
            const std::string& name = Kept<State>::name;
            const nlohmann::json saved = savedAs(name);  // or throws, and nothing is here
            State& state = place.value.emplace<State>();
            const std::string what = "what was saved as " + name;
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
            place.saved = Fingerprint::of(state);
            if constexpr (kHasParts<State>) place.parts = readParts(name, state);
            return state;
        } else {
            return place.value.emplace<State>();
        }
    }

    // All that is kept, as it is now.
    std::map<std::string, nlohmann::json> write() const;

    struct Change {
        std::string name, json;  // "null" for a part that is gone
        bool replacesUnread;     // what could not be read stands in its place
    };
    // What was asked for and has changed since the last time that changes were saved.
    std::vector<Change> changes();
    void confirmSaved();
    // What was asked for is saved once more, whether it has changed or not.
    void saveAgain();
    // By this, something may have changed that stands beside the states.
    void touch() { m_isTouched = true; }
    bool isTouched() const { return m_isTouched || !m_saved; }
    bool isNew() const { return !m_saved; }  // nothing that was saved counts any more

    // Asks for each that any feature keeps, for tests.
    void getAll();

private:
    struct PlaceOfPart {
        size_t saved = 0, now = 0;  // fingerprints; 0 for none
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
            FieldReader reader("what was saved as " + nameOf(name, number));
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
    // Rules ask for their states all the time, so each kind has its place.
    static size_t nextNumber();
    template <class State>
    static size_t numberOf() {
        static const size_t number = nextNumber();
        return number;
    }
    // Known from the program's start. Two of a name are an error then.
    template <class State>
    struct Kept {
        static const std::string name;
    };
    static std::string add(const std::string& name, Kind kind);
    static std::map<std::string, Kind>& kinds();

    std::deque<Place> m_all;  // which stay where they are when more come
    Saved m_saved;
    bool m_isTouched = false;
};

template <class State>
const std::string States::Kept<State>::name = States::add(
    State::savedName(), {[](States& states) { states.get<State>(); },
                         [](const std::any& state) { return writeFields(std::any_cast<const State&>(state)); },
                         [](const std::any& state) { return Fingerprint::of(std::any_cast<const State&>(state)); },
                         partsOf<State>, numberOf<State>()});

// What begins anew with each period: a day, a week.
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
