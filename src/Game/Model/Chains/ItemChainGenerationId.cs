namespace RibbonRoom;

/// <summary>
/// Identifies one generation of an item chain: the upper 16 bits are the index of the chain, and the lower ones that of the generation.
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
