namespace RibbonRoom;

/// <summary>Names for simulated opponents.</summary>
public sealed class BotNameList
{
    private List<string>? _names;

    /// <summary>Callers must remove each name that they use from this list, which is not a copy.</summary>
    public List<string>? GetNames() => _names ??= JsonUtils.DeserializeContentFile<List<string>>("startup/random_name_list");
}
