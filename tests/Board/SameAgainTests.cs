/*
 * Compares what the player sees before and after a restart. Each test first brings a game into a
 * varied state, then calls Compare, which selects something, notes the screen, the customers and
 * the player's summary, restarts, and notes them again. A test gives Compare its own way to select
 * an item and, where the board is not the first screen, the way back to it. Anything that lives
 * only in memory and not in the save shows up as a difference.
 */
using Tests.BoardWeeksTests;
using Tests.MiniBoardTests;
using Tests.TasksTests;

namespace Tests.BoardTests;

/// <summary>Whatever the player does on a board, it then shows what it shows after a new start.</summary>
public class SameAgainTests
{
    [Fact]
    public void TheBoardAfterToolsSalesCustomersAndALevel()
    {
        using var game = new HeadlessGame().StartAt(12).SetLevelAndBoosters(12, 3);
        game.Settle();
        // Each tool gets its own column from 0 to 3, so that the results of one do not stand in
        // the way of the next.
        foreach (var (column, (tool, item)) in Tools.Index())
        {
            game.PutItem(item, column, 5);
            game.Tap(tool);
            game.RunFor(0.4f);
            game.Tap(game.GetCellScreenPosition(column, 5));
            // Using a tool can block input for a while, and a tap made too early would be lost.
            game.RunUntil(() => game.AcceptsInput);
            game.RunFor(2);
        }
        game.PutItem("11_5", 5, 5);
        game.PutItem("11_6", 6, 5);
        // A tap on a cell selects what the next sell button acts on. The undo follows the second
        // sale, so a taken-back sale has to survive the restart as well.
        Do(game, "5,5", "SellButtonController", "6,5", "SellButtonController", "UndoButton");
        Compare(game, Select);

        game.PutItem("11_1", 1, 6);
        game.PutItem("11_1", 2, 6);
        game.PutItem("11_2 boxed", 3, 6);
        game.PutItem("11_2 jelly", 1, 7);
        game.PutItem("12_1", 5, 6);
        game.PutItem("10_4", 6, 6);
        var spawner = game.PutItem("10_4", 3, 3);
        spawner.Entity.CurrentCapacity = 2;
        // The pairs build on each other: the merge at 2,6 yields the 11_2 that is then dropped on
        // the one in jelly.
        foreach (var (from, to) in new[] { ("1,6", "2,6"), ("2,6", "1,7"), ("5,6", "InventoryButton"), ("6,6", "InventoryButton") })
        {
            game.Drag(from, to);
            game.RunFor(1);
        }
        Do(game, "3,3", "3,3", "3,3", "3,3");
        game.PutItem("111_1 charging", 5, 4);
        game.PutItem("11_3 bubbled", 4, 6);
        game.Serve(game.Cards[0]);
        Compare(game, Select);

        game.User.AddWonItem(11, 2, "gift");
        game.User.AddWonItem(62, 2, "gift");
        EventBusRaiser.RaiseUpdateRewardsArea();
        game.RunFor(1);
        game.TapOn(game.Strip.RewardsAreaController!.Button.Node);
        game.RunFor(1);
        // Far more points than needed, so the next customer who gives any leads to a new level. It
        // must rise by one only, from 12 to 13.
        game.User.LevelXP = 1_000_000;
        game.Serve(game.Cards.First(card => card.BoardTaskItem.XP > 0));
        Assert.Equal(13, game.User.Level);
        Compare(game, Select);

        // Runs before and after the restart, so the same 12_2 is put down and selected both times.
        void Select()
        {
            game.PutItem("12_2", 0, 6);
            game.Settle();
            Do(game, "0,6");
        }
    }

    [Fact]
    public void TheBoardWeekAfterACustomer()
    {
        using var game = new EventPlay();
        game.Enter();
        game.Deliver();
        game.RunFor(2);
        var free = game.Board.GetFreePositions().First().Coordinate;
        Compare(
            game,
            () => Do(game, $"{free.x},{free.y}"),
            () =>
            {
                // Leaves and enters once more, so that the board is built again from the state
                // after the customer.
                game.GoHome();
                game.Enter();
            }
        );
    }

    [Fact]
    public void TheDollsHouseAfterMergesAndPresents()
    {
        using var game = new DollsHouse().Enter();
        game.Lay(("5000_1", 0, 0), ("5000_1", 0, 1), ("5001_3", 1, 3), ("5000_3", 2, 2));
        game.Merge(0, 0, 0, 1);
        game.RunFor(1);
        // The loop's last part lets a second pass after each tap, before the next one.
        for (var tap = 0; tap < 2; tap++, game.RunFor(1))
            game.Tap(game.Place(1, 3));
        game.TapBubble();
        game.RunFor(1);
        game.Drag(game.Place(2, 2), game.Place(4, 4));
        game.RunFor(1);
        Compare(game, () => game.Tap(game.Place(4, 4)), () => game.Enter());
    }

    /// <param name="select">So that each time the same thing is in the player's hand.</param>
    /// <param name="enter">Leads from the start back to where she was.</param>
    private static void Compare(HeadlessGame game, Action select, Action? enter = null)
    {
        // What was said in passing is gone.
        game.RunFor(3);
        select();
        // Taken after the selection, because the selected item changes the screen too.
        var (screen, customers, standing) = (Look(), Customers(), PlayerSummary.Create(game));
        game.Restart();
        // Without a way back, the restart itself must lead to the board that is compared.
        enter?.Invoke();
        select();
        Assert.Equal(standing, PlayerSummary.Create(game));
        Assert.Equal("", Seen.Difference(screen, Look()));
        Assert.Equal(customers, Customers());

        // They may have changed places, and some stand out of view.
        static List<Seen> Look() => Seen.All(except: node => node.GetComponentInParents<TaskCardController>() != null);
        // Sorted by task number, so that a changed order of the cards is no difference, while a
        // changed card is.
        List<string> Customers() => [.. game.Cards.OrderBy(card => card.BoardTaskItem.TaskNo).SelectMany(card => Sight.Of(card.Node))];
    }

    /// <summary>
    /// Each tool is paired with an item it can work on, such as an empty spawner for the charger.
    /// </summary>
    private static (string Tool, string Item)[] Tools =>
        [("Scissors", "11_4"), ("Wand", "11_4"), ("Charger", "10_4 empty"), ("Dart", "11_3 bubbled")];

    /// <summary>
    /// The pause after each tap lets its effect appear before the next place is looked up.
    /// </summary>
    private static void Do(HeadlessGame game, params string[] taps)
    {
        foreach (var place in taps)
        {
            game.Tap(place);
            game.RunFor(0.7f);
        }
    }
}
