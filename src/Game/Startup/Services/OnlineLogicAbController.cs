namespace VevazAzovaz.Startup;

/// <summary>A random value from 0 to 1, fixed at the first start, by which remote experiments can split the players.</summary>
public static class OnlineLogicAbController
{
    public const string OnlineLogicAbGroupValueKey = "OnlineLogicAbGroupValueKey";

    public static float OnlineLogicAbGroupValue => JsonUtils.GetFloat(OnlineLogicAbGroupValueKey);

    public static void Initialize()
    {
        if (!DataSaveWrapper.HasKey(OnlineLogicAbGroupValueKey))
            JsonUtils.SaveFloat(OnlineLogicAbGroupValueKey, Rng.Value, true);
        LogManager.Log($"Online Logic AB Group Value: {OnlineLogicAbGroupValue}");
    }
}
