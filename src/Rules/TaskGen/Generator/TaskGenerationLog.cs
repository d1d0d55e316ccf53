/*
 * Puts one shared tag before each message of task generation and passes it to LogManager at the
 * matching severity, for easy filtering.
 */
namespace RibbonRoom;

/// <summary>Marks the log lines of task generation.</summary>
internal static class TaskGenerationLog
{
    private const string Tag = "[TaskContentGenerator]";

    public static void Write(string message) => LogManager.Log($"{Tag} {message}");

    public static void WriteWarning(string message) => LogManager.LogWarning($"{Tag} {message}");

    public static void WriteError(string message) => LogManager.LogError($"{Tag} {message}");
}
