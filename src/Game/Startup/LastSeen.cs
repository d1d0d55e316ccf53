namespace RibbonRoom.Startup;

/// <summary>What the player had before her eyes when a game was closed after hours. Besides the files only this goes over to the next one.</summary>
internal static class LastSeen
{
    private const float FarewellSeconds = 0.25f;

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

    /// <summary>It gives way to the publisher's mark softly.</summary>
    public static void Fade()
    {
        var screen = new Node(nameof(LastSeen)) { Persistent = true };
        screen.Add<ScreenSpace>();
        SortingLayerManager.SetObjectSortingData(screen, SortingLayer.TopLayer, AboveSplash);
        var picture = new Node("Picture", screen).Add<Picture>();
        (picture.Sprite, _picture) = (_picture, null);
        picture.Node.Stretch();
        picture.Fade(0, FarewellSeconds).OnComplete(screen.Destroy);
    }
}
