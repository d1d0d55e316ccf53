/*
 * Keeps pairs of feature item and placeholder for each feature, and a list of reward holders, in
 * static state that Initialize empties. Pairs have to be added before a holder registers, because
 * registration converts its rewards at once with the pairs known by then. A later change goes
 * through ReplaceItemsAndUpdateImages: the holders convert their data, an event makes the views
 * redraw, and the player data is saved. The TryGet methods only look up pairs and change no
 * rewards.
 */
namespace RibbonRoom;

/// <summary>
/// Replaces the items of a feature in all rewards by placeholders while the feature is not active, and puts them back when it is.
/// </summary>
public static class FeatureItemReplacer
{
    /// <summary>
    /// Insertion order matters: if an item occurs in the pairs of two features, FindPlaceholderPair
    /// returns the feature that was added first.
    /// </summary>
    private static readonly OrderedDictionary<FeatureType, List<ItemRewardConversionConfig>> _placeholderPairsByFeature = [];
    private static readonly List<IFeatureItemRewardHolder> _rewardHolders = [];

    public static void Initialize()
    {
        _placeholderPairsByFeature.Clear();
        _rewardHolders.Clear();
    }

    /// <summary>
    /// Null is ignored, and the first list for a feature wins: a second call changes nothing until
    /// Initialize has cleared the table.
    /// </summary>
    public static void AddPlaceholderPairs(FeatureType featureType, List<ItemRewardConversionConfig>? placeholderPairs)
    {
        if (placeholderPairs != null)
            _placeholderPairsByFeature.TryAdd(featureType, placeholderPairs);
    }

    /// <summary>Registers an object that holds rewards, and immediately replaces the items of inactive features in them.</summary>
    public static void RegisterRewardHolder(IFeatureItemRewardHolder rewardHolder)
    {
        // A holder that registers again is listed once, but its rewards are still converted again
        // below.
        if (!_rewardHolders.Contains(rewardHolder))
            _rewardHolders.Add(rewardHolder);
        foreach (var status in GetCurrentReplacementPairs())
            ReplaceItemsInRewards(rewardHolder, status);
        // Raises no event while no pairs are known; the save below is requested regardless.
        UpdateRewardImages();
        EventBusRaiser.SavePlayerData();
    }

    /// <summary>
    /// CardCollection is the one feature that can be inactive here. If the features or the album
    /// manager are missing, the comparison with true yields false.
    /// </summary>
    public static bool IsFeatureActive(FeatureType featureType) =>
        featureType != FeatureType.CardCollection || CurrentGame.Features?.GetHandler<ICardAlbumManager>()?.IsActive == true;

    public static ItemRewardConversionEvents.ItemReplacementPairs CreateReplacementPairs(ItemRewardConversionType conversionType) =>
        new(conversionType, [.. _placeholderPairsByFeature.Values.SelectMany(pairs => pairs)]);

    public static List<ItemRewardConversionConfig>? FindPlaceholderPairs(FeatureType featureType) =>
        _placeholderPairsByFeature.GetValueOrDefault(featureType);

    public static void ReplaceItemsInAllRewards() => GetCurrentReplacementPairs().ForEach(ReplaceItemsInAllRewards);

    public static void ReplaceItemsInAllRewards(ItemRewardConversionEvents.ItemReplacementPairs replacementPairs)
    {
        // Loops over a copy, because a holder that registers another one during its conversion
        // would otherwise change the list and make the loop throw.
        foreach (var handler in _rewardHolders.ToList())
            ReplaceItemsInRewards(handler, replacementPairs);
    }

    public static void UpdateRewardImages() => GetCurrentReplacementPairs().ForEach(UpdateRewardImages);

    /// <summary>
    /// The event carries no data; a receiver such as RewardView works out the replacement from its
    /// own reward.
    /// </summary>
    public static void UpdateRewardImages(ItemRewardConversionEvents.ItemReplacementPairs replacementPairs) =>
        EventBus<ItemRewardConversionEvents.UpdateRewardImages>.Raise(new());

    public static void StartReplacingItems() =>
        GetCurrentReplacementPairs().ForEach(status => ReplaceItemsAndUpdateImages(status).FireAndForget());

    /// <summary>
    /// The caller chooses the direction here instead of IsFeatureActive. A feature without
    /// registered pairs is skipped.
    /// </summary>
    public static void StartReplacingItems(FeatureType featureType, ItemRewardConversionType conversionType)
    {
        if (_placeholderPairsByFeature.ContainsKey(featureType))
            ReplaceItemsAndUpdateImages(CreateReplacementPairs(conversionType)).FireAndForget();
    }

    /// <summary>
    /// Runs synchronously up to the first wait, so the rewards are already converted when a caller
    /// that does not await gets control back. Images and saving follow two frames later.
    /// </summary>
    public static async Task ReplaceItemsAndUpdateImages(ItemRewardConversionEvents.ItemReplacementPairs replacementPairs)
    {
        ReplaceItemsInAllRewards(replacementPairs);
        await Async.WaitForNextFrame();
        await Async.WaitForNextFrame();
        UpdateRewardImages(replacementPairs);
        EventBusRaiser.SavePlayerData();
    }

