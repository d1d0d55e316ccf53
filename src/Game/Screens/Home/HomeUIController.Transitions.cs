/*
 * Clears the home screen for a makeover task or edit mode and brings it back. The public methods
 * go through SetHomeUIElements, which starts the slides together and runs its callback when the
 * collectable panel has arrived. EnterTask and LeaveTask use that callback for TurnTo, so the zoom
 * or the reveal starts only after the slide. RememberRestingPlaces has to run before the first
 * slide, while the nodes are at rest.
 */
namespace RibbonRoom;

public partial class HomeUIController
{
    private const int SideClearance = 512;
    private const int EdgeClearance = 100;

    public Node CollectablePanel = null!;
    public Node? EditIcon;
    public float HideDuration = 0.35f;

    /// <summary>
    /// Resting coordinates that the slides return to. The menu bar is not among them, since it
    /// rests at Y 0.
    /// </summary>
    private float _defaultCollectableY,
        _defaultPlayButtonX,
        _defaultTaskButtonX,
        _defaultEditButtonX;

    /// <summary>The top bar and the buttons have made way for a makeover.</summary>
    public bool IsStageCleared { get; private set; }

    private Node MenuBar => HomeUIBottomViewController.Node;

    public void EnterTask(MetaTaskItem task)
    {
        if (!task.HasOptions())
            CharacterStageController.MetaOptionPanel?.SetActive(false);
        // The options below open without waiting for this slide; only the turn to the task waits.
        SetHomeUIElements(hide: true, whenDone: () => TurnTo(task, isEntering: true));
        if (task.HasOptions())
            CharacterStageController.OpenOptions(task, isInEditMode: false);
    }

    /// <summary>The task is done, and the screen comes back around her.</summary>
    public void LeaveTask(MetaTaskItem task)
    {
        SetHomeUIElements(hide: false, whenDone: () => TurnTo(task, isEntering: false));
        // Raised while the slide back is just starting, so receivers run before the zoom out.
        EventBus<MetaEvent.MetaTaskCompleted>.Raise(new());
    }

    /// <summary>
    /// Passes no callback, so the UI returns without a zoom or another reveal.
    /// </summary>
    public void LeaveReveal() => SetHomeUIElements(hide: false);

    public void EditIconClick()
    {
        SoundRaiser.RaiseButtonPress();
        CharacterStageController.ChangeToEditMode(true);
        SetHomeUIElements(hide: true);
    }

    public void OnEditBackClick()
    {
        SoundRaiser.RaiseButtonPress();
        CharacterStageController.ChangeToEditMode(false);
        // The delay equals the slide's own length: at 0.35 seconds, the UI is back about 0.7
        // seconds after the click.
        SetHomeUIElements(hide: false, HideDuration);
    }

    public void HideMenuBar(float delay = 0) => SlideY(MenuBar, -(MenuBar.Size.Y + EdgeClearance), delay);

    public void ShowMenuBar(float delay = 0) => SlideY(MenuBar, 0, delay);

    /// <summary>Slides everything but the room and the character off the screen, or back.</summary>
    private void SetHomeUIElements(bool hide, float delay = 0, Action? whenDone = null)
    {
        // Changes before the delay and the slides, so it tells the target state and not what is
        // visible yet.
        IsStageCleared = hide;
        if (hide)
            HideMenuBar(delay);
        else
            ShowMenuBar(delay);
        var (play, task) = (PlayButtonHolder, TaskButton.TasksButtonHolder);
        HomeIconGridController.IconMainMenuPageAnimation(hide, delay, SideClearance, HideDuration);
        // The play button leaves to the right, the task button to the left. A width of 200 gives
        // 612 and -612.
        SlideX(play, hide ? play.Size.X / 2 + SideClearance : _defaultPlayButtonX, delay);
        SlideX(task, hide ? -task.Size.X / 2 - SideClearance : _defaultTaskButtonX, delay);
        if (EditIcon != null)
            SlideX(EditIcon, hide ? EditIcon.Size.X : _defaultEditButtonX, delay);

        // Input is released when the tween is killed and not in OnComplete, so a slide that is cut
        // short does not leave the screen locked.
        var hold = ScreenInput.Hold(this);
        // A panel 120 high goes up to Y 220. This slide's end stands for all of them, as they
        // share delay and duration.
        SlideY(CollectablePanel, hide ? EdgeClearance + CollectablePanel.Size.Y : _defaultCollectableY, delay)
            .OnComplete(() => whenDone?.Invoke())
            .OnKill(hold.Dispose);
    }

    private void TurnTo(MetaTaskItem task, bool isEntering)
    {
        // The reveal is checked first, so isEntering matters only for the other tasks.
        if (task.TaskNo == _metaData.GetRevealTaskNoForLevel(task.Level))
            FlashInReveal(() => StartReveal(task));
        else if (isEntering)
            CharacterStageController.ZoomIn(task);
        else
        {
            CharacterStageController.ZoomOut(task, showsAd: true);
            if (Lessons.IsPending(TutorialIndex.PlayLevelTwo))
                Lessons.Start(TutorialIndex.PlayLevelTwo);
        }
    }

    /// <summary>
    /// Keeps the Y that the node has at the time of the call, not the one after the delay.
    /// </summary>
    private Tween SlideX(Node node, float x, float delay) => node.MoveAnchored(node.AnchoredPosition.WithX(x), HideDuration).Delay(delay);

    private Tween SlideY(Node node, float y, float delay) => node.MoveAnchored(node.AnchoredPosition.WithY(y), HideDuration).Delay(delay);

    private void RememberRestingPlaces()
    {
        _defaultCollectableY = CollectablePanel.AnchoredPosition.Y;
        _defaultPlayButtonX = PlayButtonHolder.AnchoredPosition.X;
        _defaultTaskButtonX = TaskButton.TasksButtonHolder.AnchoredPosition.X;
        // The 0 for a missing icon is only a filler, as SetHomeUIElements skips the slide while
        // EditIcon is null.
        _defaultEditButtonX = EditIcon?.AnchoredPosition.X ?? 0;
    }
}
