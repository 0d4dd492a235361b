#include "platform/audio/Recording.h"

#include "platform/Error.h"

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libswresample/swresample.h>
}

#include <memory>

namespace platform {

namespace {

template <class T, void (*FREE)(T**)>
struct Free {
    void operator()(T* object) const { FREE(&object); }
};
using Format = std::unique_ptr<AVFormatContext, Free<AVFormatContext, avformat_close_input>>;
using Codec = std::unique_ptr<AVCodecContext, Free<AVCodecContext, avcodec_free_context>>;
using Resampler = std::unique_ptr<SwrContext, Free<SwrContext, swr_free>>;
using Packet = std::unique_ptr<AVPacket, Free<AVPacket, av_packet_free>>;
using Frame = std::unique_ptr<AVFrame, Free<AVFrame, av_frame_free>>;

class Reader {
public:
    explicit Reader(const std::string& path) : _path(path) {
        av_log_set_level(AV_LOG_QUIET); // We tell of errors ourselves.
        openFile();
        openCodec();
    }

    Recording read() {
        while (av_read_frame(_format.get(), _packet.get()) >= 0) {
            // Damaged packets are left out: a click is better than silence.
            if (_packet->stream_index == _stream && avcodec_send_packet(_codec.get(), _packet.get()) >= 0)
                takeFrames();
            av_packet_unref(_packet.get());
        }
        avcodec_send_packet(_codec.get(), nullptr);
        takeFrames();
        if (_resampler)
            append(nullptr);
        if (_recording.samples.empty())
            fail("has no sound in it");
        return std::move(_recording);
    }

private:
    [[noreturn]] void fail(const std::string& what) const { throw Error("The recording " + _path + " " + what); }

    void openFile() {
        // Only what holds its sound itself: a playlist would open other files for whoever wrote it.
        AVDictionary* options = nullptr;
        av_dict_set(&options, "format_whitelist", "wav,ogg,mp3,flac,aac,mov,mp4,m4a", 0);
        av_dict_set(&options, "protocol_whitelist", "file", 0);
        AVFormatContext* format = nullptr;
        const int result = avformat_open_input(&format, ("file:" + _path).c_str(), nullptr, &options);
        av_dict_free(&options);
        if (result < 0)
            fail("can't be read");
        _format.reset(format);
        if (avformat_find_stream_info(format, nullptr) < 0)
            fail("is damaged");
    }

    void openCodec() {
        const AVCodec* codec = nullptr;
        _stream = av_find_best_stream(_format.get(), AVMEDIA_TYPE_AUDIO, -1, -1, &codec, 0);
        if (_stream < 0 || !codec)
            fail("has no sound in it");
        _codec.reset(avcodec_alloc_context3(codec));
        if (avcodec_parameters_to_context(_codec.get(), _format->streams[_stream]->codecpar) < 0 ||
            avcodec_open2(_codec.get(), codec, nullptr) < 0)
            fail("can't be decoded");
    }

    void takeFrames() {
        while (avcodec_receive_frame(_codec.get(), _frame.get()) >= 0) {
            if (!_resampler)
                openResampler();
            append(_frame.get());
            av_frame_unref(_frame.get());
        }
    }

    void openResampler() {
        if (_frame->ch_layout.order == AV_CHANNEL_ORDER_UNSPEC)
            av_channel_layout_default(&_frame->ch_layout, _frame->ch_layout.nb_channels);
        AVChannelLayout stereo = AV_CHANNEL_LAYOUT_STEREO;
        SwrContext* resampler = nullptr;
        const int result =
            swr_alloc_set_opts2(&resampler, &stereo, AV_SAMPLE_FMT_S16, Recording::RATE, &_frame->ch_layout,
                                AVSampleFormat(_frame->format), _frame->sample_rate, 0, nullptr);
        _resampler.reset(resampler);
        constexpr double BOTH_FULL[] = {1, 1}; // One channel would become softer else.
        if (result >= 0 && _frame->ch_layout.nb_channels == 1)
            swr_set_matrix(resampler, BOTH_FULL, 1);
        if (result < 0 || swr_init(resampler) < 0)
            fail("can't be played");
    }

    /// Null: what the resampler still holds.
    void append(const AVFrame* frame) {
        const int received = frame ? frame->nb_samples : 0;
        const int room = swr_get_out_samples(_resampler.get(), received);
        if (room <= 0)
            return;
        auto& samples = _recording.samples;
        const size_t before = samples.size();
        samples.resize(before + size_t(room) * Recording::CHANNELS);
        auto* out = reinterpret_cast<uint8_t*>(samples.data() + before);
        const auto* const* in = frame ? const_cast<const uint8_t* const*>(frame->extended_data) : nullptr;
        const int written = swr_convert(_resampler.get(), &out, room, const_cast<const uint8_t**>(in), received);
        samples.resize(before + size_t(std::max(written, 0)) * Recording::CHANNELS);
        if (_recording.frames() > size_t(Recording::RATE) * Recording::MAX_SECONDS)
            fail("is too long");
    }

    std::string _path;
    Format _format;
    Codec _codec;
    int _stream = -1;
    Packet _packet{av_packet_alloc()};
    Frame _frame{av_frame_alloc()};
    Resampler _resampler;
    Recording _recording;
};

} // namespace

Recording Recording::read(const std::string& path) {
    return Reader(path).read();
}

} // namespace platform
