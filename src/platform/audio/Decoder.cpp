#include "platform/audio/Decoder.h"

#include "platform/Error.h"
#include "platform/audio/Recording.h"

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libswresample/swresample.h>
}

#include <algorithm>
#include <cstring>
#include <utility>

namespace platform {

namespace {

constexpr int LOWEST_RATE = 1000;
constexpr int HIGHEST_RATE = 400'000;

[[noreturn]] void fail(const std::string& what) {
    throw Error("The recording " + what);
}

template <class T, void (*FREE)(T**)>
struct Free {
    void operator()(T* object) const { FREE(&object); }
};
using Codec = std::unique_ptr<AVCodecContext, Free<AVCodecContext, avcodec_free_context>>;
using Resampler = std::unique_ptr<SwrContext, Free<SwrContext, swr_free>>;
using Packet = std::unique_ptr<AVPacket, Free<AVPacket, av_packet_free>>;
using Frame = std::unique_ptr<AVFrame, Free<AVFrame, av_frame_free>>;
using Format = std::unique_ptr<AVFormatContext, Free<AVFormatContext, avformat_close_input>>;

/// The file as the library reads it.
class Input {
public:
    explicit Input(std::shared_ptr<const std::string> file) : _file(std::move(file)) {
        constexpr int BUFFER_SIZE = 16 << 10;
        _context = avio_alloc_context(
            static_cast<unsigned char*>(av_malloc(BUFFER_SIZE)), BUFFER_SIZE, 0, this, &read, nullptr, &seek);
    }
    ~Input() {
        av_freep(&_context->buffer);
        avio_context_free(&_context);
    }
    Input(const Input&) = delete;
    Input& operator=(const Input&) = delete;

    AVIOContext* context() { return _context; }

private:
    static int read(void* self, uint8_t* out, int size) {
        auto& input = *static_cast<Input*>(self);
        const size_t count = std::min(size_t(size), input._file->size() - input._position);
        std::memcpy(out, input._file->data() + input._position, count);
        input._position += count;
        return count == 0 ? AVERROR_EOF : int(count);
    }
    static int64_t seek(void* self, int64_t offset, int whence) {
        auto& input = *static_cast<Input*>(self);
        const auto size = int64_t(input._file->size());
        if (whence & AVSEEK_SIZE)
            return size;
        whence &= ~AVSEEK_FORCE;
        const int64_t base = whence == SEEK_CUR ? int64_t(input._position) : whence == SEEK_END ? size : 0;
        if (offset < -base || offset > size - base)
            return AVERROR(EINVAL);
        input._position = size_t(base + offset);
        return base + offset;
    }

    std::shared_ptr<const std::string> _file;
    size_t _position = 0;
    AVIOContext* _context;
};

} // namespace

class Decoder::Stream {
public:
    explicit Stream(std::shared_ptr<const std::string> file) : _input(std::move(file)) {
        av_log_set_level(AV_LOG_QUIET); // We tell of errors ourselves.
        openFile();
        openCodec();
    }

    int channels() const { return _channels; }

    bool read(std::vector<int16_t>& samples) {
        const size_t before = samples.size();
        while (samples.size() == before && !_isOver) {
            if (avcodec_receive_frame(_codec.get(), _frame.get()) >= 0)
                takeFrame(samples);
            else if (!sendPacket())
                finish(samples);
        }
        return samples.size() > before;
    }

    void seek(int milliseconds) {
        if (milliseconds <= 0)
            return;
        const AVRational timeBase = _format->streams[_index]->time_base;
        const int64_t time = av_rescale_q(milliseconds, {1, 1000}, timeBase);
        if (av_seek_frame(_format.get(), _index, time, AVSEEK_FLAG_BACKWARD) >= 0)
            avcodec_flush_buffers(_codec.get());
    }

private:
    void openFile() {
        // Only what holds its sound itself: a playlist would open other files for whoever wrote it.
        AVDictionary* options = nullptr;
        av_dict_set(&options, "format_whitelist", "wav,ogg,mp3,flac,aac,mov,mp4,m4a", 0);
        av_dict_set(&options, "protocol_whitelist", "none", 0);
        AVFormatContext* format = avformat_alloc_context();
        format->pb = _input.context();
        const int result = avformat_open_input(&format, "", nullptr, &options); // Frees it when it fails.
        av_dict_free(&options);
        if (result < 0)
            fail("can't be read");
        _format.reset(format);
        if (avformat_find_stream_info(format, nullptr) < 0)
            fail("is damaged");
    }

