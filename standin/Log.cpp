#include <iostream>

#include "LogError.h"

// Prints the errors that are reported by code that the client and the server share.
void logErrorParts(const std::vector<std::string>& parts) {
    for (const std::string& part : parts) std::cerr << part << ' ';
    std::cerr << std::endl;
}
