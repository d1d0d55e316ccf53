namespace RibbonRoom;

// What the game tells its features.
public partial class MasterFeatureHandler
{
    /// <summary>Tells each feature that listens. One that fails keeps it from none of the others.</summary>
    /// <param name="callName">Names the call in the log.</param>
    public void NotifyFeatures<T>(string callName, Action<T> notify)
    {
        foreach (var feature in GetHandlers<T>())
            RunAndLogFailure(feature!.GetType().Name, callName, () => notify(feature));
    }

    /// <summary>Tells of a successful tap on a spawner of the main board.</summary>
    public void NotifyOfSpawnerTap(SpawnerTap tap)
    {
        var setID = ItemChainManager.GetDefaultSetIDFromArchivedID(tap.SpawnerInfo.SetID);
        NotifyFeatures<ISpawnerTapHandler>(nameof(ISpawnerTapHandler.OnSpawnerTapped), feature =>
        {
            if (feature.CountsSpawner(setID))
                feature.OnSpawnerTapped(tap);
        });
    }
}
