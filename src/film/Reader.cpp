// The library film.so: reads MP4 files. What can't be read in one is left out; one without a single picture can't be played.
#include <algorithm>
#include <cmath>
#include <memory>
#include <stdexcept>
#include <utility>

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libavutil/imgutils.h>
#include <libswscale/swscale.h>
}

#include "engine/drawing/pictures/FilmReader.h"

namespace {
constexpr std::int64_t MOST_PIXELS = 1920 * 1920;
constexpr std::size_t MOST_MEMORY = 64 << 20;  // bytes at once, whatever a damaged file asks for

template <auto F> struct Free {
    template <class T> void operator()(T* thing) const {
        if constexpr (requires { F(&thing); }) F(&thing);
        else F(thing);
    }
};
template <class T, auto F> using Owned = std::unique_ptr<T, Free<F>>;

int Checked(int result) {
    char problem[AV_ERROR_MAX_STRING_SIZE] = "";
    if (result < 0) throw std::runtime_error(av_make_error_string(problem, sizeof problem, result));
    return result;
}

class Reader : public engine::FilmReader {
public:
    explicit Reader(const char* path) {
        av_log_set_level(AV_LOG_QUIET);
        av_max_alloc(MOST_MEMORY);
        AVFormatContext* opened = nullptr;
        Checked(avformat_open_input(&opened, path, av_find_input_format("mp4"), nullptr));  // others can name further files
        file.reset(opened);
        const AVCodec* codec = nullptr;
        stream = file->streams[Checked(av_find_best_stream(file.get(), AVMEDIA_TYPE_VIDEO, -1, -1, &codec, 0))];
        decoder.reset(avcodec_alloc_context3(codec));
        Checked(avcodec_parameters_to_context(decoder.get(), stream->codecpar));
        decoder->max_pixels = MOST_PIXELS;
        Checked(avcodec_open2(decoder.get(), codec, nullptr));
    }

    Shot Next(double time, const std::atomic<bool>& isDropped) override {
        constexpr int MOST_SKIPPED = 10;
        int skipped = -1;
        do {
            Decode(isDropped);
            due += SinceLast();
        } while (due < time && ++skipped < MOST_SKIPPED);
        return {Read(), due};
    }

private:
    void Decode(const std::atomic<bool>& isDropped) {
        for (bool isAnew = false;;) {
            if (isDropped) throw std::runtime_error("nobody waits for it");
            const int result = avcodec_receive_frame(decoder.get(), frame.get());
            if (result == 0) return;
            if (result != AVERROR_EOF) {
                Feed();
                continue;
            }
            if (std::exchange(isAnew, true)) throw std::runtime_error("it has no pictures");
            avcodec_flush_buffers(decoder.get());
            Checked(av_seek_frame(file.get(), stream->index, 0, AVSEEK_FLAG_BACKWARD));
        }
    }

    void Feed() {
        const bool isOver = av_read_frame(file.get(), packet.get()) < 0;
        if (isOver || packet->stream_index == stream->index) avcodec_send_packet(decoder.get(), isOver ? nullptr : packet.get());
        av_packet_unref(packet.get());
    }

    // Seconds, by the file's own clock. The last picture is shown as long as the one before it.
    double SinceLast() {
        const double now = static_cast<double>(frame->best_effort_timestamp) * av_q2d(stream->time_base);
        if (now > at) pause = std::clamp(now - at, LEAST, MOST);
        at = now;
        return pause;
    }

    engine::Pixels Read() {
        scaler.reset(sws_getCachedContext(scaler.release(), frame->width, frame->height, static_cast<AVPixelFormat>(frame->format),
                                          frame->width, frame->height, AV_PIX_FMT_RGBA, SWS_BILINEAR, nullptr, nullptr, nullptr));
        if (!scaler) throw std::runtime_error("its colours are unknown");
        sws_setColorspaceDetails(scaler.get(), sws_getCoefficients(frame->colorspace), frame->color_range == AVCOL_RANGE_JPEG,
                                 sws_getCoefficients(SWS_CS_DEFAULT), /*dstRange=*/1, 0, 1 << 16, 1 << 16);
        if (coloured->width != frame->width || coloured->height != frame->height) av_frame_unref(coloured.get());
        Checked(sws_scale_frame(scaler.get(), coloured.get(), frame.get()));
        engine::Pixels pixels(frame->width, frame->height);
        av_image_copy_plane(pixels.rgba.data(), pixels.width * 4, coloured->data[0], coloured->linesize[0], pixels.width * 4,
                            pixels.height);
        return pixels;
    }

    Owned<AVFormatContext, avformat_close_input> file;
    Owned<AVCodecContext, avcodec_free_context> decoder;
    Owned<AVPacket, av_packet_free> packet{av_packet_alloc()};
    Owned<AVFrame, av_frame_free> frame{av_frame_alloc()};
    Owned<SwsContext, sws_freeContext> scaler;
    Owned<AVFrame, av_frame_free> coloured{av_frame_alloc()};  // has the room that is written behind the end of a row
    const AVStream* stream = nullptr;
    static constexpr double LEAST = 1 / 60.0, MOST = 10;  // seconds that a picture is shown
    double due = -LEAST, at = INFINITY, pause = LEAST;    // `at`: when the last one was, in the file
};
}  // namespace

extern "C" engine::FilmReader* OpenFilm(const char* path) { return new Reader(path); }
