/*
 * Checks that a restart changes neither the player's data nor what is visible on the main board,
 * the event board and the mini board. Each test first brings its board into a varied state by
 * merging, moving, spawning or completing tasks. It then calls a shared check that describes the
 * game, restarts it and compares the descriptions. The tests pass in how to select a cell and, if
 * the game doesn't restart on their board, how to get back to it.
 */
using Tests.BoardWeeksTests;
using Tests.MiniBoardTests;
using Tests.TasksTests;
using static Tests.ItemCodes;

namespace Tests.BoardTests;

public class BoardAfterRestartTests
{
    [Fact]
    public void TheMainBoardIsTheSameAfterARestart()
    {
        using var game = new HeadlessGame().StartAtBeginningOfLevel(12).SetPlayerLevelAndBoosters(12, 3);
        game.WaitForIdleTaskStrip();

        // The index of the pair is the column, so the four boosters work on columns 0 to 3 of row
        // 5, and columns 5 and 6 stay free for the sales below. The booster is tapped first and
        // its target second.
        foreach (var (column, (booster, target)) in BoostersWithTargets.Index())
        {
            game.PutItem(target, column, 5);
            game.Tap(booster);
            game.RunFor(0.4f);
            game.Tap(game.GetCellScreenPosition(column, 5));
            game.RunUntil(() => game.AcceptsInput);
            game.RunFor(2);
        }
        // Two items are sold but undo is tapped once, so the state contains both a sale and an
        // undone sale.
        game.PutItem(MakeupLevel5, 5, 5);
        game.PutItem(MakeupLevel6, 6, 5);
        TapInOrder(game, "5,5", "SellButtonController", "6,5", "SellButtonController", "UndoButton");
        AssertBoardIsSameAfterRestart(game, SelectAnItem);

        game.PutItem(MakeupLevel1, 1, 6);
        game.PutItem(MakeupLevel1, 2, 6);
        game.PutItem($"{MakeupLevel2} boxed", 3, 6);
        game.PutItem($"{MakeupLevel2} jelly", 1, 7);
        game.PutItem(HairLevel1, 5, 6);
        game.PutItem(MakeupBagLevel4, 6, 6);
        var spawner = game.PutItem(MakeupBagLevel4, 3, 3);
        // The four taps on this spawner below outnumber the 2 items left in it, even if the first
        // tap only selects it. The restart thus meets a spawner that has been used up.
        spawner.Entity.CurrentCapacity = 2;
        // The order matters: the first drag merges two items of level 1 into one of level 2 in
        // cell 2,6, and the second drags that result onto the jelly item of the same level.
        foreach (var (from, to) in new[] { ("1,6", "2,6"), ("2,6", "1,7"), ("5,6", "InventoryButton"), ("6,6", "InventoryButton") })
        {
            game.Drag(from, to);
            game.RunFor(1);
        }
        TapInOrder(game, "3,3", "3,3", "3,3", "3,3");
        game.PutItem($"{WoodenChest} charging", 5, 4);
        game.PutItem($"{MakeupLevel3} bubbled", 4, 6);
        game.CompleteTask(game.TaskCards[0]);
        AssertBoardIsSameAfterRestart(game, SelectAnItem);

        game.User.AddWonItem(MakeupSetId, 2, "gift");
        game.User.AddWonItem((int)CollectableType.Gem, 2, "gift");
        // The rewards were added straight to the data. The event makes the task strip update, so
        // that its rewards area exists when its button is tapped.
        EventRaiser.RequestRewardsAreaUpdate();
        game.RunFor(1);
        game.TapNode(game.TaskStrip.RewardsAreaController!.Button.Node);
        game.RunFor(1);
        // With this much experience, the next task that gives XP raises the level. The assertion
        // below makes sure that it rises from 12 to 13 and no further.
        game.User.LevelXP = 1_000_000;
        game.CompleteTask(game.TaskCards.First(card => card.CustomerTask.XP > 0));
        Assert.Equal(13, game.User.Level);
        AssertBoardIsSameAfterRestart(game, SelectAnItem);

        // Runs before and after the restart, so both descriptions contain this item in cell 0,6,
        // already selected.
        void SelectAnItem()
        {
            game.PutItem(HairLevel2, 0, 6);
            game.WaitForIdleTaskStrip();
            TapInOrder(game, "0,6");
        }
    }

