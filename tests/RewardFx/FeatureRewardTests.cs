using Events = VevazAzovaz.RecurringEvents;

namespace Tests.RewardFxTests;

public sealed class FeatureRewardTests : RewardGame
{
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_show_brings_every_coin_to_the_counter(bool keeps)
    {
        GoHome();
        User.ChangeCoin(15, false, false);
        Payment payment = new([
            new CurrencyEpisodeReward(Coin, 5),
            new CurrencyEpisodeReward(Coin, 10),
            new GameplayBoosterEpisodeReward(1, 1),
        ]);
        if (keeps)
            payment.ShowAndKeep(new(), Game.Master.Life).Forget();
        else
            payment.Show();
        WaitForShow();
        Game.Step(4);
        Assert.Equal((3, User.Coin - 15), (Plates.Count, Counters.Coin));

        TapShow();
        if (keeps)
        {
            Game.Step(2);
            Assert.Equal(User.Coin - 15, Counters.Coin);
            Payment.FlyKept();
        }

        WaitUntilAllHasLanded();
        AssertCountersShowTheRecord();
        Assert.Equal(("none", 0), (Game.PopupName, Plates.Count));
    }

    [Theory]
    [InlineData("step", 3)]
    [InlineData("flown", 2)]
    [InlineData("counted", 2)]
    public void An_events_show_brings_every_coin_to_the_counter(string kind, int plates)
    {
        GoHome();
        List<Events.CollectableReward> coins = [new() { Id = Coin, Quantity = 5 }, new() { Id = Coin, Quantity = 10 }];
        var booster = new Events.BoosterReward { Id = 1, Quantity = 1 };
        User.ChangeCoin(15, false, false);
        if (kind == "step")
            RewardsShowAreaRaiser.RaiseOrlansDateNight(new() { Collectables = coins, Boosters = [booster] });
        else if (kind == "flown")
            RewardsShowAreaRaiser.RaiseHatTrick([.. coins, booster], null);
        else
            RewardsShowAreaRaiser.RaiseOrlansRush([.. coins, booster]);
        WaitForShow();
        Game.Step(4);
        Assert.Equal((plates, User.Coin - 15), (Plates.Count, Counters.Coin));

        TapShow();
        WaitUntilAllHasLanded();
        AssertCountersShowTheRecord();
        Assert.Equal("none", Game.PopupName);
    }

    [Fact]
    public void A_widget_swaps_a_features_item_for_its_stand_in()
    {
        var widget = Views.Create<BaseRewardImage>("BaseRewardImage", RewardLayer.Area);
        widget.Init(
            new()
            {
                Reward = new GameItemReward { SetIDLevel = "11_2", Quantity = 1 },
            }
        );
        EventBus<ItemRewardConvertEvent.UpdateRewardImages>.Raise(
            new(ItemRewardConvertType.FeatureItem, [new() { GameItemSetIDLevel = "11_2", FeatureItemSetIDLevel = "12_3" }])
        );
        Game.Step(0.5f);
        Assert.Equal((Sprite.Get("items/12_3"), Vector2.One), (widget.RewardImage.Sprite, widget.Node.Scale));
    }

    private sealed class Page : BasePageController;

    [Fact]
    public void A_long_page_is_hidden_from_its_end_a_few_children_a_frame()
    {
        var page = new Node("Page", RewardLayer.Area);
        var children = Enumerable.Range(0, 7).Select(_ => new Node("Row", page)).ToList();
        page.Add<AutoHidingContent>(hiding => (hiding.Content, hiding.CoroutineBundleCount) = (page, 3));
        var announced = new Heard<MetaEvent.AutoHidingContentVisibilityChange>();
        var home = Node.Root.Add<Page>();
        home.TrySendContentFirstIndexEvent();
        Assert.Equal(children[..4], children.Where(child => child.Active));
        Game.Frames(4);
        home.TrySendContentFirstIndexEvent();
        Assert.DoesNotContain(children, child => child.Active);
        Assert.Single(announced);
    }
}
