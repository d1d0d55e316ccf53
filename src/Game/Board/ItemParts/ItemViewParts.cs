namespace RibbonRoom;

/// <summary>The parts of one item's view that are shown now, such as its box or its countdown.</summary>
public sealed class ItemViewParts(ItemControllerBase item)
{
    private readonly List<ItemViewPart> _parts = [];

    /// <summary>
    /// Returns the shown part of exactly this class, not of a subclass. For example, an item can have an
    /// <see cref="ItemOpenedChestImageView"/> and its subclass <see cref="ItemOpenedChestRaysView"/> at the same time.
    /// </summary>
    public T? Find<T>()
        where T : ItemViewPart
    {
        foreach (var part in _parts)
            if (part.GetType() == typeof(T))
                return (T)part;
        return null;
    }

    /// <summary>Shows a part, or returns it if it is already shown.</summary>
    /// <param name="parent">The node that the part belongs to. By default, this is the node of the item.</param>
    public T Show<T>(Node? parent = null)
        where T : ItemViewPart
    {
        if (Find<T>() is { } shown)
            return shown;
        var part = item.Board.ItemViewPartFactory.CreateViewPart<T>(item, parent ?? item.Node)!;
        _parts.Add(part);
        return part;
    }

    /// <summary>Shows a part that moves with the item's picture.</summary>
    public T ShowOnIcon<T>()
        where T : ItemViewPart => Show<T>(item.IconNode);

    public void Hide<T>()
        where T : ItemViewPart
    {
        if (Find<T>() is not { } part)
            return;
        _parts.Remove(part);
        part.RemoveFromItem();
    }

    public void HideAll()
    {
        foreach (var part in _parts)
            part.RemoveFromItem();
        _parts.Clear();
    }

    /// <inheritdoc cref="ItemViewPart.ShowWhetherUsable"/>
    public void ShowWhetherUsable(bool isUsable)
    {
        foreach (var part in _parts)
            part.ShowWhetherUsable(isUsable);
    }
}
