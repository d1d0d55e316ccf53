namespace RibbonRoom;

/// <summary>Animates closing popups. The popup is destroyed at once, so a captured image of it is animated.</summary>
internal static class PopupCloseAnimation
{
    public const float DurationSeconds = 0.22f;

    // The image is visible only for a moment, so a low resolution is enough.
    private const float PopupPictureResolutionScale = 0.4f;
    private const string PopupPictureNodeName = "Farewell";

    // The drawing order of the picture: in front of the dim background, but behind all parts of a popup.
    private const int SortingOrderBehindPopup = -999;

    public static void Play(BasePopup popup, PopupLayer layer, Node screen)
    {
        if (!popup.Node.IsActiveInTree || !popup.HasCloseAnimation || popup.Node.Scale.X <= 0)
            return;
        var picture = CreatePictureOfNode(popup.Node, screen);
        SortingLayerManager.SetLayerAndOrder(picture.Node, SortingLayer.Popup, (int)layer.SortingOrder + 1);
        AnimationPreset
            .GetByName(popup.FillsScreen ? "FullScreenClose" : "PopupClose")
            .StartAnimation(picture.Node, picture)
            .OnComplete(picture.Node.Destroy);
    }

    /// <summary>Creates an image of a node, which can be animated in its place.</summary>
    public static Picture CreatePictureOfNode(Node node, Node screen)
    {
        var picture = new Node(PopupPictureNodeName, screen).AddComponent<Picture>();
        picture.Sprite = Renderer.CaptureImage(
            node,
            screen.WorldRect,
            (int)(Screen.Width * PopupPictureResolutionScale),
            (int)(Screen.Height * PopupPictureResolutionScale)
        );
        picture.Node.Stretch();
        return picture;
    }

    /// <summary>True if another popup is still closing while the given popup opens.</summary>
    public static bool IsAnotherPopupClosing(BasePopup popup) =>
        popup.Layer?.Node.Children.Any(child => child.Name == PopupPictureNodeName) == true;

    /// <summary>Moves the images of popups that are still closing behind a popup that is opening.</summary>
    public static void MoveClosingPopupsBehindLayer(PopupLayer openingLayer, Node screen)
    {
        foreach (var picture in screen.Children.Where(child => child.Name == PopupPictureNodeName).ToList())
        {
            picture.SetParent(openingLayer.Node, keepWorldTransform: false);
            SortingLayerManager.SetLayerAndOrder(picture, layer: null, SortingOrderBehindPopup);
        }
    }
}
