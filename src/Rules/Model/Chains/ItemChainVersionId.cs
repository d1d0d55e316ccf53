namespace RibbonRoom;

/// <summary>
/// Identifies one version of an item chain: the upper 16 bits are the index of the chain, and the lower ones that of the version.
/// </summary>
public readonly record struct ItemChainVersionId(int PackedChainAndVersionIndex)
{
    private const int VersionIndexBitCount = 16;
    private const int VersionIndexBitMask = 0xFFFF;

    public ItemChainVersionId(int chainIndex, int linkIndex)
        : this(linkIndex | (chainIndex << VersionIndexBitCount)) { }

    public int ChainIndex => PackedChainAndVersionIndex >> VersionIndexBitCount;

    public int VersionIndex => PackedChainAndVersionIndex & VersionIndexBitMask;

    public static implicit operator int(ItemChainVersionId id) => id.PackedChainAndVersionIndex;

    public static implicit operator ItemChainVersionId(int value) => new(value);
}
