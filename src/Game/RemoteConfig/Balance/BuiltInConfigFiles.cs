/*
 * Builds a config's content path from its name and deserializes the JSON file found there.
 */
namespace RibbonRoom;

/// <summary>The built-in configs in <c>content/defaults</c>.</summary>
public static class BuiltInConfigFiles
{
    public static string GetPath(string name) => $"defaults/{name}.json";

    public static T? Load<T>(string name) => JsonUtils.DeserializeContentFile<T>(GetPath(name));
}
