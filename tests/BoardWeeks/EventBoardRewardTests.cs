/*
 * Checks where a reward goes when it is granted while the event's board is open: which save
 * receives it, which counter shows it and which node its picture flies to. The tests open the
 * event board in a BoardWeekTestGame, grant a reward with or without a boardWeek argument, and
 * start its flight with FlyToCounters. RecordRewardSpritesAndLandingPosition then runs the game
 * until nothing flies any more, so balances and counters are compared only after landing. The
 * remaining tests follow items won, a level-up and purchases from the event's board back to the
 * player's own side.
 */
using static Tests.ItemCodes;

namespace Tests.BoardWeeksTests;

/// <summary>An event's own energy stays on the event's board. All other currencies fly to the home button.</summary>
public class EventBoardRewardTests
{
    /// <summary>
    /// Expectations are written as the balance before the grant plus this amount, so they hold
    /// whatever balances the game starts with.
    /// </summary>
    private const int RewardAmount = 15;

    [Fact]
    public void EventEnergyFliesToTheEnergyCounterOfTheEventsBoard()
    {
        using var game = new BoardWeekTestGame();
        game.OpenEventBoard();
        var (eventEnergy, playerEnergy) = (game.EventSave.SpecialEnergy, game.User.Energy);
        // The boardWeek argument decides who receives the energy. With the event's save and board
        // data it goes into EventSave.SpecialEnergy; the next test passes null for the same
        // reward, and User.Energy grows instead.
        new ConfiguredCurrencyReward { Id = (int)CollectableType.Energy, Quantity = RewardAmount }
            .GrantReward("test", boardWeek: new(game.EventSave, game.Board.BoardData))
            .FlyToCounters();
        // Has to come before the counter checks, because the helper is also what runs the frames
        // of the flight.
        var (pictures, place) = RecordRewardSpritesAndLandingPosition(game);
        AssertEnergyInSaveAndCounters(game, eventEnergy + RewardAmount, playerEnergy);
        Assert.Equal(["events/garden/energy"], pictures);
        AssertRewardLandedOn(game.GameRoot.RewardFlights.FlightTargets.BoardEnergyCounter, place);
    }

    /// <summary>The event's board shows only the event's energy.</summary>
    [Fact]
    public void OnTheEventsBoardPlayerEnergyFliesToTheHomeButton()
    {
        using var game = new BoardWeekTestGame();
        game.OpenEventBoard();
        var (eventEnergy, playerEnergy) = (game.EventSave.SpecialEnergy, game.User.Energy);
        new ConfiguredCurrencyReward { Id = (int)CollectableType.Energy, Quantity = RewardAmount }
            .GrantReward("test", boardWeek: null)
            .FlyToCounters();
        var (pictures, place) = RecordRewardSpritesAndLandingPosition(game);
        AssertEnergyInSaveAndCounters(game, eventEnergy, playerEnergy + RewardAmount);
        Assert.Equal(["energy"], pictures);
        AssertRewardLandedOn(game.GameRoot.RewardFlights.FlightTargets.BoardHomeButton, place);
    }

    /// <summary>
    /// Takes the expected totals, not the differences, and compares both the saves and the numbers
    /// on display. Callers need the event's board open, since the top bar is expected to show the
    /// event's energy and not the player's.
    /// </summary>
    private static void AssertEnergyInSaveAndCounters(BoardWeekTestGame game, int eventEnergy, int playerEnergy)
    {
        Assert.Equal(eventEnergy, game.EventSave.SpecialEnergy);
        Assert.Equal(playerEnergy, game.User.Energy);
        var counters = game.GameRoot.CurrencyCounters;
        Assert.Equal(eventEnergy, counters.DisplayedEventEnergy);
        Assert.Equal(playerEnergy, counters.DisplayedEnergy);
        Assert.Equal($"{eventEnergy}", TopBarController.CurrentTopBar!.EnergyText.Text);
    }

    [Fact]
    public void OnTheEventsBoardUnlimitedEnergyFliesToTheHomeButton()
    {
        using var game = new BoardWeekTestGame();
        game.OpenEventBoard();
        new ConfiguredUnlimitedEnergyReward { Level = 1 }
            .GrantReward("test")
            .FlyToCounters();
        // The target node is fetched before the flight, but its position is read inside
        // AssertRewardLandedOn, after the helper has let the reward land.
        AssertRewardLandedOn(game.GameRoot.RewardFlights.FlightTargets.BoardHomeButton, RecordRewardSpritesAndLandingPosition(game).Place);
    }

