/*
 * Reads rows whose arg is a list of number lists, either as the first number of each entry or as
 * pairs. An unknown key gives an empty result, and 0 from getNumber().
 */
#include "Metadatas/ArgConfig.h"

REGISTER_TABLE(ArgConfig);

std::vector<double> ArgConfig::getList(const std::string& key) {
    std::vector<double> values;
    const ArgConfig* row = find(key);
    for (const auto& entry : row ? row->arg : decltype(arg){}) {
        // With arg [[5, 2], [], [7]], the result is 5 and 7.
        if (!entry.empty()) values.push_back(entry.front());
    }
    return values;
}

double ArgConfig::getNumber(const std::string& key) {
    const std::vector<double> values = getList(key);
    return values.empty() ? 0 : values.front();
}

std::vector<std::pair<int, int>> ArgConfig::getPairs(const std::string& key) {
    std::vector<std::pair<int, int>> pairs;
    const ArgConfig* row = find(key);
    for (const auto& entry : row ? row->arg : decltype(arg){}) {
        // Entries of another length are dropped, and fractions are cut off: [2.9, 3] becomes 2 and
        // 3.
        if (entry.size() == 2) pairs.emplace_back(static_cast<int>(entry[0]), static_cast<int>(entry[1]));
    }
    return pairs;
}
