namespace RibbonRoom;

/// <summary>While a feature does not run, its items are replaced by stand-ins in every reward of the game, and back when it does.</summary>
public static class ItemRewardConvertHandler
{
    /// <summary>
    /// Ordered by registration, which decides the winner when an item occurs in the pairs of more
    /// than one feature.
    /// </summary>
    private static readonly OrderedDictionary<FeatureType, List<ItemRewardConvertConfig>> _pairsByFeature = [];
    private static readonly List<IItemRewardConvertHandler> _convertHandlers = [];

    public static void Initialize()
    {
        _pairsByFeature.Clear();
        _convertHandlers.Clear();
    }

    /// <summary>
    /// The first list for a feature stays; a later one for the same feature is ignored, as is null.
    /// Handlers are not told here, so pairs added after a handler reach it only with the next
    /// status.
    /// </summary>
    public static void AddItemRewardConvertLogic(FeatureType featureType, List<ItemRewardConvertConfig>? configs)
    {
        if (configs != null)
            _pairsByFeature.TryAdd(featureType, configs);
    }

    /// <summary>Registers a holder of rewards and brings it up to date at once.</summary>
    public static void TryAddConvertHandler(IItemRewardConvertHandler handler)
    {
        // A handler that registers again is not added twice, but it still receives the current
        // statuses below.
        if (!_convertHandlers.Contains(handler))
            _convertHandlers.Add(handler);
        foreach (var status in CurrentStatuses())
            Tell(handler, status);
        UpdateRewardImages();
        EventBusRaiser.SaveBoard();
    }

    /// <summary>
    /// Only CardCollection can be inactive. It counts as such while the game has no features or no
    /// handler for it, since null is not true.
    /// </summary>
    public static bool IsFeatureActive(FeatureType featureType) =>
        featureType != FeatureType.CardCollection || CurrentGame.Features?.GetHandler<ICardCollectionHandler>()?.IsActive == true;

    /// <summary>
    /// Builds a new list on each call, though the pair objects in it are the registered ones.
    /// </summary>
    public static ItemRewardConvertEvent.FeatureStatusUpdated GetFeatureStatusUpdateEvent(ItemRewardConvertType type) =>
        new(type, [.. _pairsByFeature.Values.SelectMany(pairs => pairs)]);

    public static List<ItemRewardConvertConfig>? GetItemRewardBackupConfig(FeatureType featureType) =>
        _pairsByFeature.GetValueOrDefault(featureType);

    public static void RaiseConvertHandlers() => CurrentStatuses().ForEach(RaiseConvertHandlers);

    public static void RaiseConvertHandlers(ItemRewardConvertEvent.FeatureStatusUpdated status)
    {
        // Loops over a copy, because a handler that registers another one while converting would
        // otherwise change the list during the loop and make it throw.
        foreach (var handler in _convertHandlers.ToList())
            Tell(handler, status);
    }

    public static void UpdateRewardImages() => CurrentStatuses().ForEach(UpdateRewardImages);

    public static void UpdateRewardImages(ItemRewardConvertEvent.FeatureStatusUpdated status) =>
        EventBus<ItemRewardConvertEvent.UpdateRewardImages>.Raise(new());

    /// <summary>
    /// The handlers have already converted their rewards when this returns, as each task runs up to
    /// its first wait at once. Images and the save follow two frames later.
    /// </summary>
    public static void ChangeFeatureStatus() => CurrentStatuses().ForEach(status => UpdateRewardsWithUi(status).Forget());

    /// <summary>
    /// Takes the side from the caller and does not ask IsFeatureActive. A feature without
    /// registered pairs is skipped.
    /// </summary>
    public static void ChangeFeatureStatus(FeatureType featureType, ItemRewardConvertType type)
    {
        if (_pairsByFeature.ContainsKey(featureType))
            UpdateRewardsWithUi(GetFeatureStatusUpdateEvent(type)).Forget();
    }

    /// <summary>
    /// Data comes first, so that the images are redrawn from converted rewards and the save
    /// contains them.
    /// </summary>
    public static async Task UpdateRewardsWithUi(ItemRewardConvertEvent.FeatureStatusUpdated status)
    {
        RaiseConvertHandlers(status);
        await Async.NextFrame();
        await Async.NextFrame();
        UpdateRewardImages(status);
        EventBusRaiser.SaveBoard();
    }

