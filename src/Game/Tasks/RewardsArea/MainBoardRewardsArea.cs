/*
 * Joins the rewards area and the makeover icon into one strip element that keeps its size while
 * either part shows. Initialize sets up or collapses the area and then decides on the icon. Later,
 * a completed makeover or a level change decides again at once, while a coin change sets a flag
 * and waits for an idle strip. SetMakeoverIconVisible applies the result, resizes the element and
 * tells the strip.
 */
namespace RibbonRoom;

/// <summary>The first element of the main board's strip: the rewards area, with the icon for an affordable makeover above it.</summary>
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
    /// <summary>
    /// Stays set from a coin change until UpdateMakeoverIcon next runs, so a change during a busy
    /// strip isn't lost.
    /// </summary>
    private bool _haveCoinsChanged;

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

    public void SetMakeoverIconVisible(bool isVisible)
    {
        // Has to come before SetVisible: the icon's old state tells a new appearance, which is
        // reported, from a repeated call.
        if (isVisible && !IsMakeoverIconVisible)
            EventBusRaiser.ReportElementShown(ReportEvents.ScreenElement.BoardMetaTaskIcon);
        AffordableMakeoverIcon.SetVisible(isVisible);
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
        _haveCoinsChanged |= e.SetID == (int)CollectableType.Coin;
        UpdateEveryFrame();
    }

    public void OnEvent(MetaEvents.MetaTaskCompleted e) => UpdateMakeoverIcon();

    public void OnEvent(MetaEvents.MetaLevelChanged e) => UpdateMakeoverIcon();

    /// <summary>Shows the makeover icon if the player can afford a makeover.</summary>
    public void UpdateMakeoverIcon()
    {
        _haveCoinsChanged = false;
        if (_boardEntity == null)
            return;
        var makeovers = _boardData.MetaData?.GetActiveTasks(_boardEntity.Meta) ?? [];
        // A price equal to the player's coins is enough: 100 coins show the icon for makeovers at
        // 120 and 100, but hide it for 120 alone or for an empty list.
        SetMakeoverIconVisible(makeovers.Exists(makeover => makeover.CoinAmount <= _boardEntity.User.Coin));
    }

    // The icon waits until no customer is leaving. Otherwise it would move the next done button away from the pointer.
    protected override void UpdateEveryFrame()
    {
        // While the strip is busy, or absent, the flag stays set and the next frame asks again.
        if (_haveCoinsChanged && Node.GetComponentInParents<TaskStripController>() is { IsIdle: true })
            UpdateMakeoverIcon();
    }
}
