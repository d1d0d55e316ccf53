namespace RibbonRoom;

/// <summary>Identifies a link by one number: the chain in the upper 16 bits, the link in the lower.</summary>
public readonly record struct ItemChainLinkId(int PackedChainAndLinkIndex)
{
    private const int LinkIndexBitCount = 16;
    private const int LinkIndexBitMask = 0xFFFF;

    public ItemChainLinkId(int chainIndex, int linkIndex)
        : this(linkIndex | (chainIndex << LinkIndexBitCount)) { }

    public int ChainIndex => PackedChainAndLinkIndex >> LinkIndexBitCount;

    public int LinkIndex => PackedChainAndLinkIndex & LinkIndexBitMask;

    public static implicit operator int(ItemChainLinkId id) => id.PackedChainAndLinkIndex;

    public static implicit operator ItemChainLinkId(int value) => new(value);
}
