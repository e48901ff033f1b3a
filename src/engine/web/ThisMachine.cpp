#include "web/ThisMachine.h"

#include <algorithm>
#include <memory>

#include <curl/curl.h>

bool isOnThisMachine(const std::string& url) {
    const std::unique_ptr<CURLU, void (*)(CURLU*)> parts(curl_url(), curl_url_cleanup);
    char* text = nullptr;
    if (curl_url_set(parts.get(), CURLUPART_URL, url.c_str(), 0) != CURLUE_OK ||
        curl_url_get(parts.get(), CURLUPART_HOST, &text, 0) != CURLUE_OK)
        return false;
    const std::string host = text;
    curl_free(text);
    return std::ranges::any_of(
        thisMachine, [&](const std::string& name) { return host == name || host == "[" + name + "]"; });
}
