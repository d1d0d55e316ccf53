namespace RibbonRoom;

public partial class TaskStripController
    : IEventReceiver<BoardEvents.TaskStripElementDestroyed>,
        IEventReceiver<BoardEvents.RemoveArchiveTask>,
        IEventReceiver<BoardEvents.ExpiredItemsRestored>,
        IEventReceiver<EntityUpdateEvents.LevelIncreased>,
        IEventReceiver<TaskEvents.LevelUpClosed>,
        IEventReceiver<ReportEvents.SpecialTaskCompleted>
{
    public bool IsCardPoolFilled { get; private set; }

    public TaskCardController CreateSpecialTaskCard() => CreateElement<TaskCardController>("TaskCard", TaskStripElementType.SpecialTask);

    public TimeLimitedTaskCardController CreateTimeLimitedTaskCard() =>
        CreateElement<TimeLimitedTaskCardController>("TimedTaskCard", TaskStripElementType.TimeLimitedTask);

    /// <summary>Creates one card for each customer. On the main board it creates one card per frame, to keep the frames short.</summary>
    public async Task FillCardPool(bool isEvent)
    {
        if (IsCardPoolFilled)
            return;
        foreach (var (charIndex, figure) in TaskCardPool.CustomerData.BoardTaskAnimations)
        {
            var card = CreateElement<TaskCardController>("TaskCard", TaskStripElementType.DefaultTask, TaskCardPool.Node);
            TaskCardPool.AddNewCard(card, charIndex, figure);
            if (!isEvent)
                await Async.WaitForNextFrame(DestroyToken);
        }
        IsCardPoolFilled = true;
    }

    public TaskCardController? TakeCardFromPool(int taskNo)
    {
        var card = TaskCardPool.TakeCard(taskNo, [.. GetReservedFigures()]);
        card?.Node.SetParent(Node, keepWorldTransform: false);
        card?.SetVisibility(false);
        return card;
    }

    /// <summary>Removes a card from the strip. A card from the pool returns to it; others are destroyed.</summary>
    public void RemoveCard(TaskCardController card)
    {
        RemoveFromElements(card);
        if (card.ElementType != TaskStripElementType.DefaultTask)
        {
            card.Node.Destroy();
            return;
        }
        card.Node.SetParent(TaskCardPool.Node, keepWorldTransform: false);
        TaskCardPool.ReturnCardToPool(card, resetData: true);
    }

    /// <summary>Sorts the card of a special task behind all other cards.</summary>
    public void MoveCardToEnd(TaskCardController card)
    {
        var lastCard = GetTaskCards().OrderBy(other => other.OrderWithinType).LastOrDefault();
        if (lastCard == null)
            card.SetOrder(GetOrderOfType(TaskStripElementType.DefaultTask), 0);
        else
            card.SetOrder(lastCard.OrderOfType, lastCard.OrderWithinType + 1);
    }

    public void AddSpecialTaskIcon(SpecialTaskData specialTask)
    {
        var icon = CreateElement<SpecialTaskIconPresenter>("StoryIcon", TaskStripElementType.SpecialTaskIcon);
        icon.Initialize(specialTask);
        AddElement(icon);
        SortElements(icon);
    }

    /// <summary>Adds an icon that stays hidden until the item has flown to it from the popup.</summary>
    public ArchiveTaskIcon AddArchiveTaskIcon(ItemLinkModel link)
    {
        var icon = CreateArchiveTaskIcon(link);
        icon.SetVisible(false);
        SortElements(icon);
        return icon;
    }

    public TaskStripElement? FindFeatureIcon(int featureID) => _elements.Find(item => item.Feature?.ID == featureID);

    public ArchiveTaskIcon? FindArchiveTaskIcon(ItemLinkID linkID) =>
        _elements.OfType<ArchiveTaskIcon>().LastOrDefault(icon => icon.IsForItemLink(linkID));

    public void RemoveElementsOfType(TaskStripElementType type) =>
        _elements.FindAll(item => item.ElementType == type).ForEach(RemoveElement);

    public void OnEvent(BoardEvents.TaskStripElementDestroyed e) => RemoveFromElements(e.Element);

    public void OnEvent(BoardEvents.RemoveArchiveTask e) => RemoveElement(FindArchiveTaskIcon(e.LinkID));

    public void OnEvent(BoardEvents.ExpiredItemsRestored e)
    {
        // Only the main board has archive tasks. They cannot be added before the strip is initialized.
        if (_featureIcons != null)
            CreateArchiveTaskIcons();
    }

    public void OnEvent(EntityUpdateEvents.LevelIncreased e) => SpecialTaskIconCreator?.OnLevelUp(e.NewLevel);

    public void OnEvent(TaskEvents.LevelUpClosed e) => SpecialTaskIconCreator?.CreateIconIfDue();

    public void OnEvent(ReportEvents.SpecialTaskCompleted e) => SpecialTaskIconCreator?.OnSpecialTaskDone();

    internal void RemoveElement(TaskStripElement? element)
    {
        if (element == null)
            return;
        element.OnRemoving();
        element.Node.Destroy();
        ChangeLayoutSmoothly(UpdateLayout);
    }

    private int GetOrderOfType(TaskStripElementType type) => _orderByElementType.GetValueOrDefault(type);

    // Returns the figures that ordinary customers cannot use: those of the timed task, and of the current and next special task. Reserved
    // from shortly before the first special task.
    private IEnumerable<string?> GetReservedFigures()
    {
        const int LevelsBeforeFirstSpecialTask = 2;
        int firstLevelWithReservation = SpecialTaskIconCreator.MinPlayerLevel - LevelsBeforeFirstSpecialTask;
        if (_boardData!.IsEventBoard() || _boardEntity.User.Level < firstLevelWithReservation)
            return [];
        int specialTaskID = _boardEntity.BoardTask.SpecialTaskEntity?.ActiveTaskID ?? 1;
        var currentAndNextTask = _boardData.StoryData!.SpecialTaskDataList.Skip(specialTaskID - 1).Take(2);
        return
        [
            .. currentAndNextTask.Select(specialTask => specialTask.UI.CharAnimationData),
            _boardData.TimeLimitedTaskData.TimeLimitedTaskDataUI?.CharAnimationData,
        ];
    }

    private T CreateElement<T>(string view, TaskStripElementType type, Node? parent = null)
        where T : TaskStripElement
    {
        var element = ViewFactory.Create<T>(view, parent ?? Node);
        element.ElementType = type;
        element.OrderOfType = GetOrderOfType(type);
        return element;
    }

    private ArchiveTaskIcon CreateArchiveTaskIcon(ItemLinkModel link)
    {
        var icon = CreateElement<ArchiveTaskIcon>("ArchiveTaskIcon", TaskStripElementType.ArchiveTask);
        icon.Initialize(link, BoardController!);
        AddElement(icon);
        return icon;
    }

    private void AddFeatureIcon(TaskStripElement icon)
    {
        // Icons without a type of their own are placed among the events.
        if (icon.ElementType == TaskStripElementType.DefaultTask)
            icon.ElementType = TaskStripElementType.RecurringEvent;
        icon.SetOrder(GetOrderOfType(icon.ElementType), RecurringEventOrder.GetEventOrder(icon.Feature!.ID));
        AddElement(icon);
    }

    private void CreateBoardEventIcon(EventEntity eventEntity)
    {
        var icon = CreateElement<BoardWeekTaskStripIcon>("BoardEventIcon", TaskStripElementType.BoardEventIcon);
        icon.Initialize(eventEntity, _boardData!);
        AddElement(icon);
    }

    private void CreateArchiveTaskIcons()
    {
        _boardEntity.Inventory.ArchiveTaskItems ??= [];
        foreach (var archiveTask in _boardEntity.Inventory.ArchiveTaskItems)
        {
            var link = archiveTask.IsActive() ? CurrentGame.ItemChains.GetItemLink(new ItemLinkID(archiveTask.LinkId)) : null;
            if (link == null)
            {
                if (archiveTask.IsWaitingForRemoval())
                    archiveTask.Activated = false;
                continue;
            }
            if (FindArchiveTaskIcon(link.LinkID) == null)
                CreateArchiveTaskIcon(link);
        }
    }
}
