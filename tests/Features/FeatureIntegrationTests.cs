using Tests.EngineTests;
using Tests.TasksTests;

namespace Tests.FeaturesTests;

/// <summary>Features take part in the game through interfaces. These tests use all of them with the small feature Pebbles.</summary>
public sealed class FeatureIntegrationTests : IDisposable
{
    private readonly ContentCopy _content = new();
    private readonly HeadlessGame _game;
    private readonly Pebbles _pebbles = new();

    public FeatureIntegrationTests()
    {
        Pebbles.WriteContent(_content);
        _game = new HeadlessGame().StartAtBeginningOfLevel(13);
        _game.Master.FeatureManager.StartHandler(_pebbles);
    }

    public void Dispose()
    {
        _game.Dispose();
        _content.Dispose();
    }

    [Fact]
    public void TheIconsOfAFeatureAppearAndDisappearOnTheBoard()
    {
        ShowIconsAt(FeatureIconPosition.TaskStrip, FeatureIconPosition.AboveHomeButton);
        Assert.Equal("TaskStrip AboveHomeButton", FindVisibleIconNames());
        _game.Tap("PebblesTaskStrip/Button");
        Assert.Equal(1, _pebbles.TaskStripIconClickCount);
        ShowIconsAt();
        Assert.Equal("", FindVisibleIconNames());
    }

    [Fact]
    public void HomeIconsOfAFeatureCoverNoButtonAndDisappearWithTheFeature()
    {
        _game.Tap("HomeButton");
        _game.RunUntil(() => _game.ScreenName == "home" && _game.AcceptsInput);
        ShowIconsAt(FeatureIconPosition.HomeLeft, FeatureIconPosition.HomeRight, FeatureIconPosition.HomeBottom);
        Assert.Equal("HomeLeft HomeRight HomeBottom", FindVisibleIconNames());
        Assert.True(GetScreenX("PebblesHomeLeft") < GetScreenX("PlayButton"));
        Assert.True(GetScreenX("PebblesHomeRight") > GetScreenX("TaskButton"));
        Assert.All(["PlayButton", "TaskButton", "AlbumButton", "PebblesHomeBottom/Button"], AssertIsNotCovered);

        _pebbles.RemoveFeatureHandler();
        _game.RunFor(0.5f);
        Assert.Equal("", FindVisibleIconNames());

        void AssertIsNotCovered(string button)
        {
            var nodeUnderPointer = Pointer.HitTest(_game.GetScreenPosition(button));
            Assert.True(nodeUnderPointer?.IsSelfOrDescendantOf(HeadlessEngine.FindVisibleNode(button)!), $"{button} is covered");
        }
    }

    [Fact]
    public void AFeatureCanHaveSeveralIconsInOneColumn()
    {
        _game.Tap("HomeButton");
        _game.RunUntil(() => _game.ScreenName == "home" && _game.AcceptsInput);
        foreach (int additional in (int[])[2, 1, 0])
        {
            _pebbles.AdditionalIconCount = additional;
            ShowIconsAt(FeatureIconPosition.HomeLeft);
            Assert.Equal(1 + additional, Node.Root.GetComponentsInChildren<PebblesHomeIcon>(activeOnly: true).Count);
        }
    }

    [Fact]
    public void AFeatureWhoseIconFailsDoesNotAffectTheIconsOfOtherFeatures()
    {
        _game.ExpectedErrorText = "lost its pebbles";
        _pebbles.IconRequested = () => throw new InvalidOperationException("lost its pebbles");
        var other = new Pebbles { ID = FeatureIDs.PoolRace };
        _game.Master.FeatureManager.StartHandler(other);
        other.IconPositions.Add(FeatureIconPosition.TaskStrip);
        ShowIconsAt(FeatureIconPosition.TaskStrip);
        Assert.Equal("TaskStrip", FindVisibleIconNames());
        Assert.Single(_game.ExpectedErrors, error => error.Contains(nameof(Pebbles)) && error.Contains("TaskStrip"));
    }

    [Fact]
    public void AFeatureIsNotifiedOfTheEnergyCostOfEachTapOnItsSpawners()
    {
        const int EnergyBoxSetId = 60,
            WoodenChestSetId = 111,
            HelpingHandChestSetId = 500;
        string energyBox = $"{EnergyBoxSetId}_1",
            helpingHandChest = $"{HelpingHandChestSetId}_1";
        _pebbles.CountedSpawnerSetIds.AddRange([EnergyBoxSetId, WoodenChestSetId, HelpingHandChestSetId]);
        // The energy multiplier doubles the cost of a bag. A box and a chest are free, and disappear with their last item.
        Assert.Equal(DescribePaidTap(ItemCodes.MakeupBag4, energy: 2), TapSpawner(ItemCodes.MakeupBag4));
        Assert.Equal(DescribeFreeTap(energyBox), TapSpawner(energyBox));
        Assert.Equal(DescribeFreeTap(ItemCodes.WoodenChest), TapSpawner($"{ItemCodes.WoodenChest} charged"));
        Assert.Equal(DescribePaidTap(helpingHandChest, energy: 1), TapSpawner(helpingHandChest));

        static string DescribePaidTap(string spawner, int energy) => $"{spawner} paid {energy}";

        static string DescribeFreeTap(string spawner) => $"{spawner} free 1";
    }

