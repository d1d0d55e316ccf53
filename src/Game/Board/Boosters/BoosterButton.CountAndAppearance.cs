/*
 * Keeps the button's count, icons and badges up to date and starts the booster's tutorial when a
 * game event makes it due. Most events go to UpdateUIAndStartTutorialIfDue, while UpdateUI redraws
 * without starting a tutorial. Both do nothing without a BoosterEntity or while IsUpdatePaused,
 * but UpdateCountText and ShowBoosterAsFree work even then. UpdateIconsAndBadges sets the lock,
 * badges and picture together, so that they fit each other.
 */
namespace RibbonRoom;

public partial class BoosterButton
    : IEventReceiver<PlayerDataEvents.RewardAnimationStartedOrEnded>,
        IEventReceiver<CustomerTaskEvents.PlayerOrEventLevelUpFinished>,
        IEventReceiver<BoardEvents.BoosterRewardArrived>,
        IEventReceiver<BoardEvents.ItemRemovalFinished>,
        IEventReceiver<BoardEvents.MergeCompleted>,
        IEventReceiver<ScreenChangeEvents.ScreenChangeCompleted>,
        IEventReceiver<BoardEvents.SpawnerStateChanged>,
        IEventReceiver<BoardEvents.ItemPlacementStarted>
{
    private const int PlayerLevelForShopTutorial = 3;

    /// <summary>
    /// Redrawing stops between the completion of a level and the level-up, and while a tutorial
    /// step for a booster button is running.
    /// </summary>
    private bool IsUpdatePaused => _board.SavedBoard.IsCurrentLevelCompleted() || _board.Tutorial.ActiveStep is BoosterButtonTutorialStep;

    public void OnEvent(BoardEvents.ItemRemovalFinished e) => UpdateUIAndStartTutorialIfDue();

    public void OnEvent(BoardEvents.MergeCompleted e) => UpdateUIAndStartTutorialIfDue();

    public void OnEvent(ScreenChangeEvents.ScreenChangeCompleted e) => UpdateButtonAfterScreenChange().FireAndForget();

    public void OnEvent(CustomerTaskEvents.PlayerOrEventLevelUpFinished e) => UpdateUI();

    public void OnEvent(PlayerDataEvents.RewardAnimationStartedOrEnded e)
    {
        if (!e.IsPlaying)
            UpdateUIAndStartTutorialIfDue();
    }

    /// <summary>
    /// The caller has already spent the booster, and passes the target's data from before the
    /// change.
    /// </summary>
    public void ShowAndReportUse(BoardItemData target)
    {
        // Done separately, because the update at the end can return early and would then leave the
        // old number on the button.
        UpdateCountText();
        EventBus<AnalyticsEvents.BoosterUsed>.Raise(new(_board.PlayerSave, target, BoosterData));
        if (BoosterData is SkipChargingBoosterData)
            EventBus<AnalyticsEvents.SpawnerRecharged>.Raise(new(target, "super_charger"));
        UpdateUIAndStartTutorialIfDue();
    }

    public void OnEvent(BoardEvents.BoosterRewardArrived e)
    {
        if (BoosterEntity == null || e.BoosterId != ID)
            return;
        UpdateCountText();
        if (CurrentGame.IsBoardShown)
        {
            VisualEffects.PlayAttachedTo("CounterStars", Node);
            AnimationPreset.GetByName("Punch").StartAnimation(Button.Node);
        }
        // Requested even when the board is hidden and the effects above are skipped. The count
        // itself is not raised here.
        EventRaiser.RequestPlayerDataSave();
        UpdateUI();
    }

    public void OnEvent(BoardEvents.ItemPlacementStarted e)
    {
        // Lets only placements through that could give these two boosters an example item; for
        // other boosters a placement is no reason to check.
        var canStartTutorial = BoosterData switch
        {
            PopBubbleBoosterData => e.PlacementType == ItemPlacementType.BUBBLE,
            RaiseLevelBoosterData => e.PlacementType == ItemPlacementType.SPAWN
                && ItemSetIDs.IsSpawnedByFirstThreeSpawners(e.Item.Entity.SetID),
            _ => false,
        };
        if (canStartTutorial)
            UpdateUIAndStartTutorialIfDue(e.Item);
    }

    public void OnEvent(BoardEvents.SpawnerStateChanged e)
    {
        if (!e.IsChargingSkipped && BoosterData is SkipChargingBoosterData)
            UpdateUIAndStartTutorialIfDue();
    }

    public void UpdateButtonUnlessOutOfBoosters()
    {
        if (BoosterEntity is not { BoosterCount: > 0 })
            return;
        UpdateCountText();
        UpdateUI();
    }

    private async Task UpdateButtonAfterScreenChange()
    {
        // The entity is tested after the wait, as it may change in these frames.
        await Async.WaitForFrames(3, DestroyToken);
        if (BoosterEntity == null)
            return;
        var level = _board.PlayerSave.User.Level;
        var discoveryBoxes = CurrentGame.Balance.LevelRewardsConfig.DiscoveryBoxConfig.BoxConfigsAvailableToPlayer;

        // When the player reaches certain levels, another tutorial or popup opens first, so the booster's tutorial must wait.
        var opensOtherIntroduction = level == PlayerLevelForShopTutorial || discoveryBoxes.Exists(box => box.RewardLevel == level);
        // At level 3, for example, nothing is updated here on the main board, and a later event
        // has to do it; an event board does not wait.
        var mustWaitForOtherIntroduction = !_board.IsEventBoard && opensOtherIntroduction;
        if (!mustWaitForOtherIntroduction)
            UpdateUIAndStartTutorialIfDue();
    }

    /// <summary>Updates the button and starts the booster's tutorial if it is due.</summary>
    /// <param name="item">An item on which the tutorial could show the booster.</param>
    private void UpdateUIAndStartTutorialIfDue(ItemController? item = null)
    {
        if (BoosterEntity is not { } booster || IsUpdatePaused)
            return;
        var isTutorialDue = _tutorial.IsDue(item);
        // Another tutorial step is active, so this one is neither started nor announced by the
        // free badge; a later event tries again.
        if (isTutorialDue && _board.Tutorial.ActiveStep != null)
            return;
        if (isTutorialDue)
            _tutorial.Start(item);
        UpdateIconsAndBadges(booster, showsAsFree: isTutorialDue);
    }

    private void UpdateUI()
    {
        if (BoosterEntity is { } booster && !IsUpdatePaused)
            UpdateIconsAndBadges(booster, showsAsFree: false);
    }

    /// <summary>Shows the booster as free before its tutorial opens, because the tutorial may have to wait.</summary>
    public void ShowBoosterAsFree() => UpdateIconsAndBadges(BoosterEntity!, showsAsFree: true);

    /// <summary>
    /// An unlocked booster with count 0 shows the plus, or the free badge if the use is free. With
    /// count 2 it shows the number, unless it is free. A locked one with count 0 that is not free
    /// shows just the lock.
    /// </summary>
    private void UpdateIconsAndBadges(BoosterEntity entity, bool showsAsFree)
    {
        var isUnlocked = entity.IsUnlocked;
        var isFree = showsAsFree || _tutorial.IsFirstUseFree;
        UpdateCountText();
        LockIcon.SetActive(!isUnlocked);
        FreeBadge.SetActive(isFree);
        PlusIcon.SetActive(isUnlocked && !isFree && entity.BoosterCount < 1);
        CountBadge.SetActive(!isFree && entity.BoosterCount > 0);
        Background.Sprite = isUnlocked ? UsableBackground : LockedBackground;
        BoosterItemImage.Saturation = isUnlocked ? 1 : 0.25f;
        BoosterItemImage.Alpha = isUnlocked ? 1 : 0.6f;
    }

    /// <summary>
    /// Without an entity the text becomes empty.
    /// </summary>
    private void UpdateCountText() => BoosterCountText.Text = $"{BoosterEntity?.BoosterCount}";

    public void SetParticlesVisible(bool isShown) => ButtonParticles.SetActive(isShown);

    /// <summary>While the button is shown above a popup, it cannot be clicked.</summary>
    public void SetShownAbovePopup(bool isShownAbove)
    {
        SetParticlesVisible(isShownAbove);
        Button.Enabled = !isShownAbove;
        SortingLayerManager.SetLayerAndOrder(Node, isShownAbove ? new(SortingLayer.TopLayer, 0) : _defaultLayerAndOrder);
    }
}
