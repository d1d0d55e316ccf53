namespace RibbonRoom;

/// <summary>A cell of the main board or of an event board.</summary>
public partial class CellController : CellControllerBase
{
    private const float ScaleWithoutGapsToNeighbors = 1.02f;

    public Sprite LightBackgroundWithoutGapsToNeighbors = null!,
        DarkBackgroundWithoutGapsToNeighbors = null!;

    public SortingLayerAndOrder Sorting { get; private set; } = null!;

    public void Initialize(BoardController board, BoardCellEntity cellEntity)
    {
        Node.Name = $"BoardCell {cellEntity.BoardIndex}";
        var skin = board.BoardData.BoardConfigurableUIData?.BoardCellData;
        LightBackgroundWithoutGapsToNeighbors = skin?.BackgroundWarmSquare ?? LightBackgroundWithoutGapsToNeighbors;
        DarkBackgroundWithoutGapsToNeighbors = skin?.BackgroundDarkSquare ?? DarkBackgroundWithoutGapsToNeighbors;
        Initialize(board, cellEntity, skin);
        SetSorting(new SortingLayerAndOrder(SortingLayerManager.BoardCellLayer, 10));
    }

    /// <summary>During the first tutorials, the cells have no gaps, so that there are no dark lines between them.</summary>
    public void SetGapsToNeighborsHidden(bool isGapless)
    {
        var warmSprite = isGapless ? LightBackgroundWithoutGapsToNeighbors : LightBackground;
        var darkSprite = isGapless ? DarkBackgroundWithoutGapsToNeighbors : DarkBackground;
        Background.Sprite = UsesLightBackground ? warmSprite : darkSprite;
        Background.Node.SetScale(isGapless ? ScaleWithoutGapsToNeighbors : NormalScale);
    }

    public void SetSorting(SortingLayerAndOrder sorting)
    {
        Sorting = sorting;
        SortingLayerManager.SetLayerAndOrder(Node, sorting);
        SetSelectionFrameSortingOrder(SelectionFrameSortingOrder);
    }

    public void SetTutorialSorting(SortingLayerAndOrder sorting) => SetSorting(sorting);

    public SortingLayerAndOrder GetSortingAboveTutorialOverlay() =>
        new(SortingLayerManager.DefaultLayer, SortingLayerManager.TutorialBoardCellSortingOrder);

    /// <summary>While a tutorial shows the cell above its background, the selection frame is drawn in the same layer as the cell.</summary>
    protected override SortingLayerAndOrder GetSelectionFrameSorting(int order) =>
        Sorting.LayerName == SortingLayerManager.BoardCellLayer
            ? base.GetSelectionFrameSorting(order)
            : new SortingLayerAndOrder(Sorting.LayerName, Sorting.SortingOrder + 1);
}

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
    public bool UsesLightBackground => (CellEntity.BoardIndex.x + CellEntity.BoardIndex.y) % 2 == 0;

    /// <summary>
    /// The drawing order of the selection frame. It is raised for an item in jelly, so that the frame is drawn above the jelly.
    /// </summary>
    protected int SelectionFrameSortingOrder { get; private set; } = SortingLayerManager.DefaultCellFrameSortingOrder;

    private bool HasItem => !CellEntity.IsLocked && Board.FindItemOnCell(this) != null;

    public void SetSelectionFrameSortingAboveJelly() => SetSelectionFrameSortingOrder(SortingLayerManager.CellFrameSortingOrderAboveJelly);

    public void ResetSelectionFrameSorting() => SetSelectionFrameSortingOrder(SortingLayerManager.DefaultCellFrameSortingOrder);

    public void ShiftSelectionFrameSortingForMergeHint(int offset) => SetSelectionFrameSortingOrder(SelectionFrameSortingOrder + offset);

    public void Select() => SetSelectionFrameShown(HasItem);

    public void Deselect() => SetSelectionFrameShown(false);

    public void SelectWithAnimation()
    {
        Select();
        if (HasItem)
            RunningAnimations.StartAnimation(SelectionFrameAnimation, SelectionFrame.Node);
    }

    public void SetSelectionFrameShown(bool isShown)
    {
        RunningAnimations.StopAllAnimations();
        SelectionFrame.Node.SetScale(1);
        SelectionFrame.Node.Active = isShown;
    }

    public void ShowDeliverableItemHighlight() => SetDeliverableItemHighlightShown(true);

    public void HideDeliverableItemHighlight() => SetDeliverableItemHighlightShown(false);

    public void SetDeliverableItemHighlightShown(bool isShown)
    {
        if (isShown == _isDeliverableItemHighlightShown)
            return;
        _isDeliverableItemHighlightShown = isShown;
        FadeHighlight(DeliverableItemHighlight, isShown, DeliverableItemHighlightFadeSeconds);
    }

    public void SetHoverHighlightShown(bool isShown) =>
        FadeHighlight(HoverHighlight, isShown && !CellEntity.IsLocked, HoverHighlightFadeSeconds);

    /// <summary>Returns the point at this distance from the cell's center towards another node.</summary>
    public Vector2 GetPointInDirectionOf(Node target, float distance = 0.4f)
    {
        var offset = target.WorldPosition - Node.WorldPosition;
        return offset.Length() < 1e-5f ? Node.WorldPosition : Node.WorldPosition + Vector2.Normalize(offset) * distance;
    }

    protected void Initialize(BoardControllerBase board, BoardCellEntity cellEntity, BoardCellData? backgrounds)
    {
        Board = board;
        CellEntity = cellEntity;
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
        ActiveTweens.KillByTarget(highlight);
        if (isShown)
            highlight.Node.Active = true;
        highlight.Fade(isShown ? 1 : 0, seconds).OnComplete(() => highlight.Node.Active = isShown);
    }
}
