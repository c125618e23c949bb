#pragma once

#include <memory>
#include <vector>

class Node;
class ScrollView;

// Replaces the items of a list. If some of the old items remain, the list keeps its scroll position. After a change of
// the tab, for example, none of them remains, and the list begins at its top. For rows that show data, use showRows().
void showItems(ScrollView& list, const std::vector<std::shared_ptr<Node>>& items);
