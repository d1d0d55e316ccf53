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
        var navigator = SceneController.Instance!.ScreenNavigator;
        if (e.IsAfterLevelUp)
        {
            navigator.FinishLevelUp();
            return;
        }
        var missedBoxes = DiscoveryBoxIcon.GrantMissedBoxes();
        if (missedBoxes.Count > 0)
        {
            new GrantedRewards(missedBoxes.Select(box => RewardEntry.CreateItem(box, 1))).FlyToCounters(
                () => AnimateIconsThenOpenPopups(HomeIconAnimationOrder.CROWN).FireAndForget(),
                allowsPlayerInput: true
            );
            return;
        }
        bool isPopupOpened = DiscoveryBoxIcon.TryOpenDiscoveryBoxPopup(openAutoPopups: false);
        if (!isPopupOpened)
            navigator.FinishLevelUp();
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
            var icon = FindIcon(step);
            if (icon is not IAnimatedHomeIcon animatedIcon || !animatedIcon.ShouldAnimate())
                continue;
            if (step == HomeIconAnimationOrder.CROWN && !icon.IsVisible())
                continue;

            var isDone = false;
            animatedIcon.PlayAnimation(() => isDone = true);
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
        var tutorial = Lessons.NextHomeTutorial;
        if (tutorial != TutorialStepId.None)
            Lessons.RequestStep(tutorial, tutorial == TutorialStepId.ShopButton ? HomeUIController.ShopButtonNode : null);
    }
}
