using Newtonsoft.Json.Linq;

namespace RibbonRoom;

// Reads the individual balance configs. A delivered config replaces the whole built-in one, unless it is malformed, incomplete or marked as
// default.
public partial class BalanceValues
{
    private static T ReadConfig<T>(RemoteFeature<T> feature, T? builtIn, Predicate<T>? isComplete = null)
        where T : RemoteConfig<T>, new()
    {
        if (builtIn is null)
            return feature.ReadBuiltInValue();
        var delivered = feature.FindActiveValue();
        return delivered is { IsDefault: false } ? GetRemoteOrBuiltInConfig(feature, delivered, builtIn, isComplete) : builtIn;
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
            var delivered = ConfigJsonConverter.Convert<T>(table) ?? builtIn;
            return GetRemoteOrBuiltInConfig(feature, delivered, builtIn, isComplete);
        }
        catch (Exception failure) when (failure is InvalidDataException || ConfigJsonConverter.IsMalformedJsonError(failure))
        {
            return WarnAndGetBuiltInConfig(feature, failure.Message, builtIn);
        }
    }

    /// <summary>Returns the delivered table, or null if the built-in table should be used.</summary>
    /// <exception cref="Exception">The text is not a compressed table.</exception>
    internal static JToken? Decompress(BalanceConfig.CompressedConfig compressedConfig) =>
        compressedConfig.CompressedString is { Length: > 0 } packed ? ConfigJsonConverter.Parse(JsonUtils.Decompress(packed)) : null;

    // Returns the delivered config, or the built-in one if the delivered config is incomplete. A config is incomplete if players could not
    // continue the game with it, for example because it has no levels.
    private static T GetRemoteOrBuiltInConfig<T>(RemoteFeature feature, T remoteConfig, T builtIn, Predicate<T>? isComplete)
    {
        var isIncomplete = remoteConfig is IRemoteConfig { HasAllRequiredValues: false } || isComplete?.Invoke(remoteConfig) == false;
        return isIncomplete ? WarnAndGetBuiltInConfig(feature, "its table is incomplete", builtIn) : remoteConfig;
    }

    private static T WarnAndGetBuiltInConfig<T>(RemoteFeature feature, string reason, T builtIn)
    {
        LogManager.LogWarningAlways($"The feature {feature.Key} is malformed: {reason}");
        return builtIn;
    }

    private static BoardTasksConfig ReadBuiltInTasks()
    {
        var tasks = BuiltInConfigFiles.Load<BoardTasksConfig>("default_boardtask_config") ?? new();
        tasks.BoardTaskData = DesignedTaskListBuilder.LoadTaskData(RemoteFeatures.LevelRewards.ReadBuiltInValue().LevelData);
        return tasks;
    }
}
