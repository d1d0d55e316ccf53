/*
 * Creates, finds and removes the elements of the task strip, that is, its cards and icons. New
 * elements pass through CreateElement, which sets their type and the sort order of that type;
 * joining the strip's list is a separate step, AddElement. Cards of ordinary customers are made
 * once by FillCardPool and then move between the pool's node and the strip's node, while other
 * elements are destroyed when they leave. Board, level and task events trigger some of these
 * changes.
 */
namespace RibbonRoom;

public partial class TaskStripController
    : IEventReceiver<BoardEvents.TaskStripElementDestroyed>,
        IEventReceiver<BoardEvents.RemoveArchiveTaskIcon>,
        IEventReceiver<BoardEvents.ExpiredEntitiesRestored>,
        IEventReceiver<PlayerDataEvents.LevelIncreased>,
        IEventReceiver<TaskEvents.LevelUpFinished>,
        IEventReceiver<AnalyticsEvents.SpecialTaskCompleted>
{
    /// <summary>
    /// Turns true only after the last card is in the pool, so it is still false during the frames
    /// in which the main board is filling it.
    /// </summary>
    public bool IsCardPoolFilled { get; private set; }

    /// <summary>
    /// Only creates the card under the strip's node. Unlike AddSpecialTaskIcon, it does not call
    /// AddElement.
    /// </summary>
    public TaskCardController CreateSpecialTaskCard() => CreateElement<TaskCardController>("TaskCard", TaskStripElementType.SpecialTask);

    public TimeLimitedTaskCardController CreateTimeLimitedTaskCard() =>
        CreateElement<TimeLimitedTaskCardController>("TimedTaskCard", TaskStripElementType.TimeLimitedTask);

    /// <summary>
    /// Creates one card for each customer. On the main board, creates only one card per frame, so that no frame takes too long.
    /// </summary>
    public async Task FillCardPool(bool isEventBoard)
    {
        if (IsCardPoolFilled)
            return;
        foreach (var (charIndex, figure) in TaskCardPool.CustomerFigureData.BoardTaskAnimations)
        {
            // The parent is the pool's node, so the card stays out of the strip until
            // TakeCardFromPool moves it there.
            var card = CreateElement<TaskCardController>("TaskCard", TaskStripElementType.DefaultTask, TaskCardPool.Node);
            TaskCardPool.AddNewCard(card, charIndex, figure);
            if (!isEventBoard)
                await Async.WaitForNextFrame(DestroyToken);
        }
        IsCardPoolFilled = true;
    }

    /// <summary>
    /// Returns null if the pool has no card to give. Otherwise the card is hidden and not yet in
    /// the strip's list, so the caller has to add and show it.
    /// </summary>
    public TaskCardController? TakeCardFromPool(int taskNo)
    {
        var card = TaskCardPool.TakeCardForTask(taskNo, [.. GetReservedCustomerFigures()]);
        card?.Node.SetParent(Node, keepWorldTransform: false);
        card?.SetVisibility(false);
        return card;
    }

    /// <summary>Removes a card from the strip. A card from the pool returns to it; others are destroyed.</summary>
    public void RemoveCard(TaskCardController card)
    {
        RemoveElementFromList(card);
        // Only FillCardPool creates cards of the type DefaultTask, so this type tells pool cards
        // from those made for a single task.
        if (card.ElementType != TaskStripElementType.DefaultTask)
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
        // Compares positions within the type only, whatever the type. If the last card has type
        // order 3 and position 4, the moved card gets 3 and 5. Nothing is sorted here.
        var lastCard = GetTaskCards().OrderBy(other => other.SortOrderWithinType).LastOrDefault();
        if (lastCard == null)
            card.SetSortOrder(GetSortOrderOfType(TaskStripElementType.DefaultTask), 0);
        else
            card.SetSortOrder(lastCard.SortOrderOfType, lastCard.SortOrderWithinType + 1);
    }

    public void AddSpecialTaskIcon(SpecialTaskData specialTask)
    {
        var icon = CreateElement<SpecialTaskIcon>("StoryIcon", TaskStripElementType.SpecialTaskIcon);
        icon.Initialize(specialTask);
        AddElement(icon);
        SortElements(icon);
    }

    /// <summary>Adds the icon of an archive task, in which the player trades in outdated items.</summary>
    public ArchiveTaskIcon AddArchiveTaskIcon(ItemChainGeneration generation)
    {
        var icon = CreateArchiveTaskIcon(generation);
        // The icon already takes part in sorting but stays invisible until the caller shows the
        // returned icon.
        icon.SetVisible(false);
        SortElements(icon);
        return icon;
    }

    /// <summary>
    /// Elements without a feature never match, because their ID is null here.
    /// </summary>
    public TaskStripElement? FindFeatureIcon(int featureID) => _elements.Find(item => item.Feature?.ID == featureID);

    public ArchiveTaskIcon? FindArchiveTaskIcon(ItemChainGenerationId generationId) =>
        _elements.OfType<ArchiveTaskIcon>().LastOrDefault(icon => icon.IsForGeneration(generationId));

    /// <summary>
    /// FindAll returns a new list, so _elements can shrink while the matches are being destroyed.
    /// </summary>
    public void RemoveElementsOfType(TaskStripElementType type) =>
        _elements.FindAll(item => item.ElementType == type).ForEach(DestroyElement);

    /// <summary>
    /// DestroyElement does not touch the list itself; a destroyed element leaves it through this
    /// event.
    /// </summary>
    public void OnEvent(BoardEvents.TaskStripElementDestroyed e) => RemoveElementFromList(e.Element);

    public void OnEvent(BoardEvents.RemoveArchiveTaskIcon e) => DestroyElement(FindArchiveTaskIcon(e.ItemChainLinkId));

    public void OnEvent(BoardEvents.ExpiredEntitiesRestored e)
    {
        // Adds the icons of archive tasks, which only the main board has. If the strip is not initialized yet, they are added later.
        if (_featureIcons != null)
            CreateArchiveTaskIcons();
    }

    public void OnEvent(PlayerDataEvents.LevelIncreased e) => SpecialTaskIconCreator?.OnLevelUp(e.NewLevel);

    public void OnEvent(TaskEvents.LevelUpFinished e) => SpecialTaskIconCreator?.CreateIconIfDue();

    public void OnEvent(AnalyticsEvents.SpecialTaskCompleted e) => SpecialTaskIconCreator?.OnSpecialTaskCompleted();

    /// <summary>
    /// Accepts null, so that callers can pass the result of a search that found nothing.
    /// </summary>
    internal void DestroyElement(TaskStripElement? element)
    {
        if (element == null)
            return;
        // Must come before Destroy, while the element still has its node.
        element.OnRemovingFromStrip();
        element.Node.Destroy();
        AnimateLayoutChange(UpdateLayout);
    }

    /// <summary>
    /// A type without an entry gets 0.
    /// </summary>
    private int GetSortOrderOfType(TaskStripElementType type) => _orderByElementType.GetValueOrDefault(type);

    // Returns the figures that ordinary customers must not use, because the timed task, the current special task or the next one uses them.
    private IEnumerable<string?> GetReservedCustomerFigures()
    {
        const int LevelsBeforeFirstSpecialTask = 2;
        // If special tasks started at level 10, figures would be reserved from level 8 on.
        int firstLevelWithReservation = SpecialTaskIconCreator.MinPlayerLevel - LevelsBeforeFirstSpecialTask;
        if (_boardData!.IsEventBoard() || _playerSave.User.Level < firstLevelWithReservation)
            return [];
        int specialTaskID = _playerSave.BoardTask.SpecialTaskEntity?.ActiveTaskID ?? 1;
        // Task IDs count from 1: ID 3 skips two entries and takes the third and fourth. At the end
        // of the list, fewer than two remain.
        var currentAndNextTask = _boardData.StoryData!.SpecialTaskDataList.Skip(specialTaskID - 1).Take(2);
        return
        [
            .. currentAndNextTask.Select(specialTask => specialTask.UI.CharAnimationData),
            _boardData.TimeLimitedTaskData.TimeLimitedTaskDataUI?.CharAnimationData,
        ];
    }

    private T CreateElement<T>(string viewName, TaskStripElementType type, Node? parent = null)
        where T : TaskStripElement
    {
        var element = ViewFactory.Create<T>(viewName, parent ?? Node);
        element.ElementType = type;
        element.SortOrderOfType = GetSortOrderOfType(type);
        return element;
    }

    private ArchiveTaskIcon CreateArchiveTaskIcon(ItemChainGeneration generation)
    {
        var icon = CreateElement<ArchiveTaskIcon>("ArchiveTaskIcon", TaskStripElementType.ArchiveTask);
        icon.Initialize(generation, BoardController!);
        AddElement(icon);
        return icon;
    }

    private void AddFeatureIcon(TaskStripElement icon)
    {
        // Icons without a type of their own are sorted like those of recurring events.
        if (icon.ElementType == TaskStripElementType.DefaultTask)
            icon.ElementType = TaskStripElementType.RecurringEvent;
        // CreateElement stored the order of the old type, so it is looked up again after the type
        // may have changed. The icon must have a feature.
        icon.SetSortOrder(GetSortOrderOfType(icon.ElementType), RecurringEventOrder.GetPositionInEventOrder(icon.Feature!.ID));
        AddElement(icon);
    }

    private void CreateBoardWeekIcon(BoardWeekEntity boardWeekEntity)
    {
        var icon = CreateElement<BoardWeekTaskStripIcon>("BoardEventIcon", TaskStripElementType.BoardEventIcon);
        icon.Initialize(boardWeekEntity, _boardData!);
        AddElement(icon);
    }

    private void CreateArchiveTaskIcons()
    {
        _playerSave.Inventory.ArchiveTaskItems ??= [];
        // Runs before the loop below, whose query is evaluated lazily and thus sees the cleared
        // flags.
        foreach (var removedTask in _playerSave.Inventory.ArchiveTaskItems.Where(task => task.IsWaitingForRemoval()))
            removedTask.Activated = false;
        foreach (var archiveTask in _playerSave.Inventory.ArchiveTaskItems.Where(task => task.IsActive()))
        {
            var link = CurrentGame.ItemChains.GetGeneration(new ItemChainGenerationId(archiveTask.LinkId));
            // Skips generations that no longer exist or already have an icon, so this method can
            // run repeatedly without adding duplicates.
            if (link != null && FindArchiveTaskIcon(link.GenerationId) == null)
                CreateArchiveTaskIcon(link);
        }
    }
}
