/*
 * Exercises two ways of passing on changes: an event bus that calls handlers held by listeners,
 * and models that call methods on their observers. The bus tests send events at once or queue them
 * for a later frame, and feed in server messages whose error code decides which handlers run. Much
 * of the checking concerns lists that change while they are being walked. The handlers append to
 * vectors or counters, which are compared afterwards.
 */
#include "EventDispatcher.h"

#include "Base/BaseModel.h"
#include "proto/DailyCopy.pb.h"
#include "proto/Player.pb.h"
#include "support/GameTest.h"

namespace {

inline constexpr Event<int> changed{"changed"};
inline constexpr Event<std::string> changedOtherwise{"changed"};

struct Hearer : Listener {
    std::vector<int> heard;
};

struct ModelObserver {
    virtual void onChange(int) {}

protected:
    // Protected and non-virtual, so nobody can delete an object through the observer interface;
    // observers are owned elsewhere.
    ~ModelObserver() = default;
};
struct MoodObserver {
    virtual void onMood(const std::string&) {}

protected:
    ~MoodObserver() = default;
};
struct Model : BaseModel<ModelObserver> {
    // A second observer list besides the one inherited from BaseModel, so one model can notify two
    // unrelated interfaces.
    Observers<MoodObserver> moods;
};

}  // namespace

TEST_F(GameTest, HandlerCanAddAndRemoveListeners) {
    EventDispatcher& bus = EventDispatcher::instance();
    Hearer first, second, late;
    first.listen(changed, [&](const int& value) {
        first.heard.push_back(value);
        // This runs before second's turn, so second misses even the event being sent. late joins
        // during event 1 and hears nothing until event 2, where listening again still gives a
        // single call.
        second.unlisten(changed);
        late.listen(changed, [&](const int& v) { late.heard.push_back(v); });
    });
    second.listen(changed, [&](const int& value) { second.heard.push_back(value); });
    bus.dispatcher(changed, 1);
    bus.dispatcher(changed, 2);
    EXPECT_EQ(first.heard, (std::vector<int>{1, 2}));
    EXPECT_TRUE(second.heard.empty());
    EXPECT_EQ(late.heard, std::vector<int>{2});
}

TEST_F(GameTest, ListenerAddedAgainDuringEventStillReceivesIt) {
    Hearer panel, manager;
    const auto hear = [&](const int& value) { panel.heard.push_back(value); };
    // manager listens first, so its handler runs before panel's. Unlike a newcomer, a listener
    // that was present when the event began and re-registers during it must get the value, and
    // exactly once.
    manager.listen(changed, [&] {
        panel.unlistenAll();
        panel.listen(changed, hear);
    });
    panel.listen(changed, hear);
    EventDispatcher::instance().dispatcher(changed, 1);
    EXPECT_EQ(panel.heard, std::vector<int>{1});
}

TEST_F(GameTest, RefusalIsShownOnceWithSeveralListeners) {
    Hearer first, second, own;
    int replies = 0;
    first.listenReply<msg::msgs10204>([&](const auto&) { ++replies; });
    second.listenReply<msg::msgs10204>([&](const auto&) { ++replies; });
    // listenReply handlers are skipped when err_code is not 0, while a plain listen handler gets
    // refusals too. Hence own hears 77, 77, 0, but replies stays 0 until the successful reply
    // raises it to 2.
    own.listen<msg::msgs10204>([&](const msg::msgs10204& reply) { own.heard.push_back(reply.err_code()); });
    int shown = 0;
    ErrorFlows::add(77, [&](Scene&, const ErrorOptions&) { ++shown; });
    reply<msg::msgs10204>("err_code: 77");
    EXPECT_EQ(std::pair(replies, shown), std::pair(0, 1));
    reply<msg::msgs10204>("err_code: 77");
    EXPECT_EQ(shown, 2);
    reply<msg::msgs10204>();
    EXPECT_EQ(std::pair(replies, shown), std::pair(2, 2));
    EXPECT_EQ(own.heard, (std::vector<int>{77, 77, 0}));
}

TEST_F(GameTest, RefusalIsShownWithoutListener) {
    int shown = 0;
    ErrorFlows::add(77, [&](Scene&, const ErrorOptions&) { ++shown; });
    // The error flow must not depend on a registered handler. The second reply carries no error,
    // so shown stays at 1.
    reply<msg::msgs12513>("err_code: 77");
    reply<msg::msgs12513>();
    EXPECT_EQ(shown, 1);
}

