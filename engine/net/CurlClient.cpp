/*
 * Runs HTTP requests side by side on one thread over a curl multi handle. post(), get() and
 * download() build a Transfer on the caller's thread and queue it; the work thread takes it over,
 * drives it and calls finish() when it ends. Answers and progress leave that thread through the
 * director. mQueued and mEnding are shared between the threads and guarded by mMutex, while a
 * running Transfer belongs to the work thread alone.
 */
#include "engine/net/CurlClient.h"

#include <curl/curl.h>

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <utility>

#include "engine/base/Background.h"
#include "engine/base/Log.h"
#include "engine/base/Services.h"
#include "engine/scene/Director.h"

namespace engine {
namespace {

constexpr std::size_t LargestBody = 4 << 20;
// The shift is worked out as an int, where 1 << 30, 1073741824, still fits and 2 << 30 would not.
constexpr std::size_t LargestFile = 1 << 30;
/// Far below the poorest line that works.
constexpr long TrickleBytesASecond = 100;

// Cuts off: 2.5 gives 2500, and anything from 0 up to 0.001 gives 0, which curl takes for its
// default and not for no time at all.
long milliseconds(double seconds) {
    return static_cast<long>(seconds * 1000);
}

}  // namespace

/// One request, from the question to its answer.
class CurlClient::Transfer {
public:
    // curl keeps `this` for its callbacks, so a Transfer must stay where it was made and is handed
    // on by unique_ptr. One that starts at `http:` may be redirected to either protocol, another
    // one to https alone.
    Transfer(Director& director, const std::string& address, Done done)
        : mDirector(director), mEasy(curl_easy_init()), mDone(std::move(done)) {
        set(CURLOPT_URL, address.c_str());
        set(CURLOPT_PROTOCOLS_STR, "http,https");
        // A server that has moved leaves a redirect behind.
        set(CURLOPT_FOLLOWLOCATION, 1L);
        set(CURLOPT_MAXREDIRS, 5L);
        set(CURLOPT_POSTREDIR, long{CURL_REDIR_POST_ALL});
        set(CURLOPT_REDIR_PROTOCOLS_STR, address.starts_with("http:") ? "http,https" : "https");
        set(CURLOPT_NOSIGNAL, 1L);
        // Or its end waits for a name that nobody resolves.
        set(CURLOPT_QUICK_EXIT, 1L);
        set(CURLOPT_PRIVATE, this);
        set(CURLOPT_WRITEDATA, this);
        set(CURLOPT_WRITEFUNCTION, &Transfer::onBytes);
    }

    ~Transfer() {
        curl_easy_cleanup(mEasy);
        if (mFile != nullptr) std::fclose(mFile);
    }

    // curl_easy_setopt takes variable arguments and does not convert them: T has to be the very
    // type that the option reads, such as 1L and not 1.
    template <class T>
    void set(CURLoption option, T value) {
        curl_easy_setopt(mEasy, option, value);
    }

    void setTimeout(double seconds) { set(CURLOPT_TIMEOUT_MS, milliseconds(seconds)); }

    // Unlike setTimeout(), this sets no limit to the whole request. It fails when connecting takes
    // too long or the speed stays below TrickleBytesASecond for `stallSeconds`.
    void setPatience(double connectSeconds, long stallSeconds) {
        set(CURLOPT_CONNECTTIMEOUT_MS, milliseconds(connectSeconds));
        set(CURLOPT_LOW_SPEED_LIMIT, TrickleBytesASecond);
        set(CURLOPT_LOW_SPEED_TIME, stallSeconds);
    }

    // A file that cannot be opened shows up later, when take() refuses the first bytes.
    // CURLOPT_FAILONERROR turns a status from 400 on into a failure, so that no error page is
    // saved as the file; the answer then carries status 0.
    void writeTo(const std::string& path, std::function<void(int)> progress) {
        mPath = path;
        mFile = std::fopen(path.c_str(), "wb");
        mProgress = std::move(progress);
        set(CURLOPT_FAILONERROR, 1L);
        set(CURLOPT_NOPROGRESS, 0L);
        set(CURLOPT_XFERINFODATA, this);
        set(CURLOPT_XFERINFOFUNCTION, &Transfer::onProgress);
    }

    CURL* easy() const { return mEasy; }

    void finish(CURLcode result) {
        HttpAnswer answer;
        // Buffered bytes may be written only now, so a failed close counts as a failed write. The
        // file is closed before the answer is posted, as its callback may read it.
        const bool isKept = mFile == nullptr || std::fclose(std::exchange(mFile, nullptr)) == 0;
        if (result == CURLE_OK && !isKept) result = CURLE_WRITE_ERROR;
        if (result == CURLE_OK) {
            long status = 0;
            curl_easy_getinfo(mEasy, CURLINFO_RESPONSE_CODE, &status);
            answer = {static_cast<int>(status), std::move(mBody)};
            if (!mPath.empty()) tell(100);
        } else {
            // Addresses carry device and account data and stay out of the log.
            log::complain(std::string("http: ") + curl_easy_strerror(result));
            std::error_code ignored;
            if (!mPath.empty()) std::filesystem::remove(mPath, ignored);
        }
        if (mDone)
            mDirector.post([done = std::move(mDone), answer = std::move(answer)] { done(answer); });
    }

private:
    // curl passes 1 for the size of an item, so `count` is the number of bytes.
    static std::size_t onBytes(const char* bytes, std::size_t, std::size_t count, void* self) {
        return static_cast<Transfer*>(self)->take(bytes, count) ? count : CURL_WRITEFUNC_ERROR;
    }

