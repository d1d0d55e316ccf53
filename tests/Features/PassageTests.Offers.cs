using Tests.GuessWhoTests;
using Tests.TasksTests;

namespace Tests.FeaturesTests;

// Who has used up what an event is played with can buy more of it.
public sealed partial class PassageTests
{
    [Fact]
    [TakesLong]
    public void TheLastWall()
    {
        using var game = new CaseGame();
        game.Join();
        Bench.AlsoRun("SpecialOffers");
        Bench.SetStore(true);
        game.KeepJournal();
        game.CallCheat("SetWall", "wall=5");
        game.ComeHomeTo(() => false);
        AddressableSpecialOfferHandler.FindConfig("guess_hammers")!.NoCurrencyTriggerAuto = true;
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
            .Tap("RewardGroups/PurchaseButton")
            .Take()
            .Tap("ContinueButton")
            .Act("all hammers that it takes", () => game.GiveCurrency(40))
            .Act("the wall comes down", () => game.SolveWall())
            .Tap("GuessWhoEndScreenController/EndButton")
            .GoesAs("GuessWho-offer");

        void Hit()
        {
            var whole = game.Case.TileArea.Cells.First(cell => !cell.IsDestroyed && cell.Item == null);
            game.Hit(whole.Position.x, whole.Position.y);
        }

        void SpendLast(int hammers)
        {
            game.Case.RecurringEventEntity.EventCurrency = hammers;
            Hit();
        }

        void Find(Action leave)
        {
            foreach (var cell in game.Case.TileArea.Items.First(thing => !thing.IsFound).Cells)
                game.Hit(cell.Position.x, cell.Position.y);
            game.StepUntil(() => Bench.Visible("GuessWhoMainPopup/GuessWhoTileItemView") != null);
            leave();
            leave();
        }
    }
}
