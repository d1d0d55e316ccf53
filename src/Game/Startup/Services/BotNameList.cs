namespace RibbonRoom;

/// <summary>Names for simulated opponents.</summary>
public sealed class BotNameList
{
    private List<string>? _names;

    /// <summary>The list is shared: whoever takes a name removes it.</summary>
    public List<string>? GetNames() => _names ??= JsonUtils.LoadFromFile<List<string>>("startup/random_name_list");
}
