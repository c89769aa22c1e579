/*
 * Runs each request on a detached thread of its own, with a curl handle from a pool that the
 * threads share. post and get fill a Request, and start adds the client's settings, counts it in
 * underWay and launches the thread. perform does the blocking transfer and fills the reply; then
 * the thread gives the handle back and posts to the world, where done is set and the waiters wake.
 * The destructor aborts what runs and waits until the count is 0.
 */
#include "game/net/HttpClient.h"

#include "engine/base/Log.h"
#include "engine/scene/World.h"
#include "engine/text/Utf8.h"

#include <curl/curl.h>
#include <openssl/evp.h>
#include <openssl/pem.h>
#include <openssl/sha.h>

#include <cstring>

// Holds copies of all that a thread needs, so that the thread never reads the client's own
// members, which may change or go meanwhile.
struct HttpClient::Request {
    std::string address, userAgent;
    std::vector<std::pair<std::string, std::string>> fields;
    bool isPost = false;
    std::function<bool(std::string_view)> receive;
    ServerTrust trust;
    double timeout = 0, connectTimeout = 0;
    TransferPtr transfer;
};

// Hashes the public key in its DER form, not the whole certificate, so a renewed certificate with
// the same key keeps its pin. The 32 bytes of the digest become 44 characters of Base64. Empty if
// the file can't be opened or holds no certificate.
std::string ServerTrust::pinOf(const std::string& certificateFile) {
    std::unique_ptr<FILE, decltype(&fclose)> file(std::fopen(certificateFile.c_str(), "r"), fclose);
    std::unique_ptr<X509, decltype(&X509_free)> certificate(
        file ? PEM_read_X509(file.get(), nullptr, nullptr, nullptr) : nullptr, X509_free);
    if (!certificate) return {};
    unsigned char* key = nullptr;
    int length = i2d_X509_PUBKEY(X509_get_X509_PUBKEY(certificate.get()), &key);
    unsigned char digest[SHA256_DIGEST_LENGTH], text[2 * SHA256_DIGEST_LENGTH];
    SHA256(key, static_cast<std::size_t>(length), digest);
    OPENSSL_free(key);
    int size = EVP_EncodeBlock(text, digest, sizeof digest);
    return "sha256//" + std::string(reinterpret_cast<char*>(text), static_cast<std::size_t>(size));
}

namespace {
int checkAbort(void* transfer, curl_off_t, curl_off_t, curl_off_t, curl_off_t) {
    // Anything but 0 makes curl end the transfer with CURLE_ABORTED_BY_CALLBACK, which stateOf
    // turns into Aborted.
    return static_cast<HttpClient::Transfer*>(transfer)->abort;
}

TransferState stateOf(CURLcode code, CURL* handle) {
    switch (code) {
    case CURLE_OK: return TransferState::Finished;
    case CURLE_ABORTED_BY_CALLBACK: return TransferState::Aborted;
    case CURLE_OPERATION_TIMEDOUT: {
        // The connect time is 0 if no connection came about, which tells a server that can't be
        // reached from one that answers too slowly.
        double connected = 0;
        curl_easy_getinfo(handle, CURLINFO_CONNECT_TIME, &connected);
        return connected > 0 ? TransferState::TimedOut : TransferState::ConnectionTimedOut;
    }
    default: return TransferState::Error;
    }
}
} // namespace

HttpClient::HttpClient() {
    // Static, so that curl is set up once per process, and before the first thread can use it.
    static const auto ready = curl_global_init(CURL_GLOBAL_DEFAULT);
    (void)ready;
    World::current().waitingForOthers.add([this] { finish(); });
}

HttpClient::~HttpClient() {
    for (auto& weak : _transfers)
        if (auto transfer = weak.lock()) transfer->abort = true;
    std::unique_lock guard(_threads->lock);
    // Set under the lock that the threads take when they end, so from here on none of them posts
    // to the world any more. Each returns its handle before it lowers the count, so at 0 the pool
    // holds them all for the cleanup.
    _threads->closing = true;
    _threads->idle.wait(guard, [this] { return _threads->underWay == 0; });
    for (auto* handle : _threads->handles) curl_easy_cleanup(handle);
}

