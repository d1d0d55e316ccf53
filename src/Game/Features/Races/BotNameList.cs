namespace RibbonRoom;

/// <summary>Names for simulated opponents.</summary>
public sealed class BotNameList
{
    private List<string>? _names;

    /// <summary>Returns the shared list of unused names, not a copy. Callers must remove each name that they use.</summary>
    public List<string>? GetNames() => _names ??= JsonUtils.DeserializeContentFile<List<string>>("startup/random_name_list");
}
