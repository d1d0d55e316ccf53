namespace RibbonRoom;

/// <summary>The records built into the game, in content/defaults.</summary>
public static class BuiltInConfigFiles
{
    public static string GetPath(string name) => $"defaults/{name}.json";

    public static T? Load<T>(string name) => JsonUtils.LoadFromFile<T>(GetPath(name));
}
