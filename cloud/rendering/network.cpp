// The picture gets smaller four times and larger again, while each step looks at a pixel and those around it.
// Tiles go through several steps at once, so that most of what they need stays in the processor's cache.
#include "cloud/rendering/network.h"

#include <cmath>
#include <cstring>
#include <dnnl.hpp>
#include <map>
#include <string>

#include "cloud/rendering/parallel.h"
#include "embedded/DENOISER.h"

// Of the library with which oneDNN shares out work; clang comes without its header.
extern "C" void omp_set_num_threads(int count);

namespace cloud::rendering {

Layer::Layer(Area picture, Area area, int depth)
    : picture(picture),
      area(area),
      depth(depth),
      values(size_t{1} * area.Width() * area.Height() * static_cast<size_t>(depth)) {}

namespace {

using dnnl::memory;

// --- Weights ---

struct Tensor {
    memory::dims sides;
    std::vector<float> values;
};

float FromHalf(uint16_t half) {
    const int exponent = half >> 10 & 31;
    const float part = static_cast<float>(half & 1023) / 1024;
    const float size = exponent == 0 ? std::ldexp(part, -14) : std::ldexp(1 + part, exponent - 15);
    return half >> 15 ? -size : size;
}

// The file says where its table begins. For each tensor that has a name, its sides, a letter for each of
// them, another for the kind of its numbers, and where they begin.
std::map<std::string, Tensor> ReadTensors() {
    constexpr size_t TABLE = 4;
    size_t at = TABLE;
    const auto read = [&]<class Number>(Number number) {
        std::memcpy(&number, &app::embedded::DENOISER.at(at), sizeof number);
        at += sizeof number;
        return number;
    };
    at = read(uint64_t());
    std::map<std::string, Tensor> tensors;
    for (uint32_t count = read(uint32_t()); count > 0; --count) {
        const auto length = read(uint16_t());
        Tensor& tensor = tensors[std::string(app::embedded::DENOISER.substr(at, length))];
        at += length;
        tensor.sides.resize(read(uint8_t()));
        size_t size = 1;
        for (auto& side : tensor.sides) size *= static_cast<size_t>(side = read(uint32_t()));
        at += tensor.sides.size() + 1;
        const auto begin = read(uint64_t());
        const size_t next = at;
        at = begin;
        tensor.values.resize(size);
        for (float& value : tensor.values) value = FromHalf(read(uint16_t()));
        at = next;
    }
    return tensors;
}

// --- Steps ---

// The action writes the numbers of each pixel that lies in the picture.
template <class Action>
Layer Fill(Area picture, Area area, int depth, const Action& action) {
    Layer layer(picture, area, depth);
    for (int y = std::max(area.top, 0); y < std::min(area.bottom, picture.bottom); ++y) {
        for (int x = std::max(area.left, 0); x < std::min(area.right, picture.right); ++x)
            action(x, y, layer.At(x, y));
    }
    return layer;
}

Layer Part(const Layer& from, Area area) {
    return Fill(from.picture, area, from.depth,
                [&](int x, int y, float* to) { std::copy_n(from.At(x, y), from.depth, to); });
}

// Half the size: of four pixels the highest numbers.
Layer Shrink(const Layer& from) {
    return Fill(from.picture.Half(), from.area.Half(), from.depth, [&](int x, int y, float* to) {
        const float *above = from.At(2 * x, 2 * y), *below = from.At(2 * x, 2 * y + 1);
        for (int i = 0; i < from.depth; ++i) {
            to[i] = std::max(std::max(above[i], above[i + from.depth]),
                             std::max(below[i], below[i + from.depth]));
        }
    });
}

// Twice the size, beside what was there before it was halved.
Layer Grow(const Layer& small, const Layer& before) {
    return Fill(before.picture, before.area, small.depth + before.depth, [&](int x, int y, float* to) {
        std::copy_n(before.At(x, y), before.depth, std::copy_n(small.At(x / 2, y / 2), small.depth, to));
    });
}

// Each number of a pixel becomes a sum of all those of the nine pixels around it. The outermost are lost.
Layer Sum(const char* name, const Layer& from) {
    static const std::map<std::string, Tensor> tensors = ReadTensors();
    static const dnnl::engine processor(dnnl::engine::kind::cpu, 0);
    const auto shape = [](const memory::dims& sides, memory::format_tag order) {
        return memory::desc(sides, memory::data_type::f32, order);
    };
    const auto numbers = [&](const Tensor& tensor, memory::format_tag order) {
        return memory(shape(tensor.sides, order), processor, const_cast<float*>(tensor.values.data()));
    };
    const auto pixels = [&](const Layer& layer) {
        return memory(
            shape({1, layer.depth, layer.area.Height(), layer.area.Width()}, memory::format_tag::nhwc),
            processor, const_cast<float*>(layer.At(layer.area.left, layer.area.top)));
    };
    const Tensor &weights = tensors.at(std::string(name) + ".weight"),
                 &added = tensors.at(std::string(name) + ".bias");
    Layer to(from.picture, from.area.Wider(-1), static_cast<int>(added.sides[0]));
    memory in = pixels(from), out = pixels(to), plain = numbers(weights, memory::format_tag::oihw),
           bias = numbers(added, memory::format_tag::x);

    dnnl::post_ops atLeastZero;
    atLeastZero.append_eltwise(1, dnnl::algorithm::eltwise_relu, 0, 0);
    dnnl::primitive_attr more;
    more.set_post_ops(atLeastZero);
    const dnnl::convolution_forward::primitive_desc plan({dnnl::prop_kind::forward_inference,
                                                          dnnl::algorithm::convolution_direct,
                                                          in.get_desc(),
                                                          shape(weights.sides, memory::format_tag::any),
                                                          bias.get_desc(),
                                                          out.get_desc(),
                                                          {1, 1},
                                                          {0, 0},
                                                          {0, 0}},
                                                         more, processor);
    memory ordered(plan.weights_desc(), processor);
    dnnl::stream stream(processor);
    dnnl::reorder(plain, ordered).execute(stream, plain, ordered);
    dnnl::convolution_forward(plan).execute(
        stream,
        {{DNNL_ARG_SRC, in}, {DNNL_ARG_WEIGHTS, ordered}, {DNNL_ARG_BIAS, bias}, {DNNL_ARG_DST, out}});

    const Area inside = to.picture;
    for (int y = to.area.top; y < to.area.bottom; ++y) {
        for (int x = to.area.left; x < to.area.right; ++x) {
            if (x < 0 || y < 0 || x >= inside.right || y >= inside.bottom)
                std::fill_n(to.At(x, y), to.depth, 0.f);
        }
    }
    return to;
}

// Puts a layer together of tiles, which the action makes. All have the same size, since oneDNN prepares
// itself for each.
template <class Action>
Layer Tiled(Area picture, int depth, int threads, const Action& action) {
    constexpr int SIDE = 48;
    Layer layer(picture, picture, depth);
    const int across = (picture.right + SIDE - 1) / SIDE, down = (picture.bottom + SIDE - 1) / SIDE;
    ForEach(across * down, threads, [&](int number) {
        omp_set_num_threads(1);  // in each thread: there are enough of them
        const int left = number % across * SIDE, top = number / across * SIDE;
        const Layer tile = action(Area{left, top, left + SIDE, top + SIDE});
        const int width = std::min(SIDE, picture.right - left);
        for (int y = top; y < std::min(top + SIDE, picture.bottom); ++y)
            std::copy_n(tile.At(left, y), width * depth, layer.At(left, y));
    });
    return layer;
}

}  // namespace

Layer RunNetwork(int width, int height, const Look& look, int threads) {
    constexpr int TOLD = 9;
    const Area whole{0, 0, width, height}, half = whole.Half(), quarter = half.Half(),
                                           eighth = quarter.Half(), sixteenth = eighth.Half();
    const auto seen = [&](Area area) { return Fill(whole, area, TOLD, look); };

    const Layer one = Tiled(half, 32, threads, [&](Area tile) {
        return Shrink(Sum("enc_conv1", Sum("enc_conv0", seen(tile.Twice().Wider(2)))));
    });
    const Layer two = Tiled(quarter, 48, threads, [&](Area tile) {
        return Shrink(Sum("enc_conv2", Part(one, tile.Twice().Wider(1))));
    });
    const Layer three = Tiled(eighth, 64, threads, [&](Area tile) {
        return Shrink(Sum("enc_conv3", Part(two, tile.Twice().Wider(1))));
    });
    const Layer four = Tiled(sixteenth, 80, threads, [&](Area tile) {
        return Shrink(Sum("enc_conv4", Part(three, tile.Twice().Wider(1))));
    });
    const Layer five = Tiled(sixteenth, 96, threads, [&](Area tile) {
        return Sum("enc_conv5b", Sum("enc_conv5a", Part(four, tile.Wider(2))));
    });
    const Layer six = Tiled(eighth, 112, threads, [&](Area tile) {
        return Sum("dec_conv4b", Sum("dec_conv4a", Grow(five, Part(three, tile.Wider(2)))));
    });
    const Layer seven = Tiled(quarter, 96, threads, [&](Area tile) {
        return Sum("dec_conv3b", Sum("dec_conv3a", Grow(six, Part(two, tile.Wider(2)))));
    });
    return Tiled(whole, 3, threads, [&](Area tile) {
        const Area wider = tile.Wider(3);
        const Layer eight =
            Sum("dec_conv2b", Sum("dec_conv2a", Grow(seven, Part(one, wider.Half().Wider(2)))));
        return Sum("dec_conv0", Sum("dec_conv1b", Sum("dec_conv1a", Grow(eight, seen(wider)))));
    });
}

}  // namespace cloud::rendering
