/*
 * Checks where a chest's tooltip opens relative to its picture, that it stays on the screen and
 * how taps open and close it. OpenTooltip places a picture at a named position, opens the tooltip
 * and lets the engine run before anything is measured; OpenTooltipAndGetPanel reduces the result
 * to the panel's rectangle. The named positions lie at the edges and around the middle of the
 * screen, because the side to which the panel extends depends on them. Both picture and panel are
 * compared in world coordinates.
 */
namespace Tests.RewardFxTests;

public class RewardTooltipPositionTests : UiTestBase
{
    /// <summary>
    /// The view classes must be registered before a test creates a RewardView, since no
    /// HeadlessGame is started here.
    /// </summary>
    public RewardTooltipPositionTests() => HeadlessGame.RegisterViewClasses();

    private static RewardEntry CreateChest(int rewardCount) =>
        RewardEntry.CreateForChest(1, Enumerable.Repeat(RewardEntry.CreateForCurrency((int)CollectableType.Gem, 5), rewardCount));

    /// <summary>The positions are measured from the middle of the screen.</summary>
    private static readonly Dictionary<string, Vector2> RewardPicturePositionsByName = new()
    {
        ["lower left"] = new(-480, -1000),
        ["upper right"] = new(480, 1100),
        ["right of the middle"] = new(100, 0),
        ["middle"] = new(0, 0),
        ["left of the middle"] = new(-100, 0),
    };

    /// <summary>
    /// Shared by the tests whose rule holds for each position. The counts go up to 16, so large
    /// panels are covered as well as small ones.
    /// </summary>
    public static TheoryData<string, int> RewardPicturePositionsAndRewardCounts =>
        new()
        {
            { "lower left", 3 },
            { "upper right", 3 },
            { "right of the middle", 3 },
            { "middle", 5 },
            { "left of the middle", 9 },
            { "left of the middle", 16 },
        };

    [Fact]
    public void TheTooltipOpensBelowAPictureAtTheTopOfTheScreen()
    {
        var (picture, panel) = OpenTooltipAndGetPanel("upper right", rewardCount: 3);
        // Comparing the centers is enough to tell the side; another test checks that the panel and
        // the picture do not overlap.
        Assert.True(panel.Center.Y <= picture.WorldPosition.Y);
    }

    [Theory]
    [InlineData("lower left", 3)]
    [InlineData("right of the middle", 3)]
    [InlineData("middle", 5)]
    [InlineData("left of the middle", 9)]
    [InlineData("left of the middle", 16)]
    public void TheTooltipOpensAboveAPictureThatIsNotAtTheTop(string picturePosition, int rewardCount)
    {
        var (picture, panel) = OpenTooltipAndGetPanel(picturePosition, rewardCount);
        Assert.True(panel.Center.Y > picture.WorldPosition.Y);
    }

    [Theory]
    [InlineData("lower left", 3)]
    [InlineData("left of the middle", 9)]
    [InlineData("left of the middle", 16)]
    public void TheTooltipOfAPictureOnTheLeftExtendsToTheRight(string picturePosition, int rewardCount)
    {
        var (picture, panel) = OpenTooltipAndGetPanel(picturePosition, rewardCount);
        // The panel may also be centered exactly on the picture, so the tolerance keeps a tiny
        // rounding difference from failing the test.
        Assert.True(panel.Center.X >= picture.WorldPosition.X - MaxRoundingError);
    }

    [Theory]
    [InlineData("upper right", 3)]
    [InlineData("right of the middle", 3)]
    public void TheTooltipOfAPictureOnTheRightExtendsToTheLeft(string picturePosition, int rewardCount)
    {
        var (picture, panel) = OpenTooltipAndGetPanel(picturePosition, rewardCount);
        Assert.True(panel.Center.X <= picture.WorldPosition.X + MaxRoundingError);
    }

    private const float MaxRoundingError = 0.00002f;

