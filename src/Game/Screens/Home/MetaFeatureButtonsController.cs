namespace RibbonRoom;

/// <summary>A home icon that has something to show when the player comes home.</summary>
public interface IAnimatedHomeIcon
{
    bool IsValidToPlay();

    void Animate(Action callback);
}

/// <summary>
/// The order of coming home: new chains' boxes, then what was won; then the icons play one after the other, and popups and lessons have their turn.
/// </summary>
public class MetaFeatureButtonsController : BaseSubscriber, IEventReceiver<CameraEvent.CameraChangeCompleted>
{
    private const float AnimationDelay = 0.2f;

    public HomeUIController HomeUIController = null!;

    private DiscoveryBoxButtonController Boxes => HomeUIController.GetHomeIcon<DiscoveryBoxButtonController>()!;

    public void OnEvent(CameraEvent.CameraChangeCompleted e)
    {
        if (e.CurrentCamera == e.CameraController.GameplayCamera)
            return;
        if (!e.LevelUp && Boxes.TakeMissedBoxes() is [_, ..] missed)
            new GrantedRewards(missed.Select(box => RewardEntry.Item(box, 1))).Fly(() => Show(FeatureIconType.CROWN).Forget(), letsPlay: true);
        else if (e.LevelUp || !Boxes.OpenNewItemPopupIfAvailable(openAutoPopups: false))
            SceneController.Instance!.ScreenNavigator.GoOnAfterLevelUp();
    }

    /// <summary>The icons play, from this one on. Then popups and lessons have their turn.</summary>
    public async Task Show(FeatureIconType first)
    {
        if (CurrentGame.IsBoardShown)
            return;
        await AnimateIcons(first);
        // The player may have gone on in the meantime. What follows lets her finish, or waits until she comes home again.
        await Async.Until(() => !CurrentGame.IsHomeChosen || PlayerActivity.IsFree, Life);
        if (!CurrentGame.IsHomeChosen)
            return;
        if (Boxes.IsValidToPlay())
            Boxes.OpenNewItemPopupIfAvailable(openAutoPopups: true);
        PopupManager.Watch();
        StartDueLesson();
    }

    private async Task AnimateIcons(FeatureIconType first)
    {
        using var hold = Lessons.AreWaiting ? ScreenInput.Hold(this) : ScreenInput.Show(this);
        await Async.Delay(AnimationDelay, Life);
        for (var step = first; step <= FeatureIconType.SEASON_PASS; step++)
        {
            LogManager.Log($"ProcessAllAnimations: {step}");
            if (GetIcon(step) is not { } icon || icon is not IAnimatedHomeIcon animated || !animated.IsValidToPlay())
                continue;
            if (step == FeatureIconType.CROWN && !icon.IsButtonComponentEnabled())
                continue;

            var isDone = false;
            animated.Animate(() => isDone = true);
            await Async.Until(() => isDone || !icon.IsAlive() || !CurrentGame.IsHomeChosen, Life);
            if (!CurrentGame.IsHomeChosen)
                return;
            await Async.Delay(AnimationDelay, Life);
        }
    }

    private BaseHomeIcon? GetIcon(FeatureIconType type) =>
        HomeUIController.GetHomeIcons<BaseHomeIcon>().Find(icon => icon.IconType == type);

    /// <summary>A popup that is about to open goes before the lessons of the first levels.</summary>
    private void StartDueLesson()
    {
        var level = CurrentGame.Player!.User.Level;
        if (level is 2 or 3 && PopupManager.WillPopupOpen())
            return;
        if (Lessons.DueAtHome is not TutorialIndex.None and var lesson)
            Lessons.Start(lesson, lesson == TutorialIndex.ShopButton ? HomeUIController.ShopButtonRectTransform : null);
    }
}
