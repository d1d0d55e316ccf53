namespace RibbonRoom;

/// <summary>Names for simulated opponents.</summary>
public sealed class PlayerNameListManager
{
    private List<string>? _nameList;

    /// <summary>The list is shared: whoever takes a name removes it.</summary>
    public List<string>? GetNameList() => _nameList ??= JsonUtils.LoadFromFile<List<string>>("startup/random_name_list");
}
