/*
 * Checks that the board of a board week and the main board keep their energy, energy price and
 * inventory offer apart, and that rewards, ads and the loading curtain follow the board in use. A
 * test creates its own BoardWeekTestGame, opens the event board and then sets state directly:
 * game.User holds the values of the main board, game.EventSave those of the event board. EventSave
 * is written only after OpenEventBoard. After time has passed or a screen has changed, the test
 * reads the state or the scene again.
 */
using Tests.BoardWeeksTests;
using static Tests.ItemCodes;

namespace Tests.StartupTests;

/// <summary>The board of a board week has its own energy and inventory.</summary>
public sealed class EventBoardTests
{
    [Fact]
    public void AllRewardsFromTheChestOfAnEventLevelFlyOnTheEventBoard()
    {
        // The amounts all differ, so a text such as "+7" or "+9" can come from only one of the
        // rewards.
        const int Gems = 7,
            Energy = 50,
            Coins = 9,
            Boosters = 3,
            MakeupItems = 2;
        using var game = new BoardWeekTestGame();
        game.OpenEventBoard();
        LevelUpReward chest = new()
        {
            Boosters = [new() { ID = 1, Amount = Boosters }],
            Rewards =
            [
                new()
                {
                    ItemSet = MakeupSetId,
                    ItemLevel = 2,
                    Amount = MakeupItems,
                },
            ],
            UnlimitedEnergyLevel = 1,
            MaxGemCount = Gems,
            MaxEnergyCount = Energy,
            MaxCoinCount = Coins,
        };
        // A reward is in the scene only while it flies, so the texts of all frames are collected.
        // The callback must be in place before the event below starts the flights.
        HashSet<string> shownRewards = [];
        game.FrameCompleted = () => shownRewards.UnionWith(FindFlyingRewards());

        // The closed chest is handed over first, because the event that follows carries only the
        // user and the board, not the rewards.
        CurrentGame.PendingLevelUpRewards.OnChestClosed(new(chest, new(), IsFromEventBoard: true));
        EventBus<CustomerTaskEvents.PlayerOrEventLevelUpFinished>.Raise(new(game.User, IsOnEventBoard: true));
        game.RunFor(8);

        string[] expectedRewards =
        [
            $"+{Gems}",
            $"+{Energy}",
            $"+{Coins}",
            $"booster-1 x{Boosters}",
            $"items/{MakeupLevel2} x{MakeupItems}",
        ];
        // Except leaves the expected texts that were never seen, so a failure lists the missing
        // rewards. Additional texts are allowed.
        Assert.Empty(expectedRewards.Except(shownRewards));
        // Only the start is compared, as the amount shown for unlimited energy is not set by this
        // test.
        Assert.Contains(shownRewards, reward => reward.StartsWith("energy-unlimited"));

        // Gems, energy and coins appear as bare amounts, the other rewards as a picture name and
        // an amount, as in "booster-1 x3". A missing sprite or text becomes an empty part instead
        // of an exception.
        static IEnumerable<string> FindFlyingRewards() =>
            [
                .. Node.Root.GetComponentsInChildren<FloatingAmountText>().Select(amount => amount.AmountText.Text),
                .. Node
                    .Root.GetComponentsInChildren<FlyingObject>()
                    .Select(flier => $"{flier.Picture.Sprite?.Name} {flier.AmountText?.Text}"),
            ];
    }

    [Fact]
    public void TheInventoryOfferIsShownSeparatelyForEachBoard()
    {
        using var game = new BoardWeekTestGame();
        game.OpenEventBoard();
        game.GameRoot.IAPController.ShopOfferManager.MarkInventoryOfferAsShown(isEventBoard: true);
        Assert.True(game.GameRoot.IAPController.ShopOfferManager.WasInventoryOfferShown(isEventBoard: true));
        Assert.False(game.GameRoot.IAPController.ShopOfferManager.WasInventoryOfferShown(isEventBoard: false));
    }

