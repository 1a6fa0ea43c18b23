#include "engine/net/Http.h"

#include <curl/curl.h>

#include <chrono>

#include "base/Time.h"

namespace {
constexpr long MostRedirects = 5;
int callCount = 0;  // calls that exist

// All transfers share it, and with it the open connections. It lives as long as the process.
CURLM* Transfers() {
  static CURLM* transfers = [] {
    curl_global_init(CURL_GLOBAL_DEFAULT);
    return curl_multi_init();
  }();
  return transfers;
}

HttpFailure Judge(CURLcode result, int status) {
  switch (result) {
    case CURLE_OK:
      return status >= 400 ? HttpFailure::Status : HttpFailure::None;
    case CURLE_WRITE_ERROR:
    case CURLE_BAD_CONTENT_ENCODING:
    case CURLE_TOO_MANY_REDIRECTS:
    case CURLE_UNSUPPORTED_PROTOCOL:
    case CURLE_URL_MALFORMAT:
      return HttpFailure::Processing;
    default:
      return HttpFailure::Connection;
  }
}
}  // namespace

bool IsOnThisMachine(const std::string& url) {
  return url.starts_with("http://127.0.0.1:") || url.starts_with("http://localhost:");
}

struct HttpCall::Transfer {
  explicit Transfer(HttpRequest asked) : request(std::move(asked)), handle(curl_easy_init()) {
    callCount++;
    Set(CURLOPT_PRIVATE, this);
    Set(CURLOPT_ERRORBUFFER, reason);
    Set(CURLOPT_NOSIGNAL, 1L);
    Set(CURLOPT_QUICK_EXIT, 1L);   // else ending a call blocks until the host lookup is over
    Set(CURLOPT_CAPATH, nullptr);  // else each connection reads all certificates anew, in the middle of a frame
    Set(CURLOPT_TIMEOUT_MS, static_cast<long>(request.timeLimit * 1000));
    Set(CURLOPT_ACCEPT_ENCODING, "gzip");  // a server takes seconds to pack a long save in brotli
    Set(CURLOPT_WRITEDATA, this);
    Set(CURLOPT_WRITEFUNCTION, &Receive);
    SetUrl();
    SetBody();
    if (SetHeaders()) curl_multi_add_handle(Transfers(), handle);
  }
  ~Transfer() {
    callCount--;
    curl_multi_remove_handle(Transfers(), handle);
    curl_easy_cleanup(handle);
    curl_slist_free_all(headers);
  }

  void SetUrl() {
    Set(CURLOPT_URL, request.url.c_str());
    Set(CURLOPT_PROTOCOLS_STR, "http,https");
    Set(CURLOPT_FOLLOWLOCATION, 1L);
    Set(CURLOPT_MAXREDIRS, MostRedirects);
    // Headers may hold keys: an https request must not be redirected to http.
    Set(CURLOPT_REDIR_PROTOCOLS_STR, request.url.starts_with("http:") ? "http,https" : "https");
    // A proxy takes these names for its own machine. Redirects to other hosts still go through it.
    if (IsOnThisMachine(request.url)) Set(CURLOPT_NOPROXY, "127.0.0.1,localhost");
  }
  void SetBody() {
    if (!request.body.empty() || request.method == "POST") {
      Set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request.body.size()));
      Set(CURLOPT_POSTFIELDS, request.body.c_str());
    }
    if (request.method != "GET" && request.method != "POST") Set(CURLOPT_CUSTOMREQUEST, request.method.c_str());
  }
  bool SetHeaders() {
    headers = curl_slist_append(nullptr, "Expect:");  // else large bodies wait a second for a go-ahead
    for (const auto& [name, value] : request.headers) {
      std::string line = name + ": " + value;
      if (line.find_first_of("\r\n") != line.npos) {  // would begin another header, or another request
        response = {HttpFailure::Processing, 0, "", "line break in the header " + name};
        isOver = true;
        return false;
      }
      headers = curl_slist_append(headers, line.c_str());
    }
    Set(CURLOPT_HTTPHEADER, headers);
    return true;
  }
  template <class T>
  void Set(CURLoption option, T value) {
    curl_easy_setopt(handle, option, value);
  }

  static size_t Receive(char* data, size_t size, size_t count, void* to) {
    Transfer& transfer = *static_cast<Transfer*>(to);
    std::string& body = transfer.response.body;
    if (body.size() + size * count > transfer.request.maxResponseSize) return 0;  // ends the transfer
    body.append(data, size * count);
    return size * count;
  }
  void End(CURLcode result) {
    long status = 0;
    curl_easy_getinfo(handle, CURLINFO_RESPONSE_CODE, &status);
    response.status = static_cast<int>(status);
    response.failure = Judge(result, response.status);
    if (response.failure == HttpFailure::Status) response.error = "HTTP/1.1 " + std::to_string(status);
    if (result != CURLE_OK) response.error = *reason ? reason : curl_easy_strerror(result);
    isOver = true;
  }

  HttpRequest request;
  HttpResponse response;
  CURL* handle;
  char reason[CURL_ERROR_SIZE] = "";  // names the host, so that a typo in an address is seen
  curl_slist* headers = nullptr;
  bool isOver = false;
};

HttpCall::HttpCall(HttpRequest request) : transfer(std::make_unique<Transfer>(std::move(request))) {}
HttpCall::~HttpCall() = default;

// The first call that is polled in a frame advances all of them.
bool HttpCall::IsOver() {
  static int64_t lastFrame = -1;
  if (lastFrame != Time.frame) {
    lastFrame = Time.frame;
    int running = 0, waiting = 0;
    curl_multi_perform(Transfers(), &running);
    while (CURLMsg* message = curl_multi_info_read(Transfers(), &waiting)) {
      Transfer* ended = nullptr;
      curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &ended);
      ended->End(message->data.result);
    }
  }
  return transfer->isOver;
}

bool HttpCall::IsAnyRunning() { return callCount > 0; }
void HttpCall::FinishAll(double timeLimit) {
  using Clock = std::chrono::steady_clock;
  const auto end = Clock::now() + std::chrono::duration<double>(timeLimit);
  for (int running = 1; running > 0 && Clock::now() < end;) {
    curl_multi_perform(Transfers(), &running);
    if (running > 0) curl_multi_poll(Transfers(), nullptr, 0, 50, nullptr);
  }
}
size_t HttpCall::Received() const { return transfer->response.body.size(); }

HttpResponse HttpCall::await_resume() {
  Wait::await_resume();
  return std::move(transfer->response);
}