    [Fact]
    public void TheEventBoardIsTheSameAfterARestart()
    {
        using var game = new BoardWeekTestGame();
        game.OpenEventBoard();
        game.CompleteFirstTask();
        game.RunFor(2);
        // Chosen once before the restart, so that both selections tap the same cell.
        var freeCell = game.Board.Grid.GetFreePositions().First().Coordinate;
        AssertBoardIsSameAfterRestart(
            game,
            // A tap on a free cell removes the selection.
            setSelection: () => TapInOrder(game, $"{freeCell.x},{freeCell.y}"),
            returnToBoard: () =>
            {
                game.GoHome();
                game.OpenEventBoard();
            }
        );
    }

    [Fact]
    public void TheMiniBoardIsTheSameAfterARestart()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        // The board gets a merged item, a spawned one, one from the reward bubble and a moved one.
        game.PlaceItems((MiniBoardItemLevel1, 0, 0), (MiniBoardItemLevel1, 0, 1), (MiniBoardSpawner, 1, 3), (MiniBoardItemLevel3, 2, 2));
        game.MergeItems(0, 0, 0, 1);
        game.RunFor(1);
        // The first tap only selects the spawner.
        for (var tap = 0; tap < 2; tap++, game.RunFor(1))
            game.Tap(game.GetScreenPositionOfCell(1, 3));
        game.TapRewardBubble();
        game.RunFor(1);
        game.Drag(game.GetScreenPositionOfCell(2, 2), game.GetScreenPositionOfCell(4, 4));
        game.RunFor(1);
        // The selected cell is the one that the last item was dragged to, so a lost move would
        // also change the selection.
        AssertBoardIsSameAfterRestart(
            game,
            setSelection: () => game.Tap(game.GetScreenPositionOfCell(4, 4)),
            returnToBoard: () => game.OpenHouse()
        );
    }

    /// <param name="setSelection">Taps a cell, so that the selection is the same before and after the restart.</param>
    /// <param name="returnToBoard">Leads from the first screen after the restart back to the board.</param>
    private static void AssertBoardIsSameAfterRestart(HeadlessGame game, Action setSelection, Action? returnToBoard = null)
    {
        // Gives running animations time to end, as they would make the first description differ
        // from the second.
        game.RunFor(3);
        setSelection();
        // Taken after the selection, just as after the restart. The helpers read the game anew at
        // each call, so the later calls describe the new nodes and cards.
        var (screen, taskCards, player) = (GetVisibleParts(), DescribeTaskCards(), PlayerSummary.DescribePlayer(game));
        game.Restart();
        returnToBoard?.Invoke();
        setSelection();
        Assert.Equal(player, PlayerSummary.DescribePlayer(game));
        Assert.Equal("", VisibleElement.DescribeDifferences(screen, GetVisibleParts()));
        Assert.Equal(taskCards, DescribeTaskCards());

        // Task cards may be in another order after a restart.
        static List<VisibleElement> GetVisibleParts() =>
            VisibleElement.FindVisibleElements(isExcluded: node => node.GetComponentInParents<TaskCardController>() != null);
        // Sorting by task number makes the comparison independent of the order of the cards on the
        // screen.
        List<string> DescribeTaskCards() =>
            [.. game.TaskCards.OrderBy(card => card.CustomerTask.TaskNo).SelectMany(card => VisualDescriber.Describe(card.Node))];
    }

    private static (string Booster, string Target)[] BoostersWithTargets =>
        [("Scissors", MakeupLevel4), ("Wand", MakeupLevel4), ("Charger", $"{MakeupBagLevel4} empty"), ("Dart", $"{MakeupLevel3} bubbled")];

    private static void TapInOrder(HeadlessGame game, params string[] targets)
    {
        foreach (var place in targets)
        {
            game.Tap(place);
            game.RunFor(0.7f);
        }
    }
}
