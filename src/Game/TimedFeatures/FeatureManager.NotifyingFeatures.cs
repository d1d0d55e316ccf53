namespace RibbonRoom;

// Notifies features of events in the game.
public partial class FeatureManager
{
    /// <summary>If one feature fails, the others are still called.</summary>
    /// <param name="callName">The name of the call in the log.</param>
    public void NotifyFeatures<T>(string callName, Action<T> notify)
    {
        foreach (var feature in GetHandlers<T>())
            RunAndLogFailure(feature!.GetType().Name, callName, () => notify(feature));
    }

    /// <summary>Notifies features of a tap on a spawner of the main board that has given an item.</summary>
    public void NotifyOfSpawnerTap(SpawnerTap tap)
    {
        var setID = ItemChainManager.GetSetIdInFirstChainVersion(tap.SpawnerInfo.SetID);
        NotifyFeatures<ISpawnerTapHandler>(nameof(ISpawnerTapHandler.OnSpawnerTapped), feature =>
        {
            if (feature.AreTapsOnSpawnerCounted(setID))
                feature.OnSpawnerTapped(tap);
        });
    }
}
