namespace RibbonRoom.Screens;

public partial class HomeUIController
{
    private const int SideClearance = 512;
    private const int EdgeClearance = 100;

    public Node CollectablePanel = null!;
    public Node? EditIcon;
    public float HideDuration = 0.35f;

    private float _defaultCollectableY,
        _defaultPlayButtonX,
        _defaultTaskButtonX,
        _defaultEditButtonX;

    public enum ScreenType
    {
        META_EDIT_SCREEN,
        OPTION_SELECT,
        ANIMATION,
    }

    /// <summary>The top bar and the buttons have made way for a makeover.</summary>
    public bool IsStageCleared { get; private set; }

    public void EnterTask(MetaTaskItem task)
    {
        var hasOptions = HasOptions(task);
        if (!hasOptions)
            CharacterStageController.MetaOptionPanel?.SetActive(false);
        HideMenuBar(hide: true);
        ArrangeStatus(hideHomeIcons: true, task, 0);
        if (hasOptions)
            CharacterStageController.OpenOptions(task, isInEditMode: false);
    }

    /// <summary>The task is done, and the screen comes back around her.</summary>
    public void LeaveTask(MetaTaskItem task)
    {
        ArrangeStatus(hideHomeIcons: false, task, 0);
        HideMenuBar(hide: false);
        EventBus<MetaEvent.MetaTaskCompleted>.Raise(new());
    }

    public void LeaveReveal()
    {
        SetHomeUIElements(hideHomeIcons: false, metaTaskItem: null, 0, immediateUpdate: true, ScreenType.ANIMATION);
        HideMenuBar(hide: false);
    }

    public void EditIconClick() => ArrangeEditScreen(enter: true, 0);

    public void OnEditBackClick()
    {
        ArrangeEditScreen(enter: false, HideDuration);
        PopupManager.InvokePopups();
    }

    /// <summary>Enters or leaves a task, or without one the edit screen.</summary>
    public void ArrangeStatus(bool hideHomeIcons, MetaTaskItem? metaTaskItem, float delay)
    {
        var screenType =
            metaTaskItem == null ? ScreenType.META_EDIT_SCREEN
            : HasOptions(metaTaskItem) ? ScreenType.OPTION_SELECT
            : ScreenType.ANIMATION;
        if (metaTaskItem == null)
            UpdateUI(hideHomeIcons, task: null, screenType);
        SetHomeUIElements(hideHomeIcons, metaTaskItem, delay, metaTaskItem == null, screenType);
    }

    /// <summary>Slides everything but the room and the character off the screen, or back.</summary>
    public void SetHomeUIElements(bool hideHomeIcons, MetaTaskItem? metaTaskItem, float delay, bool immediateUpdate, ScreenType screenType)
    {
        IsStageCleared = hideHomeIcons;
        var (play, task) = (PlayButtonHolder, TaskButton.TasksButtonHolder);
        HomeIconGridController.IconMainMenuPageAnimation(hideHomeIcons, delay, SideClearance, HideDuration);
        SlideX(play, hideHomeIcons ? play.Size.X / 2 + SideClearance : _defaultPlayButtonX, delay);
        SlideX(task, hideHomeIcons ? -task.Size.X / 2 - SideClearance : _defaultTaskButtonX, delay);
        if (EditIcon != null)
            SlideX(EditIcon, hideHomeIcons ? EditIcon.Size.X : _defaultEditButtonX, delay);

        var hold = ScreenInput.Hold(this);
        SlideY(CollectablePanel, hideHomeIcons ? EdgeClearance + CollectablePanel.Size.Y : _defaultCollectableY, delay)
            .OnComplete(() =>
            {
                if (!immediateUpdate)
                    UpdateUI(hideHomeIcons, metaTaskItem, screenType);
            })
            .OnKill(hold.Dispose);
    }

    public void HideMenuBar(bool hide, float delay = 0)
    {
        var bar = HomeUIBottomViewController.Node;
        SlideY(bar, hide ? -(bar.Size.Y + EdgeClearance) : 0, delay);
    }

    private static bool HasOptions(MetaTaskItem task) => task.MetaTaskItemData?.IsOptionalTask == true;

    private void UpdateUI(bool hideHomeIcons, MetaTaskItem? task, ScreenType screenType)
    {
        if (_boardEntity == null)
            return;
        if (task != null && task.TaskNo == _metaData.GetRevealTaskNoForLevel(task.Level))
        {
            FlashInReveal(() => StartReveal(task));
        }
        else if (screenType == ScreenType.META_EDIT_SCREEN)
        {
            CharacterStageController.ChangeToEditMode(hideHomeIcons);
        }
        else
        {
            CharacterStageController.ArrangeCamera(screenType, task, hideHomeIcons, !hideHomeIcons);
            if (!(hideHomeIcons && task != null) && Lessons.IsPending(TutorialIndex.PlayLevelTwo))
                Lessons.Start(TutorialIndex.PlayLevelTwo);
        }
    }

    private void ArrangeEditScreen(bool enter, float delay)
    {
        SoundRaiser.RaiseButtonPress();
        HideMenuBar(enter, delay);
        ArrangeStatus(enter, metaTaskItem: null, delay);
    }

    private Tween SlideX(Node node, float x, float delay) => node.MoveAnchored(node.AnchoredPosition.WithX(x), HideDuration).Delay(delay);

    private Tween SlideY(Node node, float y, float delay) => node.MoveAnchored(node.AnchoredPosition.WithY(y), HideDuration).Delay(delay);

    private void RememberRestingPlaces()
    {
        _defaultCollectableY = CollectablePanel.AnchoredPosition.Y;
        _defaultPlayButtonX = PlayButtonHolder.AnchoredPosition.X;
        _defaultTaskButtonX = TaskButton.TasksButtonHolder.AnchoredPosition.X;
        _defaultEditButtonX = EditIcon?.AnchoredPosition.X ?? 0;
    }
}
