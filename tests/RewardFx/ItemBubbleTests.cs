/*
 * Checks where the bubble with the contents of a chest opens, and that taps open and close it.
 * Open places a picture, shows a chest in it and calls the click handler directly, while the icon
 * test goes through a real tap.
 */
namespace Tests.RewardFxTests;

public class ItemBubbleTests : UiBench
{
    /// <summary>
    /// Repeats one entry, so that only the number of contents varies between cases.
    /// </summary>
    private static RewardEntry Chest(int contents) => RewardEntry.Chest(1, Enumerable.Repeat(RewardEntry.Currency(62, 5), contents));

    [Theory]
    [InlineData(-480, -1000, 3, true)]
    [InlineData(480, 1100, 3, false)]
    [InlineData(100, 0, 3, true)]
    [InlineData(0, 0, 5, true)]
    [InlineData(-100, 0, 9, true)]
    [InlineData(-100, 0, 16, true)]
    public void The_bubble_opens_on_the_free_side_of_its_picture_and_stays_on_screen(float x, float y, int rewards, bool above)
    {
        var (picture, bubble) = Open(new(x, y), rewards);
        var panel = bubble.BackgroundImage.Node.WorldRect;
        // Shrinking the view makes the panel keep a small margin to the edge of the screen.
        var view = Camera.CurrentView.Grown(-0.1f);
        Assert.True(view.Contains(panel.Min) && view.Contains(panel.Max), $"{panel} {view}");
        Assert.False(panel.Overlaps(picture.WorldRect));
        Assert.Equal(above, panel.Center.Y > picture.WorldPosition.Y);
        // It reaches towards the middle.
        Assert.True((panel.Center.X - picture.WorldPosition.X) * x <= 0.01f);
        // The arrow keeps pointing at the picture even where the panel is shifted sideways.
        Assert.Equal(picture.WorldPosition.X, bubble.ArrowImage.Node.WorldPosition.X, 0.01f);

        Bench.Tap(new Vector2(20, 1800));
        Assert.False(bubble.Node.Active);
    }

    [Fact]
    public void The_icon_opens_it_also_where_it_sticks_out_of_the_picture()
    {
        var picture = Create<BaseRewardImage>("BaseRewardImage");
        picture.Show(Chest(1), tellsMore: true);
        Bench.Step(0.1f);
        var icon = picture.InfoImageObject!.WorldRect;
        // If the icon did not stick out, the tap below would prove nothing about that part.
        Assert.True(icon.Max.Y > picture.Node.WorldRect.Max.Y);
        // Aims a tenth of the icon's height below its upper edge.
        Bench.Tap(Camera.ToScreen(new(icon.Center.X, icon.Max.Y - icon.Height / 10)));
        Assert.True(picture.Node.GetInChildren<ItemBubbleInfoController>()!.Node.Active);
    }

    private (Node Picture, ItemBubbleInfoController Bubble) Open(Vector2 place, int contents)
    {
        var picture = Create<BaseRewardImage>("BaseRewardImage");
        picture.Node.Position = place;
        picture.Show(Chest(contents), tellsMore: true);
        picture.InfoController.OnClicked();
        // Gives the bubble time to settle before it is measured.
        Bench.Step(0.3f);
        return (picture.Node, picture.Node.GetInChildren<ItemBubbleInfoController>()!);
    }
}
