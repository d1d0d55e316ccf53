namespace RibbonRoom;

/// <summary>A closed popup is gone at once; what the player sees leave is a picture of it.</summary>
internal static class PopupCloseAnimation
{
    public const float Seconds = 0.22f;

    // The picture leaves at once, so a coarse one does, and takes a fraction of the time to make.
    private const float Sharpness = 0.4f;
    private const string PictureName = "Farewell";

    // Just above the dim, and below whatever a popup shifts behind its own frame.
    private const int OrderBehindPopup = -999;

    public static void Play(BasePopup popup, PopupLayerContainer layer, Node screen)
    {
        if (!popup.Node.IsActiveInTree || !popup.HasFarewell || popup.Node.Scale.X <= 0)
            return;
        var picture = PictureOf(popup.Node, screen);
        SortingLayerManager.SetObjectSortingData(picture.Node, SortingLayer.Popup, (int)layer.PopupSortingOrder + 1);
        AnimationLoop
            .Named(popup.FillsScreen ? "FullScreenClose" : "PopupClose")
            .StartAnim(picture.Node, picture)
            .OnComplete(picture.Node.Destroy);
    }

    /// <summary>What can leave in the place of a node that is wanted elsewhere.</summary>
    public static Picture PictureOf(Node node, Node screen)
    {
        var picture = new Node(PictureName, screen).Add<Picture>();
        picture.Sprite = Renderer.Capture(node, screen.WorldRect, (int)(Screen.Width * Sharpness), (int)(Screen.Height * Sharpness));
        picture.Node.Stretch();
        return picture;
    }

    /// <summary>Whether another one is still leaving as this one opens.</summary>
    public static bool IsBehind(BasePopup popup) => popup.Layer?.Node.Children.Any(child => child.Name == PictureName) == true;

    /// <summary>A popup that opens meanwhile lies in front of what is still leaving.</summary>
    public static void MoveBehind(PopupLayerContainer layer, Node screen)
    {
        foreach (var picture in screen.Children.Where(child => child.Name == PictureName).ToList())
        {
            picture.SetParent(layer.Node, keepWorld: false);
            SortingLayerManager.SetObjectSortingData(picture, layer: null, OrderBehindPopup);
        }
    }
}
