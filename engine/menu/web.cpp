// Web requests of jobs.
#include <curl/curl.h>
#include <mutex>
#include "engine/menu/jobs.h"

namespace engine {
namespace {

// Carries out one HTTP request for a job and blocks until it ends or the job is stopped. The
// request runs on a curl multi handle, because waiting there can be interrupted from another
// thread. The options are set first, then a loop drives the transfer while the callback gathers
// the body, and the status is read last. A transfer that fails, is stopped before its end or
// outgrows the limit of 16 MiB gives a default answer, without the data that had come so far.
constexpr std::size_t largest_answer = 16 << 20;
constexpr const char* schemes = "http,https";

// Curl hands over data in pieces. Taking fewer bytes than were given counts as an error in curl,
// so the transfer fails and fetch drops what was gathered.
std::size_t take_data(char* data, std::size_t, std::size_t size, void* to) {
  std::string& answer = *static_cast<std::string*>(to);
  if (answer.size() + size > largest_answer) return 0;  // ends the transfer
  answer.append(data, size);
  return size;
}

struct Transfer {
  CURL* easy = curl_easy_init();
  CURLM* multi = curl_multi_init();
  curl_slist* headers = nullptr;
  // The easy handle leaves the multi handle before either is cleaned up. The header list goes
  // last, since curl keeps only a pointer to it.
  ~Transfer() {
    curl_multi_remove_handle(multi, easy);
    curl_easy_cleanup(easy);
    curl_multi_cleanup(multi);
    curl_slist_free_all(headers);
  }
};

}  // namespace

WebAnswer JobEnvironment::fetch(const WebRequest& request) const {
  static std::once_flag begun;
  std::call_once(begun, [] { curl_global_init(CURL_GLOBAL_DEFAULT); });
  Transfer t;
  WebAnswer answer;
  const auto set = [&](CURLoption option, auto value) { curl_easy_setopt(t.easy, option, value); };
  set(CURLOPT_URL, request.address.c_str());
  set(CURLOPT_PROTOCOLS_STR, schemes);
  set(CURLOPT_REDIR_PROTOCOLS_STR, schemes);
  set(CURLOPT_FOLLOWLOCATION, 1L);
  set(CURLOPT_MAXREDIRS, 5L);
  set(CURLOPT_TIMEOUT_MS, static_cast<long>(request.timeout * 1000));
  set(CURLOPT_NOSIGNAL, 1L);
  set(CURLOPT_QUICK_EXIT, 1L);  // the search for an address isn't waited for when the menu closes
  set(CURLOPT_WRITEFUNCTION, take_data);
  set(CURLOPT_WRITEDATA, &answer.data);
  // Curl doesn't copy this data; the request outlives the transfer because fetch blocks. The size
  // is given so that zero bytes within the data don't end it.
  if (!request.data.empty()) {
    set(CURLOPT_POSTFIELDSIZE, static_cast<long>(request.data.size()));
    set(CURLOPT_POSTFIELDS, request.data.c_str());
  }
  set(CURLOPT_NOBODY, request.method == "HEAD" ? 1L : 0L);
  set(CURLOPT_CUSTOMREQUEST, request.method.c_str());
  for (const std::string& header : request.headers) t.headers = curl_slist_append(t.headers, header.c_str());
  set(CURLOPT_HTTPHEADER, t.headers);

  curl_multi_add_handle(t.multi, t.easy);
  // Without the wake-up, a stop could go unnoticed for the full second of a poll. Declared after
  // the transfer, the callback is destroyed before the multi handle that it uses.
  const std::stop_callback wake(stop, [&] { curl_multi_wakeup(t.multi); });
  int running = 1;
  while (running && !stop.stop_requested() && curl_multi_perform(t.multi, &running) == CURLM_OK)
    if (running) curl_multi_poll(t.multi, nullptr, 0, 1000, nullptr);
  int left = 0;
  const CURLMsg* end = curl_multi_info_read(t.multi, &left);
  // An answer such as 404 is a finished transfer too: it comes back with its code and data, but
  // with ok false.
  if (!end || end->data.result != CURLE_OK) return {};
  long code = 0;
  curl_easy_getinfo(t.easy, CURLINFO_RESPONSE_CODE, &code);
  answer.code = static_cast<int>(code);
  answer.ok = code >= 200 && code < 300;
  return answer;
}

}  // namespace engine
