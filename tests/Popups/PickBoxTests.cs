/*
 * Tests a box that lets the player pick one of three items, from the offer to the chosen item on
 * the board, and across a crash. UseContentWithPickBox writes changed content before the game
 * starts, as the tests need a box that the game can load. Each test puts the box at 3,3 and opens
 * it with OpenPickBoxAndGetOfferedItems. Where saving matters, SimulateCrashAndRestart follows and
 * the board is read again.
 */
using Newtonsoft.Json.Linq;

namespace Tests.PopupsTests;

public sealed class PickBoxTests : PopupTestBase
{
    /// <summary>
    /// Set 700 at level 1, which matches the SetID and the single level added to boxes.json.
    /// </summary>
    private const string PickBoxCode = "700_1";

    // The built-in content has no pick box. This field is initialized before the base class starts the game.
    private readonly ContentFolderCopy _content = UseContentWithPickBox();

    public override void Dispose()
    {
        // The game ends first, so that its content copy is still there while it shuts down.
        base.Dispose();
        _content.Dispose();
    }

    [Fact]
    public void APickBoxOffersTheSameThreeItemsAfterACrash()
    {
        Game.PutItem(PickBoxCode, 3, 3);
        var offeredItems = OpenPickBoxAndGetOfferedItems();
        // Three different sets are required, not just three different items.
        Assert.Equal(3, offeredItems.Select(item => item.SetID).Distinct().Count());
        SimulateCrashAndRestart();
        Assert.Equal(offeredItems, OpenPickBoxAndGetOfferedItems());
    }

    [Fact]
    public void TheSelectionOfAPickBoxStaysOpenBehindItsInfoPopup()
    {
        Game.PutItem(PickBoxCode, 3, 3);
        OpenPickBoxAndGetOfferedItems();
        Game.Tap("InfoButton");
        Game.RunFor(1);
        // The names run from the lowest popup to the top one, so Escape closes the info popup and
        // leaves the selection.
        Assert.Equal(["pick_box_selection", "pick_box_info"], OpenPopupNames);
        Game.PressKey(Key.Escape);
        Game.RunFor(1);
        Assert.Equal(["pick_box_selection"], OpenPopupNames);
    }

    [Fact]
    public void APickBoxStaysOpenIfThePlayerConfirmsWithoutASelectedItem()
    {
        Game.PutItem(PickBoxCode, 3, 3);
        OpenPickBoxAndGetOfferedItems();
        Game.Tap("PickButton");
        Assert.Equal(["pick_box_selection"], OpenPopupNames);
    }

    [Fact]
    public void TheConfirmedItemReplacesThePickBoxEvenAfterACrash()
    {
        Game.PutItem(PickBoxCode, 3, 3);
        var offeredItems = OpenPickBoxAndGetOfferedItems();
        // Selects the third option and then the first. The later choice must replace the earlier
        // one, so the first item is expected on the board.
        SelectItem(2);
        SelectItem(0);
        Game.Tap("PickButton");
        Assert.Empty(OpenPopupNames);
        // Checked before the crash as well, which separates a failed replacement from a failed
        // save.
        Assert.Equal(offeredItems[0], Game.FindItem(3, 3)!.Entity.ToItemInfo());
        SimulateCrashAndRestart();
        Assert.Equal(offeredItems[0], Game.FindItem(3, 3)!.Entity.ToItemInfo());

        void SelectItem(int index) =>
            Game.Tap(Camera.WorldToScreen(PopupManager.FindActivePopup<PickBoxSelectionPopup>()!.Options[index].Node.WorldPosition));
    }

    private static ContentFolderCopy UseContentWithPickBox()
    {
        var content = new ContentFolderCopy();
        var boxes = JArray.Parse(Assets.ReadText("items/boxes.json"));
        boxes.Add(JObject.Parse("""{ "SetID": 700, "Levels": [{ "Kind": "PickBox" }] }"""));
        content.WriteFile("items/boxes.json", boxes.ToString());

        // Lists levels 1 to 8 of a set with equal probability. By default 8 × 0.125 gives 1.
        static IEnumerable<object> Table(int set, double chance = 0.125) =>
            Enumerable.Range(1, 8).Select(level => new { SetIDLevel = $"{set}_{level}", Probability = chance });
        // In the second table make-up has 8 × 0.12 = 0.96 and the other set 8 × 0.005 = 0.04. A
        // draw that ignored the first item would nearly always repeat its set, and the test for
        // three different sets would fail.
        var bucket = new
        {
            MaxLevel = 99,
            SpawnedItems1 = Table(ItemSetIDs.MakeUp),
            // The second item must belong to another set than the first, however low its probability is.
            SpawnedItems2 = Table(ItemSetIDs.MakeUp, 0.12).Concat(Table(ItemSetIDs.HairAndHats, 0.005)),
            SpawnedItems3 = Table(ItemSetIDs.Sportswear),
        };
        var chests = JObject.Parse(Assets.ReadText("defaults/default_chest_config.json"));
        // Replaces the whole list of pick box settings, so this box is the only one configured.
        chests["PickBoxConfigs"] = JArray.FromObject(new[] { new { SetIDLevel = PickBoxCode, LevelBuckets = new[] { bucket } } });
        content.WriteFile("defaults/default_chest_config.json", chests.ToString());
        return content;
    }

    private ItemInfo[] OpenPickBoxAndGetOfferedItems()
    {
        for (int tap = 0; tap < 2; tap++)
            Game.Tap("3,3");
        Game.RunFor(1);
        Assert.Equal(["pick_box_selection"], OpenPopupNames);
        // Read from the entity of the box and not from the popup, in the order of the options. The
        // tests rely on this order when they compare offers or use an index.
        return
        [
            .. Game.FindItem(3, 3)!.Entity.PickBoxSelectedEntity!.RewardEntities.Select(option => new ItemInfo(option.SetID, option.Level)),
        ];
    }

    private void SimulateCrashAndRestart()
    {
        // The save file is written every three seconds at most.
        Game.RunFor(4);
        Game.SimulateCrash();
        // The same Game object starts again, but its board is loaded anew, so items must be looked
        // up again afterwards.
        Game.Start().RunFor(1);
    }
}