    static int onProgress(void* self, curl_off_t total, curl_off_t, curl_off_t, curl_off_t) {
        auto& transfer = *static_cast<Transfer*>(self);
        // Without the page that comes with a redirect.
        const auto done = static_cast<curl_off_t>(transfer.mReceived);
        // 512 of 2048 bytes give 25. The total is 0 while it is unknown.
        if (total > 0) transfer.tell(static_cast<int>(done * 100 / total));
        return 0;
    }

    bool take(const char* bytes, std::size_t count) {
        mReceived += count;
        if (mPath.empty()) {
            if (mReceived > LargestBody) return false;
            mBody.append(bytes, count);
            return true;
        }
        return mFile != nullptr && mReceived <= LargestFile &&
               std::fwrite(bytes, 1, count, mFile) == count;
    }

    // Tells a percentage once and only upwards; mPercent starts at -1, so 0 is told as well. The
    // callback is copied, as this transfer may be gone when the director calls it.
    void tell(int percent) {
        if (!mProgress || percent <= mPercent) return;
        mPercent = percent;
        mDirector.post([progress = mProgress, percent] { progress(percent); });
    }

    const Background::Ticket mTicket = the<Background>().begin();
    Director& mDirector;
    CURL* mEasy;
    Done mDone;
    std::string mBody;
    std::size_t mReceived = 0;
    std::string mPath;
    std::FILE* mFile = nullptr;
    std::function<void(int)> mProgress;
    int mPercent = -1;
};

// Asking for the director here makes it the older of the two, so that it outlives the thread.
CurlClient::CurlClient(long stallSeconds)
    : mDirector(the<Director>()), mStallSeconds(stallSeconds) {
    curl_global_init(CURL_GLOBAL_DEFAULT);
    mMulti = curl_multi_init();
    // Started last, since work() uses mMulti at once.
    mThread = std::thread([this] { work(); });
}

CurlClient::~CurlClient() {
    {
        const std::lock_guard lock(mMutex);
        mEnding = true;
    }
    curl_multi_wakeup(mMulti);
    mThread.join();
    curl_multi_cleanup(mMulti);
}

void CurlClient::post(const std::string& address, Done done, double timeoutSeconds) {
    auto transfer = std::make_unique<Transfer>(mDirector, address, std::move(done));
    transfer->setTimeout(timeoutSeconds);
    transfer->set(CURLOPT_POST, 1L);
    transfer->set(CURLOPT_POSTFIELDSIZE, 0L);
    transfer->set(CURLOPT_POSTFIELDS, "");
    add(std::move(transfer));
}

void CurlClient::get(const std::string& address, Done done, double connectSeconds) {
    auto transfer = std::make_unique<Transfer>(mDirector, address, std::move(done));
    transfer->setPatience(connectSeconds, mStallSeconds);
    add(std::move(transfer));
}

void CurlClient::download(const std::string& address, const std::string& file,
                          std::function<void(int)> progress, Done done, double connectSeconds) {
    auto transfer = std::make_unique<Transfer>(mDirector, address, std::move(done));
    transfer->setPatience(connectSeconds, mStallSeconds);
    transfer->writeTo(file, std::move(progress));
    add(std::move(transfer));
}

// A wakeup that comes before the thread sleeps ends its next poll at once, so a new request does
// not wait out the second.
void CurlClient::add(std::unique_ptr<Transfer> transfer) {
    {
        const std::lock_guard lock(mMutex);
        mQueued.push_back(std::move(transfer));
    }
    curl_multi_wakeup(mMulti);
}

// Runs under mMutex, which work() holds.
void CurlClient::startQueued(std::vector<std::unique_ptr<Transfer>>& running) {
    for (auto& transfer : std::exchange(mQueued, {})) {
        curl_multi_add_handle(mMulti, transfer->easy());
        running.push_back(std::move(transfer));
    }
}

void CurlClient::work() {
    std::vector<std::unique_ptr<Transfer>> running;
    for (;;) {
        {
            const std::lock_guard lock(mMutex);
            if (mEnding) break;
            startQueued(running);
        }
        int count = 0;
        curl_multi_perform(mMulti, &count);
        while (const CURLMsg* message = curl_multi_info_read(mMulti, &count)) {
            if (message->msg != CURLMSG_DONE) continue;
            // Copied here, because removing the handle makes the message invalid.
            const CURLcode result = message->data.result;
            const auto ended = std::find_if(
                running.begin(), running.end(),
                [message](const auto& one) { return one->easy() == message->easy_handle; });
            curl_multi_remove_handle(mMulti, (*ended)->easy());
            (*ended)->finish(result);
            running.erase(ended);
        }
        curl_multi_poll(mMulti, nullptr, 0, 1000, nullptr);
    }
    // Without finish(), so no callback is called. The handles leave mMulti before `running`
    // destroys them.
    for (const auto& transfer : running) curl_multi_remove_handle(mMulti, transfer->easy());
}

}  // namespace engine
