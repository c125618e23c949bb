#pragma once

#include <utility>
#include <vector>

#include "Rank/RankPageListLayer.h"

// The same list over data that is handed to it whole. Its row views show an entry through setModel(data, index).
//
//   m_list = std::make_unique<RankListLayer<RankRow, RankItemView>>(need<ScrollView>("scrollView"),
//                                                                   {.itemWidth = 400, .itemHeight = 60});
//   m_list->setDataList(rows);
template <class Data, class View>
class RankListLayer {
public:
    using Info = RankPageListLayer::Info;  // without dataCounter and viewCreator

    RankListLayer(ScrollView& scrollView, Info info) {
        info.dataCounter = [this] { return static_cast<int>(m_data.size()); };
        info.viewCreator = rowViews<View>([this](int index) { return m_data[static_cast<size_t>(index - 1)]; });
        m_layer = &RankPageListLayer::addTo(scrollView, std::move(info));
    }
    RankListLayer(const RankListLayer&) = delete;
    RankListLayer& operator=(const RankListLayer&) = delete;

    void setDataList(std::vector<Data> data) {
        m_data = std::move(data);
        m_layer->setDataList();
    }
    const std::vector<Data>& getDataList() const { return m_data; }
    RankPageListLayer& layer() { return *m_layer; }

private:
    std::vector<Data> m_data;
    RankPageListLayer* m_layer;
};
