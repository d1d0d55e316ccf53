/*
 * Checks that prizes won during a board event end up with the right owner, the event or the
 * player, in the balances as well as on screen. The tests enter the event board, grant a reward
 * with or without the event's board as its source, and let the pieces fly to the counters. Follow
 * runs the game until they have landed and reports their pictures and the last position, which
 * AssertNear compares with the expected target. Other tests cover prizes that are shown later, at
 * home or after a restart.
 */
namespace Tests.BoardWeeksTests;

/// <summary>On the board of an event with energy of its own, what is the player's own goes home.</summary>
public class TwoPursesTests
{
    private const int Amount = 15;

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Energy_flies_to_where_it_was_paid(bool isEventEnergy)
    {
        using var game = new EventPlay();
        game.Enter();
        // Both balances are read before the grant, as the checks compare against them plus Amount.
        var (own, players) = (game.Record.SpecialEnergy, game.User.Energy);
        // The reward is the same in both cases. Only the board that is passed decides which energy
        // grows.
        new GameCollectableReward { Id = 61, Quantity = Amount }
            .GrantReward("test", board: isEventEnergy ? new(game.Record, game.Board.BoardData) : null)
            .FlyToCounters();

        var (pictures, place) = Follow(game);
        var (gained, kept) = isEventEnergy ? (own + Amount, players) : (own, players + Amount);
        Assert.Equal((gained, kept), (game.Record.SpecialEnergy, game.User.Energy));
        var counters = game.Master.CurrencyCounters;
        // The counters on screen are separate from the balances and must agree with them once the
        // pieces have landed.
        Assert.Equal((gained, kept), (counters.EventEnergy, counters.Energy));
        // The player is on the event's board in both cases, so the top bar shows the event's
        // energy even when her own has grown.
        Assert.Equal($"{gained}", TopBarController.CurrentTopBar!.EnergyText.Text);
        Assert.Equal([isEventEnergy ? "events/garden/energy" : "energy"], pictures);
        var targets = game.Master.RewardFlights.Targets;
        AssertNear(isEventEnergy ? targets.BoardEnergyCounter : targets.BoardHomeButton, place);
    }

    [Fact]
    public void Unlimited_energy_helps_on_the_main_board_only_and_flies_home()
    {
        using var game = new EventPlay();
        game.Enter();
        // No board is passed, so the piece must fly to the home button although the event's board
        // is open.
        new GameUnlimitedEnergyReward { Level = 1 }
            .GrantReward("test")
            .FlyToCounters();
        AssertNear(game.Master.RewardFlights.Targets.BoardHomeButton, Follow(game).Place);
    }

    [Fact]
    public void GemsCoinsAndToolsThatAreWonOnItsBoardAreThePlayers()
    {
        using var game = new EventPlay();
        game.Enter();
        var (gems, coins, energy) = (game.User.Gem, game.User.Coin, game.Record.SpecialEnergy);
        foreach (var currency in new[] { CollectableType.Gem, CollectableType.Coin })
            new GameCollectableReward { Id = (int)currency, Quantity = Amount }.GrantReward(
                "test",
                board: new(game.Record, game.Board.BoardData)
            );
        // The balances are right as soon as the reward is granted, without a flight. The event's
        // energy must not change.
        Assert.Equal((gems + Amount, coins + Amount, energy), (game.User.Gem, game.User.Coin, game.Record.SpecialEnergy));
    }

    /// <summary>There are no tools here to fly to, and the event's tray takes only what its board knows.</summary>
    [Fact]
    public void ToolsAndItemsFlyToWhereTheyAreKept()
    {
        using var game = new EventPlay();
        game.Enter();
        // Looks for a set that the event's board knows and the main board does not, so the test
        // does not depend on a fixed ID.
        var own = game.Board.BoardData.BoardItemDictionary.Keys.First(set =>
            !CurrentGame.MainBoardData.BoardItemDictionary.ContainsKey(set)
        );
        var targets = game.Master.RewardFlights.Targets;
        foreach (
            var (prize, target) in new[]
            {
                (RewardEntry.CreateBooster((int)BoosterType.Wand, 1), targets.BoardHomeButton),
                (RewardEntry.CreateItem(11, 1, 1), targets.BoardHomeButton),
                (RewardEntry.CreateItem(own, 1, 1), targets.BoardRewardsArea),
            }
        )
        {
            // Follow waits until the piece has landed, so the next prize starts with nothing in
            // the air.
            prize.GrantReward("test", board: new(game.Record, game.Board.BoardData)).FlyToCounters();
            AssertNear(target, Follow(game).Place);
        }
    }

