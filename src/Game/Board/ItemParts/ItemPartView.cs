namespace RibbonRoom;

/// <summary>A pooled part of an item's picture that is attached only while the item needs it.</summary>
public abstract class ItemPartView : GameComponent
{
    private const float TintSeconds = 0.2f;

    /// <summary>Parts with a higher index are drawn over those with a lower one.</summary>
    public int SortingIndex;

    /// <summary>What the parts are tinted with while a booster cannot be used on the item.</summary>
    public Color UnusableTint = Color.Parse("#CDB8C48C");

    private List<(Visual Part, Color Color)> _visualsWithColor = [];
    private Tween? _tintTween;
    private float _tintStrength;

    public ItemControllerBase Item { get; private set; } = null!;

    /// <summary>For the modules that only the main board's items have.</summary>
    protected ItemController ItemController => (ItemController)Item;

    public virtual void Initialize(ItemControllerBase itemController)
    {
        Item = itemController;
        _tintTween?.Kill();
        SetTint(0);
    }

    /// <summary>Goes along with the dim that falls on the screen.</summary>
    public void SetUsable(bool usable)
    {
        var tint = usable ? 0 : 1;
        _tintTween?.Kill();
        if (_tintStrength != tint)
            _tintTween = Tween.AnimateValue(() => _tintStrength, SetTint, tint, TintSeconds, Node);
    }

    public void RemoveFromItem()
    {
        Node.KillTweens();
        OnRemovedFromItem();
        var factory = Item.Board.ItemPartViewFactory;
        // The pool outlives the scene, and would keep all of it.
        Item = null!;
        factory.ReturnToPool(this);
    }

    protected virtual void OnRemovedFromItem() { }

    private void SetTint(float tint)
    {
        _tintStrength = tint;
        foreach (var (part, color) in _visualsWithColor)
            part.Color = color * Color.Lerp(Color.White, UnusableTint, tint);
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        _visualsWithColor = Node.GetComponentsInChildren<Visual>().ConvertAll(part => (part, part.Color));
    }

    /// <summary>A mark that joins an item which is already in sight pops up on it.</summary>
    protected void PlayAppearAnimation()
    {
        if (Item.ItemRuntimeData.SpawnLock)
            return;
        Node.SetScale(0);
        Node.ScaleTo(1, 0.22f).SetEase(Ease.OutBack);
    }
}
