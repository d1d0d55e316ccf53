namespace Tests.BoardTests;

/// <summary>The running game with its board in view, and a hand that plays on it with the real pointer.</summary>
public sealed class Table : HeadlessGame
{
    public Table(int seed = 1)
        : base(seed: seed) => Open();

    /// <summary>A board with nothing on it; rows 4 to 6 are free of clouds.</summary>
    public static Table Empty(int level = 1)
    {
        var table = new Table();
        table.User.Level = level;
        table.Board.DestroyItems(_ => true);
        return table;
    }

    public static Vector2 At(float x, float y) => new(104.8f + 152.6f * x, Screen.Height - 904.3f - 152.6f * y);

    public static Vector2 At(Coordinate cell) => At(cell.x, cell.y);

    public string KindAt(int x, int y) => FindItem(x, y)?.Entity.ToItemInfo().ToString() ?? "";

    public void Drop(Vector2 from, Vector2 to)
    {
        Drag(from, to, 0.1f);
        RunFor(0.6f);
    }

    /// <summary>Ends the game in good order and starts it again after a while.</summary>
    public void Return(double secondsLater = 0, Action? meanwhile = null)
    {
        Close();
        meanwhile?.Invoke();
        ShiftClock(secondsLater);
        Open();
    }

    /// <summary>Pulls the plug, and starts from whatever had reached the disk.</summary>
    public void KillAndReopen()
    {
        SimulateCrash();
        Open();
    }

    public void AssertRecordMatchesBoard()
    {
        foreach (var (position, saved) in Board.Positions.Zip(Board.BoardEntity.Positions))
        {
            Assert.Same(saved.Item, position.Item?.Entity);
            if (position.Item is not { } item)
                continue;
            Assert.Equal(position.Coordinate, item.Entity.BoardIndex);
            Assert.True(
                item.ItemRuntimeData is { SpawnLock: false, DragLock: false, MergeTargetLock: false },
                $"{position.Coordinate} is still locked"
            );
            Assert.True(item.IsPointerEnabled(), $"{position.Coordinate} cannot be touched");
            if (item.ItemRuntimeData.IsMergeHintPlaying)
                continue;
            Assert.True(
                Vector2.Distance(item.Node.WorldPosition, position.Cell.Node.WorldPosition) < 0.01f,
                $"{position.Coordinate} is off its cell"
            );
            Assert.Equal(1, item.Node.Scale.X, 0.01f);
            Assert.Equal(0, item.LiftShadow.Alpha);
        }
    }

    private void Open()
    {
        Start();
        if (!Board.CameraController!.IsBoardCameraActive())
            SceneController.Instance!.ScreenNavigator.OpenGameplayScreen();
        RunUntil(() =>
            Board.CameraController!.IsBoardCameraActive() && !Pointer.IsBlocked && !MasterController.Instance!.IsLoadingScreenActive()
        );
        RunFor(0.3f);
    }
}
