#include "support/Tone.h"

#include <cmath>
#include <numbers>

#include <vorbis/vorbisenc.h>

Bytes oggTone(double seconds, double hertz, int channels, int rate) {
    vorbis_info info;
    vorbis_comment comment;
    vorbis_dsp_state state;
    vorbis_block block;
    ogg_stream_state stream;
    vorbis_info_init(&info);
    vorbis_encode_init_vbr(&info, channels, rate, 0.4f);
    vorbis_comment_init(&comment);
    vorbis_analysis_init(&state, &info);
    vorbis_block_init(&state, &block);
    ogg_stream_init(&stream, 1);

    Bytes file;
    ogg_page page;
    const auto write = [&] {
        file.insert(file.end(), page.header, page.header + page.header_len);
        file.insert(file.end(), page.body, page.body + page.body_len);
    };
    ogg_packet heads[3];
    vorbis_analysis_headerout(&state, &comment, &heads[0], &heads[1], &heads[2]);
    for (ogg_packet& head : heads) ogg_stream_packetin(&stream, &head);
    while (ogg_stream_flush(&stream, &page) != 0) write();

    const int moments = static_cast<int>(seconds * rate);
    constexpr int part = 4096;
    for (int from = 0; from <= moments; from += part) {
        const int count = std::min(part, moments - from);  // 0 tells the encoder that this is all
        float** values = vorbis_analysis_buffer(&state, part);
        for (int i = 0; i < count; ++i)
            for (int channel = 0; channel < channels; ++channel)
                values[channel][i] =
                    0.5f * static_cast<float>(std::sin(2 * std::numbers::pi * hertz * (from + i) / rate));
        vorbis_analysis_wrote(&state, count);
        if (count > 0 && count < part) vorbis_analysis_wrote(&state, 0);
        ogg_packet packet;
        while (vorbis_analysis_blockout(&state, &block) == 1) {
            vorbis_analysis(&block, nullptr);
            vorbis_bitrate_addblock(&block);
            while (vorbis_bitrate_flushpacket(&state, &packet) == 1) ogg_stream_packetin(&stream, &packet);
        }
    }
    while (ogg_stream_flush(&stream, &page) != 0) write();

    ogg_stream_clear(&stream);
    vorbis_block_clear(&block);
    vorbis_dsp_clear(&state);
    vorbis_comment_clear(&comment);
    vorbis_info_clear(&info);
    return file;
}
