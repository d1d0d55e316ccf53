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
        GrantedRewards payment = new([RewardEntry.Currency(Coin, 5), RewardEntry.Currency(Coin, 10), RewardEntry.Booster(1, 1)]);
        if (keeps)
            payment.ShowAndKeep(new(), Game.Master.Life).Forget();
        else
            payment.Show();
        WaitForShow();
        Game.Step(4);
        Assert.Equal((2, User.Coin - 15), (Plates.Count, Counters.Coin));

        TapShow();
        if (keeps)
        {
            Game.Step(2);
            Assert.Equal(User.Coin - 15, Counters.Coin);
            GrantedRewards.FlyKept();
        }

        WaitUntilAllHasLanded();
        AssertCountersShowTheRecord();
        Assert.Equal(("none", 0), (Game.PopupName, Plates.Count));
    }

    [Fact]
    public void A_widget_swaps_a_features_item_for_its_stand_in()
    {
        var widget = Views.Create<BaseRewardImage>("BaseRewardImage", RewardLayer.Area);
        widget.Show(RewardEntry.Item(11, 2, 1));
        ItemRewardConvertHandler.Initialize();
        ItemRewardConvertHandler.AddItemRewardConvertLogic(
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
        Assert.Equal([(12, 3, 3)], package.Settle().Items.Select(item => (item.SetID, item.LevelID, item.Amount)));
        ItemRewardConvertHandler.UpdateRewardImages();
        Game.Step(0.5f);
        Assert.Equal((Sprite.Get("items/12_3"), Vector2.One), (widget.RewardImage.Sprite, widget.Node.Scale));
    }
}
