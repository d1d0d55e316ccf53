namespace RibbonRoom;

// Brings the record into line when the player comes under another balance.
public sealed partial class MasterController
{
    private const int LastSkippedTutorialStep = 126;

    private bool _isInventoryOfferShown;
    private bool _isEventInventoryOfferShown;

    /// <summary>The repair of the XP after a rollout waits for the next change of screen.</summary>
    public bool IsRolloutXpFixPending { get; private set; }

    public bool IsInventoryOfferShown(bool isEvent) => isEvent ? _isEventInventoryOfferShown : _isInventoryOfferShown;

    public void SetInventoryOfferShown(bool isEvent)
    {
        if (isEvent)
            _isEventInventoryOfferShown = true;
        else
            _isInventoryOfferShown = true;
    }

    public async Task UpdateSaveForSameBalanceGroup()
    {
        var record = await WaitForFinalSave();
        RemoveObsoleteCollectionItems().FireAndForget();
        StartSaveUpload(record);
        LogManager.LogAlways("Regular state check done.");
        EventBusRaiser.SaveBoard();
    }

    /// <summary>Only a player who had no balance group before is reset; a move between two groups changes nothing in the record.</summary>
    public async Task UpdateSaveForNewBalanceGroup(int oldGroup)
    {
        var record = await WaitForFinalSave();
        if (oldGroup < 1)
            ResetSaveForFirstBalanceGroup(record);
        StartSaveUpload(record);
        ConfigClient.IsBalanceGroupChangeApplied = true;
        LogManager.LogAlways("Balance group change processed: ");
        // At once, though no board may be built yet: she is reset only once.
        SaveBoardEntity(record);
    }

    public void FixMissingXp(BoardTaskData boardTaskData, LevelData levelData, bool isCameraChange)
    {
        if (!isCameraChange)
        {
            boardTaskData.AdaptToNewBalanceGroup(BoardEntity, levelData);
            return;
        }

        boardTaskData.ClampXpToLevelRange(BoardEntity, levelData, BoardEntity.User.TotalXP);
        var addedXP = boardTaskData.CalculateMissingXp(levelData, BoardEntity);
        var hasGeneratedLevels = BoardEntity.BoardTask is { DynamicTaskEnabled: true } or { DynamicXpFromLevel: >= 1 };
        // Generated levels may take less than the table says, so nothing was lost: only the sum is brought up to the table's.
        if (addedXP > 0 && hasGeneratedLevels)
        {
            BoardEntity.User.TotalXP += addedXP;
            EventBusRaiser.SaveBoard();
        }
        else if (addedXP > 0)
        {
            EventBus<ReportEvents.MissingXpGranted>.Raise(new(BoardEntity, addedXP));
            BoardEntity.User.AddToTotalXP(levelData, addedXP);
            EventBus<ReportEvents.XpReceived>.Raise(new(BoardEntity, addedXP, ReportEvents.ReasonPrefix.FixMissingXP.Value));
        }
        if (!IsRolloutXpFixPending)
            return;
        IsRolloutXpFixPending = false;
        EventBus<BoardEvents.FillTasksAfterXpBalanceChange>.Raise(new());
    }

    private async Task<BoardEntity> WaitForFinalSave()
    {
        if (!_isSaveFinal || _boardEntity == null)
            LogManager.LogAlways("Board entity or data is not set yet, waiting.");
        await Async.WaitUntil(() => _isSaveFinal && _boardEntity != null, DestroyToken);
        BoardEntity.User.BalanceTestEntity?.RolloutUser = true;
        return BoardEntity;
    }

    // The balance is resolved before the album's handler exists.
    private async Task RemoveObsoleteCollectionItems()
    {
        await Async.WaitUntil(() => IsInitializationFinished, DestroyToken);
        ItemCollectionHandler.Current?.RemoveObsoleteItems();
    }

    private void ResetSaveForFirstBalanceGroup(BoardEntity boardEntity)
    {
        var user = boardEntity.User;
        var balance = BalanceConfig.GetActiveBalanceValues();
        _isRolloutNoticeDue = true;
        IsRolloutXpFixPending = true;
        FixMissingXp(balance.BalanceBoardTaskConfig.BoardTaskData, balance.BalanceLevelRewardConfig.LevelData, isCameraChange: false);

        boardEntity.RemoveOrdinaryActiveTasks();
        user.EndlessTreasureIndex = user.EndlessTreasureFashionIndex = 0;
        RemoveObsoleteCollectionItems().FireAndForget();
        boardEntity.Meta.PurchasedItemEntities?.RemoveAll(purchase =>
            IAPPackagesConfig.PackageIdsHiddenFromFirstBalanceGroup.Contains(purchase.ID)
        );
        var earlySteps = Enumerable.Range(1, LastSkippedTutorialStep).Select(step => (TutorialStepId)step);
        foreach (var step in earlySteps.Except([TutorialStepId.NewCharacterSpeaks, TutorialStepId.CharacterLovesRoom]))
            boardEntity.CompleteTutorialStep(step);
        user.PiggyBankEntity?.EmptySafe();
        user.RewardedAdEntity?.Reset();
        user.CurrentEnergyPriceIndex = 0;
        ResetSeasonPointsToPhaseStart().FireAndForget();
    }

    // The balance may come before there is a season.
    private async Task ResetSeasonPointsToPhaseStart()
    {
        await Async.WaitUntil(() => CurrentGame.Season != null, DestroyToken);
        CurrentGame.Season!.ResetPointsToPhaseStart();
        StartSaveUpload(BoardEntity);
        LogManager.LogAlways("Balance Rollout for season pass");
    }
}
