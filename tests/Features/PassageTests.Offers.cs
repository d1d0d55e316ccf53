/*
 * Plays two events until their currency is used up and records the offers and popups that follow.
 * Both tests join the event, enable special offers and open the payment store before they come
 * home, then set a flag on the offer that belongs to the event. Local functions set the currency
 * to a known amount and spend it, so that it runs out at a chosen tap. The acts are chained on a
 * Passage, which writes the diary and compares it at the end.
 */
using Tests.GuessWhoTests;
using Tests.RecurringEventsTests;
using Tests.TasksTests;

namespace Tests.FeaturesTests;

// Who has used up what an event is played with can buy more of it.
public sealed partial class PassageTests
{
    [Fact]
    [NeedsFonts]
    public void TheLastWand()
    {
        using var game = new TimedEvent("HatTrick");
        game.Join();
        // Offers and the store are switched on before the restart, so the game starts anew with
        // both in place.
        HeadlessEngine.EnableFeatures("SpecialOffers");
        HeadlessEngine.SetPaymentStoreOpen(true);
        game.Restart();
        game.ComeHomeTo(() => false);
        // The flag is set after the restart, on the offer that the running game finds by its id.
        SpecialOfferHandler.FindOfferConfig("hat_sticks")!.NoCurrencyTriggerAuto = true;
        var trick = CurrentGame.Features!.GetHandlerEvenIfUninitialized<HatTrickHandler>(FeatureIDs.HatTrick)!;
        new Passage(game)
            .Act("one wand, and an empty hat", () => OpenHat(0))
            .Back()
            .Tap("HatTrickHatView/ClickButton")
            .Back()
            .Act("one wand, and the bunny", () => OpenHat(1))
            .Tap("HatTrickRewardPanel/ContinueButton")
            .GoesAs("HatTrick-offer");

        // Prepares a hat whose result is certain and taps it with the last wand. The argument is
        // the chance of the big reward: 0 always gives an empty hat, 1 always the bunny.
        void OpenHat(float bunny)
        {
            // The same chance is set for taps 1 to 9 of level 1, so the outcome does not depend on
            // how many taps were made before.
            trick.ExtraConfig.RewardProbabilityConfigList =
            [
                new()
                {
                    Level = 1,
                    RewardProbabilities =
                    [
                        .. Enumerable.Range(1, 9).Select(turn => new HatTrickHatRewardProbability { TapNumber = turn, BigReward = bunny }),
                    ],
                },
            ];
            // A level that paid out wands would refill the currency, and the wand spent here would
            // no longer be the last.
            trick.Rewards.ForEach(level => level.EventCurrencyReward = null);
            trick.RecurringEventEntity.EventCurrency = 1;
            // The popup may still be open from an earlier act, and is opened only if it is not.
            if (PopupManager.FindActivePopup<HatTrickMainPopup>() == null)
                trick.OpenPopup();
            // The main popup must be on top and take input, or the tap could be lost or land
            // elsewhere.
            game.RunUntil(() => game.AcceptsInput && game.PopupName == nameof(HatTrickMainPopup));
            game.Tap("HatTrickHatView/ClickButton");
        }
    }

    [Fact]
    [NeedsFonts]
    [TakesLong]
    public void TheLastWall()
    {
        using var game = new CaseGame();
        game.Join();
        HeadlessEngine.EnableFeatures("SpecialOffers");
        HeadlessEngine.SetPaymentStoreOpen(true);
        game.StartReportJournal();
        game.CallCheat("SetWall", "wall=5");
        game.ComeHomeTo(() => false);
        SpecialOfferHandler.FindOfferConfig("guess_hammers")!.NoCurrencyTriggerAuto = true;
        // Enough hammers for the two finds below; SpendLast later cuts the number down to one.
        game.Case.RecurringEventEntity.EventCurrency = 20;
        new Passage(game)
            .Tap("PlayButton")
            .Tap("GuessWhoIcon/PopupButton")
            .Act("a find, and help before it is home", () => Find(() => game.Tap("InfoButton")))
            .Back()
            .Act("a find, and out before it is home", () => Find(() => game.PressKey(Key.Escape)))
            .Back()
            .Tap("GuessWhoIcon/PopupButton")
            .Act("the last hammer", () => SpendLast(1))
            .Back()
            .Act("a tap without one", Hit)
            .Tap("PackageViews/PurchaseButton")
            .Take()
            .Tap("ContinueButton")
            .Act("all hammers that it takes", () => game.GiveCurrency(40))
            .Act("the wall comes down", () => game.SolveWall())
            .Tap("GuessWhoEndScreen/EndButton")
            .GoesAs("GuessWho-offer");

        void Hit()
        {
            // Choosing a cell that is whole and has no item behind it makes the hit uncover
            // nothing, so only the hammer matters. First throws if no such cell is left.
            var whole = game.Case.TileArea.Cells.First(cell => !cell.IsDestroyed && cell.Item == null);
            game.Hit(whole.Position.x, whole.Position.y);
        }

        void SpendLast(int hammers)
        {
            // With 1 the following hit uses up the last hammer, and the next act then hits with
            // none.
            game.Case.RecurringEventEntity.EventCurrency = hammers;
            Hit();
        }

        void Find(Action leave)
        {
            // Hits each cell of the first item that is not yet found, so one call uncovers one
            // whole item and a second call takes another.
            foreach (var cell in game.Case.TileArea.Items.First(thing => !thing.IsFound).Cells)
                game.Hit(cell.Position.x, cell.Position.y);
            // The item's view is visible only while it is on its way, so waiting for it makes sure
            // that the player leaves before it has arrived.
            game.RunUntil(() => HeadlessEngine.FindVisibleNode("GuessWhoMainPopup/GuessWhoTileItemView") != null);
            // The action is done twice with no wait between, as by a hasty player: two taps on the
            // button or two presses of Escape.
            leave();
            leave();
        }
    }
}
