namespace RibbonRoom;

/// <summary>A pooled part of an item's view, such as its box, which is attached only while the item needs it.</summary>
public abstract class ItemViewPart : GameComponent
{
    private const float TintSeconds = 0.2f;

    /// <summary>Parts with a higher index are drawn above parts with a lower index.</summary>
    public int SortingIndex;

    /// <summary>The color of the item while the selected booster cannot be used on it.</summary>
    public Color TintWhenUnusable = Color.Parse("#CDB8C48C");

    private List<(Visual Part, Color Color)> _visualsWithOriginalColor = [];
    private Tween? _tintTween;
    private float _tintStrength;

    public ItemControllerBase Item { get; private set; } = null!;

    /// <summary>The item as an <see cref="RibbonRoom.ItemController"/>, for parts that only exist on boards.</summary>
    protected ItemController ItemController => (ItemController)Item;

    public virtual void Initialize(ItemControllerBase itemController)
    {
        Item = itemController;
        _tintTween?.Kill();
        SetTintStrength(0);
    }

    /// <summary>Tints the part if the selected booster cannot be used on its item, or else removes the tint.</summary>
    public void ShowWhetherUsable(bool isUsable)
    {
        var tint = isUsable ? 0 : 1;
        _tintTween?.Kill();
        if (_tintStrength != tint)
            _tintTween = Tween.AnimateValue(() => _tintStrength, SetTintStrength, tint, TintSeconds, Node);
    }

    public void RemoveFromItem()
    {
        Node.KillTweens();
        OnRemovedFromItem();
        var factory = Item.Board.ItemViewPartFactory;
        // The pool outlives the scene, and this reference would keep the whole scene in memory.
        Item = null!;
        factory.ReturnToPool(this);
    }

    protected virtual void OnRemovedFromItem() { }

    private void SetTintStrength(float strength)
    {
        _tintStrength = strength;
        foreach (var (part, color) in _visualsWithOriginalColor)
            part.Color = color * Color.Lerp(Color.White, TintWhenUnusable, strength);
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        _visualsWithOriginalColor = Node.GetComponentsInChildren<Visual>().ConvertAll(part => (part, part.Color));
    }

    /// <summary>Plays an animation if the part is added to an item that is already visible.</summary>
    protected void PlayAppearAnimation()
    {
        if (Item.Locks.IsAwayFromCell)
            return;
        Node.SetScale(0);
        Node.ScaleTo(1, 0.22f).SetEase(Ease.OutBack);
    }
}