    /// <summary>The item's partner on the side that <paramref name="convertType"/> names.</summary>
    public static bool TryGetBackupItem(
        ItemRewardConvertType convertType,
        List<ItemRewardConvertConfig>? backupConfigs,
        int setID,
        int level,
        out ItemInfo conversionSetIDLevel
    )
    {
        // An undefined type matches nothing, and neither does a missing list.
        foreach (var pair in Enum.IsDefined(convertType) ? backupConfigs ?? [] : [])
        {
            var (from, to) =
                convertType == ItemRewardConvertType.FeatureItem
                    ? (pair.GameItemSetIDLevel, pair.FeatureItemSetIDLevel)
                    : (pair.FeatureItemSetIDLevel, pair.GameItemSetIDLevel);
            if (StringUtils.ParseSetIDAndLevelItemInfo(from) != new ItemInfo(setID, level))
                continue;
            conversionSetIDLevel = StringUtils.ParseSetIDAndLevelItemInfo(to);
            return true;
        }
        conversionSetIDLevel = ItemInfo.Empty;
        return false;
    }

    public static bool TryGetGameItem(FeatureType featureType, int setID, int level, out ItemInfo gameItem) =>
        TryGetBackupItem(ItemRewardConvertType.GameItem, GetItemRewardBackupConfig(featureType), setID, level, out gameItem);

    /// <summary>The item's partner after a feature began or ended; the item itself if it has none.</summary>
    public static (int SetID, int Level) Converted(this ItemRewardConvertEvent.FeatureStatusUpdated status, int setID, int level) =>
        TryGetBackupItem(status.ItemRewardConvertType, status.ConvertConfigs, setID, level, out var other)
            ? (other.SetID, other.Level)
            : (setID, level);

    /// <summary>Of the pair that this item belongs to, the one that fits the feature's state.</summary>
    public static bool TryGetConversionItem(ItemInfo itemInfo, out ItemInfo converted)
    {
        // Either side of the pair matches, so true does not mean that the item changes: for F and
        // G, both give F while the feature is active and G while it is not. Without a pair the
        // result is false and converted should not be used.
        var (feature, pair) = FindPair(candidate => candidate.Holds(itemInfo.ToString()));
        converted = StringUtils.ParseSetIDAndLevelItemInfo(
            IsFeatureActive(feature) ? pair?.FeatureItemSetIDLevel : pair?.GameItemSetIDLevel
        );
        return pair != null;
    }

    /// <returns>Whether the item is a feature's at all.</returns>
    public static bool IsFeatureItemActive(ItemInfo itemInfo, out (FeatureType Feature, bool IsActive) status)
    {
        var (feature, pair) = FindPair(candidate => candidate.FeatureItemSetIDLevel == itemInfo.ToString());
        status = (feature, pair != null && IsFeatureActive(feature));
        return pair != null;
    }

    private static (FeatureType Feature, ItemRewardConvertConfig? Pair) FindPair(Predicate<ItemRewardConvertConfig> fits)
    {
        foreach (var (feature, pairs) in _pairsByFeature)
            if (pairs.Find(fits) is { } pair)
                return (feature, pair);
        // The feature is a mere filler here, so callers have to test the pair for null.
        return (FeatureType.CardCollection, null);
    }

    /// <summary>
    /// One status per registered feature, as a finished list. Without registered pairs it is empty,
    /// and the methods that loop over it do nothing.
    /// </summary>
    private static List<ItemRewardConvertEvent.FeatureStatusUpdated> CurrentStatuses() =>
        [
            .. _pairsByFeature.Keys.Select(feature =>
                GetFeatureStatusUpdateEvent(IsFeatureActive(feature) ? ItemRewardConvertType.FeatureItem : ItemRewardConvertType.GameItem)
            ),
        ];

    private static void Tell(IItemRewardConvertHandler handler, ItemRewardConvertEvent.FeatureStatusUpdated status)
    {
        // A handler that throws is logged and stays registered, and the remaining handlers still
        // get the status.
        try
        {
            handler.ItemRewardConvertUpdated(status);
        }
        catch (Exception failure)
        {
            LogManager.LogFailure($"{handler.GetType().Name} could not convert its rewards", failure);
        }
    }
}
