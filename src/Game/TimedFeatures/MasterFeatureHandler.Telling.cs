namespace VevazAzovaz.TimedFeatures;

// What the game tells its features.
public partial class MasterFeatureHandler
{
    /// <summary>Tells of a successful tap on a spawner of the main board.</summary>
    public void TellOfTap(EnergyConsumeResult tap)
    {
        var setID = ItemChainManager.GetDefaultSetIDFromArchivedID(tap.Spawner.SetID);
        foreach (var feature in GetHandlers<ISpawnerEnergyConsumeBaseHandler>())
            if (feature.SpawnerList.Contains(setID))
                feature.OnEnergyConsumed(tap);
    }
}
