#include "ReportMail.h"

#include "base/Secrets.h"
#include "data/Digest.h"

#include <curl/curl.h>
#include <fmt/format.h>

#include <algorithm>
#include <memory>

namespace {

// The text in base64. So no line is too long, and no line can be taken for a command.
std::string inLines(std::string_view text) {
    constexpr std::size_t longest = 76;
    const std::string coded = toBase64(bytesOf(text));
    std::string lines;
    for (std::size_t at = 0; at < coded.size(); at += longest) lines += coded.substr(at, longest) + "\r\n";
    return lines;
}

// Codes a header line in words of at most 75 characters each.
std::string headerOf(std::string_view text) {
    constexpr std::size_t each = 42;
    std::string words;
    for (std::size_t at = 0; at < text.size();) {
        std::size_t end = std::min(at + each, text.size());
        while (end < text.size() && (text[end] & 0xC0) == 0x80) --end;  // doesn't cut a letter in two
        words += fmt::format(
            "{}=?UTF-8?B?{}?=", at > 0 ? "\r\n " : "", toBase64(bytesOf(text.substr(at, end - at))));
        at = end;
    }
    return words;
}

// The address in brackets, as the server needs it.
std::string address(const std::string& name) {
    if (std::ranges::any_of(name, [](char letter) { return letter < ' ' || letter == '<' || letter == '>'; }))
        throw DataError("the settings of the report's mail name an address that is none");
    return "<" + name + ">";
}

std::size_t give(char* to, std::size_t one, std::size_t most, void* from) {
    auto& left = *static_cast<std::string_view*>(from);
    const std::size_t size = left.copy(to, one * most);
    left.remove_prefix(size);
    return size;
}

}  // namespace

void sendMail(const MailSettings& settings, const std::string& subject, const std::string& body) {
    std::string lower = settings.recipient;
    std::ranges::transform(lower, lower.begin(), [](unsigned char letter) { return std::tolower(letter); });
    if (lower.find('@') == lower.npos && lower.find(".com") == lower.npos) return;

    const std::string from = address(settings.account), to = address(settings.recipient);
    const std::string mail = fmt::format("From: {}\r\nTo: {}\r\nSubject: {}\r\nMIME-Version: 1.0\r\n"
                                         "Content-Type: text/plain; charset=utf-8\r\n"
                                         "Content-Transfer-Encoding: base64\r\n\r\n{}",
        from, to, headerOf(subject), inLines(body));
    std::string_view left = mail;
    const std::unique_ptr<CURL, void (*)(CURL*)> curl(curl_easy_init(), curl_easy_cleanup);
    const std::unique_ptr<curl_slist, void (*)(curl_slist*)> recipients(
        curl_slist_append(nullptr, to.c_str()), curl_slist_free_all);
    char why[CURL_ERROR_SIZE] = {};
    const auto set = [&](CURLoption option, auto value) { curl_easy_setopt(curl.get(), option, value); };
    const std::string url = fmt::format("smtp://{}:{}", settings.server, settings.port);
    set(CURLOPT_URL, url.c_str());
    set(CURLOPT_PROTOCOLS_STR, "smtp");
    set(CURLOPT_USE_SSL, static_cast<long>(CURLUSESSL_ALL));  // nothing is sent without TLS
    if (!settings.authority.empty()) set(CURLOPT_CAINFO, settings.authority.c_str());
    set(CURLOPT_USERNAME, settings.account.c_str());
    set(CURLOPT_PASSWORD, settings.password.c_str());
    set(CURLOPT_MAIL_FROM, from.c_str());
    set(CURLOPT_MAIL_RCPT, recipients.get());
    set(CURLOPT_UPLOAD, 1L);
    set(CURLOPT_READFUNCTION, &give);
    set(CURLOPT_READDATA, &left);
    set(CURLOPT_ERRORBUFFER, why);
    set(CURLOPT_NOSIGNAL, 1L);
    set(CURLOPT_CONNECTTIMEOUT, 15L);
    set(CURLOPT_TIMEOUT, 60L);
    const CURLcode result = curl_easy_perform(curl.get());
    if (result != CURLE_OK)
        throw DataError("the report's mail didn't go out: " +
                        withoutSecrets(why[0] ? why : curl_easy_strerror(result),
                            {settings.server, settings.account, settings.password, settings.recipient}));
}
