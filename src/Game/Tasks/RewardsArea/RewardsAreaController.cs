namespace RibbonRoom;

/// <summary>The area on the strip that stores the player's reward items as a stack. A tap moves the top item to the board.</summary>
public partial class RewardsAreaController : TaskStripEntry
{
    public Picture RewardImage = null!;
    public Node ContentNode = null!;
    public Button Button = null!;
    public SimpleNotificationBadge NotificationBadge = null!;

    private PlayerSave? _playerSave;
    private BoardData _boardData = null!;
    private BoardWeekEntity? _boardWeekEntity;
    private RewardsAreaAndMakeoverIcon? _mainBoardRewardsArea;

    /// <summary>True if the area ignores the events that would update it.</summary>
    public bool IsAreaDisabled { get; set; }

    private bool HasRewardItem => GetItemDataOfReward(GetItemOnTopOfStack()) != null;

    public void Initialize(
        PlayerSave playerSave,
        BoardData boardData,
        BoardWeekEntity? boardWeekEntity,
        RewardsAreaAndMakeoverIcon? mainBoardRewardsArea
    )
    {
        _playerSave = playerSave;
        _boardData = boardData;
        _boardWeekEntity = boardWeekEntity;
        _mainBoardRewardsArea = mainBoardRewardsArea;
        GameRoot.Instance?.RewardFlights.FlightTargets.BoardRewardsArea = RewardImage.Node;
        UpdateRewardsArea();
    }

    public List<WonItemEntity> GetRewardsAreaItems() => _boardWeekEntity?.ActiveRewards ?? _playerSave?.User.ActiveRewards ?? [];

    public WonItemEntity? GetItemOnTopOfStack() => GetRewardsAreaItems().LastOrDefault();

    public void UpdateRewardsArea()
    {
        ContentNode.SetActive(HasRewardItem);
        ReserveSpaceIfPlayerHasReward();
        ShowItemOnTopOfStack();
    }

    /// <summary>Hides the area and removes its space, because it is empty.</summary>
    public void HideAndCollapseArea()
    {
        ContentNode.SetActive(false);
        SetSpaceReserved(false);
    }

    public void OnRewardClicked()
    {
        if (SceneState is BoardSceneController.State.GAMEPLAY_PAUSED or BoardSceneController.State.NON_INITIALIZED)
            return;
        var topReward = GetItemOnTopOfStack();
        var item = GetItemDataOfReward(topReward);
        if (topReward == null || item == null)
            return;
        if (item.CanMoveFromRewardsAreaToBoard())
            MoveRewardToBoard(topReward, item);
        else if (item.IsCardAlbumItem())
            FeaturesUsedByTasks
                .GetFeatureHandlers<IFeatureWithRewardsAreaItems>()
                .ForEach(handler => handler.OnRewardsAreaItemClicked(item.ToItemInfo()));
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        Button.Clicked += OnRewardClicked;
        StartArrowAnimation();
    }

    /// <summary>Reserves space for the area if the player has a reward, even if the item is still flying to the area.</summary>
    private void ReserveSpaceIfPlayerHasReward()
    {
        SetRewardPulsing(HasRewardItem, isImmediate: false);
        SetSpaceReserved(HasRewardItem);
    }

    private void SetSpaceReserved(bool isReserved)
    {
        if (isReserved)
            RestoreDefaultSize();
        else
            CollapseToZeroSize();
        RewardImage.Node.SetActive(isReserved);
        NotificationBadge.SetBadgeShown(isReserved, showsText: true);
        _mainBoardRewardsArea?.UpdateSize();
        EventBus<BoardEvents.UpdateTaskStrip>.Raise(new());
    }

    private BoardItemData? GetItemDataOfReward(WonItemEntity? reward) =>
        reward == null ? null : _boardData.GetItemDataWithExactSetId(reward.ToItemInfo());

    private void MoveRewardToBoard(WonItemEntity reward, BoardItemData item)
    {
        // Checks the cells on the screen instead of the save, because an item that is flying to a customer is no longer saved, but still
        // takes up its cell.
        bool hasBoardSpace = CurrentGame.ShownBoard?.IsFull() == false;
        if (!hasBoardSpace)
        {
            ShowBoardFullWarning();
            return;
        }
        var entity = ItemEntityFactory.Create(reward.ToItemInfo().ToArchivedItemInfoIfArchived(), reward.RewardHistoryEntity);
        EventBus<BoardEvents.PutRewardOnBoard>.Raise(new(entity, item));
        CurrentGame.ShownBoard?.SellButtonController?.HideUndoButtonAnimated();
        EventBus<AnalyticsEvents.RewardTakenFromRewardsArea>.Raise(new(_playerSave!, item));
        RemoveItemOnTopOfStack();
    }

    private void ShowBoardFullWarning()
    {
        GameRoot.Instance?.CrossSceneViewPool.WarningTextFactory.ShowWarningOfType(
            ItemController.BoardWarningType.BOARD_FULL,
            Button.Node.WorldPosition
        );
        LogManager.Log("Board is full");
    }

    private void RemoveItemOnTopOfStack()
    {
        var rewards = GetRewardsAreaItems();
        if (rewards.Count == 0)
            return;
        rewards.RemoveAt(rewards.Count - 1);
        // Saves again. The last save contains the item both on the board and in the rewards, so after a restart the player would have it
        // twice.
        EventBusRaiser.SavePlayerData();
        ShowItemOnTopOfStack();
        if (rewards.Count == 0)
            HideAndCollapseArea();
        RestartRewardPulse();
    }

    private void ShowItemOnTopOfStack()
    {
        if (GetItemDataOfReward(GetItemOnTopOfStack()) is not { } item)
            return;
        RewardImage.Sprite = item.Image;
        NotificationBadge.SetBadgeText(GetRewardsAreaItems().Count);
    }
}
