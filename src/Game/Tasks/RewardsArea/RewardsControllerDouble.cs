/*
 * Joins the rewards panel and the makeover icon into one strip element whose size follows what is
 * visible. Initialize stores the board, sets up or closes the rewards panel, then calls
 * UpdateMetaTask, which compares the player's coins with the active makeover tasks and passes the
 * result to ShowMetaTask. Completed tasks and meta level changes run that check at once. A coin
 * change only sets a flag, and UpdateTick runs the check when the strip is at rest.
 */
namespace RibbonRoom;

/// <summary>The main board's first strip element: the rewards area, and above it the way to an affordable makeover.</summary>
public class RewardsControllerDouble
    : ScrollableItem,
        IEventReceiver<EntityUpdateEvent.CurrencyUpdate>,
        IEventReceiver<MetaEvent.MetaTaskCompleted>,
        IEventReceiver<MetaEvent.MetaLevelUpdate>
{
    public RewardsController RewardsController = null!;
    public MetaTaskBoardIcon MetaTaskBoardIcon = null!;

    private BoardEntity? _boardEntity;
    private BoardData _boardData = null!;
    private bool _hasCoinsChanged;

    public bool IsRewardsControllerActive => RewardsController.IsVisible;

    public bool IsMetaTaskActive => MetaTaskBoardIcon.Node.Active;

    public void Initialize(BoardEntity boardEntity, BoardData boardData)
    {
        (_boardEntity, _boardData) = (boardEntity, boardData);
        RewardsController.IsRewardsControllerDisabled = !boardData.ShowRewardsController;
        if (boardData.ShowRewardsController)
            RewardsController.Initialize(boardEntity, boardData, eventEntity: null, this);
        else
            RewardsController.Close();
        UpdateMetaTask();
    }

    public void ShowMetaTask(bool show)
    {
        // The test comes before Show, so a repeated call with true on an icon that is already
        // active reports nothing.
        if (show && !IsMetaTaskActive)
            EventBusRaiser.ReportElementShown(ReportEvent.ElementShownObjects.BoardMetaTaskIcon);
        MetaTaskBoardIcon.Show(show);
        SetSize();
        EventBus<BoardEvent.UpdateScrollableUI>.Raise(new());
    }

    public bool IsAnyControllerVisible() => IsRewardsControllerActive || IsMetaTaskActive;

    public void SetSize()
    {
        if (IsAnyControllerVisible())
            SetDefaultSize();
        else
            SetZeroSize();
    }

    public override void CloseItem() => MetaTaskBoardIcon.NotificationBadge.StopNotification();

    public void OnEvent(EntityUpdateEvent.CurrencyUpdate e)
    {
        // Once set, the flag survives updates of other currencies until UpdateMetaTask clears it.
        // The direct UpdateTick call lets a strip at rest react at once.
        _hasCoinsChanged |= e.SetID == (int)CollectableType.Coin;
        UpdateTick();
    }

    public void OnEvent(MetaEvent.MetaTaskCompleted e) => UpdateMetaTask();

    public void OnEvent(MetaEvent.MetaLevelUpdate e) => UpdateMetaTask();

    /// <summary>The way to a makeover is shown while the player can afford one.</summary>
    public void UpdateMetaTask()
    {
        _hasCoinsChanged = false;
        // Before Initialize there is no board and nothing changes. An equal price counts as
        // affordable: if the cheapest task costs 300, the icon shows at 300 coins but not at 299.
        // Missing MetaData hides it.
        if (_boardEntity is { } board)
            ShowMetaTask(
                _boardData.MetaData?.GetActiveMetaTaskItems(board.Meta).Exists(task => task.CoinAmount <= board.User.Coin) ?? false
            );
    }

    // While a customer is served the next "Done!" stays under the pointer: the icon comes as the row closes up.
    protected override void UpdateTick()
    {
        if (_hasCoinsChanged && Node.GetInParents<BoardScrollableAreaController>() is { IsAtRest: true })
            UpdateMetaTask();
    }
}
