namespace RibbonRoom.Tasks;

public partial class BoardScrollableAreaController
    : IEventReceiver<TaskEvent.TaskServed>,
        IEventReceiver<TaskEvent.TaskDoneBoardTaskItemDisappearFinished>,
        IEventReceiver<TaskEvent.LastBoardTaskMovementFinished>
{
    private RewardsControllerDouble? _rewardsControllerDouble;
    private RewardsController? _rewardsController;
    private BoardTaskItem? _freezeWaitsFor;

    public RewardsController? RewardsController => _rewardsControllerDouble?.RewardsController ?? _rewardsController;

    /// <summary>Gives the rewards area its room in the row before a task's items fly to it.</summary>
    public void PrepareForAfterBoardTaskCollectableAnimations(BoardTaskItem task)
    {
        if (_boardData?.IsEvent() == false && SendsItemsToRewardsArea(task))
            OpenRewardsArea();
    }

    public void PrepareForAfterEventLevelUpRewardAnimations(AnimatedRewardItemRunTimeData.SingleAnimatedRewardRunTimeData runTimeData)
    {
        if (_boardData?.IsEvent() == true && runTimeData is { isEvent: true, isExtraTaskItem: false })
            OpenRewardsArea();
    }

    /// <summary>The row stands still while a card leaves, but not before the rewards area has its room.</summary>
    public void OnEvent(TaskEvent.TaskServed e)
    {
        if (RewardsController is { IsVisible: false } && SendsItemsToRewardsArea(e.Task))
            _freezeWaitsFor = e.Task;
        else
            _layout.Enabled = false;
    }

    public void OnEvent(TaskEvent.TaskDoneBoardTaskItemDisappearFinished e)
    {
        var cards = GetBoardTaskItemControllers();
        var gone = cards.Find(card => card.BoardTaskItem == e.CompletedTask);
        var behind = gone == null ? [] : cards.FindAll(card => card.Node.Position.X > gone.Node.Position.X);
        if (behind.Count == 0)
        {
            EventBus<TaskEvent.LastBoardTaskMovementFinished>.Raise(new());
            return;
        }
        _layout.Enabled = false;
        foreach (var card in behind)
            card.MoveAfterItemDisappearFinished(card.Node.Position - new Vector2(gone!.Node.Size.X, 0), card == behind[^1]);
    }

    public void OnEvent(TaskEvent.LastBoardTaskMovementFinished e)
    {
        _freezeWaitsFor = null;
        _layout.Enabled = true;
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
            _rewardsController.Initialize(e.BoardEntity, e.BoardData, e.EventEntity, null);
        }
    }

    private bool SendsItemsToRewardsArea(BoardTaskItem task) =>
        _boardData!.IsEvent()
            ? task.ItemRewards is { Count: > 0 }
            : task.ExtraItems is { Count: > 0 }
                || TaskServices
                    .Handlers<IBoardItemHandler>()
                    .Exists(handler => task.HasEventTaskInfo(handler.ID) && handler.HasBoardItem());

    private void OpenRewardsArea()
    {
        if (RewardsController is { IsVisible: false })
        {
            RewardsController.OpenEmpty();
            Glide(UpdateLayout);
        }
        if (_freezeWaitsFor != null)
            (_freezeWaitsFor, _layout.Enabled) = (null, false);
    }
}
