using System.Text;

namespace Workbench;

/// <summary>The real game, headless and in virtual time. Scripts and tests play it with the same verbs.</summary>
public partial class HeadlessGame(string? dataFolder = null, int seed = 1, bool isDeveloper = false, bool hasTutorials = false)
    : HeadlessEngine(dataFolder, seed, isDeveloper, hasTutorials)
{
    public MasterController Master => MasterController.Instance!;
    public UserEntity User => Master.BoardEntity.User;
    public BoardController Board => SceneController.Instance!.BoardController!;

    /// <summary>Nothing holds the input, and nothing flies that a player with patience would watch.</summary>
    public bool AcceptsInput => MasterController.Instance is { IsMainSceneStarted: true } && !ScreenInput.IsAnyBlockActive;

    public string ScreenName =>
        SceneController.Instance is null ? "splash"
        : CurrentGame.IsBoardShown ? "board"
        : "home";

    public string PopupName => PopupManager.FindTopLayerPopup<BasePopup>()?.GetType().Name ?? "none";

    /// <summary>Folders of packs that play as if they had been published and fetched.</summary>
    public IReadOnlyCollection<string> LocalPackFolders { get; set; } = [];

    /// <summary>Launches the game and plays until a screen takes input.</summary>
    public HeadlessGame Start()
    {
        // Hours may have passed since the last game was closed. She is here now.
        Pointer.LastInputTime = Time.RealSeconds;
        GameBoot.StartGame();
        // Without any, what a host has brought stays.
        if (LocalPackFolders.Count > 0)
            Packs.ActivateFolders(LocalPackFolders);
        RunUntil(() => AcceptsInput, 60, "a screen takes input");
        RecordSounds();
        return this;
    }

    /// <summary>As a player closes the window.</summary>
    public void Close()
    {
        App.Close();
        RestartProcess();
    }

    /// <summary>As a crash: nothing more is written.</summary>
    public void SimulateCrash() => RestartProcess();

    /// <summary>Puts the window away for so long. A negative time is a clock that was set back meanwhile.</summary>
    public void MinimizeFor(double seconds)
    {
        App.SetPaused(true);
        if (seconds > 0)
            Device.AdvanceVirtualTime(seconds);
        else
            ShiftClock(seconds);
        App.NotifyStillPaused();
        App.SetPaused(false);
        WaitForPossibleRestart();
    }

    /// <summary>The computer sleeps for so long with the game on screen, and tells it nothing.</summary>
    public void SleepFor(double seconds)
    {
        Device.AdvanceVirtualTime(seconds);
        App.TryPauseForSleep();
        WaitForPossibleRestart();
    }

    /// <summary>After hours the game starts anew.</summary>
    private void WaitForPossibleRestart()
    {
        RunFrames(3);
        if (MasterController.Instance is not { IsMainSceneStarted: true })
            RunUntil(() => AcceptsInput, 60, "a screen takes input after the return");
    }

    /// <summary>Closes the game, lets so much time pass, and starts it again.</summary>
    public void Restart(double secondsLater = 0)
    {
        Close();
        ShiftClock(secondsLater);
        Start();
    }

    /// <summary>A show wants a tap, and all else gives way to the Escape key.</summary>
    public void CloseTopPopup()
    {
        if (PopupName is nameof(RewardsShowPopup) or nameof(RecurringEventUniqueRewardPopup))
            Tap("px:560,2300");
        else
            PressKey(Key.Escape);
    }

    /// <summary>From now on the play fails when the player has been kept waiting for longer than that.</summary>
    public void LimitInputBlocks(float maxSeconds)
    {
        double lastFree = Time.RealSeconds;
        FrameCompleted += () =>
        {
            // A restart begins at 0.
            if (!Pointer.IsBlocked || Time.RealSeconds < lastFree)
                lastFree = Time.RealSeconds;
            if (Time.RealSeconds - lastFree > maxSeconds)
                throw new PlayException(
                    $"The input is held since {lastFree:0} s.\n{string.Join('\n', LogMessages.TakeLast(15))}\n{DescribeState()}"
                );
        };
    }

    /// <summary>Takes what the demo store's sheet shows.</summary>
    public void ConfirmPurchase()
    {
        RunUntil(() => FindVisibleNode("PaymentStoreDialog/TakeButton") != null);
        // Where she has just clicked, a new button takes no click at first.
        do
        {
            RunFor(0.5f);
            Tap("PaymentStoreDialog/TakeButton");
        } while (Node.Root.GetComponentInChildren<PaymentStoreDialog>() is { Enabled: true });
    }

    public ItemController? FindItem(int x, int y) => Board.GetPosition(new Coordinate(x, y))?.Item;

    public Vector2 GetCellScreenPosition(int x, int y) => Camera.WorldToScreen(Board.GetWorldPosition(new Coordinate(x, y)));

    /// <summary>Besides pixels and paths: "3,4" is a cell of the board, "11_2" the first movable item of that kind.</summary>
    public override Vector2 GetScreenPosition(string place)
    {
        if (!char.IsDigit(place[0]))
            return base.GetScreenPosition(place);
        if (ScreenName != "board")
            throw new PlayException($"No board is in view for {place}");
        if (place.Split(',') is [var column, var row] && int.TryParse(column, out var x) && int.TryParse(row, out var y))
            return GetCellScreenPosition(x, y);
        var item = Board.Items.FirstOrDefault(item => item.Entity.ToString() == place && item.Entity.IsMovable());
        if (item == null)
            throw new PlayException($"No {place} is on the board");
        return Camera.WorldToScreen(item.Node.WorldPosition);
    }

    /// <summary>What is open, the player's numbers, and a line for each item.</summary>
    public string DescribeState()
    {
        var text = new StringBuilder($"screen {ScreenName} popup {PopupName} input {(Pointer.IsBlocked ? "blocked" : "free")}");
        var tutorialStep = TutorialController.Instance.ActiveStepConfig;
        if (tutorialStep != null)
            text.Append($" lesson {tutorialStep.Index:D} {tutorialStep.Index}");
        text.Append('\n');
        if (SceneController.Instance is null)
            return text.ToString();
        text.Append($"level {User.Level} xp {User.LevelXP} energy {User.Energy} coins {User.Coin} gems {User.Gem}\n");
        if (Board.EventEntity is { } boardEvent)
            text.Append($"event level {boardEvent.Step} points {boardEvent.Progress} energy {boardEvent.GetEventEnergy()}\n");
        foreach (var item in Board.Items)
            text.Append($"{item.Entity.BoardIndex.x},{item.Entity.BoardIndex.y} {item.Entity}{DescribeItemState(item)}\n");
        return text.ToString();
    }

    private static string DescribeItemState(ItemController item)
    {
        var entity = item.Entity;
        var text = new StringBuilder();
        if (entity.IsJelly)
            text.Append(" jelly");
        if (entity.IsBoxed)
            text.Append(" boxed");
        if (entity.IsBubbled)
            text.Append(" bubble");
        if (item.GetCell().CellEntity.IsLocked)
            text.Append(" cloud");
        if (item.IsSpawner())
            text.Append($" spawner:{entity.SpawnerState}:{entity.CurrentCapacity}");
        return text.ToString();
    }
}
