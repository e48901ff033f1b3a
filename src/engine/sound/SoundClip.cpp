#include "sound/SoundClip.h"

#include "base/Log.h"

#include <algorithm>
#include <cstring>

#include <vorbis/vorbisfile.h>

namespace {

constexpr Seconds stretch = 0.25;

// The decoder's input: bytes in memory, and the place up to which they have been read.
struct Source {
    std::span<const std::uint8_t> bytes;
    std::size_t at = 0;
};

std::size_t readBytes(void* into, std::size_t size, std::size_t count, void* user) {
    Source& source = *static_cast<Source*>(user);
    const std::size_t most = size == 0 ? 0 : std::min(count, (source.bytes.size() - source.at) / size);
    if (most > 0) std::memcpy(into, source.bytes.data() + source.at, most * size);
    source.at += most * size;
    return most;
}

int seekBytes(void* user, ogg_int64_t offset, int from) {
    Source& source = *static_cast<Source*>(user);
    const auto size = static_cast<ogg_int64_t>(source.bytes.size());
    const ogg_int64_t at = offset + (from == SEEK_CUR      ? static_cast<ogg_int64_t>(source.at)
                                        : from == SEEK_END ? size
                                                           : 0);
    if (at < 0 || at > size) return -1;
    source.at = static_cast<std::size_t>(at);
    return 0;
}

long tellBytes(void* user) { return static_cast<long>(static_cast<Source*>(user)->at); }

}  // namespace

class OggDecoder {
public:
    explicit OggDecoder(std::span<const std::uint8_t> ogg) : source{ogg} {
        open = ov_open_callbacks(&source, &file, nullptr, 0, {readBytes, seekBytes, nullptr, tellBytes}) == 0;
    }
    ~OggDecoder() {
        if (open) ov_clear(&file);
    }
    OggDecoder(const OggDecoder&) = delete;
    OggDecoder& operator=(const OggDecoder&) = delete;

    // Decodes the next moments of the clip: as many as asked for, or fewer at the clip's end.
    std::shared_ptr<const Samples> take(std::size_t moments) {
        auto samples = std::make_shared<Samples>();
        samples->channels = ov_info(&file, -1)->channels;
        samples->values.resize(moments * static_cast<std::size_t>(samples->channels));
        std::size_t filled = 0;  // bytes
        const std::size_t wanted = samples->values.size() * sizeof(std::int16_t);
        while (filled < wanted) {
            int part = 0;
            char* const into = reinterpret_cast<char*>(samples->values.data()) + filled;
            const long got = ov_read(&file, into,
                static_cast<int>(std::min<std::size_t>(wanted - filled, 1 << 16)), 0, 2, 1, &part);
            if (got == OV_HOLE) continue;  // the decoder goes on behind a damaged place
            if (got <= 0) break;
            filled += static_cast<std::size_t>(got);
        }
        samples->values.resize(filled / sizeof(std::int16_t));
        return samples;
    }

    OggVorbis_File file{};
    bool open = false;

private:
    Source source;
};

std::shared_ptr<SoundClip> SoundClip::read(Bytes ogg, std::string_view name) {
    const std::shared_ptr<SoundClip> clip(new SoundClip);
    clip->m_ogg = std::move(ogg);
    OggDecoder decoder(clip->m_ogg);
    if (!decoder.open) throw DataError(fmt::format("{}: is no Ogg Vorbis sound", name));
    const vorbis_info& info = *ov_info(&decoder.file, -1);
    if (info.channels > 2 || ov_streams(&decoder.file) != 1)
        throw DataError(fmt::format("{}: has {} channels; a sound has one or two", name, info.channels));
    clip->m_rate = static_cast<int>(info.rate);
    clip->m_moments = std::max<std::int64_t>(ov_pcm_total(&decoder.file, -1), 0);
    clip->setKey(std::string(name));
    return clip;
}

namespace {

// Packing changes a loop a little, so that its end no longer meets its beginning. This jump would click, so
// it is spread over the first moments.
std::shared_ptr<const Samples> joined(Samples begin, const std::vector<std::int16_t>& before) {
    constexpr std::size_t moments = 128;
    const std::size_t channels = before.size();
    const std::vector<std::int16_t> first(begin.values.begin(),
        begin.values.begin() + static_cast<std::ptrdiff_t>(std::min(channels, begin.values.size())));
    for (std::size_t i = 0; i < std::min(moments * channels, begin.values.size()); ++i) {
        const int step = before[i % channels] - first[i % channels];
        const int left = static_cast<int>(moments - i / channels);
        begin.values[i] = static_cast<std::int16_t>(
            std::clamp(begin.values[i] + step * left / static_cast<int>(moments), -32768, 32767));
    }
    return std::make_shared<Samples>(std::move(begin));
}

// What comes after so many moments.
std::shared_ptr<const Samples> behind(const Samples& all, std::size_t moments) {
    const std::size_t passed = std::min(moments * static_cast<std::size_t>(all.channels), all.values.size());
    return std::make_shared<Samples>(
        Samples{all.channels, {all.values.begin() + static_cast<std::ptrdiff_t>(passed), all.values.end()}});
}

}  // namespace

SoundReader::SoundReader(std::shared_ptr<const SoundClip> clip, bool loop, Seconds from)
    : m_clip(std::move(clip)), m_loop(loop), m_from(from) {}
SoundReader::~SoundReader() = default;

std::shared_ptr<const Samples> SoundReader::wholeClip() const {
    const std::lock_guard lock(m_clip->m_decoding);
    if (!m_clip->m_whole)
        m_clip->m_whole = OggDecoder(m_clip->m_ogg).take(static_cast<std::size_t>(m_clip->m_moments));
    return m_clip->m_whole;
}

std::shared_ptr<const Samples> SoundReader::next() {
    if (m_ended) return {};
    const auto from = static_cast<std::size_t>(std::exchange(m_from, 0) * m_clip->rate());
    if (m_clip->isShort()) {
        m_ended = !m_loop;
        std::shared_ptr<const Samples> whole = wholeClip();
        m_ended |= whole->values.empty();
        return from > 0 ? behind(*whole, from) : whole;
    }
    if (!m_decoder) {
        m_decoder = std::make_unique<OggDecoder>(m_clip->m_ogg);
        if (from > 0) ov_pcm_seek(&m_decoder->file, static_cast<ogg_int64_t>(from));
    }
    const auto moments = static_cast<std::size_t>(stretch * m_clip->rate());
    std::shared_ptr<const Samples> samples = m_decoder->take(moments);
    if (samples->values.empty() && m_loop && ov_pcm_seek(&m_decoder->file, 0) == 0)
        samples = joined(*m_decoder->take(moments), m_last);
    m_ended = samples->values.empty();
    if (!m_ended) m_last.assign(samples->values.end() - samples->channels, samples->values.end());
    return m_ended ? nullptr : samples;
}
