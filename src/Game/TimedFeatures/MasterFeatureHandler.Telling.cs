namespace RibbonRoom;

// What the game tells its features.
public partial class MasterFeatureHandler
{
    /// <summary>Tells each feature that listens. One that fails keeps it from none of the others.</summary>
    /// <param name="what">Names the call in the log.</param>
    public void Tell<T>(string what, Action<T> tell)
    {
        foreach (var feature in GetHandlers<T>())
            Guarded(feature!.GetType().Name, what, () => tell(feature));
    }

    /// <summary>Tells of a successful tap on a spawner of the main board.</summary>
    public void TellOfTap(EnergyConsumeResult tap)
    {
        var setID = ItemChainManager.GetDefaultSetIDFromArchivedID(tap.Spawner.SetID);
        Tell<ISpawnerEnergyConsumeBaseHandler>(nameof(ISpawnerEnergyConsumeBaseHandler.OnEnergyConsumed), feature =>
        {
            if (feature.Counts(setID))
                feature.OnEnergyConsumed(tap);
        });
    }
}
