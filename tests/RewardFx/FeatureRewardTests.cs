namespace Tests.RewardFxTests;

public sealed class FeatureRewardTests : RewardGame
{
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_show_brings_every_coin_to_the_counter(bool keeps)
    {
        GoHome();
        User.ChangeCoin(15, sendUpdate: false);
        GrantedRewards payment = new([
            RewardEntry.CreateCurrency(Coin, 5),
            RewardEntry.CreateCurrency(Coin, 10),
            RewardEntry.CreateBooster(1, 1),
        ]);
        if (keeps)
            payment.ShowAndQueueForFlight(new(), Game.Master.DestroyToken).FireAndForget();
        else
            payment.ShowThenFly();
        WaitForShow();
        Game.RunFor(4);
        Assert.Equal((2, User.Coin - 15), (Plates.Count, Counters.Coin));

        TapShow();
        if (keeps)
        {
            Game.RunFor(2);
            Assert.Equal(User.Coin - 15, Counters.Coin);
            GrantedRewards.FlyQueuedRewards();
        }

        WaitUntilAllHasLanded();
        AssertCountersShowTheRecord();
        Assert.Equal(("none", 0), (Game.PopupName, Plates.Count));
    }

    [Fact]
    public void A_widget_swaps_a_features_item_for_its_stand_in()
    {
        var widget = Views.Create<RewardView>("RewardView", RewardLayer.LayerNode);
        widget.ShowReward(RewardEntry.CreateItem(11, 2, 1));
        FeatureItemReplacer.Initialize();
        FeatureItemReplacer.AddPlaceholdersOfFeature(
            FeatureType.CardCollection,
            [new() { FeatureItemSetIDLevel = "11_2", GameItemSetIDLevel = "12_3" }]
        );
        PackageContents package = new()
        {
            Items =
            [
                new()
                {
                    SetID = 11,
                    LevelID = 2,
                    Amount = 3,
                },
            ],
        };
        Assert.Equal([(12, 3, 3)], package.ResolveRandomAmounts().Items.Select(item => (item.SetID, item.LevelID, item.Amount)));
        FeatureItemReplacer.UpdateRewardImages();
        Game.RunFor(0.5f);
        Assert.Equal((Sprite.Get("items/12_3"), Vector2.One), (widget.RewardImage.Sprite, widget.Node.Scale));
    }
}
