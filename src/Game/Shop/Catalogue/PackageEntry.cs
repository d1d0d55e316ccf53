using System.Reflection;

namespace RibbonRoom;

/// <summary>
/// What is written of a package, in the catalogue, in the balance or in an offer. Any of them may hold anything, and what one leaves out is null.
/// </summary>
public class PackageEntry
{
    private const int BoosterTypeCount = 4;

    private static readonly FieldInfo[] PublicFields = typeof(PackageEntry).GetFields(BindingFlags.Public | BindingFlags.Instance);

    public int ID;
    public int? PriceCent;

    /// <summary>Its names in the two stores.</summary>
    public string? SerializedAndroidPackageID;
    public string? SerializedIOSPackageID;

    /// <summary>Other products that stand for one which is bought for good.</summary>
    public List<string>? NonConsumableAndroidIDList;
    public List<string>? NonConsumableAppleIDList;

    /// <summary>Of the event to which an offer belongs; only an offer can sell it.</summary>
    public int? EventCurrency;
    public int? GemAmount;
    public int? EnergyAmount;

    /// <summary>Room in the bag.</summary>
    public int? SlotCount;

    /// <summary>Entry i is the count of booster i + 1.</summary>
    public List<int>? BoosterCountById;
    public List<PackageBooster>? BundleBoosterItemsExtra;

    /// <summary>Of <see cref="BoosterId"/>, or else of each kind.</summary>
    public int? BoosterCount;
    public int? BoosterId;
    public List<PackageItem>? BundleItemsExtra;

    /// <summary>Items whose amount may be left to chance.</summary>
    public List<GameItemReward>? Items;

    /// <summary>Of a daily bundle.</summary>
    public int? TierNo;
    public int? TierIndex;

    [JsonIgnore]
    public string AndroidPackageID =>
        BuildConfig.Instance.GetShopPackageIdPrefix(GeneralUtils.PlatformAndroid) + SerializedAndroidPackageID;

    [JsonIgnore]
    public string IOSPackageID => BuildConfig.Instance.GetShopPackageIdPrefix(GeneralUtils.PlatformIOS) + SerializedIOSPackageID;

    /// <summary>All that it holds.</summary>
    [JsonIgnore]
    public PackageContents OwnContents =>
        new(GemAmount ?? 0, EnergyAmount ?? 0)
        {
            EventCurrency = EventCurrency ?? 0,
            Slots = SlotCount ?? 0,
            Boosters = GetBoosters(),
            Items = [.. BundleItemsExtra ?? [], .. (Items ?? []).Select(CreatePackageItem)],
        };

    /// <summary>Both in one: what this one leaves out is the other's.</summary>
    public PackageEntry WithDefaultsFrom(PackageEntry other)
    {
        PackageEntry both = new();
        foreach (var member in PublicFields)
        {
            var ownValue = member.GetValue(this);
            bool isSet = ownValue is not (null or "");
            member.SetValue(both, isSet ? ownValue : member.GetValue(other));
        }
        return both;
    }

    private List<PackageBooster> GetBoosters()
    {
        List<PackageBooster> boosters = [.. BundleBoosterItemsExtra ?? []];
        for (int i = 0; i < BoosterCountById?.Count; i++)
            boosters.Add(CreatePackageBooster(i + 1, BoosterCountById[i]));
        IEnumerable<int> idsWithSameCount = BoosterId is { } id ? [id] : Enumerable.Range(1, BoosterTypeCount);
        foreach (int boosterId in idsWithSameCount)
            boosters.Add(CreatePackageBooster(boosterId, BoosterCount ?? 0));
        boosters.RemoveAll(booster => booster.Amount <= 0);
        return boosters;
    }

    private static PackageBooster CreatePackageBooster(int id, int count) => new() { BoosterID = id, Amount = count };

    private static PackageItem CreatePackageItem(GameItemReward reward)
    {
        var item = reward.ToItemInfo();
        return new()
        {
            SetID = item.SetID,
            LevelID = item.Level,
            Amount = reward.Quantity,
            AmountWeights = reward.QuantityWeightList is { Count: > 0 } odds ? odds : null,
        };
    }
}

/// <summary>Board items inside a package.</summary>
public class PackageItem
{
    public int LevelID;
    public int SetID;
    public int Amount = 1;

    /// <summary>For an amount that is drawn as the package is sold; until then nobody knows it.</summary>
    [JsonIgnore]
    public List<GameQuantityWeight>? AmountWeights;
}

/// <summary>Boosters inside a package.</summary>
public class PackageBooster
{
    public int BoosterID;
    public int Amount = 1;
}
