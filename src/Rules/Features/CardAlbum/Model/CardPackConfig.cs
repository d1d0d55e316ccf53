namespace RibbonRoom;

/// <summary>The packs and jokers of an album, and the price of replacing cards.</summary>
public class CardPackConfig
{
    public bool UseReplace;
    public bool UseGemForReplace;
    public int SlotCount;
    public long SlotResetEndTime;
    public int[] SlotGemPrices = [];
    public NormalCardPackConfig[] NormalCardPacks = [];
    public JokerCardPackConfig[] JokerCardPacks = [];

    /// <summary>Returns the pack that an item represents.</summary>
    public NormalCardPackConfig? GetNormalCardPack(ItemInfo item)
    {
        var type = item.SetID == ItemSetIDs.CardPack ? CardPackType.Single : CardPackType.Jumbo;
        return NormalCardPacks.FirstOrDefault(pack => pack.CardPackType == type && pack.StarCount == item.Level);
    }

    public JokerCardPackConfig? GetJokerCardPack(int itemSetID) => JokerCardPacks.FirstOrDefault(pack => pack.Item.SetID == itemSetID);

    /// <summary>Returns the gem price of the next replacement. The last price applies to all further replacements.</summary>
    public int GetCardReplacementGemPrice(int previousReplacementCount)
    {
        if (SlotGemPrices == null || SlotGemPrices.Length == 0)
            return 0;
        return SlotGemPrices[Math.Clamp(previousReplacementCount, 0, SlotGemPrices.Length - 1)];
    }
}

/// <summary>A pack or joker, and the item that represents it.</summary>
public class CardPackOrJokerConfig
{
    public string ItemSetIDLevel = "";

    [JsonIgnore]
    public ItemInfo Item => ItemKeyConverter.ParseItemInfo(ItemSetIDLevel);
}

public class NormalCardPackConfig : CardPackOrJokerConfig
{
    public int StarCount;
    public CardPackType CardPackType;

    [RequiredContent("the pack contains no cards")]
    public List<PackCardProbabilities> PackRewards = [];

    /// <summary>Returns the highest star count that the pack is certain to contain, or 0.</summary>
    public int GetHighestGuaranteedStarCount() =>
        PackRewards.SelectMany(card => card.StarProbabilities).Where(chance => chance.Rate >= 1).Max(chance => (int?)chance.StarCount) ?? 0;

    /// <summary>
    /// Returns the chance that the pack contains at least one card with this star count, or null if it never contains one.
    /// </summary>
    public float? GetChanceOfCardWithStars(int starCount)
    {
        var chances = PackRewards.SelectMany(card => card.StarProbabilities).Where(chance => chance.StarCount == starCount).ToList();
        if (chances.Count == 0)
            return null;
        var chanceOfNone = 1f;
        foreach (var chance in chances)
            chanceOfNone *= 1 - chance.Rate;
        return 1 - chanceOfNone;
    }
}

/// <summary>A joker, which becomes a card of the player's choice.</summary>
public class JokerCardPackConfig : CardPackOrJokerConfig
{
    public CardType CardType;
}

/// <summary>The chances of the star counts for one card of a pack.</summary>
public class PackCardProbabilities
{
    [RequiredContent("the pack gives only cards with the fewest stars")]
    public List<CardPackStarProbability> StarProbabilities = [];
}

public class CardPackStarProbability
{
    [RequiredContent("the pack gives only cards with the fewest stars")]
    public int StarCount;
    public float Rate;
}

/// <summary>The chances that a card with a certain star count is new.</summary>
public class NewCardProbabilityTable
{
    public int StarCount;
    public int EndLoopGap;
    public List<NewCardProbability> OpenRates = [];
}

/// <summary>The chances that the n-th card with a star count is new or a duplicate.</summary>
public class NewCardProbability
{
    public int TryCount;
    public float NewRate;
    public float DupeRate;
    public float NewGoldRate;
    public float DupeGoldRate;
}

public enum CardPackType
{
    Single = 1,
    Jumbo,
}
