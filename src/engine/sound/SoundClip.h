#pragma once

#include "data/Bytes.h"
#include "scene/Asset.h"
#include "time/Clock.h"

#include <memory>
#include <mutex>

// A stretch of decoded sound: one or two numbers for each moment.
struct Samples {
    int channels = 1;
    std::vector<std::int16_t> values;
    [[nodiscard]] std::size_t moments() const { return values.size() / static_cast<std::size_t>(channels); }
};

class OggDecoder;

// A sound or a piece of music, as Ogg Vorbis. It stays packed until it is played.
class SoundClip : public AssetBase {
public:
    // `name` stands in messages. Throws DataError when it is no such file.
    static std::shared_ptr<SoundClip> read(Bytes ogg, std::string_view name);

    [[nodiscard]] Seconds length() const { return static_cast<Seconds>(moments_) / rate_; }
    [[nodiscard]] int rate() const { return rate_; }
    [[nodiscard]] bool isShort() const { return length() <= 10; }  // then it is decoded once and kept

private:
    friend class SoundReader;
    SoundClip() = default;
    Bytes ogg_;
    int rate_ = 1;
    std::int64_t moments_ = 0;
    mutable std::mutex decoding_;
    mutable std::shared_ptr<const Samples> whole_;
};

// Decodes a clip from its beginning, stretch by stretch; a looping one begins again for ever.
class SoundReader {
public:
    SoundReader(std::shared_ptr<const SoundClip> clip, bool loop);
    ~SoundReader();
    SoundReader(const SoundReader&) = delete;
    SoundReader& operator=(const SoundReader&) = delete;

    std::shared_ptr<const Samples> next();  // none at the end

private:
    [[nodiscard]] std::shared_ptr<const Samples> wholeClip() const;
    std::shared_ptr<const SoundClip> clip_;
    std::unique_ptr<OggDecoder> decoder_;
    bool loop_;
    bool ended_ = false;
};
