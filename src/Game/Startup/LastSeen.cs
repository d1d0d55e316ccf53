namespace RibbonRoom;

/// <summary>What the player had before her eyes when a game was closed after hours. Besides the files only this goes over to the next one.</summary>
internal static class LastSeen
{
    private const float FarewellSeconds = 0.25f,
        LongestStep = 0.04f;

    // The splash has 30000.
    private const int AboveSplash = 30020;

    private static Sprite? _picture;

    public static bool WasBoard { get; private set; }

    public static void Keep(Node screen, bool isBoard)
    {
        var before = PopupFarewell.PictureOf(Node.Root, screen);
        (_picture, WasBoard) = (before.Sprite, isBoard);
        before.Node.Destroy();
    }

    /// <summary>It gives way to the publisher's mark softly, although the first frames of a start are long.</summary>
    public static async Task Fade()
    {
        var screen = new Node(nameof(LastSeen)) { Persistent = true };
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
