using Tests.BoardWeeksTests;

namespace Tests.StartupTests;

public sealed class EventLevelTests
{
    /// <summary>All of it, and each in its number.</summary>
    [Fact]
    public void WhatTheChestOfAnEventsLevelHeldFliesOverItsBoard()
    {
        using var game = new EventPlay();
        game.Enter();
        LevelUpReward chest = new()
        {
            Boosters = [new() { ID = 1, Amount = 3 }],
            Rewards =
            [
                new()
                {
                    ItemSet = 11,
                    ItemLevel = 2,
                    Amount = 2,
                },
            ],
            UnlimitedEnergyLevel = 1,
            MaxGemCount = 7,
            MaxEnergyCount = 50,
            MaxCoinCount = 9,
        };
        game.Master.PendingLevelUpChest = new(chest, new(), IsFromEventBoard: true);
        HashSet<string> seen = [];
        game.FrameCompleted = () =>
        {
            seen.UnionWith(Node.Root.GetComponentsInChildren<FloatingAmountText>().Select(amount => amount.AmountText.Text));
            seen.UnionWith(
                Node.Root.GetComponentsInChildren<FlyingObject>().Select(flier => $"{flier.Picture.Sprite?.Name} {flier.AmountText?.Text}")
            );
        };
        EventBus<TaskEvents.LevelUpClosed>.Raise(new(game.User, IsEventBoard: true));
        game.RunFor(8);
        Assert.Empty(new[] { "+7", "+50", "+9", "booster-1 x3", "items/11_2 x2" }.Except(seen));
        Assert.Contains(seen, flown => flown.StartsWith("energy-unlimited"));

        // The bag of the event's board and the player's own are offered room each for itself, and a new day makes energy cheap on both boards.
        game.Master.SetInventoryOfferShown(isEvent: true);
        Assert.Equal((true, false), (game.Master.IsInventoryOfferShown(isEvent: true), game.Master.IsInventoryOfferShown(isEvent: false)));
        (game.User.CurrentEnergyPriceIndex, game.Record.CurrentEnergyPriceIndex) = (2, 3);
        game.MinimizeFor(EventPlay.Day);
        Assert.Equal((0, 0), (game.User.CurrentEnergyPriceIndex, game.Record.CurrentEnergyPriceIndex));
    }

    /// <summary>Who is away for just so long gets it all the same.</summary>
    [Fact]
    public void OneUnitThatFellDueMeanwhileIsHersOnEitherBoard()
    {
        using var game = new EventPlay();
        var soon = DateUtils.GetCurrentMilliseconds() + 10_000;
        (game.User.Energy, game.User.NextEnergyUpdatesAt) = (50, soon);
        game.MinimizeFor(20);
        Assert.Equal(51, game.User.Energy);

        game.Enter();
        soon = DateUtils.GetCurrentMilliseconds() + 10_000;
        (game.Record.SpecialEnergy, game.Record.NextEnergyUpdatesAt) = (50, soon);
        game.MinimizeFor(20);
        Assert.Equal(51, game.Record.GetEventEnergy());
    }

    /// <summary>Nobody who has run out there is shown an ad instead of a way to go on.</summary>
    [Fact]
    public void AnAdGoesByTheEnergyOfTheBoardThatIsShown()
    {
        using var game = new EventPlay(developer: true);
        AdCheats.SetInterstitialRules("0,0,0,-1,0", minEnergy: 10);
        game.Enter();
        Assert.Equal(
            [true, false],
            new[] { 10, 9 }.Select(left =>
            {
                (game.User.Energy, game.Record.SpecialEnergy) = (19 - left, left);
                return AdController.Instance!.CanShowInterstitial(isOnHomeScreen: false, printLogs: false);
            })
        );
    }

    /// <summary>On the way to an event and back from it, and on no other.</summary>
    [Fact]
    public void TheCurtainWearsWhatAnEventHasForIt()
    {
        using var game = new EventPlay();
        var curtain = game.Master.LoadingScreenController;
        List<bool> usual = [];
        game.Enter();
        var hasOwn = game.Board.BoardData.EventData!.CurtainChar != null;
        usual.Add(curtain.DefaultBrooch.Active);
        game.Leave();
        usual.Add(curtain.DefaultBrooch.Active);
        SceneController.Instance!.ScreenNavigator.OpenGameplayScreen();
        game.RunUntil(() => game.ScreenName == "board" && game.AcceptsInput);
        usual.Add(curtain.DefaultBrooch.Active);
        Assert.Equal([!hasOwn, !hasOwn, true], usual);
        Assert.True(hasOwn);
    }
}
