/*
 * Starts a small test feature in a headless game at level 13 and checks what passes between the
 * two: icons, reported spawner taps, failures, and items that must survive a restart. xUnit
 * creates a new instance for each test, so each one gets its own content copy, game and feature.
 * The tests steer the feature through members such as IconPositions and the list of counted
 * spawners, and read the result from SpawnerTaps or from the visible nodes. The private helpers at
 * the end change the feature or the board and then run the game long enough for it to react.
 */
using Tests.TasksTests;

namespace Tests.FeaturesTests;

/// <summary>Tests all interfaces between the game and its features with the small test feature Pebbles.</summary>
public sealed class FeatureIntegrationTests : IDisposable
{
    private readonly ContentFolderCopy _content = new();
    private readonly HeadlessGame _game;
    private readonly PebblesTestFeature _pebblesFeature = new();

    public FeatureIntegrationTests()
    {
        // The feature's content must be in the folder copy before the game is created, because the
        // game reads the content in its constructor.
        PebblesTestFeature.WriteContent(_content);
        _game = new HeadlessGame().StartAtBeginningOfLevel(13);
        _game.GameRoot.FeatureManager.StartHandler(_pebblesFeature);
    }

    public void Dispose()
    {
        // The game ends before the content folder that it was started with is released.
        _game.Dispose();
        _content.Dispose();
    }

    [Fact]
    public void IconsOfAFeatureOnTheBoardCanBeShownTappedAndHidden()
    {
        ShowFeatureIconsAtPositions(FeatureIconPosition.TaskStrip, FeatureIconPosition.AboveHomeButton);
        Assert.Equal("TaskStrip AboveHomeButton", GetVisibleIconNames());
        _game.Tap("PebblesTaskStrip/Button");
        Assert.Equal(1, _pebblesFeature.TaskStripIconClickCount);
        HideAllIcons();
        Assert.Equal("", GetVisibleIconNames());

        // Without arguments the params array is empty, so the helper clears the set of positions
        // and adds nothing.
        void HideAllIcons() => ShowFeatureIconsAtPositions();
    }

    [Fact]
    public void HomeIconsOfAFeatureStandBesideTheButtonsUntilTheFeatureEnds()
    {
        _game.Tap("HomeButton");
        _game.RunUntil(() => _game.ScreenName == "home" && _game.AcceptsInput);
        ShowFeatureIconsAtPositions(FeatureIconPosition.HomeLeft, FeatureIconPosition.HomeRight, FeatureIconPosition.HomeBottom);
        Assert.Equal("HomeLeft HomeRight HomeBottom", GetVisibleIconNames());
        Assert.True(GetScreenX("PebblesHomeLeft") < GetScreenX("PlayButton"));
        Assert.True(GetScreenX("PebblesHomeRight") > GetScreenX("TaskButton"));
        Assert.All(["PlayButton", "TaskButton", "AlbumButton", "PebblesHomeBottom/Button"], AssertIsNotCovered);

        // The three positions are still requested here, so the icons must vanish because the
        // handler is gone and not because the set was cleared.
        _pebblesFeature.RemoveFeatureHandler();
        _game.RunFor(0.5f);
        Assert.Equal("", GetVisibleIconNames());

        void AssertIsNotCovered(string button)
        {
            // The hit node may be a child of the button, such as its label, and still counts. If
            // nothing is hit, the result is null and the assertion fails.
            var nodeUnderPointer = Pointer.HitTest(_game.GetScreenPosition(button));
            Assert.True(nodeUnderPointer?.IsSelfOrDescendantOf(HeadlessEngine.FindVisibleNode(button)!), $"{button} is covered");
        }
    }

    [Fact]
    public void AFeatureCanHaveSeveralIconsInOneColumn()
    {
        _game.Tap("HomeButton");
        _game.RunUntil(() => _game.ScreenName == "home" && _game.AcceptsInput);
        // The feature is asked for 2, 1 and then 0 additional icons. The falling order also checks
        // that surplus icons disappear.
        foreach (int iconCount in (int[])[3, 2, 1])
        {
            _pebblesFeature.AdditionalHomeIconCount = iconCount - 1;
            ShowFeatureIconsAtPositions(FeatureIconPosition.HomeLeft);
            Assert.Equal(iconCount, Node.Root.GetComponentsInChildren<PebblesHomeIcon>(activeOnly: true).Count);
        }
    }

