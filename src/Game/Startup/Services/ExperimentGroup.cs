namespace RibbonRoom;

/// <summary>
/// A random value from 0 to 1 that is set at the first start. Remote experiments use it to split the players into groups.
/// </summary>
public static class ExperimentGroup
{
    public const string RandomValueKey = "OnlineLogicAbGroupValueKey";

    public static float SavedRandomValue => Store.GetFloat(RandomValueKey);

    public static void Initialize()
    {
        if (!Store.HasKey(RandomValueKey))
            StoreWriter.SaveFloat(RandomValueKey, Rng.NextFloat);
        LogManager.Log($"Online Logic AB Group Value: {SavedRandomValue}");
    }
}
