/*
 * Runs HTTPS requests through one libcurl multi handle, without blocking the caller. get and
 * download prepare a Transfer, and start ties it to an easy handle. Each update lets libcurl move
 * data, which arrives in write, then collects the finished transfers and calls their done
 * callbacks last. Http::open returns this client unless setMaker has installed a maker, which then
 * gets no certificates.
 */
#include "platform/Http.h"

#include <curl/curl.h>

#include <cstdio>
#include <filesystem>
#include <map>

#include "platform/Application.h"
#include "platform/Log.h"

namespace {

// A transfer is given up when it stays below 100 bytes per second for 20 seconds. The whole
// duration has no limit, so a slow but steady download can finish.
constexpr long kConnectSeconds = 10, kStallSeconds = 20, kStallBytes = 100;
constexpr size_t kLargestAnswer = 4 << 20;

class CurlHttp : public Http, public Updatable {
public:
    explicit CurlHttp(std::string certificates) : m_multi(curl_multi_init()), m_certificates(std::move(certificates)) {
        Application::instance().addToUpdateList(*this);
    }
    ~CurlHttp() override {
        Application::instance().removeFromUpdateList(*this);
        // Unfinished transfers end here without a call of done. Each easy handle must leave the
        // multi handle before its cleanup.
        for (const auto& [handle, transfer] : m_transfers) {
            curl_multi_remove_handle(m_multi, handle);
            curl_easy_cleanup(handle);
        }
        curl_multi_cleanup(m_multi);
    }

    void get(const std::string& url, Done done) override {
        auto transfer = std::make_unique<Transfer>();
        transfer->done = [done = std::move(done)](Transfer& t, bool succeeded) {
            done(succeeded ? std::optional(std::move(t.body)) : std::nullopt);
        };
        start(url, std::move(transfer));
    }

    // Continues a partial file: with 300 bytes present, `from` is 300, the server is asked for the
    // rest, and "ab" appends it. `size` is that of the whole file. `progress` must be callable,
    // because write uses its presence to choose the file instead of the body.
    void download(const std::string& url, const std::string& file, int64_t size, Progress progress,
                  std::function<void(bool)> done) override {
        std::error_code none;
        auto transfer = std::make_unique<Transfer>();
        const auto present = std::filesystem::file_size(file, none);
        transfer->from = none ? 0 : static_cast<int64_t>(present);
        transfer->limit = size;
        transfer->progress = std::move(progress);
        transfer->file.reset(std::fopen(file.c_str(), "ab"));
        transfer->done = [file, done = std::move(done)](Transfer& t, bool succeeded) {
            std::error_code ignored;
            if (t.isRefused) std::filesystem::remove(file, ignored);
            done(succeeded);
        };
        start(url, std::move(transfer));
    }

    void update(float) override {
        int running = 0;
        curl_multi_perform(m_multi, &running);
        int left = 0;
        while (const CURLMsg* message = curl_multi_info_read(m_multi, &left)) {
            if (message->msg != CURLMSG_DONE) continue;
            // curl_multi_remove_handle invalidates the message, so handle and result are read
            // before it.
            CURL* handle = message->easy_handle;
            long status = 0;
            curl_easy_getinfo(handle, CURLINFO_RESPONSE_CODE, &status);
            // The transfer lives on in m_ended, so that done runs after this loop, when a callback
            // can start new requests without disturbing it.
            m_ended.push_back(std::move(m_transfers[handle]));
            // The last bytes are written only now, and the disk can be full.
            std::FILE* file = m_ended.back()->file.release();
            // release() has taken the file from the transfer, so it is closed once, and before
            // done can remove or use it.
            const CURLcode result = file && std::fclose(file) != 0 ? CURLE_WRITE_ERROR : message->data.result;
            const bool succeeded = result == CURLE_OK && status >= 200 && status < 300;
            if (!succeeded)
                logLine(std::string("http: ") + curl_easy_strerror(result) + ", status " + std::to_string(status));
            m_ended.back()->succeeded = succeeded;
            constexpr long kNoSuchRange = 416;
            // True if the server can't continue at the end of the existing file. The file is then deleted, because
            // every further attempt would fail, too.
            m_ended.back()->isRefused = result == CURLE_RANGE_ERROR || status == kNoSuchRange;
            m_transfers.erase(handle);
            curl_multi_remove_handle(m_multi, handle);
            curl_easy_cleanup(handle);
        }
        // A callback may destroy this object. The remaining callbacks must not run then.
        if (m_ended.empty()) return;
        const std::weak_ptr<int> alive = m_alive;
        // m_alive holds the only strong reference, so `alive` expires if a callback destroys this
        // object. The list was moved out of the object and survives that.
        for (const auto& transfer : std::exchange(m_ended, {})) {
            if (alive.expired()) return;
            guarded([&] { transfer->done(*transfer, transfer->succeeded); });
        }
    }

private:
    struct Transfer {
        std::string body;
        struct Close {
            void operator()(std::FILE* opened) const { std::fclose(opened); }
        };
        std::unique_ptr<std::FILE, Close> file;
        // from + received is the position in the whole file, which write compares with the limit.
        // get keeps the default of 4 MiB.
        int64_t from = 0, limit = kLargestAnswer, received = 0;
        Progress progress;
        std::function<void(Transfer&, bool)> done;
        bool succeeded = false, isRefused = false;
    };

