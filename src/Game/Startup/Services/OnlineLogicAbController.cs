namespace RibbonRoom;

/// <summary>
/// A random value from 0 to 1 that is set at the first start. Remote experiments use it to split the players into groups.
/// </summary>
public static class OnlineLogicAbController
{
    public const string OnlineLogicAbGroupValueKey = "OnlineLogicAbGroupValueKey";

    public static float OnlineLogicAbGroupValue => Store.GetFloat(OnlineLogicAbGroupValueKey);

    public static void Initialize()
    {
        if (!Store.HasKey(OnlineLogicAbGroupValueKey))
            DataSaveWrapper.SaveFloat(OnlineLogicAbGroupValueKey, Rng.NextFloat);
        LogManager.Log($"Online Logic AB Group Value: {OnlineLogicAbGroupValue}");
    }
}