    [Fact]
    public void ANewDayResetsTheEnergyPriceOfBothBoards()
    {
        using var game = new BoardWeekTestGame();
        game.OpenEventBoard();
        (game.User.CurrentEnergyPriceIndex, game.EventSave.CurrentEnergyPriceIndex) = (2, 3);
        // The indexes start at 2 and 3, so a board that was left out of the reset would still show
        // its own number.
        game.MinimizeWindowFor(BoardWeekTestGame.SecondsPerDay);
        const int LowestPriceIndex = 0;
        Assert.Equal(LowestPriceIndex, game.User.CurrentEnergyPriceIndex);
        Assert.Equal(LowestPriceIndex, game.EventSave.CurrentEnergyPriceIndex);
    }

    [Fact]
    public void OneEnergyPointDueWhileMinimizedIsGrantedOnBothBoards()
    {
        using var game = new BoardWeekTestGame();
        const int EnergyBefore = 50,
            SecondsMinimized = 20;
        var soon = GetTimeInTenSeconds();
        (game.User.Energy, game.User.NextEnergyUpdatesAt) = (EnergyBefore, soon);
        // The point is due after 10 of the 20 seconds, so exactly one is added: 50 becomes 51.
        game.MinimizeWindowFor(SecondsMinimized);
        Assert.Equal(EnergyBefore + 1, game.User.Energy);

        game.OpenEventBoard();
        // The first due time has passed by now, so a new one is needed for the event board.
        soon = GetTimeInTenSeconds();
        (game.EventSave.SpecialEnergy, game.EventSave.NextEnergyUpdatesAt) = (EnergyBefore, soon);
        game.MinimizeWindowFor(SecondsMinimized);
        Assert.Equal(EnergyBefore + 1, game.EventSave.GetEventEnergy());

        static long GetTimeInTenSeconds() => DateUtils.GetCurrentUnixMilliseconds() + 10_000;
    }

    [Fact]
    public void AnInterstitialNeedsEnoughEnergyOnTheOpenBoard()
    {
        using var game = new BoardWeekTestGame(developer: true);
        const int MinEnergy = 10;
        // The first three values are waiting times in seconds.
        const string NoWaitingTimes = "0,0,0,-1,0";
        AdCheats.SetInterstitialRules(NoWaitingTimes, minEnergy: MinEnergy);
        game.OpenEventBoard();
        Assert.True(CanShowInterstitial(mainEnergy: MinEnergy - 1, eventEnergy: MinEnergy));
        // The energies 9 and 10 are swapped between the two calls. If the rule read the main
        // board, both results would be reversed. Exactly the minimum of 10 is enough.
        Assert.False(CanShowInterstitial(mainEnergy: MinEnergy, eventEnergy: MinEnergy - 1));

        bool CanShowInterstitial(int mainEnergy, int eventEnergy)
        {
            (game.User.Energy, game.EventSave.SpecialEnergy) = (mainEnergy, eventEnergy);
            return AdController.Instance!.InterstitialRules.CanShowInterstitial(isOnHomeScreen: false, logsBlockReason: false);
        }
    }

    [Fact]
    public void TheLoadingCurtainUsesTheEventsThemeOnTheWayToAndFromTheEvent()
    {
        using var game = new BoardWeekTestGame();
        var curtain = game.GameRoot.LoadingScreenController;
        game.OpenEventBoard();
        // This event replaces the curtain's default brooch by its own picture.
        Assert.NotNull(game.Board.BoardData.EventData!.CurtainChar);
        Assert.False(IsDefaultThemeShown());
        game.ReturnToMainBoard();
        Assert.False(IsDefaultThemeShown());

        // This way to the board has nothing to do with the event, so the default brooch must be
        // back.
        BoardSceneController.Instance!.ScreenNavigator.OpenGameplayScreen();
        game.RunUntil(() => game.ScreenName == "board" && game.AcceptsInput);
        Assert.True(IsDefaultThemeShown());

        bool IsDefaultThemeShown() => curtain.DefaultCurtainBrooch.Active;
    }
}
