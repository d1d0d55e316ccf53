namespace RibbonRoom;

/// <summary>
/// Replaces the items of a feature in all rewards by placeholders while the feature is not active, and puts them back when it is.
/// </summary>
public static class InactiveFeatureItemReplacer
{
    private static readonly PerGame<ReplacerState> GameState = new(static () => new());

    private static OrderedDictionary<FeatureType, List<ItemRewardConversionConfig>> ItemPlaceholderPairsByFeature =>
        GameState.Value.ItemPlaceholderPairsByFeature;

    private static List<IHasRewardsWithFeatureItems> ObjectsWithRewards => GameState.Value.ObjectsWithRewards;

    public static void AddFeatureItemAndPlaceholderPairs(FeatureType featureType, List<ItemRewardConversionConfig>? placeholderPairs)
    {
        if (placeholderPairs != null)
            ItemPlaceholderPairsByFeature[featureType] = placeholderPairs;
    }

    /// <summary>Registers an object that holds rewards, and immediately replaces the items of inactive features in them.</summary>
    public static void RegisterObjectWithRewards(IHasRewardsWithFeatureItems objectWithRewards)
    {
        if (!ObjectsWithRewards.Contains(objectWithRewards))
            ObjectsWithRewards.Add(objectWithRewards);
        foreach (var rule in GetCurrentItemReplacementRules())
            ReplaceItemsInRewards(objectWithRewards, rule);
        UpdateRewardImages();
        EventRaiser.RequestPlayerDataSave();
    }

    public static bool IsFeatureActive(FeatureType featureType) =>
        featureType != FeatureType.CardCollection
        || CurrentGame.RunningFeatures?.GetHandler<IFeatureHandler>(FeatureIDs.CardAlbumManager)?.IsActive == true;

    public static ItemRewardConversionEvents.ItemReplacementRule CreateItemReplacementRule(ReplacementItemKind replacementItemKind) =>
        new(replacementItemKind, [.. ItemPlaceholderPairsByFeature.Values.SelectMany(pairs => pairs)]);

    public static List<ItemRewardConversionConfig>? FindFeatureItemAndPlaceholderPairs(FeatureType featureType) =>
        ItemPlaceholderPairsByFeature.GetValueOrDefault(featureType);

    public static void ReplaceItemsInAllRewards() => GetCurrentItemReplacementRules().ForEach(ReplaceItemsInAllRewards);

    public static void ReplaceItemsInAllRewards(ItemRewardConversionEvents.ItemReplacementRule replacementRule)
    {
        foreach (var objectWithRewards in ObjectsWithRewards.ToList())
            ReplaceItemsInRewards(objectWithRewards, replacementRule);
    }

    public static void UpdateRewardImages()
    {
        if (ItemPlaceholderPairsByFeature.Count > 0)
            EventBus<ItemRewardConversionEvents.UpdateRewardImages>.Raise(new());
    }

    public static void ReplaceItemsInBackground() =>
        GetCurrentItemReplacementRules().ForEach(rule => ReplaceItemsAndUpdateImages(rule).FireAndForget());

    public static void ReplaceItemsInBackground(FeatureType featureType, ReplacementItemKind replacementItemKind)
    {
        if (ItemPlaceholderPairsByFeature.ContainsKey(featureType))
            ReplaceItemsAndUpdateImages(CreateItemReplacementRule(replacementItemKind)).FireAndForget();
    }

    public static async Task ReplaceItemsAndUpdateImages(ItemRewardConversionEvents.ItemReplacementRule replacementRule)
    {
        ReplaceItemsInAllRewards(replacementRule);
        await Async.WaitForNextFrame();
        await Async.WaitForNextFrame();
        UpdateRewardImages();
        EventRaiser.RequestPlayerDataSave();
    }

    /// <summary>
    /// Finds the item that the given item is paired with: the feature's item or the placeholder, depending on
    /// <paramref name="replacementItemKind"/>.
    /// </summary>
    public static bool TryGetReplacementItem(
        ReplacementItemKind replacementItemKind,
        List<ItemRewardConversionConfig>? placeholderPairs,
        int itemSetId,
        int level,
        out ItemInfo replacementItem
    )
    {
        replacementItem = ItemInfo.Empty;
        if (placeholderPairs == null || !Enum.IsDefined(replacementItemKind))
            return false;
        ItemInfo item = new(itemSetId, level);
        bool toFeatureItem = replacementItemKind == ReplacementItemKind.FeatureItem;
        foreach (var pair in placeholderPairs)
        {
            string oldItem = toFeatureItem ? pair.GameItemSetIDLevel : pair.FeatureItemSetIDLevel;
            string newItem = toFeatureItem ? pair.FeatureItemSetIDLevel : pair.GameItemSetIDLevel;
            if (ItemKeyConverter.ParseItemInfo(oldItem) != item)
                continue;
            replacementItem = ItemKeyConverter.ParseItemInfo(newItem);
            return true;
        }
        return false;
    }

