namespace RibbonRoom;

public partial class RewardsAreaController
{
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
        bool hasBoardSpace = CurrentGame.ShownBoard?.IsFull() == false;
        if (!hasBoardSpace)
        {
            ShowBoardFullWarning();
            return;
        }
        var entity = ItemEntityFactory.Create(reward.ToItemInfo().ToSavedItem(), reward.RewardHistoryEntity);
        EventBus<BoardEvents.PutRewardOnBoard>.Raise(new(entity, item));
        CurrentGame.ShownBoard?.SellButtonController?.HideUndoButtonAnimated();
        EventBus<AnalyticsEvents.RewardTakenFromRewardsArea>.Raise(new(_playerSave!, item));
        RemoveItemOnTopOfStack();
    }

    private void ShowBoardFullWarning()
    {
        GameRoot.Instance?.CrossSceneViewPool.WarningTextPresenter.ShowWarningOfType(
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
        EventRaiser.RequestPlayerDataSave();
        ShowItemOnTopOfStack();
        if (rewards.Count == 0)
            HideAndCollapseArea();
        RestartRewardPulse();
    }
}
