namespace RibbonRoom;

/// <summary>Names for simulated opponents.</summary>
public sealed class BotNameList
{
    private List<string>? _names;

    /// <summary>Returns the list itself and not a copy. Callers must remove the names that they use from this list.</summary>
    public List<string>? GetNames() => _names ??= JsonUtils.DeserializeContentFile<List<string>>("startup/random_name_list");
}