    /// <summary>
    /// Finds the item that the given item is paired with: the feature's item or the placeholder, depending on
    /// <paramref name="conversionType"/>.
    /// </summary>
    public static bool TryGetReplacementItem(
        ItemRewardConversionType conversionType,
        List<ItemRewardConversionConfig>? placeholderPairs,
        int setID,
        int level,
        out ItemInfo replacementItem
    )
    {
        replacementItem = ItemInfo.Empty;
        // An undefined enum value would otherwise be treated like GameItem below.
        if (placeholderPairs == null || !Enum.IsDefined(conversionType))
            return false;
        ItemInfo item = new(setID, level);
        // If set 5 level 2 is the game item and set 90 level 1 the feature item, FeatureItem turns
        // 5/2 into 90/1, and GameItem turns 90/1 into 5/2. The first matching pair wins.
        bool toFeatureItem = conversionType == ItemRewardConversionType.FeatureItem;
        foreach (var pair in placeholderPairs)
        {
            string oldItem = toFeatureItem ? pair.GameItemSetIDLevel : pair.FeatureItemSetIDLevel;
            string newItem = toFeatureItem ? pair.FeatureItemSetIDLevel : pair.GameItemSetIDLevel;
            if (ItemKeyParser.ParseItemInfo(oldItem) != item)
                continue;
            replacementItem = ItemKeyParser.ParseItemInfo(newItem);
            return true;
        }
        return false;
    }

    /// <summary>
    /// Searches the feature side of the pairs, so a feature without pairs gives false and an empty
    /// item.
    /// </summary>
    public static bool TryGetPlaceholderItem(FeatureType featureType, int setID, int level, out ItemInfo placeholderItem) =>
        TryGetReplacementItem(ItemRewardConversionType.GameItem, FindPlaceholderPairs(featureType), setID, level, out placeholderItem);

    /// <summary>
    /// Returns the item that replaces the given item after a feature has started or ended, or the item itself if the feature does not
    /// affect it.
    /// </summary>
    public static (int SetID, int Level) GetReplacementItem(
        this ItemRewardConversionEvents.ItemReplacementPairs replacementPairs,
        int setID,
        int level
    ) =>
        TryGetReplacementItem(replacementPairs.ConversionType, replacementPairs.PlaceholderPairs, setID, level, out var other)
            ? (other.SetID, other.Level)
            : (setID, level);

    /// <summary>
    /// Finds the item to use now: the feature's item if the feature is active, otherwise its placeholder. Accepts either of the two items,
    /// and returns false for all others.
    /// </summary>
    public static bool TryGetFeatureItemOrPlaceholder(ItemInfo itemInfo, out ItemInfo replacement)
    {
        var (feature, pair) = FindPlaceholderPair(candidate => candidate.ContainsItem(itemInfo.ToString()));
        var currentItem = IsFeatureActive(feature) ? pair?.FeatureItemSetIDLevel : pair?.GameItemSetIDLevel;
        // Without a pair the key is null, so callers may use the replacement only if the result is
        // true.
        replacement = ItemKeyParser.ParseItemInfo(currentItem);
        return pair != null;
    }

    /// <returns>True if the item belongs to a feature.</returns>
    public static bool TryGetFeatureOfItem(ItemInfo itemInfo, out (FeatureType Feature, bool IsActive) featureStatus)
    {
        // Compares text, so ItemInfo.ToString must produce the same form as the configured key. An
        // item that is only a placeholder does not match.
        var (feature, pair) = FindPlaceholderPair(candidate => candidate.FeatureItemSetIDLevel == itemInfo.ToString());
        // The null check is needed because a failed search returns CardCollection, which would
        // otherwise be reported as active while the album is.
        featureStatus = (feature, pair != null && IsFeatureActive(feature));
        return pair != null;
    }

    private static (FeatureType Feature, ItemRewardConversionConfig? Pair) FindPlaceholderPair(
        Predicate<ItemRewardConversionConfig> matches
    )
    {
        foreach (var (feature, pairs) in _placeholderPairsByFeature)
        {
            var pair = pairs.Find(matches);
            if (pair != null)
                return (feature, pair);
        }
        // The feature is only a filler here; the null pair tells callers that nothing matched.
        return (FeatureType.CardCollection, null);
    }

    /// <summary>
    /// Reads each feature's state at the time of the call, so the direction follows a feature that
    /// has just started or ended.
    /// </summary>
    private static List<ItemRewardConversionEvents.ItemReplacementPairs> GetCurrentReplacementPairs() =>
        [
            .. _placeholderPairsByFeature.Keys.Select(feature =>
                CreateReplacementPairs(IsFeatureActive(feature) ? ItemRewardConversionType.FeatureItem : ItemRewardConversionType.GameItem)
            ),
        ];

    private static void ReplaceItemsInRewards(
        IFeatureItemRewardHolder rewardHolder,
        ItemRewardConversionEvents.ItemReplacementPairs replacementPairs
    )
    {
        // One holder's failure is logged and not passed on, so the remaining holders are still
        // converted and the image update and save still follow.
        try
        {
            rewardHolder.ReplaceUnavailableItemRewards(replacementPairs);
        }
        catch (Exception failure)
        {
            LogManager.LogFailedAction($"{rewardHolder.GetType().Name} could not convert its rewards", failure);
        }
    }
}
