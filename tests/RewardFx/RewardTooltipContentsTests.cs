namespace Tests.RewardFxTests;

public sealed class RewardTooltipContentsTests : RewardTestBase
{
    private static RewardEntry CreateChest(int rewardCount) =>
        RewardEntry.CreateChest(1, Enumerable.Repeat(RewardEntry.CreateCurrency(GemId, 5), rewardCount));

    private static int CountRewardsInTooltip(RewardView rewardView) =>
        rewardView.TooltipController.Node.GetComponentsInChildren<RewardView>(activeOnly: true).Count;

    [Fact]
    public void ATapOnARewardOpensItsTooltipAndATapElsewhereClosesIt()
    {
        var rewardView = ViewFactory.Create<RewardView>(nameof(RewardView), RewardLayer.LayerNode);
        var positionOfReward = Camera.WorldToScreen(rewardView.Node.WorldPosition);
        rewardView.ShowReward(CreateChest(2), opensTooltip: true);
        Game.Tap(positionOfReward);
        // A second tap on the reward leaves the tooltip open.
        Game.Tap(positionOfReward);
        Assert.Equal(2, CountRewardsInTooltip(rewardView));

        const string PositionElsewhere = "px:900,400";
        Game.Tap(PositionElsewhere);
        Assert.Equal(0, CountRewardsInTooltip(rewardView));

        // The tooltip shows the contents of the new reward, not of the old one.
        rewardView.ShowReward(CreateChest(3), opensTooltip: true);
        Game.Tap(positionOfReward);
        Assert.Equal(3, CountRewardsInTooltip(rewardView));

        // Without the option, a tap opens no tooltip.
        rewardView.ShowReward(CreateChest(3), opensTooltip: false);
        Game.Tap(positionOfReward);
        Assert.Equal(0, CountRewardsInTooltip(rewardView));
    }

    [Fact]
    public void ScrollingClosesTheTooltip()
    {
        var list = new Node("List", RewardLayer.LayerNode) { Size = new(900) }.AddComponent<ScrollView>();
        var content = new Node("Content", list.Node) { Size = new(900, 3000) };
        var rewardView = ViewFactory.Create<RewardView>(nameof(RewardView), content);
        rewardView.ShowReward(CreateChest(2), opensTooltip: true);
        rewardView.TooltipController.OnClicked();
        Game.RunFrames(2);
        Assert.Equal(2, CountRewardsInTooltip(rewardView));
        list.ScrollOffset += new Vector2(0, 200);
        Game.RunFrames(2);
        Assert.Equal(0, CountRewardsInTooltip(rewardView));
    }
}
