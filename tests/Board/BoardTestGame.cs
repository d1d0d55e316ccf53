namespace Tests.BoardTests;

/// <summary>A game that starts with the main board open.</summary>
public sealed class BoardTestGame : HeadlessGame
{
    public BoardTestGame(int seed = 1)
        : base(seed: seed) => OpenMainBoard();

    /// <summary>Starts a game without items. Rows 4 to 6 have no clouds.</summary>
    public static BoardTestGame StartWithEmptyBoard(int playerLevel = 1)
    {
        var table = new BoardTestGame();
        table.User.Level = playerLevel;
        table.Board.Placer.RemoveItemsWhere(_ => true);
        return table;
    }

    /// <summary>Fractional coordinates give positions between two cells.</summary>
    public static Vector2 GetScreenPositionOfCell(float x, float y) => new(104.8f + 152.6f * x, Screen.Height - 904.3f - 152.6f * y);

    public static Vector2 GetScreenPositionOfCell(Coordinate cell) => GetScreenPositionOfCell(cell.x, cell.y);

    /// <summary>Returns an item code such as "11_2", or an empty string.</summary>
    public string GetItemCodeInCell(int x, int y) => FindItem(x, y)?.Entity.ToItemInfo().ToString() ?? "";

    public void DragAndDrop(Vector2 from, Vector2 to)
    {
        Drag(from, to, 0.1f);
        RunFor(0.6f);
    }

    public void Restart(double secondsLater = 0, Action? doWhileClosed = null)
    {
        Close();
        doWhileClosed?.Invoke();
        ShiftClock(secondsLater);
        OpenMainBoard();
    }

    /// <summary>Restarts the game with the save that was last written to the disk.</summary>
    public void CrashAndRestart()
    {
        SimulateCrash();
        OpenMainBoard();
    }

    /// <summary>Checks that the save contains exactly the items of the board, and that no item is moving.</summary>
    public void AssertSaveMatchesBoard()
    {
        foreach (var (position, saved) in Board.Grid.Positions.Zip(Board.PlayerSave.Positions))
        {
            Assert.Same(saved.Item, position.Item?.Entity);
            if (position.Item is not { } item)
                continue;
            Assert.Equal(position.Coordinate, item.Entity.BoardIndex);
            Assert.False(item.Locks.IsBusy, $"{position.Coordinate} is still locked");
            Assert.True(item.IsPointerEnabled(), $"{position.Coordinate} cannot be touched");
            if (item.ItemRuntimeData.IsMergeHintPlaying)
                continue;
            Assert.True(
                Vector2.Distance(item.Node.WorldPosition, position.Cell.Node.WorldPosition) < 0.01f,
                $"{position.Coordinate} is off its cell"
            );
            Assert.Equal(1, item.Node.Scale.X, 0.01f);
            Assert.Equal(0, item.LiftedItemShadow.Alpha);
        }
    }

    private void OpenMainBoard()
    {
        Start();
        if (!BoardSceneController.Instance!.CameraController.IsBoardCameraActive())
            BoardSceneController.Instance!.ScreenNavigator.OpenGameplayScreen();
        RunUntil(() =>
            BoardSceneController.Instance!.CameraController.IsBoardCameraActive()
            && !Pointer.IsBlocked
            && !GameRoot.Instance!.IsLoadingScreenActive()
        );
        RunFor(0.3f);
    }
}
