#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>

// Loads data from web sites, only with https and a valid certificate. The callbacks run on the game's thread. They are
// not called any more after the Http object has been destroyed. A request fails if the transfer stalls.
class Http {
public:
    using Done = std::function<void(std::optional<std::string> body)>;  // body: no value if the request failed
    using Progress = std::function<void(int64_t done, int64_t total)>;

    virtual ~Http() = default;
    // Encodes a text so that it can be used as a value in an address.
    static std::string encode(const std::string& text);
    virtual void get(const std::string& url, Done done) = 0;
    // Saves the data to a file. If the file exists, the download continues at its end. It fails if the data is larger
    // than `size` bytes.
    virtual void download(const std::string& url, const std::string& file, int64_t size, Progress progress,
                          std::function<void(bool succeeded)> done) = 0;

    // `certificates` is a file with the trusted certificates. If it is empty, those of the system are used.
    static std::unique_ptr<Http> open(const std::string& certificates = {});
    // For tests: replaces the objects that open() returns.
    static void setMaker(std::function<std::unique_ptr<Http>()> maker);
};
