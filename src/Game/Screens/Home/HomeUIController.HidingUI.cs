/*
 * Slides the home screen's panels and buttons out of view and back, moving one axis of each
 * anchored position. HideUI and ShowUI both run SetUIHidden, which starts the slides together and
 * finishes when the top bar's slide ends. CacheDefaultUIPositions must run before the first slide,
 * because showing returns the nodes to the coordinates it stored.
 */
namespace RibbonRoom;

public partial class HomeUIController
{
    private const int HorizontalOffScreenMargin = 512;
    private const int VerticalOffScreenMargin = 100;

    public Node TopBarPanel = null!;
    public HomeIconColumns IconColumns = null!;
    public Node EditCharacterIcon = null!;
    public float UISlideSeconds = 0.35f;

    /// <summary>
    /// Resting coordinates for showing the UI again. The bottom bar has none here because it rests
    /// at Y 0.
    /// </summary>
    private float _defaultTopBarY,
        _defaultPlayButtonX,
        _defaultMakeoverButtonX,
        _defaultEditCharacterIconX;

    /// <summary>True while the top bar and the buttons are hidden during a makeover.</summary>
    public bool IsUIHidden { get; private set; }

    private Node BottomBarNode => BottomBar.Node;

    /// <summary>Slides everything except the room and the character off the screen.</summary>
    public Task HideUI() => SetUIHidden(isHidden: true, delaySeconds: 0);

    public Task ShowUI(float delaySeconds = 0) => SetUIHidden(isHidden: false, delaySeconds);

    /// <summary>
    /// A bar 200 high goes to Y -300: its own height plus the margin of 100, downwards.
    /// </summary>
    public void HideBottomBar(float delaySeconds = 0) =>
        SlideToY(BottomBarNode, -(BottomBarNode.Size.Y + VerticalOffScreenMargin), delaySeconds);

    public void ShowBottomBar(float delaySeconds = 0) => SlideToY(BottomBarNode, 0, delaySeconds);

    private async Task SetUIHidden(bool isHidden, float delaySeconds)
    {
        // Set before the slides start, so it tells where the UI is heading, even while the delay
        // still runs.
        IsUIHidden = isHidden;
        if (isHidden)
            HideBottomBar(delaySeconds);
        else
            ShowBottomBar(delaySeconds);
        IconColumns.SlideColumns(isHidden, delaySeconds, HorizontalOffScreenMargin, UISlideSeconds);
        SlidePlayMakeoverAndEditButtons(isHidden, delaySeconds);

        // Input stays blocked until this method exits, also when the wait below throws.
        using var inputBlock = InputBlocker.Block(this);
        // Only this slide is awaited. The others share its delay and duration, so they need no
        // wait of their own.
        await SlideToY(TopBarPanel, isHidden ? VerticalOffScreenMargin + TopBarPanel.Size.Y : _defaultTopBarY, delaySeconds)
            .WaitForEnd(DestroyToken);
    }

    private void SlidePlayMakeoverAndEditButtons(bool isSlidingOut, float delaySeconds)
    {
        var playButton = PlayButtonParent;
        var taskButton = MakeoverButton.ButtonParent;
        // The play button leaves to the right and the makeover button to the left. At a width of
        // 300, their targets are 662 and -662.
        SlideToX(playButton, isSlidingOut ? playButton.Size.X / 2 + HorizontalOffScreenMargin : _defaultPlayButtonX, delaySeconds);
        SlideToX(taskButton, isSlidingOut ? -taskButton.Size.X / 2 - HorizontalOffScreenMargin : _defaultMakeoverButtonX, delaySeconds);
        SlideToX(EditCharacterIcon, isSlidingOut ? EditCharacterIcon.Size.X : _defaultEditCharacterIconX, delaySeconds);
    }

    /// <summary>
    /// Y is read when this is called, not when the delay ends.
    /// </summary>
    private Tween SlideToX(Node node, float x, float delaySeconds) =>
        node.MoveToAnchoredPosition(node.AnchoredPosition.WithX(x), UISlideSeconds).SetDelay(delaySeconds);

    private Tween SlideToY(Node node, float y, float delaySeconds) =>
        node.MoveToAnchoredPosition(node.AnchoredPosition.WithY(y), UISlideSeconds).SetDelay(delaySeconds);

    /// <summary>
    /// Call this only while the nodes are at rest, or an off-screen position becomes the one that
    /// ShowUI returns to.
    /// </summary>
    private void CacheDefaultUIPositions()
    {
        _defaultTopBarY = TopBarPanel.AnchoredPosition.Y;
        _defaultPlayButtonX = PlayButtonParent.AnchoredPosition.X;
        _defaultMakeoverButtonX = MakeoverButton.ButtonParent.AnchoredPosition.X;
        _defaultEditCharacterIconX = EditCharacterIcon.AnchoredPosition.X;
    }
}
