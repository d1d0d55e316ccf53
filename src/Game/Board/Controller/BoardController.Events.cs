/*
 * Receives events and overridden board calls and passes them to the helper that does the work,
 * such as Grid for cells, Merger for merges, Mover for drags and moves, and SpawnerControl for the
 * regular updates. Little is decided here, so a change of behavior usually belongs in the helper.
 * The exception is the return from a pause, which is handled in place: unlimited energy is resumed
 * if nothing else will do it, and the player data is saved one frame later.
 */
namespace RibbonRoom;

public partial class BoardController
    : IEventReceiver<BoardEvents.BoosterTargetingChanged>,
        IEventReceiver<CustomerTaskEvents.PlayerOrEventLevelUpStarted>,
        IEventReceiver<CustomerTaskEvents.PlayerOrEventLevelUpFinished>,
        IEventReceiver<BoardEvents.PutRewardOnBoard>,
        IEventReceiver<ScreenChangeEvents.ScreenChangeStarted>,
        IEventReceiver<ItemClicked>,
        IEventReceiver<LockedItemClicked>,
        IEventReceiver<BoardEvents.AppPauseChanged>,
        IEventReceiver<BoardEvents.SpawnerStateChanged>
{
    public void OnEvent(BoardEvents.BoosterTargetingChanged e) => BoosterTargeting.Update(e);

    public override float BoardDiagonalLength => Grid.BoardDiagonalLength;

    /// <summary>
    /// Before initialization the answer is false, and the grid is not searched.
    /// </summary>
    public bool IsAnyMergeHintAvailable() => IsInitialized && MergeHintController.FindMergeHintsOnBoard(Grid.Positions).Count > 0;

    public override ItemControllerBase? FindItemOnCell(CellControllerBase cell) => Grid.FindItemOnCell(cell);

    public override CellControllerBase? FindNearestFreeCell(Node from) => Grid.FindNearestFreeCell(from);

    /// <summary>
    /// Start and finish must come in pairs, because the marks keep the level-up state until the
    /// finish event resets it.
    /// </summary>
    public void OnEvent(CustomerTaskEvents.PlayerOrEventLevelUpStarted e) => ItemMarks.SetLevelUpInProgress(true);

    public void OnEvent(CustomerTaskEvents.PlayerOrEventLevelUpFinished e)
    {
        // The level-up state ends before the boxes open. The opening runs as a separate task, so
        // this handler returns without waiting for it.
        ItemMarks.SetLevelUpInProgress(false);
        CloudAndBoxOpener.OpenBoxesUnlockedByEventLevel().FireAndForget();
    }

    /// <summary>
    /// The caller gets no task back and cannot tell when the opening has finished.
    /// </summary>
    public void OpenCloud(BoardCloud cloud) => CloudAndBoxOpener.OpenCloud(cloud).FireAndForget();

    /// <summary>Shows how energy that was bought or won on the board flies to its counter.</summary>
    public void FlyEnergyToCounter(int amount, Vector2 startPosition) =>
        CurrencyCollector.FlyCurrencyToCounter(
            CurrencyCollector.GetLevelOneCurrencyItem(BoardData.EnergySetID),
            startPosition,
            BoardData.TaskRewardCount,
            amount
        );

    /// <summary>
    /// The item flies in from the reward image. If the task strip or its rewards area is missing,
    /// the start node is null.
    /// </summary>
    public void OnEvent(BoardEvents.PutRewardOnBoard e) =>
        Placer.ShowItemFromOutside(e.ItemEntity, ItemOrigin.Won, ScreenParts.TaskStrip?.RewardsAreaController?.RewardImage.Node);

    public override BoardItemData? GetMergedItemData(ItemControllerBase candidateItem) => Merger.GetMergedItemData(candidateItem);

    /// <summary>
    /// The caller passes the merged item's data, which GetMergedItemData supplies for a candidate,
    /// so the merge itself does not look it up again here.
    /// </summary>
    public override void MergeItemInto(ItemControllerBase item, ItemControllerBase target, BoardItemData merged) =>
        Merger.MergeItemInto(item, target, merged);

    public override void OnMergeStarted(ItemControllerBase item, ItemControllerBase target) => Merger.OnMergeStarted(item, target);

    public override void MoveItem(ItemControllerBase item, CellControllerBase cell) => Mover.MoveItem(item, cell);

    public override void SwapItems(ItemControllerBase item, ItemControllerBase other) => Mover.SwapItems(item, other);

    public override void ReturnItemToCell(ItemControllerBase reverted) => Mover.ReturnItemToCell(reverted);

    public override void OnItemDragStarted(ItemControllerBase item) => Mover.OnItemDragStarted(item);

    public override void OnItemDragged(ItemControllerBase item) => Mover.OnItemDragged(item);

    public override void OnItemDragStopped(ItemControllerBase item) => Mover.OnItemDragStopped(item);

    /// <summary>
    /// This runs when a screen change starts, not when it ends, and for any target screen, as the
    /// event's content is not read.
    /// </summary>
    public void OnEvent(ScreenChangeEvents.ScreenChangeStarted e) => MissingPointsAndSpawners.Restore();

    /// <summary>
    /// Clicks on normal and locked items arrive as separate events, so each kind has its own path
    /// in ItemClicks.
    /// </summary>
    public void OnEvent(ItemClicked e) => ItemClicks.ClickItem(e.Item);

    public void OnEvent(LockedItemClicked e) => ItemClicks.ClickLockedItem(e.Item);

    public override void SelectItemWithoutFrame(ItemControllerBase item) => Selection.SelectItemWithoutFrame(item);

    /// <summary>
    /// The event's content is ignored: a change of one spawner leads to a general update of the
    /// indicators.
    /// </summary>
    public void OnEvent(BoardEvents.SpawnerStateChanged e) => SpawnerControl.UpdateSpawnerIndicators();

    public void OnEvent(BoardEvents.AppPauseChanged e)
    {
        // A failure while resuming energy is logged and must not prevent the save that follows.
        try
        {
            // Energy is resumed only on an initialized board, whereas the save below does not
            // depend on this.
            if (!e.IsPaused && IsInitialized)
                ResumeUnlimitedEnergyIfPossible(e.IsAdOpen);
        }
        catch (Exception exception)
        {
            LogManager.LogFailedAction("exception in app resume", exception);
        }
        if (!e.IsPaused)
            SavePlayerDataInNextFrame().FireAndForget();
    }

    /// <summary>
    /// Normal play and the tutorial update the spawners through different methods, so a change for
    /// one does not reach the other.
    /// </summary>
    protected override void UpdateWhilePlaying() => SpawnerControl.StartSpawnerHintAnimations();

    protected override void UpdateDuringTutorial() => SpawnerControl.UpdateSpawnersDuringTutorial();

    private async Task SavePlayerDataInNextFrame()
    {
        LogManager.Log("Saved after the game was resumed");
        // The wait depends on the token of GameRoot and not on that of the board, so destroying
        // only the board does not cancel the save.
        await Async.WaitForNextFrame(GameRoot.DestroyToken);
        SavePlayerData();
    }

    /// <summary>
    /// Resumes unlimited energy, whose time was paused, unless an ad is open, rewards are flying, or an open popup will resume it.
    /// </summary>
    private static void ResumeUnlimitedEnergyIfPossible(bool isAdOpen)
    {
        // Nothing happens unless the energy is paused. While an ad is open or rewards are flying,
        // the pause continues, so that the player loses no unlimited time.
        if (!GameRoot.EnergyRefill.IsUnlimitedEnergyPaused || isAdOpen || GameRoot.RewardFlights.AreRewardsFlying)
            return;
        // One active popup that can contain such a reward is enough to leave the resuming to it.
        var willPopupStartIt = PopupManager.GetActivePopups().Exists(popup => popup.CanContainUnlimitedEnergyReward);
        if (!willPopupStartIt)
            GameRoot.EnergyRefill.ResumeUnlimitedEnergy();
    }
}