    [Fact]
    public void GemsAndCoinsFromTheEventsBoardBelongToThePlayer()
    {
        using var game = new BoardWeekTestGame();
        game.OpenEventBoard();
        var (gems, coins, energy) = (game.User.Gem, game.User.Coin, game.EventSave.SpecialEnergy);
        // Both grants name the event's save, just as its energy would, and must still reach the
        // player. Nothing is sent flying, because only the balances are compared.
        foreach (var currency in new[] { CollectableType.Gem, CollectableType.Coin })
            new ConfiguredCurrencyReward { Id = (int)currency, Quantity = RewardAmount }.GrantReward(
                "test",
                boardWeek: new(game.EventSave, game.Board.BoardData)
            );
        Assert.Equal(gems + RewardAmount, game.User.Gem);
        Assert.Equal(coins + RewardAmount, game.User.Coin);
        Assert.Equal(energy, game.EventSave.SpecialEnergy);
    }

    /// <summary>The event's board has no boosters, and shows only won items of the event.</summary>
    [Fact]
    public void BoostersAndItemsFlyToTheBoardThatUsesThem()
    {
        using var game = new BoardWeekTestGame();
        game.OpenEventBoard();
        // Finds an item set that the event's board knows and the main board does not, without
        // naming one. First throws if the two boards share all their sets, so the test cannot pass
        // without such a set.
        var itemSetOfEvent = game.Board.BoardData.BoardItemDictionary.Keys.First(set =>
            !CurrentGame.MainBoardData.BoardItemDictionary.ContainsKey(set)
        );
        var targets = game.GameRoot.RewardFlights.FlightTargets;
        AssertFliesTo(targets.BoardHomeButton, RewardEntry.CreateForBooster((int)BoosterType.Wand, 1));
        AssertFliesTo(targets.BoardHomeButton, RewardEntry.CreateForItem(MakeupSetId, 1, 1));
        AssertFliesTo(targets.BoardRewardsArea, RewardEntry.CreateForItem(itemSetOfEvent, 1, 1));

        // Grants, flies and waits for one reward. Each flight ends before the next call begins, so
        // a recorded position cannot belong to the reward before it.
        void AssertFliesTo(Node? target, RewardEntry reward)
        {
            reward.GrantReward("test", boardWeek: new(game.EventSave, game.Board.BoardData)).FlyToCounters();
            AssertRewardLandedOn(target, RecordRewardSpritesAndLandingPosition(game).Place);
        }
    }

    /// <summary>The configs of the two boards select different versions of the sewing machine. Only one has a fourth level.</summary>
    [Fact]
    public void OnTheEventsBoardThePlayerWinsItemsThatOnlyTheMainBoardsConfigSelects()
    {
        using var game = new BoardWeekTestGame();
        // Set before the event's board opens, so that the two boards disagree: the main board does
        // without the variants, while the event's configuration is asserted to use them.
        CurrentGame.Balance.ItemSetsConfigOfMainBoard.UseVariantItemDictionary = false;
        game.OpenEventBoard();
        Assert.True(game.Board.BoardData.ItemSetsConfig.UseVariantItemDictionary);
        // The item goes to the player through User, not to the event's save. Level 4 exists in
        // only one of the two versions, so the item is kept only if it is looked up in the main
        // board's configuration while the event's board is on screen.
        game.User.AddWonItem(ItemSetIDs.SewingMachine, 4, "test");
        Assert.Contains(game.User.ActiveRewards, won => won is { SetID: ItemSetIDs.SewingMachine, Level: 4 });
    }

    [Fact]
    public void ARunningEventKeepsItsOwnEnergyEvenIfLaterEventsUsePlayerEnergy()
    {
        using var game = new BoardWeekTestGame();
        game.OpenEventBoard();
        // This setting applies only to events that start later.
        CurrentGame.Features!.BoardWeekHandler.ShownOrRunningWeekConfig!.UseDefaultEnergies = true;
        new ConfiguredCurrencyReward { Id = (int)CollectableType.Energy, Quantity = RewardAmount }
            .GrantReward("test", boardWeek: new(game.EventSave, game.Board.BoardData))
            .FlyToCounters();
        WaitUntilEnergyHasLanded();
        Assert.Equal($"{game.EventSave.SpecialEnergy}", TopBarController.CurrentTopBar!.EnergyText.Text);
        game.Tap("EnergyPanel");
        game.RunFor(1);
        Assert.True(PopupManager.FindActivePopup<EnergyPopup>()!.UsesEventTheme);

        // Only the waiting matters here; the recorded pictures and position are dropped.
        void WaitUntilEnergyHasLanded() => RecordRewardSpritesAndLandingPosition(game);
    }

