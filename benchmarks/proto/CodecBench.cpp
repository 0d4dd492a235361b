// A small answer, as the client reads it many times a minute.
#include "proto/Codec.h"
#include "proto/main.pb.h"

#include <benchmark/benchmark.h>

namespace {

std::string balanceBytes() {
    proto::main::getBalance::Response answer;
    for (int resource = 1; resource <= 11; ++resource)
        answer.add_balance(resource * 1000);
    return answer.SerializeAsString();
}

void answerByTheLibraryAlone(benchmark::State& state) {
    const auto bytes = balanceBytes();
    for (auto _ : state) {
        proto::main::getBalance::Response answer;
        benchmark::DoNotOptimize(answer.ParseFromString(bytes));
    }
}
BENCHMARK(answerByTheLibraryAlone);

void answerByTheCodec(benchmark::State& state) {
    const auto bytes = balanceBytes();
    for (auto _ : state) {
        proto::main::getBalance::Response answer;
        benchmark::DoNotOptimize(proto::Codec::decode(bytes, answer));
    }
}
BENCHMARK(answerByTheCodec);

void answerAsText(benchmark::State& state) {
    proto::main::getBalance::Response answer;
    answer.ParseFromString(balanceBytes());
    for (auto _ : state)
        benchmark::DoNotOptimize(proto::Codec::toText(answer));
}
BENCHMARK(answerAsText);

} // namespace
