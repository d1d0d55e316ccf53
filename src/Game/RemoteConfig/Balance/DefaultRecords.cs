namespace RibbonRoom;

/// <summary>The records built into the game, in content/defaults.</summary>
public static class DefaultRecords
{
    public static string PathOf(string name) => $"defaults/{name}.json";

    public static T? Load<T>(string name) => JsonUtils.LoadFromFile<T>(PathOf(name));
}
