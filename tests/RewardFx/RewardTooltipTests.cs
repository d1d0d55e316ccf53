namespace Tests.RewardFxTests;

public class ItemBubbleTests : UiBench
{
    private static RewardEntry Chest(int contents) =>
        RewardEntry.CreateChest(1, Enumerable.Repeat(RewardEntry.CreateCurrency(62, 5), contents));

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
        var view = Camera.CurrentVisibleArea.Expand(-0.1f);
        Assert.True(view.Contains(panel.Min) && view.Contains(panel.Max), $"{panel} {view}");
        Assert.False(panel.Overlaps(picture.WorldRect));
        Assert.Equal(above, panel.Center.Y > picture.WorldPosition.Y);
        // It reaches towards the middle.
        Assert.True((panel.Center.X - picture.WorldPosition.X) * x <= 0.01f);
        Assert.Equal(picture.WorldPosition.X, bubble.ArrowImage.Node.WorldPosition.X, 0.01f);

        Bench.Tap(new Vector2(20, 1800));
        Assert.False(bubble.Node.Active);
    }

    [Fact]
    public void The_icon_opens_it_also_where_it_sticks_out_of_the_picture()
    {
        var picture = Create<RewardView>("RewardView");
        picture.ShowReward(Chest(1), opensTooltip: true);
        Bench.RunFor(0.1f);
        var icon = picture.InfoIcon!.WorldRect;
        Assert.True(icon.Max.Y > picture.Node.WorldRect.Max.Y);
        Bench.Tap(Camera.WorldToScreen(new(icon.Center.X, icon.Max.Y - icon.Height / 10)));
        Assert.True(picture.Node.GetComponentInChildren<RewardContentsTooltip>()!.Node.Active);
    }

    private (Node Picture, RewardContentsTooltip Bubble) Open(Vector2 place, int contents)
    {
        var picture = Create<RewardView>("RewardView");
        picture.Node.Position = place;
        picture.ShowReward(Chest(contents), opensTooltip: true);
        picture.TooltipController.OnClicked();
        Bench.RunFor(0.3f);
        return (picture.Node, picture.Node.GetComponentInChildren<RewardContentsTooltip>()!);
    }
}
