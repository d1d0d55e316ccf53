/*
 * Starts each listed interaction on a board, checks that the expected thing appears, ends it again
 * and checks that the screen looks as before. Play turns the step texts into pointer and key
 * actions, and Look takes the snapshots that are compared. All cases run one after the other on
 * the same table, so each relies on the one before having left nothing behind.
 */
namespace Tests.BoardTests;

/// <summary>What the player begins and lets be shows while it lasts, and leaves the board as it was.</summary>
public class ThereAndBackTests
{
    /// <summary>How it begins, what is then new on the screen, and how it ends.</summary>
    private static readonly (string Case, string[] There, string Shows, string[] Back)[] Cases =
    [
        ("scissors in hand", ["tap Scissors"], "BoosterTargetPopup", ["tap Scissors"]),
        ("wand in hand", ["tap Wand"], "BoosterTargetPopup", ["tap px:100,2320"]),
        ("charger in hand", ["tap Charger"], "BoosterTargetPopup", ["tap Charger"]),
        ("dart in hand", ["tap Dart"], "BoosterTargetPopup", ["escape"]),
        ("over the bag", ["press 1,5", "move InventoryButton"], "bag-open", ["move 1,5", "release"]),
        ("over its twin", ["press 1,5", "move 2,5"], "MergeRing", ["move 1,5", "release"]),
        ("a token over a machine that runs", ["press 2,6", "move 1,6"], "MergeRing", ["move 2,6", "release"]),
        ("over another", ["press 1,5", "move 3,6"], "LiftShadow", ["move 1,5", "release"]),
        ("in the bag", ["tap InventoryButton"], "bag-open", ["tap InventoryPopup/CloseButton"]),
        ("on the shelf", ["tap InventoryButton", "tap SpawnerInventoryButton"], "InventoryPopup", ["escape"]),
        ("a bubble", ["tap 4,5"], "PopWithGemsButton", []),
        ("a charging chest", ["tap 3,5"], "ChestItemInfo", []),
        ("a waiting chest", ["tap 0,6"], "ChestItemInfo", []),
        ("a machine's wish", ["tap 5,5"], "Dialogue", []),
    ];

    private static List<BoosterButton> Tray => SceneController.Instance!.BoardScreenView.BoosterTray.BoosterButtons;

    [Fact]
    public void NothingThatIsLeftBeLeavesATrace()
    {
        using var table = Table.Empty(8);
        table.SetLevelAndBoosters(8, 2);
        table.Return();
        // The index becomes the column, so these items fill cells 0,5 to 6,5, and the cases depend
        // on it: the two equal items at 1,5 and 2,5 are the twins.
        foreach (var (x, item) in new[] { "10_4", "11_1", "11_1", "112_1 charging", "11_4 bubbled", "85_1", "111_1 charged" }.Index())
            table.PutItem(item, x, 5);
        table.PutItem("111_1", 0, 6);
        table.PutItem("95_2", 1, 6).Entity.CurrentCapacity = 1;
        table.PutItem("91_1", 2, 6);
        table.PutItem("12_3", 3, 6);
        foreach (var (name, there, shows, back) in Cases)
        {
            // The same item is selected before both snapshots, so that the selection itself never
            // counts as a difference.
            Play("tap 1,5");
            var before = Look();
            Play(there);
            var during = Seen.Difference(before, Look());
            Assert.True(during.Contains(shows), $"{name} shows\n{during}");
            // While a booster waits for its target, the items at full opacity must be exactly its
            // possible targets, in the same order.
            if (Tray.Find(tool => tool.IsChoosingTarget) is { } hand)
                Assert.Equal(hand.FindTargetPositions(out _)!.Select(target => target.Item), Bright(table));
            // Some cases have no steps back; there, the tap on 1,5 alone must end what was begun.
            Play(back);
            Play("tap 1,5");
            var after = Seen.Difference(before, Look());
            Assert.True(after == "", $"{name} leaves\n{after}");
        }
        table.AssertRecordMatchesBoard();

        static IEnumerable<ItemEntity> Bright(Table table) =>
            table.Board.Items.Where(item => item.ItemIcon.Picture.Alpha == 1).Select(item => item.Entity);

        // Sparks and rays are never twice the same.
        static List<Seen> Look() => Seen.All(except: node => node.Name is "Rays" || node.Name.EndsWith("Particle"));

        void Play(params string[] steps)
        {
            foreach (var step in steps)
            {
                // For a step of one word, such as "release", this is the word itself and is not
                // used.
                var place = step.Split(' ')[^1];
                Action play = step.Split(' ')[0] switch
                {
                    "tap" => () => table.Tap(place),
                    "press" => () => table.Press(table.GetScreenPosition(place)),
                    "move" => () => table.MoveTo(table.GetScreenPosition(place)),
                    "release" => table.Release,
                    _ => () => table.PressKey(Key.Escape),
                };
                play();
                // Lets movements come to rest before the next step or snapshot.
                table.RunFor(0.7f);
            }
        }
    }
}
