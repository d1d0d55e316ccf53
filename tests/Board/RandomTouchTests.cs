/*
 * Plays 1200 seeded random moves per seed and checks every hundredth time that board, scene and
 * save agree. PlayRandomMove picks an item and an action, and only a few frames pass before the
 * next move, so moves also land in running animations and open popups. Before a check,
 * WaitUntilBoardIsIdle closes popups and lets the board settle, because the checks hold only for a
 * resting board. Random choices come from one generator, so the order and number of draws decide
 * the whole run.
 */
using static Tests.BoardTests.BoardTestGame;
using static Tests.ItemCodes;

namespace Tests.BoardTests;

/// <summary>Taps and drags at random on a board with every kind of item.</summary>
public class RandomTouchTests
{
    /// <summary>
    /// A code that is listed twice is drawn twice as often, which makes pairs that can merge more
    /// likely.
    /// </summary>
    private static readonly string[] RandomlyAddedItemCodes =
    [
        MakeupBagLevel4,
        MakeupBagLevel3,
        MakeupLevel1,
        MakeupLevel1,
        MakeupLevel4,
        MakeupLevel4,
        $"{MakeupLevel4} jelly",
        $"{MakeupLevel5} bubbled",
        $"{MakeupBagLevel4} bubbled",
        CoffeeMachineLevel6,
        CoffeeLevel3,
        CoffeeLevel4,
        EnergyBox,
        EnergyLevel1,
        GemLevel2,
        CoinLevel1,
        KnitwearLevel2,
        SewingMachineLevel1,
        SewingMachineLevel3,
        TokenLevel1,
        TokenLevel2,
        VendingMachineLevel1,
        VendingMachineLevel2,
        WoodenChest,
        PinkChest,
        $"{PinkChest} charged",
        SmallHamper,
        WishBox,
    ];

    private static readonly Vector2[] PositionsOfButtonsAroundBoard =
    [
        // The button that sells an item, and the button beside it:
        GetScreenPositionOfCell(5.8f, 8.2f),
        GetScreenPositionOfCell(4.4f, 8.2f),
        // The boosters:
        GetScreenPositionOfCell(1.3f, 9.3f),
        GetScreenPositionOfCell(2.4f, 9.3f),
        GetScreenPositionOfCell(3.6f, 9.3f),
        GetScreenPositionOfCell(4.7f, 9.3f),
        // The task strip:
        GetScreenPositionOfCell(1, -1),
        GetScreenPositionOfCell(3, -1),
        GetScreenPositionOfCell(0, -1.5f),
    ];

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    public void RandomTouchesNeverBreakTheBoard(int seed)
    {
        using var table = new BoardTestGame(seed);
        table.SetPlayerLevelAndBoosters(9, 30);
        table.User.ChangeGems(5000);
        var (random, audit) = (new Random(seed), new SaveAudit(table));
        for (var move = 1; move <= 1200; move++)
        {
            // One chance in three leaves popups open for a while, so that moves are tried on top
            // of them too. While the pointer is blocked, no number is drawn.
            if (!Pointer.IsBlocked && random.Next(3) == 0)
                ClosePopup();
            PlayRandomMove(table, random);
            // Between 1 and 9 frames pass, too few for many animations to end before the next
            // move.
            table.RunFrames(random.Next(1, 10));
            if (move % 100 == 0)
                CheckSaveAndItems();
        }

        void CheckSaveAndItems()
        {
            WaitUntilBoardIsIdle(table);
            audit.CheckSaveFile();
            table.AssertSaveMatchesBoard();
            // Counts the controllers in the scene against the items the board lists, so a node
            // left behind and an item without a node both show up.
            var visibleItems = table.Board.BoardItemsParent.GetComponentsInChildren<ItemController>().Count(item => item.IsOnBoard);
            Assert.Equal(table.Board.Items.Count(), visibleItems);
            // An interrupted animation or drag must not leave changed values.
            foreach (var item in table.Board.Items)
            {
                Assert.Equal(AllowedItemInput.Drag, item.AllowedInput);
                Assert.Equal(new Vector2(0.5f), item.Node.Pivot);
                // A playing hint may change the sorting order or the scale for a while, so those
                // two values are compared only when no such hint plays.
                if (!item.ItemRuntimeData.IsMergeHintPlaying)
                    Assert.Equal(1, item.Sorting.Current.SortingOrder);
                if (item.ItemRuntimeData is { IsMergeHintPlaying: false, IsSpawnerHintPlaying: false })
                    Assert.Equal(item.DefaultScale, item.IconNode.Scale.X, 0.02f);
            }
        }
    }

