/*
 * Runs a small test feature, Pebbles, in the whole game to show that a handler can join in with
 * icons, spawner taps, items and rewards. The constructor writes the content, starts the game and
 * registers the handler. The tests then change what Pebbles offers and look at the screen, the
 * board or the taps it was told of. Show and Seen belong together: one sets the wanted icon
 * places, the other reads which are visible. HeardOf taps a spawner and writes out what the
 * feature heard.
 */
using Tests.EngineTests;
using Tests.TasksTests;

namespace Tests.FeaturesTests;

/// <summary>A feature joins in through the seams, and the player meets it.</summary>
public sealed class SeamTests : IDisposable
{
    private readonly ContentCopy _content = new();
    private readonly HeadlessGame _game;
    private readonly Pebbles _pebbles = new();

    /// <summary>
    /// The content is written before the game starts, and the handler is registered after it, since
    /// StartHandler is reached through the running game's Master.
    /// </summary>
    public SeamTests()
    {
        Pebbles.WriteContent(_content);
        _game = new HeadlessGame().StartAt(13);
        _game.Master.MasterFeatureHandler.StartHandler(_pebbles);
    }

    /// <summary>
    /// The game goes first, so that the content outlives the game started on it.
    /// </summary>
    public void Dispose()
    {
        _game.Dispose();
        _content.Dispose();
    }

    [Fact]
    public void IconsComeAndGoWhileThePlayerLooks()
    {
        Show(FeatureIconPosition.TaskStrip, FeatureIconPosition.AboveHomeButton);
        Assert.Equal("TaskStrip AboveHomeButton", Seen());
        _game.Tap("PebblesTaskStrip/Button");
        Assert.Equal(1, _pebbles.Clicks);
        // Without arguments the set of places is emptied, so both icons have to vanish.
        Show();
        Assert.Equal("", Seen());

        _game.Tap("HomeButton");
        _game.RunUntil(() => _game.ScreenName == "home" && _game.AcceptsInput);
        Show(FeatureIconPosition.HomeLeft, FeatureIconPosition.HomeRight, FeatureIconPosition.HomeBottom);
        Assert.Equal("HomeLeft HomeRight HomeBottom", Seen());
        Assert.True(X("PebblesHomeLeft") < X("PlayButton") && X("PebblesHomeRight") > X("TaskButton"));
        // An icon can be visible and still lie over a button, so a hit at the button's own
        // position has to land on it or inside it.
        foreach (var button in (string[])["PlayButton", "TaskButton", "AlbumButton", "PebblesHomeBottom/Button"])
            Assert.True(
                Pointer.HitTest(_game.GetScreenPosition(button))?.IsSelfOrDescendantOf(HeadlessEngine.FindVisibleNode(button)!),
                $"{button} is covered"
            );

        _pebbles.RemoveFeature();
        _game.RunFor(0.5f);
        Assert.Equal("", Seen());
    }

    [Fact]
    public void AFeatureMayHaveSeveralIconsSideBySide()
    {
        _game.Tap("HomeButton");
        _game.RunUntil(() => _game.ScreenName == "home" && _game.AcceptsInput);
        // Counts down so that icons also have to disappear: 3 in view, then 2, then 1.
        foreach (int further in (int[])[2, 1, 0])
        {
            _pebbles.FurtherIcons = further;
            Show(FeatureIconPosition.HomeLeft);
            Assert.Equal(1 + further, Node.Root.GetComponentsInChildren<PebblesHomeIcon>(activeOnly: true).Count);
        }
    }

    [Fact]
    public void AFeatureWhoseIconFailsCostsOnlyThat()
    {
        // The failing and the sound feature want the same place. Seen still finds an icon there,
        // which must come from the second one, and Assert.Single holds the failure to one report
        // instead of one for each attempt.
        _game.ExpectedErrorText = "lost its pebbles";
        _pebbles.OnIcon = () => throw new InvalidOperationException("lost its pebbles");
        var other = new Pebbles { ID = FeatureIDs.PoolRace };
        _game.Master.MasterFeatureHandler.StartHandler(other);
        other.IconPlaces.Add(FeatureIconPosition.TaskStrip);
        Show(FeatureIconPosition.TaskStrip);
        Assert.Equal("TaskStrip", Seen());
        Assert.Single(_game.ExpectedErrors, fault => fault.Contains(nameof(Pebbles)) && fault.Contains("TaskStrip"));
    }

