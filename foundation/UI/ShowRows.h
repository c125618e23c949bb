#pragma once

#include <memory>
#include <utility>

#include "UI/RankPageListLayer.h"

// Shows a row for each entry in a ScrollView, be they three or ten thousand.
//
//   <ScrollView name="scrollView" gap="5"/>
//   showRows<DailyAchieveView>(need("scrollView"), quests.getAllAchieves());
//
// The row's layout knows how large a row is; the ScrollView has the `gap`, and for a grid `columns` and `rowGap`. An
// entry is whatever the row takes: a model, a pointer, a row of a table, an id, as setModel(entry) or
// setModel(entry, index), which counts from 1. Call it again when something has changed: the rows that stand show it,
// and the player's place and the tap under way stay.
//
// What follows the entries goes to the constructor of each row, once:
//
//   showRows<MailItemView>(need("list"), mails, [this](int64_t id) { choose(id); });
//
// A container is copied. A std::views over what the caller keeps is read anew for every row that comes into sight.
//
// In place of the row's class, a last argument can make the rows: [this] { return createRankItem(m_type); }
template <class Entries, class Make>
    requires requires(Make make) { typename decltype(make())::element_type; }
RankPageListLayer& showRows(Node& scrollView, Entries entries, Make make) {
    using Row = typename decltype(make())::element_type;
    auto& list = RankPageListLayer::in(scrollView, typeid(Row), make);
    list.setDataList(std::move(entries), std::move(make));
    return list;
}
template <class Row, class Entries, class... Args>
RankPageListLayer& showRows(Node& scrollView, Entries entries, Args... args) {
    return showRows(scrollView, std::move(entries), [... args = std::move(args)] { return create<Row>(args...); });
}
