namespace RibbonRoom;

/// <summary>
/// A random value from 0 to 1 that is set at the first start. Remote experiments use it to split the players into groups.
/// </summary>
public static class RandomValueForExperiments
{
    public const string StoreKey = "OnlineLogicAbGroupValueKey";

    public static float SavedValue => KeyValueStore.GetFloat(StoreKey);

    public static void Initialize()
    {
        if (!KeyValueStore.HasKey(StoreKey))
            KeyValueStoreWriter.SaveFloat(StoreKey, Rng.NextFloat);
        LogManager.Log($"Online Logic AB Group Value: {SavedValue}");
    }
}