    void start(const std::string& url, std::unique_ptr<Transfer> transfer) {
        CURL* handle = curl_easy_init();
        curl_easy_setopt(handle, CURLOPT_URL, url.c_str());
        curl_easy_setopt(handle, CURLOPT_PROTOCOLS_STR, "https");
        curl_easy_setopt(handle, CURLOPT_REDIR_PROTOCOLS_STR, "https");
        curl_easy_setopt(handle, CURLOPT_FOLLOWLOCATION, 1L);
        curl_easy_setopt(handle, CURLOPT_FAILONERROR, 1L);
        curl_easy_setopt(handle, CURLOPT_NOSIGNAL, 1L);
        curl_easy_setopt(handle, CURLOPT_CONNECTTIMEOUT, kConnectSeconds);
        curl_easy_setopt(handle, CURLOPT_LOW_SPEED_TIME, kStallSeconds);
        curl_easy_setopt(handle, CURLOPT_LOW_SPEED_LIMIT, kStallBytes);
        if (!m_certificates.empty()) curl_easy_setopt(handle, CURLOPT_CAINFO, m_certificates.c_str());
        if (transfer->from > 0) curl_easy_setopt(handle, CURLOPT_RESUME_FROM_LARGE, curl_off_t{transfer->from});
        // libcurl keeps this raw pointer. It stays valid while the unique_ptr moves to m_transfers
        // and later to m_ended, because the Transfer itself stays in place.
        curl_easy_setopt(handle, CURLOPT_WRITEDATA, transfer.get());
        curl_easy_setopt(handle, CURLOPT_WRITEFUNCTION, &write);
        m_transfers[handle] = std::move(transfer);
        curl_multi_add_handle(m_multi, handle);
    }

    // Receives data. If this returns 0, libcurl cancels the transfer.
    static size_t write(char* data, size_t, size_t size, void* user) {
        Transfer& transfer = *static_cast<Transfer*>(user);
        transfer.received += static_cast<int64_t>(size);
        const int64_t done = transfer.from + transfer.received;
        // Checked before anything is stored. With 300 bytes present and a limit of 1000, 600
        // received bytes give 900 and are kept, but 200 more give 1100 and cancel the transfer.
        if (done > transfer.limit) return 0;
        if (!transfer.progress) {
            transfer.body.append(data, size);
            return size;
        }
        // The file is null if it couldn't be opened, which ends the download at its first data.
        if (!transfer.file || std::fwrite(data, 1, size, transfer.file.get()) != size) return 0;
        guarded([&] { transfer.progress(done, transfer.limit); });
        return size;
    }

    CURLM* m_multi;
    std::string m_certificates;
    std::map<CURL*, std::unique_ptr<Transfer>> m_transfers;
    std::vector<std::unique_ptr<Transfer>> m_ended;
    std::shared_ptr<int> m_alive = std::make_shared<int>();
};

std::function<std::unique_ptr<Http>()>& maker() {
    // A local static is built at the first call, so setMaker also works while other static objects
    // are still being initialized.
    static std::function<std::unique_ptr<Http>()> made;
    return made;
}

}  // namespace

std::string Http::encode(const std::string& text) {
    const std::unique_ptr<char, decltype(&curl_free)> encoded(
        curl_easy_escape(nullptr, text.data(), static_cast<int>(text.size())), &curl_free);
    return encoded ? encoded.get() : "";
}

std::unique_ptr<Http> Http::open(const std::string& certificates) {
    return maker() ? maker()() : std::make_unique<CurlHttp>(certificates);
}
void Http::setMaker(std::function<std::unique_ptr<Http>()> make) { maker() = std::move(make); }
