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
        SetSorting(new SortingLayerAndOrder(SortingLayer.BoardCell, 10));
    }

    /// <summary>During the first tutorials, the cells have no gaps, so that there are no dark lines between them.</summary>
    public void SetGapsToNeighborsHidden(bool isGapless)
    {
        var lightSprite = isGapless ? LightBackgroundWithoutGapsToNeighbors : LightBackground;
        var darkSprite = isGapless ? DarkBackgroundWithoutGapsToNeighbors : DarkBackground;
        Background.Sprite = UsesLightBackground ? lightSprite : darkSprite;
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
        new(SortingLayer.Default, SortingLayerManager.TutorialBoardCellSortingOrder);

    /// <summary>While a tutorial shows the cell above its background, the selection frame is drawn in the same layer as the cell.</summary>
    protected override SortingLayerAndOrder GetSelectionFrameSorting(int order) =>
        Sorting.Layer == SortingLayer.BoardCell
            ? base.GetSelectionFrameSorting(order)
            : new SortingLayerAndOrder(Sorting.Layer, Sorting.SortingOrder + 1);
}
