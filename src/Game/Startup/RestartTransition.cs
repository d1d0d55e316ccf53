namespace RibbonRoom;

/// <summary>The state that one run of the game passes on to the next when it restarts in the same process.</summary>
internal sealed class RestartTransition
{
    private const float FadeOutSeconds = 0.25f,
        MaxFadeStepSeconds = 0.04f;

    // The sorting order of the last screen while it fades out. It must be higher than that of the splash screen, which is 30000.
    private const int SortingOrderAboveSplash = 30020;

    private Sprite? _screenshotBeforeRestart;
    private ProgramSession? _programSession;

    public static RestartTransition Current { get; set; } = new();

    /// <summary>
    /// True if the board was shown before the game restarted after hours of absence. The game then opens on the board again.
    /// </summary>
    public bool WasBoardShownBeforeRestart { get; private set; }

    /// <summary>True if the game has restarted while the player was playing, so that the program session continues.</summary>
    public bool IsProgramSessionContinued { get; private set; }

    public ProgramSession ProgramSession => _programSession ??= new();

    /// <summary>True if the options in the link with which the program was opened are already applied.</summary>
    public bool IsLaunchLinkRead { get; set; }

    /// <summary>Credentials of the player's account that could not be written to the disk yet.</summary>
    public string? UnwrittenCredentials { get; set; }

    public void SaveScreenshotBeforeRestart(Node screen, bool isBoardShown, bool continuesProgramSession)
    {
        var picture = PopupCloseAnimation.CreatePictureOfNode(Node.Root, screen);
        _screenshotBeforeRestart = picture.Sprite;
        picture.Node.Destroy();
        WasBoardShownBeforeRestart = isBoardShown;
        IsProgramSessionContinued = continuesProgramSession;
    }

    /// <summary>Call this only after the previous game has closed, because its final reports still belong to the session.</summary>
    public void EndProgramSession() => _programSession = null;

    /// <summary>The first frames after a restart take long, so each one advances the fade only by a small step.</summary>
    public async Task FadeOutScreenshotAfterRestart()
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