    [Fact]
    public void AFeatureIsNotNotifiedOfTapsOnOtherSpawners()
    {
        Assert.Equal([ItemCodes.MakeupBagSetId], _pebbles.CountedSpawnerSetIds);
        Assert.Equal("", TapSpawner(ItemCodes.SportsBag4));
    }

    [Fact]
    public void AFeatureIsNotNotifiedWhenAMachineSpawnsAutomatically()
    {
        _pebbles.CountedSpawnerSetIds.Add(ItemSetIDs.CoffeeMachine);
        _game.PutItem(ItemCodes.CoffeeMachine6, 3, 5);
        _game.RunUntil(() => _game.Board.Items.Any(item => item.Entity.SetID is ItemSetIDs.Coffee or ItemSetIDs.TimedSpawner));
        Assert.Empty(_pebbles.SpawnerTaps);
    }

    [Fact]
    public void ItemsAndSpawnersOfAFeatureWorkAfterARestart()
    {
        string pebble = $"{Pebbles.ItemSetId}_1",
            largePebble = $"{Pebbles.ItemSetId}_2",
            pebbleSpawner = $"{Pebbles.ItemSetId}_3";
        _game.PutItem(pebbleSpawner, 3, 5);
        _game.PutItem(pebble, 2, 5);
        _game.User.AddWonItem(Pebbles.ItemSetId, 2, "test");
        _game.FrameCompleted = StartFeatureBeforeBoardLoads;
        _game.Restart();
        _game.WaitForIdleTaskStrip();
        Assert.Equal(pebble, $"{_game.FindItem(2, 5)?.Entity}");
        Assert.Equal(pebbleSpawner, $"{_game.FindItem(3, 5)?.Entity}");
        Assert.Contains(_game.User.ActiveRewards, reward => reward.SetID == Pebbles.ItemSetId);

        // Reloading the balance values must not remove the feature's items.
        ItemConfigRegistry.Instance.ReloadConfigs();
        // The first tap selects the spawner, and the second one gives an item.
        _game.Tap("3,5");
        _game.RunFor(0.3f);
        _game.Tap("3,5");
        _game.RunFor(1);
        Assert.Contains(_game.Board.Items, item => item.Entity.ToString() == largePebble);

        static void StartFeatureBeforeBoardLoads()
        {
            if (MasterController.Instance is { BoardEntity: not null } master && master.FeatureManager.GetHandler<Pebbles>() == null)
                master.FeatureManager.StartHandler(new Pebbles());
        }
    }

    /// <summary>Puts a spawner on the board and taps it twice: the first tap selects it. Returns the taps of which the feature was notified.</summary>
    private string TapSpawner(string spawner)
    {
        _pebbles.SpawnerTaps.Clear();
        var item = _game.PutItem(spawner, 3, 5);
        if (item.Data is ChestBoardItem or PerishableSpawnerBoardItem)
            item.Entity.CurrentCapacity = 1;
        _game.RunFor(0.3f);
        _game.Tap("3,5");
        _game.RunFor(0.3f);
        Assert.Empty(_pebbles.SpawnerTaps);
        _game.Tap("3,5");
        _game.RunFor(0.6f);
        Assert.All(_pebbles.SpawnerTaps, tap => Assert.Equal(new Coordinate(3, 5), tap.SpawnerCoordinate));
        return string.Join(
            ", ",
            _pebbles.SpawnerTaps.Select(tap => $"{tap.SpawnerInfo} {(tap.HasSpentEnergy ? "paid" : "free")} {tap.EnergyCost}")
        );
    }

    private static string FindVisibleIconNames() =>
        string.Join(
            ' ',
            Enum.GetValues<FeatureIconPosition>().Where(position => HeadlessEngine.FindVisibleNode($"Pebbles{position}") != null)
        );

    private float GetScreenX(string path) => _game.GetScreenPosition(path).X;

    private void ShowIconsAt(params FeatureIconPosition[] positions)
    {
        _pebbles.IconPositions.Clear();
        _pebbles.IconPositions.UnionWith(positions);
        _game.RunFor(0.8f);
        if (!positions.Contains(FeatureIconPosition.TaskStrip))
            return;
        // The row of customers covers the icon until it is dragged aside.
        _game.Drag("px:1000,660", "px:100,660");
        _game.RunFor(0.8f);
    }
}
