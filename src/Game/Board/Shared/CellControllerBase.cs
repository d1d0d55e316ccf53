namespace RibbonRoom;

/// <summary>One cell of a board: its tile, the frame of the selection and the light under an item that is wanted.</summary>
public abstract class CellControllerBase : Component
{
    protected const float NormalScale = 0.98f;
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

    private bool _doneable;

    public BoardControllerBase Board { get; private set; } = null!;
    public CellEntity CellEntity { get; private set; } = null!;
    public bool IsEvenCell => (CellEntity.BoardIndex.x + CellEntity.BoardIndex.y) % 2 == 0;

    /// <summary>The order of the selection's frame among the items, which lies under their marks but over jelly.</summary>
    protected int FrameOrder { get; private set; } = SortingLayerManager.CellSelectCursorDefaultSortingOrder;

    private bool HoldsItem => !CellEntity.IsLocked && Board.ItemOn(this) != null;

    public void ArrangeSortingJelly() => SortFrame(SortingLayerManager.CellSelectCursorJellySortingOrder);

    public void RestoreSorting() => SortFrame(SortingLayerManager.CellSelectCursorDefaultSortingOrder);

    public void StartMergeHintSorting(int offset) => SortFrame(FrameOrder + offset);

    public void Select() => ShowFrame(HoldsItem);

    public void Deselect() => ShowFrame(false);

    public void SelectWithAnimation()
    {
        Select();
        if (HoldsItem)
            AnimationController.StartLoop(SelectedIconAnimation, SelectIcon.Node);
    }

    public void ShowFrame(bool isShown)
    {
        AnimationController.KillActiveLoops();
        SelectIcon.Node.SetScale(1);
        SelectIcon.Node.Active = isShown;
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

    protected void Initialize(BoardControllerBase board, CellEntity cellEntity, BoardCellData? skin)
    {
        (Board, CellEntity) = (board, cellEntity);
        (BackgroundWarm, BackgroundDark) = (skin?.BackgroundWarm ?? BackgroundWarm, skin?.BackgroundDark ?? BackgroundDark);
        Background.Sprite = IsEvenCell ? BackgroundWarm : BackgroundDark;
        Background.Node.SetScale(NormalScale);
    }

    protected void SortFrame(int order)
    {
        FrameOrder = order;
        SortingLayerManager.SetObjectSortingData(SelectIcon.Node, WhereToDrawFrame(order));
    }

    protected virtual SortingData WhereToDrawFrame(int order) => Board.ItemSorting(order);

    private static void Show(Picture light, bool shown, float seconds)
    {
        Tweens.Kill(light);
        if (shown)
            light.Node.Active = true;
        light.Fade(shown ? 1 : 0, seconds).OnComplete(() => light.Node.Active = shown);
    }
}