void HttpClient::finish() {
    std::unique_lock guard(_threads->lock);
    _threads->idle.wait(guard, [this] { return _threads->underWay == 0; });
}

void* HttpClient::takeHandle(Threads& threads) {
    std::lock_guard guard(threads.lock);
    if (threads.handles.empty()) return curl_easy_init();
    auto* handle = threads.handles.back();
    threads.handles.pop_back();
    // Without the reset, options of the last request, such as its pinned keys or its form, would
    // apply to the next one.
    curl_easy_reset(handle); // keeps its connections
    return handle;
}

HttpClient::TransferPtr HttpClient::post(const std::string& address, const Dict& fields, const std::string& userAgent) {
    auto request = std::make_unique<Request>();
    request->address = address;
    request->userAgent = userAgent;
    request->isPost = true;
    for (auto& [name, value] : fields) request->fields.emplace_back(name, std::string(value.as_string()));
    request->transfer = std::make_shared<Transfer>();
    // Kept aside, since the request is moved away before the caller gets its transfer.
    auto transfer = request->transfer;
    start(std::move(request));
    return transfer;
}

HttpClient::TransferPtr HttpClient::get(const std::string& address, std::function<bool(std::string_view)> receive) {
    auto request = std::make_unique<Request>();
    request->address = address;
    request->receive = std::move(receive);
    request->transfer = std::make_shared<Transfer>();
    auto transfer = request->transfer;
    start(std::move(request));
    return transfer;
}

