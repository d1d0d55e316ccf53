namespace RibbonRoom;

// The bag with the rewards that were won so far. A tap shows its contents.
public sealed partial class HatTrickMainPopup
{
    public void OnWonRewardsClicked()
    {
        var wonRewards = HatTrickHandler.WonRewards;
        if (wonRewards.Count == 0)
        {
            ShowHintText("key_inventory_empty", WonRewardsButton.Node.WorldPosition);
            return;
        }
        ResizeWonRewardsTooltip(wonRewards.Count);
        WonRewardsLayout.Node.DestroyChildren();
        wonRewards.CreateRewardViews(WonRewardsLayout.Node);
        WonRewardsTooltip.OpenOrClose(WonRewardsButton.Node);
    }

    /// <summary>Resizes the panel of the bag. A row has room for three to five rewards. Further rewards need more rows.</summary>
    private void ResizeWonRewardsTooltip(int rewardCount)
    {
        const int MinColumns = 3,
            MaxColumns = 5,
            ItemSize = 150,
            MinWidth = 492,
            MinHeight = 226;
        var addedColumns = Math.Clamp(rewardCount, MinColumns, MaxColumns) - MinColumns;
        var addedRows = (rewardCount - 1) / MaxColumns;
        WonRewardsTooltip.Node.SizeRelativeToAnchors = new(MinWidth + addedColumns * ItemSize, MinHeight + addedRows * ItemSize);
    }
}
