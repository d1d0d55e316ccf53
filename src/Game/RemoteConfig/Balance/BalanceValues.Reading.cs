using Newtonsoft.Json.Linq;

namespace RibbonRoom;

// A delivered part replaces the built-in one whole; one that is missing, marked default or malformed leaves it.
public partial class BalanceValues
{
    private static T Part<T>(RemoteFeature<T> feature, T? builtIn, Predicate<T>? isPlayable = null)
        where T : RemoteRecord<T>, new() =>
        builtIn is null ? feature.ReadBuiltIn()
        : ConfigClient.GetFeatureValue<T>(feature.Key) is { IsDefault: false } delivered ? Checked(feature, delivered, builtIn, isPlayable)
        : builtIn;

    private static T Table<T>(RemoteFeature<BalanceConfig.CompressedConfig> feature, T builtIn, Predicate<T>? isPlayable = null)
        where T : class
    {
        try
        {
            return Unpack(feature.Value) is { } table
                ? Checked(feature, ConfigJson.Convert<T>(table) ?? builtIn, builtIn, isPlayable)
                : builtIn;
        }
        catch (Exception failure) when (failure is InvalidDataException || ConfigJson.IsMalformed(failure))
        {
            return Refused(feature, failure.Message, builtIn);
        }
    }

    /// <summary>None where the built-in table applies.</summary>
    /// <exception cref="Exception">It is no packed table.</exception>
    internal static JToken? Unpack(BalanceConfig.CompressedConfig table) =>
        table.CompressedString is { Length: > 0 } packed ? ConfigJson.Parse(JsonUtils.Decompress(packed)) : null;

    // Most parts may be empty, but there is no game without cells, levels or tasks, and the makeovers would end with a friend who has none.
    // Nor may one entry keep players waiting for ever for what can't come.
    private static T Checked<T>(RemoteFeature feature, T delivered, T builtIn, Predicate<T>? isPlayable) =>
        delivered is IRemoteRecord { IsPlayable: false } || isPlayable?.Invoke(delivered) == false
            ? Refused(feature, "its table is incomplete", builtIn)
            : delivered;

    private static T Refused<T>(RemoteFeature feature, string reason, T builtIn)
    {
        LogManager.LogWarningToAll($"The feature {feature.Key} is malformed: {reason}");
        return builtIn;
    }

    private static BalanceBoardTaskConfigModel ReadBuiltInTasks()
    {
        var tasks = DefaultRecords.Load<BalanceBoardTaskConfigModel>("default_boardtask_config") ?? new();
        tasks.BoardTaskData = TaskPlan.Expand(RemoteFeatures.Levels.ReadBuiltIn().LevelData);
        return tasks;
    }
}
