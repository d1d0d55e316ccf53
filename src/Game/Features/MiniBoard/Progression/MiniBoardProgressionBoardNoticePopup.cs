namespace RibbonRoom;

/// <summary>Between two rooms: the piece that opened the door, and what else comes along. The door waits for the player to go on.</summary>
public sealed class MiniBoardProgressionBoardNoticePopup : BasePopup
{
    public Picture TargetRewardImage = null!;

    /// <summary>What waits in the bubble besides.</summary>
    public Node RewardArea = null!;
    public Picture RewardAreaRewardImage = null!;
    public Label RewardCountText = null!;
    public List<Label> InfoTextList = [];

    private MiniBoardProgressionHandler _handler = null!;

    public override Action BackAction => StayOpen;

    public override string GetName() => "feature_boardnotice_" + _handler.GetReportName();

    /// <summary>Ends when the player goes on.</summary>
    public static Task Show(MiniBoardProgressionHandler handler, CancellationToken life)
    {
        PopupManager.Open<MiniBoardProgressionBoardNoticePopup>(popup => popup.Initialize(handler), byItself: true);
        return Async.Until(() => !PopupManager.IsPopupActive<MiniBoardProgressionBoardNoticePopup>(), life);
    }

    public void Initialize(MiniBoardProgressionHandler handler)
    {
        _handler = handler;
        TitleText?.Text = handler.Text("key_notice_popup_title");
        foreach (var (i, text) in InfoTextList.Index())
            text.Text = handler.Text($"key_notice_popup_info_{i}");

        // The piece itself lies on top of the bubble.
        var waiting = handler.MiniBoardEntity.ActiveRewards;
        TargetRewardImage.Sprite = handler.MiniBoardData.GetBoardItemData(waiting[^1].Kind())?.Image;
        var others = waiting.SkipLast(1).Where(reward => !MiniBoardData.IsCurrency(reward.SetID)).ToList();
        RewardArea.SetActive(others.Count > 0);
        if (others is not [.., var newest])
            return;
        RewardAreaRewardImage.Sprite = MiniBoardRewardAreaController.GetTopMostRewardSprite(handler, newest);
        RewardCountText.Text = $"{others.Count}";
    }
}
