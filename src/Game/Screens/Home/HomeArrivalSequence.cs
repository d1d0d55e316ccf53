namespace RibbonRoom;

/// <summary>A home icon that has something to show when the player comes home.</summary>
public interface IAnimatedHomeIcon
{
    bool ShouldAnimate();

    void PlayAnimation(Action onFinished);
}

/// <summary>
/// The order of coming home: new chains' boxes, then what was won; then the icons play one after the other, and popups and lessons have their turn.
/// </summary>
public class HomeArrivalSequence : GameComponent, IEventReceiver<CameraEvents.CameraChangeCompleted>
{
    private const float IconAnimationDelaySeconds = 0.2f;

    public HomeUIController HomeUIController = null!;

    private DiscoveryBoxHomeIcon DiscoveryBoxIcon => HomeUIController.FindHomeIcon<DiscoveryBoxHomeIcon>()!;

    public void OnEvent(CameraEvents.CameraChangeCompleted e)
    {
        if (e.CurrentCamera == e.CameraController.BoardCamera)
            return;
        if (!e.IsAfterLevelUp && DiscoveryBoxIcon.GrantMissedBoxes() is [_, ..] missed)
            new GrantedRewards(missed.Select(box => RewardEntry.CreateItem(box, 1))).FlyToCounters(
                () => AnimateIconsThenOpenPopups(HomeIconAnimationOrder.CROWN).FireAndForget(),
                allowsPlayerInput: true
            );
        else if (e.IsAfterLevelUp || !DiscoveryBoxIcon.TryOpenDiscoveryBoxPopup(openAutoPopups: false))
            SceneController.Instance!.ScreenNavigator.FinishLevelUp();
    }

    /// <summary>The icons play, from this one on. Then popups and lessons have their turn.</summary>
    public async Task AnimateIconsThenOpenPopups(HomeIconAnimationOrder firstIcon)
    {
        if (CurrentGame.IsBoardShown)
            return;
        await AnimateIcons(firstIcon);
        // The player may have gone on in the meantime. What follows lets her finish, or waits until she comes home again.
        await Async.WaitUntil(() => !CurrentGame.IsHomeScreenSelected || PlayerActivity.IsIdleWithoutPopup, DestroyToken);
        if (!CurrentGame.IsHomeScreenSelected)
            return;
        if (DiscoveryBoxIcon.ShouldAnimate())
            DiscoveryBoxIcon.TryOpenDiscoveryBoxPopup(openAutoPopups: true);
        PopupManager.TryOpenDuePopup();
        StartDueTutorial();
    }

    private async Task AnimateIcons(HomeIconAnimationOrder firstIcon)
    {
        using var hold = Lessons.IsAnyActiveOrDue ? ScreenInput.Block(this) : ScreenInput.BlockAutomaticActions(this);
        await Async.Delay(IconAnimationDelaySeconds, DestroyToken);
        for (var step = firstIcon; step <= HomeIconAnimationOrder.SEASON_PASS; step++)
        {
            LogManager.Log($"ProcessAllAnimations: {step}");
            if (FindIcon(step) is not { } icon || icon is not IAnimatedHomeIcon animated || !animated.ShouldAnimate())
                continue;
            if (step == HomeIconAnimationOrder.CROWN && !icon.IsVisible())
                continue;

            var isDone = false;
            animated.PlayAnimation(() => isDone = true);
            await Async.WaitUntil(() => isDone || !icon.IsAlive() || !CurrentGame.IsHomeScreenSelected, DestroyToken);
            if (!CurrentGame.IsHomeScreenSelected)
                return;
            await Async.Delay(IconAnimationDelaySeconds, DestroyToken);
        }
    }

    private BaseHomeIcon? FindIcon(HomeIconAnimationOrder type) =>
        HomeUIController.GetHomeIcons<BaseHomeIcon>().Find(icon => icon.AnimationOrder == type);

    /// <summary>A popup that is about to open goes before the lessons of the first levels.</summary>
    private void StartDueTutorial()
    {
        var level = CurrentGame.Player!.User.Level;
        if (level is 2 or 3 && PopupManager.WillPopupOpen())
            return;
        if (Lessons.NextHomeTutorial is not TutorialStepId.None and var lesson)
            Lessons.RequestStep(lesson, lesson == TutorialStepId.ShopButton ? HomeUIController.ShopButtonNode : null);
    }
}
