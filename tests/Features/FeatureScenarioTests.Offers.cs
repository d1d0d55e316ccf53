/*
 * Records snapshots of two events in which the player spends the last unit of the event's currency
 * and is then offered more. Both tests enable the special offers and the payment store, and set
 * NoCurrencyTriggerAuto on the matching offer so that it opens without a tap on it. The local
 * functions set the currency to a small known amount and spend it, while FeatureScenario performs
 * and records each step.
 */
using Tests.GuessWhoTests;
using Tests.RecurringEventsTests;
using Tests.TasksTests;

namespace Tests.FeaturesTests;

// Tests events that offer more currency to a player who has run out of it.
public sealed partial class FeatureScenarioTests
{
    /// <summary>After the last wand, an offer for more wands opens automatically.</summary>
    [FactWithGameFonts]
    public void RunningOutOfWandsInHatTrickMatchesItsSnapshot()
    {
        using var game = new RecurringEventTestGame("HatTrick");
        game.AcceptInvitation();
        HeadlessGame.EnableGameFeatures("SpecialOffers");
        HeadlessGame.SetPaymentStoreEnabled(true);
        // The offers and the store were enabled after the event's game had started, so the game is
        // started again with them.
        game.Restart();
        game.GoHomeAndClosePopupsUntil(() => game.PopupName == "none");
        SpecialOfferHandler.Current!.FindOfferConfig("hat_sticks")!.NoCurrencyTriggerAuto = true;
        // Looked up after the restart, so that the local function below changes the handler of the
        // running game.
        var trick = CurrentGame.Features!.FindRecurringEvent<HatTrickHandler>(FeatureIDs.HatTrick)!;
        new FeatureScenario(game)
            .PerformActionAndRecord("one wand, and an empty hat", () => OpenHatWithOneWand(bunnyChance: 0))
            .PressEscape()
            .Tap("HatTrickHatView/HatButton")
            .PressEscape()
            .PerformActionAndRecord("one wand, and the bunny", () => OpenHatWithOneWand(bunnyChance: 1))
            .Tap("HatTrickRewardPanel/ContinueButton")
            .CompareWithSnapshot("HatTrick-offer");

        // Leaves the player with a single wand and spends it. A chance of 0 gives an empty hat and
        // a chance of 1 the bunny, so the result does not depend on luck.
        void OpenHatWithOneWand(float bunnyChance)
        {
            // The same chance is entered for taps 1 to 9, so it does not matter how many hats were
            // opened before.
            trick.StickAndHatConfig.RewardProbabilityConfigList =
            [
                new()
                {
                    Level = 1,
                    RewardProbabilities =
                    [
                        .. Enumerable
                            .Range(1, 9)
                            .Select(tap => new HatTrickHatRewardProbability { TapNumber = tap, BigReward = bunnyChance }),
                    ],
                },
            ];
            // The bunny must not give the player new wands.
            trick.Progress.Steps.ForEach(level => level.EventCurrencyReward = null);
            // With one wand left, the tap at the end brings the currency to 0, which is what the
            // offer waits for.
            trick.CurrentRun.SavedEvent.EventCurrency = 1;
            // A popup that is still open from an earlier step is used again, so that no second one
            // is opened on top of it.
            if (PopupManager.FindActivePopup<HatTrickMainPopup>() == null)
                trick.OpenEventPopup();
            // Another popup may lie above the event's, so the tap waits until the event's popup is
            // the top one.
            game.RunUntil(() => game.AcceptsInput && game.PopupName == nameof(HatTrickMainPopup));
            game.Tap("HatTrickHatView/HatButton");
        }
    }

    [FactWithGameFonts]
    [SlowTest]
    public void BuyingHammersForTheLastGuessWhoWallMatchesItsSnapshot()
    {
        using var game = new GuessWhoTestGame();
        game.JoinEvent();
        HeadlessGame.EnableGameFeatures("SpecialOffers");
        HeadlessGame.SetPaymentStoreEnabled(true);
        game.StartAnalyticsReportJournal();
        game.CallCheat("SetWall", "wall=5");
        game.GoHomeAndClosePopupsUntil(() => game.PopupName == "none");
        SpecialOfferHandler.Current!.FindOfferConfig("guess_hammers")!.NoCurrencyTriggerAuto = true;
        // This is enough for the two finds that come first. The step with the last hammer sets the
        // amount to 1 later.
        game.GuessWhoHandler.CurrentRun.SavedEvent.EventCurrency = 20;
        new FeatureScenario(game)
            .Tap("PlayButton")
            .Tap("GuessWhoIcon/PopupButton")
            .PerformActionAndRecord("a find, and help before it is home", () => FindItemAndLeave(() => game.Tap("InfoButton")))
            .PressEscape()
            .PerformActionAndRecord("a find, and out before it is home", () => FindItemAndLeave(() => game.PressKey(Key.Escape)))
            .PressEscape()
            .Tap("GuessWhoIcon/PopupButton")
            .PerformActionAndRecord("the last hammer", SpendLastHammer)
            .PressEscape()
            .PerformActionAndRecord("a tap without one", HitTileWithoutItem)
            .Tap("PackageViews/PurchaseButton")
            .ConfirmPurchase()
            .Tap("ContinueButton")
            .PerformActionAndRecord("all hammers that it takes", () => game.GiveEventCurrency(40))
            .PerformActionAndRecord("the wall comes down", () => game.BreakAllTilesOverItems())
            .Tap("GuessWhoEndScreen/EndButton")
            .CompareWithSnapshot("GuessWho-offer");

        // Picks a tile that is unbroken and hides nothing, so the tap can only cost a hammer and
        // never leads to a find. First throws if the wall has no such tile left.
        void HitTileWithoutItem()
        {
            var tile = game.GuessWhoHandler.CurrentWall.Cells.First(cell => !cell.IsTileBroken && cell.Item == null);
            game.TapTile(tile.Position.x, tile.Position.y);
        }

        void SpendLastHammer()
        {
            // The tap on the next line takes the amount from 1 to 0, so the later step "a tap
            // without one" starts with an empty purse.
            game.GuessWhoHandler.CurrentRun.SavedEvent.EventCurrency = 1;
            HitTileWithoutItem();
        }

        void FindItemAndLeave(Action leave)
        {
            // An item is found once the tiles over all of its cells are broken, so each cell of
            // the first unfound item is tapped.
            foreach (var cell in game.GuessWhoHandler.CurrentWall.Items.First(item => !item.IsFound).Cells)
                game.TapTile(cell.Position.x, cell.Position.y);
            // Waits until the found item is visible on its way, because the point of the step is
            // to leave during the flight.
            game.RunUntil(() => HeadlessEngine.FindVisibleNode("GuessWhoMainPopup/GuessWhoTileItemView") != null);
            // The found item is still flying at the first attempt.
            leave();
            leave();
        }
    }
}
