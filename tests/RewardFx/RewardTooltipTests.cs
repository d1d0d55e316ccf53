/*
 * Checks where the tooltip of a chest picture opens and how it closes. OpenTooltip places a
 * RewardView at a world position, fills it with a chest, opens the tooltip through its controller
 * and hands back both nodes; OpenTooltipAndGetPanel narrows that to the rectangle of the
 * background, which the placement tests compare with the picture. World positions have their zero
 * in the middle of the screen and y grows upwards, while taps take screen coordinates, so the two
 * must not be mixed.
 */
namespace Tests.RewardFxTests;

public class RewardTooltipTests : UiTestBase
{
    /// <summary>
    /// The entries are equal, so the cases differ only in how many the tooltip has to list, not in
    /// what it lists.
    /// </summary>
    private static RewardEntry CreateChest(int rewardCount) =>
        RewardEntry.CreateChest(1, Enumerable.Repeat(RewardEntry.CreateCurrency((int)CollectableType.Gem, 5), rewardCount));

    [Theory]
    [InlineData(480, 1100, 3)]
    public void TheTooltipOpensBelowAPictureAtTheTopOfTheScreen(float x, float y, int rewards)
    {
        var (picture, panel) = OpenTooltipAndGetPanel(x, y, rewards);
        Assert.True(panel.Center.Y <= picture.WorldPosition.Y);
    }

    [Theory]
    [InlineData(-480, -1000, 3)]
    [InlineData(100, 0, 3)]
    [InlineData(0, 0, 5)]
    [InlineData(-100, 0, 9)]
    [InlineData(-100, 0, 16)]
    public void TheTooltipOpensAboveAPictureThatIsNotAtTheTop(float x, float y, int rewards)
    {
        var (picture, panel) = OpenTooltipAndGetPanel(x, y, rewards);
        Assert.True(panel.Center.Y > picture.WorldPosition.Y);
    }

    [Theory]
    [MemberData(nameof(TooltipPositionsAndRewardCounts))]
    public void TheTooltipExtendsTowardsTheMiddleOfTheScreen(float x, float y, int rewards)
    {
        var (picture, panel) = OpenTooltipAndGetPanel(x, y, rewards);
        // The middle of the screen is at 0, so a picture on the left has a negative x, and its tooltip extends in the positive direction.
        var extendsTo = panel.Center.X - picture.WorldPosition.X;
        // The product is negative when the signs differ: a picture at -480 whose panel lies 100 to
        // its right gives -48000. At x = 0 the product is 0, so either direction passes there.
        Assert.True(extendsTo * x <= 0.01f, $"From {x} it extends by {extendsTo}");
    }

    private (Node Picture, Rect Panel) OpenTooltipAndGetPanel(float x, float y, int rewards)
    {
        var (picture, tooltip) = OpenTooltip(new(x, y), rewards);
        return (picture, tooltip.BackgroundImage.Node.WorldRect);
    }

    public static TheoryData<float, float, int> TooltipPositionsAndRewardCounts =>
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
    [MemberData(nameof(TooltipPositionsAndRewardCounts))]
    public void TheTooltipStaysOnTheScreenAndDoesNotCoverItsPicture(float x, float y, int rewards)
    {
        var (picture, tooltip) = OpenTooltip(new(x, y), rewards);
        var panel = tooltip.BackgroundImage.Node.WorldRect;
        // Shrinking the view a little makes a panel that exactly touches the edge fail too.
        var view = Camera.CurrentVisibleArea.Expand(-0.1f);
        Assert.True(view.Contains(panel.Min) && view.Contains(panel.Max), $"{panel} {view}");
        Assert.False(panel.Overlaps(picture.WorldRect));
        // The arrow has to stay over the picture even when the panel extends to one side.
        Assert.Equal(picture.WorldPosition.X, tooltip.ArrowImage.Node.WorldPosition.X, 0.01f);
    }

    [Theory]
    [MemberData(nameof(TooltipPositionsAndRewardCounts))]
    public void ATapBesideTheTooltipClosesIt(float x, float y, int rewards)
    {
        var (_, tooltip) = OpenTooltip(new(x, y), rewards);
        Assert.True(tooltip.Node.Active);
        // This is a screen position, unlike x and y, and it is the same for all cases.
        var placeAtLeftEdge = new Vector2(20, 1800);
        Engine.Tap(placeAtLeftEdge);
        Assert.False(tooltip.Node.Active);
    }

    [Fact]
    public void TheInfoIconOpensTheTooltipEvenOutsideThePicture()
    {
        var picture = CreateView<RewardView>("RewardView");
        picture.ShowReward(CreateChest(1), opensTooltip: true);
        Engine.RunFor(0.1f);
        var icon = picture.InfoIcon!.WorldRect;
        // Without this the tap below could hit the picture itself and would prove nothing about
        // the icon.
        Assert.True(icon.Max.Y > picture.Node.WorldRect.Max.Y);
        // The point lies a tenth of the icon's height under its top edge, so an icon 50 high with
        // its top at 100 is tapped at 95.
        Engine.Tap(Camera.WorldToScreen(new(icon.Center.X, icon.Max.Y - icon.Height / 10)));
        Assert.True(picture.Node.GetComponentInChildren<RewardContentsTooltip>()!.Node.Active);
    }

    private (Node Picture, RewardContentsTooltip Tooltip) OpenTooltip(Vector2 position, int rewardCount)
    {
        var picture = CreateView<RewardView>("RewardView");
        picture.Node.Position = position;
        picture.ShowReward(CreateChest(rewardCount), opensTooltip: true);
        picture.TooltipController.OnClicked();
        // The rectangles are read only after this wait, so that the opening has had time to run.
        Engine.RunFor(0.3f);
        return (picture.Node, picture.Node.GetComponentInChildren<RewardContentsTooltip>()!);
    }
}
