/*
 * Starts each kind of board action, abandons it, and checks that the screen looks as it did
 * before. Each row of the table gives step strings for starting and cancelling, which PlaySteps
 * turns into pointer and key input. GetVisibleParts takes a snapshot before, during and after the
 * action, and DescribeDifferences compares them. The actions run one after another on a single
 * board, so the cells named in the table must match the items placed at the start of the test.
 */
using static Tests.ItemCodes;

namespace Tests.BoardTests;

public class CanceledActionTests
{
    /// <summary>VisiblePart is only on the screen during the action.</summary>
    private static readonly (string Action, string[] Start, string VisiblePart, string[] Cancel)[] CancellableActions =
    [
        ("selected scissors", ["tap Scissors"], "BoosterTargetPopup", ["tap Scissors"]),
        ("selected wand", ["tap Wand"], "BoosterTargetPopup", ["tap px:100,2320"]),
        ("selected charger", ["tap Charger"], "BoosterTargetPopup", ["tap Charger"]),
        ("selected dart", ["tap Dart"], "BoosterTargetPopup", ["escape"]),
        ("item over the inventory", ["press 1,5", "move InventoryButton"], "bag-open", ["move 1,5", "release"]),
        ("item over an equal one", ["press 1,5", "move 2,5"], "MergeRing", ["move 1,5", "release"]),
        ("token over a charged machine", ["press 2,6", "move 1,6"], "MergeRing", ["move 2,6", "release"]),
        ("item over another one", ["press 1,5", "move 3,6"], "LiftedItemShadow", ["move 1,5", "release"]),
        ("open inventory", ["tap InventoryButton"], "bag-open", ["tap InventoryPopup/CloseButton"]),
        ("open spawner inventory", ["tap InventoryButton", "tap SpawnerTabButton"], "InventoryPopup", ["escape"]),
        ("selected bubble", ["tap 4,5"], "PopWithGemsButton", []),
        ("selected charging chest", ["tap 3,5"], "ChestInfoPanel", []),
        ("selected closed chest", ["tap 0,6"], "ChestInfoPanel", []),
        ("speech bubble of a machine", ["tap 5,5"], nameof(ItemSpeechBubbleView), []),
    ];

    /// <summary>
    /// Evaluated on each access, so no list from before table.Restart() is kept.
    /// </summary>
    private static List<BoosterButton> BoosterButtons => BoardSceneController.Instance!.BoardScreenView.BoosterTray.BoosterButtons;

    [Fact]
    public void CancelingAnActionRestoresTheScreen()
    {
        using var table = BoardTestGame.StartWithEmptyBoard(8);
        table.SetPlayerLevelAndBoosters(8, 2);
        table.Restart();
        // Index() pairs each code with its position, so the items fill columns 0 to 6 of row 5.
        // The steps rely on this: 1,5 and 2,5 are the equal pair, 3,5 the charging chest, 4,5 the
        // bubble and 5,5 the sewing machine.
        foreach (
            var (x, item) in new[]
            {
                MakeupBagLevel4,
                MakeupLevel1,
                MakeupLevel1,
                $"{WelcomeChest} charging",
                $"{MakeupLevel4} bubbled",
                SewingMachineLevel1,
                $"{WoodenChest} charged",
            }.Index()
        )
            table.PutItem(item, x, 5);
        table.PutItem(WoodenChest, 0, 6);
        table.PutItem(VendingMachineLevel2, 1, 6).Entity.CurrentCapacity = 1;
        table.PutItem(TokenLevel1, 2, 6);
        table.PutItem(HairLevel3, 3, 6);
        foreach (var (action, start, visiblePart, cancel) in CancellableActions)
        {
            // The same tap comes before both snapshots, so a different selected item cannot count
            // as a difference. For rows without cancel steps, the second tap is itself what ends
            // the action.
            PlaySteps("tap 1,5");
            var before = GetVisibleParts();
            PlaySteps(start);
            var changes = VisibleElement.DescribeDifferences(before, GetVisibleParts());
            // If the start steps did nothing, the comparison after cancelling would pass without
            // testing anything.
            Assert.True(changes.Contains(visiblePart), $"“{action}” does not show {visiblePart}, but\n{changes}");
            // A selected booster dims all items that are not its targets.
            if (BoosterButtons.Find(booster => booster.IsChoosingTarget) is { } selectedBooster)
                Assert.Equal(selectedBooster.FindTargetPositions(out _)!.Select(target => target.Item), GetBrightItems());
            PlaySteps(cancel);
            PlaySteps("tap 1,5");
            var remains = VisibleElement.DescribeDifferences(before, GetVisibleParts());
            Assert.True(remains == "", $"After “{action}” the screen is not as before:\n{remains}");
        }
        table.AssertSaveMatchesBoard();

        IEnumerable<ItemEntity> GetBrightItems() =>
            table.Board.Items.Where(item => item.ItemIcon.Picture.Alpha == 1).Select(item => item.Entity);

        // Particles and rays always look different.
        static List<VisibleElement> GetVisibleParts() =>
            VisibleElement.FindVisibleElements(isExcluded: node => node.Name is "RaysBehindRewardBox" || node.Name.EndsWith("Particle"));

        void PlaySteps(params string[] steps)
        {
            foreach (var step in steps)
            {
                // "press 1,5" gives the verb "press" and the place "1,5". A step of one word, such
                // as "release", yields that word as its place, which its branch ignores. A verb
                // without its own branch, like "escape", presses Escape.
                var place = step.Split(' ')[^1];
                Action play = step.Split(' ')[0] switch
                {
                    "tap" => () => table.Tap(place),
                    "press" => () => table.PressPointer(table.GetScreenPosition(place)),
                    "move" => () => table.MovePointerTo(table.GetScreenPosition(place)),
                    "release" => table.ReleasePointer,
                    _ => () => table.PressKey(Key.Escape),
                };
                play();
                // Gives the game time to react and animate before the next step or snapshot.
                table.RunFor(0.7f);
            }
        }
    }
}
