#include <iostream>

#include "LogError.h"

// Prints the error of a logError() call. The client has its own version of this function.
void logErrorParts(const std::vector<std::string>& parts) {
    for (const std::string& part : parts) std::cerr << part << ' ';
    std::cerr << std::endl;
}
