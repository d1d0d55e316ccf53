namespace RibbonRoom;

/// <summary>
/// Things of a feature whose configuration is not there just now, because a file was damaged or the service is silent. They lie still and
/// stay what they are until it is.
/// </summary>
public static class UnavailableFeatureItems
{
    private static Dictionary<int, (GameFeature Owner, BoardItemSetData Set)>? _itemSetsById;

    public static BoardItemSetData? FindItemSet(int setID)
    {
        _itemSetsById ??= (from feature in FeatureList.AllFeatures from set in feature.ReadItemSets() select (feature, set)).ToDictionary(
            each => each.set.SetID
        );
        return _itemSetsById.TryGetValue(setID, out var found) && found.Owner.IsWaitingForConfig ? found.Set : null;
    }

    public static void ClearCache() => _itemSetsById = null;
}
