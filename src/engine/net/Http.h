#pragma once
// HTTP requests of the main thread. A call is a wait like any other, so it ends with the owner of the task that waits
// for it, and any number of them run in parallel:
//
//   HttpResponse response = co_await HttpCall({.method = "POST", .url = url, .headers = {{"X-Key", key}}, .body = text});
//   if (response.failure == HttpFailure::None) Read(response.body);
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "base/Task.h"

struct HttpRequest {
  std::string method = "GET", url;  // http and https only
  std::vector<std::pair<std::string, std::string>> headers;
  std::string body;
  double timeLimit = 30;              // seconds of real time for the whole exchange
  size_t maxResponseSize = 16 << 20;  // bytes, after unpacking
};

enum class HttpFailure {
  None,
  Connection,  // no response: no network, no such host, refused, timed out
  Status,      // the server answered with 400 or above; the body tells more
  Processing,  // the request could not be sent as given, or the response not processed
};

struct HttpResponse {
  HttpFailure failure = HttpFailure::None;
  int status = 0;  // also on success: 201 is another response than 200
  std::string body, error;
};

bool IsOnThisMachine(const std::string& url);

class HttpCall : public TaskDetail::Wait {
 public:
  explicit HttpCall(HttpRequest request);  // sent when any call is next polled, or by FinishAll
  ~HttpCall();
  bool IsOver() override;
  HttpResponse await_resume();
  static bool IsAnyRunning();
  static void FinishAll(double timeLimit);  // in seconds; blocks: after quit or pause there may be no more frames
  size_t Received() const;                  // bytes so far, to show the progress

 private:
  struct Transfer;
  std::unique_ptr<Transfer> transfer;
};
