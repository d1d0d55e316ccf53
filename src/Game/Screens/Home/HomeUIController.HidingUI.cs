namespace RibbonRoom;

public partial class HomeUIController
{
    private const int HorizontalOffScreenMargin = 512;
    private const int VerticalOffScreenMargin = 100;

    public Node TopBarPanel = null!;
    public Node? EditCharacterIcon;
    public float UISlideSeconds = 0.35f;

    private float _defaultTopBarY,
        _defaultPlayButtonX,
        _defaultMakeoverButtonX,
        _defaultEditCharacterIconX;

    /// <summary>True while the top bar and the buttons are hidden during a makeover.</summary>
    public bool IsUIHidden { get; private set; }

    private Node BottomBarNode => BottomBar.Node;

    public void StartMakeoverTask(MakeoverTask task)
    {
        try
        {
            if (!task.HasOptions())
                CharacterMakeoverController.OptionPanel?.SetActive(false);
            SetUIHidden(isHidden: true, onFinished: () => ZoomCameraOrStartRevealScene(task, isTaskStarting: true));
            if (task.HasOptions())
                CharacterMakeoverController.OpenTaskOptions(task, isEditing: false);
        }
        catch
        {
            // Without the buttons, the player could not start the task again.
            SetUIHidden(isHidden: false);
            throw;
        }
    }

    /// <summary>Shows the home screen's buttons again after a makeover task.</summary>
    public void EndMakeoverTask(MakeoverTask task)
    {
        SetUIHidden(isHidden: false, onFinished: () => ZoomCameraOrStartRevealScene(task, isTaskStarting: false));
        EventBus<HomeScreenEvents.MakeoverTaskCompleted>.Raise(new());
    }

    public void ShowUIAfterReveal() => SetUIHidden(isHidden: false);

    public void OnEditCharacterClicked()
    {
        SoundEffects.PlaySoundOfButtonPress();
        CharacterMakeoverController.SetEditMode(true);
        SetUIHidden(isHidden: true);
    }

    public void OnCloseCharacterEditModeClicked()
    {
        SoundEffects.PlaySoundOfButtonPress();
        CharacterMakeoverController.SetEditMode(false);
        SetUIHidden(isHidden: false, UISlideSeconds);
    }

    public void HideBottomBar(float delaySeconds = 0) =>
        SlideToY(BottomBarNode, -(BottomBarNode.Size.Y + VerticalOffScreenMargin), delaySeconds);

    public void ShowBottomBar(float delaySeconds = 0) => SlideToY(BottomBarNode, 0, delaySeconds);

    /// <summary>Slides everything except the room and the character off the screen, or back.</summary>
    private void SetUIHidden(bool isHidden, float delaySeconds = 0, Action? onFinished = null)
    {
        IsUIHidden = isHidden;
        if (isHidden)
            HideBottomBar(delaySeconds);
        else
            ShowBottomBar(delaySeconds);
        IconColumns.SlideColumns(isHidden, delaySeconds, HorizontalOffScreenMargin, UISlideSeconds);
        SlidePlayMakeoverAndEditButtons(isHidden, delaySeconds);

        var inputBlock = InputBlocker.Block(this);
        SlideToY(TopBarPanel, isHidden ? VerticalOffScreenMargin + TopBarPanel.Size.Y : _defaultTopBarY, delaySeconds)
            .OnComplete(() => onFinished?.Invoke())
            .OnKill(inputBlock.Dispose);
    }

    private void SlidePlayMakeoverAndEditButtons(bool isSlidingOut, float delaySeconds)
    {
        var playButton = PlayButtonParent;
        var taskButton = MakeoverButton.ButtonParent;
        SlideToX(playButton, isSlidingOut ? playButton.Size.X / 2 + HorizontalOffScreenMargin : _defaultPlayButtonX, delaySeconds);
        SlideToX(taskButton, isSlidingOut ? -taskButton.Size.X / 2 - HorizontalOffScreenMargin : _defaultMakeoverButtonX, delaySeconds);
        if (EditCharacterIcon != null)
            SlideToX(EditCharacterIcon, isSlidingOut ? EditCharacterIcon.Size.X : _defaultEditCharacterIconX, delaySeconds);
    }

    private void ZoomCameraOrStartRevealScene(MakeoverTask task, bool isTaskStarting)
    {
        if (task.TaskNo == _makeoverData.GetFinalTaskNumber(task.Level))
            FlashScreen(() => StartRevealScene(task));
        else if (isTaskStarting)
            CharacterMakeoverController.ZoomInForTask(task);
        else
        {
            CharacterMakeoverController.ZoomOutAfterTask(task, showsAdAfterwards: true);
            if (Tutorials.IsStepPending(TutorialStepId.PlayLevelTwo))
                Tutorials.RequestStep(TutorialStepId.PlayLevelTwo);
        }
    }

    private Tween SlideToX(Node node, float x, float delaySeconds) =>
        node.MoveToAnchoredPosition(node.AnchoredPosition.WithX(x), UISlideSeconds).SetDelay(delaySeconds);

    private Tween SlideToY(Node node, float y, float delaySeconds) =>
        node.MoveToAnchoredPosition(node.AnchoredPosition.WithY(y), UISlideSeconds).SetDelay(delaySeconds);

    private void CacheDefaultUIPositions()
    {
        _defaultTopBarY = TopBarPanel.AnchoredPosition.Y;
        _defaultPlayButtonX = PlayButtonParent.AnchoredPosition.X;
        _defaultMakeoverButtonX = MakeoverButton.ButtonParent.AnchoredPosition.X;
        _defaultEditCharacterIconX = EditCharacterIcon?.AnchoredPosition.X ?? 0;
    }
}
