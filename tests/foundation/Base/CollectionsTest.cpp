/*
 * Tests containers and tables whose contents change while they are in use. Lists and signals are
 * changed from inside their own callbacks, and callbacks throw, to show that the remaining ones
 * still run. The error list from expectErrors() is taken as a reference before the broken step and
 * read afterwards.
 */
#include <nlohmann/json.hpp>

#include "Unused/Set.h"
#include "Unused/SignalSystem.h"
#include "Unused/Template.h"
#include "Unused/UpdateList.h"
#include "support/GameTest.h"

namespace {
struct Ticker {
    std::function<void()> onUpdate;
    int updates = 0;
    void update(float) {
        ++updates;
        if (onUpdate) onUpdate();
    }
};

std::string orderOf(const UpdateList<char, int>& list) {
    std::string order;
    for (const auto& [key, node] : list) order += node;
    return order;
}
}  // namespace

TEST(UpdateListTest, UpdateListKeepsOrderWhenNodesAreSwappedAndRemoved) {
    UpdateList<char, int> list;
    for (int i = 0; i < 4; ++i) list.addNode(static_cast<char>('a' + i), i);
    list.addNode('x', 1);
    // Key 1 is already taken by 'b', so adding 'x' has no effect.
    EXPECT_EQ(orderOf(list), "abcd");
    list.swapNode(0, 1);
    list.swapNode(0, 3);
    list.swapNode(2, 2);
    // The keys move together with their nodes. Swapping 0 and 1 gives "bacd", where 'a' still has
    // key 0. Swapping 0 and 3 then exchanges 'a' and 'd', which gives "bdca".
    EXPECT_EQ(orderOf(list), "bdca");
    EXPECT_EQ(*list.getPreNode(2), 'd');
    EXPECT_EQ(list.getPreNode(1), nullptr);
    // The result is the node after the removed one: 'c' follows 'd' (key 3). Nothing follows 'a',
    // hence the null below.
    EXPECT_EQ(*list.removeNode(3), 'c');
    EXPECT_EQ(list.removeNode(0), nullptr);
    EXPECT_EQ(*list.getBackNode(), 'c');
    list.removeNodeBySelector([](char node) { return node != 'b'; });
    EXPECT_EQ(orderOf(list), "b");
    list.clear();
    list.addNode('z', 9);
    EXPECT_EQ(list.getSize(), 1);
}

TEST_F(GameTest, UpdateListContinuesWhenNodesThrowOrAreRemoved) {
    UpdateList<std::shared_ptr<Ticker>, int> list;
    std::vector<std::shared_ptr<Ticker>> t(5);
    for (auto& ticker : t) ticker = std::make_shared<Ticker>();
    for (int i = 0; i < 4; ++i) list.addNode(t[size_t(i)], i);
    auto& errors = expectErrors();
    t[0]->onUpdate = [] { throw std::runtime_error("broken"); };
    t[1]->onUpdate = [&] {
        list.removeNode(1);
        list.removeNode(2);
    };
    t[3]->onUpdate = [&] { list.addNode(t[4], 4); };
    list.update(0.1f);
    EXPECT_EQ(errors.size(), 1u);
    std::string updates;
    for (const auto& ticker : t) updates += std::to_string(ticker->updates);
    // Node 2 is removed before its turn and gets no update. Node 4 is added during the pass and is
    // still updated in it.
    EXPECT_EQ(updates, "11011");
}

TEST(SetTest, SetsAreAddedSubtractedAndIntersected) {
    const Set<int> a{1, 2, 3}, b{3, 4};
    EXPECT_EQ(a + b, (Set<int>{1, 2, 3, 4}));
    EXPECT_EQ(a - b, (Set<int>{1, 2}));
    EXPECT_EQ((a * b).toString(), "{3}");
}

TEST(SignalTest, SignalHandlerCanRemoveOtherHandlers) {
    Signal<int> signal;
    int first = 0, second = 0;
    std::optional<SignalHandlers> other;
    const SignalHandlers panel = SignalHandlers().on(signal, [&](int value) {
        first += value;
        other.reset();  // closes the other panel
    });
    other = SignalHandlers().on(signal, [&](int value) { second += value; });
    // No signal has been sent yet, so this must not call the handler.
    SignalSystem::inquireLastSignals(panel);
    SignalSystem::addSignalHandlers(panel);
    SignalSystem::addSignalHandlers(panel);
    SignalSystem::addSignalHandlers(*other);
    SignalSystem::distributeSignal(signal, 5);
    // The panel was added twice but is called once. Its handler destroys the other table during
    // the distribution, so that one hears nothing.
    EXPECT_EQ(std::pair(first, second), std::pair(5, 0));
    // This repeats the last value for the panel, so its sum grows from 5 to 10.
    SignalSystem::inquireLastSignals(panel);
    EXPECT_EQ(first, 10);
}

TEST_F(GameTest, SignalHandlersAreRemovedWhenTheirTableIsReplaced) {
    Signal<> signal;
    int old = 0, heard = 0;
    SignalHandlers panel = SignalHandlers().on(signal, [&] { ++old; });
    SignalSystem::addSignalHandlers(panel);
    // The assignment alone must unregister the old handler. The new table begins with a handler
    // that throws, to show that the next one is still called.
    panel = SignalHandlers().on(signal, [] { throw std::runtime_error("broken"); }).on(signal, [&] { ++heard; });
    SignalSystem::addSignalHandlers(panel);
    auto& errors = expectErrors();
    SignalSystem::distributeSignal(signal);
    EXPECT_EQ(std::tuple(old, heard, errors.size()), std::tuple(0, 1, 1u));
}

TEST_F(GameTest, TemplateRecordsInheritMissingFieldsFromBase) {
    auto& errors = expectErrors();
    Template table("Units", {{"0", {{"speed", 1}}},
                             {"1", {{"baseID", 2}, {"hp", 5}}},
                             {"2", {{"baseID", 3}, {"range", 7}}},
                             {"3", {{"baseID", 3}}}});
    const Template::Record* unit = table.get(1);
    ASSERT_NE(unit, nullptr);
    // Row 1 has no range of its own and gets the 7 from its base, row 2.
    EXPECT_EQ(unit->fields->value("range", 0), 7);
    EXPECT_EQ(errors.size(), 1u);  // row 3 names itself as its base
    // Row 9 doesn't exist, so the new record takes its speed from row 0.
    EXPECT_EQ(table.getOrCreateTemplate(9).fields->value("speed", 0), 1);
    EXPECT_EQ(table.get(8), nullptr);
    EXPECT_EQ(errors.size(), 2u);
}
