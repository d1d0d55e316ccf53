namespace RibbonRoom;

/// <summary>
/// A random value from 0 to 1 that is set at the first start. Remote experiments use it to split the players into groups.
/// </summary>
public static class ExperimentGroup
{
    public const string GroupValueKey = "OnlineLogicAbGroupValueKey";

    public static float RandomGroupValue => Store.GetFloat(GroupValueKey);

    public static void Initialize()
    {
        if (!Store.HasKey(GroupValueKey))
            StoreWriter.SaveFloat(GroupValueKey, Rng.NextFloat);
        LogManager.Log($"Online Logic AB Group Value: {RandomGroupValue}");
    }
}
