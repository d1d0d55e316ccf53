using Tests.PacksTests;

namespace Tests.BoardWeeksTests;

/// <summary>A game on the second day of the board event Moonlight Garden.</summary>
public sealed class BoardWeekTestGame : HeadlessGame
{
    public const int DefaultBoardWeekId = 10100,
        SecondsPerDay = 24 * 3600;
    public const string HomeIconNodePath = "BoardWeekHomeIcon/Button";
    private const string ScreenPositionBelowChest = "px:560,2300";

    private readonly int _boardWeekId = DefaultBoardWeekId;

    /// <param name="hasTutorials">Whether the event's tutorial is on.</param>
    /// <param name="host">A server with the pack of the second event, which is not built in. The event then replaces the first one.</param>
    /// <param name="others">Other features that are enabled.</param>
    public BoardWeekTestGame(
        int level = 9,
        bool hasTutorials = false,
        bool developer = false,
        ContentPackHost? host = null,
        params string[] others
    )
        : base(isDeveloper: developer, hasTutorials: hasTutorials)
    {
        if (host != null)
        {
            AppSettings.SettingOverridesByName["AddressableCdnHost"] = host.Url;
            AppSettings.SettingOverridesByName["ServiceProfile"] = "packs";
            _boardWeekId = 10200;
        }
        EnableGameFeatures(others);
        this.StartAtLevel(
            level,
            6 * SecondsPerDay,
            isStarterPackOffered: true,
            uncompletedTutorialSteps: hasTutorials ? [131, 132, 133] : []
        );
        GoHome();
    }

    public BoardWeekEntity EventSave => GameRoot.PlayerSave.FindBoardWeekEntity(_boardWeekId)!;

    public static bool IsHomeIconVisible => FindVisibleNode(HomeIconNodePath) != null;

    /// <summary>Closes popups on the home screen until the event's popup is open or none is left.</summary>
    public void GoHome() => this.GoHomeAndClosePopupsUntil<BoardWeekPopup>();

    /// <summary>Also closes the progress popup that opens at the first visit.</summary>
    public void OpenEventBoard()
    {
        if (PopupName == "none")
            Tap(HomeIconNodePath);
        RunFor(1);
        Tap("BoardWeekPopup/PlayButton");
        RunUntil(() => BoardSceneController.Instance?.BoardController is { IsEventBoard: true, IsInitialized: true } && AcceptsInput);
        RunUntil(() => EventSave.IsProgressPopupShown);
        if (PopupName != "none")
            Tap("CloseButton");
        RunFor(1);
    }

    public void ReturnToMainBoard()
    {
        PressKey(Key.Escape);
        RunUntil(() => BoardSceneController.Instance?.BoardController is { IsEventBoard: false, IsInitialized: true } && AcceptsInput);
    }

    /// <summary>If the task completes a level, its chest is open afterwards.</summary>
    public void CompleteFirstTask()
    {
        var task = Board.SavedBoard.Tasks.ActiveTasks[0];
        if (!Board.SavedBoard.Tasks.ActiveTasks.Exists(open => open.CanBeCompleted(EventSave)))
            PutItemsForNextTaskOnBoard();
        RunFor(1.5f);
        Tap("DoneButton");
        RunFor(3.5f);
        RunUntil(() => AcceptsInput, description: $"input after task {task.TaskNo}");
    }

    public void ClaimOpenChest()
    {
        RunFor(3);
        Tap(ScreenPositionBelowChest);
        RunFor(5);
        RunUntil(() => AcceptsInput, description: "input after the chest");
    }
}
