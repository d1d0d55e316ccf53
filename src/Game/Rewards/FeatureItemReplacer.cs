namespace RibbonRoom;

/// <summary>
/// Replaces the items of a feature in all rewards by placeholders while the feature is not active, and puts them back when it is.
/// </summary>
public static class FeatureItemReplacer
{
    private static readonly OrderedDictionary<FeatureType, List<ItemRewardConvertConfig>> _placeholderPairsByFeature = [];
    private static readonly List<IFeatureItemRewardHolder> _rewardHolders = [];

    public static void Initialize()
    {
        _placeholderPairsByFeature.Clear();
        _rewardHolders.Clear();
    }

    public static void AddPlaceholdersOfFeature(FeatureType featureType, List<ItemRewardConvertConfig>? configs)
    {
        if (configs != null)
            _placeholderPairsByFeature.TryAdd(featureType, configs);
    }

    /// <summary>Registers an object that holds rewards, and converts its rewards at once.</summary>
    public static void RegisterRewardHolder(IFeatureItemRewardHolder rewardHolder)
    {
        if (!_rewardHolders.Contains(rewardHolder))
            _rewardHolders.Add(rewardHolder);
        foreach (var status in GetCurrentStatuses())
            ConvertRewardsOfHolder(rewardHolder, status);
        UpdateRewardImages();
        EventBusRaiser.SaveBoard();
    }

    public static bool IsFeatureActive(FeatureType featureType) =>
        featureType != FeatureType.CardCollection || CurrentGame.Features?.GetHandler<ICardAlbumHandler>()?.IsActive == true;

    public static ItemRewardConvertEvents.FeatureAvailabilityChanged CreateAvailabilityEvent(ItemRewardConvertType type) =>
        new(type, [.. _placeholderPairsByFeature.Values.SelectMany(pairs => pairs)]);

    public static List<ItemRewardConvertConfig>? FindPlaceholdersOfFeature(FeatureType featureType) =>
        _placeholderPairsByFeature.GetValueOrDefault(featureType);

    public static void ConvertRewardsOfAllHolders() => GetCurrentStatuses().ForEach(ConvertRewardsOfAllHolders);

    public static void ConvertRewardsOfAllHolders(ItemRewardConvertEvents.FeatureAvailabilityChanged status)
    {
        foreach (var handler in _rewardHolders.ToList())
            ConvertRewardsOfHolder(handler, status);
    }

    public static void UpdateRewardImages() => GetCurrentStatuses().ForEach(UpdateRewardImages);

    public static void UpdateRewardImages(ItemRewardConvertEvents.FeatureAvailabilityChanged status) =>
        EventBus<ItemRewardConvertEvents.UpdateRewardImages>.Raise(new());

    public static void ConvertAllRewardsAndImages() =>
        GetCurrentStatuses().ForEach(status => ConvertRewardsAndImages(status).FireAndForget());

    public static void ConvertAllRewardsAndImages(FeatureType featureType, ItemRewardConvertType type)
    {
        if (_placeholderPairsByFeature.ContainsKey(featureType))
            ConvertRewardsAndImages(CreateAvailabilityEvent(type)).FireAndForget();
    }

    public static async Task ConvertRewardsAndImages(ItemRewardConvertEvents.FeatureAvailabilityChanged status)
    {
        ConvertRewardsOfAllHolders(status);
        await Async.WaitForNextFrame();
        await Async.WaitForNextFrame();
        UpdateRewardImages(status);
        EventBusRaiser.SaveBoard();
    }

    /// <summary>
    /// Finds the item that the given item is paired with: the feature's item or the placeholder, depending on
    /// <paramref name="convertType"/>.
    /// </summary>
    public static bool TryGetCounterpartItem(
        ItemRewardConvertType convertType,
        List<ItemRewardConvertConfig>? placeholderConfigs,
        int setID,
        int level,
        out ItemInfo counterpart
    )
    {
        counterpart = ItemInfo.Empty;
        if (placeholderConfigs == null || !Enum.IsDefined(convertType))
            return false;
        ItemInfo item = new(setID, level);
        bool toFeatureItem = convertType == ItemRewardConvertType.FeatureItem;
        foreach (var pair in placeholderConfigs)
        {
            string oldItem = toFeatureItem ? pair.GameItemSetIDLevel : pair.FeatureItemSetIDLevel;
            string newItem = toFeatureItem ? pair.FeatureItemSetIDLevel : pair.GameItemSetIDLevel;
            if (ItemKeyParser.ParseItemInfo(oldItem) != item)
                continue;
            counterpart = ItemKeyParser.ParseItemInfo(newItem);
            return true;
        }
        return false;
    }

    public static bool TryGetPlaceholderItem(FeatureType featureType, int setID, int level, out ItemInfo gameItem) =>
        TryGetCounterpartItem(ItemRewardConvertType.GameItem, FindPlaceholdersOfFeature(featureType), setID, level, out gameItem);

    /// <summary>Returns the paired item after a feature started or ended, or the item itself if it has no pair.</summary>
    public static (int SetID, int Level) ConvertItem(
        this ItemRewardConvertEvents.FeatureAvailabilityChanged status,
        int setID,
        int level
    ) =>
        TryGetCounterpartItem(status.ConversionType, status.ItemConversionConfigs, setID, level, out var other)
            ? (other.SetID, other.Level)
            : (setID, level);

    /// <summary>Returns the feature's item if the feature is active, or else its placeholder. Works for both items of a pair.</summary>
    public static bool TryGetItemOrPlaceholder(ItemInfo itemInfo, out ItemInfo converted)
    {
        var (feature, pair) = FindPlaceholderPair(candidate => candidate.ContainsItem(itemInfo.ToString()));
        var currentItem = IsFeatureActive(feature) ? pair?.FeatureItemSetIDLevel : pair?.GameItemSetIDLevel;
        converted = ItemKeyParser.ParseItemInfo(currentItem);
        return pair != null;
    }

    /// <returns>True if the item belongs to a feature.</returns>
    public static bool TryGetFeatureStatusOfItem(ItemInfo itemInfo, out (FeatureType Feature, bool IsActive) status)
    {
        var (feature, pair) = FindPlaceholderPair(candidate => candidate.FeatureItemSetIDLevel == itemInfo.ToString());
        status = (feature, pair != null && IsFeatureActive(feature));
        return pair != null;
    }

    private static (FeatureType Feature, ItemRewardConvertConfig? Pair) FindPlaceholderPair(Predicate<ItemRewardConvertConfig> matches)
    {
        foreach (var (feature, pairs) in _placeholderPairsByFeature)
        {
            var pair = pairs.Find(matches);
            if (pair != null)
                return (feature, pair);
        }
        return (FeatureType.CardCollection, null);
    }

    private static List<ItemRewardConvertEvents.FeatureAvailabilityChanged> GetCurrentStatuses() =>
        [
            .. _placeholderPairsByFeature.Keys.Select(feature =>
                CreateAvailabilityEvent(IsFeatureActive(feature) ? ItemRewardConvertType.FeatureItem : ItemRewardConvertType.GameItem)
            ),
        ];

    private static void ConvertRewardsOfHolder(
        IFeatureItemRewardHolder rewardHolder,
        ItemRewardConvertEvents.FeatureAvailabilityChanged status
    )
    {
        try
        {
            rewardHolder.ConvertRewards(status);
        }
        catch (Exception failure)
        {
            LogManager.LogFailure($"{rewardHolder.GetType().Name} could not convert its rewards", failure);
        }
    }
}
