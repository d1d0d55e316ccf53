namespace RibbonRoom;

public partial class HomeUIController
{
    private const int HorizontalSlideMargin = 512;
    private const int VerticalSlideMargin = 100;

    public Node TopBarPanel = null!;
    public Node? EditCharacterIcon;
    public float SlideSeconds = 0.35f;

    private float _defaultTopBarY,
        _defaultPlayButtonX,
        _defaultTaskButtonX,
        _defaultEditButtonX;

    /// <summary>True while the top bar and the buttons are hidden during a makeover.</summary>
    public bool IsUIHidden { get; private set; }

    private Node BottomBarNode => BottomBar.Node;

    public void StartMakeoverTask(MetaTask task)
    {
        if (!task.HasOptions())
            CharacterStage.OptionPanel?.SetActive(false);
        SetUIHidden(isHidden: true, onFinished: () => StartZoomOrRevealScene(task, isEntering: true));
        if (task.HasOptions())
            CharacterStage.OpenTaskOptions(task, isEditing: false);
    }

    /// <summary>Shows the home screen's buttons again after a makeover task.</summary>
    public void EndMakeoverTask(MetaTask task)
    {
        SetUIHidden(isHidden: false, onFinished: () => StartZoomOrRevealScene(task, isEntering: false));
        EventBus<MetaEvents.MetaTaskCompleted>.Raise(new());
    }

    public void ShowUIAfterReveal() => SetUIHidden(isHidden: false);

    public void OnEditCharacterClicked()
    {
        SoundEffects.PlayButtonPress();
        CharacterStage.SetEditMode(true);
        SetUIHidden(isHidden: true);
    }

    public void OnEditBackClicked()
    {
        SoundEffects.PlayButtonPress();
        CharacterStage.SetEditMode(false);
        SetUIHidden(isHidden: false, SlideSeconds);
    }

    public void HideBottomBar(float delaySeconds = 0) => SlideY(BottomBarNode, -(BottomBarNode.Size.Y + VerticalSlideMargin), delaySeconds);

    public void ShowBottomBar(float delaySeconds = 0) => SlideY(BottomBarNode, 0, delaySeconds);

    /// <summary>Slides everything except the room and the character off the screen, or back.</summary>
    private void SetUIHidden(bool isHidden, float delaySeconds = 0, Action? onFinished = null)
    {
        IsUIHidden = isHidden;
        if (isHidden)
            HideBottomBar(delaySeconds);
        else
            ShowBottomBar(delaySeconds);
        var playButton = PlayButtonHolder;
        var taskButton = MakeoverButton.ButtonParent;
        IconColumns.SlideColumns(isHidden, delaySeconds, HorizontalSlideMargin, SlideSeconds);
        SlideX(playButton, isHidden ? playButton.Size.X / 2 + HorizontalSlideMargin : _defaultPlayButtonX, delaySeconds);
        SlideX(taskButton, isHidden ? -taskButton.Size.X / 2 - HorizontalSlideMargin : _defaultTaskButtonX, delaySeconds);
        if (EditCharacterIcon != null)
            SlideX(EditCharacterIcon, isHidden ? EditCharacterIcon.Size.X : _defaultEditButtonX, delaySeconds);

        var hold = ScreenInput.Block(this);
        SlideY(TopBarPanel, isHidden ? VerticalSlideMargin + TopBarPanel.Size.Y : _defaultTopBarY, delaySeconds)
            .OnComplete(() => onFinished?.Invoke())
            .OnKill(hold.Dispose);
    }

    private void StartZoomOrRevealScene(MetaTask task, bool isEntering)
    {
        if (task.TaskNo == _metaData.GetRevealTaskNo(task.Level))
            FlashScreen(() => StartRevealScene(task));
        else if (isEntering)
            CharacterStage.ZoomInForTask(task);
        else
        {
            CharacterStage.ZoomOutAfterTask(task, showsAdAfterwards: true);
            if (Tutorials.IsStepPending(TutorialStepId.PlayLevelTwo))
                Tutorials.RequestStep(TutorialStepId.PlayLevelTwo);
        }
    }

    private Tween SlideX(Node node, float x, float delaySeconds) =>
        node.MoveAnchored(node.AnchoredPosition.WithX(x), SlideSeconds).SetDelay(delaySeconds);

    private Tween SlideY(Node node, float y, float delaySeconds) =>
        node.MoveAnchored(node.AnchoredPosition.WithY(y), SlideSeconds).SetDelay(delaySeconds);

    private void CacheDefaultPositions()
    {
        _defaultTopBarY = TopBarPanel.AnchoredPosition.Y;
        _defaultPlayButtonX = PlayButtonHolder.AnchoredPosition.X;
        _defaultTaskButtonX = MakeoverButton.ButtonParent.AnchoredPosition.X;
        _defaultEditButtonX = EditCharacterIcon?.AnchoredPosition.X ?? 0;
    }
}