namespace {
void perform(CURL* handle, const auto& request) {
    // curl_easy_setopt is variadic and converts nothing: a value must already have the type that
    // curl reads, hence the 1L and the casts to long.
    auto option = [handle](CURLoption which, auto value) { curl_easy_setopt(handle, which, value); };
    auto& transfer = *request.transfer;
    option(CURLOPT_URL, request.address.c_str());
    // Keeps curl from using signals for its timeouts, which doesn't work with several threads.
    option(CURLOPT_NOSIGNAL, 1L);
    option(CURLOPT_PROTOCOLS_STR, "https,http");
    option(CURLOPT_TIMEOUT_MS, static_cast<long>(request.timeout * 1000));
    // curl calls the progress function, and with it checkAbort, only when this is off.
    option(CURLOPT_NOPROGRESS, 0L);
    option(CURLOPT_XFERINFOFUNCTION, checkAbort);
    option(CURLOPT_XFERINFODATA, &transfer);
    using Sent = std::remove_cvref_t<decltype(request)>;
    // Captures nothing, so that it can become the plain function pointer curl wants; the request
    // comes in through data. Returning less than the piece's size makes curl stop with a write
    // error, which ends up as TransferState::Error.
    auto receive = [](char* bytes, std::size_t size, std::size_t count, void* data) -> std::size_t {
        auto& request = *static_cast<const Sent*>(data);
        constexpr std::size_t largestReply = 64 << 20; // ten times what the largest login needs
        std::string_view piece(bytes, size * count);
        request.transfer->received += static_cast<std::int64_t>(piece.size());
        if (request.receive) return request.receive(piece) ? piece.size() : 0;
        // Checked before the piece is added, so a body kept in memory never grows beyond 64 MiB.
        if (request.transfer->reply.body.size() + piece.size() > largestReply) return 0;
        request.transfer->reply.body += piece;
        return piece.size();
    };
    option(CURLOPT_WRITEFUNCTION, +receive);
    option(CURLOPT_WRITEDATA, const_cast<void*>(static_cast<const void*>(&request)));
    if (!request.trust.authorities.empty()) option(CURLOPT_CAINFO, request.trust.authorities.c_str());

    // curl doesn't copy what CURLOPT_POSTFIELDS points to, so the form has to live until
    // curl_easy_perform returns.
    std::string form, pins;
    curl_mime* parts = nullptr;
    if (request.isPost) {
        option(CURLOPT_CONNECTTIMEOUT_MS, static_cast<long>(request.connectTimeout * 1000));
        option(CURLOPT_USERAGENT, request.userAgent.c_str());
        // Joined with ";", as curl takes several pins; a key that matches one of them is enough.
        for (auto& pin : request.trust.pinnedKeys) pins += (pins.empty() ? "" : ";") + pin;
        if (!pins.empty()) option(CURLOPT_PINNEDPUBLICKEY, pins.c_str());
        constexpr std::size_t longest = 256;
        // Counts characters, not bytes: a value of 256 stays in the form, and one of 257 sends all
        // the fields as parts.
        bool inParts =
            std::ranges::any_of(request.fields, [](auto& field) { return characterCount(field.second) > longest; });
        if (inParts) {
            parts = curl_mime_init(handle);
            for (auto& [name, value] : request.fields) {
                auto* part = curl_mime_addpart(parts);
                curl_mime_name(part, name.c_str());
                curl_mime_data(part, value.data(), value.size());
            }
            option(CURLOPT_MIMEPOST, parts);
        } else {
            auto escaped = [handle](const std::string& text) {
                std::unique_ptr<char, decltype(&curl_free)> made(
                    curl_easy_escape(handle, text.data(), static_cast<int>(text.size())), curl_free);
                return std::string(made.get());
            };
            // Fields a = "b c" and d = "e" become a=b%20c&d=e.
            for (auto& [name, value] : request.fields)
                form += (form.empty() ? "" : "&") + escaped(name) + "=" + escaped(value);
            option(CURLOPT_POSTFIELDSIZE, static_cast<long>(form.size()));
            option(CURLOPT_POSTFIELDS, form.c_str());
        }
    }
    CURLcode code = curl_easy_perform(handle);
    if (code != CURLE_OK) logInfo("transfer: {}", curl_easy_strerror(code));
    transfer.reply.state = stateOf(code, handle);
    long status = 0;
    // Asked for after failures too; the status is 0 if no response came.
    curl_easy_getinfo(handle, CURLINFO_RESPONSE_CODE, &status);
    transfer.reply.status = static_cast<int>(status);
    // Only now, as the handle uses the parts during the transfer. Null, when there were none, is
    // fine.
    curl_mime_free(parts);
}
} // namespace

void HttpClient::start(std::unique_ptr<Request> request) {
    if (request->isPost) request->trust = trust;
    request->timeout = requestTimeout;
    request->connectTimeout = connectTimeout;
    // The client holds transfers weakly, just to abort them; entries whose transfer is gone are
    // dropped whenever a new one starts.
    std::erase_if(_transfers, [](auto& transfer) { return transfer.expired(); });
    _transfers.push_back(request->transfer);
    {
        std::lock_guard guard(_threads->lock);
        // Counted before the thread exists; otherwise finish or the destructor could see 0 while
        // it is still starting.
        ++_threads->underWay;
    }
    std::thread([threads = _threads, &world = World::current(),
                 request = std::shared_ptr(std::move(request))]() mutable {
        auto* handle = takeHandle(*threads);
        perform(handle, *request);
        auto transfer = request->transfer;
        // Destroys the receiver and what it holds, such as the file a download writes to, before
        // anyone learns that the transfer is done.
        request.reset();
        std::lock_guard guard(threads->lock);
        threads->handles.push_back(handle);
        if (!threads->closing)
            world.post([transfer] {
                transfer->done = true;
                transfer->waiters.wakeAll();
            });
        transfer.reset(); // while the world still stands: whoever waits for it is woken there
        // The last step under the lock, for the client may go as soon as this is 0. The lock
        // itself lives on through the thread's own share of Threads until the guard has released
        // it.
        if (--threads->underWay == 0) threads->idle.notify_all();
    }).detach();
}
