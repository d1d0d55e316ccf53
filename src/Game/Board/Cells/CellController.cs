namespace VevazAzovaz.Board;

/// <summary>One cell of the board: its tile, the frame of the selection and the light under an item that a task can take.</summary>
public partial class CellController : Component, ITutorialSetSorting
{
    private const float NormalScale = 0.98f,
        CustomTutorialScale = 1.02f;
    private const float HoverSeconds = 0.08f;

    public Picture Background = null!;
    public Picture SelectIcon = null!;
    public Picture DoneableBackground = null!;
    public Picture HoverLight = null!;
    public AnimationController AnimationController = null!;
    public AnimationLoop SelectedIconAnimation = null!;
    public Sprite BackgroundWarm = null!;
    public Sprite BackgroundDark = null!;
    public float DoneableFadeSeconds = 0.25f;

    private BoardController _board = null!;
    private bool _doneable;
    private int _frameOrder = SortingLayerManager.CellSelectCursorDefaultSortingOrder;

    public CellEntity CellEntity { get; private set; } = null!;
    public SortingData SortingData { get; private set; } = null!;
    public bool IsEvenCell => (CellEntity.BoardIndex.x + CellEntity.BoardIndex.y) % 2 == 0;

    private bool HoldsItem => !CellEntity.IsLocked && _board.GetPosition(CellEntity.BoardIndex)?.Item != null;

    public void Initialize(BoardController board, CellEntity cellEntity)
    {
        (_board, CellEntity) = (board, cellEntity);
        Node.Name = $"BoardCell {cellEntity.BoardIndex}";
        var skin = board.BoardData.BoardConfigurableUIData?.BoardCellData;
        Background.Sprite = IsEvenCell ? skin?.BackgroundWarm ?? BackgroundWarm : skin?.BackgroundDark ?? BackgroundDark;
        ArrangeBackground(false);
        SetSortingData(new SortingData(SortingLayerManager.BoardCell, 10));
    }

    /// <summary>In the first lessons the tiles close up, so that the dim does not show between them.</summary>
    public void ArrangeBackground(bool customTutorialEnabled) =>
        Background.Node.SetScale(customTutorialEnabled ? CustomTutorialScale : NormalScale);

    public void SetSortingData(SortingData sortingData)
    {
        SortingData = sortingData;
        SortingLayerManager.SetObjectSortingData(Node, sortingData);
        SortFrame(_frameOrder);
    }

    public void SetTutorialSortingData(SortingData sortingData) => SetSortingData(sortingData);

    public SortingData GetTutorialSortingData() => new(SortingLayerManager.Default, SortingLayerManager.TutorialBoardCellSortingOrder);

    public void ArrangeSortingJelly() => SortFrame(SortingLayerManager.CellSelectCursorJellySortingOrder);

    public void RestoreSorting() => SortFrame(SortingLayerManager.CellSelectCursorDefaultSortingOrder);

    public void StartDezovHintSorting(int offset) => SortFrame(_frameOrder + offset);

    public void Select() => ArrangeSelectedImage(HoldsItem);

    public void Deselect() => ArrangeSelectedImage(false);

    public void SelectWithAnimation()
    {
        Select();
        if (HoldsItem)
            AnimationController.StartLoop(SelectedIconAnimation, SelectIcon.Node);
    }

    public void ArrangeSelectedImage(bool isActive)
    {
        AnimationController.KillActiveLoops();
        SelectIcon.Node.SetScale(1);
        SelectIcon.Node.Active = isActive;
    }

    public void EnableDoneableBackground() => SetDoneableBackground(true);

    public void DisableDoneableBackground() => SetDoneableBackground(false);

    public void SetDoneableBackground(bool enable)
    {
        if (enable == _doneable)
            return;
        _doneable = enable;
        Show(DoneableBackground, enable, DoneableFadeSeconds);
    }

    public void SetHovered(bool hovered) => Show(HoverLight, hovered && !CellEntity.IsLocked, HoverSeconds);

    /// <summary>The point that lies <paramref name="coef"/> from the cell's centre towards another object.</summary>
    public Vector2 GetCornerPosition(Node referenceTransform, float coef = 0.4f)
    {
        var way = referenceTransform.WorldPosition - Node.WorldPosition;
        return way.Length() < 1e-5f ? Node.WorldPosition : Node.WorldPosition + Vector2.Normalize(way) * coef;
    }

    private static void Show(Picture light, bool shown, float seconds)
    {
        Tweens.Kill(light);
        if (shown)
            light.Node.Active = true;
        light.Fade(shown ? 1 : 0, seconds).OnComplete(() => light.Node.Active = shown);
    }

    /// <summary>The frame lies under the items' marks but over jelly; on a cell raised by the tutorial, with the tile.</summary>
    private void SortFrame(int order)
    {
        _frameOrder = order;
        var raised = SortingData.Layer != SortingLayerManager.BoardCell;
        SortingLayerManager.SetObjectSortingData(
            SelectIcon.Node,
            raised ? new SortingData(SortingData.Layer, SortingData.Order + 1) : new SortingData(SortingLayerManager.BoardItem, order)
        );
    }
}
