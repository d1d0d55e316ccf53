namespace RibbonRoom;

/// <summary>What goes over to the next game in the same window, besides the files.</summary>
internal static class RestartState
{
    private const float FarewellSeconds = 0.25f,
        LongestStep = 0.04f;

    // The splash has 30000.
    private const int AboveSplash = 30020;

    private static Sprite? _picture;
    private static Session? _session;

    /// <summary>She was away for hours, and comes back to the board.</summary>
    public static bool WasBoard { get; private set; }

    /// <summary>The game has started anew while she was there.</summary>
    public static bool IsSameSession { get; private set; }

    public static Session Session => _session ??= new();

    public static void Keep(Node screen, bool isBoard, bool isSameSession)
    {
        var before = PopupCloseAnimation.PictureOf(Node.Root, screen);
        (_picture, WasBoard, IsSameSession) = (before.Sprite, isBoard, isSameSession);
        before.Node.Destroy();
    }

    /// <summary>Only once the last game is closed: its last reports still count in it.</summary>
    public static void EndSession() => _session = null;

    /// <summary>What she saw last gives way to the publisher's mark softly, although the first frames of a start are long.</summary>
    public static async Task Fade()
    {
        var screen = new Node(nameof(RestartState)) { Persistent = true };
        screen.Add<ScreenSpace>();
        SortingLayerManager.SetObjectSortingData(screen, SortingLayer.TopLayer, AboveSplash);
        var picture = new Node("Picture", screen).Add<Picture>();
        (picture.Sprite, _picture) = (_picture, null);
        picture.Node.Stretch();
        for (; picture.Alpha > 0; await Async.NextFrame(screen.Life))
            picture.Alpha -= Math.Min(Time.RealDelta, LongestStep) / FarewellSeconds;
        screen.Destroy();
    }
}
