/*
 * Creates the cards and icons of the scrolling strip, gives them their place and takes them away
 * again. Make builds each view and sets its type and rank, but the item joins the row only through
 * AddToScrollableItems. Customer cards are made once, wait under the pool's node and move between
 * pool and strip through RemoveBoardTaskItemFromPool and PutAway; icons are destroyed by Close.
 * The event handlers keep the icons in step with trades, levels and chapters.
 */
namespace RibbonRoom;

public partial class BoardScrollableAreaController
    : IEventReceiver<BoardEvent.ScrollableItemDestroy>,
        IEventReceiver<BoardEvent.RemoveArchiveTask>,
        IEventReceiver<BoardEvent.RunOutBroughtBack>,
        IEventReceiver<EntityUpdateEvent.LevelUpdateEntity>,
        IEventReceiver<TaskEvent.LevelUpDismissed>,
        IEventReceiver<ReportEvent.SpecialTaskDone>
{
    /// <summary>
    /// Turns true only after the last card is made, so it stays false while the main board is still
    /// filling over several frames.
    /// </summary>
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

    /// <summary>
    /// Null when the pool has no fitting card. The card comes back hidden and is not yet in the
    /// row, so the caller has to add and show it.
    /// </summary>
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
        // Only DefaultTask cards belong to the pool. Cards from InstantiateEmptyTaskItem have the
        // type SpecialTask and are destroyed.
        if (card.ScrollableItemType != ScrollableItemType.DefaultTask)
        {
            card.Node.Destroy();
            return;
        }
        card.Node.SetParent(BoardTaskPoolController.Node, keepWorld: false);
        BoardTaskPoolController.AddToPoolItems(card, resetData: true);
    }

    /// <summary>A customer who comes out of her story joins the end of the queue.</summary>
    public void PlaceLast(BoardTaskItemController card)
    {
        var last = GetBoardTaskItemControllers().OrderBy(other => other.InternalOrder).LastOrDefault();
        // The addition binds tighter than ??, so an empty row gives 0, while a highest
        // InternalOrder of 4 gives 5.
        card.SetOrder(last?.Order ?? GetOrder(ScrollableItemType.DefaultTask), last?.InternalOrder + 1 ?? 0);
    }

    public void AddStoryIcon(SpecialTaskData chapter)
    {
        var icon = Make<SpecialTaskIconPresenter>("StoryIcon", ScrollableItemType.SpecialTaskIcon);
        icon.Initialize(chapter);
        AddToScrollableItems(icon);
        Refresh(icon);
    }

    /// <summary>The icon stays hidden until the item has flown to it from the popup.</summary>
    public ArchiveTaskScrollableIconPresenter AddTradeIcon(ItemLinkModel link)
    {
        var icon = MakeTradeIcon(link);
        icon.SetVisibility(false);
        Refresh(icon);
        return icon;
    }

    /// <summary>
    /// Items without a feature never match, because their ID compares as null.
    /// </summary>
    public ScrollableItem? GetFeatureIcon(int featureID) => _scrollableItems.Find(item => item.Feature?.ID == featureID);

    public ArchiveTaskScrollableIconPresenter? GetArchiveTaskController(ItemLinkID linkID) =>
        _scrollableItems.OfType<ArchiveTaskScrollableIconPresenter>().LastOrDefault(icon => icon.DoesLinkIDMatch(linkID));

    /// <summary>
    /// FindAll returns a list of its own, so the loop is not disturbed if closing an item takes it
    /// out of _scrollableItems.
    /// </summary>
    public void RemoveItems(ScrollableItemType type) => _scrollableItems.FindAll(item => item.ScrollableItemType == type).ForEach(Close);

    public void OnEvent(BoardEvent.ScrollableItemDestroy e) => RemoveFromScrollableItems(e.ScrollableItem);

    /// <summary>
    /// There may be no icon for this link; Close accepts null.
    /// </summary>
    public void OnEvent(BoardEvent.RemoveArchiveTask e) => Close(GetArchiveTaskController(e.LinkID));

    public void OnEvent(BoardEvent.RunOutBroughtBack e)
    {
        // An event's strip has no trades, and the main one is not set up before that.
        if (_featureIcons != null)
            CreateArchiveTaskIcons();
    }

    /// <summary>
    /// Without an icon creator this and the next two events do nothing.
    /// </summary>
    public void OnEvent(EntityUpdateEvent.LevelUpdateEntity e) => SpecialTaskIconCreator?.ProcessLevelUp(e.NewLevel);

    public void OnEvent(TaskEvent.LevelUpDismissed e) => SpecialTaskIconCreator?.ProcessSpecialTaskIconCreation();

    public void OnEvent(ReportEvent.SpecialTaskDone e) => SpecialTaskIconCreator?.ProcessSpecialTaskDone();

    internal void Close(ScrollableItem? item)
    {
        if (item == null)
            return;
        // Comes before Destroy, so that the item can still use its node while closing.
        item.CloseItem();
        item.Node.Destroy();
        Glide(UpdateLayout);
    }

    /// <summary>
    /// A type without a rank gets 0.
    /// </summary>
    private int GetOrder(ScrollableItemType type) => _ranks.GetValueOrDefault(type);

    // The customers of the timed task and of the present and the next chapter stay out of the queue from shortly before their turn.
    private IEnumerable<string?> ReservedFigures()
    {
        // With a start level of 10, figures are reserved from level 8 on.
        if (_boardData!.IsEvent() || _boardEntity.User.Level < SpecialTaskIconCreator.SpecialTaskStartLevel - 2)
            return [];
        // Chapter IDs count from 1 and serve as positions in the list: ID 3 skips two and takes
        // chapters 3 and 4. Without a special task entity, the first two are reserved. Near the
        // end of the list Take simply yields fewer.
        int chapterID = _boardEntity.BoardTask.SpecialTaskEntity?.ActiveTaskID ?? 1;
        return _boardData
            .StoryData!.SpecialTaskDataList.Skip(chapterID - 1)
            .Take(2)
            .Select(chapter => chapter.UI.CharAnimationData)
            .Append(_boardData.TimeLimitedTaskData.TimeLimitedTaskDataUI?.CharAnimationData);
    }

    /// <summary>
    /// The parent defaults to the strip's own node; only pool cards are given another one.
    /// </summary>
    private T Make<T>(string view, ScrollableItemType type, Node? parent = null)
        where T : ScrollableItem
    {
        var item = Views.Create<T>(view, parent ?? Node);
        (item.ScrollableItemType, item.Order) = (type, GetOrder(type));
        return item;
    }

    private ArchiveTaskScrollableIconPresenter MakeTradeIcon(ItemLinkModel link)
    {
        var icon = Make<ArchiveTaskScrollableIconPresenter>("ArchiveTaskIcon", ScrollableItemType.ArchiveTask);
        icon.Initialize(link, BoardController!);
        AddToScrollableItems(icon);
        return icon;
    }

    private void PlaceFeatureIcon(ScrollableItem icon)
    {
        // One that names no kind of its own stands with the events.
        if (icon.ScrollableItemType == ScrollableItemType.DefaultTask)
            icon.ScrollableItemType = ScrollableItemType.RecurringEvent;
        // The type must be settled before this, since it decides the rank. The recurring event
        // order then sorts icons of the same rank.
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
        // A missing list is replaced in the inventory itself, not just for this loop.
        foreach (var archive in _boardEntity.Inventory.ArchiveTaskItems ??= [])
        {
            // An active trade whose link is no longer found fails this test as well and goes on to
            // the removal check.
            if (archive.IsActive() && CurrentGame.Chains.GetItemLink(new ItemLinkID(archive.LinkId)) is { } link)
            {
                // This method runs again when RunOutBroughtBack arrives, and without this check
                // each trade already shown would get a second icon.
                if (GetArchiveTaskController(link.LinkID) == null)
                    MakeTradeIcon(link);
            }
            else if (archive.IsWaitingForRemoval())
                archive.Activated = false;
        }
    }
}
