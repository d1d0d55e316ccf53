namespace RibbonRoom;

// Brings the record into line when the player comes under another balance.
public sealed partial class MasterController
{
    private const int LastTutorialStepOfRollout = 126;

    private bool _inventoryOfferShown;
    private bool _inventoryOfferShownForBoardEvent;

    /// <summary>The repair of the XP after a rollout waits for the next change of screen.</summary>
    public bool WaitingRolloutXPFix { get; private set; }

    public bool IsInventoryOfferShown(bool isEvent) => isEvent ? _inventoryOfferShownForBoardEvent : _inventoryOfferShown;

    public void SetInventoryOfferShown(bool isEvent) => (isEvent ? ref _inventoryOfferShownForBoardEvent : ref _inventoryOfferShown) = true;

    public async Task ProcessRegularCheck()
    {
        var record = await WaitForRolloutUser();
        ProcessBalanceForItemCollection().Forget();
        SaveDataToCloud(record);
        LogManager.LogToAll("Regular state check done.");
        EventBusRaiser.SaveBoard();
    }

    /// <summary>Only a player who had no balance group before is reset; a move between two groups changes nothing in the record.</summary>
    public async Task ProcessBalanceGroupChange(int oldGroup)
    {
        var record = await WaitForRolloutUser();
        if (oldGroup < 1)
            ResetForFirstBalance(record);
        SaveDataToCloud(record);
        ConfigClient.BalanceRolloutChecked = true;
        LogManager.LogToAll("Balance group change processed: ");
        // At once, though no board may be built yet: she is reset only once.
        SaveBoardEntity(record);
    }

    public void FixMissingXp(BoardTaskData boardTaskData, LevelData levelData, bool cameraChange)
    {
        if (!cameraChange)
        {
            boardTaskData.ArrangeRolloutXp(BoardEntity, levelData);
            return;
        }

        boardTaskData.FixTotalXpAndLevelXp(BoardEntity, levelData, BoardEntity.User.TotalXP);
        var addedXP = boardTaskData.FindMissingXpBecauseOfUnknownIssues(levelData, BoardEntity);
        // Generated levels may take less than the table says, so nothing was lost: only the sum is brought up to the table's.
        if (addedXP > 0 && BoardEntity.BoardTask is { DynamicTaskEnabled: true } or { DynamicXpFromLevel: >= 1 })
        {
            BoardEntity.User.TotalXP += addedXP;
            EventBusRaiser.SaveBoard();
        }
        else if (addedXP > 0)
        {
            EventBus<ReportEvent.MissingXPFix>.Raise(new(BoardEntity, addedXP));
            BoardEntity.User.AddToTotalXP(levelData, addedXP);
            EventBus<ReportEvent.XPGet>.Raise(new(BoardEntity, addedXP, ReportEvent.TriggerPrefix.FixMissinXP.Value));
        }
        if (!WaitingRolloutXPFix)
            return;
        WaitingRolloutXPFix = false;
        EventBus<BoardEvent.FillUpcomingTasksAfterXPRollout>.Raise(new());
    }

    private async Task<BoardEntity> WaitForRolloutUser()
    {
        if (!_isRecordFinal || _boardEntity == null)
            LogManager.LogToAll("Board entity or data is not set yet, waiting.");
        await Async.Until(() => _isRecordFinal && _boardEntity != null, Life);
        BoardEntity.User.BalanceTestEntity?.RolloutUser = true;
        return BoardEntity;
    }

    // The balance is resolved before the album's handler exists.
    private async Task ProcessBalanceForItemCollection()
    {
        await Async.Until(() => IsMasterControllerInitCompletelyFinished, Life);
        ItemCollectionHandler.Current?.ClearRemovedSeenItems();
    }

    private void ResetForFirstBalance(BoardEntity record)
    {
        var user = record.User;
        var balance = BalanceConfig.GetBalanceConfig();
        _isRolloutNoticeDue = true;
        WaitingRolloutXPFix = true;
        FixMissingXp(balance.BalanceBoardTaskConfig.BoardTaskData, balance.BalanceLevelRewardConfig.LevelData, cameraChange: false);

        record.ClearNonSpecialActiveTasksDangerousOperation();
        user.EndlessTreasureIndex = user.EndlessTreasureFashionIndex = 0;
        ProcessBalanceForItemCollection().Forget();
        record.Meta.PurchasedItemEntities?.RemoveAll(purchase => IAPPackagesConfig.NotForFirstGroup.Contains(purchase.ID));
        var lessons = Enumerable.Range(1, LastTutorialStepOfRollout).Select(step => (TutorialIndex)step);
        foreach (var step in lessons.Except([TutorialIndex.NewCharacterSpeaks, TutorialIndex.CharacterLovesRoom]))
            record.AddToCompletedTutorials(step);
        user.PiggyBankEntity?.Reset();
        user.RewardedAdEntity?.Reset();
        user.CurrentEnergyPriceIndex = 0;
        ResumeSeasonForBalance().Forget();
    }

    // The balance may come before there is a season.
    private async Task ResumeSeasonForBalance()
    {
        await Async.Until(() => CurrentGame.Season != null, Life);
        CurrentGame.Season!.BeginPhaseAnew();
        SaveDataToCloud(BoardEntity);
        LogManager.LogToAll("Balance Rollout for season pass");
    }
}
