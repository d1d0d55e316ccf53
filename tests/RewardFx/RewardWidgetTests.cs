namespace Tests.RewardFxTests;

public sealed class RewardWidgetTests : RewardGame
{
    private static BaseRewardImage Widget(BaseRewardImage.UIInfo info)
    {
        var widget = Views.Create<BaseRewardImage>(nameof(BaseRewardImage), RewardLayer.Area);
        widget.Init(info);
        return widget;
    }

    private static BaseRewardImage.UIInfo Box(int contents) =>
        new()
        {
            CustomRewardInfo = new ItemBubbleInfo
            {
                RewardImagePrefab = nameof(BaseRewardImage),
                UIInfoList = new BaseRewardImage.UIInfo[contents],
            },
        };

    private static int Listed(BaseRewardImage widget) =>
        widget.InfoController.Node.GetAllInChildren<BaseRewardImage>(activeOnly: true).Count;

    [Fact]
    public void A_forced_amount_is_counted_for_things_and_plain_for_currency()
    {
        IReward item = new GameItemReward { SetIDLevel = "11_1", Quantity = 3 };
        IReward gems = new GameCollectableReward { Id = Gem, Quantity = 40 };
        string Text(IReward reward, string given, bool force) =>
            Widget(
                new()
                {
                    Reward = reward,
                    AmountString = given,
                    UseForceXAmount = force,
                }
            ).AmountText.Text;

        Assert.Equal(
            ["x3", "40", "X9", "9"],
            [Text(item, "9", true), Text(gems, "9", true), Text(item, "X9", true), Text(item, "9", false)]
        );
    }

    [Fact]
    public void The_bubble_opens_at_a_tap_closes_at_a_press_elsewhere_and_follows_a_new_reward()
    {
        var widget = Widget(Box(2));
        var place = Camera.ToScreen(widget.Node.WorldPosition);
        Game.Tap(place);
        Game.Tap(place);
        Assert.Equal(2, Listed(widget));

        Game.Tap("px:900,400");
        Assert.Equal(0, Listed(widget));

        widget.Init(Box(3));
        Game.Tap(place);
        Assert.Equal(3, Listed(widget));

        widget.Init(Box(3) with { DisableInfoButton = true });
        Game.Tap(place);
        Assert.Equal(0, Listed(widget));
    }
}
