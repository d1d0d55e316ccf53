namespace RibbonRoom;

/// <summary>
/// Things of a feature whose configuration is not there just now, because a file was damaged or the service is silent. They lie still and
/// stay what they are until it is.
/// </summary>
public static class UnavailableFeatureItems
{
    private static Dictionary<int, (GameFeature Owner, BoardItemSetData Set)>? _sets;

    public static BoardItemSetData? Find(int setID)
    {
        _sets ??= (from feature in FeatureList.All from set in feature.ReadItemSets() select (feature, set)).ToDictionary(each =>
            each.set.SetID
        );
        return _sets.TryGetValue(setID, out var found) && found.Owner.IsAwaited ? found.Set : null;
    }

    public static void Forget() => _sets = null;
}
