#pragma once

#include "data/Bytes.h"
#include "scene/Asset.h"
#include "time/Clock.h"

#include <memory>
#include <mutex>

// A piece of decoded sound: for each moment one number, or two in stereo.
struct Samples {
    int channels = 1;
    std::vector<std::int16_t> values;
    [[nodiscard]] std::size_t moments() const { return values.size() / static_cast<std::size_t>(channels); }
};

class OggDecoder;

// A sound or a piece of music, as Ogg Vorbis. It stays packed until it is played.
class SoundClip : public AssetBase {
public:
    // Throws DataError, with `name` in its message, if the file isn't Ogg Vorbis in mono or stereo.
    static std::shared_ptr<SoundClip> read(Bytes ogg, std::string_view name);

    [[nodiscard]] Seconds length() const { return static_cast<Seconds>(m_moments) / m_rate; }
    [[nodiscard]] int rate() const { return m_rate; }
    [[nodiscard]] bool isShort() const { return length() <= 10; }  // short clips are decoded as a whole, once

private:
    friend class SoundReader;
    SoundClip() = default;
    Bytes m_ogg;
    int m_rate = 1;
    std::int64_t m_moments = 0;
    mutable std::mutex m_decoding;
    mutable std::shared_ptr<const Samples> m_whole;
};

// Decodes a clip, piece by piece, beginning at `from`; a looping clip begins again for ever.
class SoundReader {
public:
    SoundReader(std::shared_ptr<const SoundClip> clip, bool loop, Seconds from = 0);
    ~SoundReader();
    SoundReader(const SoundReader&) = delete;
    SoundReader& operator=(const SoundReader&) = delete;

    std::shared_ptr<const Samples> next();  // none at the end

private:
    [[nodiscard]] std::shared_ptr<const Samples> wholeClip() const;
    std::shared_ptr<const SoundClip> m_clip;
    std::unique_ptr<OggDecoder> m_decoder;
    std::vector<std::int16_t> m_last;  // the moment that was decoded last
    bool m_loop;
    Seconds m_from;
    bool m_ended = false;
};
