/*
 * Keeps an archive task visible on the strip and counts down the time left for it. Initialize
 * builds the model and looks up the saved entry, UpdateTick refreshes the text from that entry,
 * and a click opens ArchivePopup with the icon and the model, which selects the exchange instead
 * of the introduction.
 */
namespace RibbonRoom;

/// <summary>The archive task's icon on the task strip, with the time that is left for it.</summary>
public class ArchiveTaskScrollableIconPresenter : FeatureStripIcon
{
    public Picture SpawnerImage = null!;
    public Label CountdownText = null!;

    private ArchiveTaskScrollableIconModel _model = null!;
    private InventoryEntity.ArchiveTaskEntity? _archiveTaskEntity;
    /// <summary>
    /// No real countdown value is negative, so -1 forces the first update to write the text.
    /// </summary>
    private long _shownSeconds = -1;

    public void Initialize(ItemLinkModel link, BoardController board)
    {
        _model = new(board.BoardData, link);
        // The match goes through _model, which must therefore be assigned on the line before.
        _archiveTaskEntity = board.BoardEntity.Inventory.ArchiveTaskItems?.Find(task => DoesLinkIDMatch(task.LinkId));
        SpawnerImage.Sprite = _model.GetBoardItemData().Image;
        EventBusRaiser.ReportElementShown(new("scrollable", _model.ItemLink.GetReportName()));
    }

    public bool DoesLinkIDMatch(ItemLinkID linkID) => linkID == _model.LinkID;

    public void SetVisibility(bool isVisible) => Button.Node.SetActive(isVisible);

    protected override void UpdateTick()
    {
        if (_archiveTaskEntity == null)
            return;
        // An end time in the past counts as 0, so the text stops there. An end at 500 gives 20 at
        // second 480 and 0 from second 500 on.
        var seconds = Math.Max(0, _archiveTaskEntity.EndTimeSeconds - DateUtils.CurrentSecond());
        // Several ticks fall within one second, and those after the first leave the text as it is.
        if (seconds == _shownSeconds)
            return;
        _shownSeconds = seconds;
        CountdownText.Text = TimeTexts.GetCountdownText(seconds * 1000);
    }

    protected override void OnClicked()
    {
        ArchivePopup.Open(_model.ItemLink, Node, _model);
        EventBusRaiser.SaveBoard();
    }
}
