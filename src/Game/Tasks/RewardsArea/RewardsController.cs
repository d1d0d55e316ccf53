namespace RibbonRoom;

/// <summary>The tray in which won items wait. It shows the list's last entry, and a tap throws that onto the board.</summary>
public partial class RewardsController : ScrollableItem
{
    public Picture RewardImage = null!;
    public Node ParentView = null!;
    public Button Button = null!;
    public NotificationBadgeNonLoop NotificationBadge = null!;

    private BoardEntity? _boardEntity;
    private BoardData _boardData = null!;
    private EventEntity? _eventEntity;
    private RewardsControllerDouble? _rewardsControllerDouble;

    /// <summary>A disabled area ignores the events that would update it.</summary>
    public bool IsRewardsControllerDisabled { get; set; }

    private bool HoldsItem => GetItem(GetTopMostReward()) != null;

    public void Initialize(
        BoardEntity boardEntity,
        BoardData boardData,
        EventEntity? eventEntity,
        RewardsControllerDouble? rewardsControllerDouble
    )
    {
        (_boardEntity, _boardData, _eventEntity, _rewardsControllerDouble) = (boardEntity, boardData, eventEntity, rewardsControllerDouble);
        MasterController.Instance?.Flights.AnimationEndTargets.GameplayActiveRewards = RewardImage.Node;
        UpdateUI();
    }

    public List<RewardEntity> GetActiveRewards() => _eventEntity?.ActiveRewards ?? _boardEntity?.User.ActiveRewards ?? [];

    public RewardEntity? GetTopMostReward() => GetActiveRewards().LastOrDefault();

    public void UpdateUI()
    {
        ParentView.SetActive(HoldsItem);
        UpdateRoom();
        ShowTopItem();
    }

    /// <summary>Nothing lies here any more.</summary>
    public void Close()
    {
        ParentView.SetActive(false);
        SetRoomTaken(false);
    }

    public void RewardUIClicked()
    {
        if (
            GameState is SceneController.State.GAMEPLAY_PAUSED or SceneController.State.NON_INITIALIZED
            || GetTopMostReward() is not { } top
            || GetItem(top) is not { } item
        )
            return;
        if (item.IsSpawnableFromRewardArea())
            ThrowOntoBoard(top, item);
        else if (item.IsCardCollectionItem())
            TaskServices
                .Handlers<INonSpawnableBoardItemHandler>()
                .ForEach(handler => handler.OnNonSpawnableBoardItemClick(item.ToItemInfo()));
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        Button.Clicked += RewardUIClicked;
        StartArrow();
    }

    /// <summary>While an item is still flying here the area only takes its room; the picture changes when it lands.</summary>
    private void UpdateRoom()
    {
        ArrangeRewardAnimation(HoldsItem, isCameraChange: false);
        SetRoomTaken(HoldsItem);
    }

    private void SetRoomTaken(bool isTaken)
    {
        if (isTaken)
            SetDefaultSize();
        else
            SetZeroSize();
        RewardImage.Node.SetActive(isTaken);
        NotificationBadge.SetNotificationState(isTaken, isText: true);
        _rewardsControllerDouble?.SetSize();
        EventBus<BoardEvent.UpdateScrollableUI>.Raise(new());
    }

    private BoardItemData? GetItem(RewardEntity? reward) => reward == null ? null : _boardData.GetExactItemData(reward.ToItemInfo());

    private void ThrowOntoBoard(RewardEntity reward, BoardItemData item)
    {
        // What still flies to a customer has left the record, but not its cell.
        if (CurrentGame.ShownBoard?.IsFull() != false)
        {
            MasterController.Instance?.CommonFactoryService.WarningTextFactory.ThrowWarningBoard(
                ItemController.WarningType.BOARD_FULL,
                Button.Node.WorldPosition
            );
            LogManager.Log("Board is full");
            return;
        }
        var entity = ItemEntityFactory.Make(reward.ToItemInfo().AsHeld(), reward.RewardHistoryEntity);
        EventBus<BoardEvent.RemoveFromRewardUI>.Raise(new(entity, item));
        CurrentGame.ShownBoard?.SellButtonController?.ResetButtons();
        RemoveTopItemFromRewardArea(item);
    }

    private void RemoveTopItemFromRewardArea(BoardItemData item)
    {
        EventBus<ReportEvent.RewardGet>.Raise(new(_boardEntity!, item));
        if (GetActiveRewards() is not [.., var top] rewards)
            return;
        rewards.RemoveAt(rewards.Count - 1);
        // The board has just saved the item on its cell; without this save a restart would hand it out again.
        EventBusRaiser.SaveBoard();
        ShowTopItem();
        if (rewards.Count == 0)
            Close();
        SlowCloseRewardLoop();
    }

    private void ShowTopItem()
    {
        if (GetItem(GetTopMostReward()) is not { } item)
            return;
        RewardImage.Sprite = item.Image;
        NotificationBadge.SetNotificationText(GetActiveRewards().Count);
    }
}
