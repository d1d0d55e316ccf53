namespace Tests.ScreensTests;

/// <summary>
/// After a while of play each screen looks as a new start would show it: nothing is missing or left over, out of place, pale or half grown.
/// </summary>
public sealed class AfterwardsTests : IDisposable
{
    private readonly HeadlessGame _game = new();

    public void Dispose() => _game.Dispose();

    [Fact]
    public void WhatAWhileOfPlayLeavesIsWhatANewStartShows()
    {
        _game.ReturnAt(7);
        PlayTasks(2);
        _game.Restart();
        _game.SetLevelAndBoosters(7, 3);
        PlayTasks(3);

        foreach (var item in (string[])["11_7", "12_7"])
        {
            var free = _game.Board.GetFreeCells()[0].BoardIndex;
            _game.PutItem(item, free.x, free.y);
        }
        TapAll("11_7", "SellButtonController", "UndoButton", "12_7", "SellButtonController", "px:800,400");
        TapAll("InventoryButton", "InventoryPopup/CloseButton", "ShopButton", "ShopPopup/CloseButton");
        CompareWithANewStart();
        TapAll("HomeButton");
        _game.ListenFor(() => false);
        TapAll("SettingsButtonController", "SettingsPopup/CloseButton", "AlbumButton", "ItemCollectionPopup/CloseButton");
        CompareWithANewStart();
    }

    private void PlayTasks(int count)
    {
        var served = new Heard<TaskEvents.TaskServed>();
        new SimulatedPlayer(_game).PlayUntil(() => served.Count >= count);
        _game.ListenFor(() => false);
    }

    private void TapAll(params string[] places)
    {
        foreach (var place in places)
        {
            _game.Tap(place);
            _game.RunFor(1.5f);
            _game.RunUntil(() => _game.AcceptsInput);
        }
    }

    private void CompareWithANewStart()
    {
        // The energy's clock would tick on.
        _game.User.ChangeEnergy(100);
        _game.RunFor(4);
        var (played, screen) = (Looks(), _game.ScreenName);
        _game.Restart();
        _game.ListenFor(() => false);
        if (_game.ScreenName != screen)
            TapAll(screen == "home" ? "HomeButton" : "PlayButton");
        _game.RunFor(4);
        var difference = Seen.Difference(played, Looks());
        Assert.True(difference == "", $"On the {screen} screen after play and a new start:\n{difference}");
    }

    /// <summary>Customers may have changed places, and those at the edge are out of view.</summary>
    private static List<Seen> Looks() => Seen.All(except: node => node.GetComponentInParents<TaskCardController>() != null);
}
