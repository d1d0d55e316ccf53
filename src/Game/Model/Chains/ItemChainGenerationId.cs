namespace RibbonRoom;

/// <summary>
/// Identifies one generation of an item chain by a single number: the index of the chain in the upper 16 bits, and the index of the
/// generation in the lower ones.
/// </summary>
public readonly record struct ItemChainGenerationId(int PackedChainAndGenerationIndex)
{
    private const int GenerationIndexBitCount = 16;
    private const int GenerationIndexBitMask = 0xFFFF;

    public ItemChainGenerationId(int chainIndex, int linkIndex)
        : this(linkIndex | (chainIndex << GenerationIndexBitCount)) { }

    public int ChainIndex => PackedChainAndGenerationIndex >> GenerationIndexBitCount;

    public int GenerationIndex => PackedChainAndGenerationIndex & GenerationIndexBitMask;

    public static implicit operator int(ItemChainGenerationId id) => id.PackedChainAndGenerationIndex;

    public static implicit operator ItemChainGenerationId(int value) => new(value);
}
