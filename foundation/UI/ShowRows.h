#pragma once

#include <memory>
#include <utility>

#include "UI/RankPageListLayer.h"

// Shows a row for each entry in a ScrollView. Long lists are no problem, because rows that scroll out of sight are used
// again.
//
//   <ScrollView name="scrollView" gap="5"/>
//   showRows<DailyAchieveView>(need("scrollView"), quests.getAllAchieves());
//
// Each row gets as much room as the first one needs. The ScrollView has the attributes `gap` and, for a grid, `columns`
// and `rowGap`. An entry can be a model, a pointer, a row of a table or an id: the row only needs a function
// setModel(entry) or setModel(entry, index). The index counts from 1.
//
// Call showRows() again after a change. The existing rows then show the new data, and the scroll position stays the
// same. If the order changes, two rows can be exchanged, see RankPageListLayer.
//
// Further arguments are passed to the constructor of each row:
//
//   showRows<MailItemView>(need("list"), mails, [this](int64_t id) { choose(id); });
//
// A container is copied. A view of std::views isn't: it is read again for each row that becomes visible, so its data
// must exist as long as the list.
//
// Instead of the class of the rows, the last argument can be a function that creates a row:
//
//   showRows(need("list"), ranks, [this] { return createRankItem(m_type); });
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
