namespace RibbonRoom;

public partial class BoardScrollableAreaController
{
    private RewardsControllerDouble? _rewardsControllerDouble;
    private RewardsController? _rewardsController;

    public RewardsController? RewardsController => _rewardsControllerDouble?.RewardsController ?? _rewardsController;

    /// <summary>Gives the rewards area its room in the row before a task's items fly to it.</summary>
    public void MakeRoomForItemsOf(BoardTaskItem task)
    {
        if (_boardData?.IsEvent() == false && SendsItemsToRewardsArea(task))
            OpenRewardsArea();
    }

    /// <summary>Something is on its way there.</summary>
    public void OpenRewardsArea()
    {
        if (RewardsController is not { IsVisible: false })
            return;
        RewardsController.OpenEmpty();
        Glide(UpdateLayout);
    }

    /// <summary>Those behind a customer who has gone move up.</summary>
    public async Task CloseUp(BoardTaskItemController gone)
    {
        var cards = GetBoardTaskItemControllers();
        if (!cards.Contains(gone))
            return;
        gone.SetVisibility(false);
        _rewardsControllerDouble?.UpdateMetaTask();
        if (gone != cards[^1])
        {
            // Her place waits at the end of the queue until they stand still. Without it, a strip scrolled to its right end would jump.
            RemoveFromScrollableItems(gone);
            gone.InternalOrder = cards.Max(card => card.InternalOrder);
            var slide = AnimationLoop.Named("TaskSlide");
            AddToScrollableItems(gone, slide);
            await Async.Delay(slide.GetDuration(), Life);
        }
        PutAway(gone);
        Glide(UpdateLayout);
    }

    private void SetUpRewardsArea(BoardEvent.InitializeBoard e)
    {
        if (!e.BoardData.IsEvent())
        {
            _rewardsControllerDouble = Make<RewardsControllerDouble>("RewardsAreaDouble", ScrollableItemType.RewardArea);
            AddToScrollableItems(_rewardsControllerDouble);
            _rewardsControllerDouble.Initialize(e.BoardEntity, e.BoardData);
        }
        else if (e.BoardData.ShowRewardsController)
        {
            _rewardsController = Make<RewardsController>("RewardsArea", ScrollableItemType.RewardArea);
            AddToScrollableItems(_rewardsController);
            _rewardsController.Initialize(e.BoardEntity, e.BoardData, e.EventEntity, rewardsControllerDouble: null);
        }
    }

    private static bool SendsItemsToRewardsArea(BoardTaskItem task) =>
        task.ExtraItems is { Count: > 0 }
        || TaskServices.Handlers<IBoardItemHandler>().Exists(handler => task.HasEventTaskInfo(handler.ID) && handler.HasBoardItem());
}