TEST_F(GameTest, QueuedEventsAreSentInNextFrame) {
    EventDispatcher& bus = EventDispatcher::instance();
    Hearer hearer;
    hearer.listen(changed, [&](const int& value) {
        hearer.heard.push_back(value);
        // The bound ends the chain: 1 and 2 queue 11 and 12, which queue nothing. Messages added
        // while the queue is being sent wait for the following frame instead of extending the
        // current one.
        if (value < 3) bus.addMsg(changed, value + 10);
    });
    bus.addMsg(changed, 1);
    bus.addMsg(changed, 2);
    EXPECT_TRUE(hearer.heard.empty());
    frame();
    EXPECT_EQ(hearer.heard, (std::vector<int>{1, 2}));
    frame();
    EXPECT_EQ(hearer.heard, (std::vector<int>{1, 2, 11, 12}));
}

TEST_F(GameTest, OtherHandlersRunWhenOneThrows) {
    auto& errors = expectErrors();
    Hearer broken, hearer;
    broken.listen(changed, [] { throw std::runtime_error("broken"); });
    hearer.listen(changed, [&](const int& value) { hearer.heard.push_back(value); });
    EventDispatcher::instance().dispatcher(changed, 7);
    EXPECT_EQ(hearer.heard, std::vector<int>{7});
    EXPECT_EQ(errors, std::vector<std::string>{"broken"});
    // Two events have the same name but different argument types. The handler must not read the wrong type.
    EventDispatcher::instance().dispatcher(changedOtherwise, "x");
    EXPECT_EQ(hearer.heard, std::vector<int>{7});
    // One error came from the first event; the mismatched one adds two more, with two handlers
    // registered.
    EXPECT_EQ(errors.size(), 3u);
}

TEST_F(GameTest, NewHandlerReplacesOldOneOfSameListener) {
    Hearer hearer;
    for (const int times : {1, 10}) {
        // times is captured by value because the loop variable is gone when the handler runs. The
        // second handler replaces the first, so 7 yields just 70, not 7 and 70.
        hearer.listen(changed, [&hearer, times](const int& value) { hearer.heard.push_back(value * times); });
    }
    EventDispatcher::instance().dispatcher(changed, 7);
    hearer.unlisten(changed);
    EventDispatcher::instance().dispatcher(changed, 8);
    EXPECT_EQ(hearer.heard, std::vector<int>{70});
}

TEST_F(GameTest, EventNamedLikeCommandDoesntReceiveMessage) {
    Hearer byName;
    int heard = 0;
    // A text name made of digits stays separate from the message command with the same number;
    // sending an event of that name does reach the handler.
    byName.listen("10202", [&] { ++heard; });
    push<msg::msgs10202>();
    EXPECT_EQ(heard, 0);
    EventDispatcher::instance().dispatcher(Event<>{"10202"});
    EXPECT_EQ(heard, 1);
}

TEST_F(GameTest, ViewStopsObservingWhenRemovedFromScene) {
    struct Panel : View, ModelObserver, MoodObserver {
        std::string heard;
        void onChange(int by) override { heard += std::to_string(by); }
        void onMood(const std::string& mood) override { heard += mood; }
    };
    Model model;
    const auto panel = create<Panel>();
    scene().addChild(panel);
    panel->observe(model);
    panel->observe(model.moods);
    model.notifyObservers(&ModelObserver::onChange, 1);
    model.moods.notifyObservers(&MoodObserver::onMood, "glad");
    // Leaving the scene ends the observation without an explicit call, so "sad" is not appended.
    panel->removeFromParent();
    model.moods.notifyObservers(&MoodObserver::onMood, "sad");
    EXPECT_EQ(panel->heard, "1glad");
}

TEST_F(GameTest, ObserverCanRemoveObserversDuringNotification) {
    Model model;
    struct Follower final : ModelObserver {
        std::function<void()> action;
        int calls = 0;
        void onChange(int by) override {
            calls += by;
            if (action) action();
        }
    } first, second;
    first.action = [&] {
        model.removeObserver(first);
        model.removeObserver(second);
    };
    // first is added twice but is called once per round. Its action removes both followers during
    // the first round, yet second still gets that call; the next round reaches neither, leaving 1
    // and 1.
    for (Follower* follower : {&first, &second, &first}) model.addObserver(*follower);
    model.notifyObservers(&ModelObserver::onChange, 1);
    model.notifyObservers(&ModelObserver::onChange, 1);
    EXPECT_EQ(std::pair(first.calls, second.calls), std::pair(1, 1));
}
