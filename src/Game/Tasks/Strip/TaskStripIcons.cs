namespace RibbonRoom;

/// <summary>The icons beside the task cards: those of features, special tasks, archive tasks and the board week.</summary>
public sealed class TaskStripIcons(TaskStripEntryFactory factory, TaskStripRow row, TaskStripSorting sorting)
{
    /// <summary>Null on the main board.</summary>
    public BoardWeekTaskStripIcon? BoardWeekIcon => row.Entries.OfType<BoardWeekTaskStripIcon>().FirstOrDefault();

    public TaskStripEntry? FindFeatureIcon(int featureID) => row.Entries.FirstOrDefault(entry => entry.Feature?.ID == featureID);

    public ArchiveTaskIcon? FindArchiveTaskIcon(ItemChainVersionId versionId) =>
        row.Entries.OfType<ArchiveTaskIcon>().LastOrDefault(icon => icon.IsForChainVersion(versionId));

    public void AddFeatureIcon(TaskStripEntry icon)
    {
        // Icons without a type of their own are sorted like those of recurring events.
        if (icon.EntryType == TaskStripEntryType.DefaultTask)
            icon.EntryType = TaskStripEntryType.RecurringEvent;
        icon.SetSortOrder(factory.GetSortOrderOfType(icon.EntryType), icon.OrderAmongFeatureIcons);
        row.Add(icon);
    }

    public void AddBoardWeekIcon(BoardWeekEntity boardWeekEntity, BoardData boardData)
    {
        var icon = factory.Create<BoardWeekTaskStripIcon>("BoardEventIcon", TaskStripEntryType.BoardEventIcon);
        icon.Initialize(boardWeekEntity, boardData);
        row.Add(icon);
    }

    public void AddSpecialTaskIcon(SpecialTaskData specialTask)
    {
        var icon = factory.Create<SpecialTaskIcon>("StoryIcon", TaskStripEntryType.SpecialTaskIcon);
        icon.Initialize(specialTask);
        row.Add(icon);
        sorting.Sort(icon);
    }

    public void DestroySpecialTaskIcons() => row.Entries.OfType<SpecialTaskIcon>().ToList().ForEach(row.Destroy);

    /// <summary>
    /// Adds the icon of an archive task, in which the player trades in outdated items. It stays hidden until it has flown to the strip.
    /// </summary>
    public ArchiveTaskIcon AddHiddenArchiveTaskIcon(ItemChainVersion chainVersion, BoardController board)
    {
        var icon = AddArchiveTaskIcon(chainVersion, board);
        icon.SetVisible(false);
        sorting.Sort(icon);
        return icon;
    }

    public void AddMissingArchiveTaskIcons(PlayerSave playerSave, BoardController board)
    {
        playerSave.Inventory.ArchiveTaskItems ??= [];
        CurrentGame.ItemChains.ArchivedItemExchange.MarkCompletedTasksAsRemovable();
        foreach (var archiveTask in playerSave.Inventory.ArchiveTaskItems.Where(task => task.IsActive()))
        {
            var link = CurrentGame.ItemChains.GetChainVersion(new ItemChainVersionId(archiveTask.LinkId));
            if (link != null && FindArchiveTaskIcon(link.VersionId) == null)
                AddArchiveTaskIcon(link, board);
        }
    }

    private ArchiveTaskIcon AddArchiveTaskIcon(ItemChainVersion chainVersion, BoardController board)
    {
        var icon = factory.Create<ArchiveTaskIcon>("ArchiveTaskIcon", TaskStripEntryType.ArchiveTask);
        icon.Initialize(chainVersion, board);
        row.Add(icon);
        return icon;
    }
}
