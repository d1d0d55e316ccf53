namespace VevazAzovaz.Board;

/// <summary>A pooled part of an item's picture that is attached only while the item needs it.</summary>
public abstract class ItemControllerModuleBase : BaseSubscriber
{
    /// <summary>Parts with a higher index are drawn over those with a lower one.</summary>
    public int SortingIndex;

    /// <summary>What the pictures are tinted with while a booster cannot be used on the item.</summary>
    public Color InactiveColor = Color.Parse("#CDB8C48C");

    private List<(Picture Picture, Color Color)> _pictures = [];

    public ItemControllerBase Item { get; private set; } = null!;

    /// <summary>For the modules that only the main board's items have.</summary>
    protected ItemController ItemController => (ItemController)Item;

    public virtual void Initialize(ItemControllerBase itemController)
    {
        Item = itemController;
        OnBoosterPanelStatusChange(true);
    }

    public virtual void OnBoosterPanelStatusChange(bool activeColor)
    {
        foreach (var (picture, color) in _pictures)
            picture.Color = activeColor ? color : color * InactiveColor;
    }

    public void DestroyModule()
    {
        Node.KillTweens();
        ResetModule();
        Item.Board.ItemControllerFactory.DestroyItemModule(this);
    }

    protected virtual void ResetModule() { }

    protected override void OnCreate()
    {
        base.OnCreate();
        _pictures = Node.GetAllInChildren<Picture>().ConvertAll(picture => (picture, picture.Color));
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
