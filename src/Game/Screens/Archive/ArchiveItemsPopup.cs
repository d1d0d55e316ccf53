/*
 * Shows one of two panels, depending on whether an archive task was passed to Open. Without one it
 * is the introduction, and continuing puts the task on the task strip; with one it is the claim
 * panel, and continuing exchanges the items. Initialize must run before the other steps, since it
 * sets the board, version, icon and task that they share. Both ways start in OnContinueClicked,
 * which acts once per popup.
 */
namespace RibbonRoom;

/// <summary>
/// Introduces the offer to exchange outdated items for a reward. When opened from the task icon, it carries out the exchange.
/// </summary>
public partial class ArchiveItemsPopup : BasePopup, IEventReceiver<BoardEvents.ArchiveTaskEnded>
{
    private const float BackgroundFadeSeconds = 0.2f;
    private const float IntroDelaySeconds = 0.4f;
    /// <summary>
    /// Must match the key of a DoAnchorPosOffset step in FlyTaskToStripAnimation, because the step
    /// is looked up by this key and used without a null check.
    /// </summary>
    private const string MoveAwayFromIconStepKey = "doAnchor";

    public AnimationPreset FlyTaskToStripAnimation = null!,
        FlyItemToIconAnimation = null!,
        FadeOutAnimation = null!;
    public Node TaskPicture = null!,
        IntroPanel = null!,
        ClaimPanel = null!;
    public Picture SpawnerImageInTaskPicture = null!,
        SpawnerImageInClaimPanel = null!,
        RewardImage = null!;
    public Group FadeOutGroup = null!;
    public Button ContinueButton = null!;

    private BoardController _board = null!;
    private ItemChainVersion _itemChainVersion = null!;
    private Node? _taskIcon;
    /// <summary>
    /// Null while the popup is an introduction. This field decides the analytics name and what the
    /// continue button does.
    /// </summary>
    private ArchiveTask? _archiveTask;
    private bool _isContinueClicked;

    public override bool FillsScreen => true;

    private static ItemChainManager ItemChains => CurrentGame.ItemChains;

    public override string GetNameForAnalytics() => _archiveTask != null ? "archive_popup_clicked" : "archive_popup_intro";

    /// <summary>
    /// Closes the popup in either mode, without comparing the version that the event is about.
    /// </summary>
    public void OnEvent(BoardEvents.ArchiveTaskEnded e) => PopupManager.Close<ArchiveItemsPopup>();

    /// <summary>
    /// Closing counts as continuing, so the close button also adds the task to the strip or carries
    /// out the exchange.
    /// </summary>
    public override void OnCloseClicked() => OnContinueClicked();

    public override bool HasDimBackground() => true;

    public override bool IgnoresBackgroundClicks() => false;

    /// <summary>Opens the introduction, or the exchange itself if the task icon and the archive task are given.</summary>
    public static void Open(ItemChainVersion itemVersion, Node? taskIcon = null, ArchiveTask? archiveTask = null) =>
        PopupManager.Open<ArchiveItemsPopup>(
            popup => popup.Initialize(itemVersion, taskIcon, archiveTask),
            isAutomatic: true,
            containerType: PopupContainerType.HeightScaled
        );

    public void Initialize(ItemChainVersion itemVersion, Node? taskIcon, ArchiveTask? archiveTask)
    {
        _board = CurrentGame.ShownBoard!;
        _itemChainVersion = itemVersion;
        _taskIcon = taskIcon;
        _archiveTask = archiveTask;
        // The introduction has no task yet, so a temporary one is created just to look up the
        // spawner.
        var spawner = (archiveTask ?? new(_board.BoardData, itemVersion)).GetMaxLevelSpawnerData();
        SpawnerImageInTaskPicture.Sprite = spawner.Image;
        SpawnerImageInClaimPanel.Sprite = spawner.Image;
        ShowIntroOrClaimPanel(isIntro: archiveTask == null);
        ContinueButton.Clicked += OnContinueClicked;
    }

    /// <summary>
    /// If no reward is found, the claim panel keeps the picture that RewardImage already has.
    /// </summary>
    private void ShowIntroOrClaimPanel(bool isIntro)
    {
        IntroPanel.SetActive(isIntro);
        TaskPicture.SetActive(isIntro);
        ClaimPanel.SetActive(!isIntro);
        if (isIntro)
            DelayOpening(IntroDelaySeconds);
        else if (ItemChains.ArchivedItemExchange.FindReward(_itemChainVersion.VersionId) is { } reward)
            RewardImage.Sprite = reward.Sprite;
    }

    public void OnContinueClicked()
    {
        if (_isContinueClicked)
            return;
        // Set before any work starts, because the popup stays open during the flight to the strip
        // and a second click would add the task again.
        _isContinueClicked = true;
        if (_archiveTask == null)
        {
            // The popup is not closed here, because AddArchiveTaskToTaskStrip closes it after the
            // picture has landed.
            RunOrClose(AddArchiveTaskToTaskStrip());
            return;
        }

        // The popup closes even if the exchange throws; the exception still reaches the caller.
        try
        {
            ExchangeItemsForReward(_archiveTask);
        }
        finally
        {
            Close();
        }
    }
}
