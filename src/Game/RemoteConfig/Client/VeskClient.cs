namespace VevazAzovaz.RemoteConfig;

/// <summary>The game's door to the remote configuration.</summary>
public static partial class VeskClient
{
    /// <summary>Remote values are live: the start-up has activated the fetched features and applied the rollout.</summary>
    public static bool FeaturesActivated { get; set; }

    public static bool BalanceRolloutChecked { get; set; }

    public static T? GetFeatureValue<T>(string key, bool calculateFeatureValues = false) where T : class =>
        Features.LocalDefaults.FirstOrDefault(feature => feature.Key == key).Value as T;

    public static T GetFeatureValueStruct<T>(string key, bool calculateFeatureValues = false) where T : struct =>
        GetFeatureValue<object>(key) is T value ? value : default;

    public static bool IsTester() => false;

    public static int GetPlayDayCount() => 1;
}
