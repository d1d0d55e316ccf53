/*
 * Plays long random sequences of touches and checks at intervals that the board and its save still
 * agree. `Play` makes one move, drawn from the seeded `Random`, and only a few frames pass after
 * it, so moves overlap with animations. After every hundredth move `Rest` brings the board to a
 * standstill, because the checks on saved data, sorting and scale are meant for items at rest.
 */
using static Tests.BoardTests.Table;

namespace Tests.BoardTests;

/// <summary>A hasty hand on a board with every kind of item, which also hits the buttons around it while things still fly.</summary>
public class MonkeyTests
{
    /// <summary>
    /// A kind that is listed twice comes up twice as often, which makes merges likelier.
    /// </summary>
    private static readonly string[] Kinds =
    [
        "10_4",
        "10_3",
        "11_1",
        "11_1",
        "11_4",
        "11_4",
        "11_4 jelly",
        "11_5 bubbled",
        "10_4 bubbled",
        "50_6",
        "51_3",
        "51_4",
        "60_1",
        "61_1",
        "62_2",
        "63_1",
        "81_2",
        "85_1",
        "85_3",
        "91_1",
        "91_2",
        "95_1",
        "95_2",
        "111_1",
        "170_1",
        "170_1 charged",
        "210_1",
        "510_1",
    ];

    private static readonly Vector2[] Buttons =
    [
        At(5.8f, 8.2f),
        At(4.4f, 8.2f), // sell, and the button beside it
        At(1.3f, 9.3f),
        At(2.4f, 9.3f),
        At(3.6f, 9.3f),
        At(4.7f, 9.3f), // boosters
        At(1, -1),
        At(3, -1),
        At(0, -1.5f), // task strip
    ];

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    public void NoOrderOfTouchesBreaksTheBoard(int seed)
    {
        // The same seed drives the table and the moves, so that a failing run can be repeated.
        using var table = new Table(seed);
        table.SetLevelAndBoosters(9, 30);
        table.User.ChangeGem(5000);
        var (chance, audit) = (new Random(seed), new SaveAudit(table));
        for (var move = 1; move <= 1200; move++)
        {
            // Popups are closed before only about one move in three, so that touches also meet
            // open ones.
            if (!Pointer.IsBlocked && chance.Next(3) == 0)
                ClosePopup();
            Play(table, chance);
            table.RunFrames(chance.Next(1, 10));
            if (move % 100 != 0)
                continue;
            Rest(table);
            audit.CheckSaveFile();
            table.AssertRecordMatchesBoard();
            // Counts the views in the scene, which must be as many as the board knows. A view left
            // over or missing would show here.
            var inSight = table.Board.BoardContent.GetComponentsInChildren<ItemController>().Count(item => item.IsOnBoard);
            Assert.Equal(table.Board.Items.Count(), inSight);
            foreach (var item in table.Board.Items)
            {
                Assert.Equal(DraggableItem.InteractionStatus.ACTIVE, item.DraggableItem.CurrentInteractionStatus);
                Assert.Equal(new Vector2(0.5f), item.Node.Pivot);
                // A hint may raise or scale an item, so this check and the next pass over items
                // that have one.
                if (!item.ItemRuntimeData.IsMergeHintPlaying)
                    Assert.Equal(1, item.SortingData.SortingOrder);
                if (item.ItemRuntimeData is { IsMergeHintPlaying: false, IsSpawnerHintPlaying: false })
                    Assert.Equal(item.DefaultScale, item.IconNode.Scale.X, 0.02f);
            }
        }
    }

    private static void ClosePopup()
    {
        if (HeadlessEngine.FindVisibleNode("BoosterTargetPopup") != null)
            BoosterTargetPopup.ClosePopup(isBoosterUsed: false);
        PopupManager.FindTopLayerPopup<BasePopup>()?.OnCloseClicked();
    }

    private static void Rest(Table table)
    {
        // Lets every bubble run out now, and not while the board is looked at.
        Device.AdvanceVirtualTime(300);
        // Waits at most 30 rounds of 1.2 seconds. The first round cannot end the wait, so that
        // whatever closing a popup sets off has time to show.
        for (var round = 0; round < 30; round++)
        {
            if (!Pointer.IsBlocked)
                ClosePopup();
            table.Board.BlockAutoSpawners();
            table.RunFor(1.2f);
            // What has just been laid down is still growing.
            var isGrown = table.Board.Items.All(item => item.Node.Scale.X > 0.99f);
            if (round > 0 && table.PopupName == "none" && !Pointer.IsBlocked && !table.Board.IsAnyItemMoving() && isGrown)
                return;
        }
        Assert.Fail("The board never came to rest: " + table.DescribeState());
    }

    private static void Play(Table table, Random chance)
    {
        var board = table.Board;
        if (table.User.Energy < 5)
            table.User.ChangeEnergy(50);
        var items = board.Items.ToList();
        var item = items[chance.Next(items.Count)];
        var from = At(item.Entity.BoardIndex);
        // A roll from 0 to 19 whose guard fails falls to the next case that fits. On a full board
        // 0 to 2 become a double tap, and without a merge partner 6 to 10 become a drag to a
        // random point.
        switch (chance.Next(20))
        {
            case < 3 when table.PopupName == "none" && !Pointer.IsBlocked && board.GetFreeCells() is { Count: > 4 } free:
                var cell = free[chance.Next(free.Count)].BoardIndex;
                table.PutItem(Kinds[chance.Next(Kinds.Length)], cell.x, cell.y);
                break;
            case < 6:
                table.Tap(from);
                table.Tap(from);
                break;
            case < 11 when board.TryFindMergePartners(item, out var partners):
                table.Drag(from, At(partners[0].Entity.BoardIndex), 0.03f);
                break;
            case < 13:
                table.Drag(from, At(chance.NextSingle() * 7 - 0.5f, chance.NextSingle() * 8 - 0.5f), 0.03f);
                break;
            case < 14:
                table.Drag(from, At(6, 9.3f), 0.03f);
                break;
            case < 19:
                table.Tap(from);
                // Up to 24 frames pass, so the button is hit at different stages of what the tap
                // has set off.
                table.RunFrames(chance.Next(25));
                // The first button gets half of the draws and one ninth of the rest, which makes
                // 10 of 18.
                table.Tap(Buttons[chance.Next(2) == 0 ? 0 : chance.Next(Buttons.Length)]);
                break;
            default:
                Device.AdvanceVirtualTime(20);
                break;
        }
    }
}
