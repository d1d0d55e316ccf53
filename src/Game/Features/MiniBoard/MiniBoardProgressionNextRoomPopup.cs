/*
 * Fills the popup shown between two rooms from the handler's saved rewards. Initialize must run
 * before GetNameForAnalytics, which reads _handler. The last saved reward supplies the main
 * picture; the others, without currency items, supply the bubble's picture and count.
 */
namespace RibbonRoom;

/// <summary>
/// Shown between two rooms: the piece of furniture that opened the door, and the items that the player takes to the next room.
/// </summary>
public sealed class MiniBoardProgressionNextRoomPopup : BasePopup
{
    public Picture GoalFurniturePicture = null!;

    public Node KeptRewardsBubble = null!;
    public Picture KeptRewardPicture = null!;
    public Label KeptRewardCountText = null!;
    public List<Label> InfoTexts = [];

    private MiniBoardProgressionHandler _handler = null!;

    public override Action EscapeOrOutsideClickAction => DoNothing;

    public override string GetNameForAnalytics() => "feature_boardnotice_" + _handler.GetFeatureNameForAnalytics();

    public void Initialize(MiniBoardProgressionHandler handler)
    {
        _handler = handler;
        TitleText?.Text = handler.GetEventText("key_notice_popup_title");
        foreach (var (i, text) in InfoTexts.Index())
            text.Text = handler.GetEventText($"key_notice_popup_info_{i}");

        var rewardsWithGoalPieceLast = handler.SavedProgress.ActiveRewards;
        // The list must hold at least the goal piece, since this index throws on an empty list.
        var roomGoalPiece = rewardsWithGoalPieceLast[^1];
        // Currency items count neither for the picture nor for the number: with a chair, a coin
        // item and the goal piece saved, the bubble shows the chair and "1".
        var otherRewards = rewardsWithGoalPieceLast.SkipLast(1).Where(reward => !MiniBoardData.IsCurrencyItemSet(reward.SetID)).ToList();
        GoalFurniturePicture.Sprite = handler.MiniBoardData.GetItemData(roomGoalPiece.ToItemInfo())?.Image;
        KeptRewardsBubble.SetActive(otherRewards.Count > 0);
        if (otherRewards.Count == 0)
            return;
        KeptRewardPicture.Sprite = MiniBoardRewardBubble.FindRewardSprite(handler, otherRewards[^1]);
        KeptRewardCountText.Text = $"{otherRewards.Count}";
    }
}
