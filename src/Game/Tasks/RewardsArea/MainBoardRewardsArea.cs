namespace RibbonRoom;

/// <summary>The main board's first strip element: the rewards area, and above it the way to an affordable makeover.</summary>
public class MainBoardRewardsArea
    : TaskStripElement,
        IEventReceiver<EntityUpdateEvents.CurrencyChanged>,
        IEventReceiver<MetaEvents.MetaTaskCompleted>,
        IEventReceiver<MetaEvents.MetaLevelChanged>
{
    public RewardsAreaController RewardsAreaController = null!;
    public AffordableMakeoverIcon AffordableMakeoverIcon = null!;

    private BoardEntity? _boardEntity;
    private BoardData _boardData = null!;
    private bool _hasCoinsChanged;

    public bool IsRewardsAreaVisible => RewardsAreaController.TakesSpace;

    public bool IsMakeoverIconVisible => AffordableMakeoverIcon.Node.Active;

    public void Initialize(BoardEntity boardEntity, BoardData boardData)
    {
        _boardEntity = boardEntity;
        _boardData = boardData;
        RewardsAreaController.IsAreaDisabled = !boardData.ShowRewardsController;
        if (boardData.ShowRewardsController)
            RewardsAreaController.Initialize(boardEntity, boardData, eventEntity: null, this);
        else
            RewardsAreaController.CollapseArea();
        UpdateMakeoverIcon();
    }

    public void ShowMakeoverIcon(bool show)
    {
        if (show && !IsMakeoverIconVisible)
            EventBusRaiser.ReportElementShown(ReportEvents.ScreenElement.BoardMetaTaskIcon);
        AffordableMakeoverIcon.SetVisible(show);
        UpdateSize();
        EventBus<BoardEvents.UpdateTaskStrip>.Raise(new());
    }

    public bool IsAnyPartVisible() => IsRewardsAreaVisible || IsMakeoverIconVisible;

    public void UpdateSize()
    {
        if (IsAnyPartVisible())
            RestoreDefaultSize();
        else
            CollapseSize();
    }

    public override void OnRemoving() => AffordableMakeoverIcon.NotificationBadge.HideBadge();

    public void OnEvent(EntityUpdateEvents.CurrencyChanged e)
    {
        _hasCoinsChanged |= e.SetID == (int)CollectableType.Coin;
        UpdateTick();
    }

    public void OnEvent(MetaEvents.MetaTaskCompleted e) => UpdateMakeoverIcon();

    public void OnEvent(MetaEvents.MetaLevelChanged e) => UpdateMakeoverIcon();

    /// <summary>The way to a makeover is shown while the player can afford one.</summary>
    public void UpdateMakeoverIcon()
    {
        _hasCoinsChanged = false;
        if (_boardEntity == null)
            return;
        var makeovers = _boardData.MetaData?.GetActiveTasks(_boardEntity.Meta) ?? [];
        ShowMakeoverIcon(makeovers.Exists(makeover => makeover.CoinAmount <= _boardEntity.User.Coin));
    }

    // While a customer is served the next "Done!" stays under the pointer: the icon comes as the row closes up.
    protected override void UpdateTick()
    {
        if (_hasCoinsChanged && Node.GetComponentInParents<TaskStripController>() is { IsIdle: true })
            UpdateMakeoverIcon();
    }
}
