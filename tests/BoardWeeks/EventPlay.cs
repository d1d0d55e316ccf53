using Tests.PacksTests;

namespace Tests.BoardWeeksTests;

/// <summary>A player at home during the Moonlight Garden, which begins five days after the bench's first day.</summary>
public sealed class EventPlay : HeadlessGame
{
    public const int Index = 10100,
        Day = 24 * 3600;
    public const string Icon = "BoardWeekHomeIcon/Button";
    private const string BelowTheChest = "px:560,2300";

    private readonly int _index = Index;

    /// <param name="host">Where the second event comes from, which does not ship; the calendar then names it in place of the first.</param>
    /// <param name="others">Features that run as well.</param>
    public EventPlay(int level = 9, bool lessons = false, bool developer = false, PackHost? host = null, params string[] others)
        : base(isDeveloper: developer, hasTutorials: lessons)
    {
        if (host != null)
        {
            Settings.Overrides["AddressableCdnHost"] = host.Address;
            Settings.Overrides["ServiceProfile"] = "packs";
            _index = 10200;
        }
        EnableFeatures(others);
        this.ReturnAt(level, 6 * Day, starterPack: true, toLearn: lessons ? [131, 132, 133] : []);
        GoHome();
    }

    public EventEntity Record => Master.BoardEntity.GetEventEntity(_index)!;

    public static bool ShowsIcon => FindVisibleNode(Icon) != null;

    /// <summary>Goes home and closes whatever other features have to say, until the event speaks or all is quiet.</summary>
    public void GoHome() => this.ComeHomeTo<BoardWeekPopup>();

    public void Enter()
    {
        if (PopupName == "none")
            Tap(Icon);
        RunFor(1);
        Tap("BoardWeekPopup/PlayButton");
        RunUntil(() => SceneController.Instance?.BoardController is { IsEventBoard: true, IsInitialized: true } && AcceptsInput);
        RunUntil(() => Record.IsProgressPopupShown);
        if (PopupName != "none")
            Tap("CloseButton");
        RunFor(1);
    }

    /// <summary>Back to the main board.</summary>
    public void Leave()
    {
        PressKey(Key.Escape);
        RunUntil(() => SceneController.Instance?.BoardController is { IsEventBoard: false, IsInitialized: true } && AcceptsInput);
    }

    /// <summary>Delivers the first task, and stops at the chest if that completes a level.</summary>
    public void Deliver()
    {
        var task = Board.BoardTask.ActiveTasks[0];
        if (!Board.BoardTask.ActiveTasks.Exists(open => open.CanBeCompleted(Record)))
            PutTaskItems();
        RunFor(1.5f);
        Tap("DoneButton");
        RunFor(3.5f);
        RunUntil(() => AcceptsInput, description: $"input after task {task.TaskNo}");
    }

    public void TakeChest()
    {
        RunFor(3);
        Tap(BelowTheChest);
        RunFor(5);
        RunUntil(() => AcceptsInput, description: "input after the chest");
    }
}
