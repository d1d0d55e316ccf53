namespace RibbonRoom;

/// <summary>A random value from 0 to 1, fixed at the first start, by which remote experiments can split the players.</summary>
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
