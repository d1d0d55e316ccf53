namespace RibbonRoom;

/// <summary>A cell of the main board or of an event board.</summary>
public partial class CellController : CellControllerBase
{
    private const float ScaleWithoutGaps = 1.02f;

    public Sprite BackgroundWarmSquare = null!,
        BackgroundDarkSquare = null!;

    public SortingLayerAndOrder Sorting { get; private set; } = null!;

    public void Initialize(BoardController board, BoardCellEntity cellEntity)
    {
        Node.Name = $"BoardCell {cellEntity.BoardIndex}";
        var skin = board.BoardData.BoardConfigurableUIData?.BoardCellData;
        BackgroundWarmSquare = skin?.BackgroundWarmSquare ?? BackgroundWarmSquare;
        BackgroundDarkSquare = skin?.BackgroundDarkSquare ?? BackgroundDarkSquare;
        Initialize(board, cellEntity, skin);
        SetSorting(new SortingLayerAndOrder(SortingLayerManager.BoardCellLayer, 10));
    }

    /// <summary>During the first tutorials, the cells have no gaps, so that there are no dark lines between them.</summary>
    public void SetShownWithoutGaps(bool isGapless)
    {
        var warmSprite = isGapless ? BackgroundWarmSquare : BackgroundWarm;
        var darkSprite = isGapless ? BackgroundDarkSquare : BackgroundDark;
        Background.Sprite = UsesWarmBackground ? warmSprite : darkSprite;
        Background.Node.SetScale(isGapless ? ScaleWithoutGaps : NormalScale);
    }

    public void SetSorting(SortingLayerAndOrder sorting)
    {
        Sorting = sorting;
        SortingLayerManager.SetLayerAndOrder(Node, sorting);
        SetFrameSortingOrder(FrameSortingOrder);
    }

    public void SetTutorialSorting(SortingLayerAndOrder sorting) => SetSorting(sorting);

    public SortingLayerAndOrder GetSortingAboveTutorialOverlay() =>
        new(SortingLayerManager.DefaultLayer, SortingLayerManager.TutorialBoardCellSortingOrder);

    /// <summary>While a tutorial shows the cell above its background, the selection frame is drawn in the same layer as the cell.</summary>
    protected override SortingLayerAndOrder GetFrameSorting(int order) =>
        Sorting.LayerName == SortingLayerManager.BoardCellLayer
            ? base.GetFrameSorting(order)
            : new SortingLayerAndOrder(Sorting.LayerName, Sorting.SortingOrder + 1);
}