    public static bool TryGetPlaceholderItem(FeatureType featureType, int itemSetId, int level, out ItemInfo placeholderItem) =>
        TryGetReplacementItem(
            ReplacementItemKind.GameItem,
            FindFeatureItemAndPlaceholderPairs(featureType),
            itemSetId,
            level,
            out placeholderItem
        );

    /// <summary>
    /// Returns the item that replaces the given item after a feature has started or ended, or the item itself if the feature does not
    /// affect it.
    /// </summary>
    public static (int SetID, int Level) GetReplacementItem(
        this ItemRewardConversionEvents.ItemReplacementRule replacementRule,
        int itemSetId,
        int level
    ) =>
        TryGetReplacementItem(
            replacementRule.ReplacementItemKind,
            replacementRule.FeatureItemAndPlaceholderPairs,
            itemSetId,
            level,
            out var other
        )
            ? (other.SetID, other.Level)
            : (itemSetId, level);

    /// <summary>
    /// Finds the item to use now: the feature's item if the feature is active, otherwise its placeholder. Accepts either of the two items,
    /// and returns false for all others.
    /// </summary>
    public static bool TryGetFeatureItemOrPlaceholder(ItemInfo itemInfo, out ItemInfo replacement)
    {
        replacement = default;
        if (FindFeatureItemAndPlaceholderPair(candidate => candidate.ContainsItem(itemInfo.ToString())) is not { } found)
            return false;
        var currentItem = IsFeatureActive(found.Feature) ? found.Pair.FeatureItemSetIDLevel : found.Pair.GameItemSetIDLevel;
        replacement = ItemKeyConverter.ParseItemInfo(currentItem);
        return true;
    }

    /// <returns>True if the item belongs to a feature.</returns>
    public static bool TryGetFeatureOfItem(ItemInfo itemInfo, out (FeatureType Feature, bool IsActive) featureStatus)
    {
        featureStatus = default;
        if (FindFeatureItemAndPlaceholderPair(candidate => candidate.FeatureItemSetIDLevel == itemInfo.ToString()) is not { } found)
            return false;
        featureStatus = (found.Feature, IsFeatureActive(found.Feature));
        return true;
    }

    private static (FeatureType Feature, ItemRewardConversionConfig Pair)? FindFeatureItemAndPlaceholderPair(
        Predicate<ItemRewardConversionConfig> matches
    )
    {
        foreach (var (feature, pairs) in ItemPlaceholderPairsByFeature)
        {
            var pair = pairs.Find(matches);
            if (pair != null)
                return (feature, pair);
        }
        return null;
    }

    private static List<ItemRewardConversionEvents.ItemReplacementRule> GetCurrentItemReplacementRules() =>
        [
            .. ItemPlaceholderPairsByFeature.Keys.Select(feature =>
                CreateItemReplacementRule(IsFeatureActive(feature) ? ReplacementItemKind.FeatureItem : ReplacementItemKind.GameItem)
            ),
        ];

    private static void ReplaceItemsInRewards(
        IHasRewardsWithFeatureItems objectWithRewards,
        ItemRewardConversionEvents.ItemReplacementRule replacementRule
    )
    {
        try
        {
            objectWithRewards.ReplaceUnavailableItemRewards(replacementRule);
        }
        catch (Exception failure)
        {
            LogManager.LogFailedAction($"{objectWithRewards.GetType().Name} could not convert its rewards", failure);
        }
    }

    private sealed class ReplacerState
    {
        public readonly OrderedDictionary<FeatureType, List<ItemRewardConversionConfig>> ItemPlaceholderPairsByFeature = [];
        public readonly List<IHasRewardsWithFeatureItems> ObjectsWithRewards = [];
    }
}

/// <summary>An object with rewards that may contain the items of a feature.</summary>
public interface IHasRewardsWithFeatureItems
{
    void ReplaceUnavailableItemRewards(ItemRewardConversionEvents.ItemReplacementRule replacementRule);
}

/// <summary>Which of the two items is shown and granted: the feature's item or its placeholder.</summary>
public enum ReplacementItemKind
{
    FeatureItem = 1,
    GameItem = 2,
}

/// <summary>An item of a feature, and the placeholder that replaces it while the feature is not active.</summary>
public class ItemRewardConversionConfig
{
    public string FeatureItemSetIDLevel = "";

    [RequiredContent("players lose the item while its feature is off")]
    public string GameItemSetIDLevel = "";

    public bool ContainsItem(string itemKey) => itemKey == FeatureItemSetIDLevel || itemKey == GameItemSetIDLevel;
}
