namespace Tests.RewardFxTests;

public sealed class RewardWidgetTests : RewardGame
{
    private static RewardEntry Box(int contents) =>
        RewardEntry.CreateChest(1, Enumerable.Repeat(RewardEntry.CreateCurrency(Gem, 5), contents));

    private static int Listed(RewardView widget) =>
        widget.TooltipController.Node.GetComponentsInChildren<RewardView>(activeOnly: true).Count;

    [Fact]
    public void The_bubble_opens_at_a_tap_closes_at_a_press_elsewhere_and_follows_a_new_reward()
    {
        var widget = Views.Create<RewardView>(nameof(RewardView), RewardLayer.LayerNode);
        widget.ShowReward(Box(2), opensTooltip: true);
        var place = Camera.WorldToScreen(widget.Node.WorldPosition);
        Game.Tap(place);
        Game.Tap(place);
        Assert.Equal(2, Listed(widget));

        Game.Tap("px:900,400");
        Assert.Equal(0, Listed(widget));

        widget.ShowReward(Box(3), opensTooltip: true);
        Game.Tap(place);
        Assert.Equal(3, Listed(widget));

        widget.ShowReward(Box(3));
        Game.Tap(place);
        Assert.Equal(0, Listed(widget));
    }

    [Fact]
    public void The_bubble_closes_when_its_picture_is_rolled_away()
    {
        var list = new Node("List", RewardLayer.LayerNode) { Size = new(900) }.AddComponent<ScrollView>();
        var content = new Node("Content", list.Node) { Size = new(900, 3000) };
        var widget = Views.Create<RewardView>(nameof(RewardView), content);
        widget.ShowReward(Box(2), opensTooltip: true);
        widget.TooltipController.OnClicked();
        Game.RunFrames(2);
        Assert.Equal(2, Listed(widget));
        list.Offset += new Vector2(0, 200);
        Game.RunFrames(2);
        Assert.Equal(0, Listed(widget));
    }
}