    private static void ClosePopup()
    {
        // The booster popup is closed through its own method first. After that the top popup is
        // closed, if there is one.
        if (HeadlessEngine.FindVisibleNode("BoosterTargetPopup") != null)
            BoosterTargetPopup.ClosePopup();
        PopupManager.FindPopupInTopLayer<BasePopup>()?.OnCloseClicked();
    }

    private static void WaitUntilBoardIsIdle(BoardTestGame game)
    {
        // All bubbles expire now, not during the checks.
        const int FiveMinutes = 300;
        Device.AdvanceVirtualTime(FiveMinutes);
        // Gives up after 30 rounds of 1.2 seconds, which is 36 seconds of game time.
        for (var round = 0; round < 30; round++)
        {
            if (!Pointer.IsBlocked)
                ClosePopup();
            // The block lasts for one round and is lifted at its end, also when the method returns
            // from inside it.
            using var autoSpawnerBlock = game.Board.SpawnerControl.BlockAutoSpawners();
            game.RunFor(1.2f);
            // New items must have grown before the checks.
            var isGrown = game.Board.Items.All(item => item.Node.Scale.X > 0.99f);
            // The first round never counts as idle, because expired bubbles and closed popups may
            // only then set off new animations. The board is therefore given at least 2.4 seconds.
            if (round > 0 && game.PopupName == "none" && !Pointer.IsBlocked && !game.Board.Grid.IsAnyItemMoving() && isGrown)
                return;
        }
        Assert.Fail("The board never becomes idle: " + game.DescribeGameState());
    }

    private static void PlayRandomMove(BoardTestGame game, Random random)
    {
        var board = game.Board;
        // Topping up energy keeps the spawners working through a long run.
        if (game.User.Energy < 5)
            game.User.ChangeEnergy(50);
        var items = board.Items.ToList();
        var item = items[random.Next(items.Count)];
        var from = GetScreenPositionOfCell(item.Entity.BoardIndex);
        // A case whose guard fails passes its numbers on to the next case that fits. Numbers 0 to
        // 2 tap a spawner when no item can be added, and 6 to 10 drop the item anywhere when it
        // has no partner.
        switch (random.Next(20))
        {
            // Adds an item.
            case < 3 when game.PopupName == "none" && !Pointer.IsBlocked && board.Grid.GetFreeCells() is { Count: > 4 } free:
                var cell = free[random.Next(free.Count)].BoardIndex;
                game.PutItem(RandomlyAddedItemCodes[random.Next(RandomlyAddedItemCodes.Length)], cell.x, cell.y);
                break;
            // Taps a spawner until it spawns.
            case < 6:
                game.Tap(from);
                game.Tap(from);
                break;
            // Merges two items.
            case < 11 when board.Items.FirstOrDefault(item.Drag.CanMergeIntoOrCharge) is { } partner:
                game.Drag(from, GetScreenPositionOfCell(partner.Entity.BoardIndex), 0.03f);
                break;
            // Drops an item anywhere.
            case < 13:
                // The target runs from -0.5 to just under 6.5 across and from -0.5 to just under
                // 7.5 down, so drops also land between cells and on the rim.
                game.Drag(from, GetScreenPositionOfCell(random.NextSingle() * 7 - 0.5f, random.NextSingle() * 8 - 0.5f), 0.03f);
                break;
            // Drops an item on the inventory.
            case < 14:
                game.Drag(from, GetScreenPositionOfCell(6, 9.3f), 0.03f);
                break;
            // Selects an item and taps a button.
            case < 19:
                game.Tap(from);
                // Waits 0 to 24 frames, so the button is hit both before and after the selection
                // has settled.
                game.RunFrames(random.Next(25));
                // Half of the draws take the sell button outright and the other half pick among
                // all nine places, so it gets 5 of 9 taps and each other place 1 of 18.
                game.Tap(PositionsOfButtonsAroundBoard[random.Next(2) == 0 ? 0 : random.Next(PositionsOfButtonsAroundBoard.Length)]);
                break;
            default:
                Device.AdvanceVirtualTime(20);
                break;
        }
    }
}
