namespace RibbonRoom;

/// <summary>A closed popup is gone at once; what the player sees leave is a picture of it.</summary>
internal static class PopupCloseAnimation
{
    public const float DurationSeconds = 0.22f;

    // The picture leaves at once, so a coarse one does, and takes a fraction of the time to make.
    private const float PictureResolutionScale = 0.4f;
    private const string PictureNodeName = "Farewell";

    // Just above the dim, and below whatever a popup shifts behind its own frame.
    private const int OrderBehindPopup = -999;

    public static void Play(BasePopup popup, PopupLayerContainer layer, Node screen)
    {
        if (!popup.Node.IsActiveInTree || !popup.HasCloseAnimation || popup.Node.Scale.X <= 0)
            return;
        var picture = CreatePicture(popup.Node, screen);
        SortingLayerManager.SetSortingData(picture.Node, SortingLayer.Popup, (int)layer.SortingOrder + 1);
        AnimationLoop
            .Named(popup.FillsScreen ? "FullScreenClose" : "PopupClose")
            .StartAnimation(picture.Node, picture)
            .OnComplete(picture.Node.Destroy);
    }

    /// <summary>What can leave in the place of a node that is wanted elsewhere.</summary>
    public static Picture CreatePicture(Node node, Node screen)
    {
        var picture = new Node(PictureNodeName, screen).AddComponent<Picture>();
        picture.Sprite = Renderer.CaptureImage(
            node,
            screen.WorldRect,
            (int)(Screen.Width * PictureResolutionScale),
            (int)(Screen.Height * PictureResolutionScale)
        );
        picture.Node.Stretch();
        return picture;
    }

    /// <summary>Whether another one is still leaving as this one opens.</summary>
    public static bool IsAnotherPopupClosing(BasePopup popup) =>
        popup.Layer?.Node.Children.Any(child => child.Name == PictureNodeName) == true;

    /// <summary>A popup that opens meanwhile lies in front of what is still leaving.</summary>
    public static void MoveClosingPicturesBehind(PopupLayerContainer openingLayer, Node screen)
    {
        foreach (var picture in screen.Children.Where(child => child.Name == PictureNodeName).ToList())
        {
            picture.SetParent(openingLayer.Node, keepWorldTransform: false);
            SortingLayerManager.SetSortingData(picture, layer: null, OrderBehindPopup);
        }
    }
}
