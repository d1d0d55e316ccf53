namespace RibbonRoom;

/// <summary>Names for simulated opponents.</summary>
public sealed class BotNameList
{
    private List<string>? _names;

    /// <summary>Returns the shared list. Callers must remove the names that they use.</summary>
    public List<string>? GetNames() => _names ??= JsonUtils.DeserializeContentFile<List<string>>("startup/random_name_list");
}
