namespace RibbonRoom;

/// <summary>The state that is kept in memory when the game restarts in the same window.</summary>
internal static class RestartTransition
{
    private const float FadeOutSeconds = 0.25f,
        MaxFadeStepSeconds = 0.04f;

    // The sorting order of the last screen while it fades out. It must be higher than that of the splash screen, which is 30000.
    private const int SortingOrderAboveSplash = 30020;

    private static Sprite? _screenshotBeforeRestart;
    private static ProgramSession? _programSession;

    /// <summary>
    /// True if the board was shown before the game restarted after hours of absence. The game then opens on the board again.
    /// </summary>
    public static bool WasBoardShownBeforeRestart { get; private set; }

    /// <summary>True if the game has restarted while the player was playing, so that the program session continues.</summary>
    public static bool IsProgramSessionContinued { get; private set; }

    public static ProgramSession ProgramSession => _programSession ??= new();

    public static void SaveScreenshotBeforeRestart(Node screen, bool isBoardShown, bool continuesProgramSession)
    {
        var picture = PopupCloseAnimation.CreatePictureOfNode(Node.Root, screen);
        _screenshotBeforeRestart = picture.Sprite;
        picture.Node.Destroy();
        WasBoardShownBeforeRestart = isBoardShown;
        IsProgramSessionContinued = continuesProgramSession;
    }

    /// <summary>Call this only after the previous game has closed, because its final reports still belong to the session.</summary>
    public static void EndProgramSession() => _programSession = null;

    /// <summary>The first frames after a restart take long, so each one advances the fade only by a small step.</summary>
    public static async Task FadeOutScreenshotAfterRestart()
    {
        var screen = new Node(nameof(RestartTransition)) { SurvivesSceneChange = true };
        screen.AddComponent<ScreenSpaceRoot>();
        SortingLayerManager.SetLayerAndOrder(screen, SortingLayer.TopLayer, SortingOrderAboveSplash);
        var picture = new Node("Picture", screen).AddComponent<Picture>();
        picture.Sprite = _screenshotBeforeRestart;
        _screenshotBeforeRestart = null;
        picture.Node.Stretch();
        while (picture.Alpha > 0)
        {
            picture.Alpha -= Math.Min(Time.RealDeltaSeconds, MaxFadeStepSeconds) / FadeOutSeconds;
            await Async.WaitForNextFrame(screen.DestroyToken);
        }
        screen.Destroy();
    }
}