    [Fact]
    public void A_turn_keeps_its_own_energy_when_the_balance_means_later_ones_to_have_none()
    {
        using var game = new EventPlay();
        game.Enter();
        // Changed only after the player has entered, when the record of this turn already has its
        // energy.
        CurrentGame.Features!.BoardWeekHandler.CurrentWeek!.UseDefaultEnergies = true;
        new GameCollectableReward { Id = 61, Quantity = Amount }
            .GrantReward("test", board: new(game.Record, game.Board.BoardData))
            .FlyToCounters();
        Follow(game);
        Assert.Equal($"{game.Record.SpecialEnergy}", TopBarController.CurrentTopBar!.EnergyText.Text);
        // The popup must agree with the top bar and offer the event's energy too.
        game.Tap("EnergyPanel");
        game.RunFor(1);
        Assert.True(PopupManager.FindActivePopup<EnergyPopup>()!.UsesEventTheme);
    }

    [Fact]
    public void A_level_that_was_completed_from_the_events_board_opens_its_chest_at_home()
    {
        using var game = new EventPlay();
        game.Enter();
        var level = game.User.Level;
        // The experience of the whole level is granted at once, which completes it whatever she
        // had before.
        var experience = XpBars.GetCurrentLevel(game.User)!.TotalXP;
        new GameCollectableReward { Id = (int)CollectableType.XP, Quantity = experience }
            .GrantReward("test")
            .FlyToCounters();
        // Gives a popup time to appear, so that the check for none means something.
        game.RunFor(5);
        Assert.Equal("none", game.PopupName);
        game.Tap("HomeButton");
        // The chest was held back, not lost: going home is enough to open it.
        game.RunUntil(() => game.PopupName == nameof(RewardsShowPopup));
        game.TakeChest();
        Assert.Equal(level + 1, game.User.Level);
    }

    /// <summary>She bought energy on another device, at the event's board and at her own, and gems at both.</summary>
    [Fact]
    public void WhatComesAlongFromAnotherDeviceIsThankedForAsWhatItIs()
    {
        using var game = new EventPlay();
        // The list is fetched once and filled by Bring, both on the event's board and after
        // leaving it.
        var along = game.Master.BoardEntity.GetOffers().BroughtAlong;
        game.Enter();
        Bring("energy_pack");
        Bring("gems_1");
        game.Leave();
        Bring("gems_1");
        Bring("energy_pack");
        // The purchases are added while the game runs, and the thanks are expected only after the
        // restart.
        game.Close();
        game.Start();
        // Keyed by popup, because the listener may see the same one many times and it must count
        // once.
        var thanks = new Dictionary<PurchaseCompletePopup, string>();
        game.ListenFor(() =>
        {
            // First throws when a popup shows no energy, so thanks for gems alone would fail the
            // test.
            if (PopupManager.FindTopLayerPopup<PurchaseCompletePopup>() is { } popup)
                thanks[popup] = popup
                    .PackageView.RewardsParent!.GetComponentsInChildren<Picture>()
                    .First(tile => tile.Sprite?.Name.EndsWith("energy") == true)
                    .Sprite!.Name;
            return false;
        });
        // Two popups answer four purchases, one for each kind of energy. The names are sorted, so
        // the order of the popups does not matter.
        Assert.Equal(["energy", "events/garden/energy"], thanks.Values.Order());

        // The arguments are the same at both places, so only where the player is during the call
        // can make the slips differ. The list's length gives each purchase its own transaction ID.
        void Bring(string product)
        {
            var package = IAPController.GetPackagesConfig().FindPackageByProductId(product)!;
            along.Add(
                new(package) { TransactionID = $"t{along.Count}", Slip = PendingPurchase.CreatePendingPurchase(package, new(product)) }
            );
        }
    }

    /// <summary>What the pieces looked like, and where the last of them landed.</summary>
    private static (HashSet<string> Pictures, Vector2 Place) Follow(EventPlay game)
    {
        var (pictures, place) = (new HashSet<string>(), Vector2.Zero);
        // Runs after each frame and overwrites the place, so the last position seen before the
        // pieces vanish remains. Assigning it replaces the callback of an earlier call.
        game.FrameCompleted = () =>
        {
            foreach (var piece in Node.Root.GetComponentsInChildren<FlyingObject>())
                (place, _) = (piece.Node.WorldPosition, pictures.Add(piece.Picture.Sprite!.Name));
        };
        // Waits for the start of the flight first. Otherwise the next wait could end at once, with
        // nothing in the air yet.
        game.RunUntil(() => FlyingObject.FlyingCount > 0);
        game.RunUntil(() => FlyingObject.FlyingCount == 0 && game.AcceptsInput);
        return (pictures, place);
    }

    /// <summary>
    /// Allows a distance of 2 from the center of the target, as the last frame need not hit it
    /// exactly.
    /// </summary>
    private static void AssertNear(Node? target, Vector2 place) => Assert.InRange(Vector2.Distance(target!.WorldRect.Center, place), 0, 2);
}
