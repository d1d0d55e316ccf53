/*
 * Connects the button to game events: it spends and reports a used booster, shows an arrived
 * reward, and checks after board changes whether the tutorial can start. Events that can make the
 * booster usable go to UpdateUIAndStartTutorial, the others only redraw. An event reaches the
 * buttons of other boosters too, so handlers for one booster first compare the button or ID.
 */
namespace RibbonRoom;

public partial class BoosterButton
    : IEventReceiver<EntityUpdateEvents.RewardAnimationToggled>,
        IEventReceiver<BoardEvents.BoosterUsed>,
        IEventReceiver<TaskEvents.LevelUpClosed>,
        IEventReceiver<BoardEvents.RewardBoosterArrived>,
        IEventReceiver<BoardEvents.ItemRemovalFinished>,
        IEventReceiver<BoardEvents.MergeCompleted>,
        IEventReceiver<CameraEvents.CameraChangeCompleted>,
        IEventReceiver<BoardEvents.SpawnerStateChanged>,
        IEventReceiver<BoardEvents.ItemPlacementStarted>,
        IEventReceiver<BoardEvents.UpdateBoosterButtons>,
        IEventReceiver<EntityUpdateEvents.LevelIncreased>
{
    private const int LevelThatOpensOtherTutorial = 3;

    public void OnEvent(BoardEvents.ItemRemovalFinished e) => UpdateUIAndStartTutorial();

    public void OnEvent(BoardEvents.MergeCompleted e) => UpdateUIAndStartTutorial();

    public void OnEvent(CameraEvents.CameraChangeCompleted e) => UpdateAfterScreenChange().FireAndForget();

    public void OnEvent(BoardEvents.UpdateBoosterButtons e) => UpdateButton();

    /// <summary>
    /// Stays set until LevelUpClosed, whose handler clears it before it redraws the button.
    /// </summary>
    public void OnEvent(EntityUpdateEvents.LevelIncreased e) => _isLevelUpPopupActive = true;

    public void OnEvent(TaskEvents.LevelUpClosed e)
    {
        _isLevelUpPopupActive = false;
        UpdateUI();
    }

    public void OnEvent(EntityUpdateEvents.RewardAnimationToggled e)
    {
        // Waits for the end of the reward animation; its start changes nothing here.
        if (!e.IsStarted)
            UpdateUIAndStartTutorial();
    }

    public void OnEvent(BoardEvents.BoosterUsed e)
    {
        if (e.BoosterButton != this || BoosterEntity == null)
            return;
        // The booster is spent here, so whoever raises BoosterUsed must not lower the count as
        // well. The text and the tutorial check below need the new count.
        BoosterEntity.DecreaseBoosterCount();
        UpdateCountText();
        EventBus<ReportEvents.BoosterUsed>.Raise(new(_boardEntity, e.BoardItemData, BoosterItemData));
        if (BoosterItemData is SpawnerSkipBoosterData)
            EventBus<ReportEvents.SpawnerRecharged>.Raise(new(e.BoardItemData, "super_charger"));
        UpdateUIAndStartTutorial();
    }

    public void OnEvent(BoardEvents.RewardBoosterArrived e)
    {
        if (BoosterEntity == null || e.BoosterId != ID)
            return;
        UpdateCountText();
        if (CurrentGame.IsBoardShown)
        {
            VisualEffects.Attach("CounterStars", Node);
            AnimationLoop.GetByName("Punch").StartAnimation(Button.Node);
        }
        // Saves whether or not the board is shown; only the effects depend on that.
        EventBusRaiser.SaveBoard();
        UpdateUI();
    }

    public void OnEvent(BoardEvents.ItemPlacementStarted e)
    {
        // A bubble matters to the bubble booster, and a spawned item from the first spawners to
        // the level booster. Both pass the item on as the tutorial's example.
        var canStartTutorial = BoosterItemData switch
        {
            BubbleBoosterData => e.Type == ItemController.PositionUpdateType.BUBBLE,
            LevelBoosterData => e.Type == ItemController.PositionUpdateType.SPAWN
                && ItemSetIDs.IsProductOfFirstSpawners(e.Item.Entity.SetID),
            _ => false,
        };
        if (canStartTutorial)
            UpdateUIAndStartTutorial(e.Item);
    }

    public void OnEvent(BoardEvents.SpawnerStateChanged e)
    {
        // A skipped charge is left out, since the use of the booster already updates the button in
        // the BoosterUsed handler.
        if (!e.IsChargingSkipped && BoosterItemData is SpawnerSkipBoosterData)
            UpdateUIAndStartTutorial();
    }

    public void UpdateButton()
    {
        // With count 0 or no entity the button keeps its present look.
        if (BoosterEntity is not { BoosterCount: > 0 })
            return;
        UpdateCountText();
        UpdateUI();
    }

    private async Task UpdateAfterScreenChange()
    {
        await Async.WaitForFrames(3, DestroyToken);
        if (BoosterEntity == null)
            return;
        var level = _boardEntity.User.Level;
        var discoveryBoxes = CurrentGame.Balance.BalanceLevelRewardConfig.DiscoveryBoxConfig.AvailableDiscoveryRewards;

        // On these levels another tutorial or popup opens first.
        var opensOtherIntroduction = level == LevelThatOpensOtherTutorial || discoveryBoxes.Exists(box => box.RewardLevel == level);
        // At level 3, or at the reward level of an available discovery box, the main board skips
        // the update and leaves it to a later event. An event board goes ahead at any level.
        var mustWaitForOtherIntroduction = !BoardController.IsEventBoard && opensOtherIntroduction;
        if (!mustWaitForOtherIntroduction)
            UpdateUIAndStartTutorial();
    }
}
