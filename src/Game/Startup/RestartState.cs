namespace RibbonRoom;

/// <summary>What goes over to the next game in the same window, besides the files.</summary>
internal static class RestartState
{
    private const float FadeOutSeconds = 0.25f,
        MaxFrameSeconds = 0.04f;

    // The splash has 30000.
    private const int SortingOrderAboveSplash = 30020;

    private static Sprite? _lastScreenPicture;
    private static Session? _session;

    /// <summary>She was away for hours, and comes back to the board.</summary>
    public static bool WasOnBoard { get; private set; }

    /// <summary>The game has started anew while she was there.</summary>
    public static bool IsSameSession { get; private set; }

    public static Session Session => _session ??= new();

    public static void SetLastScreen(Node screen, bool isBoard, bool isSameSession)
    {
        var picture = PopupCloseAnimation.CreatePicture(Node.Root, screen);
        _lastScreenPicture = picture.Sprite;
        picture.Node.Destroy();
        WasOnBoard = isBoard;
        IsSameSession = isSameSession;
    }

    /// <summary>Only once the last game is closed: its last reports still count in it.</summary>
    public static void EndSession() => _session = null;

    /// <summary>What she saw last gives way to the publisher's mark softly, although the first frames of a start are long.</summary>
    public static async Task FadeOutLastScreen()
    {
        var screen = new Node(nameof(RestartState)) { SurvivesSceneChange = true };
        screen.AddComponent<ScreenSpace>();
        SortingLayerManager.SetSortingData(screen, SortingLayer.TopLayer, SortingOrderAboveSplash);
        var picture = new Node("Picture", screen).AddComponent<Picture>();
        picture.Sprite = _lastScreenPicture;
        _lastScreenPicture = null;
        picture.Node.Stretch();
        while (picture.Alpha > 0)
        {
            picture.Alpha -= Math.Min(Time.RealDeltaSeconds, MaxFrameSeconds) / FadeOutSeconds;
            await Async.WaitForNextFrame(screen.DestroyToken);
        }
        screen.Destroy();
    }
}
