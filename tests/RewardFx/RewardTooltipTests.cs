namespace Tests.RewardFxTests;

public class RewardTooltipTests : UiTestBase
{
    private static RewardEntry CreateChest(int rewardCount) =>
        RewardEntry.CreateChest(1, Enumerable.Repeat(RewardEntry.CreateCurrency((int)CollectableType.Gem, 5), rewardCount));

    [Theory]
    [InlineData(-480, -1000, 3, true)]
    [InlineData(480, 1100, 3, false)]
    [InlineData(100, 0, 3, true)]
    [InlineData(0, 0, 5, true)]
    [InlineData(-100, 0, 9, true)]
    [InlineData(-100, 0, 16, true)]
    public void TheTooltipOpensOnTheFreeSideOfItsPicture(float x, float y, int rewards, bool isAbovePicture)
    {
        var (picture, tooltip) = OpenTooltip(new(x, y), rewards);
        var panel = tooltip.BackgroundImage.Node.WorldRect;
        Assert.Equal(isAbovePicture, panel.Center.Y > picture.WorldPosition.Y);
        // The tooltip extends towards the middle of the screen, which is at 0.
        var extendsTo = panel.Center.X - picture.WorldPosition.X;
        Assert.True(extendsTo * x <= 0.01f, $"From {x} it extends by {extendsTo}");
    }

    public static TheoryData<float, float, int> TooltipPositions =>
        new()
        {
            { -480, -1000, 3 },
            { 480, 1100, 3 },
            { 100, 0, 3 },
            { 0, 0, 5 },
            { -100, 0, 9 },
            { -100, 0, 16 },
        };

    [Theory]
    [MemberData(nameof(TooltipPositions))]
    public void TheTooltipStaysOnTheScreenAndPointsToItsUncoveredPicture(float x, float y, int rewards)
    {
        var (picture, tooltip) = OpenTooltip(new(x, y), rewards);
        var panel = tooltip.BackgroundImage.Node.WorldRect;
        var view = Camera.CurrentVisibleArea.Expand(-0.1f);
        Assert.True(view.Contains(panel.Min) && view.Contains(panel.Max), $"{panel} {view}");
        Assert.False(panel.Overlaps(picture.WorldRect));
        Assert.Equal(picture.WorldPosition.X, tooltip.ArrowImage.Node.WorldPosition.X, 0.01f);
    }

    [Theory]
    [MemberData(nameof(TooltipPositions))]
    public void ATapBesideTheTooltipClosesIt(float x, float y, int rewards)
    {
        var (_, tooltip) = OpenTooltip(new(x, y), rewards);
        Assert.True(tooltip.Node.Active);
        Engine.Tap(new Vector2(20, 1800));
        Assert.False(tooltip.Node.Active);
    }

    [Fact]
    public void TheInfoIconOpensTheTooltipAlsoWhereItSticksOutOfThePicture()
    {
        var picture = CreateView<RewardView>("RewardView");
        picture.ShowReward(CreateChest(1), opensTooltip: true);
        Engine.RunFor(0.1f);
        var icon = picture.InfoIcon!.WorldRect;
        Assert.True(icon.Max.Y > picture.Node.WorldRect.Max.Y);
        Engine.Tap(Camera.WorldToScreen(new(icon.Center.X, icon.Max.Y - icon.Height / 10)));
        Assert.True(picture.Node.GetComponentInChildren<RewardContentsTooltip>()!.Node.Active);
    }

    private (Node Picture, RewardContentsTooltip Tooltip) OpenTooltip(Vector2 place, int rewardCount)
    {
        var picture = CreateView<RewardView>("RewardView");
        picture.Node.Position = place;
        picture.ShowReward(CreateChest(rewardCount), opensTooltip: true);
        picture.TooltipController.OnClicked();
        Engine.RunFor(0.3f);
        return (picture.Node, picture.Node.GetComponentInChildren<RewardContentsTooltip>()!);
    }
}
