#include "particles/Particle.h"

namespace particles {

namespace {

std::vector<ParticlePool::Block>& spareBlocks() {
    static std::vector<ParticlePool::Block> blocks;
    return blocks;
}

} // namespace

ParticlePool::Block ParticlePool::take() {
    auto& spare = spareBlocks();
    if (spare.empty())
        return Block(CAPACITY_LIMIT);
    Block block = std::move(spare.back());
    spare.pop_back();
    return block;
}

void ParticlePool::giveBack(Block block) {
    if (!block.empty())
        spareBlocks().push_back(std::move(block));
}

} // namespace particles
