namespace RibbonRoom;

/// <summary>The state that passes from one game to the next in the same window, besides files.</summary>
internal static class RestartState
{
    private const float FadeOutSeconds = 0.25f,
        MaxFadeStepSeconds = 0.04f;

    // Must be above the splash screen's 30000.
    private const int SortingOrderAboveSplash = 30020;

    private static Sprite? _lastScreenPicture;
    private static Session? _session;

    /// <summary>True if the game has restarted after an absence of hours and must open on the board, where the player was before.</summary>
    public static bool WasBoardShownBeforeRestart { get; private set; }

    /// <summary>True if the game has restarted while the player was playing.</summary>
    public static bool HasRestartedDuringSession { get; private set; }

    public static Session Session => _session ??= new();

    public static void SaveLastScreenPicture(Node screen, bool isBoard, bool isSameSession)
    {
        var picture = PopupCloseAnimation.CreatePictureOfNode(Node.Root, screen);
        _lastScreenPicture = picture.Sprite;
        picture.Node.Destroy();
        WasBoardShownBeforeRestart = isBoard;
        HasRestartedDuringSession = isSameSession;
    }

    /// <summary>Call this only after the previous game has closed, because its final reports still belong to the session.</summary>
    public static void EndSession() => _session = null;

    /// <summary>Fades from the last screen to the publisher's logo. Long first frames don't cut the fade short.</summary>
    public static async Task FadeOutLastScreen()
    {
        var screen = new Node(nameof(RestartState)) { SurvivesSceneChange = true };
        screen.AddComponent<ScreenSpace>();
        SortingLayerManager.SetLayerAndOrder(screen, SortingLayer.TopLayer, SortingOrderAboveSplash);
        var picture = new Node("Picture", screen).AddComponent<Picture>();
        picture.Sprite = _lastScreenPicture;
        _lastScreenPicture = null;
        picture.Node.Stretch();
        while (picture.Alpha > 0)
        {
            picture.Alpha -= Math.Min(Time.RealDeltaSeconds, MaxFadeStepSeconds) / FadeOutSeconds;
            await Async.WaitForNextFrame(screen.DestroyToken);
        }
        screen.Destroy();
    }
}
