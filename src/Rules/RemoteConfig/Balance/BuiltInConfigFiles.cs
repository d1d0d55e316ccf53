/*
 * Maps a config name to its JSON file under defaults and deserializes that file on request.
 */
namespace RibbonRoom;

/// <summary>The built-in configs in <c>content/defaults</c>.</summary>
public static class BuiltInConfigFiles
{
    public static string GetPath(string configName) => $"defaults/{configName}.json";

    public static T? Load<T>(string configName) => JsonUtils.DeserializeContentFile<T>(GetPath(configName));
}
