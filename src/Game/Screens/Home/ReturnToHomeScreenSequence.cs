namespace RibbonRoom;

/// <summary>A home icon that can play an animation when the player returns to the home screen.</summary>
public interface IAnimatedHomeIcon
{
    bool ShouldPlayIconAnimation();

    void PlayIconAnimation(Action onFinished);
}

/// <summary>
/// When the player returns to the home screen, first shows new boxes and lets won rewards fly, then animates the icons, and then opens
/// popups and tutorials.
/// </summary>
public class ReturnToHomeScreenSequence : GameComponent, IEventReceiver<ScreenChangeEvents.ScreenChangeCompleted>
{
    private const float IconAnimationDelaySeconds = 0.2f,
        MaxIconAnimationSecondsAfterError = 6;

    public HomeUIController HomeUIController = null!;

    /// <summary>
    /// True if the player can't leave the home screen yet, because a tutorial or the discovery box of the new level is about to open.
    /// </summary>
    public static bool MustPlayerWait =>
        Tutorials.IsAnyTutorialActiveOrDue
        || (CurrentGame.IsHomeScreenSelected && new DiscoveryBoxGranter(CurrentGame.Player!).IsBoxOfPlayerLevelDue);

    public void OnEvent(ScreenChangeEvents.ScreenChangeCompleted e)
    {
        if (e.CameraOfNewScreen == e.CameraController.BoardCamera)
            return;
        var navigator = BoardSceneController.Instance!.ScreenNavigator;
        if (e.IsAfterLevelUp)
        {
            navigator.FlyPendingLevelUpRewardsThenAnimateIcons();
            return;
        }
        // If rewards of a chest still have to fly, missed discovery boxes wait for the next visit.
        if (!CurrentGame.PendingLevelUpRewards.ArePending)
        {
            var missedBoxes = new DiscoveryBoxGranter(CurrentGame.Player!).GrantMissedBoxes();
            if (missedBoxes.Count > 0)
            {
                FlyMissedDiscoveryBoxesThenAnimateIcons(missedBoxes);
                return;
            }
        }
        // If a box is granted, the sequence continues when the player has closed its popup.
        var isBoxGranted = new DiscoveryBoxGranter(CurrentGame.Player!).IsBoxOfPlayerLevelDue;
        DiscoveryBoxPopup.TryOpenIfDue();
        if (!isBoxGranted)
            navigator.FlyPendingLevelUpRewardsThenAnimateIcons();
    }

    private void FlyMissedDiscoveryBoxesThenAnimateIcons(List<ItemInfo> missedBoxes) =>
        new GrantedRewards(missedBoxes.Select(box => RewardEntry.CreateForItem(box, 1))).FlyToCounters(
            () => PlayIconAnimationsThenOpenPopups(AnimatedHomeIconType.CROWN).FireAndForget(),
            allowsPlayerInput: true
        );

    /// <summary>Plays the icon animations, starting with the given one. Then due popups and tutorials open.</summary>
    public async Task PlayIconAnimationsThenOpenPopups(AnimatedHomeIconType firstIcon)
    {
        if (CurrentGame.IsBoardShown)
            return;
        await PlayIconAnimations(firstIcon);
        // Waits until everything that the player may have opened during the icon animations is closed. Stops if the player has left the
        // home screen.
        await Async.WaitUntil(() => !CurrentGame.IsHomeScreenSelected || ScreenIdleCheck.IsScreenIdleWithoutPopup, DestroyToken);
        if (!CurrentGame.IsHomeScreenSelected)
            return;
        Log.RunAndLogErrors(OpenDiscoveryBoxPopupOrUpdateIcon);
        // The player may have left the home screen before the next character could introduce herself.
        if (CurrentGame.Player!.Meta.WaitingNewCharacter && !NewCharacterPopup.WasSeenInPlaySession)
            BoardSceneController.Instance!.HomeScreenService!.OpenNewCharacterPopupWhenIdle();
        PopupManager.TryOpenDuePopup();
        StartNextHomeTutorial();
    }

    private void OpenDiscoveryBoxPopupOrUpdateIcon()
    {
        var icon = HomeUIController.Icons.FindHomeIcon<DiscoveryBoxHomeIcon>()!;
        if (icon.ShouldPlayIconAnimation() && !DiscoveryBoxPopup.TryOpenIfDue())
            icon.UpdateIcon(CurrentGame.PlayerLevel);
    }

    private async Task PlayIconAnimations(AnimatedHomeIconType firstIcon)
    {
        using var inputBlock = MustPlayerWait ? InputBlocker.Block(this) : InputBlocker.BlockAutomaticActions(this);
        await Async.Delay(IconAnimationDelaySeconds, DestroyToken);
        var typesInAnimationOrder = Enum.GetValues<AnimatedHomeIconType>();
        foreach (var iconType in typesInAnimationOrder.SkipWhile(type => type != firstIcon))
        {
            LogManager.Log($"ProcessAllAnimations: {iconType}");
            var icon = FindIconOfType(iconType);
            if (icon is not IAnimatedHomeIcon animatedIcon || !animatedIcon.ShouldPlayIconAnimation())
                continue;
            var isHiddenDiscoveryBoxIcon = iconType == AnimatedHomeIconType.CROWN && !icon.IsVisible();
            if (isHiddenDiscoveryBoxIcon)
                continue;

            await Async.RunAndLogErrors(() => PlayIconAnimation(icon, animatedIcon));
            if (!CurrentGame.IsHomeScreenSelected)
                return;
            await Async.Delay(IconAnimationDelaySeconds, DestroyToken);
        }
    }

    private async Task PlayIconAnimation(BaseHomeIcon icon, IAnimatedHomeIcon animatedIcon)
    {
        var isDone = false;
        var (startedAtSeconds, errorCountAtStart) = (Time.RealSeconds, Log.ErrorCount);
        animatedIcon.PlayIconAnimation(() => isDone = true);
        await Async.WaitUntil(() => isDone || !icon.IsAlive() || !CurrentGame.IsHomeScreenSelected || IsInterruptedByError(), DestroyToken);

        bool IsInterruptedByError() =>
            Log.ErrorCount > errorCountAtStart && Time.RealSeconds - startedAtSeconds > MaxIconAnimationSecondsAfterError;
    }

    private BaseHomeIcon? FindIconOfType(AnimatedHomeIconType type) =>
        HomeUIController.Icons.GetHomeIcons<BaseHomeIcon>().Find(icon => icon.AnimatedIconType == type);

    /// <summary>
    /// Starts the tutorial that is due. On levels 2 and 3, a popup that is due opens first, and the tutorial starts later.
    /// </summary>
    private void StartNextHomeTutorial()
    {
        var level = CurrentGame.Player!.User.Level;
        if (level is 2 or 3 && PopupManager.WillPopupOpenWhenIdle())
            return;
        var tutorial = Tutorials.NextTutorialStepOnHomeScreen;
        if (tutorial == TutorialStepId.None)
            return;
        PopupManager.AutoPopupRules.CountPopupOpenedWithoutRequest();
        Tutorials.RequestStep(tutorial, tutorial == TutorialStepId.ShopButton ? HomeUIController.ShopButtonNode : null);
    }
}
