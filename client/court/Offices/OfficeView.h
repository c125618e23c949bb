#pragma once

class Node;

// What an office is and brings, on any layout that names these children: `office`, its name; `item1` to `item3`, what
// it pays each day; `privileges`, a list, what it allows.
void showOffice(const Node& view, int office);
