/*
 * Creates the strip's cards and icons, and takes them away again. FillStripForBoard stores the
 * player's save and the board data, which later steps read, and then adds the rewards area, the
 * icons and at last the customers. CreateEntry gives each new entry its type and that type's sort
 * order, but the entry belongs to the row only after Row.Add. Ordinary cards circulate between the
 * pool and the strip, while other entries are destroyed when they go. The event handlers pass
 * level-ups and completed special tasks on to SpecialTaskIconCreator, which exists only once a
 * main board has been filled.
 */
namespace RibbonRoom;

public partial class TaskStripController
    : IEventReceiver<BoardEvents.TaskStripEntryDestroyed>,
        IEventReceiver<BoardEvents.RemoveArchiveTaskIcon>,
        IEventReceiver<BoardEvents.ExpiredTasksAndOffersRestored>,
        IEventReceiver<PlayerDataEvents.PlayerOrEventLevelIncreased>,
        IEventReceiver<CustomerTaskEvents.PlayerOrEventLevelUpFinished>,
        IEventReceiver<AnalyticsEvents.SpecialTaskCompleted>
{
    /// <summary>
    /// FillStripForBoard waits this long twice, before the rewards area and again before the
    /// customers, so 0.04 or 0.2 seconds in all.
    /// </summary>
    private const float SecondsBeforeFillingTaskStripOnEventBoard = 0.02f,
        SecondsBeforeFillingTaskStripOnMainBoard = 0.1f;

    /// <summary>
    /// Turns true only when the last card is in the pool, not when filling starts.
    /// </summary>
    public bool IsTaskCardPoolFilled { get; private set; }

    /// <summary>
    /// The card is not in the row yet; the caller has to add it.
    /// </summary>
    public TaskCardController CreateSpecialTaskCard() => CreateEntry<TaskCardController>("TaskCard", TaskStripEntryType.SpecialTask);

    public TimeLimitedTaskCardController CreateTimeLimitedTaskCard() =>
        CreateEntry<TimeLimitedTaskCardController>("TimedTaskCard", TaskStripEntryType.TimeLimitedTask);

    /// <summary>Creates one card for each customer.</summary>
    /// <param name="isSpreadOverFrames">True to create only one card per frame, so that no frame takes too long.</param>
    public async Task FillTaskCardPool(bool isSpreadOverFrames)
    {
        if (IsTaskCardPoolFilled)
            return;
        foreach (var (charIndex, figure) in TaskCardPool.CustomerFigureData.BoardTaskAnimations)
        {
            // The pool's node is the parent, so the card stays off the strip until
            // TakeCardFromPool moves it there. Its type DefaultTask is what later tells RemoveCard
            // to give it back.
            var card = CreateEntry<TaskCardController>("TaskCard", TaskStripEntryType.DefaultTask, TaskCardPool.Node);
            TaskCardPool.AddNewCard(card, charIndex, figure);
            if (isSpreadOverFrames)
                await Async.WaitForNextFrame(DestroyToken);
        }
        IsTaskCardPoolFilled = true;
    }

    /// <summary>
    /// Returns null if the pool has no card to give. A card that is returned is hidden and not in
    /// the row yet, so the caller has to add and show it. A board with a session must be there.
    /// </summary>
    public TaskCardController? TakeCardFromPool(int taskNo)
    {
        var openTasks = BoardController!.Session.SavedTasks.ActiveTasks;
        var card = TaskCardPool.TakeCardForTask(taskNo, openTasks, [.. GetCharactersOfSpecialAndTimedTasks()]);
        card?.Node.SetParent(Node, keepWorldTransform: false);
        card?.SetCardVisible(false);
        return card;
    }

    /// <summary>Removes a card from the strip. A card from the pool returns to it; others are destroyed.</summary>
    public void RemoveCard(TaskCardController card)
    {
        RemoveEntryFromList(card);
        // Special and timed tasks get a newly created card each, so theirs do not belong in the
        // pool.
        if (card.EntryType != TaskStripEntryType.DefaultTask)
        {
            card.Node.Destroy();
            return;
        }
        card.Node.SetParent(TaskCardPool.Node, keepWorldTransform: false);
        TaskCardPool.ReturnCardToPool(card, resetState: true);
    }

    /// <summary>Moves the card of a special task behind all other cards.</summary>
    public void MoveCardToEnd(TaskCardController card)
    {
        // The card with the highest order within its type counts as the last. If the cards have 0,
        // 1 and 4, this card takes the type order of the one with 4 and gets 5 within it. In a row
        // without cards it gets the order of ordinary tasks and 0. No sorting is started here.
        var lastCard = Row.TaskCards.OrderBy(other => other.SortOrderWithinType).LastOrDefault();
        if (lastCard == null)
            card.SetSortOrder(GetSortOrderOfType(TaskStripEntryType.DefaultTask), 0);
        else
            card.SetSortOrder(lastCard.SortOrderOfType, lastCard.SortOrderWithinType + 1);
    }

    public void AddSpecialTaskIcon(SpecialTaskData specialTask)
    {
        var icon = CreateEntry<SpecialTaskIcon>("StoryIcon", TaskStripEntryType.SpecialTaskIcon);
        icon.Initialize(specialTask);
        Row.Add(icon);
        SortEntries(icon);
    }

    /// <summary>Adds the icon of an archive task, in which the player trades in outdated items.</summary>
    public ArchiveTaskIcon AddArchiveTaskIcon(ItemChainVersion chainVersion)
    {
        // This already adds the icon to the row. It is hidden before the row is sorted, and the
        // caller decides when to show it.
        var icon = CreateArchiveTaskIcon(chainVersion);
        icon.SetVisible(false);
        SortEntries(icon);
        return icon;
    }

    /// <summary>
    /// Entries without a feature give null here, which equals no ID, so they are passed over.
    /// </summary>
    public TaskStripEntry? FindFeatureIcon(int featureID) => Row.Entries.FirstOrDefault(item => item.Feature?.ID == featureID);

    public ArchiveTaskIcon? FindArchiveTaskIcon(ItemChainVersionId versionId) =>
        Row.Entries.OfType<ArchiveTaskIcon>().LastOrDefault(icon => icon.IsForChainVersion(versionId));

    /// <summary>
    /// ToList takes a snapshot first, because destroying entries can change the row while it is
    /// being walked through.
    /// </summary>
    public void DestroyEntriesOfType(TaskStripEntryType type) =>
        Row.Entries.Where(item => item.EntryType == type).ToList().ForEach(DestroyEntry);

    public void OnEvent(BoardEvents.TaskStripEntryDestroyed e) => RemoveEntryFromList(e.Entry);

    /// <summary>
    /// If there is no such icon, DestroyEntry gets null and does nothing.
    /// </summary>
    public void OnEvent(BoardEvents.RemoveArchiveTaskIcon e) => DestroyEntry(FindArchiveTaskIcon(e.ItemChainVersionId));

    public void OnEvent(BoardEvents.ExpiredTasksAndOffersRestored e)
    {
        // Adds the icons of archive tasks, which only the main board has. If the strip is not initialized yet, they are added later.
        if (_featureIcons != null)
            CreateArchiveTaskIcons();
    }

    /// <summary>
    /// A level-up reaches the creator in two steps: the new level is reported here, and an icon is
    /// created only when the level-up has finished. On event boards no creator is made, so both
    /// steps pass without effect.
    /// </summary>
    public void OnEvent(PlayerDataEvents.PlayerOrEventLevelIncreased e) => SpecialTaskIconCreator?.OnLevelUp(e.NewLevel);

    public void OnEvent(CustomerTaskEvents.PlayerOrEventLevelUpFinished e) => SpecialTaskIconCreator?.CreateIconIfDue();

    public void OnEvent(AnalyticsEvents.SpecialTaskCompleted e) => SpecialTaskIconCreator?.OnSpecialTaskCompleted();

    internal void DestroyEntry(TaskStripEntry? entry)
    {
        if (entry == null)
            return;
        // The entry must still exist for this call, so it comes before the destruction. The places
        // are updated last.
        entry.OnRemovingFromStrip();
        entry.Node.Destroy();
        Row.UpdatePlaces();
    }

    /// <summary>
    /// A type that is missing from the table gets 0.
    /// </summary>
    private int GetSortOrderOfType(TaskStripEntryType type) => _sortOrderByEntryType.GetValueOrDefault(type);

    // Returns the figures of the current special and timed tasks, which ordinary customers should not use. No figures are reserved for
    // later tasks, so that the player recognizes most tasks by their customer.
    private IEnumerable<string?> GetCharactersOfSpecialAndTimedTasks() =>
        BoardController!.Session.SavedTasks.ActiveTasks.Select(task =>
            task.BoardTaskType switch
            {
                BoardTaskType.Special => _boardData!.StoryData?.GetSpecialTaskData(task.SpecialTaskID)?.UI.CharAnimationData,
                BoardTaskType.TimeLimited => _boardData!.TimeLimitedTaskData?.TimeLimitedTaskDataUI?.CharAnimationData,
                _ => null,
            }
        );

    /// <summary>
    /// Without a parent the entry is placed under the strip's own node. The order within the type
    /// is left untouched, so callers that need one set it themselves.
    /// </summary>
    private T CreateEntry<T>(string viewName, TaskStripEntryType type, Node? parent = null)
        where T : TaskStripEntry
    {
        var entry = ViewFactory.Create<T>(viewName, parent ?? Node);
        entry.EntryType = type;
        entry.SortOrderOfType = GetSortOrderOfType(type);
        return entry;
    }

    private ArchiveTaskIcon CreateArchiveTaskIcon(ItemChainVersion chainVersion)
    {
        var icon = CreateEntry<ArchiveTaskIcon>("ArchiveTaskIcon", TaskStripEntryType.ArchiveTask);
        icon.Initialize(chainVersion, BoardController!);
        Row.Add(icon);
        return icon;
    }

    private void AddFeatureIcon(TaskStripEntry icon)
    {
        // Icons without a type of their own are sorted like those of recurring events.
        if (icon.EntryType == TaskStripEntryType.DefaultTask)
            icon.EntryType = TaskStripEntryType.RecurringEvent;
        // The type must be settled before this line, since the order is looked up by it. The icon
        // needs its feature by now, too.
        icon.SetSortOrder(GetSortOrderOfType(icon.EntryType), RecurringEventDisplayOrder.GetPositionInEventOrder(icon.Feature!.ID));
        Row.Add(icon);
    }

    private void CreateBoardWeekIcon(BoardWeekEntity boardWeekEntity)
    {
        var icon = CreateEntry<BoardWeekTaskStripIcon>("BoardEventIcon", TaskStripEntryType.BoardEventIcon);
        icon.Initialize(boardWeekEntity, _boardData!);
        Row.Add(icon);
    }

    /// <summary>
    /// May run repeatedly: a chain version that already has an icon is skipped, as is a link whose
    /// version is not found. So the call after ExpiredTasksAndOffersRestored adds only what is
    /// missing.
    /// </summary>
    private void CreateArchiveTaskIcons()
    {
        _playerSave.Inventory.ArchiveTaskItems ??= [];
        // Comes before the filter below, so that the filter sees the tasks as they are after the
        // marking.
        CurrentGame.ItemChains.ArchivedItemExchange.MarkCompletedTasksAsRemovable();
        foreach (var archiveTask in _playerSave.Inventory.ArchiveTaskItems.Where(task => task.IsActive()))
        {
            var link = CurrentGame.ItemChains.GetChainVersion(new ItemChainVersionId(archiveTask.LinkId));
            if (link != null && FindArchiveTaskIcon(link.VersionId) == null)
                CreateArchiveTaskIcon(link);
        }
    }

    private async Task FillStripForBoard(BoardEvents.BoardInitialized e)
    {
        // Both are stored before the first wait, because the methods that create icons read them
        // from the fields.
        _playerSave = e.PlayerSave;
        _boardData = e.BoardData;
        float delay = e.BoardData.IsEventBoard() ? SecondsBeforeFillingTaskStripOnEventBoard : SecondsBeforeFillingTaskStripOnMainBoard;
        // The splash screen hides the layout change, so no delay is needed.
        if (GameRoot.Instance is { IsMainSceneStarted: false })
            delay = 0;
        await Async.Delay(delay, DestroyToken);
        CreateRewardsArea(e);
        if (e.EventEntity != null)
            CreateBoardWeekIcon(e.EventEntity);
        else
            CreateMainBoardEntries(e);
        await Async.Delay(delay, DestroyToken);
        CustomerTaskController.Initialize(BoardController!, _ => EventBus<CustomerTaskEvents.TaskCardsInitialized>.Raise(new()));
    }

    private void CreateMainBoardEntries(BoardEvents.BoardInitialized e)
    {
        SpecialTaskIconCreator = new(e.PlayerSave, e.BoardData, this);
        SpecialTaskIconCreator.CreateIconOnBoardStart();
        TimeLimitedTaskHandler = new(e.PlayerSave, e.BoardData, this);
        TimeLimitedTaskHandler.CreateTaskIfDue();
        CreateArchiveTaskIcons();
        // Assigned after the archive icons are created, and without a wait in between. The handler
        // of ExpiredTasksAndOffersRestored takes a value here as the sign that the main board's
        // entries exist; an event that comes earlier is covered by the call above.
        _featureIcons = new(FeatureIconPosition.TaskStrip, Node, AddFeatureIcon, DestroyEntry);
        _featureIcons.UpdateIcons();
    }
}
