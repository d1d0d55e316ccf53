/*
 * Runs as an introduction when no model is given and as the exchange when there is one. In the
 * introduction, continuing calls StartArchiveTask, which adds an icon to the task strip, activates
 * the saved task, flies the picture to the icon and then closes the popup. With a model,
 * continuing calls ArchiveItems and closes at once, while the items go on flying. Initialize fills
 * the fields that both ways share and must run before the button is used.
 */
namespace RibbonRoom;

/// <summary>Either introduces the offer to exchange an outdated generation of items for a reward, or carries out the exchange.</summary>
public partial class ArchivePopup : BasePopup
{
    private const float BackgroundFadeSeconds = 0.2f;
    private const float IntroDelaySeconds = 0.4f;

    public AnimationLoop FlyTaskToStripLoop = null!,
        FlyItemToIconLoop = null!,
        FadeOutLoop = null!;
    public Node TaskPicture = null!,
        IntroPanel = null!,
        ClaimPanel = null!;
    public Picture TaskItemImage = null!,
        ClaimItemImage = null!,
        RewardImage = null!;
    public Group FadeOutGroup = null!;
    public Button ContinueButton = null!;

    private BoardController _board = null!;
    private ItemChainLink _itemChainLink = null!;
    private Node? _taskIcon;
    /// <summary>
    /// Null means introduction. The reported name and the action of the continue button depend on
    /// it.
    /// </summary>
    private ItemsToArchive? _archiveTask;
    private bool _isContinueClicked;

    public override bool FillsScreen => true;

    private static ItemChainManager ItemChains => MasterController.Instance.FeatureManager.ItemChainManager;

    public override string GetReportedName() => _archiveTask != null ? "archive_popup_clicked" : "archive_popup_intro";

    /// <summary>
    /// There is no separate way to decline: closing does the same as the continue button.
    /// </summary>
    public override void OnCloseClicked() => OnContinueClicked();

    public override bool HasDimBackground() => true;

    public override bool IgnoresBackgroundClicks() => false;

    /// <summary>Opens the introduction, or the exchange itself if the task icon and model are given.</summary>
    public static void Open(ItemChainLink itemLink, Node? taskIcon = null, ItemsToArchive? model = null) =>
        PopupManager.Open<ArchivePopup>(
            popup => popup.Initialize(itemLink, taskIcon, model),
            isAutomatic: true,
            screenType: PopupScreenType.HeightScaled
        );

    public void Initialize(ItemChainLink itemLink, Node? taskIcon, ItemsToArchive? model)
    {
        var board = CurrentGame.ShownBoard!;
        var isIntro = model == null;
        if (isIntro)
            DelayOpening(IntroDelaySeconds);
        _board = board;
        _itemChainLink = itemLink;
        _taskIcon = taskIcon;
        _archiveTask = model;
        // For the introduction a temporary model is built from the board data, since just the
        // spawner's picture is needed.
        var spawner = (model ?? new(board.BoardData, itemLink)).GetMaxLevelSpawnerData();
        TaskItemImage.Sprite = spawner.Image;
        ClaimItemImage.Sprite = spawner.Image;
        IntroPanel.SetActive(isIntro);
        TaskPicture.SetActive(isIntro);
        ClaimPanel.SetActive(!isIntro);
        // The reward picture is set for the exchange alone, and stays unchanged if the link has no
        // reward.
        if (!isIntro && ItemChains.GetArchiveReward(itemLink.LinkID) is { } reward)
            RewardImage.Sprite = reward.Sprite;
        ContinueButton.Clicked += OnContinueClicked;
    }

    public void OnContinueClicked()
    {
        if (_isContinueClicked)
            return;
        // Set before the work begins, so that further clicks during the flight do not add a second
        // icon.
        _isContinueClicked = true;
        if (_archiveTask == null)
        {
            // Returns without closing, because StartArchiveTask needs the popup's picture for the
            // flight and closes the popup itself.
            StartArchiveTask().FireAndForget();
            return;
        }

        ArchiveItems(_archiveTask);
        Close();
    }

    private async Task StartArchiveTask()
    {
        // Held until the method ends, also when a wait is cancelled or fails, so that input is not
        // left blocked.
        using var inputBlock = ScreenInput.Block();
        var icon = _board.TaskStripController.AddArchiveTaskIcon(_itemChainLink);
        // The saved task may be missing. Then no end time is set, but the icon is still added and
        // the flight still runs.
        var savedTask = _board.BoardEntity.Inventory.ArchiveTaskItems?.Find(task => task.LinkId == _itemChainLink.LinkID);
        if (savedTask != null)
        {
            savedTask.Activated = true;
            savedTask.EndTimeSeconds = ItemChains.GetArchiveTaskEndTime();
        }
        EventBusRaiser.SavePlayerData();

        // The target rectangle is read after the frame has ended and after the scroll event, so
        // that the flight aims at where the icon is by then.
        await Async.WaitForEndOfFrame(DestroyToken);
        EventBus<TaskEvents.ScrollToTaskStripElement>.Raise(new(icon.Node));
        await FlyTaskToStrip(icon.Node.WorldRect.Center).WaitForEnd(DestroyToken);
        // The picture is destroyed and the icon shown in direct succession, so that the icon seems
        // to take the picture's place.
        TaskPicture.Destroy();
        icon.SetVisible(true);
        Close();
    }

    private Tween FlyTaskToStrip(Vector2 target)
    {
        FadeOutLoop.StartAnimation(FadeOutGroup.Node, FadeOutGroup);
        Layer?.ActiveBackground?.FadeOut(BackgroundFadeSeconds, FadeOutLoop.GetDurationSeconds());

        // The picture first moves away from the icon, then flies to it.
        var distance = target - TaskPicture.WorldPosition;
        var drawBackStep = FlyTaskToStripLoop.FindStepByKey<DoAnchorPosOffset>("doAnchor")!;
        // Remembered because the step belongs to the shared animation loop and is changed in place
        // below.
        var configuredOffset = drawBackStep.Offset;
        // Falls back to zero when the picture is already at the target, since normalizing a zero
        // vector would give NaN.
        var direction = distance.Length() > 1e-5f ? Vector2.Normalize(distance) : Vector2.Zero;
        // Points away from the icon with the configured length, and must be set before the
        // animation starts. For a distance of (80, 60) the direction is (0.8, 0.6), so a
        // configured length of 20 gives (-16, -12).
        drawBackStep.Offset = -configuredOffset.Length() * direction;
        var flight = FlyTaskToStripLoop.StartAnimation(TaskPicture, target);
        // Restores the configured offset after the flight, because other flights use the same animation loop.
        return flight.OnKill(() => drawBackStep.Offset = configuredOffset);
    }
}
