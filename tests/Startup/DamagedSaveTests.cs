using Newtonsoft.Json.Linq;

namespace Tests.StartupTests;

/// <summary>The files are spoilt while the game is closed, as a failing disk would do it.</summary>
public sealed class DamagedSaveTests : IDisposable
{
    private const int Earlier = 111,
        Latest = 222;

    private readonly PlayedGame _game = new PlayedGame().Start();

    public void Dispose() => _game.Dispose();

    [Theory]
    [InlineData("file")]
    [InlineData("text")]
    [InlineData("no player")]
    public void ASpoiltSaveCostsOneFlushAndIsKeptAside(string damage)
    {
        foreach (var coins in new[] { Earlier, Latest })
        {
            _game.User.Coin = coins;
            _game.Master.FinishSaving();
        }
        var path = DataFiles.PathOf(Store.FileName);
        var store = JObject.Parse(File.ReadAllText(path));
        store["enc_BoardController"] = damage == "text" ? "spoilt" : JsonUtils.GzipCompress("{}");
        var spoilt = damage == "file" ? store.ToString()[..200] : store.ToString();
        File.WriteAllText(path, spoilt);

        // A crash before the first save of the new run must not lose the last good copy either.
        _game.Kill();
        Store.SetString("early", "flush");
        Store.Flush();
        _game.Start();
        Assert.Equal(Earlier, _game.User.Coin);
        _game.Crash();

        Assert.Equal(Earlier, _game.User.Coin);
        var evidence = damage == "file" ? spoilt : (string)store["enc_BoardController"]!;
        Assert.Contains(Directory.GetFiles(DataFiles.PathOf(Store.DamagedFolder)), file => File.ReadAllText(file).Contains(evidence));
    }

    [Fact]
    public void ClosingKeepsAChangeThatAskedForNoSave()
    {
        _game.Step(1);
        _game.User.ChangeCoin(Latest, saveBoard: false);
        var coins = _game.User.Coin;
        _game.Reopen();
        Assert.Equal(coins, _game.User.Coin);
    }

    [Fact]
    public void AnItemOnItsWayIntoTheBagIsNeverSavedTwice()
    {
        _game.Step(1);
        var saves = new Heard<BoardEvent.ReturnSave>();
        var record = _game.Master.BoardEntity;
        var place = record.Positions.First(position => position.ActiveItem() != null);

        record.Inventory.AddToInventory(place.Item!);
        place.Clear();
        _game.Frames(4);

        var text = saves.First(save => save.Tmp.ContainsKey("BoardController")).Tmp["BoardController"];
        var saved = JsonUtils.Deserialize<BoardEntity>(text.Json)!;
        Assert.Single(saved.Inventory.InventoryItems);
        Assert.Null(saved.Positions[record.Positions.IndexOf(place)].Item);
    }

    [Fact]
    public void OnlyOneGameAtATimeHoldsADataFolder()
    {
        using (var first = UserFolders.TryClaim(DataFiles.Folder))
        {
            Assert.NotNull(first);
            Assert.Null(UserFolders.TryClaim(DataFiles.Folder));
        }
        using var next = UserFolders.TryClaim(DataFiles.Folder);
        Assert.NotNull(next);
    }
}
