namespace RibbonRoom;

public partial class RewardsAreaController
{
    private const float IdleSecondsBeforeEmptyAreaCollapses = 1;

    private bool _hasPlayerEmptiedArea;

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

    private void MoveRewardToBoard(WonItemEntity reward, BoardItemData item)
    {
        // Checks the cells on the screen instead of the save, because an item that is flying to a customer is no longer saved, but still
        // takes up its cell.
        if (CurrentGame.ShownBoard?.Grid.PickFreePosition() is not { } position)
        {
            ShowBoardFullWarning();
            return;
        }
        var entity = reward.MoveToBoard(_board!, _boardData!, position);

        EventRaiser.RequestPlayerDataSave();
        EventBus<BoardEvents.PutRewardOnBoard>.Raise(new(entity, item));
        Log.RunAndLogErrors(() => CurrentGame.ShownBoard?.LastSale.EndUndoPeriod());
        EventBus<AnalyticsEvents.RewardTakenFromRewardsArea>.Raise(new(CurrentGame.Player!, item));
        ShowNextItemOnTopOfStack();
    }

    private void ShowBoardFullWarning()
    {
        CurrentGame.WarningTexts.ShowWarningOfType(BoardWarningType.BOARD_FULL, Button.Node.WorldPosition);
        LogManager.Log("Board is full");
    }

    // The space of the empty area stays for a moment. Otherwise the next tap of a player who taps fast would hit the makeover icon or a
    // task card, which take the area's place.
    protected override void UpdateEveryFrame()
    {
        if (!_hasPlayerEmptiedArea || GameRoot.Instance?.PointerPressTracker.IsIdleForSeconds(IdleSecondsBeforeEmptyAreaCollapses) == false)
            return;
        _hasPlayerEmptiedArea = false;
        if (!HasRewardItem)
            HideAndCollapseArea();
    }

    private void ShowNextItemOnTopOfStack()
    {
        ShowItemOnTopOfStack();
        _hasPlayerEmptiedArea = GetRewardsAreaItems().Count == 0;
        if (_hasPlayerEmptiedArea)
            ContentNode.SetActive(false);
        RestartRewardPulse();
    }
}
