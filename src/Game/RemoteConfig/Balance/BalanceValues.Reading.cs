using Newtonsoft.Json.Linq;

namespace RibbonRoom;

// A delivered part replaces the built-in one whole; one that is missing, marked default or malformed leaves it.
public partial class BalanceValues
{
    private static T ReadConfig<T>(RemoteFeature<T> feature, T? builtIn, Predicate<T>? isComplete = null)
        where T : RemoteConfig<T>, new()
    {
        if (builtIn is null)
            return feature.ReadBuiltIn();
        var delivered = ConfigClient.GetFeatureValue<T>(feature.Key);
        return delivered is { IsDefault: false } ? GetDeliveredOrBuiltIn(feature, delivered, builtIn, isComplete) : builtIn;
    }

    private static T ReadCompressedConfig<T>(
        RemoteFeature<BalanceConfig.CompressedConfig> feature,
        T builtIn,
        Predicate<T>? isComplete = null
    )
        where T : class
    {
        try
        {
            var table = Decompress(feature.Value);
            if (table is null)
                return builtIn;
            var delivered = ConfigJson.Convert<T>(table) ?? builtIn;
            return GetDeliveredOrBuiltIn(feature, delivered, builtIn, isComplete);
        }
        catch (Exception failure) when (failure is InvalidDataException || ConfigJson.IsMalformedJsonError(failure))
        {
            return WarnAndGetBuiltIn(feature, failure.Message, builtIn);
        }
    }

    /// <summary>None where the built-in table applies.</summary>
    /// <exception cref="Exception">It is no packed table.</exception>
    internal static JToken? Decompress(BalanceConfig.CompressedConfig table) =>
        table.CompressedString is { Length: > 0 } packed ? ConfigJson.Parse(JsonUtils.Decompress(packed)) : null;

    // Most parts may be empty, but there is no game without cells, levels or tasks, and the makeovers would end with a friend who has none.
    // Nor may one entry keep players waiting for ever for what can't come.
    private static T GetDeliveredOrBuiltIn<T>(RemoteFeature feature, T delivered, T builtIn, Predicate<T>? isComplete)
    {
        var isIncomplete = delivered is IRemoteConfig { IsComplete: false } || isComplete?.Invoke(delivered) == false;
        return isIncomplete ? WarnAndGetBuiltIn(feature, "its table is incomplete", builtIn) : delivered;
    }

    private static T WarnAndGetBuiltIn<T>(RemoteFeature feature, string reason, T builtIn)
    {
        LogManager.LogWarningAlways($"The feature {feature.Key} is malformed: {reason}");
        return builtIn;
    }

    private static BalanceBoardTaskConfigModel ReadBuiltInTasks()
    {
        var tasks = BuiltInConfigFiles.Load<BalanceBoardTaskConfigModel>("default_boardtask_config") ?? new();
        tasks.BoardTaskData = TaskPlan.LoadTaskData(RemoteFeatures.Levels.ReadBuiltIn().LevelData);
        return tasks;
    }
}
