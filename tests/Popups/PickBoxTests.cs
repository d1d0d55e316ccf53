using Newtonsoft.Json.Linq;
using Tests.EngineTests;

namespace Tests.PopupsTests;

public sealed class PickBoxTests : PopupBench
{
    // The game's own content has no pick box. This runs before the base starts the game.
    private readonly ContentCopy _content = UseContentWithPickBox();

    public override void Dispose()
    {
        base.Dispose();
        _content.Dispose();
    }

    [Fact]
    public void The_options_and_then_the_choice_outlast_the_process()
    {
        Game.PutItem("700_1", 3, 3);
        var offered = Open();
        Assert.Equal(3, offered.Select(option => option.SetID).Distinct().Count());

        KillAndStart();
        Assert.Equal(offered, Open());
        Game.Tap("PickButton");
        Game.Tap("InfoButton");
        Game.RunFor(1);
        Assert.Equal(["pick_box_selection", "pick_box_info"], OpenNames);
        Game.PressKey(Key.Escape);
        Game.RunFor(1);
        Assert.Equal(["pick_box_selection"], OpenNames);
        Game.Tap(Camera.WorldToScreen(PopupManager.FindActivePopup<PickBoxSelectionPopup>()!.Options[2].Node.WorldPosition));
        // She thinks again, of the first.
        Game.Tap(Camera.WorldToScreen(PopupManager.FindActivePopup<PickBoxSelectionPopup>()!.Options[0].Node.WorldPosition));
        Game.Tap("PickButton");
        Assert.Empty(OpenNames);
        Assert.Equal(offered[0], Game.FindItem(3, 3)!.Entity.ToItemInfo());

        KillAndStart();
        Assert.Equal(offered[0], Game.FindItem(3, 3)!.Entity.ToItemInfo());
    }

    private static ContentCopy UseContentWithPickBox()
    {
        var content = new ContentCopy();
        var boxes = JArray.Parse(Assets.ReadText("items/boxes.json"));
        boxes.Add(JObject.Parse("""{ "SetID": 700, "Levels": [{ "Kind": "PickBox" }] }"""));
        content.Write("items/boxes.json", boxes.ToString());

        static IEnumerable<object> Table(int set, double chance = 0.125) =>
            Enumerable.Range(1, 8).Select(level => new { SetIDLevel = $"{set}_{level}", Probability = chance });
        var bucket = new
        {
            MaxLevel = 99,
            SpawnedItems1 = Table(11),
            // What the first option is can't be the second, however likely it is.
            SpawnedItems2 = Table(11, 0.12).Concat(Table(12, 0.005)),
            SpawnedItems3 = Table(21),
        };
        var chests = JObject.Parse(Assets.ReadText("defaults/default_chest_config.json"));
        chests["PickBoxConfigs"] = JArray.FromObject(new[] { new { SetIDLevel = "700_1", LevelBuckets = new[] { bucket } } });
        content.Write("defaults/default_chest_config.json", chests.ToString());
        return content;
    }

    private ItemInfo[] Open()
    {
        for (int tap = 0; tap < 2; tap++)
            Game.Tap("3,3");
        Game.RunFor(1);
        Assert.Equal(["pick_box_selection"], OpenNames);
        return
        [
            .. Game.FindItem(3, 3)!.Entity.PickBoxSelectedEntity!.RewardEntities.Select(option => new ItemInfo(option.SetID, option.Level)),
        ];
    }

    private void KillAndStart()
    {
        // The store goes to disk at most every three seconds.
        Game.RunFor(4);
        Game.SimulateCrash();
        Game.Start().RunFor(1);
    }
}
