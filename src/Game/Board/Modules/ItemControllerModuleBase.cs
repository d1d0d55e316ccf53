namespace RibbonRoom;

/// <summary>A pooled part of an item's picture that is attached only while the item needs it.</summary>
public abstract class ItemControllerModuleBase : BaseSubscriber
{
    private const float TintSeconds = 0.2f;

    /// <summary>Parts with a higher index are drawn over those with a lower one.</summary>
    public int SortingIndex;

    /// <summary>What the parts are tinted with while a booster cannot be used on the item.</summary>
    public Color InactiveColor = Color.Parse("#CDB8C48C");

    private List<(Visual Part, Color Color)> _parts = [];
    private Tween? _tinting;
    private float _tint;

    public ItemControllerBase Item { get; private set; } = null!;

    /// <summary>For the modules that only the main board's items have.</summary>
    protected ItemController ItemController => (ItemController)Item;

    public virtual void Initialize(ItemControllerBase itemController)
    {
        Item = itemController;
        _tinting?.Kill();
        ShowTint(0);
    }

    /// <summary>Goes along with the dim that falls on the screen.</summary>
    public void SetUsable(bool usable)
    {
        var tint = usable ? 0 : 1;
        _tinting?.Kill();
        if (_tint != tint)
            _tinting = Tween.Value(() => _tint, ShowTint, tint, TintSeconds, Node);
    }

    public void DestroyModule()
    {
        Node.KillTweens();
        ResetModule();
        var factory = Item.Board.ItemControllerFactory;
        // The pool outlives the scene, and would keep all of it.
        Item = null!;
        factory.DestroyItemModule(this);
    }

    protected virtual void ResetModule() { }

    private void ShowTint(float tint)
    {
        _tint = tint;
        foreach (var (part, color) in _parts)
            part.Color = color * Color.Lerp(Color.White, InactiveColor, tint);
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        _parts = Node.GetAllInChildren<Visual>().ConvertAll(part => (part, part.Color));
    }

    /// <summary>A mark that joins an item which is already in sight pops up on it.</summary>
    protected void PopIn()
    {
        if (Item.ItemRuntimeData.SpawnLock)
            return;
        Node.SetScale(0);
        Node.ScaleTo(1, 0.22f).With(Ease.OutBack);
    }
}
