namespace RibbonRoom;

/// <summary>The icon of the archive task on the task strip, with its remaining time.</summary>
public class ArchiveTaskIcon : FeatureTaskStripIcon
{
    public Picture SpawnerImage = null!;
    public Label CountdownText = null!;

    private ArchiveTaskModel _model = null!;
    private InventoryEntity.ArchiveTaskEntity? _archiveTaskEntity;
    private long _countdownSeconds = -1;

    public void Initialize(ItemLinkModel link, BoardController board)
    {
        _model = new(board.BoardData, link);
        _archiveTaskEntity = board.BoardEntity.Inventory.ArchiveTaskItems?.Find(task => IsForItemLink(task.LinkId));
        SpawnerImage.Sprite = _model.GetSpawnerData().Image;
        EventBusRaiser.ReportElementShown(new("scrollable", _model.ItemLink.GetReportedArchiveTaskName()));
    }

    public bool IsForItemLink(ItemLinkID linkID) => linkID == _model.ItemLinkId;

    public void SetVisible(bool isVisible) => Button.Node.SetActive(isVisible);

    protected override void UpdateEveryFrame()
    {
        if (_archiveTaskEntity == null)
            return;
        var seconds = Math.Max(0, _archiveTaskEntity.EndTimeSeconds - DateUtils.GetCurrentUnixSeconds());
        if (seconds == _countdownSeconds)
            return;
        _countdownSeconds = seconds;
        CountdownText.Text = TimeTexts.GetCountdownText(seconds * 1000);
    }

    protected override void OnClicked()
    {
        ArchivePopup.Open(_model.ItemLink, Node, _model);
        EventBusRaiser.SaveBoard();
    }
}