    [Fact]
    public void AFeatureWhoseIconFailsDoesNotAffectTheIconsOfOtherFeatures()
    {
        // Set before the icon is requested, so that the exception is already expected when it is
        // logged.
        _game.ExpectedErrorText = "lost its pebbles";
        _pebblesFeature.ActionOnIconRequest = () => throw new InvalidOperationException("lost its pebbles");
        // Both handlers are of the same class, so the second one gets an ID of its own.
        var otherFeature = new PebblesTestFeature { ID = FeatureIDs.PoolRace };
        _game.GameRoot.FeatureManager.StartHandler(otherFeature);
        otherFeature.IconPositions.Add(FeatureIconPosition.TaskStrip);
        ShowFeatureIconsAtPositions(FeatureIconPosition.TaskStrip);
        // The visible icon belongs to the other feature.
        Assert.Equal("TaskStrip", GetVisibleIconNames());
        // Exactly one logged error may name both the feature's class and the position, so a second
        // matching one also fails the test.
        Assert.Single(_game.LoggedExpectedErrors, error => error.Contains(nameof(PebblesTestFeature)) && error.Contains("TaskStrip"));
    }

    [Fact]
    public void AFeatureIsNotifiedOfTheEnergyCostOfEachTapOnItsSpawners()
    {
        const int EnergyBoxSetId = 60,
            WoodenChestSetId = 111,
            HelpingHandChestSetId = 500,
            EnergyMultiplier = 2;
        string energyBox = $"{EnergyBoxSetId}_1",
            helpingHandChest = $"{HelpingHandChestSetId}_1";
        // The set of the makeup bag is not added, because the feature lists it from the start, as
        // the next test asserts.
        _pebblesFeature.ItemSetIdsOfSpawnersWithCountedTaps.AddRange([EnergyBoxSetId, WoodenChestSetId, HelpingHandChestSetId]);
        // The energy multiplier applies to the bag, but not to the chest of the helping hand.
        Assert.Equal(
            DescribePaidTap(ItemCodes.MakeupBagLevel4, energy: 1 * EnergyMultiplier),
            TapSpawnerAndGetTapsSentToFeature(ItemCodes.MakeupBagLevel4)
        );
        Assert.Equal(DescribePaidTap(helpingHandChest, energy: 1), TapSpawnerAndGetTapsSentToFeature(helpingHandChest));
        Assert.Equal(DescribeFreeTap(energyBox), TapSpawnerAndGetTapsSentToFeature(energyBox));
        // A wooden chest gives items only after it was charged.
        Assert.Equal(DescribeFreeTap(ItemCodes.WoodenChest), TapSpawnerAndGetTapsSentToFeature($"{ItemCodes.WoodenChest} charged"));

        static string DescribePaidTap(string spawner, int energy) => $"{spawner} paid {energy}";

        // A free tap is reported with its usual energy.
        static string DescribeFreeTap(string spawner) => $"{spawner} free 1";
    }

    [Fact]
    public void AFeatureIsNotifiedOnlyOfTapsOnSpawnersThatItLists()
    {
        // This is the precondition for the next line: the sports bag is not in the default list,
        // so the empty result shows that its tap was left out.
        Assert.Equal([ItemCodes.MakeupBagSetId], _pebblesFeature.ItemSetIdsOfSpawnersWithCountedTaps);
        Assert.Equal("", TapSpawnerAndGetTapsSentToFeature(ItemCodes.SportsBagLevel4));
    }

    [Fact]
    public void AFeatureIsNotNotifiedWhenAMachineSpawnsAutomatically()
    {
        // With the machine on the list, an automatic spawn would show up in SpawnerTaps if the
        // game treated it as a tap.
        _pebblesFeature.ItemSetIdsOfSpawnersWithCountedTaps.Add(ItemSetIDs.CoffeeMachine);
        _game.PutItem(ItemCodes.CoffeeMachineLevel6, 3, 5);
        // The machine spawns an item without a tap.
        _game.RunUntil(() => _game.Board.Items.Any(item => item.Entity.SetID is ItemSetIDs.Coffee or ItemSetIDs.AutoSpawner));
        Assert.Empty(_pebblesFeature.SpawnerTaps);
    }

