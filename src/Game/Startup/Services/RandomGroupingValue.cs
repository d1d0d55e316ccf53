namespace RibbonRoom;

/// <summary>
/// A random value from 0 to 1 that is set at the first start. Remote experiments use it to split the players into groups.
/// </summary>
public static class RandomGroupingValue
{
    public const string RandomGroupingValueKey = "OnlineLogicAbGroupValueKey";

    public static float SavedRandomGroupingValue => Store.GetFloat(RandomGroupingValueKey);

    public static void Initialize()
    {
        if (!Store.HasKey(RandomGroupingValueKey))
            StoreWriter.SaveFloat(RandomGroupingValueKey, Rng.NextFloat);
        LogManager.Log($"Online Logic AB Group Value: {SavedRandomGroupingValue}");
    }
}
