namespace RibbonRoom;

/// <summary>
/// Items of features whose config is missing, because a file is damaged or the server does not respond. Until the config is available,
/// these items stay in the save unchanged, but cannot be used.
/// </summary>
public static class ItemsOfFeaturesWithoutConfig
{
    private static readonly PerGame<Dictionary<int, (GameFeature Owner, BoardItemSetData Set)>?> ItemSetsById = new(static () => null);

    public static BoardItemSetData? FindItemSet(int itemSetId)
    {
        ItemSetsById.Value ??= ReadItemSetsOfAllFeatures();
        var isFeatureItem = ItemSetsById.Value.TryGetValue(itemSetId, out var found);
        return isFeatureItem && found.Owner.IsWaitingForConfig ? found.Set : null;
    }

    private static Dictionary<int, (GameFeature Owner, BoardItemSetData Set)> ReadItemSetsOfAllFeatures()
    {
        var result = new Dictionary<int, (GameFeature, BoardItemSetData)>();
        foreach (var feature in FeatureList.AllFeatures)
        foreach (var itemSet in feature.ReadBuiltInItemSets())
            result.Add(itemSet.SetID, (feature, itemSet));
        return result;
    }
}
