namespace RibbonRoom;

/// <summary>Creates entries of the task strip. Their type determines where they stand in the row.</summary>
public sealed class TaskStripEntryFactory(Node rowNode)
{
    private readonly Dictionary<TaskStripEntryType, int> _sortOrderByType = Assets.ReadJson<Dictionary<TaskStripEntryType, int>>(
        "tasks/strip-order.json"
    );

    public T Create<T>(string viewName, TaskStripEntryType type, Node? parent = null)
        where T : TaskStripEntry
    {
        var entry = ViewFactory.Create<T>(viewName, parent ?? rowNode);
        entry.EntryType = type;
        entry.SortOrderOfType = GetSortOrderOfType(type);
        return entry;
    }

    public int GetSortOrderOfType(TaskStripEntryType type) => _sortOrderByType.GetValueOrDefault(type);
}
