/*
 * Looks up named values in the table and returns them in simple forms. getList() and getPairs()
 * both fetch their row through findOrLog(), and getNumber() picks from the result of getList(). A
 * missing key throws no exception: it is logged, and the caller gets an empty list or 0.
 */
#include "Metadatas/ArgConfig.h"

#include "Metadatas/Table.h"
#include "platform/Log.h"

REGISTER_TABLE(ArgConfig);

static Found<ArgConfig, std::string> findOrLog(const std::string& key) {
    const auto row = ArgConfig::find(key);
    if (!row) logOnce(row.getFault());
    return row;
}

std::vector<double> ArgConfig::getList(const std::string& key) {
    std::vector<double> values;
    const auto row = findOrLog(key);
    for (const auto& entry : row ? row->arg : decltype(arg){}) {
        // Empty entries are left out, so later ones move up: for [[5], [], [7]], place 1 is 7.
        if (!entry.empty()) values.push_back(entry.front());
    }
    return values;
}

double ArgConfig::getNumber(const std::string& key, size_t place) {
    const std::vector<double> values = getList(key);
    return place < values.size() ? values[place] : 0;
}

std::vector<std::pair<int, int>> ArgConfig::getPairs(const std::string& key) {
    const auto row = findOrLog(key);
    if (!row) return {};
    const auto pairOf = [](double first, double second) {
        return std::pair(static_cast<int>(first), static_cast<int>(second));
    };
    std::vector<std::pair<int, int>> pairs;
    for (const auto& entry : row->arg) {
        // [[101, 5], [102, 3]] gives two pairs here, while [[101], [5]] gives none here and one
        // below.
        if (entry.size() == 2) pairs.push_back(pairOf(entry[0], entry[1]));
    }
    // A single pair can be written as two numbers.
    if (row->arg.size() == 2 && row->arg[0].size() == 1 && row->arg[1].size() == 1)
        pairs.push_back(pairOf(row->arg[0][0], row->arg[1][0]));
    return pairs;
}