    [Fact]
    public void ALevelUpOnTheEventsBoardOpensItsChestOnTheHomeScreen()
    {
        using var game = new BoardWeekTestGame();
        game.OpenEventBoard();
        var level = game.User.Level;
        // The whole requirement of the current level is granted at once, so the level fills
        // however much experience the player already had.
        var experience = XpBars.GetCurrentLevelRow(game.User)!.TotalXP;
        new ConfiguredCurrencyReward { Id = (int)CollectableType.XP, Quantity = experience }
            .GrantReward("test")
            .FlyToCounters();
        // Five seconds leave time for a level-up popup to appear over the event's board. None may;
        // the chest has to wait until the home button is tapped.
        game.RunFor(5);
        Assert.Equal("none", game.PopupName);
        game.Tap("HomeButton");
        game.RunUntil(() => game.PopupName == nameof(RewardPresentationPopup));
        game.ClaimOpenChest();
        Assert.Equal(level + 1, game.User.Level);
    }

    /// <summary>The player bought energy on both boards, and gems on both.</summary>
    [Fact]
    public void ThePopupOfAPurchaseFromAnotherDeviceShowsWhichEnergyWasBought()
    {
        using var game = new BoardWeekTestGame();
        // AddPurchase writes straight into this list of the player's save, which the game reads
        // when it starts again below.
        var purchases = game.GameRoot.PlayerSave.GetPopupOffersEntity().PurchasesFromReplacedSave;
        game.OpenEventBoard();
        AddPurchase("energy_pack");
        AddPurchase("gems_1");
        game.ReturnToMainBoard();
        AddPurchase("gems_1");
        AddPurchase("energy_pack");
        game.Close();
        game.Start();
        // The event's energy has its own popup, and the other three purchases share one.
        var energyImages = new Dictionary<PurchaseCompletePopup, string>();
        // The callback looks at each popup before it is closed and returns false so that the
        // closing goes on. Keying by popup means that one seen several times still counts once, so
        // the final check also proves that exactly two purchase popups came.
        game.ClosePopupsUntil(() =>
        {
            if (PopupManager.FindPopupInTopLayer<PurchaseCompletePopup>() is { } popup)
                energyImages[popup] = popup
                    .PackageView.RewardsParent!.GetComponentsInChildren<Picture>()
                    .First(tile => tile.Sprite?.Name.EndsWith("energy") == true)
                    .Sprite!.Name;
            return false;
        });
        Assert.Equal(["energy", "events/garden/energy"], energyImages.Values.Order());

        void AddPurchase(string product)
        {
            var package = IAPController.GetPackagesConfig().FindPackageByProductId(product)!;
            var purchase = package.CreateCompletedPurchase();
            // The number is the list's length before the purchase is added, which gives the four
            // purchases t0, t1, t2 and t3. The two gem packs therefore stay distinct although
            // their product is the same.
            purchase.TransactionID = $"t{purchases.Count}";
            purchase.PurchaseDetails = PendingPurchase.CreatePendingPurchase(package, new(product));
            purchases.Add(purchase);
        }
    }

    /// <summary>Returns the sprites that flew, and the position of the last one.</summary>
    private static (HashSet<string> Pictures, Vector2 Place) RecordRewardSpritesAndLandingPosition(BoardWeekTestGame game)
    {
        var (pictures, place) = (new HashSet<string>(), Vector2.Zero);
        // Runs after each frame and overwrites the position while something is in flight. When the
        // last piece disappears, the value from its final frame remains. The set keeps each sprite
        // name once, however many frames or pieces showed it.
        game.FrameCompleted = () =>
        {
            foreach (var piece in Node.Root.GetComponentsInChildren<FlyingObject>())
                (place, _) = (piece.Node.WorldPosition, pictures.Add(piece.Picture.Sprite!.Name));
        };
        // Waits for the take-off first. Without this the next wait could succeed at once, with a
        // count of zero because nothing had started yet.
        game.RunUntil(() => FlyingObject.FlyingObjectCount > 0);
        game.RunUntil(() => FlyingObject.FlyingObjectCount == 0 && game.AcceptsInput);
        return (pictures, place);
    }

    /// <summary>
    /// Compares with the centre of the target and allows a distance of up to 2, as the last
    /// recorded frame need not fall exactly on the end of the flight. A target that is null makes
    /// the test fail with an exception.
    /// </summary>
    private static void AssertRewardLandedOn(Node? node, Vector2 landingPosition) =>
        Assert.InRange(Vector2.Distance(node!.WorldRect.Center, landingPosition), 0, 2);
}