    /// <summary>
    /// Returns the rectangle of the background image, which is the visible panel, and not that of
    /// the tooltip's root node.
    /// </summary>
    private (Node Picture, Rect Panel) OpenTooltipAndGetPanel(string picturePosition, int rewardCount)
    {
        var (picture, tooltip) = OpenTooltip(picturePosition, rewardCount);
        return (picture, tooltip.BackgroundImage.Node.WorldRect);
    }

    [Theory]
    [MemberData(nameof(RewardPicturePositionsAndRewardCounts))]
    public void TheTooltipStaysOnTheScreen(string picturePosition, int rewardCount)
    {
        var (_, panel) = OpenTooltipAndGetPanel(picturePosition, rewardCount);
        const float Margin = 0.1f;
        var screen = Camera.CurrentVisibleArea.Expand(-Margin);
        // A rectangle lies inside the screen area if its lowest and highest corners do, so two
        // checks cover the whole panel.
        Assert.True(screen.Contains(panel.Min) && screen.Contains(panel.Max), $"{panel} {screen}");
    }

    [Theory]
    [MemberData(nameof(RewardPicturePositionsAndRewardCounts))]
    public void TheTooltipDoesNotCoverItsPictureAndItsArrowPointsAtIt(string picturePosition, int rewardCount)
    {
        var (picture, tooltip) = OpenTooltip(picturePosition, rewardCount);
        Assert.False(tooltip.BackgroundImage.Node.WorldRect.Overlaps(picture.WorldRect));
        // Only the horizontal position is compared, since the arrow sits above or below the
        // picture depending on the side on which the tooltip opens.
        Assert.Equal(picture.WorldPosition.X, tooltip.ArrowImage.Node.WorldPosition.X, 0.01f);
    }

    [Theory]
    [MemberData(nameof(RewardPicturePositionsAndRewardCounts))]
    public void ATapBesideTheTooltipClosesIt(string picturePosition, int rewardCount)
    {
        var (_, tooltip) = OpenTooltip(picturePosition, rewardCount);
        // Without this check, the test would also pass for a tooltip that never opened.
        Assert.True(tooltip.Node.Active);
        var positionAtLeftEdge = new Vector2(20, 1800);
        Engine.Tap(positionAtLeftEdge);
        Assert.False(tooltip.Node.Active);
    }

    [Fact]
    public void TheInfoIconOpensTheTooltipEvenOutsideThePicture()
    {
        var picture = CreateView<RewardView>("RewardView");
        picture.ShowReward(CreateChest(1), opensTooltip: true);
        Engine.RunFor(0.1f);
        var icon = picture.InfoIcon!.WorldRect;
        // A point one tenth of the icon's height below its top edge: for an icon 1 unit high, 0.1
        // below the top.
        var pointNearTopOfIcon = new Vector2(icon.Center.X, icon.Max.Y - icon.Height / 10);
        // Makes sure that the point really lies above the picture; otherwise the tap could open
        // the tooltip through the picture, and the test would prove nothing about the icon.
        Assert.True(pointNearTopOfIcon.Y > picture.Node.WorldRect.Max.Y);
        Engine.Tap(Camera.WorldToScreen(pointNearTopOfIcon));
        Assert.True(picture.Node.GetComponentInChildren<RewardContentsTooltip>()!.Node.Active);
    }

    private (Node Picture, RewardContentsTooltip Tooltip) OpenTooltip(string picturePosition, int rewardCount)
    {
        var picture = CreateView<RewardView>("RewardView");
        // The position is set before the tooltip opens, because the tooltip's place is chosen from
        // where the picture is.
        picture.Node.Position = RewardPicturePositionsByName[picturePosition];
        picture.ShowReward(CreateChest(rewardCount), opensTooltip: true);
        picture.TooltipOpener.OnClicked();
        // Gives the tooltip time to open and settle, so that callers measure its final place.
        Engine.RunFor(0.3f);
        return (picture.Node, picture.Node.GetComponentInChildren<RewardContentsTooltip>()!);
    }
}
