namespace RibbonRoom;

/// <summary>The area on the strip that stores the player's reward items as a stack. A tap moves the top item to the board.</summary>
public partial class RewardsAreaController : TaskStripEntry
{
    public Picture RewardImage = null!;
    public Node ContentNode = null!;
    public Button Button = null!;
    public SimpleNotificationBadge NotificationBadge = null!;

    private ISavedBoard? _board;
    private BoardData _boardData = null!;
    private RewardsAreaAndMakeoverIcon? _mainBoardRewardsArea;

    /// <summary>True if the area ignores the events that would update it.</summary>
    public bool IsAreaDisabled { get; set; }

    private bool HasRewardItem => GetItemDataOfReward(GetItemOnTopOfStack()) != null;

    public void Initialize(ISavedBoard board, BoardData boardData, RewardsAreaAndMakeoverIcon? mainBoardRewardsArea)
    {
        _board = board;
        _boardData = boardData;
        _mainBoardRewardsArea = mainBoardRewardsArea;
        CurrentGame.RewardFlights.FlightTargets.BoardRewardsArea = RewardImage.Node;
        UpdateRewardsArea();
    }

    public List<WonItemEntity> GetRewardsAreaItems() => _board?.RewardsAreaItems ?? [];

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
        CurrentGame.TaskStrip?.UpdatePlaces();
    }

    private BoardItemData? GetItemDataOfReward(WonItemEntity? reward) =>
        reward == null ? null : _boardData.GetItemData(reward.ToItemInfo());

    private void ShowItemOnTopOfStack()
    {
        if (GetItemDataOfReward(GetItemOnTopOfStack()) is not { } item)
            return;
        RewardImage.Sprite = item.Image;
        NotificationBadge.SetBadgeText(GetRewardsAreaItems().Count);
    }
}
