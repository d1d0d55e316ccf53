/*
 * Checks when the bubble that lists the contents of a box is open, by counting the pictures inside
 * it. The tests put different numbers of prizes in the box, so the count tells an open bubble from
 * a closed one and a new reward from the old one.
 */
namespace Tests.RewardFxTests;

public sealed class RewardWidgetTests : RewardGame
{
    private static RewardEntry Box(int contents) => RewardEntry.Chest(1, Enumerable.Repeat(RewardEntry.Currency(Gem, 5), contents));

    /// <summary>
    /// Only active pictures count, so a closed bubble gives 0 and an open one gives the number of
    /// prizes in the box.
    /// </summary>
    private static int Listed(BaseRewardImage widget) =>
        widget.InfoController.Node.GetAllInChildren<BaseRewardImage>(activeOnly: true).Count;

    [Fact]
    public void The_bubble_opens_at_a_tap_closes_at_a_press_elsewhere_and_follows_a_new_reward()
    {
        var widget = Views.Create<BaseRewardImage>(nameof(BaseRewardImage), RewardLayer.Area);
        widget.Show(Box(2), tellsMore: true);
        var place = Camera.ToScreen(widget.Node.WorldPosition);
        Game.Tap(place);
        // The second tap hits the picture again and must leave the bubble open.
        Game.Tap(place);
        Assert.Equal(2, Listed(widget));

        Game.Tap("px:900,400");
        Assert.Equal(0, Listed(widget));

        widget.Show(Box(3), tellsMore: true);
        Game.Tap(place);
        Assert.Equal(3, Listed(widget));

        // Without tellsMore the same tap must open nothing.
        widget.Show(Box(3));
        Game.Tap(place);
        Assert.Equal(0, Listed(widget));
    }

    [Fact]
    public void The_bubble_closes_when_its_picture_is_rolled_away()
    {
        var list = new Node("List", RewardLayer.Area) { Size = new(900) }.Add<ScrollView>();
        var content = new Node("Content", list.Node) { Size = new(900, 3000) };
        var widget = Views.Create<BaseRewardImage>(nameof(BaseRewardImage), content);
        widget.Show(Box(2), tellsMore: true);
        widget.InfoController.OnClicked();
        Game.Frames(2);
        Assert.Equal(2, Listed(widget));
        list.Offset += new Vector2(0, 200);
        Game.Frames(2);
        Assert.Equal(0, Listed(widget));
    }
}
