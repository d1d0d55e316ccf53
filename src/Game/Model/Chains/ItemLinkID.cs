namespace RibbonRoom;

/// <summary>Identifies a link by one number: the chain in the upper 16 bits, the link in the lower.</summary>
public readonly record struct ItemLinkID(int Value)
{
    private const int LINK_BITS = 16;
    private const int LINK_MASK = 0xFFFF;

    public ItemLinkID(int chainIndex, int linkIndex)
        : this(linkIndex | (chainIndex << LINK_BITS)) { }

    public int ChainIndex => Value >> LINK_BITS;

    public int LinkIndex => Value & LINK_MASK;

    public static implicit operator int(ItemLinkID id) => id.Value;

    public static implicit operator ItemLinkID(int value) => new(value);
}
