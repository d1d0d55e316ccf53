using System.Text;

namespace Workbench;

/// <summary>The real game, headless and in virtual time. Scripts and tests play it with the same verbs.</summary>
public partial class HeadlessGame(string? dataFolder = null, int seed = 1, bool developer = false, bool lessons = false)
    : HeadlessEngine(dataFolder, seed, developer, lessons)
{
    public MasterController Master => MasterController.Instance!;
    public UserEntity User => Master.BoardEntity.User;
    public BoardController Board => SceneController.Instance!.BoardController!;

    /// <summary>Nothing holds the input, and nothing flies that a player with patience would watch.</summary>
    public bool TakesInput => MasterController.Instance is { IsMainSceneStarted: true } && !ScreenInput.IsBusy;

    public string ScreenName =>
        SceneController.Instance is null ? "splash"
        : CurrentGame.IsBoardShown ? "board"
        : "home";

    public string PopupName => PopupManager.GetLastActivePopup<BasePopup>()?.GetType().Name ?? "none";

    /// <summary>Folders of packs that play as if they had been published and fetched.</summary>
    public IReadOnlyCollection<string> MakersPacks { get; set; } = [];

    /// <summary>Launches the game and plays until a screen takes input.</summary>
    public HeadlessGame Start()
    {
        // Hours may have passed since the last game was closed. She is here now.
        Pointer.LastUsed = Time.RealNow;
        GameBoot.Start();
        // Without any, what a host has brought stays.
        if (MakersPacks.Count > 0)
            Packs.Try(MakersPacks);
        StepUntil(() => TakesInput, 60, "a screen takes input");
        Listen();
        return this;
    }

    /// <summary>As a player closes the window.</summary>
    public void Close()
    {
        App.Close();
        Boot();
    }

    /// <summary>As a crash: nothing more is written.</summary>
    public void Kill() => Boot();

    /// <summary>Puts the window away for so long. A negative time is a clock that was set back meanwhile.</summary>
    public void Minimise(double seconds)
    {
        App.SetPaused(true);
        if (seconds > 0)
            Device.Advance(seconds);
        else
            MoveClock(seconds);
        App.StayAway();
        App.SetPaused(false);
        ComeBack();
    }

    /// <summary>The computer sleeps for so long with the game on screen, and tells it nothing.</summary>
    public void Sleep(double seconds)
    {
        Device.Advance(seconds);
        App.NoticeSleep();
        ComeBack();
    }

    /// <summary>After hours the game starts anew.</summary>
    private void ComeBack()
    {
        Frames(3);
        if (MasterController.Instance is not { IsMainSceneStarted: true })
            StepUntil(() => TakesInput, 60, "a screen takes input after the return");
    }

    /// <summary>Closes the game, lets so much time pass, and starts it again.</summary>
    public void Reopen(double secondsLater = 0)
    {
        Close();
        MoveClock(secondsLater);
        Start();
    }

    /// <summary>A show wants a tap, and all else gives way to the Escape key.</summary>
    public void Dismiss()
    {
        if (PopupName is nameof(RewardsShowAreaPopup) or nameof(RecurringEventUniqueRewardPopup))
            Tap("px:560,2300");
        else
            PressKey(Key.Escape);
    }

    /// <summary>From now on the play fails when the player has been kept waiting for longer than that.</summary>
    public void LimitHolds(float seconds)
    {
        double lastFree = Time.RealNow;
        AfterFrame += () =>
        {
            // A restart begins at 0.
            if (!Pointer.Blocked || Time.RealNow < lastFree)
                lastFree = Time.RealNow;
            if (Time.RealNow - lastFree > seconds)
                throw new PlayException($"The input is held since {lastFree:0} s.\n{string.Join('\n', Messages.TakeLast(15))}\n{Show()}");
        };
    }

    /// <summary>Takes what the demo store's sheet shows.</summary>
    public void TakeFromStore()
    {
        StepUntil(() => Visible("PaymentStoreDialog/TakeButton") != null);
        // Where she has just clicked, a new button takes no click at first.
        do
        {
            Step(0.5f);
            Tap("PaymentStoreDialog/TakeButton");
        } while (Node.Root.GetInChildren<PaymentStoreDialog>() is { Enabled: true });
    }

    public ItemController? ItemAt(int x, int y) => Board.GetPosition(new Coordinate(x, y))?.Item;

    public Vector2 Cell(int x, int y) => Camera.ToScreen(Board.GetWorldPosition(new Coordinate(x, y)));

    /// <summary>Besides pixels and paths: "3,4" is a cell of the board, "11_2" the first movable item of that kind.</summary>
    public override Vector2 Locate(string place)
    {
        if (!char.IsDigit(place[0]))
            return base.Locate(place);
        if (ScreenName != "board")
            throw new PlayException($"No board is in view for {place}");
        if (place.Split(',') is [var column, var row] && int.TryParse(column, out var x) && int.TryParse(row, out var y))
            return Cell(x, y);
        var item = Board.Items.FirstOrDefault(item => item.Entity.ToString() == place && item.Entity.IsMovable());
        return item is null ? throw new PlayException($"No {place} is on the board") : Camera.ToScreen(item.Node.WorldPosition);
    }

    /// <summary>What is open, the player's numbers, and a line for each item.</summary>
    public string Show()
    {
        var text = new StringBuilder($"screen {ScreenName} popup {PopupName} input {(Pointer.Blocked ? "blocked" : "free")}");
        text.Append(TutorialController.Instance.ActiveTutorial is { } lesson ? $" lesson {lesson.Index:D} {lesson.Index}\n" : "\n");
        if (SceneController.Instance is null)
            return text.ToString();
        text.Append($"level {User.Level} xp {User.LevelXP} energy {User.Energy} coins {User.Coin} gems {User.Gem}\n");
        if (Board.EventEntity is { } boardEvent)
            text.Append($"event level {boardEvent.Step} points {boardEvent.Progress} energy {boardEvent.GetSpecialEnergy()}\n");
        foreach (var item in Board.Items)
        {
            var entity = item.Entity;
            (bool Holds, string Flag)[] flags =
            [
                (entity.IsJelly, "jelly"),
                (entity.IsBoxed, "boxed"),
                (entity.IsBubbled, "bubble"),
                (item.GetCell().CellEntity.IsLocked, "cloud"),
                (item.IsSpawner(), $"spawner:{entity.SpawnerState}:{entity.CurrentCapacity}"),
            ];
            text.Append(
                $"{entity.BoardIndex.x},{entity.BoardIndex.y} {entity}{string.Concat(flags.Where(each => each.Holds).Select(each => " " + each.Flag))}\n"
            );
        }
        return text.ToString();
    }
}
