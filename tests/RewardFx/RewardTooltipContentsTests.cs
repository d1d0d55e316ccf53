/*
 * Checks when the tooltip with a chest's contents opens and closes, and that it shows the current
 * contents. Each test puts a RewardView on the layer for flying rewards, taps it or calls its
 * opener, and counts the reward views inside the tooltip. That count stands for both the contents
 * and the state, because a closed tooltip gives 0.
 */
namespace Tests.RewardFxTests;

public sealed class RewardTooltipContentsTests : RewardTestBase
{
    private static RewardEntry CreateChest(int rewardCount) =>
        RewardEntry.CreateForChest(1, Enumerable.Repeat(RewardEntry.CreateForCurrency(GemCurrencyId, 5), rewardCount));

    /// <summary>
    /// Only active views count, so entries that still exist in a hidden tooltip are left out.
    /// </summary>
    private static int CountRewardsInTooltip(RewardView rewardView) =>
        rewardView.TooltipOpener.Node.GetComponentsInChildren<RewardView>(activeOnly: true).Count;

    [Fact]
    public void ATapOnARewardOpensItsTooltipAndATapElsewhereClosesIt()
    {
        var rewardView = ShowChest(rewardCount: 2);
        TapReward(rewardView);
        // A second tap on the reward leaves the tooltip open.
        TapReward(rewardView);
        Assert.Equal(2, CountRewardsInTooltip(rewardView));

        Game.Tap(ScreenPositionBesideReward);
        Assert.Equal(0, CountRewardsInTooltip(rewardView));
    }

    [Fact]
    public void TheTooltipShowsTheContentsOfANewRewardThatReplacesTheOldOne()
    {
        var rewardView = ShowChest(rewardCount: 2);
        TapReward(rewardView);
        Game.Tap(ScreenPositionBesideReward);

        // The tooltip has already been opened with two rewards, so a count of 3 shows that its
        // contents were replaced and not kept.
        rewardView.ShowReward(CreateChest(rewardCount: 3), opensTooltip: true);
        TapReward(rewardView);
        Assert.Equal(3, CountRewardsInTooltip(rewardView));
    }

    [Fact]
    public void TheTooltipOfARewardCanBeSwitchedOff()
    {
        var rewardView = ShowChest(rewardCount: 2);
        // The view first has a working tooltip, so this also checks that an existing one is
        // switched off.
        rewardView.ShowReward(CreateChest(rewardCount: 3), opensTooltip: false);
        TapReward(rewardView);
        Assert.Equal(0, CountRewardsInTooltip(rewardView));
    }

    private const string ScreenPositionBesideReward = "px:900,400";

    private static RewardView ShowChest(int rewardCount)
    {
        var rewardView = ViewFactory.Create<RewardView>(nameof(RewardView), FlyingRewardsLayer.LayerNode);
        rewardView.ShowReward(CreateChest(rewardCount), opensTooltip: true);
        return rewardView;
    }

    private void TapReward(RewardView rewardView) => Game.Tap(Camera.WorldToScreen(rewardView.Node.WorldPosition));

    [Fact]
    public void ScrollingClosesTheTooltip()
    {
        var list = new Node("List", FlyingRewardsLayer.LayerNode) { Size = new(900) }.AddComponent<ScrollView>();
        // The content is much taller than the list, which leaves room to scroll.
        var content = new Node("Content", list.Node) { Size = new(900, 3000) };
        var rewardView = ViewFactory.Create<RewardView>(nameof(RewardView), content);
        rewardView.ShowReward(CreateChest(rewardCount: 2), opensTooltip: true);
        // Opens the tooltip directly, without a tap that the list could also react to.
        rewardView.TooltipOpener.OnClicked();
        Game.RunFrames(2);
        Assert.Equal(2, CountRewardsInTooltip(rewardView));
        // Moves the list by code instead of a drag, so the tooltip has to react to the scrolling
        // itself and not to a touch.
        list.ScrollOffset += new Vector2(0, 200);
        Game.RunFrames(2);
        Assert.Equal(0, CountRewardsInTooltip(rewardView));
    }
}