    [Fact]
    public void ItemsAndSpawnersOfAFeatureWorkAfterARestart()
    {
        // A code consists of the item set and the level, so one set holds the small pebble at
        // level 1, the large one at level 2 and the spawner at level 3.
        string pebble = $"{PebblesTestFeature.ItemSetId}_1",
            largePebble = $"{PebblesTestFeature.ItemSetId}_2",
            pebbleSpawner = $"{PebblesTestFeature.ItemSetId}_3";
        _game.PutItem(pebbleSpawner, 3, 5);
        _game.PutItem(pebble, 2, 5);
        // This item is won but not placed on the board, so it checks a second way in which the
        // save refers to the feature's items.
        _game.User.AddWonItem(PebblesTestFeature.ItemSetId, 2, "test");
        // The board can only load items of features that have already started.
        _game.FrameCompleted = StartFeatureBeforeBoardLoads;
        _game.Restart();
        _game.WaitForIdleTaskStrip();
        Assert.Equal(pebble, $"{_game.FindItem(2, 5)?.Entity}");
        Assert.Equal(pebbleSpawner, $"{_game.FindItem(3, 5)?.Entity}");
        Assert.Contains(_game.User.ActiveRewards, reward => reward.SetID == PebblesTestFeature.ItemSetId);

        // The game also reloads all spawner configs during play.
        ItemConfigRegistry.Instance.ReloadConfigs();
        // The first tap only selects the spawner.
        _game.Tap("3,5");
        _game.RunFor(0.3f);
        _game.Tap("3,5");
        _game.RunFor(1);
        Assert.Contains(_game.Board.Items, item => item.Entity.ToString() == largePebble);

        static void StartFeatureBeforeBoardLoads()
        {
            // Runs after each completed frame. It waits until the new game has loaded its player
            // save, and the check for an existing handler keeps later frames from starting the
            // feature again.
            if (GameRoot.Instance is { PlayerSave: not null } gameRoot && gameRoot.FeatureManager.GetHandler<PebblesTestFeature>() == null)
                gameRoot.FeatureManager.StartHandler(new PebblesTestFeature());
        }
    }

    /// <summary>The first tap only selects the spawner. Returns the taps that were reported to the feature.</summary>
    private string TapSpawnerAndGetTapsSentToFeature(string spawnerCode)
    {
        // Drops the taps of earlier calls, so that the returned text describes this spawner only.
        _pebblesFeature.SpawnerTaps.Clear();
        var item = _game.PutItem(spawnerCode, 3, 5);
        // The tap must also be reported if the spawner disappears with its last item.
        if (item.Data is ChestBoardItem or PerishableSpawnerBoardItem)
            item.Entity.CurrentCapacity = 1;
        _game.RunFor(0.3f);
        _game.Tap("3,5");
        _game.RunFor(0.3f);
        // The selecting tap must not be reported. Otherwise the text below would hold one tap too
        // many.
        Assert.Empty(_pebblesFeature.SpawnerTaps);
        _game.Tap("3,5");
        _game.RunFor(0.6f);
        Assert.All(_pebblesFeature.SpawnerTaps, tap => Assert.Equal(new Coordinate(3, 5), tap.SpawnerCoordinate));
        // One paid tap with a cost of 2 on the spawner X gives "X paid 2". Several taps are joined
        // by commas, and no tap gives an empty text.
        return string.Join(
            ", ",
            _pebblesFeature.SpawnerTaps.Select(tap => $"{tap.SpawnerInfo} {(tap.HasSpentEnergy ? "paid" : "free")} {tap.EnergyCost}")
        );
    }

    /// <summary>
    /// The names follow the order of the enum's values and not the order in which the icons were
    /// requested. An icon counts if a visible node is called Pebbles plus the position, such as
    /// PebblesHomeLeft.
    /// </summary>
    private static string GetVisibleIconNames() =>
        string.Join(
            ' ',
            Enum.GetValues<FeatureIconPosition>().Where(position => HeadlessEngine.FindVisibleNode($"Pebbles{position}") != null)
        );

    private float GetScreenX(string nodePath) => _game.GetScreenPosition(nodePath).X;

    private void ShowFeatureIconsAtPositions(params FeatureIconPosition[] positions)
    {
        // The given positions replace the earlier ones, so each call states the whole set.
        _pebblesFeature.IconPositions.Clear();
        _pebblesFeature.IconPositions.UnionWith(positions);
        _game.RunFor(0.8f);
        // Only the icon in the task strip has to be dragged into view. For the other positions the
        // wait above is enough.
        if (!positions.Contains(FeatureIconPosition.TaskStrip))
            return;
        // The row of customers covers the icon.
        _game.Drag("px:1000,660", "px:100,660");
        _game.RunFor(0.8f);
    }
}
