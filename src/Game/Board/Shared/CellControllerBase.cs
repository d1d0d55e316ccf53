/*
 * Controls the view of one board cell: a checkerboard background, a selection frame and two fading
 * highlights. Initialize must run first, because the background color, the lock checks and the
 * frame's sorting read the board and the cell entity that it stores. Selection goes through
 * SetSelectionFrameShown, which switches the frame at once, while both highlights go through
 * FadeHighlight.
 */
namespace RibbonRoom;

public abstract class CellControllerBase : Component
{
    protected const float NormalScale = 0.98f;
    private const float HoverHighlightFadeSeconds = 0.08f;

    public Picture Background = null!;
    public Picture SelectionFrame = null!;
    public Picture DeliverableItemHighlight = null!;
    public Picture HoverHighlight = null!;
    public RunningAnimations RunningAnimations = null!;
    public AnimationPreset SelectionFrameAnimation = null!;
    public Sprite LightBackground = null!;
    public Sprite DarkBackground = null!;
    public float DeliverableItemHighlightFadeSeconds = 0.25f;

    private bool _isDeliverableItemHighlightShown;

    public BoardControllerBase Board { get; private set; } = null!;
    public BoardCellEntity CellEntity { get; private set; } = null!;
    /// <summary>
    /// Neighboring cells differ by one in x or y, so the colors alternate: (2, 2) has the sum 4 and
    /// is light, (2, 3) has 5 and is dark.
    /// </summary>
    public bool UsesLightBackground => (CellEntity.BoardIndex.x + CellEntity.BoardIndex.y) % 2 == 0;

    /// <summary>
    /// The drawing order of the selection frame. It is raised for an item in jelly, so that the frame is drawn above the jelly.
    /// </summary>
    protected int SelectionFrameSortingOrder { get; private set; } = SortingLayerManager.DefaultCellFrameSortingOrder;

    private bool HasItem => !CellEntity.IsLocked && Board.FindItemOnCell(this) != null;

    public void SetSelectionFrameSortingAboveJelly() => SetSelectionFrameSortingOrder(SortingLayerManager.CellFrameSortingOrderAboveJelly);

    public void ResetSelectionFrameSorting() => SetSelectionFrameSortingOrder(SortingLayerManager.DefaultCellFrameSortingOrder);

    /// <summary>
    /// The offset is added to the current order, so repeated calls add up: two calls with 2 raise
    /// the frame by 4. The opposite offset undoes a shift, unless the order was set or reset in
    /// between.
    /// </summary>
    public void ShiftSelectionFrameSortingForMergeHint(int offset) => SetSelectionFrameSortingOrder(SelectionFrameSortingOrder + offset);

    /// <summary>
    /// Selecting a locked or empty cell hides the frame.
    /// </summary>
    public void Select() => SetSelectionFrameShown(HasItem);

    public void Deselect() => SetSelectionFrameShown(false);

    public void SelectWithAnimation()
    {
        // This must come before the animation starts, because it stops all running animations of
        // the cell.
        Select();
        if (HasItem)
            RunningAnimations.StartAnimation(SelectionFrameAnimation, SelectionFrame.Node);
    }

    public void SetSelectionFrameShown(bool isShown)
    {
        // A stopped animation can leave the frame at an intermediate scale, so the scale is reset
        // as well.
        RunningAnimations.StopAllAnimations();
        SelectionFrame.Node.SetScale(1);
        SelectionFrame.Node.Active = isShown;
    }

    public void SetDeliverableItemHighlightShown(bool isShown)
    {
        // Repeated calls with the same value must not restart the fade.
        if (isShown == _isDeliverableItemHighlightShown)
            return;
        _isDeliverableItemHighlightShown = isShown;
        FadeHighlight(DeliverableItemHighlight, isShown, DeliverableItemHighlightFadeSeconds);
    }

    /// <summary>
    /// On a locked cell a request to show the highlight fades it out instead.
    /// </summary>
    public void SetHoverHighlightShown(bool isShown) =>
        FadeHighlight(HoverHighlight, isShown && !CellEntity.IsLocked, HoverHighlightFadeSeconds);

    /// <summary>Returns the point at this distance from the cell's center towards another node.</summary>
    public Vector2 GetPointInDirectionOf(Node target, float distance = 0.4f)
    {
        // For an offset of (3, 4) and a distance of 0.4 the result lies (0.24, 0.32) from the
        // center. Nodes at nearly the same position have no usable direction, and normalizing a
        // zero vector gives NaN, so the center is returned.
        var offset = target.WorldPosition - Node.WorldPosition;
        return offset.Length() < 1e-5f ? Node.WorldPosition : Node.WorldPosition + Vector2.Normalize(offset) * distance;
    }

    protected void Initialize(BoardControllerBase board, BoardCellEntity cellEntity, BoardCellData? backgrounds)
    {
        Board = board;
        CellEntity = cellEntity;
        // Without board-specific backgrounds, or if one of the two is null, the sprite already set
        // on the cell stays in use.
        LightBackground = backgrounds?.BackgroundWarm ?? LightBackground;
        DarkBackground = backgrounds?.BackgroundDark ?? DarkBackground;
        Background.Sprite = UsesLightBackground ? LightBackground : DarkBackground;
        Background.Node.SetScale(NormalScale);
    }

    protected void SetSelectionFrameSortingOrder(int order)
    {
        SelectionFrameSortingOrder = order;
        SortingLayerManager.SetLayerAndOrder(SelectionFrame.Node, GetSelectionFrameSorting(order));
    }

    protected virtual SortingLayerAndOrder GetSelectionFrameSorting(int order) => Board.GetItemSorting(order);

    private static void FadeHighlight(Picture highlight, bool isShown, float seconds)
    {
        // The completion of an earlier fade-out would deactivate a highlight that has just been
        // shown again. The node is activated before fading in, but deactivated only once it has
        // faded out.
        ActiveTweens.KillByTarget(highlight);
        if (isShown)
            highlight.Node.Active = true;
        highlight.Fade(isShown ? 1 : 0, seconds).OnComplete(() => highlight.Node.Active = isShown);
    }
}