    [Fact]
    public void EachTapOnASpawnerIsHeardWithItsFullCost()
    {
        _pebbles.EligibleSpawnerSetIds.AddRange([50, 60, 111, 500]);
        // The multiplier doubles what a bag costs. A box and a chest are free, and gone with their last item.
        Assert.Equal("10_4 paid 2", HeardOf("10_4"));
        Assert.Equal("60_1 free 1", HeardOf("60_1"));
        Assert.Equal("111_1 free 1", HeardOf("111_1 charged"));
        Assert.Equal("500_1 paid 1", HeardOf("500_1"));
        // Set 20 is not among the eligible ones, so its tap goes unheard and the text stays empty.
        Assert.Equal("", HeardOf("20_4"));

        // A machine works by itself, and that is no tap.
        _pebbles.Taps.Clear();
        // Set 50 was made eligible above, so the silence cannot come from the set. An item of set
        // 51 or 52 proves that the machine did work.
        _game.PutItem("50_6", 3, 5);
        _game.RunUntil(() => _game.Board.Items.Any(item => item.Entity.SetID is 51 or 52));
        Assert.Empty(_pebbles.Taps);
    }

    [Fact]
    public void ItsItemsAndSpawnersOutliveARestart()
    {
        _game.PutItem("9001_3", 3, 5);
        _game.PutItem("9001_1", 2, 5);
        _game.User.AddWonItem(9001, 2, "test");
        _game.FrameCompleted = () =>
        {
            // As the list of features does: before the board loads.
            if (MasterController.Instance is { BoardEntity: not null } master && master.MasterFeatureHandler.GetHandler<Pebbles>() == null)
                master.MasterFeatureHandler.StartHandler(new Pebbles());
        };

        // After the restart the callback above finds no Pebbles and registers a new one, without
        // which the items of set 9001 would have no feature behind them.
        _game.Restart();
        _game.Settle();
        Assert.Equal("9001_1 9001_3", $"{_game.FindItem(2, 5)?.Entity} {_game.FindItem(3, 5)?.Entity}");
        Assert.Contains(_game.User.ActiveRewards, reward => reward.SetID == 9001);
        // Reading the configs again must not lose set 9001: the two taps that follow still have to
        // bring a 9001_2 out of the spawner.
        ItemConfigRegistry.Instance.ReloadConfigs();
        _game.Tap("3,5");
        _game.RunFor(0.3f);
        _game.Tap("3,5");
        _game.RunFor(1);
        Assert.Contains(_game.Board.Items, item => item.Entity.ToString() is "9001_2");
    }

    /// <summary>
    /// The first tap selects and must stay silent, and the second is the one that counts. The
    /// result reads like "10_4 paid 2": the spawner, whether energy was spent, and the cost. It is
    /// empty if nothing was heard.
    /// </summary>
    private string HeardOf(string spawner)
    {
        _pebbles.Taps.Clear();
        var item = _game.PutItem(spawner, 3, 5);
        // With one item left, the tap also uses the spawner up, so the report has to survive its
        // disappearance.
        if (item.Data is BoardItemChestSpawner or BoardItemPerishableSpawner)
            item.Entity.CurrentCapacity = 1;
        _game.RunFor(0.3f);
        _game.Tap("3,5");
        _game.RunFor(0.3f);
        Assert.Empty(_pebbles.Taps);
        _game.Tap("3,5");
        _game.RunFor(0.6f);
        Assert.All(_pebbles.Taps, tap => Assert.Equal(new Coordinate(3, 5), tap.SpawnerCoordinate));
        return string.Join(
            ", ",
            _pebbles.Taps.Select(tap => $"{tap.SpawnerInfo} {(tap.HasSpentEnergy ? "paid" : "free")} {tap.EnergyCost}")
        );
    }

    /// <summary>
    /// Places come out in the order of the enum's values, not in the order given to Show.
    /// </summary>
    private static string Seen() =>
        string.Join(' ', Enum.GetValues<FeatureIconPosition>().Where(place => HeadlessEngine.FindVisibleNode($"Pebbles{place}") != null));

    private float X(string path) => _game.GetScreenPosition(path).X;

    /// <summary>
    /// Replaces the earlier places instead of adding to them, then gives the icons time to come or
    /// go. For the task strip it also drags 900 pixels to the left, or the icon would remain out of
    /// view.
    /// </summary>
    private void Show(params FeatureIconPosition[] places)
    {
        _pebbles.IconPlaces.Clear();
        _pebbles.IconPlaces.UnionWith(places);
        _game.RunFor(0.8f);
        if (!places.Contains(FeatureIconPosition.TaskStrip))
            return;
        // The customers stand before it.
        _game.Drag("px:1000,660", "px:100,660");
        _game.RunFor(0.8f);
    }
}