    void openCodec() {
        const AVCodec* codec = nullptr;
        _index = av_find_best_stream(_format.get(), AVMEDIA_TYPE_AUDIO, -1, -1, &codec, 0);
        if (_index < 0 || !codec)
            fail("has no sound in it");
        _codec.reset(avcodec_alloc_context3(codec));
        if (avcodec_parameters_to_context(_codec.get(), _format->streams[_index]->codecpar) < 0 ||
            avcodec_open2(_codec.get(), codec, nullptr) < 0)
            fail("can't be decoded");
    }

    /// False at the end of the file.
    bool sendPacket() {
        if (_isEnding || av_read_frame(_format.get(), _packet.get()) < 0) {
            // The decoder may still hold something.
            return !std::exchange(_isEnding, true) && avcodec_send_packet(_codec.get(), nullptr) >= 0;
        }
        // Damaged packets are left out: a click is better than silence.
        if (_packet->stream_index == _index)
            avcodec_send_packet(_codec.get(), _packet.get());
        av_packet_unref(_packet.get());
        return true;
    }

    void finish(std::vector<int16_t>& samples) {
        _isOver = true;
        if (_resampler)
            convert(nullptr, samples);
    }

    void takeFrame(std::vector<int16_t>& samples) {
        if (_frame->ch_layout.order == AV_CHANNEL_ORDER_UNSPEC)
            av_channel_layout_default(&_frame->ch_layout, _frame->ch_layout.nb_channels);
        const Form form{_frame->format, _frame->sample_rate, _frame->ch_layout.nb_channels};
        // A file may change its form on the way: from stereo to mono, or its rate.
        if (!_resampler || form != _form) {
            if (_resampler)
                convert(nullptr, samples);
            openResampler();
            _form = form;
        }
        convert(_frame.get(), samples);
        av_frame_unref(_frame.get());
    }

    void openResampler() {
        const int channels = _frame->ch_layout.nb_channels;
        if (_frame->sample_rate < LOWEST_RATE || _frame->sample_rate > HIGHEST_RATE || channels < 1)
            fail("can't be played: " + std::to_string(_frame->sample_rate) + " Hz");
        if (_channels == 0)
            _channels = std::min(channels, Recording::CHANNELS);
        AVChannelLayout out;
        av_channel_layout_default(&out, _channels);
        SwrContext* resampler = nullptr;
        const int result = swr_alloc_set_opts2(&resampler, &out, AV_SAMPLE_FMT_S16, Recording::RATE, &_frame->ch_layout,
            AVSampleFormat(_frame->format), _frame->sample_rate, 0, nullptr);
        _resampler.reset(resampler);
        constexpr double BOTH_FULL[] = {1, 1}; // One channel would become softer else.
        if (result >= 0 && channels == 1 && _channels == 2)
            swr_set_matrix(resampler, BOTH_FULL, 1);
        if (result < 0 || swr_init(resampler) < 0)
            fail("can't be played");
    }

    /// Null: what the resampler still holds.
    void convert(const AVFrame* frame, std::vector<int16_t>& samples) {
        const int received = frame ? frame->nb_samples : 0;
        const int room = swr_get_out_samples(_resampler.get(), received);
        if (room <= 0)
            return;
        const size_t before = samples.size();
        samples.resize(before + size_t(room) * size_t(_channels));
        auto* out = reinterpret_cast<uint8_t*>(samples.data() + before);
        const auto* const* in = frame ? const_cast<const uint8_t* const*>(frame->extended_data) : nullptr;
        const int written = swr_convert(_resampler.get(), &out, room, const_cast<const uint8_t**>(in), received);
        samples.resize(before + size_t(std::max(written, 0)) * size_t(_channels));
    }

    struct Form {
        int format = 0;
        int rate = 0;
        int channels = 0;
        bool operator==(const Form&) const = default;
    };

    Input _input;
    Format _format;
    Codec _codec;
    int _index = -1;
    Packet _packet{av_packet_alloc()};
    Frame _frame{av_frame_alloc()};
    Resampler _resampler;
    Form _form; ///< What the resampler takes.
    int _channels = 0;
    bool _isEnding = false;
    bool _isOver = false;
};

Decoder::Decoder(std::shared_ptr<const std::string> file) : _stream(std::make_unique<Stream>(std::move(file))) {}
Decoder::~Decoder() = default;

int Decoder::channels() const {
    return _stream->channels();
}
bool Decoder::read(std::vector<int16_t>& samples) {
    return _stream->read(samples);
}
void Decoder::seek(int milliseconds) {
    _stream->seek(milliseconds);
}

} // namespace platform
