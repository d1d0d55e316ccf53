namespace RibbonRoom;

public partial class BoardScrollableAreaController
    : IEventReceiver<BoardEvent.ScrollableItemDestroy>,
        IEventReceiver<BoardEvent.RemoveArchiveTask>,
        IEventReceiver<BoardEvent.RunOutBroughtBack>,
        IEventReceiver<EntityUpdateEvent.LevelUpdateEntity>,
        IEventReceiver<TaskEvent.LevelUpDismissed>,
        IEventReceiver<ReportEvent.SpecialTaskDone>
{
    public bool IsPoolFilled { get; private set; }

    public BoardTaskItemController InstantiateEmptyTaskItem() => Make<BoardTaskItemController>("TaskCard", ScrollableItemType.SpecialTask);

    public BoardTimeLimitedTaskItemController InstantiateTimeLimitedTaskItem() =>
        Make<BoardTimeLimitedTaskItemController>("TimedTaskCard", ScrollableItemType.TimeLimitedTask);

    /// <summary>Makes one card for each customer; on the main board spread over frames, so that the first ones stay smooth.</summary>
    public async Task InstantiateTaskItemPool(bool isEvent)
    {
        if (IsPoolFilled)
            return;
        foreach (var (charIndex, figure) in BoardTaskPoolController.BoardTaskUIData.BoardTaskAnimations)
        {
            var card = Make<BoardTaskItemController>("TaskCard", ScrollableItemType.DefaultTask, BoardTaskPoolController.Node);
            BoardTaskPoolController.InitializePoolItem(card, charIndex, figure);
            if (!isEvent)
                await Async.NextFrame(Life);
        }
        IsPoolFilled = true;
    }

    public BoardTaskItemController? RemoveBoardTaskItemFromPool(int boardTaskNo)
    {
        var card = BoardTaskPoolController.GetBoardTaskItemControllerFromPool(boardTaskNo, [.. ReservedFigures()]);
        card?.Node.SetParent(Node, keepWorld: false);
        card?.SetVisibility(false);
        return card;
    }

    /// <summary>Takes a card that has left out of the row: back into the pool if it came from there.</summary>
    public void PutAway(BoardTaskItemController card)
    {
        RemoveFromScrollableItems(card);
        if (card.ScrollableItemType != ScrollableItemType.DefaultTask)
        {
            card.Node.Destroy();
            return;
        }
        card.Node.SetParent(BoardTaskPoolController.Node, keepWorld: false);
        BoardTaskPoolController.AddToPoolItems(card, resetData: true);
    }

    public ScrollableItem? InstantiateScrollableItem(ScrollableInfoBase info)
    {
        switch (info)
        {
            case SpecialTaskIconInfo offer:
                var icon = Make<SpecialTaskIconPresenter>("StoryIcon", offer.ScrollableItemType);
                icon.Initialize(offer);
                AddToScrollableItems(icon);
                return icon;
            case SpecialTaskInfo chapter:
                var last = GetMostRightTaskController();
                (chapter.Order, chapter.InternalOrder) = (
                    last?.Order ?? GetOrder(ScrollableItemType.DefaultTask),
                    last?.InternalOrder + 1 ?? 0
                );
                return BoardTaskController.InstantiateSpecialBoardTaskItemViaPopup(chapter);
            case TimeLimitedTaskInfo timed:
                return BoardTaskController.InstantiateTimeLimitedTaskItem(timed);
            case ArchiveTaskInfo archive:
                return InstantiateArchiveTaskIcon(archive, instantiatedFromPopup: true);
            default:
                return null;
        }
    }

    public ScrollableItem? GetFeatureIcon(int featureID) => _scrollableItems.Find(item => item.Feature?.ID == featureID);

    public ArchiveTaskScrollableIconPresenter? GetArchiveTaskController(ItemLinkID linkID) =>
        _scrollableItems.OfType<ArchiveTaskScrollableIconPresenter>().LastOrDefault(icon => icon.DoesLinkIDMatch(linkID));

    /// <summary>Makes the card or icon that this describes, and shows it at its place in the row.</summary>
    public ScrollableItem? AddItem(ScrollableInfoBase info)
    {
        if (InstantiateScrollableItem(info) is not { } item)
            return null;
        Refresh(item);
        if (item.ScrollableItemType == ScrollableItemType.TimeLimitedTask)
            ReturnToStart().Forget();
        return item;
    }

    public void RemoveItems(ScrollableItemType type) => _scrollableItems.FindAll(item => item.ScrollableItemType == type).ForEach(Close);

    public void OnEvent(BoardEvent.ScrollableItemDestroy e) => RemoveFromScrollableItems(e.ScrollableItem);

    public void OnEvent(BoardEvent.RemoveArchiveTask e) => Close(GetArchiveTaskController(e.LinkID));

    public void OnEvent(BoardEvent.RunOutBroughtBack e)
    {
        // An event's strip has no trades, and the main one is not set up before that.
        if (_featureIcons != null)
            CreateArchiveTaskIcons();
    }

    public void OnEvent(EntityUpdateEvent.LevelUpdateEntity e) => SpecialTaskIconCreator?.ProcessLevelUp(e.NewLevel);

    public void OnEvent(TaskEvent.LevelUpDismissed e) => SpecialTaskIconCreator?.ProcessSpecialTaskIconCreation();

    public void OnEvent(ReportEvent.SpecialTaskDone e) => SpecialTaskIconCreator?.ProcessSpecialTaskDone();

    internal void Close(ScrollableItem? item)
    {
        if (item == null)
            return;
        item.CloseItem();
        item.Node.Destroy();
        Glide(UpdateLayout);
    }

    private int GetOrder(ScrollableItemType type) => _ranks.GetValueOrDefault(type);

    // The customers of the timed task and of the present and the next chapter stay out of the queue from shortly before their turn.
    private IEnumerable<string?> ReservedFigures()
    {
        if (_boardData!.IsEvent() || _boardEntity.User.Level < SpecialTaskIconCreator.SpecialTaskStartLevel - 2)
            return [];
        int chapterID = _boardEntity.BoardTask.SpecialTaskEntity?.ActiveTaskID ?? 1;
        return _boardData
            .StoryData!.SpecialTaskDataList.Skip(chapterID - 1)
            .Take(2)
            .Select(chapter => chapter.UI.CharAnimationData)
            .Append(_boardData.TimeLimitedTaskData.TimeLimitedTaskDataUI?.CharAnimationData);
    }

    private T Make<T>(string view, ScrollableItemType type, Node? parent = null)
        where T : ScrollableItem
    {
        var item = Views.Create<T>(view, parent ?? Node);
        (item.ScrollableItemType, item.Order) = (type, GetOrder(type));
        return item;
    }

    private ScrollableItem InstantiateArchiveTaskIcon(ArchiveTaskInfo info, bool instantiatedFromPopup)
    {
        var icon = Make<ArchiveTaskScrollableIconPresenter>("ArchiveTaskIcon", ScrollableItemType.ArchiveTask);
        icon.SetVisibility(!instantiatedFromPopup);
        icon.Initialize(info, BoardController!);
        AddToScrollableItems(icon);
        return icon;
    }

    private void PlaceFeatureIcon(ScrollableItem icon)
    {
        // One that names no kind of its own stands with the events.
        if (icon.ScrollableItemType == ScrollableItemType.DefaultTask)
            icon.ScrollableItemType = ScrollableItemType.RecurringEvent;
        icon.SetOrder(GetOrder(icon.ScrollableItemType), RecurringEventHelper.GetRecurringEventOrder(icon.Feature!.ID));
        AddToScrollableItems(icon);
    }

    private void CreateBoardEventIcon(EventEntity eventEntity)
    {
        var icon = Make<BoardWeekScrollableIconPresenter>("BoardEventIcon", ScrollableItemType.BoardEventIcon);
        icon.Initialize(eventEntity, _boardData!);
        AddToScrollableItems(icon);
    }

    private void CreateArchiveTaskIcons()
    {
        foreach (var archive in _boardEntity.Inventory.ArchiveTaskItems ??= [])
        {
            if (archive.IsActive() && Live.Chains.GetItemLink(new ItemLinkID(archive.LinkId)) is { } link)
            {
                if (GetArchiveTaskController(link.LinkID) == null)
                    InstantiateArchiveTaskIcon(new(_boardData!, link), instantiatedFromPopup: false);
            }
            else if (archive.IsWaitingForRemoval())
                archive.Activated = false;
        }
    }
}
