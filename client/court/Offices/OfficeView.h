#pragma once

class Node;

// Shows an office in any layout with these children: its name in `office`, the first three items of its daily salary in
// `item1` to `item3`, and its privileges in the list `privileges`.
void showOffice(const Node& view, int office);
