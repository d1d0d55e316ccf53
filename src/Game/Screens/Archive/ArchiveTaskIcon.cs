/*
 * Shows an archive task on the task strip with a countdown, and opens the popup for the exchange
 * when clicked. Initialize must run first, because it creates the task and finds the saved entry
 * that the countdown reads every frame.
 */
namespace RibbonRoom;

/// <summary>The icon on the task strip that offers to exchange outdated items.</summary>
public class ArchiveTaskIcon : FeatureTaskStripIcon
{
    public Picture SpawnerImage = null!;
    public Label CountdownText = null!;

    private ArchiveTask _archiveTask = null!;
    private InventoryEntity.ArchiveTaskEntity? _savedArchiveTask;
    /// <summary>
    /// Starts at -1, which the clamped countdown can't reach, so the text is written on the first
    /// update even if no time is left.
    /// </summary>
    private long _countdownSeconds = -1;

    public void Initialize(ItemChainVersion chainVersion, BoardController board)
    {
        _archiveTask = new(board.BoardData, chainVersion);
        // IsForChainVersion reads _archiveTask, so the task has to be created before this search.
        _savedArchiveTask = board.PlayerSave.Inventory.ArchiveTaskItems?.Find(task => IsForChainVersion(task.LinkId));
        SpawnerImage.Sprite = _archiveTask.GetMaxLevelSpawnerData().Image;
        EventRaiser.ReportScreenElementShown(new("scrollable", _archiveTask.ItemChainVersion.GetArchiveTaskNameForAnalytics()));
    }

    public bool IsForChainVersion(ItemChainVersionId versionId) => versionId == _archiveTask.ItemChainVersionId;

    public void SetVisible(bool isVisible) => Button.Node.SetActive(isVisible);

    protected override void UpdateEveryFrame()
    {
        // Without a saved entry there is no end time, and the text is left alone.
        if (_savedArchiveTask == null)
            return;
        // Reads the end time afresh, so one that is set after Initialize is picked up. With an end
        // at 1000 and a clock at 940 this gives 60; at 1010 it gives 0 and not -10.
        var seconds = Math.Max(0, _savedArchiveTask.EndTimeSeconds - DateUtils.GetCurrentUnixSeconds());
        if (seconds == _countdownSeconds)
            return;
        _countdownSeconds = seconds;
        // The formatter is given milliseconds. The text is set just when the second changes, not
        // on every frame.
        CountdownText.Text = TimeFormatter.GetCountdownText(seconds * 1000);
    }

    protected override void OnClicked()
    {
        // Passing the icon and the task makes the popup open with the claim panel instead of the
        // introduction.
        ArchiveItemsPopup.Open(_archiveTask.ItemChainVersion, Node, _archiveTask);
        EventRaiser.RequestPlayerDataSave();
    }
}
