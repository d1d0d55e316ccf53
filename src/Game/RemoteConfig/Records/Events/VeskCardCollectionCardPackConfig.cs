namespace VevazAzovaz.RemoteConfig;

/// <summary>The packs and jokers of an album, and the price of drawing again.</summary>
public class VeskCardCollectionCardPackConfig
{
    public bool UseReplace;
    public bool UseGemForReplace;
    public int SlotCount;
    public long SlotResetEndTime;
    public int[] SlotGemPrices = [];
    public VeskCardCollectionNormalCardPack[] NormalCardPacks = [];
    public VeskCardCollectionJokerCardPack[] JokerCardPacks = [];
}

/// <summary>The item that stands for a pack.</summary>
public class VeskCardCollectionBaseCardPack
{
    public string ItemSetIDLevel = "";
}

/// <summary>A pack of drawn cards.</summary>
public class VeskCardCollectionNormalCardPack : VeskCardCollectionBaseCardPack
{
    public int StarCount;
    public CardPackType CardPackType;
    public List<VeskCardCollectionCardPackReward> PackRewards = [];
}

/// <summary>A card of the player's choice.</summary>
public class VeskCardCollectionJokerCardPack : VeskCardCollectionBaseCardPack
{
    public CardType CardType;
}

/// <summary>One card of a pack.</summary>
public class VeskCardCollectionCardPackReward
{
    public List<VeskCardCollectionCardPackStarRewardProbability> StarProbabilities = [];
}

/// <summary>The chance of one star count.</summary>
public class VeskCardCollectionCardPackStarRewardProbability
{
    public int StarCount;
    public float Rate;
}

/// <summary>How likely cards of one star count are to be new.</summary>
public class VeskCardCollectionCardRewardProbability
{
    public int StarCount;
    public int EndLoopGap;
    public List<VeskCardCollectionCardOpenProbability> OpenRates = [];
}

/// <summary>The chances of the n-th card of a star count.</summary>
public class VeskCardCollectionCardOpenProbability
{
    public int TryCount;
    public float NewRate;
    public float DupeRate;
    public float NewGoldRate;
    public float DupeGoldRate;
}

/// <summary>The sizes of card pack.</summary>
public enum CardPackType
{
    Single = 1,
    Jumbo,
}
